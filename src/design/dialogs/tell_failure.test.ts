// @vitest-environment jsdom
import { expect, test } from "vitest";
import { dialogStack } from "./open_dialog";
import { offlineWords, tellFailure } from "./tell_failure";

test("an alert about a lost line goes once it is back", () => {
  void tellFailure(offlineWords());
  expect(dialogStack.open).toHaveLength(1);
  // The alert listens because jsdom reports `navigator.onLine` as true; `dismiss` takes it off the
  // stack at once, so nothing is awaited.
  window.dispatchEvent(new Event("online"));
  expect(dialogStack.open).toHaveLength(0);
});
