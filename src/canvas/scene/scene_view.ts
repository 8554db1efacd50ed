import {
  Group,
  Point,
  Shadow,
  Textbox,
  cache,
  util,
  type FabricObject,
  type TMat2D,
  type TPointerEvent,
} from "fabric";
import { observable, observableRef } from "mobx";
import { EraserBrush } from "../brushes/eraser_brush";
import { PenBrush } from "../brushes/pen_brush";
import { PointerBrush } from "../brushes/pointer_brush";
import { ColorUtils } from "../../design/theme/color_utils";
import { Colors } from "../../design/theme/colors";
import { KivoraVideo, type VideoPlaybackData } from "../objects/kivora_video";
import { isResponseFrame } from "../objects/object_types";
import { FONT_FETCHED, whenFontsAreThere } from "../styles/missing_fonts";
import { CanvasViewportManager, type Room } from "../viewport/canvas_viewport_manager";
import type { ShownPart } from "../viewport/viewport_navigator";
import { MIN_ZOOM } from "../viewport/zoom_levels";
import type { SceneCanvas } from "./scene_canvas";
import type { SceneInputs } from "./scene_inputs";
import { ViewportClipManager } from "./viewport_clip_manager";

const RESIZE_AFTER_MS = 100;
/** Screen pixels that the handle for turning an object takes above it. */
const HANDLES_ABOVE = 44;
/** A share of the page's width. */
const MIDDLE = 0.8;

/** How the canvas shows a page: its size, what is in view, the pens and the text's fonts. */
export class SceneView {
  viewport!: CanvasViewportManager;
  @observable accessor isDrawingOnCanvas = false;
  /** Raised whenever something on the canvas or its view changed. */
  @observable accessor canvasRevision = 0;
  /** Raised when somebody opens a text, and with each letter, which matters to few. */
  @observable accessor textRevision = 0;

  /** Changes when somebody zooms or pans. */
  @observableRef accessor shownPart: ShownPart = { zoom: MIN_ZOOM, x: 0, y: 0 };

  #clips!: ViewportClipManager;
  #brushes!: { pen: PenBrush; eraser: EraserBrush; pointer: PointerBrush };

  #isAwaitingFonts = false;

  constructor(private readonly scene: SceneCanvas) {}

  open(): void {
    const { canvas, flags } = this.scene;
    this.viewport = new CanvasViewportManager(canvas, flags, {
      onZoom: (oldZoom) => {
        this.#noteShown();
        this.scene.onZoom(oldZoom);
      },
      onPan: (event) => {
        this.#noteShown();
        this.scene.onPan(event);
      },
    });
    this.#clips = new ViewportClipManager(canvas);
    this.#brushes = {
      pen: new PenBrush(canvas),
      eraser: new EraserBrush(canvas),
      pointer: new PointerBrush(canvas),
    };
    canvas.on("after:render", this.#awaitFonts);
    document.fonts.addEventListener(FONT_FETCHED, this.#redrawTexts);
  }

  close(): void {
    document.fonts.removeEventListener(FONT_FETCHED, this.#redrawTexts);
  }

  /** For components that read from the canvas itself: they are drawn again when it changes. */
  followCanvas(): number {
    return this.canvasRevision;
  }

  /** The same for what also depends on the text that somebody types. */
  followTyping(): number {
    return this.canvasRevision + this.textRevision;
  }

  #noteShown(): void {
    const [, , , , x, y] = this.scene.canvas.viewportTransform;
    this.shownPart = { zoom: this.zoomLevel, x, y };
  }

  /** Lets overlays follow what they read from the canvas. */
  touch(): void {
    this.canvasRevision++;
  }

  /** After a change that isn't saved. */
  redraw(): void {
    this.scene.canvas.requestRenderAll();
  }

  // Size, view and clipping

  /** What takes presses and keys. */
  get element(): HTMLCanvasElement {
    return this.scene.canvas.upperCanvasEl;
  }

  /** Where on the page something happened, in its own units. */
  toPagePoint(event: TPointerEvent): Point {
    return this.scene.canvas.getScenePoint(event);
  }

  /** Pixels of the canvas for a unit of the page. */
  get scale(): number {
    return this.scene.canvas.getZoom();
  }

  /** 1 shows the whole page. */
  get zoomLevel(): number {
    return this.viewport.zoomPercentage;
  }

  /** Somebody draws or drags at this very moment. */
  get isTouched(): boolean {
    return this.scene.canvas.isCurrentlyDrawing || Boolean(this.scene.canvas._currentTransform);
  }

  /** Where no tools cover the page. */
  get freeRoom(): Room {
    return this.#freeRoomAt(this.scene.canvas.viewportTransform);
  }

  /** Where new objects come. On phones there is much empty room above a worksheet and below it. */
  get roomForNew(): Room {
    const { tl, br } = this.scene.canvas.vptCoords;
    if (!this.scene.isWorksheet) return { tl, br };
    const { left, top, right, bottom } = this.viewport.getVirtualDimensions();
    return { tl: tl.max({ x: left, y: top }), br: br.min({ x: right, y: bottom }) };
  }

  /** A text may go on above and below what an enlarged page shows. */
  get roomForText(): Room {
    const { tl, br } = this.freeRoom;
    const whole = this.#freeRoomAt(this.viewport.getFullScreenViewportTransform()!);
    const page = this.viewport.getVirtualDimensions();
    // The keyboard of a phone that is held sideways may leave nothing.
    const isSqueezed = whole.br.y - whole.tl.y < page.height / 3;
    return {
      tl: { x: tl.x, y: isSqueezed ? page.top : whole.tl.y },
      br: { x: br.x, y: isSqueezed ? page.bottom : whole.br.y },
    };
  }

  #freeRoomAt(view: TMat2D): Room {
    const { width, height } = this.scene.canvas;
    const area = this.scene.inputs.freeCanvasDimensions ?? { x: 0, y: 0, width, height };
    const toPage = util.invertTransform(view);
    return {
      tl: new Point(area.x, area.y).transform(toPage),
      br: new Point(area.x + area.width, area.y + area.height).transform(toPage),
    };
  }

  /** The part of it in which an object has its upper handles, too. In a very low window it is worth more than these. */
  get roomBelowHandles(): Room {
    const { tl, br } = this.freeRoom;
    return { tl: { x: tl.x, y: tl.y + Math.min(HANDLES_ABOVE / this.scale, (br.y - tl.y) / 5) }, br };
  }

  /** The part of that which narrow screens, too, show between their tools. */
  get middleRoom(): Room {
    const { tl, br } = this.roomBelowHandles;
    const end = this.showsWholePage ? MIDDLE * this.viewport.getVirtualDimensions().right : Infinity;
    return { tl: { x: Math.max(tl.x, -end), y: tl.y }, br: { x: Math.min(br.x, end), y: br.y } };
  }

  resizeSoon(): void {
    this.scene.timers.restart("resize", RESIZE_AFTER_MS, () => this.resize());
  }

  resize(): void {
    const { canvas } = this.scene;
    const { width, height } = this.scene.inputs.dimensions;
    if (canvas.width !== width || canvas.height !== height) {
      canvas.setDimensions({ width, height });
      canvas.shouldStartNewDrawingLayer = true;
      this.fitViewportToBounds();
      this.scene.page.scheduleThumbnail();
    }
  }

  fitViewportToBounds(): void {
    const view = String(this.scene.canvas.viewportTransform);
    this.scene.gate.during(() => this.viewport.setViewportToBounds());
    if (view === String(this.scene.canvas.viewportTransform)) return;
    this.applyPen(this.scene.inputs.drawingMode);
    this.touch();
  }

  recreateImplicitBounds(): void {
    this.scene.gate.during(() => this.viewport.recreateImplicitBounds());
  }

  clip(object: FabricObject): void {
    const { performanceSettings } = this.scene.inputs;
    const isClipped =
      this.showsWholePage &&
      (this.scene.flags.isOn("should-always-clip-to-bounds") ||
        !performanceSettings?.minimizeCacheCanvasMemory ||
        object.shouldCache() ||
        Boolean(object.group?.shouldCache()));
    if (isClipped) this.scene.gate.during(() => this.#clips.clipObjectToBounds(object));
  }

  unclip(object: FabricObject): void {
    if (this.showsWholePage) this.scene.gate.during(() => this.#clips.unclipObjectFromBounds(object));
  }

  get showsWholePage(): boolean {
    return this.viewport.zoomPercentage === 1;
  }

  zoomIn(): void {
    this.viewport.zoomIn();
  }

  zoomOut(): void {
    this.viewport.zoomOut();
  }

  zoomFullyOut(): void {
    this.viewport.zoomTo(1);
    this.scene.canvas.requestRenderAll();
  }

  /** Between the two the page is dragged about: what belongs to its objects is hidden. */
  beginPan(): void {
    this.scene.hideOverlays();
  }

  endPan(): void {
    this.scene.showOverlays();
  }

  panBy(dx: number, dy: number, event?: Event): void {
    this.viewport.panBy(dx, dy, event);
  }

  // Pens and input

  applyPen(previousMode?: SceneInputs["drawingMode"]): void {
    const { canvas, inputs } = this.scene;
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
    this.scene.canvas.finishStroke();
    this.scene.canvas.isDrawingMode = false;
    this.setDrawing(false);
  }

  setDrawing(isDrawing: boolean): void {
    this.isDrawingOnCanvas = isDrawing;
    this.scene.inputs.setInteractingWithCanvas?.(isDrawing);
  }

  // Fonts and videos

  /** A text is drawn in another font while its own is on its way. Not every browser tells when that has ended. */
  readonly #awaitFonts = async (): Promise<void> => {
    if (this.#isAwaitingFonts || document.fonts.status !== "loading") return;
    this.#isAwaitingFonts = true;
    await document.fonts.ready;
    this.#isAwaitingFonts = false;
    this.#redrawTexts();
    void whenFontsAreThere();
  };

  /** A font has arrived, and text is as wide as it will stay. */
  readonly #redrawTexts = (): void => {
    const { canvas } = this.scene;
    if (canvas.disposed) return;
    const objects = canvas.getObjects();
    cache.clearFontCache();
    for (const label of textsIn(objects)) {
      label.initDimensions();
      label.setCoords();
      label.set({ dirty: true });
    }
    for (const frame of objects.filter(isResponseFrame)) frame.set({ dirty: true });
    canvas.requestRenderAll();
  };

  getPlaybackVideo(): VideoPlaybackData | null {
    const video = this.scene.canvas.getObjects().find((object) => object instanceof KivoraVideo);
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
    this.scene.canvas.requestRenderAll();
  }
}

function textsIn(objects: FabricObject[]): Textbox[] {
  return objects.flatMap((object) => {
    if (object instanceof Group) return textsIn(object.getObjects());
    return object instanceof Textbox ? [object] : [];
  });
}
