import { Point, type FabricObject, type Textbox } from "fabric";
import { isLabel, isResponseFrame } from "../objects/object_types";
import { isQuestionDropZone, isQuestionWidget } from "../questions/question_object_types";
import { isAnswer, LEAST_WIDTH } from "./answer_letters";
import { LabelGrowth, SPACELESS, SPARING } from "./label_growth";
import { boxAround } from "./object_geometry";
import type { SceneView } from "./scene_view";

/** In units of the page. */
interface Span {
  left: number;
  right: number;
}

interface Edges extends Span {
  top: number;
  bottom: number;
}

interface Neighbour extends Edges {
  /** It is to be read or answered. */
  isText: boolean;
  isQuestion: boolean;
  /** What is to stay free. On ruled lines the next answer needs the air above and below the letters of this one. */
  letters: Edges;
}

/** Other browsers have wider letters, with which the last word of a line would begin a new one. */
const TO_SPARE = 1.03;
/** The shares of their size that letters may have. */
const SHARES = [1, 0.9, 0.8, 0.7, SPARING];
/** A share of a line. Around words there is more room than that. */
const MAY_TOUCH = 0.1;
/** A share of the letters' size. The tails of "g" and "y" reach a little deeper, and may be touched there. */
const AIR_BELOW = 0.32;

/**
 * On a worksheet a text belongs to the sheet. It is as wide as its words, until something stands beside it or beside its
 * question. Before it covers the next text its letters get smaller. What doesn't fit even so covers that.
 */
export class AnswerGrowth extends LabelGrowth {
  /** Without a width it is as wide as its words. */
  readonly #own: { scale: number; width: number; minHeight: number; minScaleLimit: number };
  readonly #neighbours: Neighbour[];
  /** The middle of its upper edge, or of all of it while it is dropped. */
  #place: Point;
  #isDropped = false;
  /** By which it stands between others. */
  #spot: Point;
  /** It keeps the room that it had, also where another device has its tools. */
  #was: Edges;
  /** The texts that it has to spare. */
  #spared: Neighbour[];
  /** The pens sink for what begins among them. Further lines are better seen above them, if there is room. */
  #isAmongPens = false;
  #last = { length: 0, height: 0, wordsWidth: 0 };

  constructor(label: Textbox, view: SceneView) {
    super(label, view);
    const { ownScale, ownWidth = 0, scaleX, minHeight, minScaleLimit } = label;
    const width = ownScale ? ownWidth : label.getScaledWidth();
    this.#own = { scale: ownScale ?? scaleX, width, minHeight: minHeight * scaleX, minScaleLimit };
    this.#neighbours = neighboursOf(label);
    this.#place = label.getPositionByOrigin("center", "top");
    this.#spot = this.#place.add(new Point(0, this.#lineHeight / 2));
    const isNew = !width && label.kivoraGetAllowsMovingWhileEditing();
    this.#was = isNew ? edgesAt(this.#place) : edgesOf(label);
    this.#spared = this.#textsAround();
    // What it covers in its full size it may go on covering.
    if (!isNew && scaleX >= this.#own.scale)
      this.#spared = this.#spared.filter((text) => !this.#covers(text));
  }

  /** Many write first, and drag the text to its place afterwards. */
  makeRoomElsewhere(): void {
    const { label } = this;
    // What fills a response frame begins where that does.
    this.#isDropped = !this.#own.width;
    if (this.#isDropped) {
      this.#place = this.#spot = label.getCenterPoint();
      this.#was = edgesAt(this.#place);
    }
    this.#spared = this.#textsAround();
    this.#last.length = 0;
    this.makeRoom();
    this.#isDropped = false;
    this.#place = label.getPositionByOrigin("center", "top");
  }

  override makeRoom(): void {
    const { label } = this;
    const { length } = label.text;
    // Most letters begin no new line.
    const isLonger = length > this.#last.length;
    if (!isLonger || label.height !== this.#last.height || this.#wordsWidth > this.#last.wordsWidth)
      this.#makeRoomNow();
    this.#last = { length, height: label.height, wordsWidth: this.#wordsWidth };
  }

  #makeRoomNow(): void {
    const { label } = this;
    const { scale, width } = this.#own;
    if (label.angle) {
      const least = LEAST_WIDTH * label.fontSize * label.scaleX;
      if (!width) this.#wrapWithin(Math.max(label.getScaledWidth(), least));
      super.makeRoom();
      return;
    }
    this.measureRoom();
    // A frame stands among others, and has room for as many words as its teacher wants.
    const isInFrame = this.#isInFrame;
    const ownShares = isInFrame ? SHARES : SHARES.slice(0, width ? 1 : 0);
    const endOfLine = 2 * this.#spot.y - this.#place.y;
    const places = endOfLine > this.room.br.y ? [false, true] : [false];
    const fitsWith = (share: number, lineWidth: number) =>
      places.some((isAmongPens) => {
        this.#isAmongPens = isAmongPens;
        return this.#fitsWith(share * scale, lineWidth);
      });
    const fits =
      ownShares.some((share) => fitsWith(share, width)) ||
      (!isInFrame && SHARES.some((share) => fitsWith(share, 0)));
    // With fewer words it gets its letters back, also the next time.
    if (label.scaleX < scale) label.set({ ownScale: scale, ownWidth: width });
    if (fits) return;
    const { left, top, right, bottom } = this.#page;
    this.view.viewport.bringIntoView([label], { tl: { x: left, y: top }, br: { x: right, y: bottom } });
  }

  /** Lays the text out with letters of a size, in lines of that width, or else as long as there is room for. */
  #fitsWith(scale: number, width: number): boolean {
    const { label } = this;
    label.set({ minScaleLimit: Math.min(this.#own.minScaleLimit, scale), scaleX: scale, scaleY: scale });
    if (width) {
      this.#wrapWithin(width);
      this.moveTo(this.#place);
    } else {
      this.#layOut(this.#lineHeight);
    }
    const { left, right, bottom } = edgesOf(label);
    const page = this.#page;
    const isOnPage = right - left <= page.right - page.left && bottom <= page.bottom;
    return isOnPage && !this.#spared.some((text) => this.#covers(text));
  }

  #layOut(height: number, last?: Span): void {
    const { x, y } = this.#place;
    const room = this.#findRoom(height);
    if (room.left !== last?.left || room.right !== last.right) this.#wrapWithin(room.right - room.left);
    const { x: width, y: newHeight } = this.label._getTransformedDimensions();
    // Further lines may stand beside something else.
    if (newHeight > 1.01 * height) {
      this.#layOut(newHeight, room);
      return;
    }
    const left = Math.max(Math.min(x - width / 2, room.right - width), room.left);
    const column = this.#spared.filter((text) => text.left < left + width && left < text.right);
    const above = column.filter(({ bottom }) => bottom <= this.#spot.y).map(({ letters }) => letters.bottom);
    const below = column.filter(({ top }) => top >= this.#spot.y).map(({ letters }) => letters.top);
    const lowest = Math.min(this.#page.bottom, ...below) - newHeight;
    const top = this.#isDropped
      ? Math.min(y - newHeight / 2, lowest)
      : Math.min(y, this.#page.bottom - newHeight);
    this.moveTo(new Point(left + width / 2, Math.max(top, this.#page.top, ...above)));
  }

  /** Between what stands beside lines of that height, and beside their question. */
  #findRoom(height: number): Span {
    const { x, y } = this.#place;
    const top = this.#isDropped ? y - height / 2 : y;
    const lines = { top, bottom: top + height };
    const reach = (LEAST_WIDTH * this.label.fontSize * this.label.scaleX) / 2;
    const question = this.#neighbours
      .filter(({ isQuestion, bottom }) => isQuestion && bottom <= this.#spot.y)
      .filter(({ left, right }) => left < x + reach && x - reach < right)
      .toSorted((one, other) => other.bottom - one.bottom)
      .slice(0, 1);
    let room = this.#roomBeside([lines, ...question]);
    if (room.right - room.left < 2 * reach) room = this.#roomBeside([lines]);
    // Whoever drops a short text wants it right there.
    const isTooNarrow = room.right - room.left < 2 * reach;
    const page = this.#page;
    const left =
      this.#isDropped || isTooNarrow
        ? Math.max(Math.min(x - reach, page.right - 2 * reach), page.left)
        : room.left;
    return {
      left: Math.min(left, room.left, this.#was.left),
      right: Math.max(left + 2 * reach, room.right, this.#was.right),
    };
  }

  #roomBeside(rows: Pick<Edges, "top" | "bottom">[]): Span {
    const { x } = this.#place;
    const page = this.#page;
    const others = this.#neighbours.filter(({ letters }) =>
      rows.some((row) => letters.top < row.bottom && row.top < letters.bottom),
    );
    return {
      left: Math.max(page.left, ...others.map(({ right }) => right).filter((right) => right <= x)),
      right: Math.min(page.right, ...others.map(({ left }) => left).filter((left) => left >= x)),
    };
  }

  #wrapWithin(most: number): void {
    const { label } = this;
    const { width, minHeight } = this.#own;
    const padding = 2 * label.minHorizontalTextPadding;
    label.set({
      width: (most / label.scaleX - label.strokeWidth - padding) / TO_SPARE + padding,
      minHeight: minHeight / label.scaleX,
      splitByGrapheme: SPACELESS.test(label.text),
    });
    label.set({ width: Math.max(this.#wordsWidth, width / label.scaleX - label.strokeWidth) });
  }

  get #wordsWidth(): number {
    const { label } = this;
    return label.calcTextWidth() * TO_SPARE + 2 * label.minHorizontalTextPadding;
  }

  get #lineHeight(): number {
    const { label } = this;
    const padding = 2 * label.minVerticalTextPadding + label.strokeWidth;
    return (label.getHeightOfLine(0) / label.lineHeight + padding) * label.scaleY;
  }

  /** Between the page's edges and the tools. */
  get #page(): Edges {
    const { tl, br } = this.room;
    const { x, y } = this.#spot;
    const page = this.view.viewport.getSheetAt(this.#spot);
    // Whoever writes beyond the page wants it there.
    const isOnPage = Math.abs(x) < page.right && Math.abs(y) < page.bottom;
    const end = isOnPage ? page : { left: tl.x, top: tl.y, right: br.x, bottom: br.y };
    const isAmongPens = this.#isAmongPens || this.label.textLines.length === 1;
    return {
      left: Math.min(Math.max(end.left, tl.x), this.#was.left),
      top: Math.min(Math.max(end.top, tl.y), this.#was.top),
      right: Math.max(Math.min(end.right, br.x), this.#was.right),
      bottom: Math.max(isAmongPens ? end.bottom : Math.min(end.bottom, br.y), this.#was.bottom),
    };
  }

  /** Whoever writes on a text wants that, and what fills a response frame can't get out of the way of what stands above. */
  #textsAround(): Neighbour[] {
    const { x, y } = this.#spot;
    const isInFrame = this.#isInFrame;
    return this.#neighbours.filter(
      ({ isText, left, top, right, bottom }) =>
        isText && !(left < x && x < right && top < y && (isInFrame || y < bottom)),
    );
  }

  #covers({ letters: other }: Neighbour): boolean {
    const { label } = this;
    const box = edgesOf(label);
    const touch = MAY_TOUCH * this.#lineHeight;
    const beside = this.#isInFrame ? label.minHorizontalTextPadding * label.scaleX : touch;
    const left = Math.max(box.left + beside, other.left);
    const right = Math.min(box.right - beside, other.right);
    const top = Math.max(box.top + touch, other.top);
    const bottom = Math.min(box.bottom - touch, other.bottom);
    if (left >= right || top >= bottom) return false;
    // A response frame may lie over others with the room that it has for words. Saving rounds a little.
    const { x, y } = this.#place;
    const { width, minHeight } = this.#own;
    const isWithinFrame = x - width / 2 <= left && right <= x + width / 2 && bottom <= y + minHeight + 1;
    return !(this.#isInFrame && isWithinFrame);
  }

  get #isInFrame(): boolean {
    return Boolean(this.label.createdFromShortcutToolTypes?.length);
  }
}

const edgesAt = ({ x, y }: Point): Edges => ({ left: x, top: y, right: x, bottom: y });

function edgesOf(object: FabricObject): Edges {
  const { left, top, width, height } = boxAround([object]);
  return { left, top, right: left + width, bottom: top + height };
}

/** The edges of its box, without the air above and below its letters. */
function lettersOf(answer: Textbox): Edges {
  const { top, bottom, ...sides } = edgesOf(answer);
  const { text, fontSize, scaleY, minVerticalTextPadding: padding, _fontSizeFraction: tail } = answer;
  const context = answer.canvas!.getContext();
  context.save();
  answer._setTextStyles(context);
  const { actualBoundingBoxAscent: ascent, actualBoundingBoxDescent: descent } = context.measureText(text);
  context.restore();
  const line = answer.getHeightOfLine(0) / answer.lineHeight;
  const above = padding + (1 - tail) * line - ascent;
  const below = Math.max(padding + tail * line - descent, AIR_BELOW * fontSize);
  return { ...sides, top: top + above * scaleY, bottom: bottom - below * scaleY };
}

function neighboursOf(label: Textbox): Neighbour[] {
  const others = label
    .canvas!.getObjects()
    .filter((object) => object !== label && !object.kivoraImplicitBounds);
  return others.map((object) => {
    const isToRead = [isLabel, isResponseFrame, isQuestionWidget, isQuestionDropZone].some((is) =>
      is(object),
    );
    const isQuestion = isLabel(object) && !isAnswer(object);
    const edges = edgesOf(object);
    const letters = isLabel(object) && !isQuestion ? lettersOf(object as Textbox) : edges;
    return { ...edges, isText: isToRead || isAnswer(object), isQuestion, letters };
  });
}
