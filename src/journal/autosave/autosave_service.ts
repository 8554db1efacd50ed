import { toJS } from "mobx";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import { assetUploader } from "../../core/assets/asset_uploader";
import { loggingService } from "../../core/logging/logging_service";
import { SIGNED_OUT } from "../../console/account/sign_out";
import type { CanvasWork } from "../../creative_tools";
import type { ItemUploadType } from "../making/post_attributes";
import type { EditedAttachment } from "../records/item_editor_data";
import { getEditMode, type AutosaveContext, type NoteDraft } from "./autosave_record";
import { autosaveStore } from "./autosave_store";
import { prepareCanvasPageDataForAutosave } from "./prepare_pages";

/** After the last change of a burst. */
const QUIET_MS = 1000;
/** How often to look whether files have gone up that could not be kept yet. */
const FILES_MS = 2000;
/** A larger PDF is only kept when it went up by itself. */
const LARGEST_PDF = 10 * 1024 * 1024;

interface KeptWork extends CanvasWork {
  attachment: EditedAttachment | null;
}

/** Answers how much of the work could not be kept yet. */
type Save = () => Promise<number>;

/** Keeps what somebody is working on, so that they can go on after the page was closed. */
class AutosaveService {
  #save: Save | null = null;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    // A phone may end a page that nobody looks at, without a word.
    document.addEventListener("visibilitychange", () => {
      if (document.visibilityState === "hidden") void this.saveNow();
    });
    callbacksService.register(SIGNED_OUT, () => this.#cancel());
  }

  saveNote(context: AutosaveContext, data: NoteDraft, itemUploadType: ItemUploadType): void {
    this.#saveSoon(context, async () => {
      const editMode = getEditMode(itemUploadType, context);
      await autosaveStore.save({ ...context, editMode, type: "text", data });
      return 0;
    });
  }

  saveCanvas(context: AutosaveContext, work: KeptWork, itemUploadType: ItemUploadType): void {
    const { pages, attachment, ...rest } = work;
    this.#saveSoon(context, async () => {
      const files = assetUploader.getSignedURLs();
      const prepared = prepareCanvasPageDataForAutosave(pages, files);
      const data = { ...toJS(rest), ...prepared };
      const draft = { ...context, editMode: getEditMode(itemUploadType, context), type: "canvas" } as const;
      await autosaveStore.save({ ...draft, data, attachment: keepPdf(attachment) }).catch(() =>
        // A device that is almost full may still have room for the strokes. Their pictures can be made again.
        autosaveStore.save({
          ...draft,
          data: { ...data, compositeImageURLs: {}, compositeImageScaleMappings: {} },
          attachment: withoutFile(attachment),
        }),
      );
      return prepared.unSavedObjects.length;
    });
  }

  async saveNow(): Promise<void> {
    if (this.#save) await this.#run(this.#save);
  }

  async remove(context: AutosaveContext): Promise<void> {
    this.#cancel();
    if (context.classId) await autosaveStore.remove(context).catch(reportFailure);
  }

  #saveSoon({ classId }: AutosaveContext, save: Save): void {
    if (!classId) return;
    this.#save = save;
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => void this.#run(save), QUIET_MS);
  }

  async #run(save: Save): Promise<void> {
    clearTimeout(this.#timer);
    const stored = Object.keys(assetUploader.getSignedURLs()).length;
    const unsaved = await save().catch(reportFailure);
    if (this.#save !== save) return;
    if (unsaved) this.#waitForFiles(save, stored);
    else this.#save = null;
  }

  /** A photo is on its page long before it is in the storage, and nothing else may change afterwards. */
  #waitForFiles(save: Save, stored: number): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => {
      if (Object.keys(assetUploader.getSignedURLs()).length > stored) void this.#run(save);
      else this.#waitForFiles(save, stored);
    }, FILES_MS);
  }

  #cancel(): void {
    clearTimeout(this.#timer);
    this.#save = null;
  }
}

function keepPdf(attachment: EditedAttachment | null): EditedAttachment | null {
  if (!attachment?.file || attachment.file.size < LARGEST_PDF) return toJS(attachment);
  return withoutFile(attachment);
}

const withoutFile = (attachment: EditedAttachment | null): EditedAttachment | null =>
  attachment?.pdfS3Path ? { ...attachment, file: undefined } : null;

/** The work itself is still on the page. */
function reportFailure(error: unknown): undefined {
  loggingService.warn("Unfinished work could not be kept", { error });
}

export const autosaveService = new AutosaveService();
