/*
 * Follows the touches on the upper canvas and, once a second finger lands on it while an object is
 * selected, records a grip: the object's size and angle beside the distance and direction of the
 * fingers. Each move is worked out from that grip and not from the move before, so errors don't
 * add up. The first finger to lift ends the grip with a single object:modified.
 */
import type { CanvasEvents, FabricObject, XY } from "fabric";
import { objectCanRotate, objectIsActionable } from "../objects/lock_status";
import { getAngleOfLine, getLength } from "./geometry_utils";
import type { KivoraCanvas } from "./kivora_canvas";
import { resizeObject } from "./resizing";

interface Grip {
  object: FabricObject;
  length: number;
  direction: number;
  width: number;
  height: number;
  scaleX: number;
  scaleY: number;
  angle: number;
}

/** Two fingers scale and turn the selected object, wherever on the canvas they are. */
export class Pinch {
  readonly #fingers = new Map<number, XY>();
  #grip: Grip | undefined;

  constructor(private readonly canvas: KivoraCanvas) {
    const { upperCanvasEl } = canvas;
    upperCanvasEl.addEventListener("pointerdown", (event) => this.#onDown(event));
    upperCanvasEl.addEventListener("pointermove", (event) => this.#onMove(event));
    for (const end of ["pointerup", "pointercancel"] as const) {
      upperCanvasEl.addEventListener(end, (event) => this.#onEnd(event));
    }
  }

  #onDown(event: PointerEvent): void {
    if (event.pointerType !== "touch") return;
    this.#fingers.set(event.pointerId, { x: event.clientX, y: event.clientY });
    const { canvas } = this;
    const object = canvas.getActiveObject();
    // A third finger starts nothing and leaves a running grip as it is. An object that can't
    // rotate isn't scaled here either.
    if (this.#fingers.size !== 2 || !object || canvas.isDrawingMode || !objectCanRotate(object)) return;
    // The first finger has begun to drag.
    if (canvas._currentTransform) canvas.endCurrentTransform(event);
    // A Map keeps the order of insertion, also when a key is set again, so the fingers don't swap
    // roles and flip the direction by half a turn.
    const [first, second] = this.#fingers.values();
    const { width, height, scaleX, scaleY, angle } = object;
    const grip = { length: getLength(first, second), direction: getAngleOfLine(first, second) };
    this.#grip = { object, ...grip, width, height, scaleX, scaleY, angle };
  }

  #onMove(event: PointerEvent): void {
    // Only touches get into the map, so a mouse or pen stops here.
    if (!this.#fingers.has(event.pointerId)) return;
    this.#fingers.set(event.pointerId, { x: event.clientX, y: event.clientY });
    if (!this.#grip) return;
    const { object, length, direction, width, height, scaleX, scaleY, angle } = this.#grip;
    const [first, second] = this.#fingers.values();
    // Fingers 100 pixels apart that spread to 150 give 1.5, and a width of 200 becomes 300.
    const factor = getLength(first, second) / length;
    if (objectIsActionable(object)) {
      if (object.kivoraScaleChangesSize) resizeObject(object, "equally", width * factor, height * factor);
      else object.set({ scaleX: scaleX * factor, scaleY: scaleY * factor });
    }
    // The 720 keeps the sum above zero, as % keeps the sign: an angle of 10 with fingers turned
    // from 50 to 20 gives 700, hence 340.
    object.rotate((angle + getAngleOfLine(first, second) - direction + 720) % 360);
    object.setCoords();
    const change = { e: event, target: object } as unknown as CanvasEvents["object:scaling"];
    this.canvas.fire("object:scaling", change);
    this.canvas.fire("object:rotating", change);
    this.canvas.requestRenderAll();
  }

  #onEnd({ pointerId }: PointerEvent): void {
    // The finger that stays is still counted, so another one beside it begins a new grip.
    this.#fingers.delete(pointerId);
    if (!this.#grip) return;
    this.canvas.fire("object:modified", { target: this.#grip.object });
    this.#grip = undefined;
  }
}
