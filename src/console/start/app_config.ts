import { observable, runInAction } from "mobx";
import type { ReactNode } from "react";
import { isMobileWebviewApp } from "../../core/environment/environment";
import type { UiText } from "../../core/api/api_error";
import type { ErrorDict } from "../../core/records/errors";
import { localized } from "../../strings";

/** Events of `callbacksService`. */
export const AppEvents = {
  /** Brings the text for the red message on top of the page. */
  SITE_ERROR: "consoleApp.site_error",
} as const;

/** One part of the title line. */
export interface PageTitleSection {
  text?: string;
  /** A picture's address. */
  image?: string;
  imageAltText?: string;
  onImageClick?: () => void;
  link?: string;
  linkText?: string;
  /** Runs on the link and on the small arrow that `selector` adds. */
  callback?: () => void;
  selector?: boolean;
}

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
  /** Within the phone app. */
  isHubkit: boolean;

  showHeader: boolean;
  /** The header leaves room for the panel of the class. */
  useShortHeader: boolean;
  showUserMenu: boolean;
  userMenuAriaLabel: string;
  showBackButton: boolean;
  /** The button that opens the settings of the class. */
  canShowWrenchIcon: boolean;
  /** The green plus. */
  showItemButton: boolean;
  /** Until the first screen stands, a mere shape holds the place of the messaging button. */
  showDummyButton: boolean;

  pageTitle: readonly PageTitleSection[];
  /** Without both, only screen readers tell the title. */
  showPageTitle: boolean;
  showPageTitleMobile: boolean;
  screenReaderPageTitle: string | null;
  /** For the browser's tab: words, or a text by its key. */
  windowTitle: UiText;
  windowTitleCount: number | null;

  /** The red and the green message on top of the page. */
  siteError: string | null;
  siteErrorAction: { message: string; onClickFn: () => void } | null;
  successMessage: ReactNode;
  cleverSignout: boolean;
  classlinkSignout: boolean;
  /** Stands in place of the whole frame. */
  ltiError: LtiError | null;
  /** One alert was enough: this error shows no other until the next screen. */
  blockErrorMessage: boolean;

  /** The side menu is open. */
  shadowPageContent: boolean;
  showAccountSwitchingModal: boolean;
  whiteBackground: boolean;
  /** A selector of what the skip link focuses. */
  skipNavLocator: string | null;
  /** The back gesture of the phone app would take a drawing away. */
  disableBackGesture: boolean;

  /** The panel of the class, and what it offers. */
  showClassNav: boolean;
  /** The name of the class view, such as "Progress". */
  view: string | null;
  showBlogView: boolean;
  showFilterButton: boolean;
  showClassCodeButton: boolean;
  showJoinCodeButton: boolean;
  showHamburgerMenu: boolean;

  /** The post on show. */
  itemId: string | null;
  /** Somebody has moved within the console, so "back" leads to one of its screens. */
  haveNavigated: boolean;
  /** A timer of the screen, which ends with it. */
  updateSeenStateFn: ReturnType<typeof setInterval> | null;
}

/** What another screen finds before it sets its own. */
const newScreen = {
  showUserMenu: true,
  showBackButton: false,
  canShowWrenchIcon: false,
  showPageTitleMobile: false,
  cleverSignout: false,
  classlinkSignout: false,
  showBlogView: false,
  showFilterButton: false,
  showClassCodeButton: false,
  showJoinCodeButton: false,
  showHamburgerMenu: false,
  whiteBackground: false,
  disableBackGesture: false,
  blockErrorMessage: false,
  siteError: null,
  siteErrorAction: null,
  successMessage: null,
  view: null,
  screenReaderPageTitle: null,
  itemId: null,
  updateSeenStateFn: null,
} satisfies Partial<AppConfig>;

/** What goes even when the screen stays and only its sub-page or its search changes. */
const newPlace = {
  siteError: null,
  siteErrorAction: null,
  successMessage: null,
  blockErrorMessage: false,
} satisfies Partial<AppConfig>;

const startValues = (): AppConfig => ({
  ...newScreen,
  isHubkit: isMobileWebviewApp(),
  showHeader: true,
  useShortHeader: false,
  userMenuAriaLabel: "Account Settings",
  showItemButton: false,
  showDummyButton: true,
  pageTitle: [],
  showPageTitle: true,
  windowTitle: "",
  windowTitleCount: null,
  ltiError: null,
  shadowPageContent: false,
  showAccountSwitchingModal: false,
  skipNavLocator: null,
  showClassNav: true,
  haveNavigated: false,
});

/** Change it in actions, or with `updateAppConfig`. Lists and records in it are replaced, never changed in place. */
export const appConfig: AppConfig = observable(startValues(), {}, { deep: false });

export function updateAppConfig(changes: Partial<AppConfig>): void {
  runInAction(() => Object.assign(appConfig, changes));
}

export function restartAppConfig(): void {
  endSeenStateTimer();
  updateAppConfig(startValues());
}

export function clearForNewScreen(): void {
  endSeenStateTimer();
  updateAppConfig(newScreen);
}

export function clearForNewPlace(): void {
  updateAppConfig(newPlace);
}

function endSeenStateTimer(): void {
  if (appConfig.updateSeenStateFn !== null) clearInterval(appConfig.updateSeenStateFn);
}

/** The text for the browser's tab, with the number of unread things in front. */
export function getWindowTitle(): string {
  const title = localized(appConfig.windowTitle) || "Kivora";
  return appConfig.windowTitleCount ? `(${appConfig.windowTitleCount}) ${title}` : title;
}

export function clearLtiError(): void {
  updateAppConfig({ ltiError: null });
}

export function setShowAccountSwitchingModal(showAccountSwitchingModal: boolean): void {
  updateAppConfig({ showAccountSwitchingModal });
}
