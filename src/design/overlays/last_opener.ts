/**
 * The control that gets the focus when a dialog closes, though it had lost it before that opened: the one whose menu
 * was used last, as the entry itself is gone by then, or one that is switched off while it waits for the service.
 */
export const lastOpener: { control?: HTMLElement } = {};

globalThis.window?.addEventListener("focusout", ({ target }) => {
  if (!(target instanceof HTMLButtonElement && target.disabled)) return;
  lastOpener.control = target;
  // Without a dialog it is for whoever pressed it again, unless they have gone on meanwhile.
  const change = new MutationObserver(() => {
    if (target.disabled) return;
    change.disconnect();
    if (document.activeElement === document.body) target.focus({ preventScroll: true });
  });
  change.observe(target, { attributeFilter: ["disabled"] });
});
