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
  // Hmong, Haitian Creole, Somali and Khmer.
  und: ["Hnub Friday tsis muaj kawm ntawv", "Mèsi anpil", "Jimcaha ma jirto iskuul", "សាលារៀន"],
  undefined: ["👍", "12 + 7 = 19", ""],
};

test("the language of a text is known where a translation may be needed", () => {
  const found = Object.entries(TEXTS).flatMap(([language, texts]) =>
    texts.map((text) => [text, language, String(languageOf(text))]),
  );
  expect(found.filter(([, language, guess]) => guess !== language)).toEqual([]);
});
