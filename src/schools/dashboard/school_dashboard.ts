import { computed, observable, observableRef, reaction } from "mobx";
import { introduceOfficeHours } from "../../accounts";
import { tellError } from "../../console/alerts/or_tell";
import { orgDataManager } from "../../console/data/org_data_manager";
import { PagedTable } from "../../console/elements/paged_table";
import { navService } from "../../console/navigation/nav_service";
import { ScreenController } from "../../console/screen";
import { rememberSchool } from "../../core/account/open_account";
import { flagStore } from "../../core/flags/flag_store";
import type { OrgInfo } from "../../core/records/school";
import { Loaded } from "../../core/store/loaded";
import { trackScreenEvent } from "../../core/tracking/analytics";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { BulkUpdates } from "../bulk_update/bulk_updates";
import { refusalWhile } from "../bulk_update/refusals";
import { loadRows, TABLE_ROWS } from "./table_rows";
import { VIEWS, type View } from "./views";

const SCREEN = "OrgDashboard";

const IMPORT_CHECK_MS = 5000;

export interface JournalDownload {
  name: string;
  /** Where there is room, if it is longer. */
  fullName?: string;
  params: Record<string, string>;
}

/** A school as its administrators run it. The address alone says what is on show. */
export class SchoolDashboard extends ScreenController {
  readonly orgId = this.route.params.orgId!;
  readonly bulkUpdates = new BulkUpdates(this.orgId, (view) => this.openTab(view, true));
  /** Of the tab on show, if it has one. */
  @observableRef accessor table: PagedTable<unknown> | undefined;
  /** Counts the times that the school may have changed, for what stands beside its rows: see `useFollowing`. */
  @observable accessor changes = 0;
  /** Asked for with every tab: an import may have ended meanwhile, and with it what it forbids. */
  readonly school = new Loaded(() => orgDataManager.load(this.orgId, { fresh: true }), {
    whenNeeded: true,
    tell: tellError,
  });
  /** The journal that is being made. */
  @observableRef accessor download: JournalDownload | undefined;

  get org(): Partial<OrgInfo> {
    return orgDataManager.get(this.orgId);
  }

  @computed get view(): View {
    const { view } = this.route.params;
    return view && Object.hasOwn(VIEWS, view) ? (view as View) : "overview";
  }

  /** The tabs that this school has. */
  get views(): View[] {
    const showsFamilies = flagStore.isOn("show-org-families-tab");
    return (Object.keys(VIEWS) as View[]).filter((view) => view !== "families" || showsFamilies);
  }

  override start(): void {
    rememberSchool(this.orgId);
    // Schools and districts have flags of their own. Until they come, or when they don't, the former ones hold.
    flagStore.refresh(this.orgId).catch(() => {});
    this.#followMessagingMigration();
    this.#followImports();
    this.onLeave(introduceOfficeHours());
    let stopTable = () => {};
    this.onLeave(
      reaction(
        () => this.view,
        () => {
          stopTable();
          stopTable = this.#showTab();
        },
        { fireImmediately: true },
      ),
    );
    this.onLeave(() => stopTable());
  }

  /** Once the school's messages have moved, the whole page works with them: it starts anew. */
  #followMessagingMigration(): void {
    const isMigrating = () => {
      const { messaging_gc_enabled, messaging_gc_unavailable, migration_to_gc_requested } = this.org;
      return !messaging_gc_enabled && !messaging_gc_unavailable && Boolean(migration_to_gc_requested);
    };
    this.onLeave(
      reaction(isMigrating, (_, wasMigrating) => {
        if (wasMigrating && this.org.messaging_gc_enabled) window.location.reload();
      }),
    );
  }

  /** Once an import has ended, the table shows what it has changed. */
  #followImports(): void {
    const { orgId } = this;
    const isRunning = () => {
      const { import_status_code, skills_import_status_code } = this.org;
      return [import_status_code, skills_import_status_code].some((code) => refusalWhile(code));
    };
    const check = () => void orgDataManager.load(orgId, { fresh: true }).catch(() => {});
    let timer: ReturnType<typeof setInterval> | undefined;
    this.onLeave(
      reaction(
        isRunning,
        (isBusy, wasBusy) => {
          clearInterval(timer);
          if (isBusy) timer = setInterval(check, IMPORT_CHECK_MS);
          else if (wasBusy) void this.reloadTable();
        },
        { fireImmediately: true },
      ),
    );
    this.onLeave(() => clearInterval(timer));
  }

  #showTab(): () => void {
    void this.school.load();
    void this.bulkUpdates.loadTasks();
    const rows = TABLE_ROWS[this.view];
    const table = rows && new PagedTable(rows.usual, (query) => loadRows(rows, this.orgId, query));
    this.table = table;
    return table?.start() ?? (() => {});
  }

  openTab = (view: View, opensBulkUpdate?: boolean): void => {
    if (view === this.view) return;
    trackScreenEvent(VIEWS[view].event, SCREEN, { initiatingTab: VIEWS[this.view].title, ...this.#place });
    const openRosteringModal = opensBulkUpdate && view !== "skills" ? view : undefined;
    navService
      .goToPath(`/org/${encodeURIComponent(this.orgId)}/${view}`)
      .setSearch({ ...TABLE_ROWS[view]?.usual, openRosteringModal });
  };

  reloadTable = async (): Promise<void> => {
    this.changes++;
    await this.table?.reload();
  };

  /** Whatever has happened in the dialog, the page shows it. */
  reloadAfter = async ({ closed }: Pick<OpenDialog, "closed">): Promise<void> => {
    await closed;
    if (!this.signal.aborted) await this.reloadTable();
  };

  track = (event: string, properties: Record<string, unknown> = {}): void => {
    trackScreenEvent(event, SCREEN, { tab: VIEWS[this.view].title, ...this.#place, ...properties });
  };

  get #place() {
    const { district_id } = this.org;
    return { orgId: this.orgId, ...(district_id && { districtId: district_id }) };
  }

  showArchived = (isShown: boolean): void => {
    this.track(`clicked_${isShown ? "show" : "hide"}_archived_${VIEWS[this.view].title.toLowerCase()}`);
    this.table?.showArchived(isShown);
  };
}
