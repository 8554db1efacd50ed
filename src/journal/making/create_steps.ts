import { observable, runInAction } from "mobx";
import { convertFileToAssetData, type AssetData } from "../../core/assets/asset_data";
import { assetUploader } from "../../core/assets/asset_uploader";
import { deviceInfo } from "../../core/environment/device_info";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { loggingService } from "../../core/logging/logging_service";
import { ItemType } from "../../core/records/enums";
import { ask, tell } from "../../design/dialogs/ask";
import { WebEvents, type WebEventHandler } from "../../design/events/web_events";
import { VideoOrigin } from "../../media";
import type { UnfinishedPost } from "../unfinished/unfinished_post";
import type { EditSteps } from "./edit_steps";
import type { EditorContent } from "./editor_bridge";
import { importPdf, type PdfFile } from "./import_pdf";
import type { PostMaker } from "./post_maker";

/** What one can make. */
export type ChosenType = "image" | "collection" | "video" | "upload_file" | "text" | "link";

/** From the choice of a kind to a drawing in the editor or a written note. */
export class CreateSteps {
  /** The kinds can't be chosen yet. */
  @observable accessor isLoading = true;
  /** The phone app's way to files. */
  @observable accessor isFileSheetOpen = false;

  constructor(
    private readonly maker: PostMaker,
    private readonly finishing: EditSteps,
  ) {}

  get photos() {
    return this.maker.photos;
  }

  async start(): Promise<void> {
    const { maker } = this;
    WebEvents.addListener(document, "canvasUpdate", this.#noteScreenshot);
    maker.onDispose(() => WebEvents.removeListener(document, "canvasUpdate", this.#noteScreenshot));
    // Without the class's settings one can draw all the same: they are asked for again before they count.
    await maker.loadClass();
    if (maker.isDisposed) return;
    runInAction(() => (this.isLoading = false));
    const { unfinished } = maker.attributes;
    if (unfinished) this.#goOnWith(unfinished);
    else if (maker.isFromExtension) this.chooseType("collection");
    else maker.enter("choose_type");
  }

  chooseType(type: ChosenType): void {
    if (type === "video" && !canRecordVideo()) {
      alertNoVideo();
      return;
    }
    this.#setType(type);
    if (type === "upload_file" && isMobileWebviewApp()) {
      runInAction(() => (this.isFileSheetOpen = true));
      return;
    }
    if (type !== "text" && type !== "upload_file") this.#openEditor(type);
    else this.maker.enter("create_item");
  }

  #setType(type: string): void {
    runInAction(() => (this.maker.originalItemType = this.maker.currentItemType = type));
  }

  #openEditor(type: ChosenType, content: EditorContent = {}): void {
    this.#setType(type);
    this.closeFileSheet();
    this.maker.openEditor({ ...content, initialSelectedCreativeTool: type });
    this.maker.enter("create_item");
  }

  #goOnWith(record: UnfinishedPost): void {
    if (record.type === "canvas") {
      this.#openEditor("collection", { recoveredAutosaveData: record.data });
      return;
    }
    if (record.type === "photos") {
      const { files, tags } = record.data;
      this.photos.add(
        files.map((file) => convertFileToAssetData(file)),
        tags,
      );
    }
    this.chooseType(record.type === "text" ? "text" : "upload_file");
  }

  async next(): Promise<void> {
    const { maker, photos } = this;
    if (maker.modalState !== "create_item") return;
    if (maker.currentItemType === "text") {
      if (this.finishing.hasNote()) await this.finishing.begin(ItemType.TEXT);
    } else if (photos.images.length) {
      this.#drawOnPhotos(photos.images);
    }
  }

  async back(skipQuestion: boolean): Promise<void> {
    const { maker } = this;
    if (maker.modalState === null || maker.modalState === "choose_type") {
      maker.attributes.closeScreenFn();
    } else if (!maker.isFromExtension) {
      await maker.startOver(skipQuestion || !maker.hasUnsavedWork);
    } else if (
      await ask({ message: "Are you sure you want to exit without saving?", ok: "Exit", tone: "DANGER" })
    ) {
      maker.release();
      await maker.keeper.remove();
      maker.attributes.closeScreenFn(true);
    }
  }

  /* Files */

  /** Each photo becomes a page. They go up while one draws on them. */
  #drawOnPhotos(photos: readonly AssetData[]): void {
    const { fileUploadTagsSet: tags } = this.photos;
    if (tags.size) this.maker.change({ uploadSourceTags: [...tags] });
    const uploads = photos.map((photo) => assetUploader.upload(photo));
    this.#openEditor("collection", { uploadedImages: photos.map(({ assetUrl }) => ({ imgUrl: assetUrl })) });
    // The editor then tells its work once more, now with files that last.
    void Promise.all(uploads).then(() => WebEvents.dispatch("createItem:finishAlbumUpload"));
  }

  readonly addPhotos = (photos: AssetData[], tags: Iterable<string> = []): void => {
    this.photos.add(photos, tags);
    this.#drawOnPhotos(this.photos.images);
  };

  readonly addVideo = (video: AssetData): void => {
    void assetUploader.upload(video);
    const metadata = { origin: VideoOrigin.FILE_UPLOAD };
    const uploadedVideo = { ...video, options: { scale: 1, lockStatus: "locked" as const, metadata } };
    this.#openEditor("collection", { uploadedVideo });
  };

  readonly addAudio = (audio: AssetData): void => {
    void assetUploader.upload(audio);
    const { assetUrl } = audio;
    this.#openEditor("collection", { uploadedAudio: { assetUrl, audioUrl: assetUrl } });
  };

  /** Its pages become those of the post, and the whole document is attached. */
  readonly addPdf = async (pdf: PdfFile, tags: Iterable<string> = []): Promise<void> => {
    const { maker } = this;
    // Reports of the phone app count it among the other files.
    if (!isMobileWebviewApp()) this.#setType(ItemType.PDF);
    this.closeFileSheet();
    maker.change({ uploadSourceTags: [...tags] });
    maker.enter("uploading_file");
    const { itemData } = maker;
    const isWanted = () => !maker.isDisposed && maker.itemData === itemData;
    try {
      const { attachment, pages } = await importPdf(pdf, isWanted);
      if (!isWanted()) return;
      maker.change({ attachment });
      this.#drawOnPhotos(pages);
    } catch (error) {
      if (!isWanted()) return;
      loggingService.error("A PDF could not be read", { error, size: pdf.file.size });
      void tell({ message: "This PDF could not be read. Please try another file." });
      this.chooseFileAgain();
    }
  };

  readonly chooseFileAgain = (): void => {
    this.maker.enter("choose_type");
    this.chooseType("upload_file");
  };

  readonly closeFileSheet = (): void => runInAction(() => void (this.isFileSheetOpen = false));

  readonly #noteScreenshot: WebEventHandler<"canvasUpdate"> = ({ action, bounds }) => {
    if (action !== "add_image") return;
    const source = `BROWSER_EXTENSION.${bounds ? "CROPPED_IMAGE" : "SCREENSHOT"}`;
    this.maker.change({ uploadSource: source });
  };
}

/** The phone app brings its own camera. */
function canRecordVideo(): boolean {
  return isMobileWebviewApp() || (deviceInfo.hasUserMedia && "MediaRecorder" in window);
}

function alertNoVideo(): void {
  const browser = deviceInfo.isEdge
    ? "This Version of Edge"
    : deviceInfo.isSafari
      ? "Safari"
      : "your web browser";
  const advice = deviceInfo.isEdge ? "Chrome, Firefox, or the latest version of Edge" : "Chrome or Firefox";
  void tell({
    title: `Video Recording Not Supported on ${browser}`,
    message: `Please use ${advice} to record webcam videos.`,
  });
}
