import { classQuestion } from "../../console/data/class_data_manager";
import type { RouteParams } from "../../console/router/search";
import type { AccountToOpen } from "../../core/account/open_account";
import type { Question } from "../../core/api/ahead";
import type { Role } from "../../core/records/account";
import { statesWhere } from "../../core/records/activity_states";

export interface FeedQuestion {
  states: readonly string[];
  /** Of the student who asks: what they have to do, begun or done. */
  filter?: Partial<Record<"filter_to_needs_response" | "filter_to_has_response" | "filter_to_drafts", true>>;
}

const ASSIGNED = { states: statesWhere(({ list }) => list === "assigned") };
const OPEN = { states: statesWhere(({ isOpen }) => isOpen) };

/** What the address's filter asks for; one that it doesn't know shows what the role begins with. */
const QUESTIONS: Record<"instructor" | "student", Partial<Record<string, FeedQuestion>>> = {
  instructor: {
    scheduled: { states: statesWhere(({ list }) => list === "scheduled") },
    archived: { states: statesWhere(({ list }) => list === "archived") },
  },
  student: {
    pending: { ...OPEN, filter: { filter_to_needs_response: true } },
    completed: { states: statesWhere(({ isShown }) => isShown), filter: { filter_to_has_response: true } },
    in_progress: { ...OPEN, filter: { filter_to_drafts: true } },
  },
};

type Viewer = "instructor" | "student" | "other";

export function viewerOf(role?: Role): Viewer {
  if (role === "student") return role;
  return role === "teacher" || role === "org_admin" ? "instructor" : "other";
}

export interface FeedPlace {
  classId: string;
  folderId?: string;
}

/** A page of what a class has to do. */
export function pageQuestion(
  { classId, folderId }: FeedPlace,
  { states, filter }: FeedQuestion,
  user_id?: string,
) {
  const params = { class_id: classId, user_id, prompt_states: states.join(","), folder_id: folderId };
  return ["/api/prompt/feed", { ...params, ...filter }] as const;
}

/** The page's start asks for the first ones before their screen is there. */
export function firstOfActivities(
  { classId = "", folderId, filter }: RouteParams,
  { role, personId }: AccountToOpen,
): Question[] {
  const page = pageQuestion({ classId, folderId }, getFeedQuestion(viewerOf(role), filter), personId);
  return [classQuestion(classId), ...(filter === "calendar" ? [] : [page])];
}

export function getFeedQuestion(viewer: Viewer, filter = ""): FeedQuestion {
  if (viewer === "other") return { states: [] };
  return QUESTIONS[viewer][filter] ?? (viewer === "student" ? OPEN : ASSIGNED);
}
