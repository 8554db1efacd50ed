import type { FabricObject } from "fabric";
import { compareStructural, computed, observable, observableRef, reaction, runInAction } from "mobx";
import {
  isObjectSelectable,
  ObjectLocking,
  PEN_DEFINITIONS,
  StylePreset,
  type CanvasSceneData,
  type PenId,
  type SceneCanvas,
} from "../../canvas";
import { deviceInfo } from "../../core/environment/device_info";
import type { Flags } from "../../core/flags/flags";
import { ask } from "../../design/dialogs/ask";
import { isSecondPress } from "../../design/gestures/second_press";
import type { MeasuredDimensions } from "../../design/layout/use_measure";
import { Colors } from "../../design/theme/colors";
import { VideoOrigin } from "../../media";
import type { PagesStore } from "../pages/pages_store";
import {
  fitPage,
  fixedRatioOf,
  freeCanvasArea,
  type Area,
  type PageDimensions,
  type Size,
} from "./page_size";
import { VideoPlayback } from "./video_playback";

interface PenSettings {
  color: string;
  size: number | null;
}

const FLASH_MS = 3000;
/** Hands rest on the glass for a moment after a stroke, and touch buttons that they don't mean. */
const REST_AFTER_STROKE_MS = 500;

/** The page on screen with the tools in hand. */
export class CanvasStore {
  /** The live canvas, while there is one. */
  @observableRef accessor scene: SceneCanvas | undefined;
  /** The area of the page and its tools. */
  @observableRef accessor contentDimensions: MeasuredDimensions | undefined;
  /** The part of it that the page lies in: all, unless the tools stand beside it. */
  @observableRef accessor pageArea: MeasuredDimensions | undefined;
  /** The part that no tools cover. */
  @observableRef accessor uncoveredArea: Area | undefined;
  @observableRef accessor pensSize: Size | undefined;

  @observable accessor selectedPen: PenId;
  @observableRef accessor pens: Readonly<Record<PenId, PenSettings>> = Object.fromEntries(
    Object.entries(PEN_DEFINITIONS).map(([id, { defaultColor: color, defaultSize: size }]) => [
      id,
      { color, size },
    ]),
  ) as Record<PenId, PenSettings>;
  @observableRef accessor labelStylePreset = new StylePreset("labelPreset2", Colors.black);
  @observableRef accessor shapeStylePreset = new StylePreset("shapePreset3", Colors.brightBlue);
  /** The selected object takes another colour. */
  @observable accessor activeObjectIsColorable = false;
  /** The host shows its own field over the label, with its colour. */
  @observable accessor isLabelEditedByHost = false;
  /** A colour is being tried, and shown in the middle of the page. */
  @observable accessor showCenterPreview = false;

  @observable accessor pensOverlapContent = false;

  /** The map over the page, with which one zooms. */
  @observable accessor isMapShown = false;

  /** The page takes no input. */
  @observable accessor isDisabled = false;
  /** The canvas loads its page, or a picture for it. */
  @observable accessor isDeserializing = false;
  /** How many batches of files are being read and placed. */
  @observable accessor loadingFiles = 0;
  /** A video was accepted, and isn't on the page yet. */
  @observable accessor isAddingVideo = false;
  /** Shows where its new link leads, for a moment. */
  @observableRef accessor flashingLinkObject: FabricObject | undefined;
  /** What can't be done now, until the next press. */
  @observable accessor errorPill: string | undefined;

  /** The pen had it before a finger came to the slider. */
  colorBefore = "";
  isHandOnColors = false;

  readonly video: VideoPlayback;
  /** The drawing tool to come back to. */
  #prevPen: PenId = "pen";
  #lastInteraction = -Infinity;
  #wasInteracting = false;

  constructor(
    readonly pages: PagesStore,
    readonly flags: Flags,
  ) {
    this.selectedPen = hasSelectableObject(this.pages.currentPage, false) ? "hand" : "pen";
    this.video = new VideoPlayback(this);
    ObjectLocking.isLockSizeEnabled = flags.isOn("enable-lock-size");
  }

  open(): () => void {
    const stopTools = reaction(
      () => [this.pages.currentPageId, this.pages.currentPage] as const,
      ([pageId, page], [previousPageId]) => this.#suitToolToPage(page, pageId !== previousPageId),
    );
    const closeVideo = this.video.open();
    return () => {
      stopTools();
      closeVideo();
    };
  }

  setScene(scene: SceneCanvas | null): void {
    runInAction(() => {
      this.scene = scene ?? undefined;
      if (scene) return;
      this.isDeserializing = this.isMapShown = false;
      this.pages.fabricDataOnCanvas = undefined;
    });
  }

  // What the page waits for

  /** Showing another page now would lose something. */
  get isBusy(): boolean {
    return this.isDeserializing || this.isLoadingMedia || this.isTouched;
  }

  get isLoadingMedia(): boolean {
    return this.loadingFiles > 0 || this.isAddingVideo;
  }

  async whileLoadingFiles<Result>(work: () => Promise<Result>): Promise<Result> {
    const end = this.beginLoadingFiles();
    try {
      return await work();
    } finally {
      end();
    }
  }

  /** Answers the function that ends it. */
  beginLoadingFiles(): () => void {
    this.loadingFiles++;
    let isOver = false;
    return () => {
      if (!isOver) this.loadingFiles--;
      isOver = true;
    };
  }

  /** Somebody draws or drags at this very moment: ask when it matters, nobody tells when it changes. */
  get isTouched(): boolean {
    return Boolean(this.scene?.view.isTouched);
  }

  noteInteraction(isInteracting: boolean): void {
    if (isInteracting || this.#wasInteracting) this.#lastInteraction = performance.now();
    this.#wasInteracting = isInteracting;
  }

  /** A press on a button may be the side of a hand that draws. */
  get mayBeMistaken(): boolean {
    const rest = deviceInfo.isTouchEnabled ? REST_AFTER_STROKE_MS : 0;
    return this.isTouched || performance.now() - this.#lastInteraction < rest;
  }

  readonly setDisabled = (isDisabled: boolean): void =>
    runInAction(() => void (this.isDisabled = isDisabled));

  setDeserializing(isDeserializing: boolean): void {
    this.isDeserializing = isDeserializing;
  }

  readonly flashLink = (object: FabricObject): void => {
    this.flashingLinkObject = object;
    setTimeout(() => {
      if (this.flashingLinkObject === object) this.flashingLinkObject = undefined;
    }, FLASH_MS);
  };

  /** Shows a notice until the next press beside it. */
  showNotice(text: string | undefined): void {
    this.errorPill = text;
  }

  /** The canvas needs nobody else to show another page, or an earlier state of this one. */
  showPage(): void {
    const { scene, pageDimensions: dimensions } = this;
    if (dimensions) scene?.update({ ...scene.inputs, fabricData: this.pages.currentPage, dimensions });
  }

  /** Loads the page once more, with all that was drawn since. */
  async reload(): Promise<void> {
    const { scene } = this;
    if (!scene) return;
    scene.page.flushThrottledChanges();
    this.showPage();
    await scene.page.loadPage({ isRetry: true });
  }

  /** The page as it is while somebody types on it, or describes what is there. */
  typedPage(): CanvasSceneData | undefined {
    const { scene } = this;
    if (!scene || this.pages.isLoadingPage) return undefined;
    const { selection, page } = scene;
    const isTyped = selection.activeLabelIsEditing() || selection.accessibilitySettingsChanged;
    return isTyped ? page.serializeJSONOnly() : undefined;
  }

  // The page's place

  @computed({ equals: compareStructural })
  get pageDimensions(): (MeasuredDimensions & PageDimensions) | undefined {
    return this.pageArea && fitPage(this.pageArea, this.#ratioOf(this.pages.currentPage));
  }

  /** Menus and buttons of objects stay within it. */
  @computed({ equals: compareStructural })
  get freeCanvasArea(): Area | undefined {
    const { uncoveredArea, pageArea, pageDimensions } = this;
    return uncoveredArea && freeCanvasArea(uncoveredArea, pageArea!, pageDimensions!);
  }

  /** Without the map all of the page is shown. */
  showMap(isShown: boolean): void {
    this.isMapShown = isShown;
    const { view } = this.scene ?? {};
    if (!isShown && !view?.showsWholePage) view?.zoomFullyOut();
  }

  readonly toggleMap = (): void => {
    if (!isSecondPress()) this.showMap(!this.isMapShown);
  };

  /** The canvas that a page gets here. */
  pageSizeOf(page: CanvasSceneData): PageDimensions {
    return fitPage(this.pageArea ?? { width: 1024, height: 768 }, this.#ratioOf(page));
  }

  #ratioOf(page: CanvasSceneData | undefined): number {
    return fixedRatioOf(page, this.flags.value("canvas-aspect-ratio-behavior"));
  }

  // Pens

  /** Locked objects can be taken too: that is how they are unlocked. */
  @computed get canSelect(): boolean {
    return hasSelectableObject(this.pages.currentPage, true);
  }

  readonly selectPen = (pen: PenId): void => {
    this.takePen(pen);
    if (pen === "hand") this.scene?.selection.setMoveableObjectAsActive();
    else this.scene?.selection.deselectActiveObjects();
  };

  /** Takes a tool and leaves the selection as it is. */
  takePen(pen: PenId): void {
    const { selectedPen } = this;
    if (pen === selectedPen) return;
    if (selectedPen !== "hand" && selectedPen !== "pointer") this.#prevPen = selectedPen;
    this.selectedPen = pen;
  }

  setPen(pen: PenId, settings: Partial<PenSettings>): void {
    this.pens = { ...this.pens, [pen]: { ...this.pens[pen], ...settings } };
  }

  /** To the next larger or smaller size of the tool, if there is one. */
  stepPenSize(step: 1 | -1): void {
    const { sizes } = PEN_DEFINITIONS[this.selectedPen];
    if (this.isTouched) return;
    const size = sizes[sizes.indexOf(this.pens[this.selectedPen].size!) + step] as number | undefined;
    if (size) this.setPen(this.selectedPen, { size });
  }

  #suitToolToPage(page: CanvasSceneData | undefined, isOtherPage: boolean): void {
    if (this.selectedPen === "hand") {
      if (!hasSelectableObject(page, true)) this.takePen(this.#prevPen);
    } else if (isOtherPage && this.selectedPen !== "pointer" && hasSelectableObject(page, false)) {
      this.takePen("hand");
    }
  }

  get isColorPickerShown(): boolean {
    if (this.selectedPen === "hand") return this.activeObjectIsColorable && !this.isLabelEditedByHost;
    return this.selectedPen !== "eraser" && this.selectedPen !== "pointer";
  }

  /** Only the tips of the pens are seen while somebody works on what lies under them. */
  get arePensDucked(): boolean {
    return this.pensOverlapContent && this.selectedPen === "hand";
  }

  /** They would hide what somebody types on the lowest lines of a worksheet. */
  @computed get arePensInTheWay(): boolean {
    const { scene, pensSize, contentDimensions, pageArea, pageDimensions } = this;
    if (!scene?.view.followTyping() || !pensSize) return false;
    const { x, y } = pageDimensions!.inset ?? { x: 0, y: 0 };
    return scene.editing.isTypingOnSheet({
      ...pensSize,
      left: (contentDimensions!.width - pensSize.width) / 2 - pageArea!.x - x,
      top: contentDimensions!.height - pensSize.height - y,
    });
  }

  readonly measurePens = (width: number, height: number): void => {
    this.pensSize = { width, height };
    this.updatePensOverlapContent();
  };

  updatePensOverlapContent(): void {
    const { width, height } = this.pensSize ?? {};
    if (!this.scene?.view.canvasRevision || !width || !height) return;
    const overlap = this.scene.editing.getCanvasObjectOverlapsBottomSafeArea(width, 1.5 * height);
    this.pensOverlapContent = overlap;
  }

  /** The page has its one video, or a frame for it. Recordings of the page itself don't count. */
  @computed get hasReachedVideoMax(): boolean {
    return Boolean(
      this.pages.currentPage?.objects.some(({ type, origin, toolTypes }) =>
        type === "kivoraVideo" ? origin !== VideoOrigin.SCREEN_RECORDING : toolTypes?.includes("video"),
      ),
    );
  }

  /** Pictures, shapes and labels stay, and what a teacher has drawn on the worksheet. */
  readonly eraseAll = (): void => {
    this.scene?.editing.eraseAll();
    this.selectPen(this.#prevPen);
  };

  async confirmEraseAll(): Promise<void> {
    const isSure = await ask({
      title: "Delete all drawing?",
      message: "Pictures, shapes, and labels will remain after this action.",
      ok: "Delete",
      tone: "DANGER",
      isOverWork: true,
    });
    if (isSure) this.eraseAll();
  }
}

function hasSelectableObject(page: CanvasSceneData | undefined, includeLocked: boolean): boolean {
  return Boolean(page?.objects.some((object) => isObjectSelectable(object, { includeLocked })));
}
