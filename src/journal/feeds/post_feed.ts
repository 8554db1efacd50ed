import type { ServerRequest } from "../../console/requests/server_request";
import type { ServerParams } from "../../console/requests/server_service";
import { serverService } from "../../console/requests/server_service";
import type { ErrorDict } from "../../core/records/errors";
import type { JournalFeedPage } from "../../core/records/item";
import { entryId, holdEntries, type HeldEntry } from "../records/held_item";
import { PagedList, type ListPage } from "./paged_list";

interface Feed<Reply> {
  url: string;
  /** Read for each page. */
  getParams: () => ServerParams;
  /** How many posts a page brings, and the first one where that differs. */
  limit: number;
  firstLimit?: number;
  /** Where the reply hides its posts; most feeds name them alike. */
  read?: (reply: Reply) => JournalFeedPage["items"];
  onReply?: (reply: Reply, isFirst: boolean) => void;
}

/** A list of posts that comes from one address of the service. */
export function createPostFeed<Reply = JournalFeedPage>(feed: Feed<Reply>): PagedList<HeldEntry> {
  const { url, getParams, limit, firstLimit = limit, onReply } = feed;
  const read = feed.read ?? ((reply: Reply) => (reply as JournalFeedPage).items);
  return new PagedList<HeldEntry>({
    idOf: entryId,
    request(
      startKey: string | null,
      onPage: (page: ListPage<HeldEntry>) => void,
      onFailure: (error: ErrorDict) => void,
    ) {
      const params = { ...getParams(), limit: startKey ? limit : firstLimit, start_key: startKey };
      return serverService.makeGetRequest<Reply>(
        url,
        params,
        (reply) => {
          const { objects, last_key } = read(reply);
          onPage({ entries: holdEntries(objects), nextKey: last_key });
          onReply?.(reply, !startKey);
        },
        onFailure,
      ) as ServerRequest;
    },
  });
}
