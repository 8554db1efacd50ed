import { withPicture } from "../files/pictures";
import { isScalable } from "../files/file_types";
import { pathOf } from "../files/stored_files";
import { numberOf, recordsIn, textOf } from "../http/json_values";
import type { Service } from "../service";

type SavedObject = Record<string, unknown>;

/** Where somebody has laid a bar over a name, a picture or a filled shape, nobody sees what is beneath. */
interface Cover {
  /** Its place in the stack. */
  index: number;
  box: Box;
  /** Of a picture that may be see-through: how opaque it is, by its columns and rows. */
  opacity?: () => Promise<Uint8Array>;
}

/** What is looked at of a text or picture, and of the cover above it. */
const [COLUMNS, ROWS] = [16, 6];
const GRID = 32;
const OPAQUE = 230;
/** Others would wait for a page with thousands. */
const MOST_COVERS = 100;

/** Tells how much of an object lies beneath others, from 0 to 1. */
export function readCovers(
  service: Service,
  objects: SavedObject[],
): (object: SavedObject, index: number) => Promise<number> {
  const covers = objects
    .flatMap((object, index) => coverOf(service, object, index) ?? [])
    .slice(-MOST_COVERS);
  return async (object, index) => {
    const box = boxOf(object);
    const above = covers.filter((cover) => cover.index > index && mayTouch(cover.box, box));
    if (!above.length) return 0;
    let open = pointsOf(box);
    const all = open.length;
    for (const cover of above) {
      const within = open.map((point) => placeIn(cover.box, point));
      if (!within.some(isInside)) continue;
      const opacity = await cover.opacity?.();
      open = open.filter((_, number) => !hides(within[number]!, opacity));
    }
    return 1 - open.length / all;
  };
}

function coverOf(service: Service, object: SavedObject, index: number): Cover | undefined {
  if ((numberOf(object.opacity) ?? 1) < 1 || object.visible === false) return undefined;
  const box = boxOf(object);
  const file = textOf(object.src_S3id);
  if (object.type === "image" && file && isScalable(file) && !file.endsWith(".jpg")) {
    let opacity: Promise<Uint8Array> | undefined;
    return { index, box, opacity: () => (opacity ??= opacityOf(service, file)) };
  }
  return object.type === "image" || object.type === "kivoraVideo" || isFilled(object)
    ? { index, box }
    : undefined;
}

/** Stickers and borders are see-through in places. One that can't be read counts as such, too. */
function opacityOf(service: Service, file: string): Promise<Uint8Array> {
  return withPicture(pathOf(service, file), (picture) =>
    picture.resize(GRID, GRID, { fit: "fill" }).ensureAlpha().extractChannel("alpha").raw().toBuffer(),
  ).catch(() => new Uint8Array());
}

const FILLED = ["kivoraRoundedRect", "kivoraLine", "rect", "circle", "ellipse", "triangle", "polygon"];
/** Shapes that leave most of their place free. */
const THIN = ["curved-arrow", "curved-line", "add", "multiply", "divide", "equals", "treble", "bass"];

function isFilled(object: SavedObject): boolean {
  const { type, kivoraGroupType, kivoraShapeId, backgroundColor, fill } = object;
  if (type === "textbox") return isOpaque(backgroundColor);
  // Drawings are groups as well, and save a fill of their own.
  if (type === "group" && kivoraGroupType === "shape" && !THIN.includes(String(kivoraShapeId))) {
    return recordsIn(object.objects).some((part) => isOpaque(part.fill));
  }
  return FILLED.includes(String(type)) && isOpaque(fill);
}

function isOpaque(color: unknown): boolean {
  if (typeof color !== "string" || !color || color === "transparent") return false;
  const alpha = /^rgba\(.*,\s*([\d.]+)\s*\)$/.exec(color)?.[1];
  return Number(alpha ?? 1) >= 1;
}

/* Places */

type Point = readonly [x: number, y: number];

interface Box {
  /** The point by which it is placed, and around which it is turned. */
  at: Point;
  /** Where that lies within it, from 0 to 1. */
  origin: Point;
  size: Point;
  cos: number;
  sin: number;
}

const ORIGINS: Record<string, number> = { left: 0, top: 0, center: 0.5, right: 1, bottom: 1 };
/** A line has room above and below, so that thin ones can be caught. */
const LINE_MARGIN = 12;

function boxOf(object: SavedObject): Box {
  const read = (key: string, usual: number) => numberOf(object[key]) ?? usual;
  const originOf = (value: unknown) => numberOf(value) ?? ORIGINS[String(value)] ?? 0.5;
  const height = read("height", 0) - (object.type === "kivoraLine" ? 2 * LINE_MARGIN : 0);
  const angle = (read("angle", 0) * Math.PI) / 180;
  return {
    at: [read("left", 0), read("top", 0)],
    origin: [originOf(object.originX), originOf(object.originY)],
    size: [Math.abs(read("width", 0) * read("scaleX", 1)), Math.abs(height * read("scaleY", 1))],
    cos: Math.cos(angle),
    sin: Math.sin(angle),
  };
}

/** Spread evenly over the box. */
function pointsOf({ at, origin, size, cos, sin }: Box): Point[] {
  return Array.from({ length: COLUMNS * ROWS }, (_, number) => {
    const x = (((number % COLUMNS) + 0.5) / COLUMNS - origin[0]) * size[0];
    const y = ((Math.floor(number / COLUMNS) + 0.5) / ROWS - origin[1]) * size[1];
    return [at[0] + x * cos - y * sin, at[1] + x * sin + y * cos];
  });
}

/** From 0 to 1 in both directions, as far as it lies inside. */
function placeIn({ at, origin, size, cos, sin }: Box, [pageX, pageY]: Point): Point {
  const [x, y] = [pageX - at[0], pageY - at[1]];
  return [(x * cos + y * sin) / size[0] + origin[0], (y * cos - x * sin) / size[1] + origin[1]];
}

const isInside = ([x, y]: Point) => x >= 0 && x < 1 && y >= 0 && y < 1;

function hides(place: Point, opacity: Uint8Array | undefined): boolean {
  if (!isInside(place)) return false;
  const [column, row] = [Math.floor(place[0] * GRID), Math.floor(place[1] * GRID)];
  return !opacity || opacity[row * GRID + column]! >= OPAQUE;
}

/** Quickly, as a page may have thousands of texts. */
function mayTouch(a: Box, b: Box): boolean {
  const reach = Math.hypot(...a.size) + Math.hypot(...b.size);
  return Math.hypot(a.at[0] - b.at[0], a.at[1] - b.at[1]) <= reach;
}
