/*
 * Measures an object against the visible area and gives it a rectangle as clip where it sticks
 * out, or takes such rectangles away again before a move. Both ways read the rectangles that are
 * already in the object's clip group, and hand the outcome to one function that swaps them. Sizes
 * alone are enough to compare, because view and clips are taken to be centred on 0, 0.
 */
import { Rect, util, type Canvas, type FabricObject, type TBBox } from "fabric";
import { isDrawingLayer } from "../objects/object_types";
import { KIVORA_GROUP_TYPE } from "../page_format/group_types";
import { clipGroupOf, makeClipGroup } from "./clip_group";

/** The side of a clip that doesn't cut in its direction. */
const UNCLIPPED_SIDE = 20000;

/** Cuts objects off at the edges of the page, on the canvas and in what is saved. Works while the whole page is shown. */
export class ViewportClipManager {
  constructor(private readonly canvas: Canvas) {}

  clipObjectToBounds(clipped: FabricObject): void {
    const object = clipped.group && isDrawingLayer(clipped.group) ? clipped.group : clipped;
    const clips = pageClipsOf(object);
    const viewport = this.#viewportBounds();
    // Older clips count too, so a larger view doesn't bring back what a smaller one cut off.
    let width = Math.min(UNCLIPPED_SIDE, viewport.width, ...clips.map((clip) => clip.width));
    let height = Math.min(UNCLIPPED_SIDE, viewport.height, ...clips.map((clip) => clip.height));
    const bounds = object.getBoundingRect();
    // In a view 1400 wide, an object from 600 to 800 passes the edge at 700 and keeps the cut at
    // 1400; one from 500 to 700 needs none in this direction.
    if (isWithin(bounds.left, bounds.width, width)) width = UNCLIPPED_SIDE;
    if (isWithin(bounds.top, bounds.height, height)) height = UNCLIPPED_SIDE;

    object.kivoraIsUnclipped = false;
    const isNeeded = width < UNCLIPPED_SIDE || height < UNCLIPPED_SIDE;
    if (!isNeeded && !clips.length) return;
    // For an object that sticks out both ways, clips of 1000 by 20000 and 20000 by 500 ask for
    // 1000 by 500. Neither gives that, so a new one replaces both.
    const fitting = clips.find((clip) => clip.width - 0.01 <= width && clip.height - 0.01 <= height);
    replaceClips(object, clips, isNeeded ? (fitting ?? makePageClip(width, height)) : undefined);
  }

  /** Before a drag: takes out the clips that cut nothing, and would cut where the object goes. */
  unclipObjectFromBounds(object: FabricObject): void {
    object.kivoraIsUnclipped = true;
    const bounds = object.getBoundingRect();
    const viewport = this.#viewportBounds();
    const useless = pageClipsOf(object).filter(
      ({ width, height }) =>
        (width >= viewport.width - 2 || isWithin(bounds.left, bounds.width, width)) &&
        (height >= viewport.height - 2 || isWithin(bounds.top, bounds.height, height)),
    );
    if (useless.length) replaceClips(object, useless);
  }

  #viewportBounds(): TBBox {
    return util.makeBoundingBoxFromPoints(Object.values(this.canvas.vptCoords));
  }
}

function isWithin(start: number, length: number, side: number): boolean {
  return start >= -side / 2 && start + length <= side / 2;
}

function pageClipsOf(object: FabricObject): FabricObject[] {
  return clipGroupOf(object)?.getObjects().filter(isPageClip) ?? [];
}

function isPageClip({ type, absolutePositioned, originX, originY, left, top }: FabricObject): boolean {
  const isCentred = originX === "center" && originY === "center" && left === 0 && top === 0;
  return type === "rect" && absolutePositioned && isCentred;
}

/**
 * Must have all that isPageClip looks for, or later calls couldn't find the clip to replace it.
 */
function makePageClip(width: number, height: number): Rect {
  return new Rect({
    absolutePositioned: true,
    originX: "center",
    originY: "center",
    left: 0,
    top: 0,
    width,
    height,
    strokeWidth: 0,
    fill: "#000000",
    objectCaching: false,
  });
}

function replaceClips(object: FabricObject, old: FabricObject[], clip?: FabricObject): void {
  const group = clipGroupOf(object);
  // Removal comes first because the clip to add may be one of the old ones.
  group?.remove(...old);
  if (group && clip) group.add(clip);
  const clipPath = group ?? (clip && makeClipGroup(KIVORA_GROUP_TYPE.VIEWPORT_CLIPPING, clip));
  // The group may be the same one as before, which fabric doesn't take for a change; dirty makes
  // it draw the object again.
  object.set({ clipPath: clipPath?.isEmpty() ? undefined : clipPath, dirty: true });
}
