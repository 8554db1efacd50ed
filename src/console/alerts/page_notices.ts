import { observable, runInAction } from "mobx";

interface PageNotices {
  siteError: string | null;
  successMessage: string | null;
}

/** The red and the green message on top of the page, until the next place. */
export const pageNotices: PageNotices = observable(
  { siteError: null, successMessage: null },
  {},
  { deep: false },
);

export function setSiteError(siteError: string | null): void {
  runInAction(() => (pageNotices.siteError = siteError));
}

export function showSuccess(successMessage: string | null): void {
  runInAction(() => (pageNotices.successMessage = successMessage));
}

export function clearPageNotices(): void {
  setSiteError(null);
  showSuccess(null);
}
