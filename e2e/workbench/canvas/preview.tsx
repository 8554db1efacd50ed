/*
 * Renders a canvas preview of one page that holds a text and a question already answered. The
 * question, its widget on the page and the response are tied together by one question id. `show`
 * and the page go on `window`, so a script can render changed page data into the same root.
 */
import { createRoot } from "react-dom/client";
import type { CanvasSceneData } from "../../../src/canvas/page_format/canvas_scene_data";
import KivoraFabricCanvasPreview from "../../../src/canvas/preview/canvas_preview";
import { createDefaultQuestion } from "../../../src/canvas/questions/convert_question";
import { questionStore } from "../../../src/canvas/questions/question_store";

const question = createDefaultQuestion({ questionText: "Which?", responseOptions: ["Leaf", "Root"] });
/**
 * With these origins `left` and `top` name an object's centre, so the text, 600 wide at -250,
 * reaches from -550 to 50.
 */
const place = { originX: "center", originY: "center" };
const page: CanvasSceneData = {
  width: 1200,
  height: 800,
  backgroundColor: "#d5f3d0",
  objects: [
    {
      type: "textbox",
      text: "Hello",
      fontFamily: "Bangers",
      fontSize: 160,
      ...place,
      left: -250,
      top: -250,
      width: 600,
    },
    {
      type: "kivoraQuestionWidget",
      questionId: question.questionId,
      ...place,
      left: 200,
      top: 150,
      width: 700,
      height: 420,
    },
  ],
};
const responses = { [question.questionId]: { questionId: question.questionId, response: ["Root"] } };
const root = createRoot(document.getElementById("root")!);
/**
 * The page's own 3:2 shape at 0.375 of its size: 1200 becomes 450, and 800 becomes 300.
 */
const dimensions = { width: 450, height: 300 };

function show(fabricData: CanvasSceneData): void {
  root.render(
    <KivoraFabricCanvasPreview
      fabricData={fabricData}
      questions={{ [question.questionId]: question }}
      questionResponses={responses}
      dimensions={dimensions}
    />,
  );
}

show(page);
const workbench = { show, page, questionStore };
export type PreviewWorkbench = typeof workbench;
Object.assign(window, workbench);
