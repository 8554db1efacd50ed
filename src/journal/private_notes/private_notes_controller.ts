/*
 * Keeps the private notes of a post and sends what is written, spoken, changed or removed. Replies
 * from the service go through `#take`, removals straight to `#change`, which alone writes the list
 * after loading and brings the post's count in line with it. Nothing is changed ahead of the
 * reply, so a failed request leaves the list as it was.
 */
import { observable, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { accountStore } from "../../core/account/account_store";
import { get } from "../../core/api/request";
import type { RecordList } from "../../core/records/account";
import type { PrivateNote } from "../../core/records/item";
import { Loaded } from "../../core/store/loaded";
import { ask } from "../../design/dialogs/ask";
import { openVoiceComment } from "../card/open_voice_comment";
import { PLACES } from "../records/begun_words";
import { sendChange } from "../records/change_post";
import { draftFor, type Draft } from "../records/draft";
import type { Post } from "../records/posts";

const ADD = "/api/item/private_notes/add";
const EDIT = "/api/item/private_notes/edit";

interface NoteReply {
  private_note: PrivateNote;
}

/**
 * Weak, so that an entry lasts no longer than its post, although the controller refers back to
 * that post.
 */
const controllers = new WeakMap<Post, PrivateNotesController>();

/** One for each post: what is still on its way when the dialog closes stands there when it opens again. */
export function notesOn(post: Post): PrivateNotesController {
  const known = controllers.get(post);
  // Notes that were loaded for an earlier dialog may be old by now. The reload isn't awaited, so
  // the controller is handed out at once.
  if (known) void known.notes.load();
  const controller = known ?? new PrivateNotesController(post);
  controllers.set(post, controller);
  return controller;
}

/** What the teachers of a class write and say to each other about a post. */
export class PrivateNotesController {
  readonly notes = new Loaded<readonly PrivateNote[]>(() => this.#load(), { whenNeeded: true });
  /** One at a time. */
  @observable accessor editedId: string | null = null;

  constructor(readonly item: Post) {}

  async #load(): Promise<readonly PrivateNote[]> {
    const params = { item_id: this.item.item_id };
    const reply = await get<{ private_notes: RecordList<PrivateNote> }>("/api/item/private_notes", params);
    return reply.private_notes.objects;
  }

  get canWrite(): boolean {
    return Boolean(this.item.permissions?.is_private_note_button_visible);
  }

  isOwn({ author }: PrivateNote): boolean {
    return author.person_id === accountStore.personId;
  }

  /** Whose author's account is gone is everybody's who may write here. */
  mayRemove(note: PrivateNote): boolean {
    // The second half is for notes without a `person_id`, which `isOwn` can't match to somebody
    // signed in.
    return this.isOwn(note) || (this.canWrite && !note.author.person_id);
  }

  get newNote(): Draft {
    const { item_id } = this.item;
    return draftFor(this, {
      writer: accountStore.currentUser,
      place: PLACES.note(item_id),
      // Answers true only once the note is in the list; a failed request rejects before that.
      // `key` is handed on to the request, and the subject lets `sendChange` reload the post when
      // the reply says it is outdated.
      send: async (comment_text, key) => {
        const params = { item_id, type: "text", comment_text };
        this.#take((await sendChange<NoteReply>(ADD, params, { item_id }, key)).private_note);
        return true;
      },
    });
  }

  changeOf({ private_note_id }: PrivateNote): Draft {
    return draftFor(this, {
      writer: accountStore.currentUser,
      place: PLACES.change(this.item.item_id, private_note_id),
      // Looked up when asked, so it gives the text that the list holds at that moment, or an empty
      // one if the note has gone.
      original: () => this.notes.value?.find((note) => note.private_note_id === private_note_id)?.text ?? "",
      send: async (text, key) => {
        const params = { private_note_id, text };
        // The empty subject has no `item_id`, so an outdated reply sets off no reload of the post
        // here.
        this.#take((await sendChange<NoteReply>(EDIT, params, {}, key)).private_note);
        return true;
      },
    });
  }

  readonly edit = ({ private_note_id }: PrivateNote): void => {
    if (this.canWrite) this.editedId = private_note_id;
  };

  /**
   * An arrow field, because it is passed on as a bare handler and would lose `this` as a method.
   */
  readonly stopEditing = (): void => {
    this.editedId = null;
  };

  readonly record = (): void => {
    const { item } = this;
    openVoiceComment({ endpoint: ADD, item, userId: accountStore.personId }, (reply) => {
      // The reply can have another shape, so it is checked before it is read.
      if ("private_note" in reply) this.#take(reply.private_note);
    });
  };

  /** In its place, or at the end. */
  #take(note: PrivateNote): void {
    // With a, b and c in the list, a changed b stays second, and an unknown d goes last. A note
    // that a reload has already brought is replaced, not doubled.
    const isIt = ({ private_note_id }: PrivateNote) => private_note_id === note.private_note_id;
    this.#change((notes) =>
      notes.some(isIt) ? notes.map((one) => (isIt(one) ? note : one)) : [...notes, note],
    );
  }

  /** The post says how many there are. */
  #change(change: (notes: readonly PrivateNote[]) => readonly PrivateNote[]): void {
    const { item, notes } = this;
    // Callers get here after an await, outside any action. In one action, observers see the new
    // list and its count together.
    runInAction(() => {
      notes.value = change(notes.value ?? []);
      item.num_private_notes = notes.value.length;
    });
  }

  readonly remove = async ({ private_note_id }: PrivateNote): Promise<void> => {
    if (!(await ask({ message: "Delete private note?", ok: "Delete", tone: "DANGER" }))) return;
    const change = sendChange<object | null>("/api/item/private_notes/remove", { private_note_id });
    // The reply may be null even on success, so it is turned into true; otherwise it would look
    // like a failure and the note would stay.
    if (!(await orTell(change.then(() => true)))) return;
    this.#change((notes) => notes.filter((note) => note.private_note_id !== private_note_id));
  };
}
