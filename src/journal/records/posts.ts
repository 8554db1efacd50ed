import { observable, runInAction } from "mobx";
import { accountStore } from "../../core/account/account_store";
import type { RecordList } from "../../core/records/account";
import { APPROVAL_STATUS } from "../../core/records/enums";
import type {
  ApprovalInfoEntry,
  CommentsReply,
  FeedEntry,
  ItemComment,
  ItemPageRecord,
  ItemRecord,
} from "../../core/records/item";
import { RecordsOnShow } from "../../core/store/records_on_show";
import { renew } from "../../core/store/renew";
import { clearWithUser } from "../../core/store/user_data";
import { WrittenComments } from "./written_comments";

/** Text that can be shown in the reader's language. Then `text` holds the translation. */
export interface TranslatedText {
  text?: string;
  original_text?: string;
  showing_translation?: boolean;
}

export interface PostComment extends ItemComment, TranslatedText {
  /** Somebody decides about it, and the service hasn't answered yet. */
  isBusy?: boolean;
}

export interface PostPage extends ItemPageRecord {
  translated_caption?: string;
}

/** A post as all screens hold it. What they note on it never goes to the service. */
export interface Post extends Omit<ItemRecord, "comments" | "pages">, TranslatedText {
  /** All that are known, the latest last. */
  comments: RecordList<PostComment>;
  pages?: RecordList<PostPage>;
  /** Somebody decides about it, and the service hasn't answered yet. */
  isBusy?: boolean;
}

export type PostEntry = { type: "item"; item: Post } | { type: "comment"; comment: PostComment };

/**
 * The posts of the journals: one record for each id, whichever list or dialog shows it, so that a like in one shows in
 * all. Posts of the blog, of messages and of shared links aren't among them: what one may do with a post depends on
 * where one meets it.
 */
class PostStore {
  readonly #posts = new RecordsOnShow<Post>();
  readonly #comments = new RecordsOnShow<PostComment>();
  /** The versions that decisions have made of posts and comments; none follows a deletion. */
  readonly #decided = observable.map<string, number>();
  readonly #written = new WrittenComments();
  /** Lists that were kept bring the same ones again. */
  readonly #known = new WeakSet<ItemRecord>();

  constructor() {
    // The next person has other rights, and mustn't see hidden comments.
    const clear = () => this.#clear();
    clearWithUser({ clearUserData: clear, clearRoleData: clear });
  }

  /** Where a reply arrives: always the same object for the same id. */
  take(record: ItemRecord): Post {
    const held = this.#posts.find(record.item_id);
    const isKnown = this.#known.has(record);
    this.#known.add(record);
    if (!held) return this.#posts.add(record.item_id, holdApart(this.#withOwnComments(record)));
    // What was heard of the post since holds.
    if (!isKnown) renewPost(held, this.#withOwnComments(record));
    return held;
  }

  /** For replies about a post on show, which may be none of these. */
  update(post: Post, record: ItemRecord): void {
    if (this.find(post.item_id) === post) this.take(record);
    else renewPost(post, record);
  }

  updateComments(post: Post, reply: CommentsReply): void {
    const isShared = accountStore.isClassCodeSharedStudent();
    const { comments, num_comments } = isShared ? this.#written.take(post.item_id, reply) : reply;
    const isOwn = this.find(post.item_id) === post;
    const objects = isOwn ? comments.objects.map((one) => this.takeComment(one)) : comments.objects;
    runInAction(() => Object.assign(post, { comments: { objects }, num_comments }));
  }

  #withOwnComments(record: ItemRecord): ItemRecord {
    const all = this.#written.addTo(record.item_id, record);
    const comments = all.comments?.objects.map((comment) => this.takeComment(comment)) ?? [];
    return { ...all, comments: { objects: comments } };
  }

  takeComment(record: ItemComment): PostComment {
    const held = this.#comments.find(record.comment_id);
    if (!held) return this.#comments.add(record.comment_id, observable(record));
    if (record.version >= held.version) {
      runInAction(() => {
        if (record.version > held.version) forgetTranslation(held);
        Object.assign(held, record, held.showing_translation && { text: held.text });
      });
    }
    return held;
  }

  /** An entry of a list. Kinds that this page doesn't know are left out. */
  takeEntries(entries: readonly FeedEntry[]): PostEntry[] {
    return entries.flatMap((entry): PostEntry[] => {
      if (entry.type === "item") return [{ type: "item", item: this.take(entry.item) }];
      return entry.type === "comment" ? [{ type: "comment", comment: this.takeComment(entry.comment) }] : [];
    });
  }

  find(id?: string): Post | undefined {
    return id === undefined ? undefined : this.#posts.find(id);
  }

  /** Somebody has decided about it, and made that version of it. Without a version it was deleted. */
  noteDecision(id: string, version = Infinity): void {
    this.#decided.set(id, version);
  }

  /** `shown` is the comment that was decided about: on a blog it is none of these. */
  noteApproval(id: string, version: number, shown?: PostComment): void {
    runInAction(() => {
      const [post, comment] = [this.#posts.find(id), shown ?? this.#comments.find(id)];
      if (post)
        Object.assign(post, { version, approval_status: APPROVAL_STATUS.APPROVED, waits_for_blog: false });
      if (comment) Object.assign(comment, { version, is_approved: true });
      this.noteDecision(id, version);
    });
  }

  /** Whether it was decided about since it was in that version. */
  isDecided({ obj_id, version }: ApprovalInfoEntry): boolean {
    return (this.#decided.get(obj_id) ?? -Infinity) >= version;
  }

  /** False for what was deleted, and for comments on it. */
  isThere(entry: PostEntry): boolean {
    const ids = entry.type === "item" ? [] : [entry.comment.item?.item_id ?? ""];
    return ![entryId(entry), ...ids].some((id) => this.#decided.get(id) === Infinity);
  }

  #clear(): void {
    this.#posts.clear();
    this.#comments.clear();
    this.#written.clear();
    this.#decided.clear();
  }
}

export const posts = new PostStore();

/** A post that is no journal's, or seen by its link alone. */
export function holdApart(record: ItemRecord): Post {
  return observable(record as Post);
}

export function entryId(entry: PostEntry): string {
  return entry.type === "item" ? entry.item.item_id : entry.comment.comment_id;
}

/** Takes over what the service says of the post now. An older version changes nothing. */
export function renewPost(post: Post, record: ItemRecord): void {
  if (record.version < post.version) return;
  const isSameVersion = record.version === post.version;
  const reply = {
    ...record,
    ...(isSameVersion && stillShown(post, record)),
    comments: mergeComments(post.comments, record),
  };
  renew(
    post,
    reply,
    Object.keys(post).filter((name) => name !== "isBusy"),
  );
}

/** Whether a teacher has still to approve it. */
export function isWaiting({ approval_status }: Pick<ItemRecord, "approval_status">): boolean {
  return approval_status === APPROVAL_STATUS.TO_BE_REVIEWED;
}

export function forgetTranslation(record: TranslatedText): void {
  record.showing_translation = false;
  record.original_text = undefined;
}

/** Whoever looks at its pages goes on with the same ones, and so does who reads it in their own language. */
function stillShown(post: Post, record: ItemRecord): Partial<Post> {
  const held = post.pages?.objects ?? [];
  const sent = record.pages?.objects ?? [];
  const { text, original_text, showing_translation } = post;
  return {
    pages: sent.length > held.length ? { objects: sent.map((page, at) => held[at] ?? page) } : post.pages,
    ...(showing_translation && { text, original_text, showing_translation }),
  };
}

/** Lists send only the latest ones: those before them stay. */
function mergeComments(held: Post["comments"], { comments, num_comments }: ItemRecord): Post["comments"] {
  if (comments.objects.length >= num_comments) return comments;
  const first = comments.objects[0]?.create_date ?? Infinity;
  const before = held.objects.filter(({ create_date }) => create_date < first);
  return { objects: [...before, ...comments.objects] };
}
