import { observableRef } from "mobx";
import { get } from "../../core/api/request";
import type { LocationData } from "../../core/records/school";

type Country = LocationData["supported_countries"][number];
interface Region {
  code: string;
  name: string;
}

const FIELDS = [
  "supported_countries",
  "language_to_country",
  "supported_regions",
  "region_proper_names",
  "data_protection_countries",
  "is_google_analytics_blocked_country",
] as const satisfies (keyof LocationData)[];

/**
 * What Kivora knows of countries and their regions. It outlives the page in the browser's storage, and the sign-out
 * too: the next start needs it before the service has answered.
 */
export class LocationService {
  @observableRef accessor #known: Partial<LocationData> | null = null;
  readonly #regions = new Map<string, Region[]>();
  #hasLoaded = false;
  #stored?: Partial<LocationData>;

  /** What an earlier visit has stored, until this one's reply comes. */
  get #data(): Partial<LocationData> {
    this.#stored ??= readStored();
    return this.#known ?? this.#stored;
  }

  /** Once in a page's life; a failure leaves what there is. */
  updateLocationData(): void {
    if (!this.#hasLoaded) this.#load().catch(() => {});
  }

  /** Resolves as soon as there is something from this visit, and brings it up to date in any case. */
  async asyncUpdateLocationData(force = false): Promise<void> {
    const isWaiting = force || !this.#hasLoaded;
    const load = this.#load();
    if (isWaiting) await load;
    else load.catch(() => {});
  }

  async #load(): Promise<void> {
    const reply = await get<Partial<LocationData>>("/api/app/location_data");
    const given = FIELDS.filter((field) => reply[field] != null);
    for (const field of given) store(field, reply[field]);
    this.#hasLoaded = true;
    this.#regions.clear();
    // What the reply leaves out stays: without the list, nobody would be asked for a consent any more.
    const fresh = Object.fromEntries(given.map((field) => [field, reply[field]]));
    this.#known = { ...this.#data, ...fresh };
  }

  supportedCountries(): Country[] | undefined {
    return this.#data.supported_countries;
  }

  countryNameForCountryCode(code?: string | null): string | null {
    if (typeof code !== "string") return null;
    // The service calls the United Kingdom "UK", most others "GB".
    const known = code.toUpperCase() === "GB" ? "UK" : code.toUpperCase();
    return this.#data.supported_countries?.find((country) => country.code === known)?.name ?? null;
  }

  /** "en-GB" says where somebody is; "es" alone only lets us guess. */
  countryCodeForLanguageCode(language?: string | null): string | null {
    if (typeof language !== "string") return null;
    const [code = "", region] = language.split(/[^A-Za-z]+/);
    if (region === undefined) return this.#data.language_to_country?.[code.toLowerCase()] ?? null;
    const country = region.toUpperCase() === "GB" ? "UK" : region.toUpperCase();
    return this.#data.supported_countries?.some((known) => known.code === country) ? country : null;
  }

  /** By its name or another one that is in use, whatever the case. */
  getCountryMatchingName(name?: string | null): Country | undefined {
    const wanted = name?.toLowerCase();
    if (!wanted) return undefined;
    return this.#data.supported_countries?.find((country) =>
      [country.name, ...(country.aliases ?? [])].some((known) => known.toLowerCase() === wanted),
    );
  }

  /** What the country calls its regions, such as "State". */
  regionTitleForCountryCode(country?: string | null): string | null {
    if (typeof country !== "string") return null;
    return this.#data.region_proper_names?.[country.toUpperCase()] ?? "Region";
  }

  /** By name. */
  regionsForCountryCode(country?: string | null): Region[] | null {
    if (typeof country !== "string") return null;
    const known = this.#regions.get(country);
    if (known) return known;
    const names = this.#data.supported_regions?.[country.toUpperCase()];
    if (!names) return [];
    const regions = Object.entries(names)
      .map(([code, name]) => ({ code, name }))
      .toSorted((first, second) => (first.name < second.name ? -1 : first.name > second.name ? 1 : 0));
    this.#regions.set(country, regions);
    return regions;
  }

  /** Takes a code, or a name as it is written in the list of countries. */
  isCountryInDataProtectedCountries(country?: string | null): boolean {
    const { data_protection_countries, supported_countries } = this.#data;
    if (!data_protection_countries || !country) return false;
    const code =
      country.length > 2
        ? supported_countries?.find(({ name, aliases }) => name === country || aliases?.includes(country))
            ?.code
        : country;
    return code !== undefined && data_protection_countries.includes(code.toUpperCase());
  }

  /** There the web analytics stay off, and Google's sign-in with them. */
  isCountryAGoogleBlockedCountries(): boolean {
    return this.#data.is_google_analytics_blocked_country === true;
  }
}

function readStored(): Partial<LocationData> {
  const stored = FIELDS.map((field) => {
    try {
      return [field, JSON.parse(localStorage.getItem(field) ?? "null") ?? undefined];
    } catch {
      return [field, undefined];
    }
  });
  return Object.fromEntries(stored) as Partial<LocationData>;
}

/** Browsers may refuse; then the next start has to wait for the service. */
function store(field: string, value: unknown): void {
  try {
    localStorage.setItem(field, JSON.stringify(value));
  } catch {
    // Nothing is lost in this visit.
  }
}

export const locationService = new LocationService();
