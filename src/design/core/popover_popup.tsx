/*
 * Shows its children in a modal Base UI popover beside the anchor. `Popover` mounts it only while
 * open, so the root is `open` for good; a wish to close only calls `onClose`, and the parent then
 * takes it away.
 */
import { Popover } from "@base-ui/react/popover";
import { useContext } from "react";
import { useLayer } from "../overlays/layers";
import { OverlayContainer } from "../overlays/modal";
import { pressBoundary } from "../overlays/press_boundary";
import { joinClasses } from "./join_classes";
import { placementOf } from "./placement";
import type { PopoverProps } from "./popover";
import styles from "./popover.module.css";

export default function PopoverPopup({
  onClose,
  anchorEl,
  anchorOrigin,
  transformOrigin,
  className,
  testId,
  children,
  ...props
}: Omit<PopoverProps, "open">) {
  useLayer(() => onClose?.());
  // Where the focus goes afterwards: back to an HTML anchor, else `true` leaves the choice to Base
  // UI. The place of the popup comes from `anchorEl` itself, so an SVG element serves for that.
  const anchor = anchorEl instanceof HTMLElement ? anchorEl : true;
  return (
    <div style={{ display: "contents" }} {...pressBoundary}>
      <Popover.Root open modal onOpenChange={(open) => !open && onClose?.()}>
        <Popover.Portal container={useContext(OverlayContainer)} data-overlay="">
          <Popover.Positioner
            anchor={anchorEl}
            {...placementOf(anchorOrigin, transformOrigin)}
            sideOffset={4}
            className={styles.positioner}
          >
            <Popover.Popup
              {...props}
              data-testid={testId}
              finalFocus={() => anchor}
              className={joinClasses(styles.popup, className)}
            >
              {children}
            </Popover.Popup>
          </Popover.Positioner>
        </Popover.Portal>
      </Popover.Root>
    </div>
  );
}
