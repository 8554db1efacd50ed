import { Textbox, type FabricObject } from "fabric";
import { isBackgroundImage, type Size } from "../scene/object_geometry";
import {
  LOCK_STATUS,
  objectCanRotate,
  objectIsActionable,
  objectIsMovable,
  type LockStatus,
} from "./lock_status";
import { isLabel, isPictureOrVideo, isShape } from "./object_types";

const APPLICABLE: string[] = [
  LOCK_STATUS.LOCKED,
  LOCK_STATUS.UNLOCKED,
  LOCK_STATUS.ALLOW_MOVE_AND_ROTATE_ONLY,
];

function isObjectLockable(object: FabricObject): boolean {
  return isPictureOrVideo(object) || isLabel(object) || isShape(object);
}

/** Sets what the object's own status allows. */
function applyLockStatusToObject(object: FabricObject, status: string): void {
  if (!APPLICABLE.includes(status)) return;
  const isActionable = objectIsActionable(object);
  const isMovable = objectIsMovable(object);
  const flags = {
    lockMovementX: !isMovable,
    lockMovementY: !isMovable,
    lockScalingX: !isActionable,
    lockScalingY: !isActionable,
    lockRotation: !objectCanRotate(object),
    selectable: true,
    evented: true,
    hoverCursor: isMovable ? "move" : "default",
  };
  // While a label is edited, the library sets aside those of its properties that editing changes.
  object.set(flags);
  if (object instanceof Textbox) object.editable = isActionable;
  object.canvas?.requestRenderAll();
}

function setLockStatusForObject(object: FabricObject, status: LockStatus): void {
  if (status !== LOCK_STATUS.NOT_APPLICABLE && !isObjectLockable(object)) {
    console.error(`Attempt to lock an object that should not have that option: ${object.toString()}`);
    return;
  }
  if (status === LOCK_STATUS.ALLOW_MOVE_AND_ROTATE_ONLY && !allowsSizeLock(object)) {
    console.error(`Attempt to size-lock an object that should not have that option: ${object.toString()}`);
    return;
  }
  object.kivoraLockStatus = status;
  if (status === LOCK_STATUS.UNLOCKED) object.infiniteClone = false;
  applyLockStatusToObject(object, status);
}

/** What an object of a page that was just loaded gets: its own status, or one that suits it. */
function defaultLockStatusForObject(object: FabricObject, page: Size): LockStatus {
  if (!isObjectLockable(object)) return LOCK_STATUS.NOT_APPLICABLE;
  const stored = object.kivoraLockStatus;
  if (stored && APPLICABLE.includes(stored)) {
    const isRefused = stored === LOCK_STATUS.ALLOW_MOVE_AND_ROTATE_ONLY && !allowsSizeLock(object);
    return isRefused ? LOCK_STATUS.UNLOCKED : (stored as LockStatus);
  }
  return isPictureOrVideo(object) && isBackgroundImage(object, page)
    ? LOCK_STATUS.LOCKED
    : LOCK_STATUS.UNLOCKED;
}

/** A source of clones can't be resized, whether or not people may lock sizes themselves. */
function allowsSizeLock(object: FabricObject): boolean {
  return ObjectLocking.isLockSizeEnabled || Boolean(object.infiniteClone);
}

export const ObjectLocking = {
  LOCK_STATUS,
  /** Whether the size of objects can be locked; the editor decides for all pages. */
  isLockSizeEnabled: false,
  isObjectLockable,
  applyLockStatusToObject,
  setLockStatusForObject,
  defaultLockStatusForObject,
};
