import type { PopoverOrigin } from "./menu";

/** The side of the anchor on which a popup stands when one point of it comes to one of the anchor. */
export function placementOf(
  anchor: PopoverOrigin = { vertical: "bottom", horizontal: "left" },
  popup: PopoverOrigin = { vertical: "top", horizontal: "left" },
) {
  const align = ({ left: "start", center: "center", right: "end" } as const)[popup.horizontal];
  if (anchor.vertical === "top" && popup.vertical === "bottom") return { side: "top", align } as const;
  if (anchor.vertical === popup.vertical && anchor.horizontal !== popup.horizontal) {
    const side = anchor.horizontal === "right" ? "inline-end" : "inline-start";
    const verticalAlign = ({ top: "start", center: "center", bottom: "end" } as const)[popup.vertical];
    return { side, align: verticalAlign } as const;
  }
  return { side: "bottom", align } as const;
}
