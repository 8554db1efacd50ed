import type { ComponentType } from "react";
import { consoleElement } from "../console/elements/console_element";
import type { Activity } from "../core/records/activity";
import type { Presented } from "./library/presentation";

// Larger parts of the library and of the pages around it. Those still to come say so: the real ones take their place
// here, with the same inputs.

const notReady =
  <Props extends object>(): ComponentType<Props> =>
  () => <output>This page isn't ready yet.</output>;

/** One activity of a library, with all that a teacher may do with it. */
export const ActivityDetails = notReady<{
  activity: Activity;
  classId?: string;
  /** Of a page with more of its kind. */
  relatedActivitiesUrl?: string;
  onEdit(activity: Activity): void;
  onPresent(activity: Activity): void;
  onAssign(activity: Activity): void;
  onBack(): void;
  /** The teacher's own copy, just saved. */
  onSaved(copy: Activity): void;
  openCollectionPicker(promptId: string): void;
  goToPage(path: string): void;
}>();

/** Works on a copy. `onSave` rejects when that failed; then all that was typed stays. */
export const ActivityEditor = consoleElement("ActivityEditor", () => import("./editing/activity_editor"));

/** An activity in front of the class. */
export const PresentActivity = notReady<{
  presented: Presented;
  onClose(): void;
  /** The lesson was saved on the way. Answers the id of the copy that is shown. */
  onSaved(lessonCopyId: string, containedCopyIds: readonly string[], promptId: string): string | undefined;
}>();
