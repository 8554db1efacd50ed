import { overtaken } from "../http/errors";
import type { Parameters } from "../http/parameters";

const MOST_PINS = 3;

/** SQL for the pins that have no room beside a new one. */
export const OLDEST_PINS = `ORDER BY pin_date DESC LIMIT -1 OFFSET ${MOST_PINS - 1}`;

const PLURALS = { Activity: "activities", Post: "posts" };

/** Only a few stand on top of a feed: past that the oldest pin goes, but first we say so. */
export function warnOfOldestPin(
  parameters: Parameters,
  surplus: unknown[],
  pinned: keyof typeof PLURALS,
): void {
  if (!surplus.length || !(parameters.optionalFlag("check_warnings") ?? true)) return;
  throw overtaken(
    `Pin This ${pinned}`,
    `A class can have ${MOST_PINS} pinned ${PLURALS[pinned]}. The oldest one will be unpinned.`,
    { is_warning: true, error_alert_button: { title: "Pin", action: "continue" } },
  );
}
