import { t } from "../../strings";
import type { Rule } from "../users/linkify";
import { objectAddress } from "./object_address";

/** Seconds since 1970 have ten digits. */
const DATES: Rule = {
  pattern: /(?<= )(\d{10})(?!\d)(?:\.\d+)?/g,
  toPiece: ([, seconds = ""]) => ({
    text: `${t("dates:angularMedium", { date: new Date(Number(seconds) * 1000) })} (${seconds})`,
    isDate: true,
  }),
};

/** In a record that is written as JSON: ids of the given kinds lead to what they name, and seconds are read as dates. */
export function objectLinks(prefixes: readonly string[]): readonly Rule[] {
  const ids = prefixes.map((prefix): Rule => ({
    pattern: new RegExp(`"${prefix}\\.(.*?)[":]`, "gi"),
    toPiece: ([, rest = ""]) => {
      const id = `${prefix}.${rest}`;
      return { text: id, href: objectAddress(id) };
    },
  }));
  return [...ids, DATES];
}
