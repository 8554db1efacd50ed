import type { FabricObject, Textbox } from "fabric";
import { compareStructural } from "mobx";
import { isLabel } from "../objects/object_types";
import { isRecord, type CanvasSceneData } from "../page_format/canvas_scene_data";
import { MissingObject } from "../page_format/missing_object";
import type { BuiltPage, KnownObjects } from "../page_format/page_builder";
import type { KivoraCanvas } from "./kivora_canvas";

interface Step {
  page: CanvasSceneData;
  /** It takes the place of the newest one. */
  continues: boolean;
}

/** Of a label that is still empty. */
const NO_WORDS = Symbol("no words");

/** These only tell that somebody writes in a label, or has done so. */
const WRITING = {
  lockMovementX: undefined,
  lockMovementY: undefined,
  hoverCursor: undefined,
  kivoraTextboxIsModified: undefined,
};

/**
 * A text is one step back, from its first letter to its last. What comes onto the page while somebody writes is another:
 * whoever takes back a photo keeps their words.
 */
export class TextSteps {
  /** Labels with words that nobody was told of, and where they were typed: a label gets a new field each time. */
  readonly #written = new Map<FabricObject, unknown>();
  /** Where the text was typed that is the newest step. */
  #newest: unknown;
  /** Those of the page that was told last. */
  #objects: readonly FabricObject[] = [];

  noteShown({ objects }: BuiltPage): void {
    this.#objects = objects;
    this.#newest = undefined;
  }

  /** To be called with each letter. */
  noteTyping(label: Textbox): void {
    this.#written.set(label, label.hiddenTextarea);
  }

  /** The steps from the page that was told last to the next, which is the one on the canvas. */
  between(
    before: CanvasSceneData,
    after: CanvasSceneData,
    canvas: KivoraCanvas,
    known: KnownObjects,
  ): Step[] {
    const records = before.objects.filter(isRecord);
    const told = new Map(this.#objects.map((object, index) => [object, records[index]]));
    const objects = (this.#objects = canvas.getObjects());
    const recordOf = (object: FabricObject) => after.objects[objects.indexOf(object)];
    const label = canvas.getActiveObject() as Textbox | undefined;
    if (label?.isEditing && label.kivoraGetAllowsMovingWhileEditing()) this.noteTyping(label);

    const changed = objects.filter((object) => {
      const isSeen = !object.kivoraImplicitBounds && !(object instanceof MissingObject);
      return isSeen && known.find(told.get(object)!) !== object;
    });
    const texts = changed.filter((object) => this.#written.has(object)) as Textbox[];
    const { backgroundColor: fill } = before;
    const hasNewFill =
      fill !== after.backgroundColor && known.find(fill as object) !== canvas.backgroundColor;
    const steps: Step[] = [];
    if (texts.length === changed.length && !hasNewFill) {
      steps.push(this.#step(after, texts.at(-1)));
    } else {
      for (const text of texts) {
        told.set(text, recordOf(text));
        steps.push(this.#step({ ...before, objects: [...told.values()] }, text));
      }
      const isSame = changed.every(
        (object) =>
          isLabel(object) &&
          compareStructural({ ...told.get(object), ...WRITING }, { ...recordOf(object), ...WRITING }),
      );
      steps.push(isSame && !hasNewFill ? { page: after, continues: true } : this.#step(after));
    }
    this.#written.clear();
    return steps;
  }

  #step(page: CanvasSceneData, text?: Textbox): Step {
    const field = text && this.#written.get(text);
    const continues = this.#newest === NO_WORDS || (field !== undefined && field === this.#newest);
    this.#newest = text?.kivoraGetAllowsMovingWhileEditing() ? NO_WORDS : field;
    return { page, continues };
  }
}
