import { computed, observable, observableRef, runInAction } from "mobx";
import {
  areFontsMissing,
  getFontFamiliesFromPages,
  type CanvasSceneData,
  type CaptionData,
  type CompositeImageData,
  type DrawingState,
  type SceneCanvas,
} from "../../canvas";
import { isMobileWebviewApp } from "../../core/environment/environment";
import type { Flags } from "../../core/flags/flags";
import { loggingService } from "../../core/logging/logging_service";
import { whenIdle } from "../../core/utils/when_idle";
import { tell } from "../../design/dialogs/ask";
import { WebEvents } from "../../design/events/web_events";
import { hasCaption } from "../caption/caption_data";
import type { CreativeToolsHost, EditedPage, PagePhoto } from "../host";
import { isExistingItem } from "./edited_item";
import { firstPages, pagesFromPhotos } from "./first_pages";
import type { SerializedPage } from "./serialized_page";
import { makeSmallPicture } from "./small_picture";

const TRY_AGAIN_MS = 100;

/** The editor, as its pages know it. */
interface PagesEditor {
  readonly host: CreativeToolsHost;
  readonly flags: Flags;
  readonly isWorksheet: boolean;
  /** Aborted when it goes. */
  readonly closing: AbortSignal;
  /** Where the current page is shown. */
  readonly canvas: {
    readonly scene: SceneCanvas | undefined;
    readonly isBusy: boolean;
    readonly isLoadingMedia: boolean;
    readonly isTouched: boolean;
    showPage(): void;
    showMap(isShown: boolean): void;
  };
  readonly drawAndRecord: { noteLeavingPage(): void };
  readonly autosave: () => void;
  readonly keepRecording: (recording?: Blob) => void;
}

/**
 * The pages of the post, with the page on screen, the history and a picture of each page.
 *
 * Records are compared by identity: the canvas loads a page exactly when another `fabricData` is current than the one it
 * shows, and a picture is good for as long as the page still has the `fabricData` that it was made of.
 */
export class PagesStore {
  /** None while pages are made of photos. */
  @observableRef accessor drawingState: DrawingState | undefined;
  /** Also of deleted pages, which undo brings back. */
  @observableRef accessor serializedPages: Readonly<Record<string, SerializedPage>>;
  @observable accessor pageIdToThumbnailUrl: Record<string, string>;
  /** What the canvas shows; nothing while it loads its first page. */
  @observableRef accessor fabricDataOnCanvas: CanvasSceneData | undefined;

  #isMakingPhotoPages = false;

  constructor(readonly editor: PagesEditor) {
    const first = firstPages(editor.host);
    this.drawingState = first.drawingState;
    this.serializedPages = first.serializedPages;
    this.pageIdToThumbnailUrl = first.pageIdToThumbnailUrl;
  }

  open(): () => void {
    if (!this.drawingState && !this.#isMakingPhotoPages) {
      this.startWithPhotos(this.editor.host.uploadedImages!);
    }
    WebEvents.addListener("drawing:thumbnail:changed", this.#onThumbnail);
    return () => WebEvents.removeListener("drawing:thumbnail:changed", this.#onThumbnail);
  }

  /** Makes a page of each photo. */
  startWithPhotos(photos: readonly PagePhoto[]): void {
    this.#isMakingPhotoPages = true;
    this.drawingState = undefined;
    void this.#makePhotoPages(photos);
  }

  async #makePhotoPages(photos: readonly PagePhoto[]): Promise<void> {
    const { lostPhotos, ...pages } = await pagesFromPhotos(photos);
    this.#isMakingPhotoPages = false;
    runInAction(() => Object.assign(this, pages));
    this.editor.autosave();
    if (lostPhotos)
      await tell({ title: { i18nKey: "fileUpload:errorUploadingFile.message" }, isOverWork: true });
  }

  /** Leaving would lose nothing. A caption is work too. */
  get isEmpty(): boolean {
    const state = this.drawingState;
    return (
      !state ||
      this.#isAsOpened(state) ||
      (state.isEmpty && !state.pageIdList.some((id) => hasCaption(state.currentCaptionData(id))))
    );
  }

  /** Somebody has only looked at the post, or at the template for their answer. */
  #isAsOpened(state: DrawingState): boolean {
    const opened = this.editor.host.editedItem?.pages?.objects ?? [];
    return (
      state.numPages === opened.length &&
      opened.every(({ item_page_id: id }, index) => id === state.pageIdList[index] && !state.isPageDirty(id))
    );
  }

  // Each change makes a new state: who draws what stays the same asks here, and needn't be drawn again.

  /** The canvas doesn't show the current page yet. */
  @computed get isLoadingPage(): boolean {
    return !this.currentPage || this.currentPage !== this.fabricDataOnCanvas;
  }

  @computed get currentPage(): CanvasSceneData | undefined {
    return this.drawingState?.currentFabricData();
  }

  @computed get currentCaption(): CaptionData | undefined {
    return this.drawingState?.currentCaptionData();
  }

  @computed get pageIdList(): readonly string[] {
    return this.drawingState?.pageIdList ?? [];
  }

  @computed get currentPageId(): string | undefined {
    return this.drawingState?.currentPageId;
  }

  @computed get canUndo(): boolean {
    return this.drawingState?.canUndo ?? false;
  }

  @computed get canRedo(): boolean {
    return this.drawingState?.canRedo ?? false;
  }

  /** Nothing would be lost by showing another page now. */
  get canLeavePage(): boolean {
    return !this.isLoadingPage && !this.editor.canvas.isBusy;
  }

  /** Resolves to true once that is so. Nobody tells when a hand leaves the page. */
  async untilCanLeavePage(): Promise<boolean> {
    const { closing } = this.editor;
    while (!this.canLeavePage && !closing.aborted) {
      await new Promise((resolve) => setTimeout(resolve, TRY_AGAIN_MS));
    }
    return !closing.aborted;
  }

  /** The pictures that still show what is on their pages. */
  get currentPictures(): Record<string, SerializedPage> {
    const state = this.drawingState;
    const pictures = (state?.pageIdList ?? []).map((pageId) => [pageId, this.pictureOf(pageId)]);
    return Object.fromEntries(pictures.filter(([, picture]) => picture));
  }

  pictureOf(pageId: string): SerializedPage | undefined {
    const picture = this.serializedPages[pageId] as SerializedPage | undefined;
    return picture?.fabricData === this.drawingState?.currentFabricData(pageId) ? picture : undefined;
  }

  /** Those that the service has. */
  get storedPages(): readonly EditedPage[] {
    const item = this.editor.host.editedItem;
    return (isExistingItem(item) && item!.pages?.objects) || [];
  }

  /** Whether the page goes up with the post. The service has the others as they are. */
  isSent(pageId: string): boolean {
    const isStored = this.storedPages.some(({ item_page_id }) => item_page_id === pageId);
    return !isStored || this.drawingState!.isPageDirty(pageId);
  }

  setPicture(pageId: string, picture: SerializedPage): void {
    const { compositeImageDataUrl: url, fabricData } = picture;
    const hasWords = getFontFamiliesFromPages([{ canvas_json: fabricData }]).length > 0;
    const lacksFonts = hasWords && areFontsMissing();
    runInAction(() => {
      this.serializedPages = { ...this.serializedPages, [pageId]: { ...picture, lacksFonts } };
      this.setThumbnail(pageId, url);
    });
    whenIdle(() => void this.#shrinkThumbnail(pageId, url));
  }

  async #shrinkThumbnail(pageId: string, url: string): Promise<void> {
    const isStillShown = () => this.pageIdToThumbnailUrl[pageId] === url;
    if (!isStillShown()) return;
    // A picture that can't be read is shown as it is, and reported there.
    const small = await makeSmallPicture(url).catch(() => url);
    if (isStillShown()) this.setThumbnail(pageId, small);
  }

  setThumbnail(pageId: string, url: string): void {
    this.pageIdToThumbnailUrl[pageId] = url;
  }

  /**
   * The one way in which pages are added, shown, moved and taken away: what is on screen is kept, the new state is
   * applied and the host gets it. While a page still loads, only what leaves it on screen can be done: else nothing changes.
   */
  changePages(change: (state: DrawingState) => DrawingState, { isPageLeft = true } = {}): void {
    if (isPageLeft) {
      if (!this.canLeavePage) return;
      this.keepShownPage();
    }
    const before = this.drawingState!;
    const after = change(before);
    if (after === before) return;
    if (after.currentPageId !== before.currentPageId) this.editor.drawAndRecord.noteLeavingPage();
    this.#show(after);
    this.editor.canvas.showMap(false);
  }

  /**
   * Undo and redo. They need no picture of the page, whose last change is taken back. Pressed again they go on, also while
   * the page of the press before still waits for a photo.
   */
  travel(change: (state: DrawingState) => DrawingState): void {
    const { isBusy, isLoadingMedia, isTouched } = this.editor.canvas;
    const wouldLoseWork = this.isLoadingPage ? isLoadingMedia || isTouched : isBusy;
    if (!this.drawingState || wouldLoseWork) return;
    this.flush();
    this.#show(change(this.drawingState));
  }

  /** On the canvas at once, before anything around it is drawn: people see the page change as they press. */
  #show(state: DrawingState): void {
    runInAction(() => {
      this.drawingState = state;
      this.editor.canvas.showPage();
    });
    this.editor.autosave();
  }

  /** Takes what the canvas hasn't told yet: the newest stroke, and the word that is being typed. */
  flush(): void {
    const { scene } = this.editor.canvas;
    scene?.selection.exitEditingModeOnActiveLabel();
    scene?.page.flushThrottledChanges();
  }

  /** Makes the picture of the page on screen, unless it has one or needs none. */
  keepShownPage(): void {
    const { scene } = this.editor.canvas;
    if (!scene || this.isLoadingPage) return;
    this.flush();
    const pageId = this.drawingState!.currentPageId;
    if (this.pictureOf(pageId) || !this.isSent(pageId)) return;
    const { canvasData, objectData, width, height, scale } = scene.page.serialize();
    this.setPicture(pageId, {
      compositeImageDataUrl: canvasData,
      width,
      height,
      scale,
      fabricData: objectData,
    });
  }

  setCaption(caption: CaptionData): void {
    this.#show(this.drawingState!.pushCaptionData(caption));
  }

  // What the canvas tells

  readonly updateHistory = (fabricData: CanvasSceneData): void => {
    runInAction(() => {
      this.fabricDataOnCanvas = fabricData;
      this.#show(this.drawingState!.pushFabricData(fabricData));
    });
  };

  readonly onDeserialize = (error: unknown): void => {
    if (error) {
      void this.#leaveBrokenPost(error);
      return;
    }
    this.fabricDataOnCanvas = this.editor.canvas.scene?.page.shownPage;
  };

  async #leaveBrokenPost(error: unknown): Promise<void> {
    const { host, closing } = this.editor;
    if (closing.aborted) return;
    loggingService.error("A page of the post could not be loaded", {
      error,
      item_id: host.editedItem?.item_id ?? null,
    });
    await tell({
      title: "There was a problem loading this post",
      message: isMobileWebviewApp()
        ? "Please make sure you have the latest version of Kivora and try again."
        : "Sorry, some data is missing from this post and it cannot be edited.",
      isOverWork: true,
    });
    host.onExit(undefined, true);
  }

  readonly #onThumbnail = ({ cropped }: { cropped?: unknown }): void => {
    if (!cropped || this.isLoadingPage) return;
    const { imageUrl } = cropped as CompositeImageData["cropped"];
    this.setThumbnail(this.drawingState!.currentPageId, imageUrl);
  };
}
