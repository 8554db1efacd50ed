/** Whether the words hold what somebody has typed, in capitals or not, with accents or without. */
export function holdsText(words: string, text: string): boolean {
  return plain(words).includes(plain(text));
}

function plain(text: string): string {
  return text.normalize("NFD").replace(/\p{M}/gu, "").toLowerCase();
}
