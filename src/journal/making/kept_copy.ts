import { accountStore } from "../../core/account/account_store";
import type { CreativeToolsHost } from "../../creative_tools";
import type { AutosaveContext } from "../autosave/autosave_record";
import { autosaveService } from "../autosave/autosave_service";
import type { PostMaker } from "./post_maker";

const NEVER_KEPT: (string | undefined)[] = ["prompt", "message", "announcement", "brevolin_message"];

/** The copy of an unfinished post that this browser keeps. */
export class KeptCopy {
  constructor(private readonly maker: PostMaker) {}

  get #isWanted(): boolean {
    const { isNew, attributes } = this.maker;
    const { attachmentTargetType, promptObj, currentUserId, isTryItMode } = attributes;
    if (isTryItMode || NEVER_KEPT.includes(attachmentTargetType)) return false;
    const isForSomebody = promptObj ?? (isNew ? undefined : currentUserId);
    return !(accountStore.isClassCodeSharedStudent() && isForSomebody);
  }

  get #context(): AutosaveContext {
    const { isNew, attributes, classId, itemData } = this.maker;
    const { currentUserId, promptObj } = attributes;
    const { item_id, version, edit_id } = itemData;
    return {
      personId: accountStore.personId ?? "",
      taggedPersonId: currentUserId,
      classId: classId ?? "",
      promptId: promptObj?.prompt_id,
      promptTemplateItemId: promptObj?.template_item_id ?? undefined,
      ...(isNew ? { newItemId: item_id } : { itemId: item_id, itemVersion: version, editId: edit_id }),
    };
  }

  readonly saveDrawing: NonNullable<CreativeToolsHost["autosaveDrawing"]> = (...work) => {
    const [
      pages,
      compositeImageURLs,
      compositeImageScaleMappings,
      currentPageId,
      questions,
      questionResponses,
    ] = work;
    const { editor, isReleased, itemData, attributes } = this.maker;
    if (!pages || !editor.host || isReleased || !this.#isWanted) return;
    autosaveService.saveCanvas(
      this.#context,
      {
        pages,
        compositeImageURLs,
        compositeImageScaleMappings,
        currentPageId,
        questions,
        questionResponses,
        attachment: itemData.attachment,
      },
      attributes.itemUploadType,
    );
  };

  saveNote(): void {
    if (!this.#isWanted) return;
    const { itemData, attributes } = this.maker;
    const { text, audio, audioTime } = itemData;
    autosaveService.saveNote(this.#context, { text, audio, audioTime }, attributes.itemUploadType);
  }

  async remove(): Promise<void> {
    if (this.#isWanted) await autosaveService.remove(accountStore.personId ?? "", this.maker.classId);
  }
}
