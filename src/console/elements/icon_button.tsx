import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/palette";
import styles from "./icon_button.module.css";

interface IconButtonProps {
  iconUrl: string;
  /** In its place while one points at it. */
  iconHoverUrl?: string;
  label: string;
  size?: "large";
  onClick: () => void;
}

/** A button that is a picture file. */
export function IconButton({ iconUrl, iconHoverUrl = iconUrl, label, size, onClick }: IconButtonProps) {
  return (
    <ButtonBase
      aria-label={label}
      onClick={onClick}
      className={joinClasses(styles.button, size && styles.large)}
    >
      <img src={iconUrl} alt="" className={styles.picture} />
      <img src={iconHoverUrl} alt="" className={joinClasses(styles.picture, styles.hovered)} />
    </ButtonBase>
  );
}
