import { router } from "../../console/router/console_router";
import { get } from "../../core/api/request";
import type { JournalFeedPage } from "../../core/records/item";
import { entryId, posts, type PostEntry } from "../records/posts";
import { withNewPostFirst } from "./new_post";
import { PagedList } from "../../console/data/paged_list";

interface Feed<Reply> {
  path: string;
  /** Read for each page. */
  getParams: () => object;
  /** How many posts a page brings, and the first one where that differs. */
  limit: number;
  firstLimit?: number;
  /** Where the reply hides its posts; most feeds name them alike. */
  read?: (reply: Reply) => JournalFeedPage["items"];
  onReply?: (reply: Reply) => void;
}

/** A list of posts that comes from one address of the service. */
export function createPostFeed<Reply = JournalFeedPage>(feed: Feed<Reply>): PagedList<PostEntry> {
  const { path, getParams, limit, firstLimit = limit, onReply } = feed;
  const read = feed.read ?? ((reply: Reply) => (reply as JournalFeedPage).items);
  return new PagedList<PostEntry>({
    idOf: entryId,
    page: () => router.location,
    isListed: (entry) => posts.isThere(entry),
    async request(startKey, signal, shown) {
      const params = { ...getParams(), limit: startKey || shown ? limit : firstLimit, start_key: startKey };
      const reply = await get<Reply>(path, params, { signal });
      onReply?.(reply);
      const { objects, last_key } = read(reply);
      const entries = posts.takeEntries(objects);
      return { entries: startKey ? entries : withNewPostFirst(entries), nextKey: last_key };
    },
  });
}
