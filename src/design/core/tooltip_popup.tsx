/*
 * Draws a tooltip's words beside `anchor`, inside the container that the overlay context names. It
 * holds no open state: the root is open for as long as this is mounted, so its parent shows it by
 * mounting and hides it by unmounting.
 */
import { Tooltip } from "@base-ui/react/tooltip";
import { useContext, type ReactNode, type RefObject } from "react";
import { OverlayContainer } from "../overlays/modal";
import { pressBoundary } from "../overlays/press_boundary";
import { joinClasses } from "./join_classes";
import styles from "./tooltip.module.css";

interface TooltipPopupProps {
  /**
   * `Tooltip` sets the same id as `aria-describedby` on its child, so it must reach the popup
   * unchanged.
   */
  id: string;
  anchor: RefObject<Element | null>;
  side?: "top" | "bottom" | "left" | "right";
  className?: string;
  children: ReactNode;
}

export default function TooltipPopup({ id, anchor, side = "top", className, children }: TooltipPopupProps) {
  return (
    <Tooltip.Root open>
      <Tooltip.Portal container={useContext(OverlayContainer)}>
        <Tooltip.Positioner anchor={anchor} side={side} sideOffset={6} className={styles.positioner}>
          <Tooltip.Popup
            {...pressBoundary}
            id={id}
            role="tooltip"
            className={joinClasses(styles.popup, className)}
          >
            {children}
          </Tooltip.Popup>
        </Tooltip.Positioner>
      </Tooltip.Portal>
    </Tooltip.Root>
  );
}
