import { get, post } from "../../core/api/request";
import type { FeatureFlags } from "../../core/flags/feature_flags";
import { flagStore } from "../../core/flags/flag_store";
import type { OrgInfo, SchoolRecord } from "../../core/records/school";
import { GDPR_CONSTANTS } from "../constants/links";
import { RecordCache, type Renewal } from "./record_cache";
import { showSiteError } from "./site_error";

/** The schools that screens have asked for. */
class OrgDataManager {
  readonly #orgs = new RecordCache<Partial<OrgInfo>>({
    // The school may have switched things on or off for its people.
    onLoaded: ({ feature_flags }) => {
      if (feature_flags) flagStore.take(feature_flags as FeatureFlags);
    },
    onFailure: showSiteError,
  });

  /** What is known of it. Once it has come, it has its `org_id`. */
  get(orgId: string): Partial<OrgInfo> {
    return this.#orgs.peek(orgId) ?? {};
  }

  /** For who shows it with `get`, and doesn't wait. */
  bring(orgId: string): void {
    this.#orgs.bring(orgId, () => loadOrg(orgId));
  }

  /** Rejects with an `ApiError`. */
  load(orgId: string, renewal?: Renewal): Promise<OrgInfo> {
    return this.#orgs.load(orgId, () => loadOrg(orgId), renewal) as Promise<OrgInfo>;
  }

  /** Changes the school, which becomes what the service says of it then. Rejects with an `ApiError`. */
  async change(path: string, params: { org_id: string; [name: string]: unknown }): Promise<true> {
    const reply = await post<Partial<Record<"org" | "school", OrgInfo>>>(path, params);
    this.updateOrgInfo(params.org_id, { ...(reply.org ?? reply.school) });
    return true;
  }

  /** After an edit, so that all screens follow. */
  updateOrgInfo(orgId: string, changes: Partial<OrgInfo>): void {
    this.#orgs.change(orgId, changes);
  }

  removeAdmin(orgId: string, personId: string): void {
    const admins = this.#orgs.peek(orgId)?.admins?.objects.filter(({ person_id }) => person_id !== personId);
    if (admins) this.updateOrgInfo(orgId, { admins: { objects: admins } });
  }

  /** By whose law the school's students are protected. */
  getOrgCountryForParentalConsent(
    { school_record, country }: { school_record?: SchoolRecord; country?: string },
    { last_seen_country }: { last_seen_country?: string } = {},
  ): string | undefined {
    const spoofed = flagStore.value("spoof_country_of_origin");
    if (typeof spoofed === "string" && spoofed !== GDPR_CONSTANTS.DEFAULT_GDPR_SPOOF_COUNTRY) return spoofed;
    return school_record ? school_record.normalized_country : country || last_seen_country;
  }

  isGDPRActive(): boolean {
    const start = flagStore.value("gdpr_start_date");
    return Number(start ?? GDPR_CONSTANTS.DEFAULT_START_DATE) < Date.now() / 1000;
  }

  getNumRealStudents({
    num_students = 0,
    sample_student_enabled = false,
  }: {
    num_students?: number;
    sample_student_enabled?: boolean;
  }): number {
    return Math.max(0, num_students - Number(sample_student_enabled));
  }
}

function loadOrg(org_id: string): Promise<OrgInfo> {
  return get("/api/org/info", { org_id });
}

export const orgDataManager = new OrgDataManager();
