/** Signs that phones and word processors put in the place of those on a keyboard. */
const TYPED_SIGNS: [signs: RegExp, typed: string][] = [
  [/[‘’‛ʻʼ′´]/g, "'"],
  [/[“”„‟″]/g, '"'],
  [/[‐‑‒–—−]/g, "-"],
  [/\s/g, " "],
  // Unicode counts their strokes and dots as part of the letter: Łukasz stood behind Zofia.
  [/[łŁ]/g, "l"],
  [/[øØ]/g, "o"],
  [/[đĐ]/g, "d"],
  [/ı/g, "i"],
];

/** How names and titles are compared in searches: as one types them, without capitals and accents. */
export function folded(text: string): string {
  // Most names are like that, and a search folds all of a school's.
  if (/^[ -~]*$/.test(text)) return text.toLowerCase();
  let typed = text.normalize("NFD").replace(/\p{M}/gu, "");
  for (const [signs, sign] of TYPED_SIGNS) typed = typed.replace(signs, sign);
  return typed.toLowerCase();
}

/** Whether the words hold what somebody has typed. */
export function holdsText(words: string, typed: string): boolean {
  return folded(words).includes(folded(typed.trim()));
}
