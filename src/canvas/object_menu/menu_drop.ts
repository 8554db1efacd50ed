import type { XY } from "fabric";
import { getBestVariantForSize, type SizeClass } from "../../design/layout/size_class";
import type { Area } from "../scene/object_geometry";

/** To which side of its anchor a menu opens. */
export const DropMode = {
  DOWN: "drop_down",
  UP: "drop_up",
  LEFT: "drop_left",
  RIGHT: "drop_right",
  CENTER: "drop_center",
} as const;

export interface DropModes {
  vertical: "drop_down" | "drop_up" | "drop_center";
  horizontal: "drop_left" | "drop_right" | "drop_center";
  /** Sideways from the anchor, so that the object above it can be seen. */
  distance: number;
}

const SUBMENU_WIDTHS = { small: 140, medium: 170, large: 205 };
export const MAIN_MENU_WIDTH = 140;

const MENU_DISTANCE = 100;

export function isSmallSize(size: SizeClass): boolean {
  return size === "xsmall" || size === "small";
}

export function getSubmenuWidth(size: SizeClass): number {
  return getBestVariantForSize(SUBMENU_WIDTHS, size)!;
}

export function getRowHeight(size: SizeClass): number {
  return isSmallSize(size) ? 33 : 54;
}

/** The first side with room for the menu and, where they stand side by side, for its submenu. */
export function getDropModes({ x, y }: XY, menuHeight: number, area: Area, size: SizeClass): DropModes {
  const submenu = getSubmenuWidth(size);
  const width = isSmallSize(size) ? Math.max(MAIN_MENU_WIDTH, submenu) : MAIN_MENU_WIDTH + submenu;
  const roomBelow = area.y + area.height - y;
  const roomAbove = y - area.y;
  const roomRight = area.x + area.width - x - width;
  const roomLeft = x - area.x - width;
  return {
    vertical: menuHeight < roomBelow ? DropMode.DOWN : menuHeight < roomAbove ? DropMode.UP : DropMode.CENTER,
    horizontal: roomRight > 0 ? DropMode.RIGHT : roomLeft > 0 ? DropMode.LEFT : DropMode.CENTER,
    distance: Math.min(MENU_DISTANCE, roomRight > 0 ? roomRight : roomLeft),
  };
}

/** The middle of a panel that opens in the menu's place, between the edges of the canvas. */
export function getPanelCenter(
  x: number,
  { horizontal, distance }: DropModes,
  panelWidth: number,
  canvasWidth: number,
): number {
  const center = {
    [DropMode.RIGHT]: x + distance,
    [DropMode.LEFT]: x - distance,
    [DropMode.CENTER]: canvasWidth / 2,
  }[horizontal];
  return Math.max(Math.min(center, canvasWidth - panelWidth / 2), panelWidth / 2);
}
