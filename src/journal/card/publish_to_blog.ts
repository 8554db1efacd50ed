/*
 * Toggles a post's place on the class blog. Private posts are turned away first, then a question
 * suited to the present state is asked, and only a yes leads to a request. After a removal, the
 * feed is touched only if the card was shown on the blog.
 */
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { TEACHER_PRIVATE_TAG_ID } from "../../core/records/item";
import { ask, tell } from "../../design/dialogs/ask";
import { changePost } from "../records/change_post";
import { removeFromBlog } from "../records/moderation";
import { isWaiting } from "../records/posts";
import type { FeedCard } from "./feed_card";

/** Puts a post on the class's blog, or takes it away again, after a question. */
export async function publishToBlog({ item, place, isOnBlog }: FeedCard): Promise<void> {
  if (item.tag_ids.includes(TEACHER_PRIVATE_TAG_ID)) {
    void tell({
      title: "Cannot Publish Private Items to Blog",
      message: "Please remove this item from the Private (Teacher Only) folder and then publish to the blog.",
    });
    return;
  }
  // Read once before the question and used again after it, so the request matches what the person
  // agreed to.
  const isPublished = Boolean(item.published_to_blog);
  // Changes only the wording of the question; the request is the same either way.
  const waits = isWaiting(item) || accountStore.currentRole === "student";
  const isConfirmed = isPublished
    ? await ask({ message: "Remove this item from the blog?", ok: "Remove from Blog", tone: "DANGER" })
    : await ask({
        message: `Publish this item to the blog${waits ? " once it is approved" : ""}?`,
        ok: "Publish to Blog",
        tone: "SUCCESS",
      });
  if (!isConfirmed) return;
  const fields = { class_id: router.current?.params.classId, user_id: accountStore.personId };
  if (!isPublished) {
    await orTell(changePost(item, "/api/item/add_blog", fields));
    return;
  }
  // A removal that failed leaves the feed alone. In the journal the post stays where it is, since
  // it has only left the blog.
  if (!(await removeFromBlog(item, fields)) || !isOnBlog) return;
  place.removeFromFeedFn?.(item);
  // They have one post less there.
  classDataManager.noteStudentsChange();
}
