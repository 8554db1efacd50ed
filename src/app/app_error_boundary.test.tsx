// @vitest-environment jsdom
import { act, useEffect, type ComponentType } from "react";
import { createRoot } from "react-dom/client";
import { beforeEach, expect, test, vi } from "vitest";
import { StoreError } from "../core/store/store_error";
import { AppErrorBoundary } from "./app_error_boundary";

// React's act warns unless this global is true. The boundaries also make React log each error they
// catch, and here the errors are thrown on purpose.
beforeEach(() => {
  vi.stubGlobal("IS_REACT_ACT_ENVIRONMENT", true);
  vi.spyOn(console, "error").mockImplementation(() => {});
});

async function show(Screen: ComponentType): Promise<string> {
  const element = document.createElement("div");
  // The async act waits until effects have run and the boundaries have drawn again, so the text
  // read below is what remains in the end.
  await act(async () =>
    createRoot(element).render(
      <AppErrorBoundary catchesStoreErrors>
        <AppErrorBoundary>
          <Screen />
        </AppErrorBoundary>
      </AppErrorBoundary>,
    ),
  );
  return element.textContent;
}

/** Fails so many times right after it was drawn, and tells how often that was. */
function failing(error: Error, times: number, drawn = vi.fn<() => void>()): ComponentType {
  return function Screen() {
    // No dependency list: the effect runs after each drawing. `times` lives outside the component,
    // so the count goes on when a boundary mounts the screen anew.
    useEffect(() => {
      drawn();
      if (times-- > 0) throw error;
    });
    return <p>The feed</p>;
  };
}

const ADVICE = "If you are stuck on this screen";
const mistimed = new StoreError("messaging", "send", "it is closed");

test("an action at the wrong time leaves the screen, unless it comes again and again", async () => {
  expect(await show(failing(mistimed, 2))).toBe("The feed");
  const drawn = vi.fn<() => void>();
  expect(await show(failing(mistimed, Infinity, drawn))).toContain(ADVICE);
  // The fourth catch in quick succession raises the repeats to 3, which marks the boundary as
  // stuck. The limit of 10 leaves room for a few more drawings.
  expect(drawn.mock.calls.length).toBeLessThan(10);
  const thrownWhileDrawing = () => {
    throw mistimed;
  };
  expect(await show(thrownWhileDrawing)).toContain(ADVICE);
});

test("a screen that can't be drawn gives way to advice", async () => {
  // One failure is enough: the boundary keeps the error in its state and doesn't try its children
  // again.
  expect(await show(failing(new Error("Broken"), 1))).toContain(ADVICE);
});
