import { FabricImage, Textbox, util, type FabricObject, type TBBox, type XY } from "fabric";
import { fromWidth, type SizeClass } from "../../design/layout/size_class";
import { KivoraVideo } from "../objects/kivora_video";
import type { LockStatus } from "../objects/lock_status";
import { ObjectLocking } from "../objects/object_locking";
import type { SavedObject } from "../page_format/canvas_scene_data";
import { buildObject } from "../page_format/page_builder";
import type { Question } from "../questions/question";
import { KivoraQuestionDropZone } from "../questions/question_drop_zone";
import { KivoraQuestionWidget } from "../questions/question_widget";
import { CanvasFonts } from "../styles/canvas_fonts";
import { StylePreset } from "../styles/style_preset";
import type { Room } from "../viewport/canvas_viewport_manager";
import { lettersOfSheet } from "./answer_letters";
import { READABLE } from "./label_growth";
import { ZERO_WIDTH_SPACE } from "./labels";
import { boxAround, doBoxesOverlap } from "./object_geometry";
import { placeAnswers, placeQuestion, useWholeWidth } from "./question_layout";
import type { SceneCanvas } from "./scene_canvas";

export interface AssetOptions {
  /** The share of the canvas that the asset may fill. */
  scale?: number;
  /** Page units by which a selected asset moves right and down. */
  offset?: number;
  /** Properties of the new object. */
  metadata?: Record<string, unknown>;
  lockStatus?: LockStatus;
  /** A point of the canvas on which to place it, in pixels. */
  coords?: XY;
  avoidOverlap?: boolean;
  animation?: "bounce" | "fadeIn";
  setAsActiveObject?: boolean;
  /** Called when it has come, right before the page changes. */
  onReady?(): void;
}

interface LabelSize {
  fontSize: number;
  width: number;
  scale: number;
}

const SMALLEST_ASSET_SCALE = 0.025;
const SMALLEST_FONT = 9;
const ANIMATION_MS = 300;
const FADE_IN_AFTER_MS = 200;

/** Page units between copies that would hide each other. */
const STEP = 20;
const MOST_STEPS = 100;
/** Page units at the top of a card, in which its question begins. */
const FIRST_LINE = 40;

const LARGE_LABEL = { fontSize: 40, width: 300 };
const SMALL_LABEL = { fontSize: 15, width: 175 };
const labelSizes: Record<SizeClass, Pick<LabelSize, "fontSize" | "width">> = {
  xsmall: SMALL_LABEL,
  small: SMALL_LABEL,
  medium: { fontSize: 30, width: 250 },
  large: LARGE_LABEL,
  xlarge: LARGE_LABEL,
};

/** On a worksheet all devices make the same label, and only its scale differs. */
const ANSWER_LABEL = { fontSize: 40, width: 100 };

const FRAME_FONT_SIZE = 24;
const QUESTION_FONT_SIZE = 30;
const ANSWER_FONT_SIZE = 20;

/** Puts new objects on the page, where they are seen. */
export class SceneAdding {
  constructor(private readonly scene: SceneCanvas) {}

  // Pictures and videos

  /** Adds a picture, or the poster of a video. When it can't be loaded the promise fails and nothing is added. */
  async loadAssetData(
    type: "image" | "kivoraVideo",
    url: string,
    options: AssetOptions = {},
  ): Promise<FabricObject> {
    const { pageNumber } = this.scene.page;
    const done = this.scene.page.expectPicture();
    try {
      const picture = await util.loadImage(url, { crossOrigin: "anonymous" });
      if (pageNumber !== this.scene.page.pageNumber)
        throw new Error("The page was left before the picture came");
      options.onReady?.();
      const AssetClass: typeof FabricImage = type === "image" ? FabricImage : KivoraVideo;
      const object = new AssetClass(picture, { originX: "center", originY: "center", left: 0, top: 0 });
      object.set({ ...options.metadata });
      await this.#placeAsset(object, options);
      return object;
    } finally {
      done();
    }
  }

  async #placeAsset(object: FabricObject, options: AssetOptions): Promise<void> {
    const { canvas, view } = this.scene;
    const { viewport } = view;
    const { coords, avoidOverlap, animation } = options;
    const hasContent = canvas.getObjects().some((other) => !other.kivoraImplicitBounds);
    const share = options.scale ?? (hasContent ? 0.5 : 1);
    const fit = Math.min(canvas.width / object.width, canvas.height / object.height);
    const scale = (share * fit) / canvas.getZoom();
    object.minScaleLimit = SMALLEST_ASSET_SCALE;
    object.scale(animation === "bounce" ? 0.75 * scale : scale);
    if (animation === "fadeIn") object.opacity = 0.1;

    if (avoidOverlap && !(coords && share !== 1)) {
      this.addObjectToCenterOfViewportAvoidingOverlap(object, null);
    } else {
      canvas.add(object);
      if (coords && share !== 1) viewport.centerObjectOnPoint(object, coords);
      else viewport.positionObjectInViewport(object, "center", true);
    }
    if (this.scene.flags.isOn("unexpected-canvas-resizing-bug-fixes")) this.scene.view.clip(object);
    // The first picture gives the page its shape.
    if (share === 1) this.scene.view.recreateImplicitBounds();

    if (animation === "bounce") {
      await this.#animate(object, 0, "easeOutBack", (progress) =>
        object.scale(scale * (0.75 + 0.25 * progress)),
      );
      if (object.canvas !== canvas) return;
    }
    this.#finishAsset(object, options);
    if (animation === "fadeIn") {
      await this.#animate(object, FADE_IN_AFTER_MS, "easeInQuad", (progress) =>
        object.set({ opacity: 0.1 + 0.9 * progress }),
      );
    }
  }

  /** It is one step: a picture that is still pale would be saved so. */
  async #animate(
    object: FabricObject,
    delay: number,
    easing: "easeOutBack" | "easeInQuad",
    show: (progress: number) => void,
  ): Promise<void> {
    const endStep = this.scene.page.beginStep();
    util.animate({
      target: object,
      startValue: 0,
      endValue: 1,
      delay,
      duration: ANIMATION_MS,
      easing: util.ease[easing],
      onChange: (progress) => {
        show(progress);
        this.scene.canvas.requestRenderAll();
      },
    });
    // The browser draws no steps for a window that isn't seen.
    await new Promise((resolve) => {
      setTimeout(resolve, delay + ANIMATION_MS);
    });
    show(1);
    object.setCoords();
    this.scene.canvas.requestRenderAll();
    endStep();
  }

  #finishAsset(object: FabricObject, { setAsActiveObject, offset = 0, lockStatus }: AssetOptions): void {
    if (setAsActiveObject) {
      object.set({ left: object.left + offset, top: object.top + offset });
      object.setCoords();
    }
    this.scene.selection.selectUnlessBusy(setAsActiveObject ? object : undefined);
    ObjectLocking.setLockStatusForObject(object, lockStatus ?? ObjectLocking.LOCK_STATUS.UNLOCKED);
    this.scene.page.onFabricDataChanged();
    this.scene.canvas.requestRenderAll();
  }

  // Labels

  /** A plain label fills a response frame. */
  addLabel(point?: XY | null, offset?: number | null, plain?: unknown): Textbox {
    const label = this.#createLabel(point, offset);
    if (plain) {
      label.set({ textboxBorderColor: null, textboxBorderWidth: null });
      // The next ones take over the style that is read from this one, and look the same only if it is whole.
      const style = StylePreset.fromFabricObject(label)
        .withFont(CanvasFonts.featherFont)
        .withAlignment("left");
      const pixels = label.scaleX * this.scene.canvas.getZoom();
      const fontSize = Math.min(FRAME_FONT_SIZE / pixels, label.fontSize);
      label.set({ ...style.getStyle(), fontSize, textboxBorderRadius: null });
    }
    this.scene.canvas.add(label);
    this.scene.canvas.setActiveObject(label);
    label.enterEditing();
    return label;
  }

  addAudioTextLabel(audioSrc?: string | null, point?: XY | null, offset?: number | null): Textbox {
    const label = this.#createLabel(point, offset, 50);
    label.set({ text: "Listen", audioSrc });
    this.scene.canvas.add(label);
    // What is to be recorded now belongs to the selected label.
    if (audioSrc) this.scene.selection.selectUnlessBusy(label);
    else this.scene.selection.select(label);
    return label;
  }

  #createLabel(point?: XY | null, offset?: number | null, width?: number): Textbox {
    const { isWorksheet, inputs } = this.scene;
    const size = isWorksheet ? this.#sizeOnSheet(point) : this.#sizeOnScreen;
    const { fontSize, scale } = size;
    const label = new Textbox(ZERO_WIDTH_SPACE, {
      originX: "center",
      originY: "top",
      width: width ?? size.width,
      fontSize,
      scaleX: scale,
      scaleY: scale,
      ownScale: isWorksheet ? scale : undefined,
      textAlign: "left",
      fontFamily: CanvasFonts.classicFont,
      minScaleLimit: Math.min(SMALLEST_FONT / fontSize, scale),
      ...inputs.labelStylePreset?.getStyle(),
    });
    this.#position(label, point, offset);
    return label;
  }

  get #sizeOnScreen(): LabelSize {
    const { canvas, inputs } = this.scene;
    // Tools beside the page make no phone of a tablet.
    const size = labelSizes[fromWidth(canvas.width + (inputs.toolsWidth ?? 0))];
    // Equally large on the screen at every zoom.
    return { ...size, scale: 1 / canvas.getZoom() };
  }

  /** A text on a worksheet has the letters of the sheet, unless they can't be read here. */
  #sizeOnSheet(point?: XY | null): LabelSize {
    const { canvas, view } = this.scene;
    const { fontSize, scale } = this.#sizeOnScreen;
    const place = view.viewport.toPage(point ?? { x: canvas.width / 2, y: canvas.height / 2 });
    const letters = lettersOfSheet(canvas.getObjects(), view.viewport.getSheetAt(place));
    const size = Math.max(Math.min(letters, fontSize * scale), READABLE * scale);
    return { ...ANSWER_LABEL, scale: size / ANSWER_LABEL.fontSize };
  }

  // Shapes, response frames and question cards

  addShape(object: FabricObject, point?: XY | null, offset?: number | null): void {
    const { zoomPercentage } = this.scene.view.viewport;
    object.set({
      originX: "center",
      originY: "center",
      scaleX: object.scaleX / zoomPercentage,
      scaleY: object.scaleY / zoomPercentage,
    });
    this.#position(object, point, offset);
    this.scene.canvas.add(object);
    this.scene.canvas.setActiveObject(object);
    this.scene.canvas.requestRenderAll();
  }

  #position(object: FabricObject, point?: XY | null, offset?: number | null): void {
    if (!point) {
      this.scene.view.viewport.positionObjectInViewport(object, "top", false, this.scene.view.roomForNew);
      return;
    }
    this.scene.view.viewport.centerObjectOnPoint(object, point);
    if (offset) object.set({ left: object.left + offset, top: object.top + offset });
    object.setCoords();
  }

  // Questions

  addQuestionCard({ questionId }: Question): void {
    const { viewport, middleRoom: room } = this.scene.view;
    const card = new KivoraQuestionWidget({ questionId });
    this.#addToMiddle(card);
    // On a narrow one the words stay larger than on one that is made smaller as a whole.
    const width = (room.br.x - room.tl.x) / card.scaleX;
    card.set({ width: Math.min(card.width, Math.max(width, card.getUserManipulationMinWidth())) });
    card.setCoords();
    viewport.bringIntoView([card], room);
    this.#showOtherQuestions(card, room);
    this.#showWhatLiesBelow([card]);
  }

  /** Its answers are labels. */
  addDragAndDropQuestion(question: Question): void {
    const { canvas, view } = this.scene;
    const zone = new KivoraQuestionDropZone({ questionId: question.questionId });
    this.#addToMiddle(zone);
    // Answers that are there already stay above the zone, where they can be caught.
    const lowestAnswer = canvas.getObjects().findIndex((object) => object.responseForQuestionId);
    if (lowestAnswer > 0) canvas.moveObjectTo(zone, lowestAnswer);
    const label = this.addQuestionLabel(zone, question);
    const answers = this.addQuestionResponseOptionLabels(zone, question);
    const parts = [zone, label, ...answers];
    const { tl, br } = view.freeRoom;
    if (boxAround(parts).height > br.y - tl.y) useWholeWidth(zone, label, answers, br.x - tl.x);
    // What lies below the page or a button can't be dragged, and counts as wrong.
    view.viewport.bringIntoView(parts, view.freeRoom);
    this.#showWhatLiesBelow(parts);
    for (const part of parts) view.clip(part);
  }

  /** On narrow screens the tools lie over all but the middle of a page. */
  #addToMiddle(question: FabricObject): void {
    this.addShape(question);
    if (this.scene.view.showsWholePage) question.set({ left: 0 });
  }

  /** A card moves down until earlier questions can be read whole, or at least their first lines, if there is room for it. */
  #showOtherQuestions(card: KivoraQuestionWidget, room: Room): void {
    const others = this.scene.canvas
      .getObjects()
      .filter((object) => object.labelForQuestionId || object instanceof KivoraQuestionWidget)
      .filter((object) => object !== card);
    const placeBelow = (heightOf: (other: FabricObject) => number) =>
      moveBelow(
        card,
        others.map((other) => ({ ...other.getBoundingRect(), height: heightOf(other) * other.scaleY })),
        room,
      );
    if (!placeBelow(heightOfHeading)) placeBelow(() => FIRST_LINE);
  }

  /** An earlier question would seem to be gone. */
  #showWhatLiesBelow(parts: FabricObject[]): void {
    while (this.#hidesAnother(parts[0])) {
      for (const part of parts) {
        part.set({ left: part.left + STEP });
        part.setCoords();
      }
    }
  }

  addQuestionLabel(zone: FabricObject, { questionId, questionText }: Question): Textbox {
    const label = this.#createLabel();
    label.set({
      text: questionText,
      fontSize: QUESTION_FONT_SIZE,
      width: zone.getScaledWidth() / label.scaleX,
      labelForQuestionId: questionId,
    });
    placeQuestion(zone, label);
    this.scene.canvas.add(label);
    return label;
  }

  addQuestionResponseOptionLabels(zone: FabricObject, { questionId, responseOptions }: Question): Textbox[] {
    const longest = Math.max(...responseOptions.map(({ length }) => length));
    const answers = responseOptions.map((text) => {
      const label = this.#createLabel();
      label.set({ fontSize: ANSWER_FONT_SIZE, responseForQuestionId: questionId });
      if (longest < 10) label.set({ width: (label.width * (longest + 1)) / 10 });
      label.set({ text });
      return label;
    });
    placeAnswers(zone, answers);
    for (const answer of answers) {
      this.scene.canvas.add(answer);
      if (ObjectLocking.isLockSizeEnabled) {
        ObjectLocking.setLockStatusForObject(answer, ObjectLocking.LOCK_STATUS.ALLOW_MOVE_AND_ROTATE_ONLY);
      }
    }
    return answers;
  }

  // Copies

  async addObjectFromClipboard(record: SavedObject, scale?: number | null): Promise<FabricObject> {
    const { pageNumber } = this.scene.page;
    const done = this.scene.page.expectPicture();
    try {
      const object = await buildObject(record);
      if (pageNumber !== this.scene.page.pageNumber)
        throw new Error("The page was left before the copy was there");
      this.scene.page.tellWords();
      this.addObjectToCenterOfViewportAvoidingOverlap(object, scale);
      this.scene.selection.selectUnlessBusy(object);
      return object;
    } finally {
      done();
    }
  }

  /** Keeps the object's place, unless it is out of view or would hide another that is just the same. */
  addObjectToCenterOfViewportAvoidingOverlap(object: FabricObject, scale?: number | null): void {
    const { canvas, view } = this.scene;
    const { viewport } = view;
    this.scene.gate.during(() => {
      canvas.add(object);
      let centrings = 0;
      if (!viewport.isObjectInViewport(object)) {
        this.#centerAndScale(object, scale);
        centrings = 1;
      }
      for (let step = 0; step < MOST_STEPS && this.#hidesAnother(object); step++) {
        object.set({ left: object.left + STEP, top: object.top + STEP });
        object.setCoords();
        if (viewport.isObjectInViewport(object)) continue;
        this.#centerAndScale(object, centrings === 0 ? scale : null);
        object.set({ left: object.left + STEP * centrings });
        object.setCoords();
        centrings++;
      }
      this.scene.view.clip(object);
    });
    canvas.fire("object:added", { target: object });
  }

  #hidesAnother(object: FabricObject): boolean {
    const bounds = object.getBoundingRect();
    const sides = ["left", "top", "width", "height"] as const;
    return this.scene.canvas.getObjects().some((other) => {
      if (other === object) return false;
      const otherBounds = other.getBoundingRect();
      return sides.every((side) => Math.abs(otherBounds[side] - bounds[side]) <= 1);
    });
  }

  #centerAndScale(object: FabricObject, scale?: number | null): void {
    const { viewport } = this.scene.view;
    if (scale) {
      const factor = scale / viewport.zoomPercentage;
      const smallest = Math.min(object.scaleX, object.scaleY) * factor;
      const correction = Math.max(1, object.minScaleLimit / smallest);
      object.set({
        originX: "center",
        originY: "center",
        scaleX: object.scaleX * factor * correction,
        scaleY: object.scaleY * factor * correction,
      });
    }
    viewport.positionObjectInViewport(object, "center", true);
  }
}

/** In its own units. */
function heightOfHeading(question: FabricObject): number {
  const height = question instanceof KivoraQuestionWidget ? question.titleHeight : question.height;
  return Math.max(height, FIRST_LINE);
}

/** Without a place for it the card stays where it was. */
function moveBelow(card: FabricObject, words: TBBox[], { br }: Room): boolean {
  const { top } = card;
  const moveTo = (place: number) => {
    card.top = place;
    card.setCoords();
    return card.getBoundingRect();
  };
  for (let box = moveTo(top); words.some((other) => doBoxesOverlap(other, box));) {
    box = moveTo(card.top + STEP);
    if (box.top + box.height <= br.y) continue;
    moveTo(top);
    return false;
  }
  return true;
}
