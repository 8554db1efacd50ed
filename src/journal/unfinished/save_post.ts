import { loggingService } from "../../core/logging/logging_service";
import { postStore } from "./post_store";
import type { UnfinishedPost } from "./unfinished_post";

/**
 * A device that is almost full may still have room for the strokes: without the pictures of the pages, which can be made again,
 * or else without the voices, too. What isn't stored of the files then will be missed when somebody goes on: they follow,
 * and `hasFiles` tells whether all have found room.
 */
export async function savePost(post: UnfinishedPost): Promise<{ hasFiles: Promise<boolean> }> {
  let hasVoices = true;
  try {
    await postStore.savePages(post);
  } catch (error) {
    if (post.type !== "canvas") throw error;
    const data = { ...post.data, compositeImageURLs: {}, compositeImageScaleMappings: {} };
    const strokes = { ...post, data };
    await postStore.savePages(strokes).catch(() => {
      hasVoices = false;
      return postStore.savePages(strokes, false);
    });
  }
  const hasFiles = postStore.saveFiles(post).then(
    () => hasVoices,
    (error: unknown) => {
      loggingService.warn("Files of unfinished work could not be kept", { error });
      return false;
    },
  );
  return { hasFiles };
}
