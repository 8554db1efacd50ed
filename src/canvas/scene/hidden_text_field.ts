import type { Textbox } from "fabric";

/** Controls with this attribute can be used without ending the editing of a label. */
const KEEPS_FOCUSED = "[data-label-keep-focused]";
const TEXT_FIELDS = "input, textarea, [contenteditable]";

let stopWatching = () => {};

/** Typing into a label goes through a text field that nobody sees. Only the newest one is watched. */
export function openHiddenTextField(label: Textbox, field: HTMLTextAreaElement): void {
  // Safari zooms in on fields with smaller text.
  field.style.cssText =
    "position: absolute; top: 0; left: 0; width: 1px; height: 1px; padding: 0; border: 0; z-index: 999; " +
    "font-size: 16px; opacity: 0; caret-color: transparent; pointer-events: none";
  field.setAttribute("aria-label", "Text of the label");

  field.addEventListener("blur", ({ relatedTarget }) => {
    const isKept = relatedTarget instanceof Element && relatedTarget.closest(KEEPS_FOCUSED);
    if (relatedTarget && !isKept) label.exitEditing();
    // The library stops the cursor when the focus goes, and doesn't bring it back with it.
    else field.addEventListener("focus", () => label.initDelayedCursor(true), { once: true });
  });

  stopWatching();
  const listeners = new AbortController();
  stopWatching = () => listeners.abort();
  const { signal } = listeners;
  const whileOpen = (react: (event: Event) => void) => (event: Event) => {
    if (field.isConnected) react(event);
    else listeners.abort();
  };
  document.addEventListener("selectionchange", whileOpen(reportCaret), { signal });
  document.addEventListener("mousedown", whileOpen(keepFocus), { signal });

  // Phones move the caret without telling the page of a key.
  function reportCaret(): void {
    const { selectionStart: start, selectionEnd: end, value } = field;
    const selection = label.fromStringToGraphemeSelection(start, end, value);
    if (selection.selectionStart !== label.selectionStart || selection.selectionEnd !== label.selectionEnd) {
      label.canvas?.fire("caret:move", selection);
    }
  }
}

/** A press on such a control leaves the focus, and a phone's keyboard, where they are. */
function keepFocus(event: Event): void {
  const target = event.target as Element;
  if (target.closest(KEEPS_FOCUSED) && !target.closest(TEXT_FIELDS)) event.preventDefault();
}
