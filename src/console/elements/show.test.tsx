// @vitest-environment jsdom
import { act } from "react";
import { createRoot } from "react-dom/client";
import { expect, test, vi } from "vitest";
import { BackendError, HttpError } from "../../core/api/api_error";
import { Loaded } from "../../core/store/loaded";
import { Show } from "./show";

vi.stubGlobal("IS_REACT_ACT_ENVIRONMENT", true);

test("a failure never looks empty, and the next try shows what comes", async () => {
  // One reply for each load, in this order: the first drawing, the button, then two direct calls.
  // A fifth load would find none and throw.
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
  // An error without a value must not be taken for an empty list.
  expect(page.textContent).not.toContain("Nobody yet");
  await act(async () => page.querySelector("button")!.click());
  expect(page.textContent).toBe("Nobody yet");
  await act(() => students.load());
  expect(page.textContent).toBe("Ada");
  // A failed reload keeps the value from before, so Show draws the message and "Ada" below it.
  await act(() => students.load());
  expect(page.textContent).toMatch(/^The class is busy.*Ada$/);
});

test("what didn't come is told once, and comes with the next press as long as somebody would see it", async () => {
  // Time stands still unless the test moves it, which decides whether a press comes too soon.
  vi.useFakeTimers();
  let isDown = true;
  const request = vi.fn<() => Promise<string[]>>(async () => {
    if (isDown) throw new HttpError({ status: 500, statusText: "Internal Server Error" });
    return ["Ada"];
  });
  const tell = vi.fn<(error: unknown) => void>();
  // Only the first is ever drawn. Nobody looks at the second, so no press may load it.
  const [seen, unseen] = [new Loaded(request, { tell }), new Loaded(request)];
  const root = createRoot(document.body.appendChild(document.createElement("div")));
  // The press lands on the body and not on a button, since one anywhere on the page should do.
  // Advancing by 0 lets the promises it started settle.
  const press = async () => {
    document.body.click();
    await act(() => vi.advanceTimersByTimeAsync(0));
  };
  await act(async () => root.render(<Show loaded={seen}>{(names) => <p>{names.join()}</p>}</Show>));
  await press();
  // The service may be too busy: the next press comes too soon.
  await press();
  // Three requests have failed, yet tell was called just once.
  expect([request.mock.calls.length, tell.mock.calls.length]).toEqual([3, 1]);
  isDown = false;
  // After this pause the next press may ask again.
  await vi.advanceTimersByTimeAsync(1000);
  await press();
  // The value has come and the error is gone, while the one that isn't shown was never loaded.
  expect([seen.value, seen.error, unseen.value]).toEqual([["Ada"], undefined, undefined]);
  // What has loaded isn't asked for again: the count stays at the 4 that the press before it
  // reached.
  await press();
  expect(request).toHaveBeenCalledTimes(4);
  await act(async () => root.unmount());
  vi.useRealTimers();
});
