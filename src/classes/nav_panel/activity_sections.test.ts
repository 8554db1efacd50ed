/*
 * Checks which section an address selects for each viewer, and how paths are put together.
 */
import { expect, test } from "vitest";
import { activitiesPath, activitySections, type ActivityViewer } from "./activity_sections";

// Each row holds the viewer, the filter in the address and the event of the expected section.
// "other" has no sections, so even a known filter selects nothing.
test.each<[ActivityViewer, string | undefined, string | undefined]>([
  ["instructor", undefined, "ActivitiesAssigned"],
  ["instructor", "archived", "ActivitiesArchived"],
  // Only students have begun something.
  ["instructor", "in_progress", "ActivitiesAssigned"],
  ["student", "in_progress", "ActivitiesInProgress"],
  ["student", undefined, "ActivitiesToDo"],
  ["sharedDevice", "calendar", "ActivitiesCalendarView"],
  ["other", "calendar", undefined],
])("for %s the address with %s shows %s", (viewer, filter, event) => {
  expect(activitySections(viewer, filter).selected?.event).toBe(event);
});

// The filter comes before the folder.
test("filter and folder stand side by side", () => {
  expect(activitiesPath("class.1")).toBe("/activities/class/class.1");
  expect(activitiesPath("class.1", "completed", "tag.2")).toBe(
    "/activities/class/class.1/display/completed/folder/tag.2",
  );
});
