export interface Names {
  first_name: string;
  last_name: string;
}

/** Of Latin and Arabic lists, and of those in East Asia. */
export const COMMA = /[,،，、]/;
/** Stands behind a name, and is none: "Jr.", "III", "3B". */
export function isAddition(part: string): boolean {
  return /^(?:[JS](?:n?r|R)\.?|I{2,3}|IV)$/.test(part) || isNumbered(part);
}

/**
 * A class, a date, an address or an ID: no name has digits, unless all of a list do. "Ana (3B)" is a name with its class,
 * and so is "Ana - 3B".
 */
export function isNumbered(part: string): boolean {
  return /[\p{N}@]/u.test(part.replace(/(\p{L}) +[(–-].*$/u, "$1"));
}

/** Arabic texts bring along invisible marks for their direction, by which nobody would find the name. */
export function tidyName(name: string): string {
  return name
    .replace(/[\u200E\u200F\u202A-\u202E\u2066-\u2069]/g, "")
    .trim()
    .replace(/\s+/g, " ")
    .slice(0, 200);
}

/** Spreadsheets that know only western letters save question marks for others: "??", "?ukasz". "Who?" lacks none. */
export function lostLetters(names: string[]): string | undefined {
  const damaged = names.filter((name) => /^[?\s]+$|(?<!\S)\?{2,}(?!\S)|\?(?=\p{L})/u.test(name));
  if (!damaged.length) return undefined;
  const shown = Array.from(new Set(damaged), (name) => `"${name}"`).join(", ");
  return `Your spreadsheet has lost letters of ${shown}. Please save your list as "CSV UTF-8", and choose that file.`;
}

/** In Chinese and Korean the family comes first, and nothing stands between. */
export function wholeName({ first_name = "", last_name = "" }: Partial<Names>): string {
  const isEastern = EASTERN.test(last_name + first_name);
  return isEastern ? last_name + first_name : `${first_name} ${last_name}`.trim();
}

const EASTERN = /^[\p{Script=Han}\p{Script=Hangul}]+$/u;

/** "DE LA TOUR Jean", as French lists have him. "AJ Smith" begins with his first name. */
const CAPITALS = /^((?:\p{Lu}[\p{Lu}'’-]+ )*\p{Lu}[\p{Lu}'’-]{2,}) (?=\p{Lu}\p{Ll})/u;

/** "王 小明" begins with the family. */
const EASTERN_FAMILY = /^([\p{Script=Han}\p{Script=Hangul}]+) (?=[\p{Script=Han}\p{Script=Hangul}]+$)/u;

/** "Ana Garcia", or "Garcia, Ana" as lists have her. The first name stands for the child on screens with less room. */
export function readName(text: string): Names {
  const tidy = tidyName(text).replace(CAPITALS, "$1, ").replace(EASTERN_FAMILY, "$1, ");
  const [whole = tidy, ...others] = tidy.split(COMMA).flatMap((part) => part.trim() || []);
  const given = others.filter((part) => !isAddition(part)).join(" ");
  // "Berg, Lisa von" is Lisa von Berg. Without a comma nobody knows where the surname begins.
  const [, first_name = "", rest = ""] =
    /^(\S+.*?)((?: \p{Ll}\S*)*)$/u.exec(given) ?? /^(\S*) ?(.*)$/u.exec(whole)!;
  const last_name = given ? `${rest} ${whole}`.trim() : rest;
  return { first_name, last_name: [last_name, ...others.filter(isAddition)].filter(Boolean).join(", ") };
}
