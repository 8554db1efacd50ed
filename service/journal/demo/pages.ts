/*
 * Turns sample drawings and pictures into the canvas objects and hotspots that are stored with a
 * page. canvasOf and canvasOfPicture build a list of objects and wrap it with page, while
 * hotspotsOf describes the labels again as areas to press. Objects are placed from the middle of
 * the page, hotspots from its top left corner. widthOf and linkOf serve both, which keeps a label
 * and its hotspot in agreement.
 */
import type { CompositeImageMap, HotspotAction } from "../../../src/core/records/item";
import type { Stroke } from "./crayon";
import type { Drawing, Label } from "./drawings";

export const PAGE_SIZE = { width: 800, height: 600 };
/** Of the pictures of drawings that lie beside this code. */
export const PICTURE_PIXELS = { width: 1200, height: 900 };

/**
 * Makes left and top name the middle of an object instead of its corner.
 */
const CENTRED = { originX: "center", originY: "center" };
const LABEL_HEIGHT = 48;
const round = (value: number) => Math.round(value * 10) / 10;

/** A drawing as the editor saves a page: the strokes in one layer, and the labels above it. */
export function canvasOf(
  { crayon, labels = [], background = "#ffffff" }: Drawing,
  sound?: string,
): { objects: object[] } {
  const layer = {
    type: "group",
    kivoraGroupType: "drawing",
    erasable: true,
    evented: false,
    ...CENTRED,
    left: 0,
    top: 0,
    ...PAGE_SIZE,
    strokeWidth: 0,
    objects: crayon.strokes.map(pathOf),
  };
  return page([layer, ...labels.map((label) => labelOf(label, sound))], background);
}

/** A page that is filled by a picture, as the editor makes it of a photo. */
export function canvasOfPicture(
  src_S3id: string,
  pixels: { width: number; height: number },
): { objects: object[] } {
  // A picture of 1200 by 900 is scaled by 2/3 to 800 by 600. Only the widths are compared, so one
  // of other proportions would not fit the height.
  const scale = PAGE_SIZE.width / pixels.width;
  return page([
    {
      type: "image",
      src_S3id,
      ...CENTRED,
      left: 0,
      top: 0,
      ...pixels,
      scaleX: scale,
      scaleY: scale,
      kivoraLockStatus: "locked",
      minScaleLimit: 0.05,
    },
  ]);
}

function page(objects: object[], background = "#ffffff") {
  return { ...PAGE_SIZE, background, backgroundColor: background, kivoraPageSettings: {}, objects };
}

/** Through the middle between any two points, as the pens draw. */
function pathOf({ points, color, width }: Stroke): object {
  // Points (0, 0), (10, 0), (10, 10) give M 0 0, Q 10 0 10 5, Q 10 10 10 10. The last point has no
  // next one and is its own end. A single point gives a bare M, and a stroke without points throws
  // here.
  const [first, ...rest] = points as [number, number][];
  const path: (string | number)[][] = [["M", ...first!.map(round)]];
  for (const [index, [x, y]] of rest.entries()) {
    const [nextX, nextY] = rest[index + 1] ?? [x, y];
    path.push(["Q", round(x), round(y), round((x + nextX) / 2), round((y + nextY) / 2)]);
  }
  return {
    type: "path",
    path,
    stroke: color,
    strokeWidth: width,
    fill: null,
    erasable: true,
    ...CENTRED,
    strokeLineCap: "round",
    strokeLineJoin: "round",
    strokeMiterLimit: 10,
  };
}

/**
 * Estimated from the number of characters: "Sun" is 3 * 13 + 60 = 99 wide, or 59 when plain.
 */
function widthOf({ text, isPlain }: Label): number {
  return text.length * 13 + (isPlain ? 20 : 60);
}

function labelOf(label: Label, sound?: string): object {
  const { text, x, y, color = "#0a43c2", isPlain, link, hasSound } = label;
  return {
    type: "textbox",
    text,
    left: x,
    top: y,
    ...CENTRED,
    kivoraTextboxIsModified: true,
    width: widthOf(label),
    fontSize: 24,
    fontFamily: "Poppins",
    fontWeight: "700",
    textAlign: "center",
    fill: color,
    strokeWidth: 0,
    erasable: false,
    minHorizontalTextPadding: isPlain ? 2 : 20,
    minVerticalTextPadding: 10,
    ...(!isPlain && {
      backgroundColor: "rgba(255, 255, 255, 0.8)",
      textboxBorderColor: color,
      textboxBorderWidth: 4,
      textboxBorderRadius: 8,
    }),
    ...(link && { kivoraLink: linkOf(link) }),
    ...(hasSound && { audioSrc_S3id: sound }),
  };
}

function linkOf({ title, url }: NonNullable<Label["link"]>) {
  return { type: "external" as const, destination: url, externalLinkDetails: { title, url } };
}

/** The labels that do something, where they lie on the page's picture. */
export function hotspotsOf({ labels = [] }: Drawing, sound: string): CompositeImageMap {
  return labels.flatMap((label) => {
    const actions: HotspotAction[] = [];
    if (label.link) actions.push({ action: "link", payload: linkOf(label.link) });
    if (label.hasSound) actions.push({ action: "audio", payload: { audioSrc_S3id: sound } });
    // "Listen" at (0, 200), 138 wide, has its middle at (400, 500), so its area runs from 331 to
    // 469 across and from 476 to 524 down.
    const [x, y] = [label.x + PAGE_SIZE.width / 2, label.y + PAGE_SIZE.height / 2];
    const [left, right] = [x - widthOf(label) / 2, x + widthOf(label) / 2];
    const [top, bottom] = [y - LABEL_HEIGHT / 2, y + LABEL_HEIGHT / 2];
    const coords = {
      tl: { x: left, y: top },
      tr: { x: right, y: top },
      bl: { x: left, y: bottom },
      br: { x: right, y: bottom },
    };
    // For a label that does nothing the empty list adds no hotspot, as flatMap flattens it away.
    return actions.length ? [{ actions, coords, angle: 0 }] : [];
  });
}
