import { observable, observableRef, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { VIEW_MODEL_TYPES } from "../../console/constants/school_tables";
import { orgDataManager } from "../../console/data/org_data_manager";
import { router } from "../../console/router/console_router";
import { get } from "../../core/api/request";
import { deviceInfo } from "../../core/environment/device_info";
import { flagStore } from "../../core/flags/flag_store";
import type { BulkUpdateModelType } from "../../core/records/bulk_update";
import type { OrgInfo } from "../../core/records/school";
import type { TaskInfo } from "../../core/records/tasks";
import { LatestOnly } from "../../core/utils/latest_only";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { ask, flash, tell, withSpinner } from "../../design/dialogs/ask";
import { t } from "../../strings";
import type { View } from "../dashboard/views";
import { openRosterDialog, openSkillsDialog } from "../imports/dialogs";
import { openUpdater } from "./dialogs";
import { unsupportedBrowser } from "./import_alerts";
import { capitalized, pluralOf } from "./labels";
import { refusalBefore, refusalWhile } from "./refusals";
import { Updater } from "./updater";
import styles from "./updater.module.css";
import { readWaitingUpdate, type WaitingUpdate } from "./waiting_update";

const NOTICE_MS = 3000;

/** The ways in which a school is changed by file. Only one may be under way at a time, skills apart. */
export class BulkUpdates {
  /** What waits for an administrator. Skills have a place of their own. */
  @observableRef accessor waiting: WaitingUpdate | undefined;
  @observableRef accessor waitingSkills: WaitingUpdate | undefined;
  /** The current data that is being downloaded. */
  @observable accessor download: BulkUpdateModelType | undefined;
  /** The older import opens to add classes to those that are there. */
  setsUpNewClasses = false;

  readonly #loads = new LatestOnly();
  readonly #opening = new OneAtATime();
  /** Of a roster import that was left: the next one begins with it. */
  #rosterFile: File | undefined;

  constructor(
    private readonly orgId: string,
    /** Goes on in another tab of the school. */
    private readonly goOnIn: (view: View) => void,
  ) {}

  get #org(): Partial<OrgInfo> {
    return orgDataManager.get(this.orgId);
  }

  /** Call it with every tab. False when the service can't be asked, which has been told then. */
  loadTasks = async (): Promise<boolean> => {
    const isLatest = this.#loads.start();
    const params = { associated_obj_id: this.orgId, task_mode: "EMAIL_RESULTS" };
    const path = "/api/task_info/get_associated_tasks";
    const reply = await orTell(get<{ task_infos: TaskInfo[] }>(path, params));
    if (!reply) return false;
    if (isLatest()) {
      const updates = reply.task_infos.flatMap((task) => readWaitingUpdate(task) ?? []);
      runInAction(() => {
        this.waiting = updates.findLast(({ type }) => type !== "skill");
        this.waitingSkills = updates.findLast(({ type }) => type === "skill");
      });
      this.#openFromAddress();
    }
    return true;
  };

  /** Another tab of the school was opened to go on there. */
  #openFromAddress(): void {
    const view = router.current?.params.openRosteringModal;
    if (!view || this.#opening.isBusy) return;
    router.location.setSearchParam("openRosteringModal", null).replace();
    if (Object.hasOwn(VIEW_MODEL_TYPES, view))
      void this.open(VIEW_MODEL_TYPES[view as keyof typeof VIEW_MODEL_TYPES]);
  }

  buttonText(type: BulkUpdateModelType): string {
    if (type === "skill") return "Bulk Update School Skills";
    const models = capitalized(pluralOf(type));
    return this.#hasNewSetup ? `Add or Edit ${models} in Bulk` : `Bulk Update ${models}`;
  }

  get #hasNewSetup(): boolean {
    return flagStore.isOn("use-peaceful-coexistence-csv-setup");
  }

  /** A preview of which a mail has told comes first, whatever was pressed; one that was closed when somebody asks for it. */
  open = async (type: BulkUpdateModelType, asksForPreview = false): Promise<void> => {
    if (!this.#hasNewSetup) return;
    const continueWith = await this.#opening.run(async () => {
      if (!(await this.#isFree(type === "skill"))) return undefined;
      const update = type === "skill" ? this.waitingSkills : this.waiting;
      const isReady = update?.isOwn && update.state === "ready";
      const resumed = isReady && (update.isMailed || asksForPreview) ? update : undefined;
      return this.#show(resumed?.type ?? type, resumed);
    });
    continueWith?.();
  };

  openSetup = (): Promise<void> => (this.#hasNewSetup ? this.open("class") : this.openRosterImport());

  openLessonSettings = (): Promise<void> => this.open("lesson_restrictions");

  /** The data as it is; what waits for an administrator has no part in it. */
  downloadCsv = async (type: BulkUpdateModelType): Promise<void> => {
    if (!(await this.#refresh())) return;
    const refusal = refusalWhile(this.#org.import_status_code);
    if (refusal) await tell(refusal);
    else this.download = type;
  };

  endDownload = (): void => (this.download = undefined);

  openSkillsImport = async (): Promise<void> => {
    if (deviceInfo.isEdge) await tell({ message: unsupportedBrowser("skills") });
    else if (await this.#isFree(true, true)) openSkillsDialog({ orgId: this.orgId });
  };

  /** Whole rosters, with their classes, teachers and students. */
  openRosterImport = async (): Promise<void> => {
    if (deviceInfo.isEdge) return void tell({ message: unsupportedBrowser("school") });
    const isSynced = Boolean(this.#org.clever_ids?.length);
    const mayOpen = isSynced
      ? await ask({
          title: "Warning",
          message: "Any classes created through a CSV import will not be synced with Clever.",
        })
      : await this.#isFree(false, true);
    if (!mayOpen) return;
    const { orgId } = this;
    const addsClasses = this.setsUpNewClasses;
    const keepFile = (file: File | undefined) => (this.#rosterFile = file);
    openRosterDialog({ orgId, addsClasses, file: this.#rosterFile, keepFile });
  };

  /** Answers what comes after it. */
  async #show(type: BulkUpdateModelType, resumed: WaitingUpdate | undefined): Promise<() => unknown> {
    const { orgId } = this;
    let continueWith = (): unknown => undefined;
    const updater = new Updater({
      type,
      orgId,
      orgName: this.#org.name ?? "",
      resumed,
      offersMails: flagStore.isOn("send-teacher-activation-emails-bulk-data-tool"),
      exit: () => dialog.dismiss(),
      onTask: (task) => this.#replace(type, task),
      onImport: (info) => {
        this.#noteImport(info);
        const notice = (
          <>
            {t("bulkUpdate:success")}
            <p className={styles.started}>
              {t("bulkUpdate:importStarted", { modelType: type.replace("_", " ") })}
            </p>
          </>
        );
        void flash(notice, NOTICE_MS);
      },
      setUpClasses: () => {
        this.setsUpNewClasses = true;
        continueWith = this.openRosterImport;
      },
      openTab: (next) => {
        const isOnShow = router.current?.params.view === next;
        continueWith = () => (isOnShow ? this.open(VIEW_MODEL_TYPES[next]) : this.goOnIn(next));
        dialog.dismiss();
      },
    });
    const dialog = openUpdater({ updater });
    await dialog.closed;
    // Whoever left it finds it above the table.
    if (updater.preview) void this.loadTasks();
    return continueWith;
  }

  #noteImport({ import_status_code, skills_import_status_code }: OrgInfo): void {
    orgDataManager.updateOrgInfo(this.orgId, { import_status_code, skills_import_status_code });
  }

  #replace(type: BulkUpdateModelType, task: TaskInfo | undefined): void {
    const update = readWaitingUpdate(task);
    runInAction(() => {
      if (type === "skill") this.waitingSkills = update;
      else this.waiting = update;
    });
  }

  /** Colleagues and earlier imports may have come between. */
  async #refresh(): Promise<boolean> {
    const { orgId } = this;
    const requests = Promise.all([this.loadTasks(), orTell(orgDataManager.load(orgId, { fresh: true }))]);
    const [hasTasks, org] = await withSpinner(null, requests);
    return hasTasks && org !== undefined;
  }

  /** Whether a change may begin. If not, it has been told why. */
  async #isFree(isSkills: boolean, tellsToResume = false): Promise<boolean> {
    if (!(await this.#refresh())) return false;
    const { import_status_code, skills_import_status_code } = this.#org;
    const refusal =
      refusalWhile(isSkills ? skills_import_status_code : import_status_code) ??
      refusalBefore(isSkills ? this.waitingSkills : this.waiting, tellsToResume);
    if (refusal) await tell(refusal);
    return !refusal;
  }
}
