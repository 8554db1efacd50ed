/*
 * Replaces plain letters with accented ones and lengthens the vowels. `start` reads the stored
 * options and takes one of two ways: it rewrites the tables after loading them and has the texts
 * drawn again, or it rewrites the page itself and then watches it for changes.
 */
import { readPseudoLocalizationOptions } from "./pseudo_localization_options";
import { DEFAULT_LOCALE, loadi18nNamespaces, redrawTexts, textTables } from "./texts";

const PLAIN = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
/**
 * Runs parallel to `PLAIN`, with one character for each letter in the same place.
 */
const ACCENTED = "àƀçđéƒğĥíĵķļɱñóþɋŕšŧúṽŵẋýžÀƁÇĐÉƑĞĤÍĴĶĻṀÑÓÞɊŔŠŦÚṼŴẊÝŽ";

/** Placeholders, nested texts and tags must stay as they are. */
const LETTER_OR_MARKUP = /\{\{.*?\}\}|\$t\(.*?\)|<[^>]*>|[a-z]/gi;

export function toPseudo(text: string, letterMultiplier: number): string {
  return text.replace(LETTER_OR_MARKUP, (found) => {
    const letter = ACCENTED[PLAIN.indexOf(found)];
    // Markup is matched whole, so it is longer than one character and goes back untouched.
    if (found.length > 1 || !letter) return found;
    return /[aeiou]/i.test(found) ? letter.repeat(letterMultiplier) : letter;
  });
}

export async function start() {
  const { type, languageToPseudo, letterMultiplier } = readPseudoLocalizationOptions();
  const rewrite = (text: string) => toPseudo(text, letterMultiplier);
  if (type === "all") return rewritePage(rewrite);
  await loadi18nNamespaces();
  if (languageToPseudo === DEFAULT_LOCALE) textTables.rewrite(rewrite);
  redrawTexts();
}

/** A text that is rewritten already holds no plain letters, so its own change ends here. */
function rewritePage(rewrite: (text: string) => string) {
  const rewriteBelow = (node: Node) => {
    const texts = document.createTreeWalker(node, NodeFilter.SHOW_TEXT);
    for (let text: Node | null = node; text; text = texts.nextNode()) {
      if (text instanceof Text && text.parentElement?.closest("style, script") === null) {
        const rewritten = rewrite(text.data);
        if (rewritten !== text.data) text.data = rewritten;
      }
    }
  };
  rewriteBelow(document.body);
  new MutationObserver((changes) => {
    // A change of characters adds no nodes, so the target itself must be walked too.
    for (const { target, addedNodes } of changes) [target, ...addedNodes].forEach(rewriteBelow);
  }).observe(document.body, { childList: true, characterData: true, subtree: true });
}
