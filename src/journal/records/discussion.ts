import { accountStore } from "../../core/account/account_store";
import type { ItemRecord } from "../../core/records/item";
import type { Discussion } from "../../creative_tools";
import { changedComment, COMMENT_ENDPOINTS, newComment } from "./comments";
import { approveComment, deleteComment } from "./moderation";
import { posts } from "./posts";
import { begunVoices, sendVoice, voicePlace } from "./voice_comments";

/** The comments on a post that was loaded for the editor: those that its journal shows. */
export function discussionOf(item: ItemRecord): Discussion {
  // The pages hold whole drawings here, which only the editor wants.
  const post = posts.find(item.item_id) ?? posts.take({ ...item, pages: undefined });
  posts.updateComments(post, item);
  const endpoint = COMMENT_ENDPOINTS.journal;
  return {
    get comments() {
      return post.comments.objects;
    },
    newComment: newComment(post, accountStore.currentUser),
    changeOf: (comment) => changedComment(comment, post),
    async addVoice(voice) {
      const user_id = accountStore.personId!;
      // Who gives up finds it where voices are recorded in the journal.
      await begunVoices.save(voice, user_id, voicePlace(endpoint, post.item_id)).catch(() => {});
      await sendVoice(endpoint, post, { user_id }, voice, user_id);
    },
    approve: (comment) => approveComment(comment, post.item_id),
    delete: (comment) => deleteComment(comment, post),
  };
}
