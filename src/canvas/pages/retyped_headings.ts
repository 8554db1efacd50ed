import { isRecord, type CanvasSceneData } from "../page_format/canvas_scene_data";
import { isQuestionDropZone } from "../questions/question_object_types";
import { questionStore } from "../questions/question_store";
import { ZERO_WIDTH_SPACE } from "../scene/labels";

/**
 * Whoever retypes the heading above a drop zone, while they prepare the page, means its question. Copies of a heading may
 * say other things: the one that says what is asked is meant, or else the first.
 */
export function takeOverHeadings(before: CanvasSceneData, after: CanvasSceneData): void {
  if (questionStore.takesAnswers) return;
  for (const { questionId } of after.objects.filter(isQuestionDropZone)) {
    const question = questionStore.getQuestion(questionId);
    const former = headingsOf(questionId, before);
    const place = Math.max(former.indexOf(question?.questionText ?? ""), 0);
    const questionText = headingsOf(questionId, after)[place];
    if (question && questionText?.trim() && !former.includes(questionText)) {
      questionStore.setQuestion({ ...question, questionText });
    }
  }
}

function headingsOf(questionId: unknown, { objects }: CanvasSceneData): string[] {
  return objects
    .filter((object) => isRecord(object) && object.labelForQuestionId === questionId)
    .map(({ text = "" }) => text.replaceAll(ZERO_WIDTH_SPACE, ""));
}
