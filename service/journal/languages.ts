// The smallest of its tables: the others know more single words, but take up to 140 MB, and seconds to load.
import { eld } from "eld/extrasmall";
import { UNDETERMINED } from "../../src/core/shared/undetermined";

/** English that people also put before a language of their own. */
const GREETINGS = "good great happy hello hi love miss mr mrs ms omg thank thanks thx wow you";

/** By which short texts are told: of single words the detector knows few, and takes "Hello" for Italian. */
const WORDS = {
  es: "hola gracias muy por que qué feliz felicidades buen buenos buenas maestra hoy mañana hijo hija está niña amor hermoso hermosa tiene tengo estoy eres están llego llega llegamos necesita necesito puede puedo siente quiero gusta gustan extraño fiebre perdió olvidó dónde cuándo cómo también",
  fr: "bonjour merci très bonne maîtresse anniversaire c'est je demain d'accord",
  de: "hallo danke guten sehr schön bitte und heute",
  it: "grazie buongiorno buon buona molto oggi bravissimo bravissima",
  pt: "obrigado obrigada muito bom boa parabéns não",
  ht: "bonjou mèsi anpil",
  pl: "dziękuję dzień bardzo",
  tr: "teşekkürler çok aferin",
  vi: "cảm chúc",
  en: `and by is my the ${GREETINGS}`,
};
const LANGUAGE_OF = new Map(
  Object.entries(WORDS).flatMap(([language, words]) =>
    words.split(" ").map((word) => [word, language] as const),
  ),
);

/** What is about as likely in English is English: few texts belong to one language alone. */
const HEAD_START = 0.05;
/** Right guesses score more. Below are languages that it doesn't know, such as Somali, and mere coincidence. */
const LEAST_SCORE = 0.55;
/** Names, typos and a few words of English may look like anything, but not as much as this. */
const SURE = { lead: 0.24, ofTwoWords: 0.79, ofMore: 0.74 };
/** "Felix, Hana, Ida and Mateo" is English: names among English words score less than sentences of another language. */
const SCORE_OF_NAMES = 0.7;

/**
 * After "Hi Ms. Rivera" these say nothing of the language. The first four don't stand among `WORDS`: "Birthday ni Ana bukas"
 * is Tagalog.
 */
const NAME_OR_GREETING = new RegExp(
  String.raw`(?<!\p{L})(?:morning|afternoon|evening|birthday|${GREETINGS.replaceAll(" ", "|")}|\p{Lu}[\p{L}\p{M}'’]*)(?!\p{L})`,
  "gu",
);
const FOREIGN_LETTER = /(?!\p{ASCII})\p{L}/u;

const detector = eld.newInstance();
// Addresses look English.
detector.enableTextCleanup(true);

function guess(text: string) {
  const { language, getScores } = detector.detect(text);
  const scores = getScores();
  return { language, score: scores[language] ?? 0, english: scores.en ?? 0 };
}

/**
 * Of a text, or of its beginning if it is long; none where there is nothing to read, or too little to tell. Whoever reads that
 * language is offered no translation, so a long text that we can't place is `UNDETERMINED`. A short one is foreign to
 * readers of English only where that is sure.
 */
export function languageOf(text: string): string | undefined {
  if (!/\p{L}/u.test(text)) return undefined;
  const { language, score, english } = guess(text);
  const words = new Set(
    text
      .toLowerCase()
      .replaceAll("’", "'")
      .match(/[\p{L}\p{M}']+/gu),
  );
  const known = Array.from(words, (word) => LANGUAGE_OF.get(word)).filter((of) => of !== undefined);
  const isLatin = !/[^\p{Script=Latin}\P{L}]/u.test(text);
  if (isLatin && words.size < (known.length || english ? 5 : 4)) {
    const sureScore = words.size > 2 ? SURE.ofMore : SURE.ofTwoWords;
    const isSure = words.size > 1 && score >= Math.max(sureScore, english + SURE.lead);
    const foreign = known.find((of) => of !== "en");
    if (isSure && (foreign || !known.length)) return language;
    const isLikeEnglish = english > 0 && score < english + SURE.lead;
    return foreign ?? (known.length || isLikeEnglish || !score ? "en" : undefined);
  }
  // It knows nothing like it: words of Khmer.
  if (!score) return FOREIGN_LETTER.test(text) ? UNDETERMINED : "en";
  if (score < SCORE_OF_NAMES && known.includes("en")) {
    const foreign = languageAfterGreeting(text);
    if (foreign) return foreign;
    if (known.every((of) => of === "en")) return "en";
  }
  if (score < LEAST_SCORE) return UNDETERMINED;
  return english + HEAD_START > score ? "en" : language;
}

/** "Hi Ms. Rivera, Zosia spóźni się do szkoły" is Polish. */
function languageAfterGreeting(text: string): string | undefined {
  const rest = text.replace(NAME_OR_GREETING, "");
  // Chinese has no spaces, and "thank u mama n papa" is English.
  const words = rest.match(/\p{Ideographic}{1,2}|[\p{L}\p{M}']{2,}/gu) ?? [];
  const known = words.map((word) => LANGUAGE_OF.get(word)).filter((of) => of !== undefined);
  // Two words are enough where one is known: "Felix tiene fiebre".
  if (words.length + known.length < 3 || known.includes("en")) return undefined;
  const { language, score, english } = guess(rest);
  const leastScore = words.length > 2 ? SURE.ofMore : SCORE_OF_NAMES;
  // English words have no such letters.
  const sureScore = FOREIGN_LETTER.test(rest) ? LEAST_SCORE : leastScore;
  return score >= Math.max(sureScore, english + SURE.lead) ? language : undefined;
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
