import styles from "./palette.module.css";

/** What a colour says: primary moves on, secondary makes and finishes, error destroys. */
export type PaletteColor = "primary" | "secondary" | "error" | "warning" | "info" | "success";

/** The class that gives a control its colours, as `--main`, `--dark`, `--light` and `--contrast`. */
export function paletteClass(color: PaletteColor): string {
  return styles[color];
}
