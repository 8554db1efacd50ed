/*
 * Checks answers about countries, regions and school places against a test console started once
 * for all cases. The location cases seed `localStorage` and build their own `LocationService`, so
 * none inherits what another has loaded. The school cases share the module-wide `schoolDirectory`,
 * `orgDataManager` and `flagStore`, whose state carries over from one case to the next.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import type { LocationData, SchoolRecord } from "../../core/records/school";
import { startTestConsole } from "../test_console";

/**
 * Static imports would be evaluated before this await, so the modules under test are imported
 * dynamically below it.
 */
const { kivora } = await startTestConsole();
const { loadDashboard } = await import("../account/dashboard");
const { openAccount } = await import("../../core/account/open_account");
const { flagStore } = await import("../../core/flags/flag_store");
const { orgDataManager } = await import("./org_data_manager");
const { schoolDirectory } = await import("./school_directory");
const { LocationService } = await import("./location_service");
await import("./org_data_manager");
await import("./school_directory");

const STORED: Partial<LocationData> = {
  supported_countries: [
    { code: "US", name: "United States", aliases: ["USA"] },
    { code: "UK", name: "United Kingdom" },
    { code: "FR", name: "France" },
  ],
  language_to_country: { es: "ES" },
  supported_regions: { US: { TX: "Texas", AL: "Alabama" } },
  region_proper_names: { US: "State" },
  data_protection_countries: ["FR"],
};

/**
 * Storage is filled before the first question, because an instance reads it once, then, and
 * remembers the result.
 */
const places = () => {
  for (const [field, value] of Object.entries(STORED)) localStorage.setItem(field, JSON.stringify(value));
  return new LocationService();
};

beforeEach(() => localStorage.clear());

// "es" has no region, so the language map answers, although ES isn't among the supported
// countries. "ZZ" is looked up there and gives null.
test.each([
  ["en-GB", "UK"],
  ["fr_FR", "FR"],
  ["es", "ES"],
  ["en-ZZ", null],
  [undefined, null],
])("somebody whose browser speaks %s is probably in %s", (language, country) => {
  expect(places().countryCodeForLanguageCode(language)).toBe(country);
});

test("what was stored at the last visit answers at once", () => {
  const known = places();
  expect(known.countryNameForCountryCode("gb")).toBe("United Kingdom");
  expect(known.getCountryMatchingName("usa")?.code).toBe("US");
  expect(known.regionsForCountryCode("us")!.map(({ name }) => name)).toEqual(["Alabama", "Texas"]);
  expect([known.regionTitleForCountryCode("us"), known.regionTitleForCountryCode("fr")]).toEqual([
    "State",
    "Region",
  ]);
  // Two letters count as a code in any case, while a longer name must match exactly: "france"
  // finds no country and gives false.
  const asks = ["fr", "France", "france", "US", null];
  expect(asks.map((country) => known.isCountryInDataProtectedCountries(country))).toEqual([
    true,
    true,
    false,
    false,
    false,
  ]);
  // `known` has already read its copy, so only a new instance meets the broken JSON, which counts
  // as absent.
  localStorage.setItem("supported_countries", "{broken");
  expect(new LocationService().supportedCountries()).toBeUndefined();
});

test("the service brings them up to date, and what it leaves out stays", async () => {
  const known = places();
  // A null counts as left out, just like a missing field, so neither overwrites what was stored.
  const reply = { is_google_analytics_blocked_country: true, supported_countries: null };
  vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(Response.json({ status: "OK", response: reply }));
  await known.asyncUpdateLocationData();
  expect(known.isCountryAGoogleBlockedCountries()).toBe(true);
  expect(known.isCountryInDataProtectedCountries("FR")).toBe(true);
  expect(new LocationService().isCountryAGoogleBlockedCountries()).toBe(true);
  // Without `force` this would resolve before the second reply, and the three stored countries
  // would still be there.
  await known.asyncUpdateLocationData(true);
  expect(known.supportedCountries()!.length).toBeGreaterThan(3);
});

const school = (record: Partial<SchoolRecord>) => ({ city: "", state: "", ...record }) as SchoolRecord;

// Austin's country equals the viewer's "US" and is dropped; Lyon's differs and is shown.
test.each([
  [{ city: "Austin", normalized_state: "TX", normalized_country: "US", country: "US" }, "Austin, TX"],
  [{ city: "Austin", state: "Texas", normalized_country: "US", country: "US" }, "Austin, Texas"],
  [{ city: "Lyon", normalized_country: "FR", country: "FR" }, "Lyon, FR"],
  [{ country: "FR" }, "FR"],
])("the place of a school, seen from the United States: %o", (record, place) => {
  expect(schoolDirectory.locationStringForSchool(school(record), "US")).toBe(place);
});

test("schools are found with their place, near the teacher's own", async () => {
  await openAccount({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token });
  await loadDashboard();
  expect(schoolDirectory.likelyCountry()).toBe("US");
  const [found] = await schoolDirectory.searchForSchools("oak ridge");
  expect(found).toMatchObject({ name: "Oak Ridge Elementary", location: "Madison, WI" });
});

// An empty `country` falls through to `last_seen_country`, hence "DE".
test.each([
  ["IP", { school_record: school({ normalized_country: "UK" }), country: "US" }, "UK"],
  ["FR", { country: "US" }, "FR"],
  [undefined, { country: "US" }, "US"],
  [undefined, { country: "" }, "DE"],
])("with the flag %s a school's students are protected by the law of their country", (flag, org, country) => {
  // The rows without a flag rely on `take({})` dropping the "FR" taken before them.
  flagStore.take(flag ? { spoof_country_of_origin: flag } : {});
  expect(orgDataManager.getOrgCountryForParentalConsent(org, { last_seen_country: "DE" })).toBe(country);
  expect(orgDataManager.isGDPRActive()).toBe(true);
});
