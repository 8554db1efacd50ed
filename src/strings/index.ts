export { dayjs, formatAmount, inOwnOrder, isDayFirst } from "./dates";
export {
  getDeviceDetectedLanguage,
  initI18next,
  setUseDeviceLanguage,
  setUserLanguage,
  useI18nDirection,
} from "./language";
export { type LocalizationKey, isLocalizationKey, localized } from "./localization_key";
export { I18NProvider, StringTrans, Trans, useText } from "./string_trans";
export type { TextKey } from "./tables";
export {
  availableLocales,
  findText,
  loadi18nNamespaces,
  loadTextsOfSchools,
  loadTextsOfScreens,
  localizationKeyExists,
  t,
} from "./texts";
export { today } from "./today";
export { directionOf, isolated } from "./text_tables";
export type { TextValues } from "./text_tables";
