import { getResponse, setResponse } from "../../console/feed_cache/feed_response_cache";
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import { getActivities, type ActivityPage, type FeedQuestion } from "../requests";

/** A page of what a class has to do. The first one may still be here from a moment ago. */
export async function requestFeedPage(
  question: FeedQuestion,
  startKey: string | null,
): Promise<ActivityPage> {
  if (startKey) return getActivities({ ...question, startKey });
  const isStudent = accountStore.currentRole === "student";
  const cache = isStudent ? "studentPrompts" : "prompts";
  const { classId, folderId, states, filter = {} } = question;
  const key = {
    classId,
    folderId,
    promptsFilter: states.join(","),
    studentFilter: Object.keys(filter).join(","),
  };
  const kept = getResponse<ActivityPage>(cache, key);
  if (kept) return kept;
  const askedAt = performance.now();
  const page = await getActivities(question);
  const seconds = flagStore.value(
    isStudent ? "student-activity-feed-cache-expiration-seconds" : "activity-feed-cache-expiration-seconds",
  );
  setResponse(cache, key, page, { timeToLive: Number(seconds) * 1000, askedAt });
  return page;
}
