import { useLayoutEffect, useRef } from "react";
import { router } from "../router/console_router";

/** What one skips to takes no focus by itself. */
export function focusOn(target: HTMLElement, options?: FocusOptions): void {
  if (target.tabIndex < 0) target.tabIndex = -1;
  target.focus(options);
}

/** The browser reads out the first screen by itself, also where the root address has led on to it. */
let isFirst = true;
/** The root address leads on by itself. Whoever has gone into the header meanwhile stays there. */
let isLedOn = false;

/**
 * Each new screen takes the focus, so that its name is read out and Tab goes on from there: at its `main`, and where
 * something else comes first in that, at its content as soon as it stands. A heading or field that has it already keeps it.
 */
export function useNewScreenFocus(visit: number | undefined, content: string | undefined) {
  const main = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const screen = main.current;
    if (!screen || visit === undefined) return;
    const { activeElement } = document;
    const keepsFocus =
      isFirst || screen.contains(activeElement) || (isLedOn && activeElement !== document.body);
    if (!keepsFocus) focusOn(screen, { preventScroll: true });
    isLedOn = router.current?.pattern === "/";
    isFirst &&= isLedOn;
  }, [visit]);
  useLayoutEffect(() => {
    const screen = main.current;
    if (!screen || !content) return undefined;
    const change = new MutationObserver(goOn);
    change.observe(screen, { childList: true, subtree: true });
    goOn();
    return () => change.disconnect();

    function goOn(): void {
      const target = screen!.querySelector<HTMLElement>(content!);
      const isWaiting = document.activeElement === screen;
      if (target && isWaiting) focusOn(target, { preventScroll: true });
      if (target || !isWaiting) change.disconnect();
    }
  }, [visit, content]);
  return main;
}
