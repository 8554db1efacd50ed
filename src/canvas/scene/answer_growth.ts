import type { FabricObject, Point, Textbox } from "fabric";
import { isLabel, isResponseFrame } from "../objects/object_types";
import type { OwnShape } from "../page_format/object_properties";
import { isQuestionDropZone, isQuestionWidget } from "../questions/question_object_types";
import { findRoom, type Edges, type Neighbour } from "./answer_room";
import { LabelGrowth, READABLE, SPACELESS, SPARING } from "./label_growth";
import { boxAround } from "./object_geometry";

/** A share of the page's height. Letters are as small on laptops, where most worksheets are made, when they have spared others. */
const SMALLEST = 1 / 24;

/**
 * On a worksheet a text has the room between what stands above it and what stands below it, and the page stays as large as it
 * is. A text that needs more gets wider, and then its letters get smaller. What doesn't fit even so covers what stands below.
 */
export class AnswerGrowth extends LabelGrowth {
  readonly #first = { width: this.label.width, height: this.label.height };
  /** The middle of its upper edge before it made room. */
  #place: Point | undefined;
  /** By which it stands between others: that of its first line, unless somebody has dropped it. */
  #line: number | undefined;
  #last = { length: 0, width: 0, height: 0 };

  /** Many write first, and drag the text to its place afterwards. There it gets its own letters back. */
  makeRoomElsewhere(): void {
    const { label } = this;
    // What was dropped into a response frame has the size of that from now on.
    const own = label.beforeGrowth ?? { shape: shapeOf(label), height: label.minHeight };
    label.beforeGrowth = { ...own, moved: { x: 0, y: 0 } };
    // Dropped between two questions, a high text begins above the first of them.
    this.#line = label.getPositionByOrigin("center", "top").y + label.getScaledHeight() / 3;
    this.makeRoom();
  }

  override makeRoom(): void {
    const { label } = this;
    const { length, width, height } = this.#last;
    // Most letters begin no new line.
    const isLonger = label.text.length > length;
    if (!isLonger || label.width !== width || label.height !== height) this.#makeRoomNow();
    this.#last = { length: label.text.length, width: label.width, height: label.height };
  }

  #makeRoomNow(): void {
    const { label } = this;
    const neighbours = this.#neighbours;
    // On a photo of a worksheet nobody knows where its questions are, and what somebody has turned lies there on purpose.
    if (label.angle || !neighbours.some(({ isText }) => isText)) {
      super.makeRoom();
      return;
    }
    this.measureRoom();
    this.#place ??= this.#findPlace();
    const own = label.beforeGrowth!;
    label.set({ ...own.shape, splitByGrapheme: SPACELESS.test(label.text) });
    this.moveTo(this.#place);
    this.#growBetween(neighbours);
    const { x, y } = label.getPositionByOrigin("center", "top").subtract(this.#place);
    label.beforeGrowth = { ...own, moved: { x, y } };
  }

  #findPlace(): Point {
    const { label } = this;
    // Chinese that comes in one piece has made it wider already.
    if (SPACELESS.test(label.text) && label.getMinWidth() >= label.width)
      label.set({ splitByGrapheme: true, width: this.#first.width });
    const place = label.getPositionByOrigin("center", "top");
    if (!label.beforeGrowth) {
      const height = Math.max(this.#first.height, label.minHeight);
      label.beforeGrowth = { shape: shapeOf(label), height, moved: { x: 0, y: 0 } };
      // What is pasted into a response frame has grown to both sides.
      if (label.originY === "center") place.y += ((label.height - height) * label.scaleY) / 2;
    }
    this.#line ??= place.y + (label.minVerticalTextPadding + label.getHeightOfLine(0) / 2) * label.scaleY;
    return place.subtract(label.beforeGrowth.moved);
  }

  #growBetween(neighbours: Neighbour[]): void {
    const { label, view } = this;
    const { tl, br } = this.room;
    const line = this.#line!;
    const page = view.viewport.getVirtualDimensions();
    const own = edgesOf(label);
    const middle = (own.left + own.right) / 2;
    // Whoever writes beyond the page wants it there.
    const isOnPage = Math.abs(middle) < page.right && Math.abs(line) < page.bottom;
    const end: Edges = isOnPage ? page : { left: tl.x, top: tl.y, right: br.x, bottom: br.y };
    // What is no higher than it was may stay where somebody has put it.
    if (label.height <= label.beforeGrowth!.height) {
      this.#narrowTo(end, label.getScaledWidth());
      this.#bringInto(end);
      return;
    }
    const room = findRoom(own, line, neighbours, {
      left: Math.max(end.left, Math.min(tl.x, middle)),
      top: Math.max(end.top, tl.y),
      right: Math.min(end.right, Math.max(br.x, middle)),
      bottom: Math.min(end.bottom, br.y),
    });
    const isTooLarge =
      own.bottom - own.top > room.bottom - room.top || own.right - own.left > room.right - room.left;
    if (isTooLarge) this.#fitBetween(room);
    this.#narrowTo(room, own.right - own.left);
    const height = label.getScaledHeight();
    const bottom = Math.min(Math.max(room.bottom, room.top + height), br.y);
    this.#bringInto({ ...room, top: Math.max(Math.min(room.top, bottom - height), tl.y), bottom });
  }

  #fitBetween({ left, top, right, bottom }: Edges): void {
    const { label, room, view } = this;
    const page = view.viewport.getVirtualDimensions();
    const letters = label.fontSize * label.scaleY;
    const smallest = Math.max(READABLE / this.zoom, Math.min(SPARING * letters, SMALLEST * page.height));
    label.set({ minHeight: 0, width: (right - left) / label.scaleX - label.strokeWidth });
    this.shrinkTo(bottom - top, smallest / letters);
    this.shrinkTo(room.br.y - room.tl.y);
  }

  /** Beside its words it gives way rather than leave the arrow that it belongs to. */
  #narrowTo({ left, right }: Edges, ownWidth: number): void {
    const { label } = this;
    const { x } = this.#place!;
    const words = label.calcTextWidth() + 2 * (label.minHorizontalTextPadding + label.strokeWidth);
    const around = 2 * Math.min(x - left, right - x);
    const width = Math.min(Math.max(words * label.scaleX, Math.min(ownWidth, around)), right - left);
    if (width < label.getScaledWidth()) label.set({ width: width / label.scaleX - label.strokeWidth });
    this.moveTo(this.#place!);
  }

  #bringInto({ left, top, right, bottom }: Edges): void {
    const room = { tl: { x: left, y: top }, br: { x: right, y: bottom } };
    this.view.viewport.bringIntoView([this.label], room);
  }

  get #neighbours(): Neighbour[] {
    const objects = this.label.canvas!.getObjects();
    return objects
      .filter((object) => object !== this.label && !object.kivoraImplicitBounds)
      .map((object) => ({ ...edgesOf(object), isText: isText(object) }));
  }
}

function shapeOf({ width, minHeight, minScaleLimit, scaleX, scaleY }: Textbox): OwnShape {
  return { width, minHeight, minScaleLimit, scaleX, scaleY };
}

function edgesOf(object: FabricObject): Edges {
  const { left, top, width, height } = boxAround([object]);
  return { left, top, right: left + width, bottom: top + height };
}

function isText(object: FabricObject): boolean {
  const isAnswer = Boolean(object.createdFromShortcutToolTypes?.length);
  return (
    isAnswer || [isLabel, isResponseFrame, isQuestionWidget, isQuestionDropZone].some((isIt) => isIt(object))
  );
}
