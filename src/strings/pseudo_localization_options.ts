import { isTestEnvironment } from "../core/environment/environment";

/** Shows on test hosts where texts don't come from the tables, or have no room to grow in translation. */
interface PseudoLocalizationOptions {
  enabled: boolean;
  /** "i18n" changes the texts of the tables, "all" every text on the page. */
  type: "i18n" | "all";
  languageToPseudo: string;
  /** How often vowels are written, to make texts longer. */
  letterMultiplier: number;
}

const STORAGE_KEY = "__pseudo_localization_options__";

export function readPseudoLocalizationOptions(): PseudoLocalizationOptions {
  const stored = JSON.parse(localStorage.getItem(STORAGE_KEY) ?? "{}") as Partial<PseudoLocalizationOptions>;
  return { enabled: false, type: "i18n", languageToPseudo: "en", letterMultiplier: 2, ...stored };
}

/** They take effect when the page is loaded again. */
export function savePseudoLocalizationOptions(options: PseudoLocalizationOptions) {
  localStorage.setItem(STORAGE_KEY, JSON.stringify(options));
}

export function isPseudoLocalizationOn() {
  return isTestEnvironment(location.host) && readPseudoLocalizationOptions().enabled;
}
