import { FEED_TYPES } from "../../console/constants/states";
import { getResponse, setResponse } from "../../console/feed_cache/feed_response_cache";
import type { JournalFilter } from "../../console/navigation/journal_path";
import { get } from "../../core/api/request";
import { flagStore } from "../../core/flags/flag_store";
import type { JournalFeedPage } from "../../core/records/item";

/** The first posts fill the window; more of them would only keep one waiting. */
const FIRST_PAGE = 3;
const NEXT_PAGES = 10;

interface Place extends JournalFilter {
  classId: string;
  feedType: string;
}

/** What the service calls the filters of a journal. */
export function filterParams({ studentId, groupId, folderId }: JournalFilter) {
  return { student_id: studentId, folder_id: folderId, student_group_id: groupId };
}

/** A page of a class's journal or of what waits there. The first one may still be here from a moment ago. */
export async function requestJournalPage(
  place: Place,
  startKey: string | null,
  signal: AbortSignal,
): Promise<JournalFeedPage> {
  const { classId, feedType, ...filter } = place;
  const isQueue = feedType === FEED_TYPES.unapproved;
  const isKept = !isQueue && !startKey;
  const { studentId, folderId, groupId: studentGroupId } = filter;
  const cacheKey = { classId, studentId, folderId, studentGroupId };
  const kept = isKept && getResponse<JournalFeedPage>("journal", cacheKey);
  if (kept) return kept;
  const askedAt = performance.now();
  const page = await get<JournalFeedPage>(
    isQueue ? "/api/class/approval_queue_v2" : "/api/class/feed_v2",
    {
      class_id: classId,
      ...filterParams(filter),
      start_key: startKey,
      limit: isKept ? FIRST_PAGE : NEXT_PAGES,
    },
    { signal },
  );
  if (isKept) {
    const seconds = flagStore.value("journal-feed-cache-expiration-seconds");
    setResponse("journal", cacheKey, page, { timeToLive: Number(seconds) * 1000, askedAt });
  }
  return page;
}
