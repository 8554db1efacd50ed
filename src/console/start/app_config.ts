import { observable, runInAction } from "mobx";
import type { ReactNode } from "react";
import type { UiText } from "../../core/api/api_error";
import type { ErrorDict } from "../../core/records/errors";

/** Events of `callbacksService`. */
export const AppEvents = {
  /** Brings the text for the red message on top of the page. */
  SITE_ERROR: "consoleApp.site_error",
} as const;

/** What the LMS pages show in place of alerts. */
export interface LtiError {
  uiTitle?: UiText;
  uiMessage?: UiText;
  code?: ErrorDict["error_code"];
  /** The screen couldn't load; perhaps it can now. */
  canRetry?: boolean;
}

/**
 * How the page around the current screen looks. Screens change the frame only through these fields; most of them go
 * back to their start values when another screen opens.
 */
export interface AppConfig {
  /** For the browser's tab, while a part of the screen has a name of its own, such as an open activity. */
  windowTitle: UiText;
  windowTitleCount: number | null;

  /** The red and the green message on top of the page. */
  siteError: string | null;
  successMessage: ReactNode;
  cleverSignout: boolean;
  classlinkSignout: boolean;
  /** Stands in place of the whole frame. */
  ltiError: LtiError | null;
  /** One alert was enough: this error shows no other until the next screen. */
  blockErrorMessage: boolean;

  showAccountSwitchingModal: boolean;

  /** The panel of the class, and what it offers. */
  showClassNav: boolean;

  /** Somebody has moved within the console, so "back" leads to one of its screens. */
  haveNavigated: boolean;
}

/** What another screen finds before it sets its own. */
const newScreen = {
  cleverSignout: false,
  classlinkSignout: false,
  blockErrorMessage: false,
  siteError: null,
  successMessage: null,
} satisfies Partial<AppConfig>;

/** What goes even when the screen stays and only its sub-page or its search changes. */
const newPlace = {
  siteError: null,
  successMessage: null,
  blockErrorMessage: false,
} satisfies Partial<AppConfig>;

const startValues = (): AppConfig => ({
  ...newScreen,
  windowTitle: "",
  windowTitleCount: null,
  ltiError: null,
  showAccountSwitchingModal: false,
  showClassNav: true,
  haveNavigated: false,
});

/** Change it in actions, or with `updateAppConfig`. Lists and records in it are replaced, never changed in place. */
export const appConfig: AppConfig = observable(startValues(), {}, { deep: false });

export function updateAppConfig(changes: Partial<AppConfig>): void {
  runInAction(() => Object.assign(appConfig, changes));
}

export function restartAppConfig(): void {
  updateAppConfig(startValues());
}

export function clearForNewScreen(): void {
  updateAppConfig(newScreen);
}

export function clearForNewPlace(): void {
  updateAppConfig(newPlace);
}

export function clearLtiError(): void {
  updateAppConfig({ ltiError: null });
}

export function setShowAccountSwitchingModal(showAccountSwitchingModal: boolean): void {
  updateAppConfig({ showAccountSwitchingModal });
}
