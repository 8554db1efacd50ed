import { useCallback, type ComponentProps } from "react";
import { createPortal } from "react-dom";
import { joinClasses } from "../core/join_classes";
import styles from "./floating_layer.module.css";

/** Lies over everything, dialogs too, and leaves the focus and the page alone: for news that goes by itself. */
export function FloatingLayer({ className, style, ...props }: ComponentProps<"div">) {
  const show = useCallback((layer: HTMLDivElement | null) => {
    // Older browsers show it at once, only not above dialogs.
    layer?.showPopover?.();
  }, []);
  return createPortal(
    <div
      {...props}
      ref={show}
      popover="manual"
      data-overlay=""
      className={joinClasses(styles.layer, className)}
      style={style}
    />,
    document.body,
  );
}
