/*
 * Renders text with the look of a variant, in an element that follows from that variant or is
 * named by the caller. The look comes from classes of the style sheet, and only the font weight is
 * set inline.
 */
import type { ComponentProps, ElementType } from "react";
import { joinClasses } from "./join_classes";
import styles from "./typography.module.css";

const ELEMENTS = {
  h1: "h1",
  h2: "h2",
  h3: "h3",
  h4: "h4",
  h5: "h5",
  h6: "h6",
  subtitle1: "p",
  subtitle2: "p",
  body1: "p",
  body2: "p",
  caption: "span",
  button: "span",
  inherit: "span",
} as const;

/**
 * "fontWeightBold" becomes 700, while a value without an entry, such as 600, goes into the style
 * as it is.
 */
const WEIGHTS: Partial<Record<string, number>> = {
  fontWeightLight: 300,
  fontWeightRegular: 400,
  fontWeightMedium: 500,
  fontWeightBold: 700,
};

export interface TypographyProps extends ComponentProps<"p"> {
  /** How it looks, and which element it is unless `component` says otherwise. */
  variant?: keyof typeof ELEMENTS;
  component?: ElementType;
  /** A number, or one of the names above. */
  fontWeight?: number | string;
  color?: "textPrimary" | "textSecondary" | "primary" | "secondary" | "error" | "inherit";
  align?: "left" | "center" | "right";
  /** One line, cut with an ellipsis. */
  noWrap?: boolean;
}

/**
 * `style` is spread last, so its own `fontWeight` beats the prop. A `fontWeight` of 0 or "" sets
 * nothing.
 */
export function Typography({
  variant = "body1",
  component: Element = ELEMENTS[variant],
  fontWeight,
  color,
  align,
  noWrap,
  className,
  style,
  ...props
}: TypographyProps) {
  return (
    <Element
      {...props}
      className={joinClasses(
        styles[variant],
        color && styles[color],
        align && styles[align],
        noWrap && styles.noWrap,
        className,
      )}
      style={fontWeight ? { fontWeight: WEIGHTS[fontWeight] ?? fontWeight, ...style } : style}
    />
  );
}
