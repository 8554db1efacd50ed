import { createContext, useContext, useId, type ComponentProps, type KeyboardEvent } from "react";
import { useDocumentTitle } from "../../core/routing/document_title";
import { Modal, type ModalProps } from "../overlays/modal";
import { useIsWidescreen } from "../theme/use_is_widescreen";
import styles from "./dialog.module.css";
import { joinClasses } from "./join_classes";

export interface DialogProps extends ModalProps {
  open: boolean;
  /** How wide it may become. */
  maxWidth?: "xs" | "sm" | "md" | "lg" | false;
  /** As wide as it may become. */
  fullWidth?: boolean;
  fullScreen?: boolean;
  /** Fills small windows, as larger dialogs do. */
  fillsPhones?: boolean;
  /** Stands in the browser's tab while the dialog is open. */
  pageTitle?: string;
  /** For the paper; `className` is for the window-wide surface around it. */
  paperClassName?: string;
}

const TitleId = createContext<string | undefined>(undefined);

export function Dialog({ open, ...props }: DialogProps) {
  return open && <OpenDialog {...props} />;
}

function OpenDialog({
  maxWidth = "sm",
  fullWidth,
  fullScreen,
  fillsPhones,
  pageTitle,
  paperClassName,
  children,
  ...props
}: Omit<DialogProps, "open">) {
  const titleId = useId();
  const isWidescreen = useIsWidescreen();
  const fillsWindow = fullScreen || (fillsPhones && !isWidescreen);
  useDocumentTitle(pageTitle);
  const paper = joinClasses(
    styles.paper,
    maxWidth && styles[maxWidth],
    fullWidth && styles.fullWidth,
    fillsWindow && styles.fullScreen,
    paperClassName,
  );
  return (
    <Modal aria-labelledby={props["aria-label"] ? undefined : titleId} onKeyDown={readOn} {...props}>
      <TitleId value={props["aria-labelledby"] ?? titleId}>
        {/* A header in it is no landmark of the page. */}
        <section className={paper}>{children}</section>
      </TitleId>
    </Modal>
  );
}

const SCROLLING_KEYS = ["PageUp", "PageDown", "ArrowUp", "ArrowDown", "Home", "End"];

/** Keys scroll only what has the focus: from the dialog itself, or a button around its content, it goes there first. */
function readOn({
  key,
  target,
  currentTarget: dialog,
  defaultPrevented,
}: KeyboardEvent<HTMLDialogElement>): void {
  const control = target as Element;
  if (defaultPrevented || !SCROLLING_KEYS.includes(key)) return;
  if (control.matches("input, select, textarea") || control.closest("[data-overlay]") !== dialog) return;
  const parts = [...dialog.querySelectorAll<HTMLElement>(`.${styles.paper}, .${styles.content}`)];
  const scroller = parts.findLast((part) => part.scrollHeight > part.clientHeight);
  // Where all is in sight, the next Enter is for the button.
  if (!scroller || scroller.contains(control)) return;
  scroller.tabIndex = -1;
  scroller.focus({ preventScroll: true });
}

/** Names the dialog to screen readers, too. */
export function DialogTitle({ className, ...props }: ComponentProps<"h2">) {
  const id = useContext(TitleId);
  // eslint-disable-next-line jsx-a11y/heading-has-content -- the caller's words
  return <h2 id={id} {...props} className={joinClasses(styles.title, className)} />;
}

/** What stands between the head and the foot of a dialog. It alone scrolls when the dialog is higher than the window. */
export function DialogContent({ className, ...props }: ComponentProps<"div">) {
  return <div {...props} className={joinClasses(styles.content, className)} />;
}

export function DialogActions({ className, ...props }: ComponentProps<"div">) {
  return <div {...props} className={joinClasses(styles.actions, className)} />;
}
