import { observable, runInAction } from "mobx";

interface PageNotices {
  siteError: string | null;
  /** Asks again for what the red one says is missing. */
  tryAgain: (() => void) | null;
  successMessage: string | null;
}

/** The red and the green message on top of the page, until the next place. */
export const pageNotices: PageNotices = observable(
  { siteError: null, tryAgain: null, successMessage: null },
  {},
  { deep: false },
);

export function setSiteError(siteError: string | null, tryAgain: (() => void) | null = null): void {
  runInAction(() => Object.assign(pageNotices, { siteError, tryAgain }));
}

export function showSuccess(successMessage: string | null): void {
  pageNotices.successMessage = successMessage;
}

export function clearPageNotices(): void {
  setSiteError(null);
  showSuccess(null);
}
