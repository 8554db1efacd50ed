/*
 * Lets a teacher who edits an activity write a question in a dialog, then puts it on the page. The
 * saved question passes through the store, then the scene, and at the end the pen becomes the
 * hand.
 */
import { ImageAssets } from "../../design/pictures/image_assets";
import { CreateQuestionModal, questionStore, type Question } from "../../canvas";
import type { EditorAction } from "../actions/editor_action";
import { openDialog } from "../screen/open_dialog";

/** Asks students something: with a card, or with answers to be dragged. */
export const addQuestion: EditorAction = {
  label: "Add question",
  testID: ":add-question",
  icon: ImageAssets.Icons.add_question_tool_black,
  instrument: "CreativeTools:AddQuestion",
  // One of the two flags at "ON" is enough to show the tool.
  isShown: ({ flags, isTeacherEditingActivity }) =>
    isTeacherEditingActivity &&
    [flags.value("enable-quiz-canvas-widget"), flags.value("enable-quiz-drag-and-drop")].includes("ON"),
  async run(editor) {
    const { canvas, pages } = editor;
    const pageId = pages.currentPageId!;
    const question = await openDialog<Question>(editor, (close) => (
      <CreateQuestionModal pageId={pageId} onSave={close} onClose={() => close()} />
    ));
    // Closing passes no question along, so neither the store nor the page is touched.
    if (!question) return;
    questionStore.setQuestion(question);
    const scene = canvas.scene!;
    if (question.presentationMode === "canvas_widget") {
      scene.adding.addQuestionCard(question);
    } else {
      scene.adding.addDragAndDropQuestion(question);
    }
    canvas.takePen("hand");
  },
};
