/*
 * Leads a new post from the choice of its kind to its content. The class is loaded first, then
 * unfinished work is resumed or the choice is offered; the chosen kind leads to the editor, the
 * note or the way to files. Photos, video, sound and PDF pages all end in #openEditor with the
 * kind "collection". The step, the kind and the photos live in the shared post. A written note
 * goes on to the finishing steps.
 */
import { observable, runInAction } from "mobx";
import { convertFileToAssetData, type AssetData } from "../../core/assets/asset_data";
import { assetUploader } from "../../core/assets/asset_uploader";
import { deviceInfo } from "../../core/environment/device_info";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { loggingService } from "../../core/logging/logging_service";
import { ItemType } from "../../core/records/enums";
import { tell } from "../../design/dialogs/ask";
import { WebEvents, type WebEventHandler } from "../../design/events/web_events";
import { canFilm, VideoOrigin } from "../../media";
import type { UnfinishedPost } from "../unfinished/unfinished_post";
import type { EditorBridge, EditorContent } from "./editor_bridge";
import type { FinishingSteps } from "./finishing_steps";
import { importPdf, type PdfFile } from "./import_pdf";
import type { PostInMaking } from "./post_in_making";

/** What one can make. */
export type ChosenType = "image" | "collection" | "video" | "upload_file" | "text" | "link";

/** From the choice of a kind to a drawing in the editor or a written note. */
export class CreateSteps {
  /** The kinds can't be chosen yet. */
  @observable accessor isLoading = true;
  /** The phone app's way to files. */
  @observable accessor isFileSheetOpen = false;

  constructor(
    private readonly post: PostInMaking,
    private readonly editor: EditorBridge,
    private readonly finishing: FinishingSteps,
  ) {}

  get photos() {
    return this.post.photos;
  }

  async start(): Promise<void> {
    const { post } = this;
    // Added before the first wait, so a screenshot that arrives while the class loads is noted
    // too. Adding and removing need the same function object, which the handler stays by being a
    // field.
    WebEvents.addListener(document, "canvasUpdate", this.#noteScreenshot);
    post.onDispose(() => WebEvents.removeListener(document, "canvasUpdate", this.#noteScreenshot));
    // Without the class's settings one can draw all the same: they are asked for again before they count.
    await post.loadClass();
    // The post can be disposed during the wait; then no step may be entered any more.
    if (post.isDisposed) return;
    this.isLoading = false;
    // Unfinished work comes first: it wins even for a post from the extension.
    const { unfinished } = post.attributes;
    if (unfinished) this.#goOnWith(unfinished);
    else if (post.isFromExtension) this.chooseType("collection");
    else post.enter("choose_type");
  }

  chooseType(type: ChosenType): void {
    // The phone app brings its own camera.
    if (type === "video" && !isMobileWebviewApp() && !canFilm()) {
      alertNoVideo();
      return;
    }
    this.#setType(type);
    // In the phone app the step stays as it is and only the sheet opens. In a browser the same
    // kind enters create_item below, with no editor yet.
    if (type === "upload_file" && isMobileWebviewApp()) {
      this.isFileSheetOpen = true;
      return;
    }
    if (type !== "text" && type !== "upload_file") this.#openEditor(type);
    else this.post.enter("create_item");
  }

  #setType(type: string): void {
    this.post.itemType = type;
  }

  /**
   * The kind is set again because files arrive under "upload_file" and go on as "collection". The
   * tool stands after the spread, so it wins over one in the content. The editor gets its content
   * before the step changes, so it is there when the step is shown.
   */
  #openEditor(type: ChosenType, content: EditorContent = {}): void {
    this.#setType(type);
    this.closeFileSheet();
    this.editor.open({ ...content, initialSelectedCreativeTool: type });
    this.post.enter("create_item");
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
    // A record that is neither a drawing nor a text goes on as an upload, with its photos already
    // in the list.
    this.chooseType(record.type === "text" ? "text" : "upload_file");
  }

  /**
   * Counts in create_item only, so a press in another step does nothing. An empty note is answered
   * by hasNote, and without photos the step just stays.
   */
  async next(): Promise<void> {
    const { step, itemType, photos } = this.post;
    if (step !== "create_item") return;
    if (itemType === "text") {
      if (this.finishing.hasNote()) await this.finishing.begin(ItemType.TEXT);
    } else if (photos.images.length) {
      this.#drawOnPhotos(photos.images);
    }
  }

  /* Files */

  /** Each photo becomes a page. They go up while one draws on them. */
  #drawOnPhotos(photos: readonly AssetData[], marks: readonly string[] = []): void {
    const { fileUploadTagsSet: tags } = this.photos;
    // An empty set changes nothing, so the tags that addPdf has written before stay.
    if (tags.size) this.post.change({ uploadSourceTags: [...tags] });
    const uploads = photos.map((photo) => assetUploader.upload(photo));
    // Marks are matched by position: the third photo gets marks[2], or undefined where no marks
    // were given.
    const uploadedImages = photos.map(({ assetUrl: imgUrl }, index) => ({
      imgUrl,
      originalSource: marks[index],
    }));
    this.#openEditor("collection", { uploadedImages });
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
    const { post } = this;
    // Reports of the phone app count it among the other files.
    if (!isMobileWebviewApp()) this.#setType(ItemType.PDF);
    this.closeFileSheet();
    post.change({ uploadSourceTags: [...tags] });
    post.enter("uploading_file");
    const { itemData } = post;
    // The itemData object itself is the token: if the post has been disposed or holds another one
    // by now, the pages are no longer wanted. That has to be asked after the wait, before anything
    // is written, and importPdf gets the same test.
    const isWanted = () => !post.isDisposed && post.itemData === itemData;
    try {
      const { attachment, pages } = await importPdf(pdf, isWanted);
      if (!isWanted()) return;
      post.change({ attachment });
      this.#drawOnPhotos(pages, attachment.pageMarks);
    } catch (error) {
      // An import that is no longer wanted fails silently: no log, no message and no change of
      // step.
      if (!isWanted()) return;
      loggingService.error("A PDF could not be read", { error, size: pdf.file.size });
      void tell({ message: "This PDF could not be read. Please try another file." });
      this.chooseFileAgain();
    }
  };

  /**
   * The step goes back first because chooseType leaves it alone in the phone app; after a failed
   * PDF it would otherwise stay at uploading_file behind the sheet.
   */
  readonly chooseFileAgain = (): void => {
    this.post.enter("choose_type");
    this.chooseType("upload_file");
  };

  readonly closeFileSheet = (): void => runInAction(() => void (this.isFileSheetOpen = false));

  readonly #noteScreenshot: WebEventHandler<"canvasUpdate"> = ({ action, bounds }) => {
    if (action !== "add_image") return;
    const source = `BROWSER_EXTENSION.${bounds ? "CROPPED_IMAGE" : "SCREENSHOT"}`;
    this.post.change({ uploadSource: source });
  };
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
