/*
 * Puts a canvas object into words for assistive technology: one function tells what it is, the
 * other what state it is in. The alternative text comes first where there is one, then the
 * object's own content, then a general phrase.
 */
import type { FabricObject, Textbox } from "fabric";
import type { ReactNode } from "react";
import type { KivoraShortcut } from "../frames/kivora_shortcut";
import { defaultFrameLabel } from "../frames/tool_types";
import { LOCK_STATUS } from "../objects/lock_status";
import { isLabel, isResponseFrame, isShape, isVideo } from "../objects/object_types";
import { shapeIdOf } from "../objects/shape_utils";
import { SHAPES } from "../objects/shapes";
import { isQuestionDropZone, isQuestionWidget } from "../questions/question_object_types";
import { questionStore } from "../questions/question_store";

/** What a screen reader says of an object. */
export function describeObject(object: FabricObject): ReactNode {
  const { kivoraAltText } = object;
  // `||` makes an empty alternative text count as none.
  if (isLabel(object)) return <p>{kivoraAltText || (object as Textbox).text}</p>;
  if (object.type === "image") return <Picture label={kivoraAltText || "unlabeled image"} />;
  if (isVideo(object)) return <Picture label={kivoraAltText || "unlabeled video"} />;
  if (isResponseFrame(object)) {
    const { customInstructions, toolTypes } = object as KivoraShortcut;
    // Empty instructions also lead to the default words here, so a frame drawn without a label is
    // still spoken of.
    return kivoraAltText || customInstructions || defaultFrameLabel(toolTypes);
  }
  // Objects of other kinds yield nothing.
  return isShape(object) ? kivoraAltText || describeShape(object) : undefined;
}

function Picture({ label }: { label: string }) {
  // eslint-disable-next-line jsx-a11y/prefer-tag-over-role -- the picture itself is on the canvas
  return <div role="img" aria-label={label} />;
}

function describeShape(shape: FabricObject): string {
  const shapeId = shapeIdOf(shape);
  // The table of shapes is asked first; only shapes without a row there are looked up as
  // questions.
  const row = SHAPES.find(({ id }) => id === shapeId);
  if (row) return row.label;
  if (!isQuestionWidget(shape) && !isQuestionDropZone(shape)) return "unlabeled shape";
  return questionStore.getQuestion(shape.questionId)?.questionText || "unknown question";
}

/** Its states, each after a comma. */
export function describeStates(object: FabricObject, isSelected: boolean): string {
  const isLocked = object.kivoraLockStatus === LOCK_STATUS.LOCKED;
  // A selected and locked object gives ", selected, locked", ready to follow the description;
  // without either the text is empty.
  return (isSelected ? ", selected" : "") + (isLocked ? ", locked" : "");
}
