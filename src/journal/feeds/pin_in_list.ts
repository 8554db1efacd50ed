import { pinPost, unpinPost } from "../records/moderation";
import type { Post, PostEntry } from "../records/posts";
import type { PagedList } from "../../console/data/paged_list";
import { sortPinnedInList } from "./sort_pinned";

/** A post goes to the top of its feed. Others may have to make room for it there. */
export async function pinInList(list: PagedList<PostEntry>, post: Post): Promise<void> {
  if (!(await pinPost(post))) return;
  list.reorder(sortPinnedInList);
  window.scrollTo({ top: 0 });
}

export async function unpinInList(list: PagedList<PostEntry>, post: Post): Promise<void> {
  if (await unpinPost(post)) list.reorder(sortPinnedInList);
}
