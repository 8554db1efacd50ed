import { observable, observableRef, runInAction } from "mobx";
import { orTell, tellError } from "../../console/alerts/or_tell";
import { post } from "../../core/api/request";
import type {
  BulkUpdateArtifact,
  BulkUpdateModelType,
  BulkUpdateUpload,
} from "../../core/records/bulk_update";
import { UNREADABLE_CSV } from "../../core/records/bulk_update";
import type { OrgInfo } from "../../core/records/school";
import type { TaskInfo } from "../../core/records/tasks";
import { changeTaskMode, FollowedTask, IN_STEPS, TaskFailed } from "../../core/tasks/followed_task";
import { secondsEastOfUtc } from "../../core/utils/time_zone";
import { choose, tell, withSpinner } from "../../design/dialogs/ask";
import { t } from "../../strings";
import type { WaitingUpdate } from "./waiting_update";

export const STEP = { download: 0, edit: 1, upload: 2, preview: 3 } as const;
type Step = (typeof STEP)[keyof typeof STEP];

interface UpdaterOptions {
  type: BulkUpdateModelType;
  orgId: string;
  orgName: string;
  /** The preview that the administrator comes back to. */
  resumed?: WaitingUpdate;
  /** Teachers may be sent their activation mails. */
  offersMails: boolean;
  /** Takes the updater away. */
  exit(): void;
  /** What became of the task whose preview waits; nothing once it is dealt with. */
  onTask(task: TaskInfo | undefined): void;
  /** The import has begun. */
  onImport(org: OrgInfo): void;
  /** New classes are set up with their students and teachers. */
  setUpClasses(): void;
  openTab(view: "studentList" | "teachers"): void;
}

/** The way from a school's data through a file and back: choose, download, edit, upload, look, and let it happen. */
export class Updater {
  /** Nothing before the administrator has said it. */
  @observable accessor purpose: "new" | "edit" | undefined;
  @observable accessor step: Step = STEP.download;
  @observable accessor includesArchived = true;
  @observable accessor isDownloading = false;
  @observableRef accessor file: File | undefined;
  @observable accessor isPreparing = false;
  @observableRef accessor preview: BulkUpdateArtifact | undefined;
  @observable accessor isConfirmed = false;
  @observable accessor mailsTeachers = false;

  #csvId = "";
  #taskId = "";
  readonly #task = new FollowedTask(IN_STEPS);

  constructor(readonly options: UpdaterOptions) {
    const { type, resumed } = options;
    if (type === "lesson_restrictions" || resumed) this.purpose = "edit";
    if (resumed) {
      this.step = STEP.preview;
      this.#taskId = resumed.taskId;
    }
  }

  get type(): BulkUpdateModelType {
    return this.options.type;
  }

  /** How far the preview is, while it is made. */
  get progress(): number | undefined {
    return this.isPreparing ? this.#task.bar.progress : undefined;
  }

  /** Follows the service's work until the function that it answers is called. */
  start(): () => void {
    const { resumed } = this.options;
    if (resumed && !this.preview) void this.#awaitPreview(resumed.taskId, resumed.csvId);
    return () => this.#task.stop();
  }

  choose(purpose: "new" | "edit"): void {
    const { exit, setUpClasses } = this.options;
    if (purpose === "edit" || this.type !== "class") {
      this.purpose = purpose;
      return;
    }
    exit();
    setUpClasses();
  }

  /** The data comes while the next step says what to do with it. */
  download(includesArchived: boolean): void {
    this.includesArchived = includesArchived;
    this.isDownloading = true;
    this.step = STEP.edit;
  }

  next(): void {
    this.step = (this.step + 1) as Step;
  }

  back = async (): Promise<void> => {
    if (this.step === STEP.preview) await this.#startOver();
    // Lessons are Kivora's, so there is nothing to choose.
    else if (this.step === STEP.download && this.type === "lesson_restrictions") this.options.exit();
    else if (this.step === STEP.download) this.purpose = undefined;
    else this.step = (this.step - 1) as Step;
  };

  upload = async (): Promise<void> => {
    if (!this.file || this.isPreparing) return;
    const body = new FormData();
    body.set("file", this.file);
    const query = { ...this.#school, _tz_offset: secondsEastOfUtc() };
    try {
      const upload = post<BulkUpdateUpload>("/api/org/upload_bulk_updater_csv", null, { query, body });
      const { task_info_id, csv_s3_id } = (await withSpinner(null, upload)).result;
      this.isPreparing = true;
      await this.#awaitPreview(task_info_id, csv_s3_id);
    } catch (error) {
      await this.#fail(error);
    }
  };

  async #awaitPreview(task_info_id: string, csvId: string): Promise<void> {
    this.#csvId = csvId;
    this.#taskId = task_info_id;
    try {
      const task = await this.#task.follow(Promise.resolve({ task_info_id }));
      if (task) this.#show(task);
    } catch (error) {
      await this.#fail(error);
    }
  }

  #show({ artifact_data = {} }: TaskInfo): void {
    const [preview] = Object.values(artifact_data) as (BulkUpdateArtifact | undefined)[];
    if (!preview) throw new TaskFailed("It has left no preview");
    runInAction(() => {
      this.preview = preview;
      this.isPreparing = false;
      this.step = STEP.preview;
      // Said about an earlier preview.
      this.isConfirmed = false;
      this.mailsTeachers = false;
    });
  }

  get isUnreadable(): boolean {
    return this.preview?.errors.details?.[0]?.message.startsWith(UNREADABLE_CSV) ?? false;
  }

  /** There is something to import, or at least something to know about it. */
  get canConfirm(): boolean {
    const { errors, updates } = this.preview ?? {};
    return !this.isUnreadable && Boolean(errors?.details?.length || updates?.details?.length);
  }

  /** Teachers have come, or got another address. */
  get offersMails(): boolean {
    const { counts, updates } = this.preview ?? {};
    const hasNews = Boolean(counts?.created) || updates?.details?.some(({ field }) => field === "Email");
    return this.options.offersMails && this.type === "teacher" && Boolean(hasNews);
  }

  makeUpdates = async (): Promise<void> => {
    const { exit, onTask, onImport } = this.options;
    const query = {
      ...this.#school,
      csv_s3_id: this.#csvId,
      _tz_offset: secondsEastOfUtc(),
      send_teacher_activation_emails: this.offersMails && this.mailsTeachers,
    };
    const request = post<{ org: OrgInfo }>("/api/org/import_bulk_updater_csv", null, { query });
    try {
      const { org } = await withSpinner(null, request);
      // The service has taken the file's preview off the list, and earlier failures with it.
      onTask(undefined);
      exit();
      onImport(org);
    } catch (error) {
      await tellError(error);
    }
  };

  async #startOver(): Promise<void> {
    const answer = await choose(
      {
        title: t("bulkUpdate:exitWithoutUpdating"),
        message: t("bulkUpdate:incompleteUpdateOnExit"),
        isStacked: true,
        onEscape: "stay",
      },
      {
        leave: {
          text: t("bulkUpdate:backWithoutUpdating"),
          tone: "NEUTRAL",
          testId: ":org-rostering-back-without-update-btn",
        },
        stay: {
          text: t("bulkUpdate:continueWithUpdate"),
          tone: "CANCEL",
          testId: ":org-rostering-continue-with-update-btn",
        },
      },
    );
    if (answer !== "leave") return;
    const task = await this.#changeMode(this.#taskId, "RESULTS_VIEWED");
    if (!task) return;
    this.options.onTask(task);
    runInAction(() => {
      this.step = STEP.upload;
      this.file = undefined;
      this.preview = undefined;
    });
    this.#csvId = "";
  }

  /** The service goes on with a preview, and sends a mail when it is there. One that is there waits. */
  close = async (): Promise<void> => {
    const { exit, onTask } = this.options;
    // Nobody would want to come back to a file that changes nothing.
    if (this.preview && !this.canConfirm) await this.#changeMode(this.#taskId, "RESULTS_VIEWED");
    if (!this.isPreparing) return exit();
    const task = await this.#changeMode(this.#taskId, "EMAIL_RESULTS");
    if (!task) return;
    onTask(task);
    exit();
    await tell({ title: t("bulkUpdate:dataStillUpoading"), message: t("bulkUpdate:emailWhenPreviewReady") });
  };

  #changeMode(...mode: Parameters<typeof changeTaskMode>): Promise<TaskInfo | undefined> {
    return orTell(withSpinner(null, changeTaskMode(...mode)));
  }

  /** The file stays chosen. */
  async #fail(error: unknown): Promise<void> {
    runInAction(() => {
      this.isPreparing = false;
      if (!this.preview && this.step === STEP.preview) this.step = STEP.download;
    });
    if (!(error instanceof TaskFailed)) return tellError(error);
    await tell({
      title: t("bulkUpdate:somethingWentWrong"),
      message: t("bulkUpdate:tryAgainIfIssuePersists"),
    });
  }

  get #school() {
    return { org_id: this.options.orgId, model_type: this.type };
  }
}
