import { useEffect, useEffectEvent } from "react";
import { queryPreservingHistory } from "../../../core/routing/history";
import { dialogStack } from "../../../design/dialogs/open_dialog";

/** Lies over the messages without a place of its own in the address. */
interface Layer {
  /** Where it was opened. Whatever opens above it and has such a place changes that. */
  path: string;
  close: () => void;
}

/** The newest last. */
const layers: Layer[] = [];

/** For as long as it is open, Back closes it, and the page beneath stays. */
export function useClosedByBack(isOpen: boolean, close: () => void): void {
  const latest = useEffectEvent(close);
  useEffect(() => {
    if (!isOpen) return undefined;
    const layer = { path: queryPreservingHistory.location.pathname, close: () => latest() };
    layers.push(layer);
    return () => void layers.splice(layers.indexOf(layer), 1);
  }, [isOpen]);
}

/** Tells whether Back had something to close, or to wait for. */
export function closeTopLayer(): boolean {
  const dialog = dialogStack.open.at(-1);
  if (dialog) {
    if (dialog.onEscape) dialog.onEscape();
    else if (dialog.closesOnEscape) dialog.dismiss();
    return true;
  }
  const layer = layers.at(-1);
  if (layer?.path !== queryPreservingHistory.location.pathname) return false;
  layer.close();
  return true;
}

/** Hears the browser's Back before the page does. Answers what ends that. */
export function closeLayersByBack(): () => void {
  let isReturning = false;
  const hear = (event: PopStateEvent) => {
    if (isReturning) isReturning = false;
    else if (closeTopLayer()) {
      event.stopImmediatePropagation();
      // The browser has gone back already.
      isReturning = true;
      window.history.forward();
    }
  };
  window.addEventListener("popstate", hear, { capture: true });
  return () => window.removeEventListener("popstate", hear, { capture: true });
}
