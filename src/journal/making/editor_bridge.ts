import { observableRef, runInAction } from "mobx";
import { assetUploader } from "../../core/assets/asset_uploader";
import type {
  CreativeToolsHost,
  ItemUploadData,
  RecoveredAutosaveData,
  StorageIds,
} from "../../creative_tools";
import { tell } from "../../design/dialogs/ask";
import { findMissingMedia, uploadAgain } from "../upload/missing_media";

/** What the editor begins with, besides the post itself. */
export type EditorContent = Pick<
  CreativeToolsHost,
  "initialSelectedCreativeTool" | "uploadedImages" | "uploadedVideo" | "uploadedAudio"
> & { recoveredAutosaveData?: RecoveredAutosaveData };

const nothing = () => undefined;

/** What the editor and the post around it ask of each other. */
export class EditorBridge {
  /** The editor on show; each opening has its own record, which doesn't change. */
  @observableRef accessor host: CreativeToolsHost | null = null;
  openings = 0;
  #getItemUploadData: (ids: StorageIds) => ItemUploadData | undefined = nothing;
  #isDrawingStateEmpty: () => boolean = () => true;

  show(host: CreativeToolsHost): void {
    this.openings++;
    runInAction(() => {
      this.host = {
        ...host,
        onGetItemUploadData: (collect) => {
          this.#getItemUploadData = collect ?? nothing;
        },
        onIsDrawingStateEmpty: (isEmpty) => {
          this.#isDrawingStateEmpty = isEmpty ?? (() => true);
        },
      };
    });
  }

  /** The editor on show goes on with a new post, as the stored one has gone with all that was said about it. */
  becomeNew(editedItem: CreativeToolsHost["editedItem"]): void {
    runInAction(() => {
      this.host &&= { ...this.host, editedItem, isChange: false, discussion: undefined };
    });
  }

  close(): void {
    runInAction(() => (this.host = null));
  }

  isDrawingStateEmpty(): boolean {
    return this.#isDrawingStateEmpty();
  }

  /**
   * Takes the pages over into the post; without an editor on show there is nothing to do. False when something on them
   * can't reach the service: then somebody has been told what.
   */
  async collect(keep: (data: ItemUploadData) => void, isPostDeleted = false): Promise<boolean> {
    let data = this.#getItemUploadData(assetUploader.getS3Ids());
    if (!data?.canvasItemData) return true;
    const missing = findMissingMedia(data.canvasItemData, assetUploader.getSignedURLs(), isPostDeleted);
    if (missing.length) {
      await uploadAgain(missing);
      data = this.#getItemUploadData(assetUploader.getS3Ids());
      const stored = assetUploader.getSignedURLs();
      const [lost] = findMissingMedia(data!.canvasItemData!, stored, isPostDeleted);
      if (lost) {
        void tell({
          title: "Upload Failed - Check Your Internet Connection",
          message: `A picture, video or recording on page ${lost.pageNumber} could not be uploaded. Please try again, or remove it from the page.`,
        });
        return false;
      }
    }
    keep(data!);
    return true;
  }
}
