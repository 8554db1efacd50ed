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
}

export const SUBMENU_WIDTHS = { small: 140, medium: 170, large: 205 };
export const MAIN_MENU_WIDTH = 140;

/** Between the anchor and the menu, so that the object beside it can be seen. */
export const MENU_DISTANCE = 100;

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
  const reach = MENU_DISTANCE + width;
  const fitsBelow = y + menuHeight < area.y + area.height;
  const fitsAbove = y - menuHeight > area.y;
  const fitsRight = x + reach < area.x + area.width;
  const fitsLeft = x - reach > area.x;
  return {
    vertical: fitsBelow ? DropMode.DOWN : fitsAbove ? DropMode.UP : DropMode.CENTER,
    horizontal: fitsRight ? DropMode.RIGHT : fitsLeft ? DropMode.LEFT : DropMode.CENTER,
  };
}

/** The middle of a panel that opens in the menu's place, between the edges of the canvas. */
export function getPanelCenter(
  x: number,
  horizontal: DropModes["horizontal"],
  panelWidth: number,
  canvasWidth: number,
): number {
  const center = {
    [DropMode.RIGHT]: x + MENU_DISTANCE,
    [DropMode.LEFT]: x - MENU_DISTANCE,
    [DropMode.CENTER]: canvasWidth / 2,
  }[horizontal];
  return Math.max(Math.min(center, canvasWidth - panelWidth / 2), panelWidth / 2);
}
