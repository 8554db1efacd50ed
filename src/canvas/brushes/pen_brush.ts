import { Group, PencilBrush, util, type Canvas, type Path, type Point, type TBrushEventData } from "fabric";
import { isDrawingLayer } from "../objects/object_types";
import { KIVORA_GROUP_TYPE } from "../page_format/group_types";
import type { KivoraCanvas } from "../scene/kivora_canvas";
import { LiveStroke } from "./live_stroke";
import { roundPath } from "./round_path";

/** All strokes of a layer are drawn again when one joins them. */
const MOST_STROKES = 100;
const EMPTY_PATH = "M 0 0 Q 0 0 0 0 L 0 0";

/**
 * Draws strokes and files them into drawing layers: those that follow each other share one, until something else lies
 * above it. So an eraser that goes over a drawing cuts it in one piece.
 */
export class PenBrush extends PencilBrush {
  #liveStroke: LiveStroke | undefined;

  constructor(canvas: Canvas) {
    super(canvas);
    this.straightLineKey = null;
  }

  override onMouseDown(pointer: Point, event: TBrushEventData): void {
    // The last stroke may have been given up in the middle.
    this._resetShadow();
    this.oldEnd = undefined;
    super.onMouseDown(pointer, event);
    this.#liveStroke?.release();
    this.#liveStroke = this.needsFullRender() ? new LiveStroke(this) : undefined;
    this.#announceRender();
  }

  override onMouseMove(pointer: Point, event: TBrushEventData): void {
    if (!this.#liveStroke) super.onMouseMove(pointer, event);
    else if (this._addPoint(pointer)) {
      const [bend, end] = this._points.slice(-2);
      const middle = bend.midPointFrom(end);
      this.#liveStroke.curveTo(this.oldEnd ?? bend, bend, middle);
      this.oldEnd = middle;
    }
    this.#announceRender();
  }

  override _finalizeAndAddPath(): void {
    const { canvas } = this;
    this.#liveStroke?.release();
    this.#liveStroke = undefined;
    canvas.contextTop.closePath();
    if (this.decimate) this._points = this.decimatePoints(this._points, this.decimate);
    const pathData = this.convertPointsToSVGPath(this._points);
    if (util.joinPath(pathData) === EMPTY_PATH) {
      canvas.requestRenderAll();
      return;
    }
    const path = this.createPath(roundPath(pathData)) as Path;
    canvas.clearContext(canvas.contextTop);
    this.#drawingLayer().add(path);
    path.setCoords();
    this._resetShadow();
    canvas.fire("path:created", { path });
    canvas.fire("object:added", { target: path });
    (canvas as KivoraCanvas).renderOnTop(path);
  }

  /** The library leaves out the last point but one, and with it the last bend of a quick stroke. */
  override decimatePoints(points: Point[], distance: number): Point[] {
    return super.decimatePoints([...points, points.at(-1)!], distance);
  }

  #drawingLayer(): Group {
    const { canvas } = this;
    const highest = canvas.getObjects().at(-1);
    const isOpen =
      highest && isDrawingLayer(highest) && !highest.isOfWorksheet && !canvas.shouldStartNewDrawingLayer;
    if (isOpen && highest instanceof Group && highest.size() < MOST_STROKES) return highest;
    const layer = new Group([], { evented: false });
    layer.set({ kivoraGroupType: KIVORA_GROUP_TYPE.DRAWING, erasable: true });
    // It is empty: nothing needs to be drawn.
    canvas.renderOnAddRemove = false;
    canvas.add(layer);
    canvas.renderOnAddRemove = true;
    canvas.shouldStartNewDrawingLayer = false;
    return layer;
  }

  /** The screen recorder films what is drawn. */
  #announceRender(): void {
    this.canvas.fire("kivoraBrush:render", { target: this });
  }
}
