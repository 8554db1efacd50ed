import type { FabricObject, Textbox } from "fabric";
import {
  EditQuestionModal,
  KivoraQuestionDropZone,
  KivoraQuestionWidget,
  questionStore,
  type Question,
  type SceneCanvas,
} from "../../canvas";
import type { EditorStore } from "../editor_store";
import { openDialog } from "../screen/open_dialog";

/** Lets a teacher change the question of a card or drop zone. */
export async function editQuestion(editor: EditorStore, object: FabricObject): Promise<void> {
  const question = questionStore.getQuestion(object.questionId);
  if (!question) return;
  const changed = await openDialog<Question>(editor, (close) => (
    <EditQuestionModal question={question} onSave={close} onClose={() => close()} />
  ));
  const scene = editor.canvas.scene!;
  if (!changed || !scene.selection.objects().includes(object)) return;
  questionStore.setQuestion(changed);
  if (object instanceof KivoraQuestionWidget) {
    // With more answers it has grown on all sides, also beyond the page.
    object.onQuestionUpdate();
    if (scene.view.showsWholePage) scene.view.viewport.bringIntoView([object], scene.view.roomBelowHandles);
  }
  if (object instanceof KivoraQuestionDropZone) renewLabels(scene, object, changed);
  scene.editing.changed(object);
}

/** The question and its answers are labels of their own. They stay where they are, also those that say something new. */
function renewLabels(scene: SceneCanvas, zone: KivoraQuestionDropZone, question: Question): void {
  const { label, responseOptions } = zone.getRelatedCanvasObjects();
  const answers = responseOptions as Textbox[];
  if (label) label.set({ text: question.questionText });
  else scene.adding.addQuestionLabel(zone, question);

  const newTexts = question.responseOptions.filter((text) => !answers.some((answer) => answer.text === text));
  for (const answer of answers.filter(({ text }) => !question.responseOptions.includes(text))) {
    const text = newTexts.shift();
    if (text === undefined) scene.editing.remove(answer);
    else answer.set({ text });
  }
  for (const changed of [label, ...answers]) changed?.setCoords();
  if (!newTexts.length) return;
  // All of them once more, as each has its place among the others.
  const places = scene.adding.addQuestionResponseOptionLabels(zone, question);
  scene.editing.remove(...places.filter(({ text }) => !newTexts.includes(text)));
  const { viewport, freeRoom } = scene.view;
  for (const answer of places) if (answer.canvas) viewport.bringIntoView([answer], freeRoom);
}
