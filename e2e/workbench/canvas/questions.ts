import "./editor";
import { createDefaultQuestion } from "../../../src/canvas/questions/convert_question";
import { questionStore } from "../../../src/canvas/questions/question_store";
import { KivoraQuestionWidget } from "../../../src/canvas/questions/question_widget";

// The smallest editor, with what a teacher's question editor would bring.
const workbench = { createDefaultQuestion, questionStore, KivoraQuestionWidget };
export type QuestionsWorkbench = typeof workbench;
Object.assign(window, workbench);
