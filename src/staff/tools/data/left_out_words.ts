/*
 * Words the part of a reference list beyond the ten shown, exact until the counting limit.
 */
import { MOST_REFERENCES } from "../../../core/records/staff_data";

export const SHOWN_REFERENCES = 10;

/** The service stops counting, too. */
export function leftOutWords(count: number): string {
  // Expects more than ten: 12 gives 12 - 10 = 2.
  return count < MOST_REFERENCES
    ? `plus ${count - SHOWN_REFERENCES} more objects`
    : `plus over ${MOST_REFERENCES} more objects`;
}
