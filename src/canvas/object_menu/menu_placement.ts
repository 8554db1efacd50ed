import type { FabricObject, XY } from "fabric";
import type { Flags } from "../../core/flags/flags";
import { isRotateControlProtruding, ROTATE_CONTROL_SIZE, ROTATING_POINT_OFFSET } from "../scene/controls";
import type { RelativeCoords } from "../scene/geometry_utils";
import { getCanUseInfiniteClone } from "../scene/infinite_clone";
import { getMidHandlePosition, getSortedSides, type Area, type Side } from "../scene/object_geometry";
import { ContextMenuMode } from "../scene/context_menu_mode";
import type { SceneCanvas } from "../scene/scene_canvas";
import type { SceneInputs } from "../scene/scene_inputs";
import { BUTTON_SIZES } from "../styles/tool_button_styles";

/** Where the button of an object's menu stands, in pixels of the canvas. */
export interface MenuAnchor extends XY {
  /** Radians, when it stands beside one of the object's sides. */
  angle?: number;
  side?: Side["side"];
}

/** What opens in these modes is high. */
const TALL_MENU_MODES: ContextMenuMode[] = [
  ContextMenuMode.LINK_INSERT,
  ContextMenuMode.AUDIO_OPEN,
  ContextMenuMode.INSTRUCTIONS_OPEN,
];
const TALL_MENU_ROOM = 400;
const BUTTON_ROOM = BUTTON_SIZES.OBJECT.large;
const GAP = 5;

/** Pixels from the top of the page to the middle of the button that turns its picture. */
export const TURN_BUTTON_TOP = 30;
/** From the upper left corner of a worksheet to the middle of each button. */
const SHEET_BUTTONS = { x: 16, turn: TURN_BUTTON_TOP, menu: 70 };

interface MenuSurroundings {
  coords: RelativeCoords;
  isFitToCanvas: boolean;
  /** Where the menu of a worksheet's picture is in nobody's way. */
  besideLines?: XY;
  /** Where a menu may stand. */
  area: Area | undefined;
  mode: ContextMenuMode;
  isTemplateFlow: boolean;
  flags: Flags;
}

/** Nothing for an object that has no menu. */
export function getContextMenuPosition(
  object: FabricObject,
  { coords, isFitToCanvas, besideLines, area, mode, isTemplateFlow, flags }: MenuSurroundings,
): MenuAnchor | undefined {
  if (!area) return undefined;
  const isCloneSource =
    object.infiniteClone && getCanUseInfiniteClone(flags.value("canvas-object-infinite-clone"));
  if (isCloneSource && !isTemplateFlow) return undefined;
  const beside = isFitToCanvas ? besideLines : placeBesideObject(coords, object, area);
  return beside ?? placeUnderObject(coords, area, mode);
}

/**
 * Where the buttons of a worksheet's locked picture lie on none of its lines: in the corner of the page. An upright sheet has
 * a margin there, and keeps them there while somebody turns it on and on. A wide photo has none if it reaches that far, and
 * its first line would begin under them.
 */
export function placeBesideLines(
  scene: SceneCanvas,
  { freeCanvasDimensions: area, isMapShown }: SceneInputs,
): { turn: XY; menu: XY } | undefined {
  const { selection, editing, view } = scene;
  // Only with the map is less than the whole page shown.
  if (!area || isMapShown || !scene.isWorksheet || !editing.canRotateBackground) return undefined;
  const picture = selection.activeObject!;
  const { left, top, width, height } = picture.getBoundingRect();
  const isUpright = height > width || picture.height > picture.width;
  const x = area.x + SHEET_BUTTONS.x;
  const turn = { x, y: area.y + SHEET_BUTTONS.turn };
  const menu = { x, y: area.y + SHEET_BUTTONS.menu };
  const end = view.viewport.toPage({ x: x + BUTTON_ROOM / 2, y: menu.y + BUTTON_ROOM / 2 });
  return isUpright || left > end.x || top > end.y ? { turn, menu } : undefined;
}

/** The lowest side that has room. */
function placeBesideObject(coords: RelativeCoords, object: FabricObject, area: Area): MenuAnchor | undefined {
  for (const { p1, p2, side } of getSortedSides(coords, ({ mid }) => -mid.y)) {
    const isTaken = side === "top" && isRotateControlProtruding(object);
    const distance = ROTATING_POINT_OFFSET + (isTaken ? GAP + ROTATE_CONTROL_SIZE : 0);
    const anchor = getMidHandlePosition(p1, p2, distance);
    const isInside =
      anchor.x >= area.x &&
      anchor.x <= area.x + area.width &&
      anchor.y >= area.y &&
      anchor.y <= area.y + area.height;
    if (isInside) return { ...anchor, side };
  }
  return undefined;
}

function placeUnderObject(coords: RelativeCoords, area: Area, mode: ContextMenuMode): MenuAnchor {
  const { tl, tr, bl, br, mt, mb, ml, mr } = coords;
  const points = [tl, tr, bl, br, mt, mb, ml, mr];
  const top = Math.min(...points.map(({ y }) => y));
  const bottom = Math.max(...points.map(({ y }) => y));
  // Lower points pull it more, so that it stands below the lowest corner of a turned object.
  const weights = points.map(({ y }) => (bottom > top ? (y - top) / (bottom - top) : 1));
  const total = weights.reduce((sum, weight) => sum + weight, 0);
  const x = points.reduce((sum, point, index) => sum + point.x * weights[index], 0) / total;
  const room = TALL_MENU_MODES.includes(mode) ? TALL_MENU_ROOM : BUTTON_ROOM;
  return {
    x: clamp(x, area.x + BUTTON_ROOM, area.x + area.width - BUTTON_ROOM),
    y: clamp(bottom + ROTATING_POINT_OFFSET, area.y + BUTTON_ROOM, area.y + area.height - room),
  };
}

function clamp(value: number, least: number, most: number): number {
  return Math.min(Math.max(value, least), most);
}
