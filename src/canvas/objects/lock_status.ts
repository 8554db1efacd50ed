/*
 * Answers from an object's lock status whether it may be edited, moved or turned. Only the locked
 * and move-only statuses restrict anything, so a missing or unknown status counts as unlocked.
 */
import { isLabel } from "./object_types";

export const LOCK_STATUS = {
  NOT_APPLICABLE: "not_applicable",
  LOCKED: "locked",
  UNLOCKED: "unlocked",
  /** May be moved and turned, not resized or edited. */
  ALLOW_MOVE_AND_ROTATE_ONLY: "move_only",
} as const;

export type LockStatus = (typeof LOCK_STATUS)[keyof typeof LOCK_STATUS];

interface LockableObject {
  type?: string;
  kivoraLockStatus?: string;
  infiniteClone?: boolean;
}

export function objectIsActionable({ kivoraLockStatus }: LockableObject): boolean {
  return kivoraLockStatus !== LOCK_STATUS.LOCKED && !isMoveOnly(kivoraLockStatus);
}

export function objectIsMovable(object: LockableObject): boolean {
  return objectIsActionable(object) || isMoveOnly(object.kivoraLockStatus);
}

/**
 * Narrower than being movable: a move-only label or source of clones can be moved but not turned.
 * Unlocked objects skip both of those checks.
 */
export function objectCanRotate(object: LockableObject): boolean {
  return (
    objectIsActionable(object) ||
    (isMoveOnly(object.kivoraLockStatus) && !isLabel(object) && !object.infiniteClone)
  );
}

function isMoveOnly(status: string | undefined): boolean {
  return status === LOCK_STATUS.ALLOW_MOVE_AND_ROTATE_ONLY;
}
