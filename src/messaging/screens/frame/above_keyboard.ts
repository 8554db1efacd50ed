import { useEffect, useEffectEvent } from "react";
import { mobileKeyboard } from "../../../core/environment/mobile_keyboard";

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
