/*
 * Translates a colour name and a size name into props of `Button` by way of two tables.
 * `satisfies` checks the entries against `ButtonProps` and still keeps their exact keys, from
 * which the types of `color` and `size` are taken.
 */
import { Button, type ButtonProps } from "../../design/core/button";
import { joinClasses } from "../../design/core/join_classes";
import styles from "./text_button.module.css";

const LOOKS = {
  primary: { variant: "contained" },
  secondary: { variant: "outlined" },
  action: { variant: "contained", color: "secondary" },
  danger: { variant: "contained", color: "error" },
  white: { variant: "contained", color: "default", className: styles.white },
  whiteBold: { variant: "contained", color: "default", className: joinClasses(styles.white, styles.bold) },
  orange: { variant: "contained", color: "default", className: styles.orange },
} satisfies Record<string, ButtonProps>;

/**
 * Where several names share a size of `Button`, the class tells them apart: "tiny" is "small" with
 * a class of its own.
 */
const SIZES = {
  xsmall: { size: "small", className: styles.xsmall },
  tiny: { size: "small", className: styles.tiny },
  small: { size: "small" },
  medium: { size: "medium" },
  large: { size: "large" },
  "x-large": { size: "large", className: styles.xlarge },
} satisfies Record<string, ButtonProps>;

type TextButtonColor = keyof typeof LOOKS;

interface TextButtonProps extends Omit<ButtonProps, "variant" | "color" | "size"> {
  /** Primary moves on, action makes and finishes, danger destroys, orange keeps a draft. */
  color?: TextButtonColor;
  size?: keyof typeof SIZES;
}

/** The design system's `Button` in the sizes and colours that the console's screens name. */
export function TextButton({ color = "primary", size = "medium", className, ...props }: TextButtonProps) {
  const [look, measure]: ButtonProps[] = [LOOKS[color], SIZES[size]];
  // The class names are joined by hand, because each later spread would replace the `className`
  // before it. White and tiny together keep both classes, followed by the caller's.
  return (
    <Button
      {...props}
      {...measure}
      {...look}
      className={joinClasses(measure!.className, look!.className, className)}
    />
  );
}
