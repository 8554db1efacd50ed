const languageOf = (tag: string) => tag.toLowerCase().split(/[-_]/)[0];

/** Whether a translation would help this reader. "en" and "en-US" are the same language. */
export function isForeignLanguage(tag?: string | null): boolean {
  return Boolean(tag) && languageOf(tag!) !== languageOf(navigator.language);
}
