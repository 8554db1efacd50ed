import type { ListPage } from "../../console/data/paged_list";
import { getResponse, setResponse } from "../../console/feed_cache/feed_response_cache";
import { badgeCountsService } from "../../console/navigation/badge_counts_service";
import { accountStore } from "../../core/account/account_store";
import { get } from "../../core/api/request";
import { flagStore } from "../../core/flags/flag_store";
import type { Activity } from "../../core/records/activity";
import { takePage, type FeedReply } from "../requests";
import type { FeedQuestion } from "./feed_question";

interface Place {
  classId: string;
  folderId?: string;
}

/** A page of what a class has to do. The first one may still be here from a moment ago. */
export async function requestFeedPage(
  { classId, folderId }: Place,
  { states, filter = {} }: FeedQuestion,
  startKey: string | null,
): Promise<ListPage<Activity>> {
  const ask = async () => {
    const reply = await get<FeedReply>("/api/prompt/feed", {
      class_id: classId,
      user_id: accountStore.authUser?.person_id,
      prompt_states: states.join(","),
      start_key: startKey ?? undefined,
      folder_id: folderId,
      ...filter,
    });
    if (reply.assigned_prompt_count !== undefined) {
      badgeCountsService.setActivitiesCount(classId, reply.assigned_prompt_count);
    }
    return takePage(reply);
  };
  if (startKey) return ask();
  const isStudent = accountStore.currentRole === "student";
  const cache = isStudent ? "studentPrompts" : "prompts";
  const key = {
    classId,
    folderId,
    promptsFilter: states.join(","),
    studentFilter: Object.keys(filter).join(","),
  };
  const kept = getResponse<ListPage<Activity>>(cache, key);
  if (kept) return kept;
  const askedAt = performance.now();
  const page = await ask();
  const seconds = flagStore.value(
    isStudent ? "student-activity-feed-cache-expiration-seconds" : "activity-feed-cache-expiration-seconds",
  );
  setResponse(cache, key, page, { timeToLive: Number(seconds) * 1000, askedAt });
  return page;
}
