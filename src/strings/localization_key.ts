import type { ReactElement } from "react";
import type { TextKey } from "./tables";
import { findText, t, type TextValues } from "./texts";

/** A text passed by reference, so that it is read in the language of the moment at which it is shown. */
export type LocalizationKey = {
  values?: TextValues;
  /** What the numbered tags of the text stand for: element 1 takes the words between "<1>" and "</1>". */
  components?: Readonly<Record<number, ReactElement>>;
} & (
  | { i18nKey: TextKey; defaults?: undefined }
  /** A key put together from a code may not exist; `defaults` is shown then. */
  | { i18nKey: string; defaults: string }
);

export function isLocalizationKey(value: unknown): value is LocalizationKey {
  return typeof value === "object" && value !== null && "i18nKey" in value && value.i18nKey != null;
}

/** The words themselves, for places that take no elements: window titles and the alerts of the phone app. */
export function localized(text: LocalizationKey | string): string {
  if (typeof text === "string") return text;
  if (text.defaults === undefined) return t(text.i18nKey, text.values);
  return findText(text.i18nKey, text.values) ?? text.defaults;
}
