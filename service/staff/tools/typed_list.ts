import type { Parameters } from "../../http/parameters";

/** What somebody typed line by line, each entry once. Pages join them with two tabs, line breaks or commas. */
export function typedList(parameters: Parameters, name: string): string[] {
  const entries = (parameters.optionalText(name) ?? "").split(/\t\t|\r?\n|,/);
  return [...new Set(entries.map((entry) => entry.trim()).filter(Boolean))];
}
