import { folded } from "../../../src/core/shared/search_text";
import { PLACES } from "./location";

/** The directory keeps codes, such as "US" and "OR". Some write names, and staff read them. */

export function countryCode(text: string): string {
  const wanted = folded(text.trim());
  const country = PLACES.supported_countries.find(({ code, name, aliases = [] }) =>
    [code, name, ...aliases].some((known) => folded(known) === wanted),
  );
  return country?.code ?? text.trim();
}

export function countryName(code: string): string {
  return PLACES.supported_countries.find((country) => country.code === code)?.name ?? code;
}

/** Many countries have regions that we don't know: they are kept as they were written. */
export function regionCode(country: string, text: string): string {
  const wanted = folded(text.trim());
  const region = Object.entries(PLACES.supported_regions[country] ?? {}).find((names) =>
    names.some((known) => folded(known) === wanted),
  );
  return region?.[0] ?? text.trim();
}

export function regionName(country: string, code: string): string {
  return PLACES.supported_regions[country]?.[code] ?? code;
}
