import { tooMuch } from "./errors";

/** Values within JSON that came from outside: each is taken for what it has to be, or left out. */

/** No record of ours comes near these. Deeper ones could be read, but not written again. */
const DEEPEST = 200;
const MOST_VALUES = 1_300_000;
/** A list, a record or a name takes as long to read as several numbers. */
const SEVERAL = 3;

/**
 * Reads JSON; nothing for what is none. It is refused when that would take long: very many small values hold everybody up,
 * however short the text is.
 */
export function readJson(text: string): unknown {
  let [depth, values] = [0, 0];
  for (let place = 0; place < text.length; place++) {
    const letter = text[place];
    if (letter === '"') place = endOfText(text, place);
    else if (letter === ",") values++;
    else if (letter === ":") values += SEVERAL;
    else if (letter === "]" || letter === "}") depth--;
    else if (letter === "[" || letter === "{") {
      values += SEVERAL;
      if (++depth > DEEPEST || values > MOST_VALUES) throw tooMuch();
    }
  }
  if (values > MOST_VALUES) throw tooMuch();
  try {
    return JSON.parse(text) as unknown;
  } catch {
    return undefined;
  }
}

function endOfText(json: string, start: number): number {
  for (let end = json.indexOf('"', start + 1); end > 0; end = json.indexOf('"', end + 1)) {
    let before = end;
    while (json[before - 1] === "\\") before--;
    if ((end - before) % 2 === 0) return end;
  }
  return json.length;
}

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

export function recordsIn(value: unknown): Record<string, unknown>[] {
  return Array.isArray(value) ? value.filter(isRecord) : [];
}

export function textOf(value: unknown, longest = 5000): string | null {
  return typeof value === "string" && value.trim() ? value.slice(0, longest) : null;
}

export function numberOf(value: unknown): number | null {
  return typeof value === "number" && Number.isFinite(value) ? value : null;
}

/** Nobody chooses more things at once, and a single statement may look them all up. */
const MOST_CHOSEN = 5000;

/** Ids in a list, or joined by commas. */
export function idsIn(value: unknown): string[] {
  const texts = [value].flat().filter((item) => typeof item === "string");
  const ids = texts.flatMap((text) => text.split(",")).filter(Boolean);
  if (ids.length > MOST_CHOSEN) throw tooMuch();
  return [...new Set(ids)];
}

/** Only addresses that a browser may open from a post. */
export function webAddressOf(value: unknown): string | undefined {
  const text = textOf(value, 2000);
  return text && URL.canParse(text) && /^https?:$/.test(new URL(text).protocol) ? text : undefined;
}
