import type { ReactElement } from "react";
import type { TextKey } from "./tables";
import type { TextValues } from "./text_tables";
import { findText, t } from "./texts";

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
  // An element without words of its own breaks the line.
  return showTyped(
    withTags(text)
      .replace(/<(\d+)(\/>|><\/\1>)/g, "\n")
      .replace(/<\/?\d+>/g, ""),
  );
}

/** Stands for "<" in what people have typed, which may look like a tag. */
const TYPED = "\uE000";

/** The text with its numbered tags. Pass its pieces through `showTyped` when the tags are taken out. */
export function withTags({ i18nKey, values = {}, defaults }: LocalizationKey): string {
  const hideTyped = (value: unknown): unknown => {
    if (typeof value === "string") return value.replaceAll("<", TYPED);
    return Array.isArray(value) ? value.map(hideTyped) : value;
  };
  const safe = Object.fromEntries(Object.entries(values).map(([name, value]) => [name, hideTyped(value)]));
  return defaults === undefined ? t(i18nKey as TextKey, safe) : (findText(i18nKey, safe) ?? defaults);
}

export function showTyped(text: string): string {
  return text.replaceAll(TYPED, "<");
}
