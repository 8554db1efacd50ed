import { keptFiles } from "../../core/storage/kept_files";
import { UnfinishedWork } from "../../core/storage/unfinished_work";
import { changeFiles, filesOf } from "./post_files";
import { EditMode, type PostContext, type UnfinishedPost } from "./unfinished_post";

const posts = new UnfinishedWork<UnfinishedPost>("posts");

/** The same stored post may be open in two tabs. */
const idOf = ({ classId, itemId, editId, newItemId }: PostContext) =>
  itemId ? `${classId} ${itemId} ${editId}` : `${classId} ${newItemId}`;

/**
 * Stays within the post. While somebody speaks it is a new file each time: were the page to end before that is stored, nothing
 * would be left of what they have said.
 */
const isVoice = ({ type }: Blob): boolean => type.startsWith("audio/");

async function withFiles(post: UnfinishedPost): Promise<UnfinishedPost> {
  if (!filesOf(post).length) return post;
  const find = await keptFiles.read(post.personId, idOf(post));
  return changeFiles(post, (file) => (file instanceof Blob ? file : find(file)));
}

/** Unfinished posts. Somebody may work on several for the same class, each in a tab of its own. */
export const postStore = {
  async get(context: PostContext): Promise<UnfinishedPost | undefined> {
    const post = await posts.get(context.personId, idOf(context));
    return post && withFiles(post);
  },

  /** All of theirs, the latest first, to show them. `get` has what is written or sent again. */
  async find(personId: string): Promise<UnfinishedPost[]> {
    const found = await posts.find(personId, { onlyShown: true });
    const latestFirst = found.map(({ work }) => work).sort((one, other) => other.timestamp - one.timestamp);
    return Promise.all(latestFirst.map(withFiles));
  },

  async save(post: UnfinishedPost): Promise<void> {
    await this.savePages(post);
    await this.saveFiles(post);
  },

  /** The files of a drawing follow: they may take long. Without room for its voices they are missing later. */
  savePages: (post: UnfinishedPost, hasRoom = true) =>
    posts.save(
      changeFiles(post, (file) =>
        file instanceof Blob && !(hasRoom && isVoice(file)) ? keptFiles.describe(file) : file,
      ),
      post.personId,
      idOf(post),
    ),

  saveFiles: (post: UnfinishedPost) =>
    keptFiles.save(
      (filesOf(post) as Blob[]).filter((file) => !isVoice(file)),
      post.personId,
      idOf(post),
    ),

  async remove(context: PostContext): Promise<void> {
    await posts.remove(context.personId, idOf(context));
    // Nobody waits for a film that is still being stored. Should the page end before, the next post does it.
    keptFiles.forget(context.personId, idOf(context)).catch(() => {});
  },

  async forgetStrayFiles(): Promise<void> {
    for (const [personId, id] of await keptFiles.findPieces()) {
      if (!(await posts.has(personId, id))) await keptFiles.forget(personId, id);
    }
  },

  /**
   * Somebody goes on with it, and has it for themselves from then on: a question about it that is still open in another tab
   * no longer reaches it.
   */
  async take(post: UnfinishedPost, personId: string): Promise<UnfinishedPost> {
    const taken = { ...post, id: crypto.randomUUID(), personId };
    if (personId !== post.personId) return move(post, taken);
    await this.save(taken);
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
      // Another class has other students and folders.
      chosen: classId === post.classId ? post.chosen : undefined,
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
    return move(post, made);
  },
};

/** A device without room for the files of both keeps the first alone. They are read anew: in Safari the former end here. */
async function move(post: UnfinishedPost, moved: UnfinishedPost): Promise<UnfinishedPost> {
  try {
    await postStore.save(moved);
  } catch (error) {
    await postStore.remove(moved);
    throw error;
  }
  await postStore.remove(post);
  return (await postStore.get(moved).catch(() => undefined)) ?? moved;
}
