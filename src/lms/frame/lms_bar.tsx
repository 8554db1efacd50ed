import type { ReactNode } from "react";
import { ButtonBase } from "../../design/core/button_base";
import { IconButton } from "../../design/core/icon_button";
import { Close } from "../../design/icons/close";
import { OpenTab } from "../../design/icons/open_tab";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { useText } from "../../strings";
import styles from "./lms_bar.module.css";

interface LmsBarProps {
  /** For a tab of its own, which one closes. */
  onClose?: () => void;
  /** For a frame, which is small: shows the same in a tab. */
  onOpenTab?: () => void;
  children?: ReactNode;
}

/** The top of the pages that a learning platform shows. */
export function LmsBar({ onClose, onOpenTab, children }: LmsBarProps) {
  const t = useText();
  const logo = <img src={IMAGE_PATHS.kivora_linear} alt={t("common:kivoraLogoAriaLabel")} height={32} />;
  return (
    <header className={styles.bar}>
      {onClose && (
        <IconButton
          aria-label="close"
          color="inherit"
          instrument="lmsNavBarCloseButtonClicked"
          onClick={onClose}
        >
          <Close />
        </IconButton>
      )}
      {!onClose && onOpenTab && (
        <ButtonBase
          aria-label="open in new tab"
          className={styles.logo}
          instrument="lmsNavBarOpenNewTabClicked"
          onClick={onOpenTab}
        >
          {logo}
          <OpenTab size={20} />
        </ButtonBase>
      )}
      {!onClose && !onOpenTab && logo}
      <div className={styles.end}>{children}</div>
    </header>
  );
}
