/** Between which Google translates. */
const LANGUAGES = new Set(
  (
    "af sq am ar hy az eu be bn bs bg ca ceb zh co hr cs da nl en eo et fi fr fy gl ka de el gu ht ha haw he iw hi " +
    "hmn hu is ig id ga it ja jv kn kk km rw ko ku ky lo lv lt lb mk mg ms ml mt mi mr mn my ne no ny or ps fa pl " +
    "pt pa ro ru sm gd sr st sn sd si sk sl so es su sw sv tl tg ta tt te th tr tk uk ur ug uz vi cy xh yi yo zu"
  ).split(" "),
);

/** Whether somebody who reads that language would want one, and how sure it is which language they see. */
export function shouldOfferTranslation(
  language: string,
  confidence: number,
  deviceLanguage: string,
): boolean {
  const [own = ""] = deviceLanguage.split("-");
  return own !== language && LANGUAGES.has(language) && LANGUAGES.has(own) && confidence > 0.8;
}

/** In the reader's own language. */
export function languageName(
  language: string | null | undefined,
  deviceLanguage: string,
): string | undefined {
  if (!language) return undefined;
  try {
    return new Intl.DisplayNames([deviceLanguage], { type: "language" }).of(language);
  } catch {
    return undefined;
  }
}
