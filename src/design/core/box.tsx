/*
 * Turns style props into one inline style and hands the other props on to the element. `Box` sorts
 * them by name: spacing shorthands go through `SPACING`, names in `PLAIN` are kept as they are,
 * and the two colours go through `colorOf`. A name in neither table ends up as an attribute, so a
 * new style prop must be entered in one of them.
 */
import type { ComponentProps, CSSProperties, ElementType } from "react";
import { AppThemeColors } from "../theme/colors";

/** Numbers count in steps of 8 pixels. */
const SPACING = {
  m: "margin",
  mt: "marginTop",
  mr: "marginInlineEnd",
  mb: "marginBottom",
  ml: "marginInlineStart",
  mx: "marginInline",
  my: "marginBlock",
  p: "padding",
  pt: "paddingTop",
  pr: "paddingInlineEnd",
  pb: "paddingBottom",
  pl: "paddingInlineStart",
  px: "paddingInline",
  py: "paddingBlock",
  gap: "gap",
} as const;

const PLAIN = [
  "display",
  "flex",
  "flexBasis",
  "flexDirection",
  "flexGrow",
  "flexShrink",
  "flexWrap",
  "alignContent",
  "alignItems",
  "alignSelf",
  "justifyContent",
  "order",
  "gridArea",
  "gridColumn",
  "gridRow",
  "gridTemplateColumns",
  "gridTemplateRows",
  "position",
  "top",
  "right",
  "bottom",
  "left",
  "zIndex",
  "overflow",
  "textOverflow",
  "visibility",
  "whiteSpace",
  "border",
  "borderTop",
  "borderBottom",
  "borderRadius",
  "boxShadow",
  "width",
  "minWidth",
  "maxWidth",
  "height",
  "minHeight",
  "maxHeight",
  "fontFamily",
  "fontSize",
  "fontStyle",
  "fontWeight",
  "letterSpacing",
  "lineHeight",
  "textAlign",
] as const;

/**
 * Built from the two tables, so an entry added there becomes a permitted prop without a change
 * here.
 */
type StyleProps = { [name in keyof typeof SPACING]?: number | string } & Pick<
  CSSProperties,
  (typeof PLAIN)[number]
> & {
    /** A colour of the theme by its name, or any other. */
    color?: string;
    bgcolor?: string;
  };

interface BoxProps extends StyleProps, Omit<ComponentProps<"div">, keyof StyleProps> {
  component?: ElementType;
}

const colorOf = (name: string) => (name in AppThemeColors ? `var(--${name})` : name);

/** A row of things, for places too small for a style sheet of their own. */
export function Box({ component: Element = "div", color, bgcolor, style, ...props }: BoxProps) {
  // A default only: a `display` prop overwrites it in the loop.
  const own: Record<string, unknown> = { display: "flex" };
  const attributes: Record<string, unknown> = {};
  if (color) own.color = colorOf(color);
  if (bgcolor) own.background = colorOf(bgcolor);
  for (const [name, value] of Object.entries(props)) {
    if (name in SPACING) {
      // `mt={2}` gives a `marginTop` of 16, which React writes as 16px; a string such as "auto"
      // passes unchanged.
      own[SPACING[name as keyof typeof SPACING]] = typeof value === "number" ? value * 8 : value;
    } else if ((PLAIN as readonly string[]).includes(name)) own[name] = value;
    else attributes[name] = value;
  }
  // The caller's `style` is spread last, so it wins over the style props.
  return <Element {...attributes} style={{ ...own, ...style }} />;
}
