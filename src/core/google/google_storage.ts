import { tabStorage } from "../store/tab_storage";

/** What somebody has granted, until it ends or the tab closes. */
export const TOKEN = "_gatr";
/** Whom Google has signed in here. */
export const USER = "_guid";

export function rememberUser(user: string): void {
  try {
    localStorage.setItem(USER, user);
  } catch {
    // Where the device is full, only the sign-out at Google is left out.
  }
}

/** The older sign-in keeps its marks to itself: then only its script tells that it was used. */
export function isKnownToGoogle(): boolean {
  return Boolean(localStorage.getItem(USER) ?? tabStorage.get(TOKEN) ?? globalThis.gapi?.auth2);
}
