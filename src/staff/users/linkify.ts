import { objectAddress } from "../browsers/object_address";

interface Piece {
  text: string;
  /** Leads there. */
  href?: string;
  /** The name of a field, not its value. */
  isKey?: boolean;
  /** In place of a number of seconds. */
  isDate?: boolean;
}

export interface Rule {
  pattern: RegExp;
  toPiece: (match: RegExpExecArray) => Piece;
}

/** Cuts a text into plain words and links. What one rule has found is left alone by those after it. */
export function linkify(text: string, rules: readonly Rule[]): Piece[] {
  return rules.reduce<Piece[]>(
    (pieces, rule) => pieces.flatMap((piece) => (isPlain(piece) ? cut(piece.text, rule) : piece)),
    [{ text }],
  );
}

const isPlain = ({ href, isKey, isDate }: Piece) => !href && !isKey && !isDate;

function cut(text: string, { pattern, toPiece }: Rule): Piece[] {
  const pieces: Piece[] = [];
  let end = 0;
  for (const match of text.matchAll(pattern)) {
    if (match.index > end) pieces.push({ text: text.slice(end, match.index) });
    pieces.push(toPiece(match));
    end = match.index + match[0].length;
  }
  if (end < text.length) pieces.push({ text: text.slice(end) });
  return pieces;
}

/** Ids in quotes, which go with the link: demo data has words where others have digits. */
function idsOf(kind: "class" | "person" | "org" | "district", path: string): Rule {
  return {
    pattern: new RegExp(`"${kind}\\.([\\w-]*)"`, "gi"),
    toPiece: ([, id = ""]) => ({ text: `${kind}.${id}`, href: `#${path}/${kind}.${encodeURIComponent(id)}` }),
  };
}

const VARIATIONS: Rule = {
  pattern: /(?<="_dy_variation_id": )"([0-9a-f-]+)"/g,
  toPiece: ([, id = ""]) => ({ text: id, href: `#/admin/variation_id/lookup/${encodeURIComponent(id)}` }),
};

/** Whatever else has an id. */
const OTHER_IDS: Rule = {
  pattern: /"?([a-z]+\.[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12})"?/gi,
  toPiece: ([, id = ""]) => ({ text: id, href: objectAddress(id) }),
};

const KEYS: Rule = {
  pattern: /(?<=^ *)"[^"\n]*"(?=: )/gm,
  toPiece: ([text]) => ({ text, isKey: true }),
};

export const STAFF_LINKS: readonly Rule[] = [
  idsOf("class", "/class"),
  idsOf("org", "/org"),
  idsOf("district", "/district"),
  idsOf("person", "/admin/user/lookup"),
  ...[VARIATIONS, OTHER_IDS, KEYS],
];

export const SUPPORT_LINKS: readonly Rule[] = [
  idsOf("person", "/admin/home/user"),
  idsOf("class", "/admin/home/class_settings"),
  KEYS,
];
