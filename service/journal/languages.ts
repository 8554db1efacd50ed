/** Words that are frequent in one language and rare in the others. */
const WORDS: Record<string, string> = {
  en: "the and is was my we it with of to you are this i",
  es: "el los las y es mi una con que por para muy más está nosotros hay",
  fr: "le les et est mon une avec que pour très nous dans je c'est des il",
  de: "der die das und ist mein ein mit wir ich für sehr nicht auf war",
  it: "il gli e è mio una con che per molto noi sono della nel abbiamo",
  pt: "o os e é meu uma com que para muito nós não está do da",
};

const SCRIPTS: [language: string, letters: RegExp][] = [
  ["ja", /[\p{Script=Hiragana}\p{Script=Katakana}]/u],
  ["zh", /\p{Script=Han}/u],
  ["ko", /\p{Script=Hangul}/u],
  ["ar", /\p{Script=Arabic}/u],
  ["he", /\p{Script=Hebrew}/u],
  ["ru", /\p{Script=Cyrillic}/u],
  ["el", /\p{Script=Greek}/u],
  ["hi", /\p{Script=Devanagari}/u],
];

const known = Object.entries(WORDS).map(([language, words]) => ({
  language,
  words: new Set(words.split(" ")),
}));

/** Letters that are looked at: the rest hardly changes the guess, and feeds have hundreds of texts. */
const BEGINNING = 500;

/** A guess, and how sure it is, from 0 to 1. Short texts count as English, but hardly surely. */
export function detectLanguage(whole: string): { language: string; confidence: number } {
  const text = whole.slice(0, BEGINNING);
  const script = SCRIPTS.find(([, letters]) => letters.test(text));
  if (script) return { language: script[0], confidence: 0.99 };
  const words = text.toLowerCase().match(/[\p{L}']+/gu) ?? [];
  const scores = known
    .map(({ language, words: frequent }) => ({
      language,
      score: words.filter((word) => frequent.has(word)).length,
    }))
    .sort((one, other) => other.score - one.score);
  const [best, next] = scores as [(typeof scores)[0], (typeof scores)[0]];
  // Many such words, and few that another language shares.
  const confidence = best.score && (best.score / (best.score + 0.5)) * (1 - (next.score / best.score) ** 2);
  return { language: best.language, confidence };
}

export function languageOf(text: string): string {
  return detectLanguage(text).language;
}

/** Nothing leaves the machine, so the translation is made up, and says so. */
export function translate(text: string, language: string): string {
  return `[${language}] ${text} [${language}]`;
}
