import type { SavedObject } from "../page_format/canvas_scene_data";
import type { Question } from "../questions/question";
import { questionStore } from "../questions/question_store";

/**
 * Makes the objects of a copied page independent of their originals. Each question gets a copy of its own in the store,
 * and the question object, its text and its answer labels all move over to that copy.
 */
export function renewCopiedObjects(
  objects: SavedObject[],
  pageId: string,
  findQuestion: (questionId: string) => Question | undefined,
): void {
  const newIds = new Map<unknown, string>();
  for (const { questionId } of objects) {
    const question = questionId && !newIds.has(questionId) ? findQuestion(questionId) : undefined;
    if (!question) continue;
    const copy = { ...question, questionId: crypto.randomUUID(), pageId };
    questionStore.setQuestion(copy);
    newIds.set(questionId, copy.questionId);
  }
  for (const object of objects) {
    // A frame draws a new one when it is built.
    if (object.guid) object.guid = null;
    for (const key of ["questionId", "labelForQuestionId", "responseForQuestionId"] as const) {
      if (object[key]) object[key] = newIds.get(object[key]) ?? null;
    }
  }
}
