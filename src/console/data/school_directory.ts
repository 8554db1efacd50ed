import { get } from "../../core/api/request";
import type { SchoolRecord } from "../../core/records/school";
import { accountSession } from "../account/account_session";
import { locationService } from "./location_service";

/** A school of the directory, with its place in words. */
export interface LocatedSchool extends SchoolRecord {
  location?: string;
}

/** The directory of all schools. Promises reject with an `ApiError`. */
class SchoolDirectory {
  readonly MAX_DISPLAYED_TEACHER_COUNT = 20;

  /** "Austin, TX" for people from the same country, "Lyon, FR" for others. */
  locationStringForSchool(school: SchoolRecord, countryCode?: string | null): string {
    const { city, state, country, normalized_state, normalized_country } = school;
    if (!city) return country;
    const region = normalized_country === countryCode ? normalized_state || state : country;
    return region ? `${city}, ${region}` : city;
  }

  /** Of the person's school, or else of their language. */
  likelyCountry(): string | null {
    return (
      accountSession.currentSchool?.normalized_country ||
      locationService.countryCodeForLanguageCode(navigator.language)
    );
  }

  /** `applyQueryExpansion` also finds schools that are called nearly like that. */
  searchForSchools(name: string, applyQueryExpansion?: boolean): Promise<LocatedSchool[]> {
    return this.#find("/api/school/school_search", {
      school_name: name,
      show_facebook_results: false,
      apply_query_expansion: applyQueryExpansion,
    });
  }

  /** The token comes from a mailed link, for people who aren't signed in. */
  loadSchoolSuggestions(token?: string): Promise<LocatedSchool[]> {
    return this.#find("/api/school/suggestions", { token });
  }

  async loadSchool(schoolRecordId: string): Promise<SchoolRecord> {
    const params = { school_record_id: schoolRecordId };
    return (await get<{ school_record: SchoolRecord }>("/api/school", params)).school_record;
  }

  async #find(url: string, params: Record<string, unknown>): Promise<LocatedSchool[]> {
    const { school_results } = await get<{ school_results: LocatedSchool[] }>(url, params);
    const country = this.likelyCountry();
    return school_results.map((school) => ({
      ...school,
      location: this.locationStringForSchool(school, country) || undefined,
    }));
  }
}

export const schoolDirectory = new SchoolDirectory();
