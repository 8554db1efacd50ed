import { refused, ServiceError, tooMuch } from "./errors";
import { isRecord, readJson } from "./json_values";

const DEEPEST = 20;
/** Letters of one text. Whatever looks through a longer one holds everybody up; only pictures are. */
const LONGEST = 1_000_000;

type Nested = string | null | Nested[] | { [name: string]: Nested };

/**
 * The parameters of a request, wherever the client put them: query, form text or JSON.
 * They arrive as text; "a[0]" and "a[b]" stand for lists and records.
 */
export class Parameters {
  readonly #values: Map<string, unknown>;

  constructor(values: Iterable<[string, unknown]>) {
    this.#values = new Map();
    const repeated = new Map<string, unknown[]>();
    for (const [name, value] of values) {
      const path = /^([^[\]]+)((?:\[[^[\]]*\])+)$/.exec(name);
      if (path) this.#place(path[1]!, path[2]!.slice(1, -1).split("]["), value);
      else if (repeated.has(name)) repeated.get(name)!.push(value);
      else if (this.#values.has(name)) repeated.set(name, [this.#values.get(name), value]);
      else this.#values.set(name, value);
    }
    for (const [name, all] of repeated) this.#values.set(name, all.flat());
  }

  has(name: string): boolean {
    const value = this.#values.get(name);
    return value !== undefined && value !== null && value !== "";
  }

  text(name: string, longest?: number): string {
    const value = this.optionalText(name, longest);
    if (value === undefined) throw refused("Something is missing.", `"${name}" is needed.`);
    return value;
  }

  /** An empty text counts as absent, and so do the texts that careless clients make of nothing. */
  optionalText(name: string, longest = LONGEST): string | undefined {
    const value = this.#values.get(name);
    if (typeof value === "string" && value.length > longest) throw tooMuch();
    if (typeof value === "number" || typeof value === "boolean") return String(value);
    return typeof value === "string" && !["", "null", "undefined"].includes(value) ? value : undefined;
  }

  /** What stood in a field, also when it was emptied; nothing when the field wasn't sent. */
  typed(name: string): string | undefined {
    const value = this.#values.get(name);
    if (typeof value !== "string") return undefined;
    if (value.length > LONGEST) throw tooMuch();
    return value.trim();
  }

  /** The same, unless the page says that somebody has changed other fields alone: this one may be a colleague's by now. */
  changed(name: string): string | undefined {
    const names = this.typed("changed_fields")?.split(",");
    return !names || names.includes(name) ? this.typed(name) : undefined;
  }

  number(name: string): number | undefined {
    const text = this.optionalText(name);
    const value = Number(text);
    return text === undefined || !Number.isFinite(value) ? undefined : value;
  }

  /** How many things are wanted, or the usual number: a whole one, and never more than the most. */
  amount(name: string, usual: number, most = Number.MAX_SAFE_INTEGER): number {
    return Math.min(Math.max(Math.floor(this.number(name) ?? usual), 0), most);
  }

  flag(name: string): boolean {
    return this.optionalFlag(name) ?? false;
  }

  optionalFlag(name: string): boolean | undefined {
    const text = this.optionalText(name);
    return text === undefined ? undefined : ["true", "1", "True"].includes(text);
  }

  /** A repeated name, "name[0]", a JSON list, or one value. */
  list(name: string): string[] {
    const value = this.json(name);
    if (value === undefined || value === null || value === "") return [];
    // Pages leave out what is null, which `flat` does, too.
    return [value].flat().map((entry) => (typeof entry === "string" ? entry : JSON.stringify(entry)));
  }

  record(name: string): Record<string, unknown> | undefined {
    const value = this.json(name);
    return isRecord(value) ? value : undefined;
  }

  /** Everything, as it came. */
  all(): Record<string, unknown> {
    return Object.fromEntries(this.#values);
  }

  /** The value as it came, read as JSON where it is the text of a list or record. */
  json(name: string): unknown {
    const value = this.#values.get(name);
    return typeof value === "string" && /^\s*[[{]/.test(value) ? (readJson(value) ?? value) : value;
  }

  #place(name: string, path: string[], value: unknown): void {
    if (path.some((step) => step === "__proto__")) return;
    if (path.length > DEEPEST) throw tooMuch();
    let holder = this.#values.get(name);
    if (typeof holder !== "object" || holder === null) {
      holder = container(path[0]!);
      this.#values.set(name, holder);
    }
    let current = holder as Record<string, Nested>;
    for (const [index, step] of path.entries()) {
      const key = Array.isArray(current) && !/^\d{1,4}$/.test(step) ? String(current.length) : step;
      if (index === path.length - 1) {
        current[key] = value as Nested;
        return;
      }
      // Only what the request brought: "constructor" would lead to what all records share.
      if (!Object.hasOwn(current, key)) current[key] = container(path[index + 1]!);
      const next = current[key];
      if (typeof next !== "object" || next === null) throw unreadable(name);
      current = next as Record<string, Nested>;
    }
  }
}

function unreadable(name: string): ServiceError {
  return refused("The request could not be read.", `"${name}" is both a text and a record.`);
}

function container(firstKey: string): Nested {
  return /^\d*$/.test(firstKey) ? [] : {};
}
