import {
  Rect,
  Textbox,
  classRegistry,
  util,
  type Canvas,
  type FabricObject,
  type FabricObjectProps,
  type TPointerEvent,
  type TPointerEventInfo,
  type XY,
} from "fabric";
import { Colors } from "../../design/theme/colors";
import { SELECTION_CONTROL_PROPS } from "../objects/selection_control_props";
import { isClick } from "../scene/object_geometry";
import { QuestionObject } from "./question_object";
import { QUESTION_WIDGET_TYPE } from "./question_object_types";

interface OptionBox {
  option: string;
  left: number;
  top: number;
  width: number;
  height: number;
}

const FONT_SIZE = 20;
const CORNER_RADIUS = 20;
const GAP = 10;
const TEXT_INSET = 2;

const card = { rx: CORNER_RADIUS, ry: CORNER_RADIUS, stroke: Colors.border, strokeWidth: 2 };
const part = { originX: "left", originY: "top", objectCaching: false } as const;
const text = { ...part, fontFamily: "Nunito", fontSize: FONT_SIZE };

/** A question with its options on a card. Students answer by tapping them. */
export class KivoraQuestionWidget extends QuestionObject {
  static override type = QUESTION_WIDGET_TYPE;

  static override ownDefaults = {
    strokeWidth: 0,
    objectCaching: false,
    noScaleCache: false,
    kivoraScaleChangesSize: true,
    kivoraIsComplexShape: true,
  };

  static override getDefaults() {
    return { ...super.getDefaults(), ...KivoraQuestionWidget.ownDefaults };
  }

  #boxes: OptionBox[] = [];
  #pressed: { option: string; point: XY } | undefined;

  /** A new card takes its size from its question, which must be in the store by then. */
  constructor(options: Partial<FabricObjectProps> & { questionId?: string | null } = {}) {
    super();
    Object.assign(this, KivoraQuestionWidget.ownDefaults);
    this.setOptions({ ...options, ...SELECTION_CONTROL_PROPS });
    const smallest = smallestSize(this._question?.responseOptions?.length ?? 0);
    this.width = options.width ?? 1.5 * smallest.width;
    this.height = options.height ?? 1.2 * smallest.height;
    this.on("mousedown", (event) => this.#press(event));
    this.on("mouseup", (event) => this.#release(event));
  }

  getUserManipulationMinWidth(): number {
    return this._question ? smallestSize(this._question.responseOptions.length).width : 0;
  }

  getUserManipulationMinHeight(): number {
    return this._question ? smallestSize(this._question.responseOptions.length).height : 0;
  }

  /** Call it once an edited question is in the store. */
  onQuestionUpdate(): void {
    this.set({
      width: Math.max(this.width, this.getUserManipulationMinWidth()),
      height: Math.max(this.height, this.getUserManipulationMinHeight()),
      dirty: true,
    });
    this.setCoords();
    this.#reportChange();
  }

  _getObjects(): FabricObject[] {
    const question = this._question;
    this.#boxes = [];
    if (!question?.responseOptions?.length) return [];

    const { width, height } = this;
    const [left, top] = [-width / 2, -height / 2];
    const title = new Textbox(question.questionText, {
      ...text,
      left,
      top,
      width,
      fontWeight: "bold",
      fill: Colors.black,
    });
    const pitch = (height - title.height - GAP) / question.responseOptions.length;
    this.#boxes = question.responseOptions.map((option, index) => ({
      option,
      left: left + GAP,
      top: top + title.height + GAP + index * pitch,
      width: width - 2 * GAP,
      height: pitch - GAP,
    }));
    return [
      new Rect({ ...part, ...card, left, top, width, height, fill: Colors.white }),
      title,
      ...this.#boxes.flatMap((box) => drawOption(box, this._chosenResponses.includes(box.option))),
    ];
  }

  _selectResponseOption(option: string): void {
    const question = this._question;
    if (!question) return;
    const chosen = this._chosenResponses;
    let response = chosen.filter((text) => text !== option);
    if (response.length === chosen.length) {
      response = question.responseProperties?.allowMultipleResponses ? [...chosen, option] : [option];
    }
    if (!this._questions.setResponse(question.questionId, response)) return;
    this.dirty = true;
    (this.canvas as Canvas).discardActiveObject();
    this.#reportChange();
  }

  #press({ e, viewportPoint }: TPointerEventInfo<TPointerEvent>): void {
    const box = this.#boxAt(e);
    this.#pressed = box && { option: box.option, point: viewportPoint };
  }

  /** Answers on release: whoever drags the card by an option doesn't choose it. */
  #release({ e, transform, viewportPoint }: TPointerEventInfo<TPointerEvent>): void {
    const pressed = this.#pressed;
    this.#pressed = undefined;
    if (!pressed || !this.canvas || ("button" in e && e.button > 0)) return;
    const hasStayed = Math.hypot(viewportPoint.x - pressed.point.x, viewportPoint.y - pressed.point.y) <= 10;
    const isOnSameOption = this.#boxAt(e)?.option === pressed.option;
    if (hasStayed && isOnSameOption && isClick({ target: this, transform, zoom: this.canvas.getZoom() })) {
      this._selectResponseOption(pressed.option);
    }
  }

  #boxAt(event: TPointerEvent): OptionBox | undefined {
    const point = (this.canvas as Canvas).getScenePoint(event);
    const { x, y } = point.transform(util.invertTransform(this.calcTransformMatrix()));
    return this.#boxes.find(
      (box) => x >= box.left && x <= box.left + box.width && y >= box.top && y <= box.top + box.height,
    );
  }

  /** Lets the page be saved, and the history take note. */
  #reportChange(): void {
    this.canvas?.requestRenderAll();
    (this.canvas as Canvas | undefined)?.fire("object:modified", { target: this });
  }
}

function smallestSize(optionCount: number): { width: number; height: number } {
  const height = Math.max(350, 100 * (optionCount + 1));
  return { width: 1.25 * height, height };
}

function drawOption({ option, left, top, width, height }: OptionBox, isChosen: boolean): FabricObject[] {
  const fill = isChosen ? Colors.deepBlue : Colors.transparent;
  const box = new Rect({ ...part, ...card, left, top, width, height, fill });
  const words = new Textbox(option, {
    ...text,
    left: left + TEXT_INSET,
    width,
    fill: isChosen ? Colors.white : Colors.black,
  });
  words.top = top + TEXT_INSET + (height - words.height) / 2;
  return [box, words];
}

classRegistry.setClass(KivoraQuestionWidget);
