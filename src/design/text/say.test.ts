// @vitest-environment jsdom
import { expect, test } from "vitest";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import { EVENTS } from "../../core/store/user_data";
import { say } from "./say";

test("what was said to somebody is gone when they are", async () => {
  say("Posted");
  // A timer sets the words 200 ms after the call, so the test polls for them; the clearing below
  // has to act at once.
  await expect.poll(() => document.body.textContent).toBe("Posted");
  callbacksService.notify(EVENTS.CLEAR_USER_DATA);
  expect(document.body.textContent).toBe("");
});
