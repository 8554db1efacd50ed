import { observableRef, runInAction } from "mobx";
import { questionStore } from "../../canvas";
import { locationService } from "../../console/data/location_service";
import { navService } from "../../console/navigation/nav_service";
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
import { autosaveService } from "../autosave/autosave_service";
import { findMissingMedia, uploadAgain } from "../upload/missing_media";
import type { PostMaker } from "./post_maker";
import { validateItem } from "./validate_item";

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

  constructor(private readonly maker: PostMaker) {}

  /** Also brings it back as it was left, with all that undo knows. */
  open(content: EditorContent = {}): void {
    const { maker } = this;
    const { attributes, itemData, classId, classInfo } = maker;
    const host: CreativeToolsHost = {
      ...content,
      reactCanvasDrawingState: itemData.reactCanvasDrawingState,
      reactCanvasCompositeImageURLs: itemData.reactCanvasCompositeImageURLs,
      reactCanvasCompositeImageMaps: itemData.reactCanvasCompositeImageMaps,
      reactCanvasItem: attributes.originalItem ? ({ ...itemData } as EditedItem) : null,
      onGetItemUploadData: (collect) => {
        this.#getItemUploadData = collect ?? nothing;
      },
      onIsDrawingStateEmpty: (isEmpty) => {
        this.#isDrawingStateEmpty = isEmpty ?? (() => true);
      },
      onExit: (_event, skipQuestion) => void maker.back(skipQuestion),
      onDone: () => maker.finishing.finishDrawing(false),
      onSaveDraft: () => maker.finishing.finishDrawing(true),
      onViewPromptInstructions: maker.viewInstructions,
      validateItem: () => validateItem(maker),
      updateWindowTitle: (title) => navService.updateWindowTitle(title),
      autosaveDrawing: (...work) => this.#autosave(...work),
      classId,
      isGoogleBlockedCountry: locationService.isCountryAGoogleBlockedCountries(),
      promptObj: attributes.promptObj,
      attachmentTargetType: attributes.attachmentTargetType,
      videoResolution: classInfo.video_settings === "hd" ? "hd" : "sd",
      hiddenNavBarButtons: maker.hiddenNavBarButtons,
      creativeFlowType: maker.isCreating ? attributes.createFlowType : attributes.creativeFlowType,
    };
    this.openings++;
    runInAction(() => (this.host = host));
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
  async collect(): Promise<boolean> {
    let data = this.#getItemUploadData(assetUploader.getS3Ids());
    if (!data?.canvasItemData) return true;
    const missing = findMissingMedia(data.canvasItemData, assetUploader.getSignedURLs());
    if (missing.length) {
      await uploadAgain(missing);
      data = this.#getItemUploadData(assetUploader.getS3Ids());
      const [lost] = findMissingMedia(data!.canvasItemData!, assetUploader.getSignedURLs());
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
    runInAction(() =>
      Object.assign(this.maker.itemData, {
        reactCanvasItemUploadData: canvasItemData,
        reactCanvasDrawingState: canvasCachedDrawingState,
        reactCanvasCompositeImageURLs: urls,
        reactCanvasCompositeImageMaps: maps,
        questions: questionStore.getAllQuestions(),
        question_responses: questionStore.getAllResponses(),
      }),
    );
  }

  #autosave(...work: Parameters<NonNullable<CreativeToolsHost["autosaveDrawing"]>>): void {
    const { maker } = this;
    const [
      pages,
      compositeImageURLs,
      compositeImageScaleMappings,
      currentPageId,
      questions,
      questionResponses,
    ] = work;
    if (!pages || !this.host || maker.isReleased || !maker.canAutosave) return;
    autosaveService.saveCanvas(
      maker.autosaveContext,
      {
        pages,
        ...{ compositeImageURLs, compositeImageScaleMappings, currentPageId, questions, questionResponses },
        attachment: maker.itemData.attachment,
      },
      maker.attributes.itemUploadType,
    );
  }
}
