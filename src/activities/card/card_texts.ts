/*
 * Puts an activity into the words of its card: the details below it, the state of its answers and
 * the title of the button for answering. The functions read the activity, and the account and flag
 * stores where the wording depends on who is looking. An empty text means that there is nothing to
 * say, and detailsOf drops such entries.
 */
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import type { Activity } from "../../core/records/activity";
import { meaningOf } from "../../core/records/activity_states";
import type { StudentRecord } from "../../core/records/class_info";
import { t } from "../../strings";

/** A picture of what it is about, and what it says. */
export interface Detail {
  kind: "date" | "due" | "students" | "folders" | "skills" | "template";
  text: string;
}

/**
 * Takes the plain ids first, then those of the assignee records, then an empty list. An
 * assignee_ids that is there but empty counts as an answer, as ?? passes over null and undefined
 * only.
 */
export function idsOfAssignees({ assignee_ids, assignees }: Activity): string[] {
  return assignee_ids?.objects ?? assignees?.objects.map(({ person_id }) => person_id) ?? [];
}

export const isLesson = ({ lesson_type }: Activity): boolean => lesson_type === "lesson_container";

export const isOwn = ({ author_id }: Activity): boolean => author_id === accountStore.personId;

/** Whoever has written something for others, too, may have taken it off their own shelf. */
export const isOnOwnShelf = (activity: Activity): boolean =>
  isOwn(activity) && activity.library_audiences?.objects.includes("author") !== false;

/** The copy of a class comes with its students; those in libraries don't. */
export const isOfClass = ({ respondents, assignee_ids }: Activity): boolean =>
  Boolean(respondents && assignee_ids);

/**
 * Dates come in seconds and are formatted from milliseconds: 1700000000 becomes 1700000000000. A
 * missing date or 0 gives an empty text.
 */
export const inWords = (date?: number | null): string =>
  date ? t("promptView:publishDisplayString", { date: date * 1000 }) : "";

export const dateText = ({ publish_date }: Activity): string => inWords(publish_date);

/**
 * Just 1 takes the singular, so 0 gives "0 Responses".
 */
const plural = (count: number, one: string, more: string) => `${count} ${count === 1 ? one : more}`;

/**
 * "Scheduled for" needs a date ahead, a state other than published, and the sharing flag. With the
 * flag off a future date reads "Assigned on" as well.
 */
function dateDetail(activity: Activity): string {
  const { publish_date, state } = activity;
  if (!publish_date || state === "draft") return "";
  // What the service has published has begun, also for a device whose clock is slow.
  const isAhead = state !== "published" && publish_date * 1000 > Date.now();
  const isSharingOn = flagStore.isOn("enable_prompt_sharing");
  return `${isAhead && isSharingOn ? "Scheduled for" : "Assigned on"} ${dateText(activity)}`;
}

function studentsDetail(activity: Activity, students: readonly StudentRecord[]): string {
  const { class: ofClass, state } = activity;
  if (!accountStore.isInstructor() || !ofClass?.name) return "";
  const ids = idsOfAssignees(activity);
  // 25 ids in a class of 25 count as everybody. Without the check for more than 0, nobody assigned
  // in a class of 0 would too. This matters only while no student records are given.
  const isAll = activity.assigned_to_entire_class || (ids.length > 0 && ids.length === ofClass.num_students);
  const names = students.length
    ? namesOfAssignees(ids, students)
    : isAll
      ? `All Students in ${ofClass.name}`
      : `${plural(ids.length, "Student", "Students")} in ${ofClass.name}`;
  // Empty names leave the whole text empty, so no "Assigned to" stands without an object.
  return names && `${meaningOf(state).list === "scheduled" ? "Assign" : "Assigned"} to ${names}`;
}

/** The first names, or that it is for everybody. */
export function namesOfAssignees(ids: string[], students: readonly StudentRecord[]): string {
  // Goes through the students, not the ids, so names come in the order of the class and ids of
  // others drop out.
  const assignees = students.filter(({ person_id }) => ids.includes(person_id));
  // Compares the students found, not the ids given: seven ids of which two match a class of seven
  // still give two names. An empty class list would read as everybody, so studentsDetail calls
  // this only with students.
  if (assignees.length === students.length) return t("promptFeed:allStudents");
  return t("common:truncatedList", { list: assignees.map(({ display_name }) => display_name), max: 5 });
}

/** What stands below an activity: when, who, where it is filed, and what it asks for. */
export function detailsOf(activity: Activity, students: readonly StudentRecord[] = []): Detail[] {
  const folders = activity.tags?.objects.map(({ tag_name }) => tag_name) ?? [];
  const skills = activity.skills?.objects.length ?? 0;
  const details: Detail[] = [
    { kind: "date", text: dateDetail(activity) },
    { kind: "due", text: activity.due_date ? `Due on ${inWords(activity.due_date)}` : "" },
    { kind: "students", text: studentsDetail(activity, students) },
    { kind: "folders", text: folders.length ? t("common:truncatedList", { list: folders, max: 4 }) : "" },
    { kind: "skills", text: skills ? plural(skills, "Skill", "Skills") : "" },
    { kind: "template", text: activity.template_item_id ? "Template attached" : "" },
  ];
  return details.filter(({ text }) => text);
}

export function hasResponded({ respondents }: Activity): boolean {
  return Boolean(respondents?.objects.some(({ person_id }) => person_id === accountStore.personId));
}

export const hasDraft = ({ draft_response_item_ids }: Activity): boolean =>
  Boolean(draft_response_item_ids?.length);

/** How far its answers are, for those who look at it. */
export function responsesText(activity: Activity): string {
  const isArchived = activity.state === "archived";
  // Asks for undefined, not for a falsy value, so that 0 approved answers still show the counts.
  if (accountStore.isInstructor() && activity.approved_response_count !== undefined) {
    const { approved_response_count: approved, unapproved_response_count: waiting = 0 } = activity;
    const { draft_response_count: drafts = 0, assignees_without_response_count: missing = 0 } = activity;
    return [
      plural(approved, "Response", "Responses"),
      `${waiting} Waiting for Approval`,
      plural(drafts, "Draft", "Drafts"),
      `${missing} Not Responded`,
    ].join(", ");
  }
  if (accountStore.isClassCodeSharedStudent()) return isArchived ? "Activity Archived" : "";
  // The order decides: a draft goes before a given answer, and that before the archive. An
  // archived activity that the student has answered reads "Done".
  if (accountStore.currentRole === "student") {
    if (hasDraft(activity)) return "1 Draft";
    if (hasResponded(activity)) return "Done";
    return isArchived ? "Activity Archived" : "Waiting for Response";
  }
  // What is left for other roles, such as parents, whatever counts the activity carries.
  return "0 Responses, 0 Waiting for Approval, 0 Not Responded";
}

/**
 * A begun draft goes first, also for a lesson_instruction.
 */
export function respondTitle(activity: Activity): string {
  if (hasDraft(activity)) return t("promptFeed:activityPrimaryButtonTitleFinishResponse");
  return activity.lesson_type === "lesson_instruction"
    ? t("promptFeed:activityPrimaryButtonTitleViewInstructionalContent")
    : t("promptFeed:activityPrimaryButtonTitleAddResponse");
}
