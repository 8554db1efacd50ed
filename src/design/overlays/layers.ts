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
 * Follows the browser's Back, and that of the phone app. `askFirst` answers what to do where a form or the page itself
 * holds something that isn't saved. Answers what ends that.
 */
export function closeLayersByBack(askFirst: () => (() => void) | undefined = () => undefined): () => void {
  const takeBack = () => {
    const layer = layers.at(-1);
    return layer && !layer.isForm ? layer.close : (askFirst() ?? layer?.close);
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
