const LABEL = "[a-z\\d](?:[a-z\\d-]{0,61}[a-z\\d])?";
const NAME = `(?:${LABEL}\\.)+(?:[a-z]{2,6}|[a-z\\d-]{2,})\\.?`;
const NUMBERS = "\\d{1,3}(?:\\.\\d{1,3}){3}";
const ADDRESS = new RegExp(
  `^(?:http|ftp)s?://(?:${NAME}|localhost|${NUMBERS})(?::\\d+)?(?:/?|[/?]\\S+)$`,
  "i",
);

export function isWebAddress(text: string): boolean {
  return ADDRESS.test(text);
}

/**
 * People leave out the "http://" of a web address. Text that is no address stays as it is, but for what names another
 * scheme: "javascript:…" would run in the page of whoever follows the link, so nothing is left of it.
 */
export function completeAddress(typed: string): string {
  const text = typed.trim();
  if (isWebAddress(text)) return text;
  const completed = `http://${text}`;
  if (isWebAddress(completed)) return completed;
  return hasOtherScheme(text) ? "" : text;
}

/** Reads it as browsers do, which overlook line breaks and the like within the scheme. */
function hasOtherScheme(text: string): boolean {
  const base = "http://localhost";
  return URL.canParse(text, base) && !/^(?:http|ftp)s?:$/.test(new URL(text, base).protocol);
}
