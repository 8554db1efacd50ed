import { FEED_TYPES } from "../../console/constants/states";
import { keptPage } from "../../console/feed_cache/feed_response_cache";
import type { JournalFilter } from "../../console/navigation/journal_path";
import { get } from "../../core/api/request";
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

const firstPage = ({ classId, studentId, folderId, groupId: studentGroupId }: Place) =>
  keptPage<JournalFeedPage>(
    "journal",
    { classId, studentId, folderId, studentGroupId },
    "journal-feed-cache-expiration-seconds",
  );

const isQueue = ({ feedType }: Place) => feedType === FEED_TYPES.unapproved;

/** The first page of a class's journal, if it is still here from a moment ago. */
export function getKeptJournalPage(place: Place): JournalFeedPage | undefined {
  return isQueue(place) ? undefined : firstPage(place).read();
}

/** A page of a class's journal or of what waits there. */
export function requestJournalPage(
  place: Place,
  startKey: string | null,
  signal: AbortSignal,
): Promise<JournalFeedPage> {
  const isKept = !isQueue(place) && !startKey;
  const request = get<JournalFeedPage>(
    isQueue(place) ? "/api/class/approval_queue_v2" : "/api/class/feed_v2",
    {
      class_id: place.classId,
      ...filterParams(place),
      start_key: startKey,
      limit: isKept ? FIRST_PAGE : NEXT_PAGES,
    },
    { signal },
  );
  return isKept ? firstPage(place).keep(request) : request;
}
