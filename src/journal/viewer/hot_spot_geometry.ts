import { geometryUtils } from "../../canvas";
import type { CompositeImageHotspot } from "../../core/records/item";
import { getBestVariantForSize, type SizeClass } from "../../design/layout/size_class";
import type { FittedImage } from "./fit_image";

const { addComponentVectors, averagePosition, getLength, getRotationalRelativeCoords, getXYComponents } =
  geometryUtils;

interface Point {
  x: number;
  y: number;
}

/** A turned object on the page's picture, in pixels of the screen. */
export interface HotSpotBox {
  /** Its middle. */
  x: number;
  y: number;
  width: number;
  height: number;
  angle: number;
}

/** The voice player beside its button. */
export const VOICE_PLAYER_WIDTH = 145;
/** What a player or card reaches beyond the middle of its button. */
const OVERLAP = 5;
/** An object that nearly fills the width has no room beside it. */
const FULL_WIDTH_MARGIN = 50;

export const getButtonSize = (size: SizeClass): number =>
  getBestVariantForSize({ small: 22, medium: 26, large: 30 }, size)!;

/** An object that lies on its side has the same box as one that stands. */
export function foldAngle(angle: number): number {
  const rest = angle % 90;
  if (rest < -45) return rest + 90;
  return rest > 45 ? rest - 90 : rest;
}

export function getHotSpotBox({ coords, angle }: CompositeImageHotspot, scale: number): HotSpotBox {
  const { tl, tr, bl, br } = getRotationalRelativeCoords(coords, angle);
  const middle = averagePosition([tl, br]);
  return {
    x: middle.x * scale,
    y: middle.y * scale,
    width: getLength(tl, tr) * scale,
    height: getLength(tl, bl) * scale,
    angle: foldAngle(angle),
  };
}

/** A film keeps the way in which its object was turned. */
export function getVideoBox({ coords: { tl, tr, bl, br }, angle }: CompositeImageHotspot, scale: number) {
  const middle = averagePosition([tl, br]);
  const [width, height] = [getLength(tl, tr) * scale, getLength(tl, bl) * scale];
  return { x: middle.x * scale, y: middle.y * scale, width, height, angle } satisfies HotSpotBox;
}

export interface ButtonPlace extends Point {
  /** Its player or card lies to the left of it. */
  opensLeft: boolean;
}

/**
 * Where the round buttons of an object stand: outside at its left, else at its right, and inside where there is no room
 * on either side. The voice takes the last place and the link the one before.
 */
export function placeButtons(
  { coords, angle }: CompositeImageHotspot,
  { scale, width: viewWidth, imageWidth }: FittedImage,
  /** How many there are, how large, and how wide what opens beside them. */
  { count, size, openWidth }: { count: number; size: number; openWidth: number },
): ButtonPlace[] {
  const { bl, ml, mr } = getRotationalRelativeCoords(coords, angle);
  const tilt = foldAngle(angle);
  const margin = (viewWidth - imageWidth) / 2;
  const at = (point: Point, ...moves: [distance: number, direction: number][]): Point =>
    addComponentVectors([
      { x: point.x * scale, y: point.y * scale },
      ...moves.map(([distance, direction]) => getXYComponents(distance, direction)),
    ]);
  const withSide = (opensLeft: (x: number) => boolean) => (place: Point) => ({
    ...place,
    opensLeft: opensLeft(place.x + margin),
  });

  const isFullWidth = Math.abs(tilt) < 5 && scale * (mr.x - ml.x) >= imageWidth - FULL_WIDTH_MARGIN;
  if (isFullWidth) {
    const inside = size / 2 + 30;
    return [0, (-4 * size) / 3]
      .slice(0, count)
      .map((offset) => at(bl, [offset, tilt + 90], [inside, tilt], [-inside, tilt + 90]))
      .map(withSide((x) => x > openWidth - size / 2));
  }

  const offsets = count === 1 ? [0] : [(2 * size) / 3, (-2 * size) / 3];
  const beside = (side: Point, distance: number) =>
    offsets.map((offset) => at(side, [offset, tilt + 90], [distance, tilt]));
  let places = beside(ml, (-2 * size) / 3).map(withSide((x) => x > openWidth - size / 2));
  if (places.some(({ x }) => x + margin < size / 2)) {
    places = beside(mr, (2 * size) / 3).map(withSide((x) => x > viewWidth - (openWidth - size / 2)));
  }
  if (places.some(({ x }) => x + margin > viewWidth - size)) {
    places = beside(ml, (2 * size) / 3).map(withSide(() => false));
  }
  return places;
}

/** The left edge of what opens beside a button. */
export function leftOfOpened({ x, opensLeft }: ButtonPlace, buttonSize: number, width: number): number {
  const reach = buttonSize / 2 + OVERLAP;
  return opensLeft ? x - width + reach : x - reach;
}
