import { convertFileToAssetData, type AssetData } from "../../core/assets/asset_data";
import { assetUploader } from "../../core/assets/asset_uploader";
import { AssetType } from "../../core/assets/file_types";
import { getHubkitAssetFileData } from "../../core/host/hubkit_asset";
import { ObjectLocking, type KivoraShortcut } from "../../canvas";
import { VideoOrigin } from "../../media";
import { showFailure } from "../assets/show_failure";
import type { CreativeToolsHost, HandedOverVideo } from "../host";
import type { PagesStore } from "../pages/pages_store";
import { canHostTake, takePhotoOnHost, takeVideoOnHost } from "./host_camera";

/** What waits for the page to be on screen. */
interface Arrivals {
  photoUrl?: string;
  /** Or a voice that somebody was speaking when the page ended. */
  video?: HandedOverVideo;
  audio?: { assetUrl: string };
  /** The response frame that the photo or video answers. */
  frame?: KivoraShortcut;
}

/** The editor, as its camera knows it. */
interface CameraEditor {
  readonly host: CreativeToolsHost;
  readonly closing: AbortSignal;
  readonly pages: PagesStore;
  readonly tool: string;
  showTool(tool: "photo_camera" | "video_camera" | "drawing"): void;
  readonly autosave: () => void;
  readonly keepRecording: (recording?: Blob) => void;
}

/** Takes photos and videos: from the page, or as the beginning of a post. */
export class CameraStore {
  /** What the post begins with, when the phone app takes it. The other kind may be left to the browser. */
  readonly #hostTool: string | undefined;
  arrivals: Arrivals;
  isRecording = false;
  /** Photos and videos go onto the page that is there, and don't become one. */
  #hasPages: boolean;
  #frame: KivoraShortcut | undefined;
  #hasAskedHost = false;
  #comeBack: (() => void) | undefined;

  constructor(private readonly editor: CameraEditor) {
    const { host, tool } = editor;
    const { recording } = host.recoveredAutosaveData ?? {};
    this.arrivals = {
      video: recording ? interruptedRecording(recording) : (host.uploadedVideo ?? undefined),
      audio: host.uploadedAudio ?? undefined,
    };
    this.#hasPages = Boolean(host.recoveredAutosaveData ?? host.keptState);
    const isOnHost =
      (tool === "photo_camera" && canHostTake("takePhoto")) ||
      (tool === "video_camera" && canHostTake("takeVideo"));
    if (isOnHost) this.#hostTool = tool;
  }

  /** The phone app's camera is open, or its photo on the way. */
  get isOnHost(): boolean {
    return this.editor.tool === this.#hostTool;
  }

  open(): void {
    this.#keepArrivals();
    if (!this.isOnHost || this.#hasAskedHost) return;
    this.#hasAskedHost = true;
    void this.#takeOnHost();
  }

  /** Shows the browser's camera. Resolves when the page is back, with the photo or video if one was taken. */
  async takeForPage(isVideo: boolean, frame?: KivoraShortcut): Promise<void> {
    this.editor.pages.keepShownPage();
    this.#hasPages = true;
    this.#frame = frame;
    const isBack = new Promise<void>((resolve) => (this.#comeBack = resolve));
    this.editor.showTool(isVideo ? "video_camera" : "photo_camera");
    await isBack;
  }

  readonly onPictureTaken = (photoUrl: string, upload?: Promise<void>): void => {
    if (this.#hasPages) this.arrivals = { photoUrl, frame: this.#frame };
    else this.editor.pages.startWithPhotos([{ imgUrl: photoUrl }]);
    void upload?.then(this.editor.autosave);
    this.editor.showTool("drawing");
  };

  readonly onVideoTaken = (video: AssetData): void => {
    const metadata = { origin: VideoOrigin.VIDEO_RECORDING };
    // As the whole page it stays where it is.
    const place = this.#hasPages ? {} : { scale: 1, lockStatus: ObjectLocking.LOCK_STATUS.LOCKED };
    this.arrivals = { video: { ...video, options: { metadata, ...place } }, frame: this.#frame };
    this.editor.showTool("drawing");
  };

  readonly onRecording = (isRecording: boolean): void => {
    this.isRecording = isRecording;
    if (!isRecording) this.#keepArrivals();
  };

  /** A film isn't on its page yet, and would go with the tab. */
  #keepArrivals(): void {
    this.editor.keepRecording(this.arrivals.video?.file);
  }

  readonly onExit = (event: unknown, skipConfirmation: boolean): void => {
    if (this.#hasPages) this.editor.showTool("drawing");
    else this.editor.host.onExit(event, skipConfirmation);
  };

  /** The page is on screen, with what was taken for it. */
  onPageBack(): void {
    this.#hasPages = true;
    this.#comeBack?.();
    this.#comeBack = undefined;
  }

  async #takeOnHost(): Promise<void> {
    const { editor } = this;
    try {
      if (editor.tool === "photo_camera") {
        const photo = await getHubkitAssetFileData(await takePhotoOnHost(), AssetType.Image);
        await assetUploader.upload(photo);
        editor.closing.throwIfAborted();
        this.onPictureTaken(photo.assetUrl);
      } else {
        const video = await takeVideoOnHost();
        editor.closing.throwIfAborted();
        this.onVideoTaken(video);
      }
    } catch (error) {
      // Somebody may have gone on to something else, which must not be left for this.
      if (editor.closing.aborted) return;
      await showFailure("Camera", error);
      editor.host.onExit(undefined, true);
    }
  }
}

/** As far as it had come. It takes the place of nothing that is on the page. */
function interruptedRecording(recording: Blob): HandedOverVideo {
  const metadata = { origin: VideoOrigin.SCREEN_RECORDING };
  return { ...convertFileToAssetData(recording), options: { metadata } };
}
