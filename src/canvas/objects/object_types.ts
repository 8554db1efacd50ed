import { KIVORA_GROUP_TYPE } from "../page_format/group_types";
import { isQuestionDropZone, isQuestionWidget } from "../questions/question_object_types";

// Compares texts and imports no class: locking, shapes and question objects all ask, and would import each other in a
// circle. Saved records can be asked as well.

interface TypedObject {
  type?: string;
  kivoraGroupType?: string;
}

type MaybeObject = TypedObject | null | undefined;

const SHAPE_TYPES = ["kivoraArrow", "kivoraLine", "kivoraRoundedRect", "kivoraShortcut"];

export function isLabel(object: MaybeObject): boolean {
  return object?.type === "textbox";
}

export function isVideo(object: MaybeObject): boolean {
  return object?.type === "kivoraVideo";
}

export function isPictureOrVideo(object: MaybeObject): boolean {
  return object?.type === "image" || isVideo(object);
}

/** A box that shows students where and how to respond. */
export function isResponseFrame(object: MaybeObject): boolean {
  return object?.type === "kivoraShortcut";
}

export function isDrawingLayer(object: MaybeObject): boolean {
  return object?.type === "group" && object.kivoraGroupType === KIVORA_GROUP_TYPE.DRAWING;
}

/** Response frames and question objects are chosen, styled and resized like shapes, and count as such. */
export function isShape(object: MaybeObject): boolean {
  if (!object) return false;
  if (object.type === "group") return object.kivoraGroupType === KIVORA_GROUP_TYPE.SHAPE;
  return SHAPE_TYPES.includes(object.type!) || isQuestionWidget(object) || isQuestionDropZone(object);
}
