import { observable } from "mobx";
import { loadOnDemand, waitForScript } from "../core/utils/load_on_demand";
import { formatters } from "./formatters";
import { firstTables, schoolTables, type TextKey } from "./tables";
import { TextTables, type TextValues } from "./text_tables";

export const DEFAULT_LOCALE = "en";

/** The languages that have string tables. */
export const availableLocales = [DEFAULT_LOCALE];

/** Grows whenever texts may read differently: all tables have arrived, or dates take other forms. */
export const textRevision = observable.box(0);

export function redrawTexts() {
  textRevision.set(textRevision.get() + 1);
}

export const textTables = new TextTables(DEFAULT_LOCALE, "common", withoutValue);
textTables.addTables(firstTables);
textTables.addFormatters(formatters);

/** A value that isn't known yet leaves a gap. One that was forgotten, or passed by another name, fails tests. */
function withoutValue(text: string, name: string, values: TextValues) {
  if (import.meta.env.MODE === "test" && !(name in values))
    throw new Error(`No value "${name}" for: ${text}`);
  return "";
}

const READ_FROM_THE_RIGHT = /^(ar|dv|fa|he|ps|sd|ug|ur|yi)\b/;

/** The direction in which the texts are read, or texts of another language would be. */
export function textDirection(language = DEFAULT_LOCALE) {
  return READ_FROM_THE_RIGHT.test(language) ? "rtl" : "ltr";
}

/** Tables that the first script doesn't hold. */
class LateTables {
  areHere = false;
  #request: Promise<void> | undefined;
  #arrival: Promise<void> | undefined;

  constructor(private readonly importTables: () => Promise<object>) {}

  /** Asking again costs nothing, and tries anew after a failure. */
  load(): Promise<void> {
    this.#request ??= loadOnDemand(() => this.#import()).catch((error: unknown) => {
      this.#request = undefined;
      throw error;
    });
    return this.#request;
  }

  /** For what is on the page already: it never fails. */
  arrive(): Promise<void> {
    this.#arrival ??= waitForScript(() => this.load());
    // Lets React go on at once.
    if (this.areHere) void Object.assign(this.#arrival, { status: "fulfilled" });
    return this.#arrival;
  }

  async #import(): Promise<void> {
    const [tables, { dateFormatters }] = await Promise.all([
      this.importTables(),
      import("./date_formatters"),
    ]);
    textTables.addFormatters(dateFormatters);
    textTables.addTables(tables);
    this.areHere = true;
    redrawTexts();
  }
}

const ofClasses = new LateTables(() => import("./en"));
const ofSchools = new LateTables(() => import("./en/schools"));

const lateTablesWith = (table: string) => (table in schoolTables ? ofSchools : ofClasses);

/** Fetches all tables that the first script doesn't hold. */
export async function loadi18nNamespaces(): Promise<void> {
  await Promise.all([ofClasses.load(), ofSchools.load()]);
}

/** Fetches those that nearly every screen needs except the first. */
export function loadTextsOfScreens(): Promise<void> {
  return ofClasses.load();
}

/** Fetches those of schools and messages, half of all. */
export function loadTextsOfSchools(): Promise<void> {
  return ofSchools.load();
}

/** The same promise for each call, as React wants it. */
export function tableArrives(table: string): Promise<void> {
  return lateTablesWith(table).arrive();
}

/** Asks for a table that isn't here yet. Whoever wanted a text of it is drawn again when it comes. */
function isTableAtHand(table: string) {
  textRevision.get();
  if (table in firstTables || lateTablesWith(table).areHere) return true;
  if (import.meta.env.MODE === "test")
    throw new Error(`The test needs beforeAll(loadi18nNamespaces) for "${table}"`);
  void tableArrives(table);
  return false;
}

/**
 * The text at `key`. Observers and computed values that call it run again when the text changes; other components
 * take it from `useText`.
 */
export function t(key: TextKey, values?: TextValues): string {
  const [table, name] = split(key);
  return isTableAtHand(table) ? (textTables.read(table, name, values) ?? name) : "";
}

/** The text at a key that was put together from a code of the service or the phone app, if there is one. */
export function findText(key: string, values?: TextValues): string | undefined {
  return localizationKeyExists(key) ? t(key, values) : undefined;
}

export function localizationKeyExists(key: string): key is TextKey {
  const [table, name] = split(key);
  return isTableAtHand(table) && textTables.has(table, name);
}

function split(key: string): [table: string, name: string] {
  const colon = key.indexOf(":");
  return [key.slice(0, colon), key.slice(colon + 1)];
}
