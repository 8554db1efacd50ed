import { ImageAssets } from "../../design/pictures/image_assets";
import { appendToDOMWithPromise } from "../../design/overlays/dom_overlay";
import { CreateQuestionModal, KivoraQuestionWidget, questionStore, type Question } from "../../canvas";
import type { EditorAction } from "../actions/editor_action";

/** Asks students something: with a card, or with answers to be dragged. */
export const addQuestion: EditorAction = {
  label: "Add question",
  testID: ":add-question",
  icon: ImageAssets.Icons.add_question_tool_black,
  instrument: "CreativeTools:AddQuestion",
  isShown: ({ featureFlags, isTeacherEditingActivity }) =>
    isTeacherEditingActivity &&
    [featureFlags.enableQuizCanvasWidget, featureFlags.enableQuizDragAndDrop].includes("ON"),
  async run({ canvas, pages }) {
    const pageId = pages.drawingState!.currentPageId;
    const question = await appendToDOMWithPromise<Question | undefined>((close) => (
      <CreateQuestionModal pageId={pageId} onSave={close} onClose={() => close(undefined)} />
    ));
    if (!question) return;
    questionStore.setQuestion(question);
    const scene = canvas.scene!;
    if (question.presentationMode === "canvas_widget") {
      scene.addShape(new KivoraQuestionWidget({ questionId: question.questionId }));
    } else {
      scene.addDragAndDropQuestion(question);
    }
    canvas.takePen("hand");
  },
};
