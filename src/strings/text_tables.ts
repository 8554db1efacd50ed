import type { FormatOptions, Formatter } from "./formatters";

/** What fills the placeholders of a text. A number called `count` also chooses the plural form. */
export type TextValues = Readonly<Record<string, unknown>>;

type Text = string | readonly string[];
interface Table {
  readonly [name: string]: Text | Table;
}

/** Another text within a text, "$t(person, {"count": {{guests}} })", or a placeholder, "{{names # list(max: 3)}}". */
const INSERTS = /\$t\(([\w.]+)(?:,\s*(\{.*?\})\s*)?\)|\{\{(.+?)\}\}/gs;

/**
 * The string tables, in the form that translators' tools know from i18next: groups of texts, some with a form for each
 * count. That library does far more, and every visitor would wait for it.
 */
export class TextTables {
  readonly #tables = new Map<string, Table>();
  readonly #formatters = new Map<string, Formatter>();
  readonly #plurals: Intl.PluralRules;

  constructor(
    language: string,
    /** Is asked for what the others lack. */
    private readonly common: string,
    /** What stands for a value that isn't there. */
    private readonly withoutValue: (text: string, name: string, values: TextValues) => string,
  ) {
    this.#plurals = new Intl.PluralRules(language);
  }

  addTables(tables: object): void {
    for (const [name, table] of Object.entries(tables)) this.#tables.set(name, table as Table);
  }

  addFormatters(formatters: Record<string, Formatter>): void {
    for (const [name, format] of Object.entries(formatters)) this.#formatters.set(name, format);
  }

  /** Changes every text. */
  rewrite(change: (text: string) => string): void {
    const rewritten = (_name: string, value: unknown) => (typeof value === "string" ? change(value) : value);
    for (const [name, table] of this.#tables) {
      this.#tables.set(name, JSON.parse(JSON.stringify(table), rewritten) as Table);
    }
  }

  /** The text with its values, if there is one. */
  read(table: string, name: string, values: TextValues = {}): string | undefined {
    const text = this.#find(table, name, values.count);
    // In one go: what people have typed is never read as a part of the text.
    return text?.replace(INSERTS, (_all, other?: string, ownValues?: string, placeholder?: string) => {
      if (placeholder !== undefined) return this.#fill(placeholder, text, values);
      const own = ownValues?.replace(/\{\{(.+?)\}\}/g, (_part, value: string) =>
        JSON.stringify(values[value.trim()] ?? null),
      );
      return this.read(table, other!, { ...values, ...(own && (JSON.parse(own) as TextValues)) }) ?? other!;
    });
  }

  has(table: string, name: string): boolean {
    // With a count also those are found that have only plural forms.
    return this.#find(table, name, 1) !== undefined;
  }

  #find(table: string, name: string, count: unknown): string | undefined {
    const path = name.split(".");
    const last = path.pop()!;
    const forms = [""];
    if (typeof count === "number") forms.unshift(`_${this.#plurals.select(count)}`);
    if (count === 0) forms.unshift("_zero");
    for (const place of [table, this.common]) {
      const group = path.reduce(valueIn, this.#tables.get(place));
      for (const form of forms) {
        const text = valueIn(group, last + form);
        // A few countries have two names.
        if (typeof text === "string" || Array.isArray(text)) return [text].flat()[0] as string;
      }
    }
    return undefined;
  }

  #fill(placeholder: string, text: string, values: TextValues): string {
    const [name = "", ...formats] = placeholder.split("#").map((part) => part.trim());
    let value = values[name];
    if (value === undefined) return this.withoutValue(text, name, values);
    if (value === null) return "";
    value = Array.isArray(value) ? value.map(isolated) : isolated(value);
    for (const format of formats) {
      const [, formatter = "", options = ""] = /^(\w+)(?:\((.*)\))?$/s.exec(format) ?? [];
      const all = { ...readOptions(options), ...values };
      value = this.#formatters.get(formatter)?.(value as never, all) ?? value;
    }
    return String(value);
  }
}

const LETTER_FROM_THE_RIGHT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/;

/** A name that is read from the right keeps its direction to itself: the sentence around it runs in its own. */
export function isolated<Value>(value: Value): Value | string {
  const isTurned = typeof value === "string" && LETTER_FROM_THE_RIGHT.test(value);
  return isTurned ? `\u2068${value}\u2069` : value;
}

/** Of what people have written: that of its first letter. */
export function directionOf(text: string): "ltr" | "rtl" {
  return LETTER_FROM_THE_RIGHT.test(/\p{L}/u.exec(text)?.[0] ?? "") ? "rtl" : "ltr";
}

function valueIn(group: Text | Table | undefined, name: string): Text | Table | undefined {
  return typeof group === "object" && Object.hasOwn(group, name) ? (group as Table)[name] : undefined;
}

/** "max: 3; otherWord: others" */
function readOptions(options: string): FormatOptions {
  const entries = options
    .split(";")
    .filter(Boolean)
    .map((option) => {
      const [name = "", ...rest] = option.split(":");
      const value = rest.join(":").trim();
      return [name.trim(), /^\d+$/.test(value) ? Number(value) : value];
    });
  return Object.fromEntries(entries) as FormatOptions;
}
