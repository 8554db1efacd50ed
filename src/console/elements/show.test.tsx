// @vitest-environment jsdom
import { act } from "react";
import { createRoot } from "react-dom/client";
import { expect, test, vi } from "vitest";
import { BackendError } from "../../core/api/api_error";
import { Loaded } from "../../core/store/loaded";
import { Show } from "./show";

vi.stubGlobal("IS_REACT_ACT_ENVIRONMENT", true);

test("a failure never looks empty, and the next try shows what comes", async () => {
  const replies = [
    () => Promise.reject(new BackendError({ error_code: 1, error_title: "The class is busy." })),
    async () => [] as string[],
    async () => ["Ada"],
    () => Promise.reject(new BackendError({ error_code: 1, error_title: "The class is busy." })),
  ];
  const students = new Loaded(() => replies.shift()!());
  const page = document.body.appendChild(document.createElement("div"));
  await act(async () =>
    createRoot(page).render(
      <Show loaded={students} empty={<p>Nobody yet</p>}>
        {(names) => <p>{names.join()}</p>}
      </Show>,
    ),
  );
  expect(page.textContent).toContain("The class is busy.");
  expect(page.textContent).not.toContain("Nobody yet");
  await act(async () => page.querySelector("button")!.click());
  expect(page.textContent).toBe("Nobody yet");
  await act(() => students.load());
  expect(page.textContent).toBe("Ada");
  await act(() => students.load());
  expect(page.textContent).toMatch(/^The class is busy.*Ada$/);
});
