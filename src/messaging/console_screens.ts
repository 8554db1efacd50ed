// The screens of this feature that belong to the console; the messages themselves have a page of their own.

export { default as handOff } from "./notifications/hand_off_screen";
export { default as notificationCenter } from "./notifications/notification_center_screen";
