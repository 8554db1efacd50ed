import { ButtonBase, type ButtonBaseProps } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import styles from "./status_bar_btn.module.css";

interface StatusBarBtnProps extends Omit<ButtonBaseProps, "children" | "color"> {
  btnText: string;
  color?: "red" | "orange" | "blue";
  imageButtonSrc?: string;
  /** In its place while one points at the button or has the focus on it. */
  imageButtonHoverSrc?: string;
}

/** What one may do about the state of an activity, at the end of the bar that tells it. */
export function StatusBarBtn({
  btnText,
  color,
  imageButtonSrc,
  imageButtonHoverSrc = imageButtonSrc,
  className,
  ...props
}: StatusBarBtnProps) {
  return (
    <ButtonBase {...props} className={joinClasses(styles.button, color && styles[color], className)}>
      {imageButtonSrc && (
        <>
          <img src={imageButtonSrc} alt="" className={styles.picture} />
          <img src={imageButtonHoverSrc} alt="" className={joinClasses(styles.picture, styles.hovered)} />
        </>
      )}
      {btnText}
    </ButtonBase>
  );
}
