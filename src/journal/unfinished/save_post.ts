import type { EditedAttachment } from "../records/item_editor_data";
import { postStore } from "./post_store";
import { preparePages } from "./prepare_pages";
import type { UnfinishedPost } from "./unfinished_post";

type UnfinishedDrawing = UnfinishedPost & { type: "canvas" };

/**
 * A device that is almost full may still have room for the strokes: without the pictures of the pages, which can be made again,
 * or else without the files that haven't gone up yet. Answers what it has kept.
 */
export async function savePost(post: UnfinishedPost): Promise<UnfinishedPost> {
  if (post.type !== "canvas") return save(post);
  return save(post)
    .catch(() => save(withoutPictures(post)))
    .catch(() => save(withoutFiles(withoutPictures(post))));
}

async function save(post: UnfinishedPost): Promise<UnfinishedPost> {
  await postStore.save(post);
  return post;
}

const withoutPictures = (post: UnfinishedDrawing): UnfinishedDrawing => ({
  ...post,
  data: { ...post.data, compositeImageURLs: {}, compositeImageScaleMappings: {} },
  attachment: withoutFile(post.attachment),
});

function withoutFiles(post: UnfinishedDrawing): UnfinishedDrawing {
  const { pageData, unSavedObjects } = preparePages(post.data.pageData, {});
  const lost = [...post.data.unSavedObjects, ...unSavedObjects];
  return { ...post, data: { ...post.data, pageData, unSavedObjects: lost, files: {}, recording: undefined } };
}

/** What has gone up by itself is known by its id. */
export const withoutFile = (attachment: EditedAttachment | null): EditedAttachment | null =>
  attachment?.pdfS3Path ? { ...attachment, file: undefined } : null;
