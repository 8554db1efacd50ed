import { flagStore } from "../../core/flags/flag_store";
import type { Activity } from "../../core/records/activity";
import { openAssigned, openShareWithTeachers } from "../dialogs";

/** What was assigned, and what its classes have got. */
export interface Assigned {
  activity: Activity;
  copies: readonly Activity[];
}

/** Leads on from there: colleagues may want the activity, too, or students may need help with it. */
export function tellAssigned({ activity, copies }: Assigned): void {
  // A lesson brings each class several.
  const classIds = [...new Set(copies.flatMap(({ class_id }) => class_id ?? []))];
  if (flagStore.isOn("share-activity-with-other-teachers")) {
    openShareWithTeachers({ activity, cta: "kva1", sharedToClasses: classIds });
  } else {
    const isScheduled = copies.some(({ state }) => state === "scheduled");
    openAssigned({ classIds, isScheduled });
  }
}
