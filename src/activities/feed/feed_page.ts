import type { ListPage, ListSource } from "../../console/data/paged_list";
import { keptPage } from "../../console/feed_cache/feed_response_cache";
import { accountStore } from "../../core/account/account_store";
import { get } from "../../core/api/request";
import type { Activity } from "../../core/records/activity";
import { takePage, type FeedReply } from "../requests";
import { pageQuestion, type FeedPlace, type FeedQuestion } from "./feed_question";

/** The pages of what a class has to do. `onCount` hears with the first one how much of it a student hasn't begun. */
export function feedPages(
  { classId, folderId }: FeedPlace,
  { states, filter = {} }: FeedQuestion,
  onCount: (toDo: number) => void,
): Pick<ListSource<Activity>, "request" | "kept"> {
  const isStudent = accountStore.currentRole === "student";
  const first = keptPage<ListPage<Activity>>(
    isStudent ? "studentPrompts" : "prompts",
    { classId, folderId, promptsFilter: states.join(","), studentFilter: Object.keys(filter).join(",") },
    isStudent ? "student-activity-feed-cache-expiration-seconds" : "activity-feed-cache-expiration-seconds",
  );
  const ask = async (startKey: string | null, signal: AbortSignal) => {
    const userId = accountStore.authUser?.person_id;
    const [path, params] = pageQuestion({ classId, folderId }, { states, filter }, userId);
    const reply = await get<FeedReply>(path, { ...params, start_key: startKey }, { signal });
    // With a later page it would count what is missing further up.
    if (!startKey && reply.assigned_prompt_count !== undefined) onCount(reply.assigned_prompt_count);
    return takePage(reply);
  };
  return {
    kept: first.read,
    request: (startKey, signal) => (startKey ? ask(startKey, signal) : first.keep(ask(null, signal))),
  };
}
