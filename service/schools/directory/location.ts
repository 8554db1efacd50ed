/*
 * Answers requests for the places that the directory knows, adding the data protection countries
 * and whether analytics is blocked.
 */
import { readFileSync } from "node:fs";
import type { LocationData } from "../../../src/core/records/school";
import { DATA_PROTECTION_COUNTRIES, isBlockedCountry } from "../../accounts/consents";
import type { ApiRequest } from "../../http/api";

type Places = Omit<LocationData, "data_protection_countries" | "is_google_analytics_blocked_country">;

/**
 * Read once, while the module loads: a missing or malformed file fails there, before any request.
 */
export const PLACES = JSON.parse(readFileSync(new URL("locations.json", import.meta.url), "utf8")) as Places;

export function locationData({ service }: ApiRequest): LocationData {
  return {
    ...PLACES,
    data_protection_countries: DATA_PROTECTION_COUNTRIES,
    is_google_analytics_blocked_country: isBlockedCountry(service),
  };
}
