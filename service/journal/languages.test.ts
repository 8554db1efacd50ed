/*
 * Holds `languageOf` to sample phrases, from single words to sentences. English with names and
 * typos may give "en" or no language, but never a foreign one, while short foreign phrases must
 * give exactly their own. The samples pull against each other: a looser threshold or a new word in
 * `WORDS` that helps one group can break another, so run them all after any change there.
 */
import { expect, test } from "vitest";
import { languageOf } from "./languages";

/** As teachers and families write them. */
const TEXTS: Record<string, string[]> = {
  en: [
    "There is no school on Friday",
    "Picture day is next Tuesday!",
    "Reminder: permission slips are due Wednesday.",
    "Bus 12 will be 20 minutes late",
    "Great job!",
    "I like cats",
    "Wow!",
    "Dinosaurs 🦕",
    "Slides: https://example.org/das/ist/der/garten",
    // Who reads one half needs no other.
    "There is no school on Friday. No hay clases el viernes.",
  ],
  es: ["Mañana no hay clases", "Por favor traigan una botella de agua", "¡Muy bien!", "Gracias"],
  fr: ["Pas d'école vendredi", "N'oubliez pas les bottes de pluie", "Très bien"],
  de: ["Bitte morgen Turnschuhe mitbringen", "Sehr gut!"],
  pt: ["Não há aula na sexta-feira", "Por favor tragam um lanche"],
  it: ["Venerdì non c'è scuola", "Portate gli stivali domani"],
  vi: ["Xin mang theo áo mưa ngày mai", "Cảm ơn cô"],
  ar: ["لا توجد مدرسة يوم الجمعة"],
  zh: ["星期五不上课"],
  ht: ["Mèsi anpil"],
  // Hmong, Somali and Khmer.
  und: ["Hnub Friday tsis muaj kawm ntawv", "Jimcaha ma jirto iskuul", "សាលារៀន"],
  undefined: ["👍", "12 + 7 = 19", ""],
};

/** As families and teachers write them, with names, typos and emoji. */
const EVERYDAY = `
Hello | Hi Ms. Rivera | Good morning! | Okay | Ok | Yes please | Thanks! | Thx | thank u so much | Ty | You're welcome
Happy birthday! | Happy Birthday Zoë!! 🎂 | Happy 7th birthday Amara | Congrats | Merry Christmas | Welcome back
Wow so cute | omg so cute 😍 | Aww so sweet | Beautiful | beautifull colors | Super! | Fantastic | Love it | haha | Yay!
Great job Felix | Nice work José | awsome job buddy | Bravo Felix | So proud of you | Proud mama | My baby | Fun!
Felix is sick today | Sorry, running late | Dentist at 2 | Mrs. Lee | Felix Marchetti | Mateo Herrera | Ida & Hana
Pizza lunch | Bake sale | Spelling | Volcano | Self-portrait | Basketball | My cat | Dog | PE tomorrow, wear sneakers
Great job Mateo, Lucía, Sofía and Diego | Happy birthday Stanisław and Małgorzata | Hi Ms. Rivera, Zosia Kowalska here
Pizza, pasta, tacos and sushi | my favorit food is pitsa and pasta | Las Vegas | valentina melo | Carmen Rodriguez Gonzalez
thank u mama n papa | Hola Ms. Rivera, Felix is sick today | Gracias Ms. Rivera, see you tomorrow | Thank you mi amor, love mom
`;

// Phrases are separated by " | " within a line and by the line break between lines; `trim` keeps
// the outer breaks from adding empty phrases.
test.each(EVERYDAY.trim().split(/ \| |\n/))("who reads English needs no translation of %s", (text) => {
  // "Great job!" gives "en" whatever the detector scores: two words are under the limit of 5,
  // "great" is a known English word and no foreign one is known.
  expect(["en", undefined]).toContain(languageOf(text));
});

// None of these words is in `WORDS`, so the detector's scores decide. "Bellissimo" can't count as
// sure, being a single word, and stays without a language as long as English scores nothing or
// trails by at least 0.24.
test.each(["Mi mamá", "Bien joué", "Bellissimo"])("who reads the language of %s needs none", (text) =>
  expect(languageOf(text)).toBeUndefined(),
);

// "Hola" is told by `WORDS` alone. "Good morning Ms. Rivera, Felix tiene fiebre" has seven words,
// too many for the short path; if its score is under 0.7, names and greetings are cut, and "tiene
// fiebre" passes the minimum of 3 with two words, both known.
test.each(
  Object.entries({
    es: "Hola | Muchas gracias, maestra | Gracias Ms. Rivera | Qué lindo | Feliz cumpleaños Felix | Ana está enferma | Tiene fiebre | Llego tarde | Estoy orgullosa de ti | Te extraño | Good morning Ms. Rivera, Felix tiene fiebre | Good morning Ms. Rivera, gracias por todo",
    fr: "Bonjour | Merci | Joyeux anniversaire Zoé | C'est magnifique | À demain | Zoé est malade aujourd’hui",
    de: "Hallo | Danke schön | Guten Morgen | Alles Gute zum Geburtstag | Lena ist heute krank",
    it: "Grazie | Grazie mille | Molto bene | Buon compleanno | Oggi Marco è malato",
    pt: "Obrigada | Muito bem | Bom dia | Parabéns | Ele está doente hoje e não vai à escola",
    pl: "Dziękuję | Dzień dobry | Wszystkiego najlepszego | Jutro nie ma szkoły | Hi Ms. Rivera, Zosia spóźni się do szkoły",
    tr: "Teşekkürler | Çok güzel | Bugün okula gelemeyecek",
    ko: "Hi Ms. Rivera, 하나가 오늘 아파요",
    zh: "Hi Ms. Rivera, 小明今天生病了",
    tl: "Maraming salamat | Ang galing mo anak | Birthday ni Ana bukas",
  }).flatMap(([language, texts]) => texts.split(" | ").map((text) => [text, language])),
)("%s is %s", (text, language) => {
  expect(languageOf(text)).toBe(language);
});

// "12 + 7 = 19" has no letter and returns before the detector is asked. Khmer isn't Latin script,
// so it skips the rules for short texts and can come out as undetermined despite its length.
test("the language of a text is known where a translation may be needed", () => {
  // `String` is needed because object keys are strings: a missing language has to equal the key
  // "undefined".
  const found = Object.entries(TEXTS).flatMap(([language, texts]) =>
    texts.map((text) => [text, language, String(languageOf(text))]),
  );
  // Comparing the list of mismatches with an empty one shows every wrong guess in a single
  // failure, each with its text and expected language.
  expect(found.filter(([, language, guess]) => guess !== language)).toEqual([]);
});
