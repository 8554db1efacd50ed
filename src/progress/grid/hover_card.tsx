import { lazy, Suspense, useEffect, useRef, useState, type PointerEvent, type ReactNode } from "react";
import { joinClasses } from "../../design/core/palette";
import styles from "./hover_card.module.css";

const TooltipPopup = lazy(() =>
  import("../../design/core/tooltip_popup").catch(() => ({ default: () => <></> })),
);

/** Who only passes by sees none. */
const STAY_MILLISECONDS = 300;

interface HoverCardProps {
  /** Made only when it is looked at; nothing opens no card. */
  renderCard?: () => ReactNode;
  side?: "top" | "bottom" | "left" | "right";
  className?: string;
  children: ReactNode;
}

/** More about something while the mouse is on it. On touch screens a tap has better things to do. */
export function HoverCard({ renderCard, side = "bottom", className, children }: HoverCardProps) {
  const anchor = useRef<HTMLSpanElement>(null);
  const [isOpen, setOpen] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const close = () => {
    clearTimeout(timer.current);
    setOpen(false);
  };
  useEffect(() => () => clearTimeout(timer.current), []);
  return (
    // eslint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events -- a press opens what it holds
    <span
      ref={anchor}
      aria-haspopup={renderCard && "true"}
      className={joinClasses(styles.anchor, className)}
      onPointerEnter={({ pointerType }: PointerEvent) => {
        if (pointerType === "mouse") timer.current = setTimeout(() => setOpen(true), STAY_MILLISECONDS);
      }}
      onPointerLeave={close}
      onClick={close}
    >
      {children}
      {isOpen && renderCard && (
        <Suspense>
          <TooltipPopup id="mouse-over-popover" anchor={anchor} side={side} className={styles.card}>
            {renderCard()}
          </TooltipPopup>
        </Suspense>
      )}
    </span>
  );
}
