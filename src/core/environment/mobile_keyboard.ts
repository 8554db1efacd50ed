import { actionBound, observable } from "mobx";
import { useNativeBridgeSubscription } from "../host/use_native_bridge_subscription";

interface KeyboardPayload {
  type: string;
  keyboardHeight?: number;
  keyboardAnimationDuration?: number;
}

/** The phone app's on-screen keyboard: screens make room for it by shrinking as fast as it rises. */
class MobileKeyboard {
  /** Pixels of the page; 0 while the keyboard is away. */
  @observable accessor mobileKeyboardHeight = 0;
  /** Seconds. */
  @observable accessor mobileKeyboardAnimationDuration = 0;

  @actionBound onKeyboard(payload: KeyboardPayload): void {
    if (payload.type !== "keyboardHeightChanged") return;
    this.mobileKeyboardHeight = payload.keyboardHeight ?? 0;
    this.mobileKeyboardAnimationDuration = payload.keyboardAnimationDuration ?? 0;
  }
}

export const mobileKeyboard = new MobileKeyboard();

export function useMobileKeyboardSubscription(): void {
  useNativeBridgeSubscription("keyboard", mobileKeyboard.onKeyboard);
}
