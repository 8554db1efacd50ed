import { runInAction } from "mobx";
import { accountService } from "../../console/account/account_service";
import { alertService } from "../../console/alerts/alert_service";
import { router } from "../../console/router/console_router";
import { TEACHER_PRIVATE_TAG_ID, type ItemRecord } from "../../core/records/item";
import { changePost, orTell } from "../records/change_post";
import { isWaiting } from "../records/moderation";
import type { FeedCard } from "./feed_card";

/** Puts a post on the class's blog, or takes it away again, after a question. */
export async function publishToBlog({ item, place, isOnBlog }: FeedCard): Promise<void> {
  if (item.tag_ids.includes(TEACHER_PRIVATE_TAG_ID)) {
    alertService.openAlertModal(
      "Cannot Publish Private Items to Blog",
      "Please remove this item from the Private (Teacher Only) folder and then publish to the blog.",
    );
    return;
  }
  const isPublished = Boolean(item.published_to_blog);
  const [question, button, color] = isPublished
    ? ["Remove this item from the blog?", "Remove from Blog", "DANGER"]
    : [
        `Publish this item to the blog${isWaiting(item) ? " once it is approved" : ""}?`,
        "Publish to Blog",
        "SUCCESS",
      ];
  const isConfirmed = await new Promise<boolean>((answer) => {
    alertService.openColorMessageModal(
      null,
      question,
      button,
      color!,
      () => answer(true),
      () => answer(false),
    );
  });
  if (!isConfirmed) return;
  const url = isPublished ? "/api/item/remove_blog" : "/api/item/add_blog";
  const reply = await orTell(
    changePost<{ item: ItemRecord }>(url, {
      item_id: item.item_id,
      class_id: router.current?.params.classId,
      user_id: accountService.personId,
    }),
  );
  if (!reply) return;
  const { published_to_blog, approval_status, tag_ids } = reply.item;
  runInAction(() => Object.assign(item, { published_to_blog, approval_status, tag_ids }));
  if (isPublished && isOnBlog) place.removeFromFeedFn?.(item);
}
