import { keptPage } from "../../console/feed_cache/feed_response_cache";
import { get } from "../../core/api/request";
import type { JournalFeedPage } from "../../core/records/item";
import { filterParams, type JournalPlace } from "../../console/navigation/journal_path";
import { isQueue, journalQuestion } from "./questions";

const firstPage = (place: JournalPlace) =>
  keptPage<JournalFeedPage>(
    "journal",
    { classId: place.classId, ...filterParams(place) },
    "journal-feed-cache-expiration-seconds",
  );

/** The first page of a class's journal, if it is still here from a moment ago. */
export function getKeptJournalPage(place: JournalPlace): JournalFeedPage | undefined {
  return isQueue(place) ? undefined : firstPage(place).read();
}

/** A page of a class's journal or of what waits there. */
export function requestJournalPage(
  place: JournalPlace,
  startKey: string | null,
  signal: AbortSignal,
  shown: number,
): Promise<JournalFeedPage> {
  const request = get<JournalFeedPage>(...journalQuestion(place, startKey, shown), { signal });
  return !isQueue(place) && !startKey ? firstPage(place).keep(request) : request;
}
