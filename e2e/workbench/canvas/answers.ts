/*
 * Puts a question widget, a drop zone and three shortcut frames on one canvas and hands them to
 * the tests as globals on `window`. Fonts and strings are loaded first, then the questions go into
 * the store, and only then are the objects made that refer to them by id. The functions for
 * saving, building and showing pages are handed out too, so a test can take this canvas through
 * them.
 */
import { PenBrush } from "../../../src/canvas/brushes/pen_brush";
import { KivoraShortcut } from "../../../src/canvas/frames/kivora_shortcut";
import { buildPage, savePage, showPage } from "../../../src/canvas/page_format/page_builder";
import { createDefaultQuestion } from "../../../src/canvas/questions/convert_question";
import { KivoraQuestionDropZone } from "../../../src/canvas/questions/question_drop_zone";
import { questionStore } from "../../../src/canvas/questions/question_store";
import { KivoraQuestionWidget } from "../../../src/canvas/questions/question_widget";
import { customizeCanvas } from "../../../src/canvas/scene/canvas_customizations";
import { KivoraCanvas } from "../../../src/canvas/scene/kivora_canvas";
import { loadCanvasFonts } from "../../../src/canvas/styles/load_canvas_fonts";
import { LABEL_PRESET_FONTS } from "../../../src/canvas/styles/canvas_fonts";
import { loadi18nNamespaces } from "../../../src/strings";

// Everything on which students answer, side by side.
await Promise.all([loadCanvasFonts(LABEL_PRESET_FONTS), loadi18nNamespaces()]);
// Comes before the first canvas is made, so that the canvas and its objects start out customized.
customizeCanvas();

const canvas = new KivoraCanvas({ width: 1200, height: 900, backgroundColor: "#fffdf6", selection: false });
document.getElementById("root")!.append(canvas.wrapperEl);

const question = createDefaultQuestion({
  questionText: "Which part of a plant drinks?",
  responseOptions: ["The leaf", "The root", "The flower"],
  correctResponse: ["The root"],
});
const dragged = createDefaultQuestion({ questionText: "Drag what is alive" });
// The widget and the drop zone below receive only an id, so the store has to know both questions
// first.
questionStore.refresh({ [question.questionId]: question, [dragged.questionId]: dragged });

/**
 * With this origin, `left` and `top` name the middle of an object. A frame 420 wide at left 780
 * thus reaches from 570 to 990.
 */
const center = { originX: "center", originY: "center" } as const;
const widget = new KivoraQuestionWidget({ questionId: question.questionId, ...center, left: 420, top: 260 });
const dropZone = new KivoraQuestionDropZone({
  questionId: dragged.questionId,
  ...center,
  left: 970,
  top: 180,
});
const toolTypes = ["camera", "video", "drawAndRecord", "upload", "voice", "text"] as const;
const frames = [
  new KivoraShortcut({ toolTypes: [...toolTypes], ...center, left: 270, top: 700 }),
  new KivoraShortcut({
    toolTypes: ["camera"],
    stylePreset: "framePreset3",
    customInstructions: "Take a photo of your plant today. Do you see a new leaf?",
    ...center,
    left: 780,
    top: 700,
    width: 420,
  }),
  new KivoraShortcut({
    toolTypes: ["voice"],
    stylePreset: "framePreset2",
    ...center,
    left: 1100,
    top: 700,
    width: 160,
  }),
];
canvas.add(widget, dropZone, ...frames);
// Fabric draws freehand only with a brush set on the canvas.
canvas.freeDrawingBrush = new PenBrush(canvas);

const workbench = {
  canvas,
  widget,
  dropZone,
  frames,
  question,
  questionStore,
  savePage,
  buildPage,
  showPage,
};
export type AnswersWorkbench = typeof workbench;
// Makes each name a global, which code evaluated in the page can use directly. The exported type
// describes them to the tests.
Object.assign(window, workbench);
