import { joinClasses } from "../core/join_classes";
import { paletteClass, type PaletteColor } from "../core/palette";
import styles from "./chip_badge.module.css";

interface ChipBadgeProps {
  badgeContent?: number | null;
  color?: PaletteColor;
  max?: number;
  showZero?: boolean;
}

/** A count that stands in the text, not on the corner of something. */
export function ChipBadge({ badgeContent, color = "primary", max = 999, showZero = false }: ChipBadgeProps) {
  if (badgeContent == null || (badgeContent === 0 && !showZero)) return null;
  return (
    <span className={joinClasses(styles.badge, paletteClass(color))}>
      {badgeContent > max ? `${max}+` : badgeContent}
    </span>
  );
}
