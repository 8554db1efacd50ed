import type { UiText } from "../../core/api/api_error";

/** One part of the title line. */
export interface TitleSection {
  text?: string;
  /** A picture's address. */
  image?: string;
  imageAltText?: string;
  onImageClick?: () => void;
  linkText?: string;
  /** Runs on the link and on the small arrow that `selector` adds. */
  callback?: () => void;
  selector?: boolean;
}

/** How the page around a screen looks, where it differs from most. */
export interface Frame {
  /** Nothing stands above the screen. */
  fillsWindow?: boolean;
  /** Wide windows leave room at the side for the panel of the class, which shows its name. */
  hasClassPanel?: boolean;
  /** Where one is: a title in the middle, or the steps that lead there. */
  title?: string | readonly TitleSection[];
  /** What screen readers hear as the screen's name, where others see it. */
  spokenTitle?: string;
  /** For the browser's tab. */
  windowTitle?: UiText;
  /** The green button that begins something new. */
  hasPlus?: boolean;
  hasBackButton?: boolean;
  /** Without the menu of whoever is signed in. */
  hidesAccount?: boolean;
  /** On steps of signing in. Those of the account that one is about to leave would mislead. */
  hidesMessages?: boolean;
  isWhite?: boolean;
  /** A selector of what the skip link focuses. */
  content?: string;
}
