import { useEffect, useEffectEvent } from "react";
import { NativeBridge } from "../../core/host/native_bridge";
import { browserHistory } from "../../core/routing/history";

interface Layer {
  close: () => void;
  /** Somebody may be writing in it. */
  isForm: boolean;
}

/** What lies over the page, the newest last. */
const layers: Layer[] = [];

export const isSomethingOpen = (): boolean => layers.length > 0;

/** For a menu, drawer, dialog or player: as long as it is open, Back closes it, and the page beneath stays. */
export function useLayer(close: () => void, { isOpen = true, isForm = false } = {}): void {
  const latest = useEffectEvent(close);
  useEffect(() => {
    if (!isOpen) return undefined;
    const layer = { close: () => latest(), isForm };
    layers.push(layer);
    browserHistory.keepFloor();
    return () => void layers.splice(layers.indexOf(layer), 1);
  }, [isOpen, isForm]);
}

/**
 * Follows the browser's Back, and that of the phone app. Where somebody holds what was typed in a form, they ask
 * themselves. Answers what ends that.
 */
export function closeLayersByBack(holdsWork = () => false): () => void {
  const takeBack = () => {
    const layer = layers.at(-1);
    return layer?.isForm && holdsWork() ? undefined : layer?.close;
  };
  const stop = browserHistory.takeBack(takeBack);
  const token = NativeBridge.subscribeToChannel("androidAction", ({ type }: { type?: string }) => {
    if (type === "backButtonPressed") takeBack()?.();
  });
  return () => {
    stop();
    NativeBridge.unsubscribeFromChannel("androidAction", token);
  };
}
