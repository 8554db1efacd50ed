import dayjs from "dayjs";
import customParseFormat from "dayjs/plugin/customParseFormat";
import isToday from "dayjs/plugin/isToday";
import isYesterday from "dayjs/plugin/isYesterday";
import localizedFormat from "dayjs/plugin/localizedFormat";
import minMax from "dayjs/plugin/minMax";
import relativeTime from "dayjs/plugin/relativeTime";
import utc from "dayjs/plugin/utc";

dayjs.extend(customParseFormat);
dayjs.extend(isToday);
dayjs.extend(isYesterday);
dayjs.extend(localizedFormat);
dayjs.extend(minMax);
dayjs.extend(relativeTime);
dayjs.extend(utc);

/** The date library with the extensions that Kivora uses. Import it from here, never directly. */
export { dayjs };

/** A language's record; the library's own type leaves out two of its fields. */
type DateRecord = ILocale & {
  meridiem?: (hour: number, minute: number, lowercase: boolean) => string;
  yearStart?: number;
};

const records = import.meta.glob<DateRecord>("/node_modules/dayjs/esm/locale/*.js", { import: "default" });
const pathOf = (language: string) => `/node_modules/dayjs/esm/locale/${language}.js`;

const english = dayjs.Ls.en!;
const americanForms = english.formats;
const britishForms = { LL: "D MMMM YYYY", LLL: "D MMMM YYYY HH:mm", LLLL: "dddd, D MMMM YYYY HH:mm" };

let wanted: string | undefined;

/**
 * Dates take the order, clock and first weekday of `language`. The names of months and days stay English, as there are
 * no texts in other languages yet. Resolves to whether the forms have changed.
 */
export async function setDayjsLocale(language: string): Promise<boolean> {
  const code = language.toLowerCase().replaceAll("_", "-");
  const path =
    [code, code.split("-")[0]!].map(pathOf).find((candidate) => candidate in records) ?? pathOf("en");
  if (path === wanted) return false;
  wanted = path;
  const record = await records[path]!().catch(() => undefined);
  if (path !== wanted) return false;
  Object.assign(english, {
    formats: { ...americanForms, ...withEnglishMonths(record?.formats) },
    meridiem: record?.meridiem,
    weekStart: record?.weekStart,
    yearStart: record?.yearStart,
  });
  return true;
}

/** Spanish would give "5 de March de 2024". Where foreign words surround the month, the British form takes over. */
function withEnglishMonths(formats: ILocale["formats"] = {}): ILocale["formats"] {
  const foreign = /\[[^\]]*\p{L}|[^\P{L}YMDdHhmsAa]/u;
  const forms = Object.entries(formats).map(([name, form]) => [
    name,
    form.includes("MMM") && foreign.test(form) ? britishForms[name as keyof typeof britishForms] : form,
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
