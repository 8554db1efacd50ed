import type { EditedAttachment } from "../records/item_editor_data";
import { postStore } from "./post_store";
import { preparePages } from "./prepare_pages";
import type { UnfinishedPost } from "./unfinished_post";

/**
 * A device that is almost full may still have room for the strokes, without the files that haven't gone up yet. Answers what it
 * has kept.
 */
export async function savePost(post: UnfinishedPost): Promise<UnfinishedPost> {
  try {
    await postStore.save(post);
    return post;
  } catch (error) {
    if (post.type !== "canvas") throw error;
    const { pageData, unSavedObjects } = preparePages(post.data.pageData, {});
    const lost = [...post.data.unSavedObjects, ...unSavedObjects];
    const data = { ...post.data, pageData, unSavedObjects: lost, files: {} };
    const lighter = { ...post, data, attachment: withoutFile(post.attachment) };
    await postStore.save(lighter);
    return lighter;
  }
}

/** What has gone up by itself is known by its id. */
export const withoutFile = (attachment: EditedAttachment | null): EditedAttachment | null =>
  attachment?.pdfS3Path ? { ...attachment, file: undefined } : null;
