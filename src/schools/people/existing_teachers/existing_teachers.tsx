/*
 * The model behind the dialog that brings teachers with accounts into a school, either from those
 * who named the school or by typed addresses. Adding or hiding pending teachers sends a request
 * and then updates the local list or the school's record, so nothing is loaded again. Typed
 * addresses are tidied, summarized by the server in batches and passed to a confirmation dialog,
 * which does the transfer. The school's record in orgDataManager is shared state: it supplies the
 * valid domains, the hidden ids and the import status.
 */
import { action, computed, observable, observableRef, runInAction, when } from "mobx";
import { orTell } from "../../../console/alerts/or_tell";
import { orgDataManager } from "../../../console/data/org_data_manager";
import { PagedModel } from "../../../console/paged_dialog/paged_model";
import { get, post } from "../../../core/api/request";
import type { OrgInfo } from "../../../core/records/school";
import {
  TEACHER_SEPARATOR,
  type PendingTeacher,
  type TransferSummary,
} from "../../../core/records/school_people";
import { Loaded } from "../../../core/store/loaded";
import { ask, flash, tell } from "../../../design/dialogs/ask";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { openConfirmTransfer } from "../dialogs";
import { refusalWhile } from "../../bulk_update/refusals";
import { StaysBehind, SupportLink } from "../support_link";
import { transferTeachers } from "../transfer_teachers";

export type ExistingTeachersTab = "pendingTeachers" | "bulkMerge";

/** Service and address line of a long list: so many addresses are asked about at once. */
const MOST_ADDRESSES = 100;

/** Brings teachers into the school who have an account already. */
export class ExistingTeachers extends PagedModel<"teachers", void> {
  /**
   * A placeholder until start opens the tab that the caller asked for.
   */
  @observable accessor tab: ExistingTeachersTab = "pendingTeachers";
  /**
   * Undefined until the pending tab is first opened, so someone who only adds by email doesn't
   * cause the list to be fetched.
   */
  @observableRef accessor pending: Loaded<readonly PendingTeacher[]> | undefined = undefined;
  @observable accessor showsHidden = false;
  @observable accessor typed = "";

  constructor(
    dialog: OpenDialog,
    private readonly orgId: string,
    private readonly firstTab: ExistingTeachersTab,
  ) {
    super(dialog, "teachers");
  }

  /**
   * Partial, as fields may not be there yet; the getters below supply their own fallbacks. Looking
   * the record up each time lets them see later updates.
   */
  get #org(): Partial<OrgInfo> {
    return orgDataManager.get(this.orgId);
  }

  override start(): void {
    // The tab opens first, so the dialog has something to show while the school's record is being
    // fetched.
    this.openTab(this.firstTab);
    void this.#checkSchool();
  }

  /** What the record says by now, which decides what may be done here. */
  async #checkSchool(): Promise<void> {
    const org = await orTell(orgDataManager.load(this.orgId, { fresh: true }));
    // Judged by a freshly loaded record, since one fetched earlier could predate the start of an
    // import.
    if (refusalWhile(org?.import_status_code)) {
      await tell({
        message:
          "Please wait until the current import has finished before adding more existing teacher accounts.",
      });
      this.dialog.close();
    }
  }

  /**
   * Empty both when the domains aren't loaded and when there are none. Code that must tell these
   * apart looks for undefined in the record, as #askForDomains does.
   */
  get domains(): readonly string[] {
    return this.#org.valid_domains ?? [];
  }

  /**
   * Governs both tabs: without valid domains, pending teachers can be neither added nor hidden.
   */
  get isDisabled(): boolean {
    return !this.domains.length || this.isBusy || Boolean(this.pending?.isLoading);
  }

  openTab = (tab: ExistingTeachersTab): void => {
    runInAction(() => {
      this.tab = tab;
      // Created once and then kept, so switching between the tabs doesn't start over with a new
      // list.
      if (tab === "pendingTeachers") this.pending ??= new Loaded(() => loadPending(this.orgId));
    });
    if (tab === "bulkMerge") void this.#askForDomains();
  };

  /** Nobody can be found by an address before Kivora's staff have entered the school's domains. */
  async #askForDomains(): Promise<void> {
    // Undefined means that the record hasn't arrived, and asking then would bother schools whose
    // domains are in order.
    await when(() => this.#org.valid_domains !== undefined);
    // The tab is checked again because the user may have left it during the wait.
    if (this.domains.length || this.tab !== "bulkMerge") return;
    await tell({
      title: "Action Required to Move Teachers",
      message: (
        <>
          Please contact <SupportLink /> with all of the valid email domains associated with your teacher and
          student email addresses. For example: @yourschool.org and @students.yourschool.org
        </>
      ),
    });
  }

  /* Those who have named the school as theirs */

  isHidden = ({ person_id }: PendingTeacher): boolean =>
    this.#org.hidden_pending_teacher_ids?.includes(person_id) ?? false;

  get #listed(): readonly PendingTeacher[] {
    return this.pending?.value ?? [];
  }

  /** Nobody has decided about them yet. */
  @computed get waiting(): readonly PendingTeacher[] {
    return this.#listed.filter((teacher) => !this.isHidden(teacher));
  }

  get hasHidden(): boolean {
    return this.waiting.length < this.#listed.length;
  }

  /** Hidden ones first. */
  @computed get shown(): readonly PendingTeacher[] {
    // With A, B and C listed and B hidden, this gives A, C at first and B, A, C after showHidden.
    const hidden = this.showsHidden ? this.#listed.filter(this.isHidden) : [];
    return [...hidden, ...this.waiting];
  }

  @action showHidden = (): void => {
    this.showsHidden = true;
  };

  /** All who are on show, or one of them. */
  add = async (teachers: readonly PendingTeacher[]): Promise<void> => {
    const isSure = await ask({
      title: "Confirm Add Teachers to School",
      message: (
        <>
          The following {teachers.length === 1 ? "teacher" : "teachers"} will be moved to your school account.{" "}
          <StaysBehind />
        </>
      ),
      ok: "Confirm",
      tone: "NEUTRAL",
    });
    if (!isSure) return;
    const ids = teachers.map(({ person_id }) => person_id);
    // The ids are collected before the request, so the list is later trimmed by exactly what was
    // sent.
    await this.#change(
      ids,
      () => transferTeachers(this.orgId, ids),
      () => {
        this.pending!.value = this.#listed.filter(({ person_id }) => !ids.includes(person_id));
        // Relies on the line before it: the list is already shorter here, so adding the last
        // teacher closes the dialog.
        if (!this.#listed.length) this.dialog.close();
        void flash(ids.length === 1 ? "Teacher Added!" : "Teachers Added!", 1000);
      },
    );
  };

  hideAll = async (): Promise<void> => {
    const isSure = await ask({
      title: "Confirm Hiding All Teachers",
      message: "Please confirm you want to hide all teachers.",
      ok: "Confirm",
      tone: "NEUTRAL",
    });
    // Takes only the waiting ones, so ids that are hidden already aren't appended to the record a
    // second time.
    if (isSure) await this.hide(this.waiting);
  };

  hide = async (teachers: readonly PendingTeacher[]): Promise<void> => {
    const ids = teachers.map(({ person_id }) => person_id);
    const params = { org_id: this.orgId, teacher_ids: ids.join(TEACHER_SEPARATOR) };
    const request = () => orTell(post("/api/org/bulk_hide_pending_teachers", params));
    await this.#change(ids, request, () => {
      // Builds a new array instead of pushing into the old one. The teachers stay in the pending
      // list; they leave the waiting ones because isHidden reads this record.
      const hidden = [...(this.#org.hidden_pending_teacher_ids ?? []), ...ids];
      orgDataManager.updateOrgInfo(this.orgId, { hidden_pending_teacher_ids: hidden });
      // Whoever hides one of several goes on with the others, hidden ones included.
      if (ids.length > 1 || this.#listed.length === 1) this.dialog.close();
      void flash(ids.length === 1 ? "Teacher Hidden!" : "Teachers Hidden!", 1000);
    });
  };

  /**
   * Shared path of adding and hiding. A single id is passed on to once, which lets a row recognize
   * itself as the busy one; for several there is no such id. The follow-up runs only after a
   * truthy reply, and inside runInAction because the code after an await is outside any action.
   */
  #change(ids: readonly string[], request: () => Promise<unknown>, onDone: () => void): Promise<void> {
    const work = async () => {
      if (await request()) runInAction(onDone);
    };
    return this.once(work, ids.length === 1 ? ids[0] : undefined);
  }

  /* Those whose addresses one knows */

  @action type = (text: string): void => {
    this.typed = text;
  };

  findByEmail = async (): Promise<void> => {
    // An address is the same in capitals. Lists from elsewhere part them with commas or semicolons.
    const parts = this.typed.toLowerCase().split(/[\s,;]+/);
    // Typing "A, a;B" gives the parts a, a and b, and thus two entries. The filter drops the empty
    // parts that a leading or trailing separator leaves.
    const emails = [...new Set(parts.filter(Boolean))];
    if (!emails.length) {
      void tell({
        title: "No Emails Entered",
        message: "Please enter at least 1 email to search for teachers and connect them with your school.",
      });
      return;
    }
    const summary = await this.once(() => orTell(summarize(this.orgId, emails)));
    // Without a summary or a confirmed transfer the dialog stays open and keeps the typed text.
    if (!summary || !(await openConfirmTransfer({ orgId: this.orgId, summary }).result)) return;
    this.dialog.close();
  };
}

async function loadPending(org_id: string): Promise<PendingTeacher[]> {
  const { teachers } = await get<{ teachers: PendingTeacher[] }>("/api/org/get_associated_teachers", {
    org_id,
  });
  return teachers.toSorted((one, other) => one.first_name.localeCompare(other.first_name));
}

/**
 * Asks batch by batch, one after the other, and joins the replies list by list: 250 addresses make
 * requests of 100, 100 and 50. One failed request rejects the whole. At least one address is
 * required, because the first reply is read unconditionally; findByEmail sees to that.
 */
async function summarize(org_id: string, emails: readonly string[]): Promise<TransferSummary> {
  const parts: TransferSummary[] = [];
  for (let start = 0; start < emails.length; start += MOST_ADDRESSES) {
    const teacher_emails = emails.slice(start, start + MOST_ADDRESSES).join(TEACHER_SEPARATOR);
    parts.push(await get("/api/org/get_bulk_teacher_transfer_summary", { org_id, teacher_emails }));
  }
  // The names come from the first reply, so the replies are expected to have the same lists.
  const lists = Object.keys(parts[0]!) as (keyof TransferSummary)[];
  return Object.fromEntries(
    lists.map((name) => [name, parts.flatMap((part) => part[name] as unknown[])]),
  ) as unknown as TransferSummary;
}
