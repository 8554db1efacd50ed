/*
 * Hands the unfinished drawing or note of a post to the autosave service, and has it removed
 * again. Saving and removing go through the same test of whether a copy is wanted. They also build
 * the same context from the maker's present state, so a removal names the post by the fields it
 * was saved under.
 */
import { accountStore } from "../../core/account/account_store";
import type { CanvasWork } from "../../creative_tools";
import type { AutosaveContext } from "../autosave/autosave_record";
import { autosaveService } from "../autosave/autosave_service";
import type { PostMaker } from "./post_maker";

const NEVER_KEPT: (string | undefined)[] = ["prompt", "message", "announcement", "brevolin_message"];

/** The copy of an unfinished post that this browser keeps. */
export class KeptCopy {
  constructor(private readonly maker: PostMaker) {}

  /**
   * On a class-code shared device, a new post without an activity is kept. An answer isn't, nor is
   * a stored post with a currentUserId.
   */
  get #isWanted(): boolean {
    const { isNew, attributes } = this.maker;
    const { attachmentTargetType, promptObj, currentUserId, isTryItMode } = attributes;
    if (isTryItMode || NEVER_KEPT.includes(attachmentTargetType)) return false;
    const isForSomebody = promptObj ?? (isNew ? undefined : currentUserId);
    return !(accountStore.isClassCodeSharedStudent() && isForSomebody);
  }

  /**
   * A new post goes by newItemId; a stored one by its id, version and edit.
   */
  get #context(): AutosaveContext {
    const { isNew, attributes, classId, itemData } = this.maker;
    const { currentUserId, promptObj } = attributes;
    const { item_id, version, edit_id, isNewerThanSent } = itemData;
    return {
      personId: accountStore.personId ?? "",
      taggedPersonId: currentUserId,
      classId: classId ?? "",
      promptId: promptObj?.prompt_id,
      promptTemplateItemId: promptObj?.template_item_id ?? undefined,
      ...(isNew
        ? { newItemId: item_id, isNewerThanSent }
        : { itemId: item_id, itemVersion: version, editId: edit_id }),
    };
  }

  /**
   * An arrow function, so it keeps its `this` when passed on as a callback. The attachment is
   * spread last and wins over one in the work.
   */
  readonly saveDrawing = (work: CanvasWork): void => {
    const { editor, isReleased, itemData, attributes } = this.maker;
    if (!editor.host || isReleased || !this.#isWanted) return;
    const { attachment } = itemData;
    autosaveService.saveCanvas(this.#context, { ...work, attachment }, attributes.itemUploadType);
  };

  saveNote(): void {
    if (!this.#isWanted) return;
    const { itemData, attributes } = this.maker;
    const { text, audio, audioTime } = itemData;
    autosaveService.saveNote(this.#context, { text, audio, audioTime }, attributes.itemUploadType);
  }

  async remove(): Promise<void> {
    if (this.#isWanted) await autosaveService.remove(this.#context);
  }
}
