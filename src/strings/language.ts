import { useEffect } from "react";
import { scriptOnDemand } from "../core/utils/load_on_demand";
import { dateLanguage } from "./date_language";
import { isPseudoLocalizationOn } from "./pseudo_localization_options";
import { useText } from "./string_trans";
import { DEFAULT_LOCALE, loadTextsOfScreens, textDirection } from "./texts";

// The first screen does without them, the next one will want them.
scriptOnDemand(loadTextsOfScreens);

let deviceLanguage = DEFAULT_LOCALE;

/** Called once at the start, with what the phone app tells about the device, if there is one. */
export function initI18next(host?: { deviceLanguage?: string | null }) {
  deviceLanguage = host?.deviceLanguage ?? navigator.languages[0] ?? navigator.language ?? DEFAULT_LOCALE;
  setUserLanguage(deviceLanguage);
  if (isPseudoLocalizationOn()) void import("./pseudo_localization").then((pseudo) => pseudo.start());
}

export function getDeviceDetectedLanguage() {
  return deviceLanguage;
}

/** Texts are English for everybody so far; dates follow the language. Plain "en" leaves their form to the device. */
export function setUserLanguage(language?: string | null) {
  const isPlain = !language || language === DEFAULT_LOCALE;
  dateLanguage.set(isPlain ? deviceLanguage : language);
}

export function setUseDeviceLanguage() {
  setUserLanguage(deviceLanguage);
}

/** Keeps the page in the direction in which its texts are read. */
export function useI18nDirection() {
  useText();
  const direction = textDirection();
  useEffect(() => {
    document.body.dir = direction;
  }, [direction]);
}
