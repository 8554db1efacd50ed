// @vitest-environment jsdom
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { expect, test } from "vitest";
import { Checkbox } from "./checkbox";

test("a box for several stays mixed until all of them are chosen", () => {
  const place = document.body.appendChild(document.createElement("div"));
  const root = createRoot(place);
  // `flushSync` has React finish the update before `show` returns, so the checks can read the DOM
  // at once.
  const show = (chosen: number) =>
    flushSync(() =>
      root.render(
        <Checkbox
          aria-label="Select All"
          checked={chosen === 3}
          indeterminate={chosen < 3}
          onChange={() => show(2)}
        />,
      ),
    );
  show(1);
  const box = place.querySelector("input")!;
  expect(box.indeterminate).toBe(true);
  // A press makes the browser clear `indeterminate`; the box is mixed again because `onChange`
  // renders it with 2 of 3 chosen.
  box.click();
  expect(box.indeterminate).toBe(true);
  show(3);
  expect([box.indeterminate, box.checked]).toEqual([false, true]);
  root.unmount();
});
