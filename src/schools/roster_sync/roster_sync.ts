import { computed, observable, observableRef, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { districtDataService } from "../../console/data/district_data_service";
import { whileConsoleRuns } from "../../console/lifetime";
import { navService } from "../../console/navigation/nav_service";
import { OutdatedError, type ApiError } from "../../core/api/api_error";
import { get, post } from "../../core/api/request";
import type {
  RosterSyncStep,
  SyncCounts,
  SyncDashboardReply,
  SyncedDistrict,
  SyncedSchool,
  SyncState,
  SyncStatusesReply,
} from "../../core/records/roster_sync";
import type { DistrictInfo } from "../../core/records/school";
import { clearWithUser } from "../../core/store/user_data";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { LatestOnly } from "../../core/utils/latest_only";
import { findKeptSummary, keepSummary } from "./kept_summary";

const POLL_INTERVAL_MS = 20_000;

/** A district's schools and how their syncs go: what the dashboard and the pages of errors share. */
export class RosterSync {
  @observable accessor district: SyncedDistrict | undefined;
  @observable accessor #schools: SyncedSchool[] = [];
  @observable accessor isStaff = false;
  /** Of the district as a whole. Known once the states have come. */
  @observable accessor step: RosterSyncStep | undefined;
  /** Only nightly syncs run. */
  @observable accessor isFullSyncOff = false;
  @observable accessor hasFamilies = false;
  /** Why there is nothing to show. */
  @observableRef accessor error: ApiError | undefined;
  /** When the district last synced before this visit. */
  lastSync: number | undefined;
  @observable accessor #requestCount = 0;
  readonly #polls = new LatestOnly();

  constructor(readonly districtId: string) {}

  /** The one record that all screens share. */
  get info(): Partial<DistrictInfo> {
    return districtDataService.get(this.districtId);
  }

  get provider(): "Clever" | "ClassLink" {
    return this.info.integration_type === "clever" ? "Clever" : "ClassLink";
  }

  /** By the codes of their letters, as administrators know the list: "Zeta" stands before "alpha". */
  @computed get schools(): SyncedSchool[] {
    return this.#schools.toSorted((one, other) =>
      one.name < other.name ? -1 : Number(one.name > other.name),
    );
  }

  get isNightlySyncOn(): boolean {
    return !this.info.clever_sync_paused;
  }

  get isBusy(): boolean {
    return this.#requestCount > 0;
  }

  /** Errors of schools that aren't set up concern nobody yet. */
  @computed get hasErrors(): boolean {
    return (
      Boolean(this.district?.error_count) ||
      this.#schools.some((school) => school.sync_status !== "not_connected" && school.error_count > 0)
    );
  }

  track = (event: string, properties: { org_id?: string } = {}): void => {
    trackScreenEvent(event, "rosterSyncDashboard", { districtId: this.districtId, ...properties });
  };

  openDashboard = (): void => {
    navService.goToPath(`/district/${encodeURIComponent(this.districtId)}/rosterSyncDashboard`, true);
  };

  openErrors = (entity: SyncedSchool | SyncedDistrict): void => {
    const identifier = "org_id" in entity ? entity.org_id : entity.district_id;
    this.track("clickedViewSchoolRosterErrors", { org_id: identifier });
    navService
      .goToPath(`/district/${encodeURIComponent(this.districtId)}/rosterSyncDashboard/syncErrors`)
      .setSearch({ type: entity.type, identifier });
  };

  /* What the service knows */

  /** For the first page that opens; the next ones find all here, also after a reload. */
  open = async (): Promise<void> => {
    if (this.district) return;
    this.error = undefined;
    const isComplete = this.#takeKept();
    if (isComplete) return;
    if (!this.district) await this.#load(true);
    // Counting a large district takes a while.
    if (this.district) await this.#loadCounts();
  };

  retry = (): void => {
    this.error = undefined;
    void (this.district ? this.poll() : this.#load(false));
  };

  /** Keeps the states fresh, also after a failure. Answers how to stop it. */
  follow(): () => void {
    const poll = () => {
      if (this.district) void this.poll();
    };
    poll();
    const timer = setInterval(poll, POLL_INTERVAL_MS);
    return () => clearInterval(timer);
  }

  poll = async (): Promise<void> => {
    const isLatest = this.#polls.start();
    try {
      const reply = await get<SyncStatusesReply>("/api/district/all_org_sync_statuses", {
        district_id: this.districtId,
      });
      if (isLatest()) this.#takeStates(reply);
    } catch (error) {
      // The states that are on show stay; the next poll may bring new ones.
      if (isLatest() && !this.step) this.#fail(error);
    }
  };

  #fail(error: unknown): void {
    if (!(error instanceof OutdatedError)) this.error = error as ApiError;
  }

  /** Answers whether nothing is missing. */
  #takeKept(): boolean {
    const kept = findKeptSummary(this.districtId);
    if (!kept) return false;
    this.#takeInfo(kept.district);
    this.lastSync = kept.district.clever_sync_status_timestamp;
    runInAction(() => {
      this.isStaff = kept.isStaff;
      this.isFullSyncOff = kept.isFullSyncOff;
      this.district = kept.districtSummaryResults.district;
      this.#schools = [...kept.districtSummaryResults.orgs];
    });
    void this.poll();
    return !kept.lacksCounts;
  }

  #keep(): void {
    const { districtId, district, info, hasErrors, isStaff, isFullSyncOff } = this;
    keepSummary(
      districtId,
      {
        district: { ...info, districtHasErrors: hasErrors },
        districtSummaryResults: { district: district!, orgs: this.schools },
      },
      { isStaff, isFullSyncOff, lacksCounts: district!.class_count === undefined },
    );
  }

  #askSummary(isQuick?: boolean): Promise<SyncDashboardReply> {
    return get("/api/district/sync_district_dashboard", {
      district_id: this.districtId,
      schools_only: isQuick,
    });
  }

  async #load(isQuick: boolean): Promise<void> {
    try {
      const { summary, district_obj, is_kivora_admin } = await this.#askSummary(isQuick);
      this.#takeInfo(district_obj);
      this.lastSync = district_obj.clever_sync_status_timestamp;
      runInAction(() => {
        this.isStaff = is_kivora_admin;
        this.district = summary.district;
        this.#schools = summary.orgs;
      });
      this.#keep();
      void this.poll();
    } catch (error) {
      this.#fail(error);
    }
  }

  /** The states are the polls' affair: they know of what has been started meanwhile. */
  async #loadCounts(): Promise<void> {
    const reply = await orTell(this.#askSummary());
    if (!reply) return;
    const { district, orgs } = reply.summary;
    runInAction(() => {
      Object.assign(this.district!, countsOf(district));
      for (const school of orgs) {
        const known = this.#schools.find(({ org_id }) => org_id === school.org_id);
        if (known) Object.assign(known, countsOf(school));
        else this.#schools.push(school);
      }
    });
    this.#keep();
  }

  #takeInfo(info: Partial<DistrictInfo>): void {
    districtDataService.updateDistrictInfo(this.districtId, info);
  }

  #takeStates({ sync_statuses, district_sync_status: step }: SyncStatusesReply): void {
    const { [this.districtId]: district, ...schools } = sync_statuses;
    const unknown = new Set(Object.keys(schools));
    let hasEnded = false;
    runInAction(() => {
      for (const school of this.#schools) {
        const state = schools[school.org_id];
        if (!state) continue;
        unknown.delete(school.org_id);
        hasEnded ||= school.sync_status === "in_progress" && state.sync_status !== "in_progress";
        Object.assign(school, stateOf(state as SyncState));
      }
      const { name, type, sync_status, error_count } = district as SyncedDistrict;
      Object.assign(this.district!, { name, type, sync_status, error_count });
      this.hasFamilies = "family_count" in district!;
      this.step = step;
      this.error = undefined;
      // The codes of a run say nothing about it.
      if (step === "complete") this.isFullSyncOff = false;
      if (step === "disable_full_sync") this.isFullSyncOff = true;
    });
    this.#takeInfo({ clever_sync_status_code: step });
    this.#keep();
    // Syncs bring people, and whole schools.
    if (unknown.size || hasEnded) void this.#loadCounts();
  }

  /* What administrators do */

  /** Meanwhile nobody starts anything else. */
  orTell = async <Reply>(request: Promise<Reply>): Promise<Reply | undefined> => {
    this.#requestCount++;
    const reply = await orTell(request);
    this.#requestCount--;
    return reply;
  };

  /** Has the service do something, and shows at once what that changes. */
  act = async (path: string, params: object, change: () => void): Promise<void> => {
    const reply = await this.orTell(post<{ district?: DistrictInfo }>(path, null, { query: params }));
    if (!reply) return;
    runInAction(() => {
      if (reply.district) this.#takeInfo(reply.district);
      change();
    });
    this.#keep();
    // One that was asked before would bring the old state back.
    void this.poll();
  };
}

function stateOf({
  type,
  sync_status,
  rostering_sync_status,
  is_school_roster_sync_paused,
  error_count,
  last_successful_sync,
}: SyncState): SyncState {
  return {
    type,
    sync_status,
    rostering_sync_status,
    is_school_roster_sync_paused,
    error_count,
    last_successful_sync,
  };
}

function countsOf({ class_count, teacher_count, student_count, family_count }: SyncCounts): SyncCounts {
  return { class_count, teacher_count, student_count, family_count };
}

/** The district on show: its pages are screens of their own, which find it loaded. */
let current: RosterSync | undefined;
clearWithUser({ clearUserData: () => (current = undefined) });
// Its record goes then, too.
whileConsoleRuns(() => void (current = undefined));

export function rosterSyncOf(districtId: string): RosterSync {
  if (current?.districtId !== districtId) current = new RosterSync(districtId);
  return current;
}
