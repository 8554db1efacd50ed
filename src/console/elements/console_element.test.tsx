// @vitest-environment jsdom
import { act } from "react";
import { createRoot } from "react-dom/client";
import { expect, test, vi } from "vitest";
import { consoleElement } from "./console_element";

test("an element that fails leaves its place empty, and its neighbours alone", async () => {
  // Lets act wait for the loading and drawing of all three elements without warnings from React.
  vi.stubGlobal("IS_REACT_ACT_ENVIRONMENT", true);
  // Keeps the expected errors out of the test's output and records them for the last check.
  const report = vi.spyOn(console, "error").mockImplementation(() => {});
  const Greeting = consoleElement("Greeting", () =>
    Promise.resolve({ default: ({ name }: { name: string }) => <b>Hello {name}</b> }),
  );
  // Loads well and fails while drawing, whereas Unreachable fails before there is anything to
  // draw.
  const Broken = consoleElement("Broken", () =>
    Promise.resolve({
      default: () => {
        throw new Error("No data");
      },
    }),
  );
  const Unreachable = consoleElement<object>("Unreachable", () => Promise.reject(new Error("Offline")));
  const page = document.createElement("div");
  const root = createRoot(page);
  const draw = (name: string) =>
    act(async () =>
      root.render(
        <>
          <Greeting name={name} />
          <Broken />
          <Unreachable />
        </>,
      ),
    );
  await draw("Maya");
  // The second drawing shows that the neighbour still takes new props after the other two have
  // failed.
  await draw("Felix");
  expect(page.innerHTML).toBe("<b>Hello Felix</b>");
  // As one string, the calls can be searched for the name at whatever depth and in whichever
  // argument it stands.
  expect(JSON.stringify(report.mock.calls)).toContain('"react_component":"Broken"');
});
