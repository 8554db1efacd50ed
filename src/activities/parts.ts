import { consoleElement } from "../console/elements/console_element";

// Larger parts of the library and of the pages around it, each in a script of its own.

/** One activity of a library, with all that a teacher may do with it. */
export const ActivityDetails = consoleElement("ActivityDetails", () => import("./details/activity_details"));

/** Works on a copy. `onSave` rejects when that failed; then all that was typed stays. */
export const ActivityEditor = consoleElement("ActivityEditor", () => import("./editing/activity_editor"));

/** An activity in front of the class. */
export const PresentActivity = consoleElement(
  "PresentActivity",
  () => import("./presenting/present_activity"),
);
