import { SHORT_CODES, shortCodePicture } from "../pictures/short_codes";

type TextSegment =
  | { isShortcut: false; text: string }
  /** `text` is the code without its colons. */
  | { isShortcut: true; text: string; picture: string };

/** Splits a text at its short codes. Codes count in any letter case. */
export function splitShortCodes(text: string): TextSegment[] {
  const segments: TextSegment[] = [];
  let words = 0;
  let colon = text.indexOf(":");
  while (colon >= 0) {
    // Some letters before it become two in lower case, which would move the whole text.
    const found = SHORT_CODES.find(([code]) => text.slice(colon, colon + code.length).toLowerCase() === code);
    if (found) {
      const [code, file] = found;
      if (colon > words) segments.push({ isShortcut: false, text: text.slice(words, colon) });
      segments.push({ isShortcut: true, text: code.slice(1, -1), picture: shortCodePicture(file) });
      words = colon + code.length;
    }
    colon = text.indexOf(":", found ? words : colon + 1);
  }
  if (words < text.length) segments.push({ isShortcut: false, text: text.slice(words) });
  return segments;
}
