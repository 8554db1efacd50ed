import { useState, type ReactNode } from "react";
import { useText } from "../../strings";
import { ButtonBase } from "../core/button_base";
import { Tooltip } from "../core/tooltip";
import { Info } from "../icons/info";
import styles from "./clickable_tooltip.module.css";

interface ClickableTooltipProps {
  /** Words, and links if you like: the mouse can go there. */
  tooltipTitle: ReactNode;
}

/** Explains what stands before it, to those who point at it and to those who press. */
export function ClickableTooltip({ tooltipTitle }: ClickableTooltipProps) {
  const t = useText();
  const [isHovered, setHovered] = useState(false);
  const [isClicked, setClicked] = useState(false);
  return (
    <Tooltip
      title={tooltipTitle}
      open={isHovered || isClicked}
      onOpen={() => setHovered(true)}
      onClose={() => {
        setHovered(false);
        setClicked(false);
      }}
      popupClassName={styles.popup}
    >
      <ButtonBase
        aria-label={t("common:helperLink")}
        className={styles.icon}
        onClick={(event) => {
          // Else the tooltip would go by itself, as after a tap on other things.
          event.stopPropagation();
          setClicked((wasClicked) => !wasClicked);
        }}
      >
        <Info size="1rem" />
      </ButtonBase>
    </Tooltip>
  );
}
