import { UNDETERMINED } from "../../../core/shared/undetermined";

/** Between which Google translates. */
const LANGUAGES = new Set(
  (
    "af sq am ar hy az eu be bn bs bg ca ceb zh co hr cs da nl en eo et fi fr fy gl ka de el gu ht ha haw he iw hi " +
    "hmn hu is ig id ga it ja jv kn kk km rw ko ku ky lo lv lt lb mk mg ms ml mt mi mr mn my ne no ny or ps fa pl " +
    "pt pa ro ru sm gd sr st sn sd si sk sl so es su sw sv tl tg ta tt te th tr tk uk ur ug uz vi cy xh yi yo zu"
  ).split(" "),
);

/** Whether a translation would help somebody with such a device, and how sure it is which language they see. */
export function shouldOfferTranslation(
  language: string,
  confidence: number,
  deviceLanguage: string,
): boolean {
  const [own = ""] = deviceLanguage.split("-");
  if (!LANGUAGES.has(own) || own === language) return false;
  return language === UNDETERMINED || (LANGUAGES.has(language) && confidence > 0.8);
}

/** In the reader's own language. */
export function languageName(
  language: string | null | undefined,
  deviceLanguage: string,
): string | undefined {
  if (!language || language === UNDETERMINED) return undefined;
  try {
    return new Intl.DisplayNames([deviceLanguage], { type: "language" }).of(language);
  } catch {
    return undefined;
  }
}
