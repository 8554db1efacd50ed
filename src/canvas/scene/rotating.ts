/*
 * Makes every rotate call on an object snap, and supplies the action of a control that turns an
 * object with the pointer. That action calls rotate too, so it snaps once customObjectRotate has
 * run.
 */
import { FabricObject, controlsUtils, util, type TransformActionHandler } from "fabric";
import { extendMethod } from "./extend_method";
import { getSnappedAngle } from "./rotation_utils";

/** An object turns in steps of its own, or catches at the quarter turns. */
export function customObjectRotate(): void {
  extendMethod(
    FabricObject,
    "rotate",
    (original) =>
      function (this: FabricObject, angle: number) {
        const { snapAngle } = this;
        // With a snapAngle of 45, 30 becomes 45. Without one, 87 becomes 90 and 84 stays.
        original.call(this, getSnappedAngle(angle, snapAngle || 90, snapAngle ? snapAngle / 2 : 5));
      },
  );
}

const turnTowardsPointer: TransformActionHandler = (_event, transform, x, y) => {
  const { target, ex, ey, theta, originX, originY } = transform;
  if (target.lockRotation) return false;
  const pivot = target.getPositionByOrigin(originX, originY);
  // Only the angle travelled since the grab counts, so the object doesn't jump to the pointer.
  const turn = Math.atan2(y - pivot.y, x - pivot.x) - Math.atan2(ey - pivot.y, ex - pivot.x);
  const before = target.angle;
  target.rotate((util.radiansToDegrees(theta + turn) + 360) % 360);
  // Snapping can lift 358 to 360, which has to be 0.
  target.angle %= 360;
  return target.angle !== before;
};

export const rotating = controlsUtils.wrapWithFireEvent(
  "rotating",
  controlsUtils.wrapWithFixedAnchor(turnTowardsPointer),
);
