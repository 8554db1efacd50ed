import dayjs from "dayjs";
import customParseFormat from "dayjs/plugin/customParseFormat";
import localizedFormat from "dayjs/plugin/localizedFormat";
import minMax from "dayjs/plugin/minMax";
import relativeTime from "dayjs/plugin/relativeTime";
import utc from "dayjs/plugin/utc";
import { autorun } from "mobx";
import { waitForScript } from "../core/utils/load_on_demand";
import { dateLanguage } from "./date_language";
import { redrawTexts, textRevision } from "./texts";

const english = dayjs.Ls.en!;

dayjs.extend(customParseFormat);
dayjs.extend(localizedFormat);
dayjs.extend(minMax);
dayjs.extend(relativeTime);
dayjs.extend(utc);

/** "5 March" and not "March 5". */
export const isDayFirst = (): boolean => english.formats.LL?.startsWith("D") ?? false;

/** Whoever writes "5 March" reads it so in every pattern, also in those that begin with the month. */
export function inOwnOrder(pattern: string): string {
  return isDayFirst() ? pattern.replace(/(MMMM?) (DD?)(,(?= YYYY))?/g, "$2 $1") : pattern;
}

dayjs.extend((_options, { prototype }) => {
  const { format } = prototype;
  prototype.format = function (pattern) {
    // Observers that show it are drawn again when the forms of their reader's language come. Those of machines stay.
    if (!pattern?.startsWith("YYYY")) textRevision.get();
    return format.call(this, pattern && inOwnOrder(pattern));
  };
});

/** The date library with the extensions that Kivora uses. Import it from here, never directly. */
export { dayjs };

/** What English dates take over from another language. The library's own type leaves out two fields of its records. */
type DateForms = Pick<ILocale, "formats" | "weekStart"> & {
  meridiem?: (hour: number, minute: number, isLowercase: boolean) => string;
  yearStart?: number;
};

const american = english.formats;
const british = { LL: "D MMMM YYYY", LLL: "D MMMM YYYY HH:mm", LLLL: "dddd, D MMMM YYYY HH:mm" };

let current = "en";

/**
 * Dates take the order, clock and first weekday of `language`. The names of months and days stay English, as there are
 * no texts in other languages yet. Resolves to whether the forms have changed.
 */
export async function setDayjsLocale(language: string): Promise<boolean> {
  if (language === current) return false;
  current = language;
  const forms = await findForms(language);
  if (language !== current) return false;
  Object.assign(english, {
    formats: { ...american, ...withEnglishMonths(forms?.formats) },
    meridiem: forms?.meridiem,
    weekStart: forms?.weekStart,
    yearStart: forms?.yearStart,
  });
  return true;
}

/** Where English dates begin with the month. */
const AMERICAN = /^en(-(us|as|gu|mp|ph|pr|um|vi))?$/;

/** American English needs none. */
async function findForms(language: string): Promise<DateForms | undefined> {
  const code = language.toLowerCase().replaceAll("_", "-");
  if (AMERICAN.test(code)) return undefined;
  const { dateRecords } = await waitForScript(() => import("./date_records"));
  const base = code.startsWith("en-") ? "en-gb" : code.split("-")[0];
  const find = (name?: string) => dateRecords[`/node_modules/dayjs/esm/locale/${name}.js`];
  const fetchForms = find(code) ?? find(base);
  return fetchForms && waitForScript(fetchForms);
}

/** Spanish would give "5 de March de 2024". Where foreign words surround the month, the British form takes over. */
function withEnglishMonths(formats: ILocale["formats"] = {}): ILocale["formats"] {
  const foreign = /\[[^\]]*\p{L}|[^\P{L}YMDdHhmsAa]/u;
  const forms = Object.entries(formats).map(([name, form]) => [
    name,
    form.includes("MMM") && foreign.test(form)
      ? british[name as keyof typeof british]
      : // Marks for text from right to left would turn a date within English words round.
        form.replace(/[\u200e\u200f]/g, ""),
  ]);
  return Object.fromEntries(forms) as ILocale["formats"];
}

/** Patterns of minutes and seconds alone show a duration; as a time of day, an hour would read 00:00. */
export function formatDate(value: dayjs.ConfigType, pattern?: string): string {
  if (pattern !== "m:ss" && pattern !== "mm:ss") return dayjs(value).format(pattern);
  const seconds = Math.floor(Number(value) / 1000);
  const [minutes, rest] = [Math.floor(seconds / 60), seconds % 60].map(String);
  return `${minutes!.padStart(pattern.length - 3, "0")}:${rest!.padStart(2, "0")}`;
}

/** "12,345" in the form of the device's language, but in the digits of the English words around it. */
export function formatAmount(value: number): string {
  return value.toLocaleString(undefined, { numberingSystem: "latn" });
}

// At once, if somebody's language is known already: so all that it needs stands above.
autorun(() => {
  void setDayjsLocale(dateLanguage.get()).then((changed) => changed && redrawTexts());
});
