import { Group, Shadow, Textbox, cache, type FabricObject, type Point, type TPointerEvent } from "fabric";
import { runInAction } from "mobx";
import { EraserBrush } from "../brushes/eraser_brush";
import { PenBrush } from "../brushes/pen_brush";
import { PointerBrush } from "../brushes/pointer_brush";
import { ColorUtils } from "../../design/theme/color_utils";
import { Colors } from "../../design/theme/colors";
import { KivoraVideo, type VideoPlaybackData } from "../objects/kivora_video";
import { isResponseFrame } from "../objects/object_types";
import { CanvasViewportManager } from "../viewport/canvas_viewport_manager";
import { releaseCaches } from "./caching";
import { canvasCustomizations } from "./canvas_customizations";
import { KivoraCanvas } from "./kivora_canvas";
import { Pinch } from "./pinch";
import type { SceneInputs } from "./scene_inputs";
import { SceneState } from "./scene_state";
import { Timers } from "./timers";
import type { UpdateGate } from "./update_gate";
import { ViewportClipManager } from "./viewport_clip_manager";

const RESIZE_AFTER_MS = 100;

/** The live canvas itself, whatever page it shows: its size and view, its pens, texts and videos. */
export abstract class SceneView extends SceneState {
  _canvas!: KivoraCanvas;
  _canvasViewportManager!: CanvasViewportManager;
  _viewportClipManager!: ViewportClipManager;
  readonly timers = new Timers();
  /** Closed while changes aren't those of the user. */
  abstract readonly gate: UpdateGate;
  #brushes!: { pen: PenBrush; eraser: EraserBrush; pointer: PointerBrush };

  constructor(public inputs: SceneInputs) {
    super();
  }

  protected abstract scheduleThumbnail(): void;

  get featureFlags(): Record<string, unknown> {
    return this.inputs.featureFlags ?? {};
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
    this.#brushes = {
      pen: new PenBrush(canvas),
      eraser: new EraserBrush(canvas),
      pointer: new PointerBrush(canvas),
    };
    new Pinch(canvas);
    document.fonts.addEventListener("loadingdone", this.#redrawTexts);
  }

  protected removeCanvas(): void {
    document.fonts.removeEventListener("loadingdone", this.#redrawTexts);
    this._canvas.wrapperEl.remove();
    releaseCaches(this._canvas);
    void this._canvas.dispose();
  }

  /** Lets overlays follow what they read from the canvas. */
  touch(): void {
    runInAction(() => this.canvasRevision++);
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
    if (view === String(this._canvas.viewportTransform)) return;
    this.applyPen(this.inputs.drawingMode);
    this.touch();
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
