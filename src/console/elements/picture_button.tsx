/*
 * Draws a button from two pictures, the usual one and the one for pointing at it. Both are in the
 * page from the start, and no state here tracks the pointer: the choice between them is left to
 * the styles.
 */
import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import styles from "./picture_button.module.css";

interface PictureButtonProps {
  /**
   * Stands in for the hover picture too when that is left out, so the button then looks the same
   * in both cases.
   */
  iconUrl: string;
  /** In its place while one points at it. */
  iconHoverUrl?: string;
  /**
   * The button's only name for screen readers, as both pictures have an empty `alt`.
   */
  label: string;
  /**
   * Left out, it adds no class, and the plain button style applies.
   */
  size?: "large";
  onClick: () => void;
}

/** A button that is a picture file. */
export function PictureButton({ iconUrl, iconHoverUrl = iconUrl, label, size, onClick }: PictureButtonProps) {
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
