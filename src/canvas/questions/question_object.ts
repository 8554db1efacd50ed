import { FabricObject, type StaticCanvas } from "fabric";
import { registerCustomProperties } from "../page_format/custom_properties";
import type { Question } from "./question";
import { questionStore, type QuestionStore } from "./question_store";

declare module "fabric" {
  interface StaticCanvas {
    /** For a canvas that shows another post than the one being edited. */
    kivoraQuestionStore?: QuestionStore;
  }
}

/**
 * An object that stands for a question of the post. It holds only the question's id and is drawn from parts that are
 * made anew when the question, the answer, the size or the style has changed.
 */
export abstract class QuestionObject extends FabricObject {
  declare questionId?: string | null;

  #parts: FabricObject[] = [];
  #partsShow: unknown[] = [];

  constructor() {
    super();
    this.on("removed", ({ target }) => this._onRemoved(target as StaticCanvas));
  }

  get _questions(): QuestionStore {
    return storeOf(this.canvas);
  }

  get _question(): Question | undefined {
    return this._questions.getQuestion(this.questionId);
  }

  get _chosenResponses(): readonly string[] {
    return this._questions.getResponse(this.questionId)?.response ?? [];
  }

  /** In coordinates around the middle of the object. */
  abstract _getObjects(): FabricObject[];

  /** Not called when the canvas merely shows another page. */
  _onRemoved(canvas: StaticCanvas): void {
    storeOf(canvas).removeQuestion(this.questionId);
  }

  override render(context: CanvasRenderingContext2D): void {
    const shown = [
      this.width,
      this.height,
      this.stylePreset,
      this._question,
      this._questions.getResponse(this.questionId),
      // Text that was measured before its font came is measured again.
      globalThis.document?.fonts?.check('bold 20px "Nunito"'),
    ];
    if (shown.some((value, index) => value !== this.#partsShow[index])) {
      this.#partsShow = shown;
      this.#parts = this._getObjects();
      this.dirty = true;
    }
    super.render(context);
  }

  override _render(context: CanvasRenderingContext2D): void {
    for (const part of this.#parts) part.render(context);
  }
}

function storeOf(canvas: StaticCanvas | undefined): QuestionStore {
  return canvas?.kivoraQuestionStore ?? questionStore;
}

registerCustomProperties(QuestionObject as unknown as { prototype: FabricObject }, { questionId: undefined });
