import { expect, test } from "vitest";
import { OBJECT_CREATION_LIMITS, setObjectCreationLimits } from "./creation_limits";

test("a limit that the service leaves out falls back to the usual one", () => {
  setObjectCreationLimits({ max_students_per_class: 200, message_character_limit: 1 });
  // The service's JSON may also hold null.
  setObjectCreationLimits({
    max_students_per_class: 180,
    message_character_limit: null as unknown as number,
  });
  expect(OBJECT_CREATION_LIMITS).toMatchObject({ MAX_STUDENTS_PER_CLASS: 180, MESSAGE_CHAR_LIMIT: 5000 });
});
