/*
 * Defines the sections into which the activities of a class are divided, and which of them each
 * kind of viewer can choose. activitySections turns the filter of an address into the selected
 * section, and activitiesPath goes the other way, from a filter to an address. The sections are
 * constants shared between viewers, so they can be compared by identity.
 */
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import type { TextKey } from "../../strings";

/** Who looks at the activities of a class. Whoever is none of these has nothing to choose. */
export type ActivityViewer = "instructor" | "student" | "sharedDevice" | "other";

export interface ActivitySection {
  id: string;
  /** The `filter` of its address; all activities have none. */
  filter?: string;
  displayName: TextKey;
  shortName: TextKey;
  displayImage: string;
  /** Names the choice in reports. */
  event: string;
}

const ASSIGNED: ActivitySection = {
  id: "class_prompts",
  displayName: "promptFeed:filterAssigned",
  shortName: "promptFeed:filterAssignedShort",
  displayImage: IMAGE_PATHS.assignment_circle,
  event: "ActivitiesAssigned",
};
/**
 * Differs from ASSIGNED in its two names only. The id and the event stay the same, so whatever
 * checks for "class_prompts" treats both alike.
 */
const CLASS_ACTIVITIES: ActivitySection = {
  ...ASSIGNED,
  displayName: "promptFeed:filterClassActivities",
  shortName: "promptFeed:filterClassActivitiesShort",
};
const CALENDAR: ActivitySection = {
  id: "calendar_prompts",
  filter: "calendar",
  event: "ActivitiesCalendarView",
  displayName: "promptFeed:filterCalendar",
  shortName: "promptFeed:filterCalendarShort",
  displayImage: IMAGE_PATHS.calendar_circle,
};
const SCHEDULED: ActivitySection = {
  id: "scheduled",
  filter: "scheduled",
  event: "ActivitiesScheduled",
  displayName: "promptFeed:filterScheduled",
  shortName: "promptFeed:filterScheduledShort",
  displayImage: IMAGE_PATHS.scheduled_circle,
};
const ARCHIVED: ActivitySection = {
  id: "archived",
  filter: "archived",
  event: "ActivitiesArchived",
  displayName: "promptFeed:filterArchived",
  shortName: "promptFeed:filterArchivedShort",
  displayImage: IMAGE_PATHS.archive_circle,
};
/**
 * Begins the student's list and yet has a filter: an address with "pending" and one without any
 * filter both select it.
 */
const TO_DO: ActivitySection = {
  id: "pending",
  filter: "pending",
  event: "ActivitiesToDo",
  displayName: "promptFeed:filterToDo",
  shortName: "promptFeed:filterToDoShort",
  displayImage: IMAGE_PATHS.plus_button,
};
const IN_PROGRESS: ActivitySection = {
  id: "in_progress",
  filter: "in_progress",
  event: "ActivitiesInProgress",
  displayName: "promptFeed:filterInProgress",
  shortName: "promptFeed:filterInProgressShort",
  displayImage: IMAGE_PATHS.draft_circle,
};
const DONE: ActivitySection = {
  id: "completed",
  filter: "completed",
  event: "ActivitiesDone",
  displayName: "promptFeed:filterDone",
  shortName: "promptFeed:filterDoneShort",
  displayImage: IMAGE_PATHS.checkmark_green,
};

/** The first is the one to begin with. */
const SECTIONS: Record<ActivityViewer, readonly ActivitySection[]> = {
  instructor: [ASSIGNED, SCHEDULED, ARCHIVED, CALENDAR],
  student: [TO_DO, IN_PROGRESS, DONE, CALENDAR],
  sharedDevice: [CLASS_ACTIVITIES, CALENDAR],
  other: [],
};

export function activitySections(viewer: ActivityViewer, filterState?: string) {
  const sections = SECTIONS[viewer];
  // A filter that the viewer does not have falls back to the first section: an instructor at
  // "in_progress" gets ASSIGNED. For "other" the list is empty, so `selected` is undefined.
  const selected = sections.find(({ filter }) => filter && filter === filterState) ?? sections[0];
  return { sections, selected };
}

/** Where the activities of a class stand, narrowed by a filter and a folder. */
export function activitiesPath(classId: string, filter?: string, folderId?: string): string {
  // Parts that are missing drop out, and each value is encoded so that it stays one segment: class
  // "c/1" with folder "t" and no filter gives "/activities/class/c%2F1/folder/t".
  return [
    `/activities/class/${encodeURIComponent(classId)}`,
    filter && `/display/${encodeURIComponent(filter)}`,
    folderId && `/folder/${encodeURIComponent(folderId)}`,
  ]
    .filter(Boolean)
    .join("");
}
