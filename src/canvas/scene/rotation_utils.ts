/*
 * Snaps angles to steps and turns an object by one whole step. The turn first straightens an
 * object that is slightly off, then, if it spans the page, scales it for its new direction, and
 * only then rotates it and reports the change.
 */
import type { Canvas, FabricObject } from "fabric";

export const ROTATION_DIRECTION = { CW: 1, CCW: -1 } as const;
export type RotationDirection = (typeof ROTATION_DIRECTION)[keyof typeof ROTATION_DIRECTION];

const QUARTER_TURN = 90;
/** Page units. */
const FILLS_PAGE_WITHIN = 10;

/** The nearest multiple of `snap` when the angle is closer to it than the threshold, else the angle. */
export function getSnappedAngle(angle: number, snap = QUARTER_TURN, threshold = 2): number {
  // The second remainder makes negative angles work: -1 gives 89, which is 1 short of 90, so the
  // result is 0.
  const rest = ((angle % snap) + snap) % snap;
  if (rest < threshold) return angle - rest;
  if (snap - rest < threshold) return angle + snap - rest;
  return angle;
}

function snapIfClose(object: FabricObject): void {
  const angle = getSnappedAngle(object.angle, object.snapAngle || QUARTER_TURN);
  if (angle === object.angle) return;
  object.rotate(angle);
  object.setCoords();
}

/** Turns an object by one step. One that fills the page in one direction is fitted to the page again. */
export function rotateObject(
  object: FabricObject,
  canvas: Canvas,
  onFitted: () => void,
  direction: RotationDirection = ROTATION_DIRECTION.CCW,
): void {
  // At 91 degrees the test for an exact quarter turn below would fail; this makes it 90 first.
  snapIfClose(object);
  const step = object.snapAngle || QUARTER_TURN;
  // Fitting measures the object as it lies now, so it has to come before the turn.
  const isFitted = step === QUARTER_TURN && object.angle % step === 0 && fitForQuarterTurn(object, canvas);
  object.rotate(object.angle + direction * step);
  object.setCoords();
  if (isFitted) onFitted();
  canvas.fire("object:modified", { target: object });
  canvas.requestRenderAll();
}

function fitForQuarterTurn(object: FabricObject, canvas: Canvas): boolean {
  const pageWidth = canvas.width / canvas.getZoom();
  const pageHeight = canvas.height / canvas.getZoom();
  const { width, height } = object.getBoundingRect();
  const fills =
    Math.abs(width - pageWidth) <= FILLS_PAGE_WITHIN || Math.abs(height - pageHeight) <= FILLS_PAGE_WITHIN;
  if (!fills) return false;

  // Width and height trade places in the turn, and the tighter side sets the factor. On a page of
  // 800 by 600, a picture of 800 by 400 gets 600 / 800 = 0.75 and ends up 300 wide and 600 high.
  const isTallAfterwards = height / width < pageWidth / pageHeight;
  const factor = isTallAfterwards ? pageHeight / width : pageWidth / height;
  object.set({
    scaleX: object.scaleX * factor,
    scaleY: object.scaleY * factor,
    originX: "center",
    originY: "center",
    left: 0,
    top: 0,
  });
  return true;
}
