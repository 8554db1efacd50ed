import { observableRef } from "mobx";
import { questionStore } from "../../canvas";
import { assetUploader } from "../../core/assets/asset_uploader";
import type { CompositeImageMap } from "../../core/records/item";
import type {
  CompositeImageEntry,
  CreativeToolsHost,
  EditedItem,
  ItemUploadData,
  RecoveredAutosaveData,
  StorageIds,
} from "../../creative_tools";
import { tell } from "../../design/dialogs/ask";
import { findMissingMedia, uploadAgain } from "../upload/missing_media";
import type { PostInMaking } from "./post_in_making";

/** What the editor begins with, besides the post itself. */
export type EditorContent = Pick<
  CreativeToolsHost,
  "initialSelectedCreativeTool" | "uploadedImages" | "uploadedVideo" | "uploadedAudio"
> & { recoveredAutosaveData?: RecoveredAutosaveData };

/** What people do in the editor is the screen's. */
type EditorHost = Omit<CreativeToolsHost, "onExit">;

const nothing = () => undefined;

/** Gives the pages of a post to the editor, and takes them back. */
export class EditorBridge {
  /** The editor on show; each opening has its own record, which doesn't change. */
  @observableRef accessor host: EditorHost | null = null;
  openings = 0;
  #getItemUploadData: (ids: StorageIds) => ItemUploadData | undefined = nothing;
  #isDrawingStateEmpty: () => boolean = () => true;
  #tellLatest: () => void = nothing;

  constructor(private readonly post: PostInMaking) {}

  /** Also brings it back as it was left, with all that undo knows. */
  open(content: EditorContent = {}): void {
    const { attributes, itemData, classInfo, isNew, isCreating, itemUploadType } = this.post;
    const { hiddenNavBarButtons } = this.post;
    this.openings++;
    const host: EditorHost = {
      ...content,
      onGetItemUploadData: (collect) => {
        this.#getItemUploadData = collect ?? nothing;
      },
      onIsDrawingStateEmpty: (isEmpty) => {
        this.#isDrawingStateEmpty = isEmpty ?? (() => true);
      },
      onTellLatest: (tellLatest) => {
        this.#tellLatest = tellLatest ?? nothing;
      },
      keptState: itemData.keptState,
      keptPictures: itemData.keptPictures,
      keptPictureMaps: itemData.keptPictureMaps,
      editedItem: attributes.originalItem ? ({ ...itemData } as EditedItem) : null,
      isChange: itemUploadType === "edit",
      discussion: isNew ? undefined : attributes.discussion,
      promptObj: attributes.activity,
      attachmentTargetType: attributes.attachmentTargetType,
      videoResolution: classInfo.video_settings === "hd" ? "hd" : "sd",
      hiddenNavBarButtons,
      creativeFlowType: isCreating ? attributes.createFlowType : attributes.creativeFlowType,
    };
    this.host = host;
  }

  /** The editor on show goes on with a new post, as the stored one has gone with all that was said about it. */
  becomeNew(): void {
    // Nothing else has its pages: whoever leaves them is asked, even where they have changed none, and also later on.
    this.post.change({ pages: undefined });
    const editedItem = { ...this.post.itemData } as EditedItem;
    this.host &&= { ...this.host, editedItem, isChange: false, discussion: undefined };
  }

  close(): void {
    this.host = null;
  }

  isDrawingStateEmpty(): boolean {
    return this.#isDrawingStateEmpty();
  }

  /** The editor tells all that was done on its pages. */
  tellLatest(): void {
    this.#tellLatest();
  }

  /**
   * Takes the pages over into the post; without an editor on show there is nothing to do. False when something on them
   * can't reach the service: then somebody has been told what.
   */
  async collect(): Promise<boolean> {
    const { isStoredPostDeleted } = this.post;
    let data = this.#getItemUploadData(assetUploader.getS3Ids());
    if (!data?.canvasItemData) return true;
    const missing = findMissingMedia(data.canvasItemData, assetUploader.getSignedURLs(), isStoredPostDeleted);
    if (missing.length) {
      await uploadAgain(missing);
      data = this.#getItemUploadData(assetUploader.getS3Ids());
      const stored = assetUploader.getSignedURLs();
      const [lost] = findMissingMedia(data!.canvasItemData!, stored, isStoredPostDeleted);
      if (lost) {
        void tell({
          title: "Upload Failed - Check Your Internet Connection",
          message: `A picture, video or recording on page ${lost.pageNumber} could not be uploaded. Please try again, or remove it from the page.`,
        });
        return false;
      }
    }
    this.#keep(data!);
    return true;
  }

  #keep({ canvasItemData, canvasCachedDrawingState }: ItemUploadData): void {
    const urls: Record<string, Partial<CompositeImageEntry>> = {};
    const maps: Record<string, CompositeImageMap> = {};
    for (const [pageId, page] of Object.entries(canvasItemData!.pages)) {
      if (page.action === "keep") continue;
      urls[pageId] = { url: page.compositeImageDataUrl, width: page.width, height: page.height };
      maps[pageId] = page.compositeImageMap;
    }
    this.post.change({
      canvasUpload: canvasItemData,
      keptState: canvasCachedDrawingState,
      keptPictures: urls as Record<string, CompositeImageEntry>,
      keptPictureMaps: maps,
      questions: questionStore.getAllQuestions(),
      question_responses: questionStore.getAllResponses(),
    });
  }
}
