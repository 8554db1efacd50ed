// The smallest of its tables: the others know more single words, but take up to 140 MB, and seconds to load.
import { eld } from "eld/extrasmall";
import { UNDETERMINED } from "../../src/core/shared/undetermined";

/** What is about as likely in English is English: few texts of three words belong to one language alone. */
const HEAD_START = 0.05;
/** Right guesses score more. Below are languages that it doesn't know, such as Somali, and mere coincidence. */
const LEAST_SCORE = 0.55;

const detector = eld.newInstance();
// Addresses look English.
detector.enableTextCleanup(true);

/**
 * Of a text, or of its beginning if it is long; none where there is nothing to read. Whoever reads that language is
 * offered no translation, so it is `UNDETERMINED` where we can't tell.
 */
export function languageOf(text: string): string | undefined {
  if (!/\p{L}/u.test(text)) return undefined;
  const { language, getScores } = detector.detect(text);
  const scores = getScores();
  const score = scores[language] ?? 0;
  // It knows nothing like it: "Wow!", or words of Khmer.
  if (!score) return /(?!\p{ASCII})\p{L}/u.test(text) ? UNDETERMINED : "en";
  if (score < LEAST_SCORE) return UNDETERMINED;
  return (scores.en ?? 0) + HEAD_START > score ? "en" : language;
}

/** What a record tells of its text, for pages that offer a translation. */
export function translationFields(text?: string | null): {
  text_lang?: string;
  text_can_translate?: boolean;
} {
  const text_lang = text ? languageOf(text) : undefined;
  return text_lang ? { text_lang, text_can_translate: true } : {};
}

/** Nothing leaves the machine, so the translation is made up, and says so. */
export function translate(text: string, language: string): string {
  return `[${language}] ${text} [${language}]`;
}
