/*
 * Puts the size and colour classes on a `ButtonBase`; whatever else the caller gives goes on to
 * it, handlers and links included.
 */
import { ButtonBase, type ButtonBaseProps } from "./button_base";
import styles from "./icon_button.module.css";
import { joinClasses } from "./join_classes";
import { paletteClass, type PaletteColor } from "./palette";

export interface IconButtonProps extends ButtonBaseProps {
  color?: PaletteColor | "default" | "inherit";
  size?: "small" | "medium";
}

/** Give it an `aria-label`: it shows no words. */
export function IconButton({ color = "default", size = "medium", className, ...props }: IconButtonProps) {
  // "default" and "inherit" bring no palette class, and then `styles.colored` stays away too;
  // "error" brings both.
  const colorClass = color === "default" || color === "inherit" ? undefined : paletteClass(color);
  return (
    <ButtonBase
      {...props}
      className={joinClasses(
        styles.iconButton,
        styles[size],
        colorClass && styles.colored,
        colorClass,
        className,
      )}
    />
  );
}
