/** A point of an element: of the button that something opens at, or of what opens there. */
export interface PopoverOrigin {
  vertical: "top" | "center" | "bottom";
  horizontal: "left" | "center" | "right";
}

export const POPOVER_ORIGIN_TOP_LEFT: PopoverOrigin = { vertical: "top", horizontal: "left" };
export const POPOVER_ORIGIN_TOP_RIGHT: PopoverOrigin = { vertical: "top", horizontal: "right" };
export const POPOVER_ORIGIN_BOTTOM_LEFT: PopoverOrigin = { vertical: "bottom", horizontal: "left" };
export const POPOVER_ORIGIN_BOTTOM_RIGHT: PopoverOrigin = { vertical: "bottom", horizontal: "right" };
