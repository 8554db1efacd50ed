/*
 * The button's bottom right with the menu's top right hangs the menu below, right edges in line.
 */
import type { PopoverOrigin } from "../core/menu";

export const POPOVER_ORIGIN_TOP_LEFT: PopoverOrigin = { vertical: "top", horizontal: "left" };
export const POPOVER_ORIGIN_TOP_RIGHT: PopoverOrigin = { vertical: "top", horizontal: "right" };
export const POPOVER_ORIGIN_BOTTOM_RIGHT: PopoverOrigin = { vertical: "bottom", horizontal: "right" };
