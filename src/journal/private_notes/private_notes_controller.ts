import { observable, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { accountStore } from "../../core/account/account_store";
import { get } from "../../core/api/request";
import type { RecordList } from "../../core/records/account";
import type { PrivateNote } from "../../core/records/item";
import { Loaded } from "../../core/store/loaded";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { ask } from "../../design/dialogs/ask";
import { openVoiceComment } from "../card/open_voice_comment";
import { begunChangesUnder, resumeUnder, sendUnder, sendWords, writeUnder } from "../records/begun_words";
import { sendChange } from "../records/change_post";
import type { Post } from "../records/posts";
import { tellWhenFull } from "../records/text_limit";

const ADD = "/api/item/private_notes/add";

interface NoteReply {
  private_note: PrivateNote;
}

/** What the teachers of a class write and say to each other about a post. */
export class PrivateNotesController {
  readonly notes = new Loaded<readonly PrivateNote[]>(() => this.#load(), { whenNeeded: true });
  /** One at a time. */
  @observable accessor edited: { id: string; text: string } | null = null;
  readonly adding = new OneAtATime();
  readonly saving = new OneAtATime();

  readonly #changes: ReturnType<typeof begunChangesUnder>;

  constructor(readonly item: Post) {
    this.#changes = begunChangesUnder(item);
  }

  async #load(): Promise<readonly PrivateNote[]> {
    const params = { item_id: this.item.item_id };
    const reply = await get<{ private_notes: RecordList<PrivateNote> }>("/api/item/private_notes", params);
    const { objects } = reply.private_notes;
    resumeUnder(this.item, "newPrivateNoteText", objects);
    return objects;
  }

  get canWrite(): boolean {
    return Boolean(this.item.permissions?.is_private_note_button_visible);
  }

  isOwn({ author }: PrivateNote): boolean {
    return author.person_id === accountStore.personId;
  }

  readonly write = (text: string): void => {
    const { item } = this;
    tellWhenFull(text, item.newPrivateNoteText ?? "");
    writeUnder(item, "newPrivateNoteText", text);
  };

  readonly add = async (): Promise<void> => {
    const { item_id, newPrivateNoteText: comment_text } = this.item;
    if (!comment_text?.trim() || !this.canWrite) return;
    const reply = await this.adding.run(() => {
      const params = { item_id, type: "text", comment_text };
      const request = sendChange<NoteReply>(ADD, params);
      return sendUnder(request, this.item, "newPrivateNoteText");
    });
    if (reply) this.#take(reply.private_note);
  };

  readonly record = (): void => {
    const { item } = this;
    openVoiceComment({ endpoint: ADD, item, userId: accountStore.personId }, (reply) => {
      if ("private_note" in reply) this.#take(reply.private_note);
    });
  };

  #take(note: PrivateNote): void {
    this.#change((notes) => [...notes, note]);
  }

  /** The post says how many there are. */
  #change(change: (notes: readonly PrivateNote[]) => readonly PrivateNote[]): void {
    const { item, notes } = this;
    runInAction(() => {
      notes.value = change(notes.value ?? []);
      item.num_private_notes = notes.value.length;
    });
  }

  readonly edit = ({ private_note_id: id, text = "" }: PrivateNote): void => {
    runInAction(() => (this.edited = { id, text: this.#changes.find(id) ?? text }));
  };

  readonly rewrite = (text: string): void => {
    const { edited } = this;
    if (!edited) return;
    tellWhenFull(text, edited.text);
    runInAction(() => (edited.text = text));
    this.#changes.keep(edited.id, text);
  };

  readonly stopEditing = (): void => {
    if (this.edited) this.#changes.keep(this.edited.id, undefined);
    runInAction(() => (this.edited = null));
  };

  readonly save = async (): Promise<void> => {
    const { edited } = this;
    if (!edited?.text.trim() || !this.canWrite) return;
    const { id: private_note_id, text } = edited;
    const reply = await this.saving.run(() => {
      const request = sendChange<NoteReply>("/api/item/private_notes/edit", { private_note_id, text });
      return sendWords(request, text, () => this.#changes.keep(private_note_id, undefined));
    });
    if (!reply) return;
    const { private_note } = reply;
    // Others may have gone meanwhile, so its place in the list says nothing.
    this.#change((notes) =>
      notes.map((note) => (note.private_note_id === private_note_id ? private_note : note)),
    );
    if (this.edited === edited) runInAction(() => (this.edited = null));
  };

  readonly remove = async ({ private_note_id }: PrivateNote): Promise<void> => {
    if (!(await ask({ message: "Delete private note?", ok: "Delete", tone: "DANGER" }))) return;
    const change = sendChange<object | null>("/api/item/private_notes/remove", { private_note_id });
    if (!(await orTell(change.then(() => true)))) return;
    this.#change((notes) => notes.filter((note) => note.private_note_id !== private_note_id));
  };
}
