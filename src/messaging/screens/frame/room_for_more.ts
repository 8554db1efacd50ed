import { mobileKeyboard } from "../../../core/environment/mobile_keyboard";

/** Pixels. With less there is only room for words. */
const LOWEST_WINDOW = 350;

/** Whether more fits above the phone's keyboard than what somebody writes and reads. For an `observer`. */
export function hasRoomForMore(): boolean {
  return window.innerHeight - mobileKeyboard.mobileKeyboardHeight >= LOWEST_WINDOW;
}
