import { useEffect, useEffectEvent, type CSSProperties } from "react";
import { mobileKeyboard } from "../../../core/environment/mobile_keyboard";

/** For what ends above the phone's keyboard, whose height is one of the window, not of an enlarged page. For an `observer`. */
export function roomForKeyboard(): CSSProperties {
  const { mobileKeyboardHeight: height, mobileKeyboardAnimationDuration: seconds } = mobileKeyboard;
  return {
    marginBottom: `calc(${height}px / var(--pageZoom, 1))`,
    transition: `margin ${seconds}s ease-out`,
  };
}

/** Scrolls once the phone's keyboard stands there, which may have covered what somebody needs. For an `observer`. */
export function useAboveKeyboard(isNeeded: boolean, scroll: () => void): void {
  const { mobileKeyboardHeight: height, mobileKeyboardAnimationDuration: seconds } = mobileKeyboard;
  const latest = useEffectEvent(scroll);
  useEffect(() => {
    if (!isNeeded || !height) return undefined;
    const timer = setTimeout(() => latest(), seconds * 1000);
    return () => clearTimeout(timer);
  }, [isNeeded, height, seconds]);
}
