import { FEED_TYPES } from "../../console/constants/states";
import { classQuestion } from "../../console/data/class_data_manager";
import {
  filterParams,
  getFeedType,
  readFilter,
  type JournalPlace,
} from "../../console/navigation/journal_path";
import type { RouteParams } from "../../console/router/search";
import { accountStore } from "../../core/account/account_store";
import type { AccountToOpen } from "../../core/account/open_account";
import type { Question } from "../../core/api/ahead";

// What the journals and the editor ask. The page's start knows it, too, and asks before their screen is there.

/** The first posts fill the window; more of them would only keep one waiting. */
const FIRST_PAGE = 3;
const NEXT_PAGES = 10;

export const isQueue = ({ feedType }: JournalPlace) => feedType === FEED_TYPES.unapproved;

/** A page of a class's journal or of what waits there, for those who teach. */
export function journalQuestion(place: JournalPlace, start_key: string | null = null, shown = 0) {
  const limit = isQueue(place) || start_key || shown > FIRST_PAGE ? NEXT_PAGES : FIRST_PAGE;
  const params = { class_id: place.classId, ...filterParams(place), start_key, limit };
  return [isQueue(place) ? "/api/class/approval_queue_v2" : "/api/class/feed_v2", params] as const;
}

export const STUDENT_FEED = { path: "/api/class/feed_v2", limit: 10 };

export function studentFeedParams(params: RouteParams, user_id?: string | null) {
  return { class_id: params.classId, ...filterParams(readFilter(params)), user_id };
}

/** The first post shows at once, and the others while it is looked at. */
export const FAMILY_PAGES = { firstLimit: 1, limit: 8 };
export const FAMILY_FEED = "/api/person/parent/feed";

export function firstOfJournal(params: RouteParams): Question[] {
  const { classId = "" } = params;
  const feedType = getFeedType(params);
  const posts = journalQuestion({ classId, feedType, ...readFilter(params) });
  return [classQuestion(classId), ...(feedType === FEED_TYPES.calendar ? [] : [posts])];
}

export function firstOfStudent(params: RouteParams, { personId }: AccountToOpen): Question[] {
  const { path, limit } = STUDENT_FEED;
  return [classQuestion(params.classId), [path, { ...studentFeedParams(params, personId), limit }]];
}

export const firstOfFamily = (): Question[] => [[FAMILY_FEED, { limit: FAMILY_PAGES.firstLimit }]];

/** The whole post, with the saved canvas of each page. */
export function wholePostQuestion(item_id: string, user_id?: string | null) {
  return ["/api/item_v2", { item_id, send_data: "1", load_content: "1", user_id }] as const;
}

/**
 * The student for whom a post is made. Who is signed in as a student works for nobody else: the address may be one that
 * another child has left on this device.
 */
export function studentAtWork(
  { userId, studentId }: RouteParams,
  role = accountStore.currentRole,
  personId = accountStore.personId,
): string | undefined {
  const named = userId ?? studentId;
  return named && role === "student" && personId ? personId : named;
}

export function firstOfEditor(params: RouteParams, { role, personId }: AccountToOpen): Question[] {
  return [wholePostQuestion(params.itemId ?? "", studentAtWork(params, role, personId))];
}
