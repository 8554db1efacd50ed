import { compareShallow, computed, observable, observableRef, runInAction, when } from "mobx";
import { assetUploader } from "../core/assets/asset_uploader";
import type { Flags } from "../core/flags/flags";
import { watchNetwork } from "../core/network/network_monitor";
import type { ItemComment } from "../core/records/item";
import { whenIdle } from "../core/utils/when_idle";
import { OneAtATime } from "../core/utils/one_at_a_time";
import { WebEvents } from "../design/events/web_events";
import { isSecondPress } from "../design/gestures/second_press";
import type { StatusMessage } from "../design/kit/fading_status_message";
import { fromCombinedWidthAndHeight, isSizeOrLarger } from "../design/layout/size_class";
import {
  isTemplateFlow,
  LABEL_PRESET_FONTS,
  loadCanvasFonts,
  type CaptionData,
  type PerformanceSettings,
} from "../canvas";
import type { RecordingSession } from "../media";
import { CameraStore } from "./camera/camera_store";
import { hasCaption } from "./caption/caption_data";
import { DrawAndRecord } from "./draw_and_record/draw_and_record";
import { CanvasStore } from "./drawing/canvas_store";
import { PageNavigatorStore } from "./page_navigator/page_navigator_store";
import { AssetRetries } from "./pages/asset_retries";
import { autosave } from "./pages/autosave";
import { isExistingItem } from "./pages/edited_item";
import { PagesStore } from "./pages/pages_store";
import type { CreativeToolsHost, NavBarButton } from "./host";
import { loadEditorFonts } from "./load_editor_fonts";
import { loadEditorPictures } from "./load_editor_pictures";
import { FramesHint } from "./pickers/frames_hint";
import { readPerformanceSettings } from "./performance_settings";

/** What fills the window. "link" is the drawing screen with the link tool open. */
type CreativeTool = "photo_camera" | "video_camera" | "drawing" | "link";

/** What lies over the page and rests all other tools. One at a time. */
export type Overlay = "caption" | "shapes" | "frames" | "background" | "link";

interface EditorAccount {
  currentRole?: string | null;
  personId?: string | null;
}

const FIRST_TOOLS: Record<string, CreativeTool> = {
  image: "photo_camera",
  video: "video_camera",
  link: "link",
};

const TITLES = {
  drawing: "windowTitles:creativeTools.canvas",
  link: "windowTitles:creativeTools.canvas",
  photo_camera: "windowTitles:creativeTools.photo",
  video_camera: "windowTitles:creativeTools.video",
} as const;

const KEEP_TYPING_MS = 1000;

/**
 * One editing of a post, from its opening until the host takes it away. It outlives the screens in the window: a photo
 * from the camera finds the pages, pens and recording as they were left.
 */
export class EditorStore {
  /** Changes only when something in it does. */
  @observableRef accessor host: CreativeToolsHost;
  @observable accessor tool: CreativeTool;
  @observable accessor overlay: Overlay | undefined;
  @observable accessor isOnline = navigator.onLine;
  /** The canvas can be made: text has its final width, and the device has said what it can bear. */
  @observable accessor isCanvasReady = false;
  /** How much room the window has. */
  @observable accessor size = fromCombinedWidthAndHeight(innerWidth, innerHeight);
  /** The drawing tools around the page are shown. */
  @observable accessor showAllTools = true;
  /** The post is on its way to the host. */
  readonly finishing = new OneAtATime();
  @observableRef accessor captionStatusMessage: StatusMessage | undefined;
  @observableRef accessor pasteInstructionsMessage: StatusMessage | undefined;
  @observable accessor commentsShown: boolean;

  /** As they were when it opened. */
  readonly flags: Flags;
  readonly account: EditorAccount;
  readonly flowType: string | undefined;
  /** Tells copies made in this editing from others. */
  readonly clipboardId: string;

  performanceSettings: PerformanceSettings | undefined;
  /** What the open caption panel holds. */
  captionDraft: CaptionData | undefined;
  /** What there is of a film or a voice for the page that still goes on. */
  #recording: Blob | undefined;
  readonly pages: PagesStore;
  readonly navigator: PageNavigatorStore;
  readonly camera: CameraStore;
  readonly canvas: CanvasStore;
  readonly assetRetries: AssetRetries;
  readonly drawAndRecord: DrawAndRecord;
  readonly framesHint: FramesHint;

  #life = new AbortController();
  #typing: ReturnType<typeof setTimeout> | undefined;

  constructor(host: CreativeToolsHost, flags: Flags, account: EditorAccount) {
    this.host = host;
    this.flags = flags;
    this.account = account;
    this.flowType = host.creativeFlowType ?? undefined;
    this.tool = FIRST_TOOLS[host.initialSelectedCreativeTool ?? ""] ?? "drawing";
    this.clipboardId = host.editedItem?.item_id ?? crypto.randomUUID();
    this.pages = new PagesStore(this);
    this.canvas = new CanvasStore(this.pages, flags);
    this.assetRetries = new AssetRetries(this.canvas);
    const pageCount = this.pages.drawingState?.numPages ?? host.uploadedImages?.length ?? 1;
    // Most children draw one page, and want it large.
    const hasRoom = isSizeOrLarger(this.size, "medium") && account.currentRole !== "student";
    this.navigator = new PageNavigatorStore(this.canvas, pageCount > 1 || hasRoom);
    this.camera = new CameraStore(this);
    this.drawAndRecord = new DrawAndRecord(this.canvas);
    this.framesHint = new FramesHint(this.flowType);
    if (this.tool === "link") this.overlay = "link";
    const isFirstOpening = !host.recoveredAutosaveData && !host.keptState;
    this.commentsShown =
      this.flags.isOn("enable-creative-tools-comments") && isFirstOpening && Boolean(this.comments?.length);
  }

  setHost(host: CreativeToolsHost): void {
    if (!compareShallow(host, this.host)) this.host = host;
  }

  /** Answers the function that closes it. It can be opened again. */
  open(): () => void {
    this.#life = new AbortController();
    // A voice that is recorded in the form beneath would go on, unseen.
    WebEvents.dispatch("audio:recording:pause");
    WebEvents.addListener("createItem:finishAlbumUpload", this.autosave);
    const stopWatching = watchNetwork((isOnline) => this.#onNetwork(isOnline));
    const closers = [this.pages.open(), this.canvas.open(), this.drawAndRecord.open()];
    this.camera.open();
    void this.#prepareCanvas();
    return () => {
      this.#life.abort();
      WebEvents.removeListener("createItem:finishAlbumUpload", this.autosave);
      stopWatching();
      for (const close of closers) close();
    };
  }

  async #prepareCanvas(): Promise<void> {
    [this.performanceSettings] = await Promise.all([
      readPerformanceSettings(this.flags),
      loadEditorFonts(this),
    ]);
    this.isCanvasReady = true;
    // Even in idle moments, what only tools need would hold the first page up.
    when(
      () => !this.pages.isLoadingPage,
      () => {
        loadEditorPictures(this.closing);
        whenIdle(() => void loadCanvasFonts(LABEL_PRESET_FONTS));
      },
      { signal: this.closing },
    );
  }

  /** Aborted when the editor goes. */
  get closing(): AbortSignal {
    return this.#life.signal;
  }

  /** The page is being filmed. */
  get screenRecording(): RecordingSession<unknown> {
    return this.drawAndRecord.session;
  }

  /** Leaving would lose nothing, neither on the pages nor on its way there. A word that is being typed is work too. */
  get isEmpty(): boolean {
    const { pages, canvas, camera, drawAndRecord } = this;
    const isBusy =
      canvas.isLoadingMedia ||
      camera.isRecording ||
      drawAndRecord.isPlacing ||
      drawAndRecord.session.state.isActive();
    if (!pages.isLoadingPage) pages.flush();
    return !isBusy && pages.isEmpty && !(this.captionDraft && hasCaption(this.captionDraft));
  }

  get isExistingItem(): boolean {
    return isExistingItem(this.host.editedItem);
  }

  /** A teacher prepares what students will work on. */
  get isTeacherEditingActivity(): boolean {
    return isTemplateFlow(this.flowType);
  }

  /** The pages are a teacher's template, with room on them for answers. */
  get isWorksheet(): boolean {
    const { attachmentTargetType, promptObj } = this.host;
    const template = promptObj?.template_item_id ?? promptObj?.template_item;
    return attachmentTargetType !== "prompt" && Boolean(template);
  }

  /** What somebody else has posted is changed. Templates are prepared together. */
  get isOthersPost(): boolean {
    const { isChange, editedItem, attachmentTargetType } = this.host;
    return Boolean(isChange && editedItem?.isByOthers) && attachmentTargetType !== "prompt";
  }

  /** Students keep the pages that their teacher has prepared. */
  get canDeletePage(): boolean {
    const { pages, flags, account } = this;
    if (!pages.drawingState?.canDeleteCurrentPage) return false;
    const isFree =
      !flags.isOn("enable-can-delete-page-setting") || !this.isWorksheet || account.currentRole === "teacher";
    return isFree || Boolean(pages.currentPage!.kivoraPageSettings?.canDelete);
  }

  get comments(): readonly ItemComment[] | undefined {
    return this.host.discussion?.comments;
  }

  get canComment(): boolean {
    return (
      this.flags.isOn("enable-creative-tools-new-comments") &&
      Boolean(this.account.personId) &&
      Boolean(this.host.editedItem?.permissions?.can_comment)
    );
  }

  get hiddenButtons(): readonly NavBarButton[] {
    const hasComments =
      Boolean(this.flags.isOn("enable-creative-tools-comments") && this.comments) &&
      (this.comments!.length > 0 || this.canComment);
    return [...(this.host.hiddenNavBarButtons ?? []), ...(hasComments ? [] : (["comments"] as const))];
  }

  /** The page is an older recording, which covers it. */
  @computed get hasPageRecording(): boolean {
    return Boolean(this.pages.drawingState?.currentVideoData()?.videoUrl);
  }

  /** Narrow screens have the caption in a menu of the toolbar. */
  get isCaptionInToolbar(): boolean {
    return !isSizeOrLarger(this.size, "large") && !this.hasPageRecording;
  }

  get isCaptionButtonShown(): boolean {
    return this.showAllTools && !this.overlay && !this.isCaptionInToolbar;
  }

  /**
   * Whoever opens a worksheet has to read it, and on phones the pages' drawer leaves any page little room. In wide windows
   * there is enough at its sides.
   */
  get areToolsBesidePage(): boolean {
    const isCrowded = this.navigator.isOpen && !isSizeOrLarger(this.size, "medium");
    return this.showAllTools && (this.isWorksheet || isCrowded);
  }

  readonly toggleTools = (): void => {
    if (isSecondPress()) return;
    this.showAllTools = !this.showAllTools;
    // An open menu goes with its tools, and the page would rest on.
    this.canvas.setDisabled(false);
  };

  readonly toggleShowComments = (): void => {
    if (!this.flags.isOn("enable-creative-tools-comments")) return;
    this.commentsShown = !this.commentsShown;
    this.canvas.setDisabled(this.commentsShown);
  };

  showTool(tool: CreativeTool): void {
    this.tool = tool;
    this.host.updateWindowTitle?.({ i18nKey: TITLES[tool] });
  }

  openOverlay(overlay: Overlay): void {
    this.overlay = overlay;
    this.canvas.setDisabled(false);
  }

  closeOverlay(): void {
    runInAction(() => {
      this.overlay = undefined;
      // Only the first link can be the whole post.
      if (this.tool === "link") this.tool = "drawing";
    });
  }

  /** After every change. */
  readonly autosave = (): void => {
    if (!this.closing.aborted) autosave(this.canvas, this.captionDraft, this.#recording);
  };

  /** It would go with the tab. Without one it has ended. */
  readonly keepRecording = (recording?: Blob): void => {
    if (recording === this.#recording) return;
    this.#recording = recording;
    this.autosave();
  };

  /** A long text is kept while it is written, not only when its label or panel is left. */
  readonly autosaveTyping = (): void => {
    if (this.#typing) return;
    this.#typing = setTimeout(this.#keepTyping, KEEP_TYPING_MS);
  };

  readonly #keepTyping = (): void => {
    clearTimeout(this.#typing);
    this.#typing = undefined;
    this.autosave();
  };

  /** The newest stroke and the last word, for when the page may end. */
  readonly tellLatest = (): void => {
    this.canvas.scene?.page.flushThrottledChanges();
    if (this.#typing) this.#keepTyping();
  };

  #onNetwork(isOnline: boolean): void {
    const wasOnline = this.isOnline;
    this.isOnline = isOnline;
    if (!isOnline) return;
    void Promise.all(assetUploader.retryUnsuccessfulUploads()).then(this.autosave);
    if (wasOnline) return;
    this.assetRetries.reloadIfNeeded();
    // While there is no class yet, they would only be put back.
    if (assetUploader.deferAssetUploads) return;
    for (const asset of assetUploader.getDeferredUploads()) void assetUploader.upload(asset);
  }
}
