import { getLanguageName } from "../../strings/language_names";

/** A caption file of a video. */
export interface CaptionRecord {
  languageCode: string;
  captionSrc?: string;
  captionSrc_S3id?: string;
}

/** The most common ones stand first. */
export const PRIMARY_LANGUAGES = ["en", "es", "zh-Hans"];

export const CAPTION_LANGUAGES = [
  ...PRIMARY_LANGUAGES,
  ..."ar zh-Hant nl fr de hu it ja ko lt pl pt ro ru th tr vi".split(" "),
];

export function captionLanguageName(code: string): string {
  return getLanguageName(code) ?? code;
}
