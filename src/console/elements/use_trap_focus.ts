import { useEffect, useRef, type KeyboardEvent } from "react";
import { findControls } from "../../design/overlays/find_controls";

interface TrapFocusOptions {
  /** Focuses the first entry when it becomes true. */
  autoFocus?: boolean;
  onEscKeyPress?: () => void;
  /** For menus: the arrow keys go from entry to entry, and Tab leaves the menu as Escape does. */
  moveFocusWithArrowKeys?: boolean;
}

/**
 * Keeps the keyboard within an element, which takes what this answers: `<div {...useTrapFocus({ … })}>`. Dialogs,
 * drawers and menus of the design system do so by themselves.
 */
export function useTrapFocus<Holder extends HTMLElement = HTMLDivElement>({
  autoFocus = false,
  onEscKeyPress,
  moveFocusWithArrowKeys = false,
}: TrapFocusOptions) {
  const ref = useRef<Holder>(null);
  useEffect(() => {
    if (autoFocus) findControls(ref.current!)[0]?.focus();
  }, [autoFocus]);

  const onKeyDown = (event: KeyboardEvent<Holder>) => {
    const leave = () => {
      event.preventDefault();
      onEscKeyPress?.();
    };
    const entries = findControls(event.currentTarget);
    const position = entries.indexOf(event.target as HTMLElement);
    const count = entries.length;
    if (moveFocusWithArrowKeys && event.key === "ArrowUp") {
      entries[(position - 1 + count) % count]?.focus();
    } else if (moveFocusWithArrowKeys && event.key === "ArrowDown") {
      entries[(position + 1) % count]?.focus();
    } else if (event.key === "Tab" && moveFocusWithArrowKeys && onEscKeyPress) {
      leave();
    } else if (event.key === "Tab" && count && position === (event.shiftKey ? 0 : count - 1)) {
      event.preventDefault();
      entries.at(event.shiftKey ? -1 : 0)!.focus();
    } else if (event.key === "Escape" && onEscKeyPress) {
      leave();
    }
  };
  return { ref, onKeyDown };
}
