import { UnfinishedWork } from "../../core/storage/unfinished_work";
import { EditMode, type PostContext, type UnfinishedPost } from "./unfinished_post";

const posts = new UnfinishedWork<UnfinishedPost>("posts");

/** The same stored post may be open in two tabs. */
const idOf = ({ classId, itemId, editId, newItemId }: PostContext) =>
  itemId ? `${classId} ${itemId} ${editId}` : `${classId} ${newItemId}`;

/** Unfinished posts. Somebody may work on several for the same class, each in a tab of its own. */
export const postStore = {
  get: (context: PostContext) => posts.get(context.personId, idOf(context)),

  /** All of theirs, the latest first. */
  async find(personId: string): Promise<UnfinishedPost[]> {
    const found = await posts.find(personId);
    for (const { id, work } of found) {
      if (id === idOf(work) || (await this.get(work))) continue;
      // From when a stored post was kept once, whatever tab had it.
      await this.save(work);
      await posts.remove(personId, id);
    }
    return found.map(({ work }) => work).sort((one, other) => other.timestamp - one.timestamp);
  },

  save: (post: UnfinishedPost) => posts.save(post, post.personId, idOf(post)),
  remove: (context: PostContext) => posts.remove(context.personId, idOf(context)),

  /**
   * Somebody goes on with it, and has it for themselves from then on: a question about it that is still open in another tab
   * no longer reaches it.
   */
  async take(post: UnfinishedPost, personId: string): Promise<UnfinishedPost> {
    const taken = { ...post, id: crypto.randomUUID(), personId };
    await this.save(taken);
    if (personId !== post.personId) await this.remove(post);
    return taken;
  },

  /** What it was for has gone, be it the stored post that it changes or its class: it goes on as a post of its own. */
  async makeNew(
    post: UnfinishedPost,
    { newItemId = crypto.randomUUID() as string, classId = post.classId } = {},
  ): Promise<UnfinishedPost> {
    const promptId = classId === post.classId ? post.promptId : undefined;
    const made = {
      ...post,
      newItemId,
      classId,
      itemId: undefined,
      itemVersion: undefined,
      editId: undefined,
      promptId,
      promptTemplateItemId: promptId && post.promptTemplateItemId,
      isPostDeleted: true,
      editMode: promptId ? EditMode.NEW_PROMPT_RESPONSE : EditMode.NEW_POST,
    };
    await this.save(made);
    await this.remove(post);
    return made;
  },
};
