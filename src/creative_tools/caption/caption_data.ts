import type { CaptionData } from "../../canvas";

/** Words or a voice. */
export function hasCaption({ text, audio }: CaptionData): boolean {
  return Boolean(text || audio?.audioUrl);
}

/** What the page says when its caption has changed; nothing when it says the same as before. */
export function captionChange(before: CaptionData, after: CaptionData): string | undefined {
  const isSame =
    (before.text || "") === (after.text || "") && before.audio?.audioUrl === after.audio?.audioUrl;
  if (isSame) return undefined;
  if (!hasCaption(after)) return "Caption deleted";
  return hasCaption(before) ? "Caption updated" : "Caption added";
}
