import { Group, Shadow, Textbox, cache, type FabricObject, type Point, type TPointerEvent } from "fabric";
import { runInAction } from "mobx";
import { EraserBrush } from "../brushes/eraser_brush";
import { PenBrush } from "../brushes/pen_brush";
import { PointerBrush } from "../brushes/pointer_brush";
import { ColorUtils } from "../../design/theme/color_utils";
import { Colors } from "../../design/theme/colors";
import { KivoraVideo, type VideoPlaybackData } from "../objects/kivora_video";
import { ObjectLocking } from "../objects/object_locking";
import { isLabel, isResponseFrame } from "../objects/object_types";
import type { CanvasSceneData } from "../page_format/canvas_scene_data";
import { buildPage, type BuiltPage } from "../page_format/page_builder";
import { PageRecords, type KnownObjects } from "../page_format/page_records";
import { CanvasViewportManager } from "../viewport/canvas_viewport_manager";
import { releaseCaches } from "./caching";
import { canvasCustomizations } from "./canvas_customizations";
import { generateCompositeImageData } from "./composite_image";
import { KivoraCanvas } from "./kivora_canvas";
import { Pinch } from "./pinch";
import type { SceneInputs } from "./scene_inputs";
import { ContextMenuMode, SceneState } from "./scene_state";
import { swapPage } from "./swap_page";
import { Timers } from "./timers";
import { UpdateGate } from "./update_gate";
import { ViewportClipManager } from "./viewport_clip_manager";

/** A page rendered for upload. */
export interface SerializedCanvasPage {
  /** A JPEG data URL. */
  canvasData: string;
  objectData: CanvasSceneData;
  width: number;
  height: number;
  /** Canvas pixels per page unit while the whole page is shown. */
  scale: number;
}

const REPORT_AFTER_MS = 200;
const RESIZE_AFTER_MS = 100;
const THUMBNAIL_AFTER_MS = 500;

/** The live canvas of one page: loads it, reports what changes and renders it. */
export class ScenePage extends SceneState {
  _canvas!: KivoraCanvas;
  _canvasViewportManager!: CanvasViewportManager;
  _viewportClipManager!: ViewportClipManager;
  /** What was last loaded or reported; the very same object needs no loading. */
  shownPage: CanvasSceneData | undefined;

  readonly timers = new Timers();
  readonly gate = new UpdateGate(() => this.#reportIfDue());
  /** Counts the pages shown, so that late work can tell that its page has gone. */
  pageNumber = 0;

  #records!: PageRecords;
  #brushes!: { pen: PenBrush; eraser: EraserBrush; pointer: PointerBrush };
  #isReportDue = false;
  #newestLoad: AbortController | undefined;
  #loading: Promise<void> = Promise.resolve();
  /** Set until the canvas shows the page that the editor has. */
  #releaseLoad: (() => void) | undefined;
  #releaseEditor: (() => void) | undefined;
  #picturesToCome = 0;
  #isBusy = false;

  constructor(public inputs: SceneInputs) {
    super();
  }

  get featureFlags(): Record<string, unknown> {
    return this.inputs.featureFlags ?? {};
  }

  /** Lets overlays follow what they read from the canvas. */
  touch(): void {
    runInAction(() => this.canvasRevision++);
  }

  protected createCanvas(parent: HTMLElement): void {
    const { performanceSettings, dimensions, kivoraShortcutsAccess, testID } = this.inputs;
    canvasCustomizations.initialize(performanceSettings ?? { minimizeCacheCanvasMemory: false });
    const canvas = new KivoraCanvas({
      width: dimensions.width,
      height: dimensions.height,
      backgroundColor: Colors.white,
      isDrawingMode: true,
      selection: false,
    });
    canvas.kivoraNumberOfLabels = 0;
    canvas.kivoraShortcutsAccess = kivoraShortcutsAccess;
    if (testID) canvas.upperCanvasEl.dataset.testid = testID;
    parent.append(canvas.wrapperEl);

    this._canvas = canvas;
    this._canvasViewportManager = new CanvasViewportManager(canvas, this.featureFlags);
    this._viewportClipManager = new ViewportClipManager(canvas);
    this.#records = new PageRecords(canvas);
    this.#brushes = {
      pen: new PenBrush(canvas),
      eraser: new EraserBrush(canvas),
      pointer: new PointerBrush(canvas),
    };
    new Pinch(canvas);
    this.#openGate();
    document.fonts.addEventListener("loadingdone", this.#redrawTexts);
  }

  protected removeCanvas(): void {
    document.fonts.removeEventListener("loadingdone", this.#redrawTexts);
    this.timers.cancelAll();
    // Whoever still reports a change would replace the page by an empty one.
    this.#closeGate();
    this.#newestLoad?.abort();
    this.#newestLoad = undefined;
    this.shownPage = undefined;
    this.pageNumber++;
    this._canvas.wrapperEl.remove();
    releaseCaches(this._canvas);
    void this._canvas.dispose();
  }

  // Loading

  /** Shows the page that was handed in, unless it is there already. */
  async loadPage({ isRetry = false } = {}): Promise<void> {
    const { fabricData } = this.inputs;
    if (!fabricData || (fabricData === this.shownPage && !isRetry)) return;
    const isOther = !this.shownPage || isRetry || this.#isChanging;
    const known = isOther ? undefined : this.#records.known;
    this.shownPage = fabricData;
    this.#newestLoad?.abort();
    this.#newestLoad = new AbortController();
    this.#loading = this.#deserialize(fabricData, isRetry, this.#newestLoad.signal, known);
    await this.#loading;
  }

  /** Resolves also when another load took the place of this one, which then has changed nothing. */
  async #deserialize(
    data: CanvasSceneData,
    isRetry: boolean,
    signal: AbortSignal,
    known?: KnownObjects,
  ): Promise<void> {
    const { inputs } = this;
    this.#startLoad();
    try {
      const building = buildPage(data, {
        signal,
        known,
        onObject(record, isBuilt) {
          if (isBuilt) inputs.onSucceededObjectDeserialization?.(record);
          else inputs.onFailedObjectDeserialization?.(record);
        },
      });
      const page = building instanceof Promise ? await building : building;
      if (signal.aborted) return;
      this.#showPage(page, data);
    } catch (error) {
      if (signal.aborted) return;
      // What the canvas shows isn't the page that the editor has: nothing is reported until a load succeeds.
      this.#newestLoad = undefined;
      inputs.onDeserialize?.(error);
      this.#tellBusy();
      return;
    }
    this.#newestLoad = undefined;
    inputs.onCompletedDeserialization?.(isRetry);
    this.#openGate();
    this.applyDisabled();
    inputs.onDeserialize?.(null, () => this.announceThumbnail());
    this.#tellBusy();
    inputs.onDeserializingAndImageLoadingDone?.();
  }

  /** Something on the page isn't finished or reported, so its objects are no longer what their records say. */
  get #isChanging(): boolean {
    return (
      this.gate.isClosed ||
      this.timers.isRunning("report") ||
      this.timers.isRunning("wheel") ||
      this.isTouched ||
      this.activeLabelIsEditing()
    );
  }

  #startLoad(): void {
    // What isn't reported yet belongs to the page that is being left.
    this.timers.cancel("wheel");
    this.timers.cancel("report");
    this.#closeGate();
    this._canvas.cancelStroke();
    this.applyDisabled();
    this.#tellBusy();
  }

  #closeGate(): void {
    this.#isReportDue = false;
    this.#releaseLoad ??= this.gate.hold();
  }

  #openGate(): void {
    this.#releaseLoad?.();
    this.#releaseLoad = undefined;
  }

  #showPage(page: BuiltPage, data: CanvasSceneData): void {
    const { _canvas: canvas } = this;
    swapPage(canvas, page, (newObjects) => {
      canvas.kivoraNumberOfLabels = page.objects.filter(isLabel).length;
      // A new stroke would be cut by what was erased from an old one.
      canvas.shouldStartNewDrawingLayer = true;
      this.resize();
      this.fitViewportToBounds();
      newObjects.forEach((object) => this.#prepareObject(object));
    });
    this.#records.noteShown(page, data);
    this.pageNumber++;
    runInAction(() => {
      this.activeObject = null;
      this.focusedObject = null;
      this.objectContextMenuMode = ContextMenuMode.COLLAPSED;
      this.canvasRevision++;
    });
  }

  #prepareObject(object: FabricObject): void {
    if (object instanceof Textbox && object.kivoraGetAllowsMovingWhileEditing()) {
      this._canvas.remove(object);
      return;
    }
    const area = this._canvasViewportManager.getVirtualDimensions();
    ObjectLocking.setLockStatusForObject(object, ObjectLocking.defaultLockStatusForObject(object, area));
    if (isLabel(object)) object.set({ visible: true });
  }

  /** A picture on its way counts as a load: the page can't be left before it is there. Returns what to call then. */
  protected expectPicture(): () => void {
    this.#picturesToCome++;
    this.#tellBusy();
    return () => {
      this.#picturesToCome--;
      this.#tellBusy();
    };
  }

  #tellBusy(): void {
    const isBusy = this.#newestLoad !== undefined || this.#picturesToCome > 0;
    if (isBusy === this.#isBusy) return;
    this.#isBusy = isBusy;
    this.inputs.setDeserializing?.(isBusy);
  }

  // Reporting changes

  /** The page in its saved form, as it is now. */
  serializeJSONOnly(): CanvasSceneData {
    return this.#records.save();
  }

  /** Tells of a change: the editor gets the page once in a while, not at each change. */
  onFabricDataChanged(): void {
    // What changes during a load is the page that is being left.
    if (this.#releaseLoad || this.timers.isRunning("report")) return;
    this.timers.restart("report", REPORT_AFTER_MS, () => this.#report());
  }

  /** To be called before the page is left, after label editing was ended: the last change would be lost. */
  flushThrottledChanges(): void {
    this.timers.finish("wheel");
    this.timers.finish("report");
  }

  /** Holds back reports while several changes are made that belong together. */
  setDisableFabricUpdates(isDisabled: boolean): void {
    if (isDisabled) this.#releaseEditor ??= this.gate.hold();
    else {
      this.#releaseEditor?.();
      this.#releaseEditor = undefined;
    }
  }

  #report(): void {
    if (this.gate.isClosed) {
      this.#isReportDue = true;
      return;
    }
    this.#isReportDue = false;
    this.shownPage = this.serializeJSONOnly();
    this.inputs.onFabricDataChanged(this.shownPage);
    this.scheduleThumbnail();
  }

  #reportIfDue(): void {
    if (this.#isReportDue) this.#report();
  }

  // Rendering the page

  /** Everything up to now: what is being typed, and changes that weren't reported yet. */
  serialize(): SerializedCanvasPage {
    this.exitEditingModeOnActiveLabel();
    this.flushThrottledChanges();
    this.fitViewportToBounds();
    const { cropped, scale } = generateCompositeImageData(this._canvas, this._canvasViewportManager);
    const isReported = this.shownPage && !this.#isReportDue;
    const objectData = isReported ? this.shownPage! : this.serializeJSONOnly();
    return { canvasData: cropped.imageUrl, objectData, width: cropped.width, height: cropped.height, scale };
  }

  async safeSerialize(): Promise<SerializedCanvasPage> {
    while (this.#newestLoad) await this.#loading;
    return this.serialize();
  }

  protected scheduleThumbnail(): void {
    this.timers.restart("thumbnail", THUMBNAIL_AFTER_MS, () => {
      const { _canvas: canvas, inputs } = this;
      const isResizing =
        canvas.width !== inputs.dimensions.width || canvas.height !== inputs.dimensions.height;
      if (!canvas.isCurrentlyDrawing && !this.activeLabelIsEditing() && !isResizing) this.announceThumbnail();
    });
  }

  announceThumbnail(): void {
    this.fitViewportToBounds();
    const detail = generateCompositeImageData(this._canvas, this._canvasViewportManager, true);
    window.dispatchEvent(new CustomEvent("drawing:thumbnail:changed", { detail }));
  }

  /** After a change that isn't saved. */
  redraw(): void {
    this._canvas.requestRenderAll();
  }

  // Size, view and clipping

  /** What takes presses and keys. */
  get element(): HTMLCanvasElement {
    return this._canvas.upperCanvasEl;
  }

  /** Where on the page something happened, in its own units. */
  toPagePoint(event: TPointerEvent): Point {
    return this._canvas.getScenePoint(event);
  }

  /** Pixels of the canvas for a unit of the page. */
  get scale(): number {
    return this._canvas.getZoom();
  }

  /** 1 shows the whole page. */
  get zoomLevel(): number {
    return this._canvasViewportManager.zoomPercentage;
  }

  /** Somebody draws or drags at this very moment. */
  get isTouched(): boolean {
    return this._canvas.isCurrentlyDrawing || Boolean(this._canvas._currentTransform);
  }

  protected resizeSoon(): void {
    this.timers.restart("resize", RESIZE_AFTER_MS, () => this.resize());
  }

  protected resize(): void {
    const { _canvas: canvas } = this;
    const { width, height } = this.inputs.dimensions;
    if (canvas.width !== width || canvas.height !== height) {
      canvas.setDimensions({ width, height });
      canvas.shouldStartNewDrawingLayer = true;
      this.fitViewportToBounds();
      this.scheduleThumbnail();
    }
  }

  fitViewportToBounds(): void {
    const view = String(this._canvas.viewportTransform);
    this.gate.during(() => this._canvasViewportManager.setViewportToBounds());
    if (view !== String(this._canvas.viewportTransform)) this.touch();
  }

  recreateImplicitBounds(): void {
    this.gate.during(() => this._canvasViewportManager.recreateImplicitBounds());
  }

  _clipObjectToBounds(object: FabricObject): void {
    const { performanceSettings } = this.inputs;
    const isClipped =
      this.showsWholePage &&
      (Boolean(this.featureFlags.shouldAlwaysClipToBounds) ||
        !performanceSettings?.minimizeCacheCanvasMemory ||
        object.shouldCache() ||
        Boolean(object.group?.shouldCache()));
    if (isClipped) this.gate.during(() => this._viewportClipManager.clipObjectToBounds(object));
  }

  _unclipObjectFromBounds(object: FabricObject): void {
    if (this.showsWholePage) this.gate.during(() => this._viewportClipManager.unclipObjectFromBounds(object));
  }

  get showsWholePage(): boolean {
    return this._canvasViewportManager.zoomPercentage === 1;
  }

  // Pens and input

  protected applyPen(previousMode?: SceneInputs["drawingMode"]): void {
    const { _canvas: canvas, inputs } = this;
    const { mode, color, alpha, size } = inputs.pen;
    const brush =
      mode === "erase"
        ? this.#brushes.eraser
        : mode === "pointer"
          ? this.#brushes.pointer
          : this.#brushes.pen;
    const penColor = alpha === undefined ? color : ColorUtils.setAlpha(color, alpha);
    // Strokes look equally wide at every zoom.
    brush.width = (size ?? 1) / canvas.getZoom();
    const glows = mode === "glitter";
    brush.color = glows ? Colors.white : penColor;
    brush.shadow = glows ? new Shadow({ color: penColor, blur: 1.5 * brush.width }) : null;
    if (canvas.freeDrawingBrush !== brush) canvas.finishStroke();
    canvas.freeDrawingBrush = brush;

    if (inputs.drawingMode !== previousMode) {
      if (inputs.drawingMode === "draw") canvas.isDrawingMode = true;
      else this.stopDrawing();
    }
    canvas.implementsCustomTextEditing = inputs.editTextLabel !== undefined;
  }

  stopDrawing(): void {
    this._canvas.finishStroke();
    this._canvas.isDrawingMode = false;
    this._setIsDrawingOnCanvas(false);
  }

  _setIsDrawingOnCanvas(isDrawing: boolean): void {
    runInAction(() => (this.isDrawingOnCanvas = isDrawing));
    this.inputs.setInteractingWithCanvas?.(isDrawing);
  }

  /** Also while a page loads: what is drawn on the old one would vanish. */
  protected applyDisabled(): void {
    const isDisabled = Boolean(this.inputs.isCanvasDisabled) || this.#releaseLoad !== undefined;
    this._canvas.wrapperEl.style.pointerEvents = isDisabled ? "none" : "";
    this._canvas.setCursor(isDisabled ? "default" : "crosshair");
  }

  // Labels and videos

  activeLabelIsEditing(): boolean {
    const object = this._canvas.getActiveObject();
    return object instanceof Textbox && object.isEditing;
  }

  exitEditingModeOnActiveLabel(): void {
    const object = this._canvas.getActiveObject();
    if (object instanceof Textbox && object.isEditing) object.exitEditing();
  }

  /** A font has arrived, and text is as wide as it will stay. */
  readonly #redrawTexts = (): void => {
    const objects = this._canvas.getObjects();
    cache.clearFontCache();
    for (const label of textsIn(objects)) {
      label.initDimensions();
      label.setCoords();
      label.set({ dirty: true });
    }
    for (const frame of objects.filter(isResponseFrame)) frame.set({ dirty: true });
    this._canvas.requestRenderAll();
  };

  getPlaybackVideo(): VideoPlaybackData | null {
    const video = this._canvas.getObjects().find((object) => object instanceof KivoraVideo);
    return video?.getPlaybackData() ?? null;
  }

  hidePlayButtons(): void {
    if (this.getPlaybackVideo()) this.#setPlayButtonsHidden(true);
  }

  showPlayButtons(): void {
    this.#setPlayButtonsHidden(false);
  }

  #setPlayButtonsHidden(areHidden: boolean): void {
    KivoraVideo.hideAllPlayButtons = areHidden;
    this._canvas.requestRenderAll();
  }
}

function textsIn(objects: FabricObject[]): Textbox[] {
  return objects.flatMap((object) => {
    if (object instanceof Group) return textsIn(object.getObjects());
    return object instanceof Textbox ? [object] : [];
  });
}
