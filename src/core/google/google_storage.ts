/** What somebody has granted, until it ends or the tab closes. */
export const TOKEN = "_gatr";
/** Whom Google has signed in here. */
export const USER = "_guid";

/** The older sign-in keeps its marks to itself: then only its script tells that it was used. */
export function isKnownToGoogle(): boolean {
  return Boolean(localStorage.getItem(USER) ?? sessionStorage.getItem(TOKEN) ?? globalThis.gapi?.auth2);
}
