import {
  Rect,
  Textbox,
  classRegistry,
  util,
  type Canvas,
  type FabricObject,
  type FabricObjectProps,
  type Point,
  type TPointerEvent,
  type TPointerEventInfo,
} from "fabric";
import { Colors } from "../../design/theme/colors";
import { directionOf } from "../../strings";
import { EraserBrush } from "../brushes/eraser_brush";
import type { KivoraCanvas } from "../scene/kivora_canvas";
import { isClick } from "../scene/object_geometry";
import { QuestionObject } from "./question_object";
import { QUESTION_WIDGET_TYPE } from "./question_object_types";

interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}

interface OptionBox extends Box {
  option: string;
}

const FONT_SIZE = 20;
const CORNER_RADIUS = 20;
const GAP = 10;
const TEXT_INSET = 2;
const BORDER = 2;
/** Screen pixels: whoever taps moves a little. */
const TAP_TOLERANCE = 10;
/** Children tap twice when they mean once, which would take the answer back. Slower taps are meant. */
const DOUBLE_TAP_MS = 500;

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

  #boxes: OptionBox[] = [];
  #lastPress: { option: string; timeStamp: number } | undefined;

  /** A new card takes its size from its question, which must be in the store by then. */
  constructor(options: Partial<FabricObjectProps> & { questionId?: string | null } = {}) {
    super();
    Object.assign(this, KivoraQuestionWidget.ownDefaults);
    this.setOptions(options);
    const smallest = smallestSize(this.#options.length);
    this.width = options.width ?? 1.5 * smallest.width;
    this.height = options.height ?? 1.2 * smallest.height;
    this.on("mousedown:before", (event) => this.#awaitTap(event));
  }

  getUserManipulationMinWidth(): number {
    return this._question ? smallestSize(this.#options.length).width : 0;
  }

  getUserManipulationMinHeight(): number {
    return this._question ? smallestSize(this.#options.length).height : 0;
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
    const options = this.#options;
    this.#boxes = [];
    if (!options.length) return [];

    const { width, height } = this;
    const [left, top] = [-width / 2, -height / 2];
    const title = this.#makeTitle();
    const pitch = (height - title.height - GAP) / options.length;
    this.#boxes = options.map((option, index) => ({
      option,
      left: left + GAP,
      top: top + title.height + GAP + index * pitch,
      width: width - 2 * GAP,
      height: pitch - GAP,
    }));
    return [
      drawBox({ left, top, width, height }, Colors.white),
      title,
      ...this.#boxes.flatMap((box) => drawOption(box, this._chosenResponses.includes(box.option))),
    ];
  }

  /** How far its question reaches down from its top. */
  get titleHeight(): number {
    return this.#makeTitle().height;
  }

  #makeTitle(): Textbox {
    const { width, height } = this;
    const words = this._question?.questionText ?? "";
    return new Textbox(words, {
      ...text,
      left: -width / 2,
      top: -height / 2,
      width,
      textAlign: startOf(words),
      fontWeight: "bold",
      fill: Colors.black,
    });
  }

  /** Where an option stands, in shares of the card. */
  placeOf(option: string): Record<"left" | "top" | "width" | "height", number> | undefined {
    const box = this.#boxes.find((each) => each.option === option);
    if (!box) return undefined;
    const { width, height } = this;
    return {
      left: 0.5 + box.left / width,
      top: 0.5 + box.top / height,
      width: box.width / width,
      height: box.height / height,
    };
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

  get #options(): string[] {
    return this._question?.responseOptions ?? [];
  }

  /** Answers on release: whoever drags the card by an option, or draws over it, doesn't choose that option. */
  #awaitTap(press: TPointerEventInfo<TPointerEvent>): void {
    const option = this.#boxAt(press.e)?.option;
    const canvas = this.canvas as KivoraCanvas;
    const isErasing = canvas.isDrawingMode && canvas.freeDrawingBrush instanceof EraserBrush;
    if (option === undefined || isErasing || ("button" in press.e && press.e.button > 0)) return;

    const { timeStamp } = press.e;
    const last = this.#lastPress;
    const isRepeated = last?.option === option && timeStamp - last.timeStamp < DOUBLE_TAP_MS;
    this.#lastPress = { option, timeStamp };

    let isTap = true;
    const isFar = (point: Point) => press.viewportPoint.distanceFrom(point) > TAP_TOLERANCE;
    // A circle around the option ends where it began. The hand may lie on the page beside the finger.
    const stopFollowing = canvas.on("mouse:move:before", ({ e, viewportPoint }) => {
      if (pointerOf(e) === pointerOf(press.e) && isFar(viewportPoint)) isTap = false;
    });
    canvas.once("mouse:up:before", ({ e, viewportPoint }) => {
      stopFollowing();
      isTap &&= this.#boxAt(e)?.option === option && !isFar(viewportPoint);
      // With a pen in hand a tap answers too, and leaves no dot.
      if (isTap) canvas.cancelStroke();
    });
    canvas.once("mouse:up", ({ transform }) => {
      // Many fast taps mean one, also where a finger slips between them.
      if (isRepeated) return;
      const isStill = canvas.isDrawingMode || isClick({ target: this, transform, zoom: canvas.getZoom() });
      // They begin with the first that is no stroke or drag.
      if (!isTap || !isStill) this.#lastPress = undefined;
      else if (this.canvas === canvas) this._selectResponseOption(option);
    });
  }

  #boxAt(event: TPointerEvent): OptionBox | undefined {
    if (!this.canvas) return undefined;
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

const pointerOf = (event: TPointerEvent) => (event as PointerEvent).pointerId;

/** Where a text begins to be read. */
const startOf = (words: string) => (directionOf(words) === "rtl" ? "right" : "left");

function smallestSize(optionCount: number): { width: number; height: number } {
  const height = Math.max(350, 100 * (optionCount + 1));
  return { width: 1.25 * height, height };
}

/** With its border inside: the page would cut off what a card at its edge draws beyond its own size. */
function drawBox({ left, top, width, height }: Box, fill: string): FabricObject {
  return new Rect({
    ...part,
    left,
    top,
    width: width - BORDER,
    height: height - BORDER,
    rx: CORNER_RADIUS,
    ry: CORNER_RADIUS,
    stroke: Colors.border,
    strokeWidth: BORDER,
    fill,
  });
}

function drawOption(box: OptionBox, isChosen: boolean): FabricObject[] {
  const { option, left, top, width, height } = box;
  const words = new Textbox(option, {
    ...text,
    left: left + TEXT_INSET,
    width,
    textAlign: startOf(option),
    fill: isChosen ? Colors.white : Colors.black,
  });
  words.top = top + TEXT_INSET + (height - words.height) / 2;
  return [drawBox(box, isChosen ? Colors.deepBlue : Colors.transparent), words];
}

classRegistry.setClass(KivoraQuestionWidget);
