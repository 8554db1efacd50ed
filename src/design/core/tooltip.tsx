import {
  cloneElement,
  isValidElement,
  Suspense,
  useId,
  useRef,
  useState,
  type FocusEvent,
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
} from "react";
import { lazyComponent } from "../../core/utils/load_on_demand";
import styles from "./tooltip.module.css";

interface TooltipProps {
  title: ReactNode;
  side?: "top" | "bottom" | "left" | "right";
  /** With these the caller decides when it is open. */
  open?: boolean;
  onOpen?: () => void;
  onClose?: () => void;
  /** For the box with the words. */
  popupClassName?: string;
  children: ReactNode;
}

/** Long enough to move the mouse over to the words. */
const LEAVE_MILLISECONDS = 120;
const TAP_MILLISECONDS = 3000;

const TooltipPopup = lazyComponent(() => import("./tooltip_popup"));

/** Words that come when one points at something, reaches it with the keyboard, or taps it. */
export function Tooltip({ title, side, popupClassName, children, ...controlled }: TooltipProps) {
  const id = useId();
  const surface = useRef<HTMLSpanElement>(null);
  const leaving = useRef<ReturnType<typeof setTimeout>>(undefined);
  const [ownOpen, setOwnOpen] = useState(false);
  const { open: isOpen = ownOpen, onOpen, onClose } = controlled;

  const open = () => {
    clearTimeout(leaving.current);
    if (onOpen) onOpen();
    else setOwnOpen(true);
  };
  const close = () => {
    if (onClose) onClose();
    else setOwnOpen(false);
  };
  const describedChild =
    isOpen && isValidElement<{ "aria-describedby"?: string }>(children)
      ? cloneElement(children, { "aria-describedby": id })
      : children;

  return (
    // eslint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events -- what it holds takes the focus
    <span
      ref={surface}
      className={styles.surface}
      onPointerEnter={(event: PointerEvent) => event.pointerType === "mouse" && open()}
      onPointerLeave={(event: PointerEvent) => {
        if (event.pointerType === "mouse") leaving.current = setTimeout(close, LEAVE_MILLISECONDS);
      }}
      onFocus={(event: FocusEvent) => event.target.matches(":focus-visible") && open()}
      onBlur={close}
      onKeyDown={(event: KeyboardEvent) => {
        if (event.key !== "Escape" || !isOpen) return;
        // A dialog around it stays open this time.
        event.preventDefault();
        close();
      }}
      onClick={() => {
        open();
        setTimeout(close, TAP_MILLISECONDS);
      }}
    >
      {describedChild}
      {isOpen && title && (
        <Suspense>
          <TooltipPopup id={id} anchor={surface} side={side} className={popupClassName}>
            {title}
          </TooltipPopup>
        </Suspense>
      )}
    </span>
  );
}
