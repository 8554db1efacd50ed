import {
  createContext,
  useCallback,
  useLayoutEffect,
  useRef,
  useState,
  type ComponentProps,
  type KeyboardEvent,
  type MouseEvent,
} from "react";
import { createPortal } from "react-dom";
import { joinClasses } from "../core/join_classes";
import "../gestures/second_press";
import "./kept_focus";
import { useLayer } from "./layers";
import styles from "./modal.module.css";
import { pressBoundary } from "./press_boundary";

/** Menus and tooltips of a dialog are drawn inside it: what lies outside can't be pressed meanwhile. */
export const OverlayContainer = createContext<HTMLElement | undefined>(undefined);

type CloseReason = "backdropClick" | "escapeKeyDown" | "back";

export interface ModalProps extends Omit<ComponentProps<"dialog">, "open" | "onClose"> {
  /** Asked by a press beside the content, Escape and Back. Without it only the content closes it. */
  onClose?: (reason: CloseReason) => void;
  hideBackdrop?: boolean;
  /** Out of sight and out of the way, with all that stands in it. */
  isHidden?: boolean;
  /** Somebody may be writing in it. */
  isForm?: boolean;
  /** Only says how something goes: Back leaves the page beneath, and with it what hangs. */
  isNotice?: boolean;
  testId?: string;
}

/**
 * Lies over the page for as long as it is mounted. The browser keeps the focus inside, gives it back at the end and
 * puts the newest on top.
 */
export function Modal({
  onClose,
  hideBackdrop,
  isHidden = false,
  isForm,
  isNotice,
  testId,
  className,
  style,
  onKeyDown,
  children,
  ...props
}: ModalProps) {
  const [shown, setShown] = useState<HTMLDialogElement>();
  const pressStart = useRef<EventTarget>(null);

  const show = useCallback((dialog: HTMLDialogElement | null) => {
    if (!dialog) return;
    keepScrollbarPlace();
    dialog.showModal();
    // The content follows now that it can be seen: a hidden field would not take the focus.
    setShown(dialog);
    return () => {
      // In Firefox the next dialog would begin where people have left this one.
      for (const part of dialog.querySelectorAll("*")) part.scrollTop = 0;
      dialog.close();
    };
  }, []);

  // At once: a dialog that opens in the same moment belongs on top.
  useLayoutEffect(() => {
    if (isHidden) shown?.close();
    else if (shown && !shown.open) shown.showModal();
  }, [shown, isHidden]);

  useLayer(() => onClose?.("back"), { isOpen: !isHidden && !isNotice, isForm });

  const closeOnEscape = (event: KeyboardEvent<HTMLDialogElement>) => {
    onKeyDown?.(event);
    // A menu inside closes first.
    if (event.key !== "Escape" || event.defaultPrevented) return;
    event.preventDefault();
    onClose?.("escapeKeyDown");
  };

  const closeOnBackdrop = (event: MouseEvent) => {
    event.stopPropagation();
    // Not when someone selects text and lets go outside.
    if (event.target === shown && pressStart.current === shown) onClose?.("backdropClick");
  };

  return createPortal(
    // eslint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- the keyboard has Escape
    <dialog
      {...props}
      ref={show}
      tabIndex={-1}
      data-testid={testId}
      data-overlay=""
      className={joinClasses(styles.modal, !hideBackdrop && styles.dimmed, className)}
      style={style}
      {...pressBoundary}
      onKeyDown={closeOnEscape}
      onMouseDown={(event) => {
        event.stopPropagation();
        pressStart.current = event.target;
      }}
      onClick={closeOnBackdrop}
      onCancel={(event) => {
        // Choosing no file in a file chooser says the same.
        if (event.target !== shown) return;
        event.preventDefault();
        onClose?.("escapeKeyDown");
      }}
      onClose={(event) => {
        // Some browsers close it after a second "back", whatever we say.
        if (event.target === shown && !shown.open && !isHidden) shown.showModal();
      }}
    >
      {shown && <OverlayContainer value={shown}>{children}</OverlayContainer>}
    </dialog>,
    document.body,
  );
}

/** The page behind a dialog does not scroll. It would grow by the width of its scrollbar, and everything would move. */
function keepScrollbarPlace(): void {
  // Whatever is open already has seen to it.
  if (document.querySelector("dialog:modal")) return;
  const { documentElement: page } = document;
  // Not `clientWidth`: a menu that leads here has locked the page, and then that counts the scrollbar's place.
  const width = innerWidth - page.offsetWidth;
  page.style.setProperty("--scrollbarGutter", width > 0 ? "stable" : "auto");
  page.style.setProperty("--scrollbarWidth", `${width}px`);
}
