import { joinClasses } from "../../design/core/join_classes";
import styles from "./count.module.css";

interface CountProps {
  displayNumber?: number | null;
  /** "primary", "secondary", "danger", or a colour of one's own that white can be read on. */
  color?: string;
}

/** How much waits for somebody; nothing shows no badge. */
export function Count({ displayNumber, color = "" }: CountProps) {
  if (!displayNumber || displayNumber < 0) return null;
  const ownColor = ["", "primary", "secondary", "danger"].includes(color) ? undefined : color;
  return (
    <span
      // eslint-disable-next-line jsx-a11y/prefer-tag-over-role -- a bare number says little to the ear
      role="img"
      aria-label={`${displayNumber} notifications`}
      className={joinClasses(styles.count, styles[color])}
      style={{ background: ownColor }}
    >
      {displayNumber}
    </span>
  );
}
