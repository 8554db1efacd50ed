/*
 * Checks that each call starts from the usual limits: 200 gives way to 180, while the message
 * limit of 1 returns to 5000 on null.
 */
import { expect, test } from "vitest";
import { creationLimits, setCreationLimits } from "./creation_limits";

test("a limit that the service leaves out falls back to the usual one", () => {
  setCreationLimits({ max_students_per_class: 200, message_character_limit: 1 });
  // The service's JSON may also hold null.
  setCreationLimits({
    max_students_per_class: 180,
    message_character_limit: null as unknown as number,
  });
  expect(creationLimits).toMatchObject({ max_students_per_class: 180, message_character_limit: 5000 });
});
