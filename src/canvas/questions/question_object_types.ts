// Imports nothing: locking, shapes and question objects all ask, and would import each other in a circle.

interface TypedObject {
  type?: string;
}

export const QUESTION_WIDGET_TYPE = "kivoraQuestionWidget";
export const QUESTION_DROP_ZONE_TYPE = "kivoraQuestionDropZone";

export function isQuestionWidget(object: TypedObject | null | undefined): boolean {
  return object?.type === QUESTION_WIDGET_TYPE;
}

export function isQuestionDropZone(object: TypedObject | null | undefined): boolean {
  return object?.type === QUESTION_DROP_ZONE_TYPE;
}
