/*
 * Holds the state of the school settings dialog: which page is open, what is edited on it, and how
 * each kind of setting is sent. `start` loads the school's record, and opening a page copies the
 * stored values it needs into a fresh `form` or `messages`, where edits gather. The saves of
 * choices and messages load the record again and put the edits on top of it before sending, while
 * networks go along with their former value. Permissions skip the records and are sent one by one.
 * Going back replaces both records, so edits live only as long as their page.
 */
import { computed, observableRef, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { tellInvalidNetworks } from "../../console/alerts/network_alert";
import { InstantSettings } from "../../console/data/instant_settings";
import { orgDataManager } from "../../console/data/org_data_manager";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { flagStore } from "../../core/flags/flag_store";
import type { OrgInfo } from "../../core/records/school";
import { EditedRecord } from "../../core/store/edited_record";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { isNetwork, readNetworks } from "../../core/shared/networks";
import { ask, flash, tell, withSpinner } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { MessagingSetting, type MessageChoiceValues } from "../../messaging";
import { t } from "../../strings";
import { OLDER_CHOICES, SCHOOL_CHOICES, UNDECIDED, type SchoolChoice } from "./class_choices";
import { confirmForAllClasses, sendOlderChoices } from "./older_choices";

export type SettingsPage =
  | "loading_org"
  | "org_info"
  | "invite_coadmin"
  | "default_class_settings"
  | "schoolwide_settings"
  | "trusted_ips"
  | "regional_data_storage"
  | "messaging_settings";

/** What teachers may do at the school. */
export const PERMISSIONS = [
  {
    name: "teacher_historic_data_access",
    label: "Teacher Access to Portfolio History",
    hint: "Allow teachers to access current students' data from prior years.",
    event: "changed_teacher_access_to_portfolio_history",
    path: "/api/org/edit_org_settings",
    parameter: "teacher_hist_data_access_enabled",
  },
  {
    name: "allow_home_student_login_code_generation",
    label: "Teacher Access to Generating Home Learning Codes",
    hint: "Allow teachers to print or download Home Learning Codes.",
    event: "changed_teacher_access_to_generating_home_learning_codes",
    path: "/api/org/toggle_home_student_login_code_generation",
    parameter: "allow_home_student_login_code_generation",
  },
] as const;
/**
 * Taken from the constant above, so `name` is one of the literal field names and can pick its
 * fields from `OrgInfo`.
 */
type Permission = (typeof PERMISSIONS)[number];

const UPDATED = "Settings Updated!";

/** What administrators decide for their whole school. All of it is read from the one record of the school. */
export class SchoolSettings extends PagedModel<SettingsPage> {
  /** What the page on show decides, by name. */
  @observableRef accessor form = new EditedRecord<Record<string, string>>({});
  @observableRef accessor messages = new EditedRecord<MessageChoiceValues>({});
  readonly #permissions = new InstantSettings<Pick<OrgInfo, Permission["name"]>>();

  constructor(
    dialog: OpenDialog<unknown>,
    readonly orgId: string,
  ) {
    // Stays on the loading page until `start` has loaded the record, or failed to.
    super(dialog, "loading_org");
  }

  /**
   * The one way to read the school here: permissions that were just switched lie over the stored
   * record. It is partial, so readers must expect missing fields, as `#storedOn` does with `?.`.
   */
  get org(): Partial<OrgInfo> {
    return this.#permissions.over(orgDataManager.get(this.orgId));
  }

  /** Others may have changed something meanwhile. Without the newest the settings show what is known. */
  override start(): void {
    void orTell(orgDataManager.load(this.orgId, { fresh: true })).then(() => this.returnTo("org_info"));
  }

  track = (event: string, properties: object = {}): void => {
    const { orgId } = this;
    trackScreenEvent(event, "manageOrg", { orgId, districtId: this.org.district_id, ...properties });
  };

  /**
   * The records are filled before the page is shown. The other way round, a page could be drawn
   * with the form of the page before it, which has no values for its keys.
   */
  override open(page: SettingsPage): void {
    this.track(`opened_${page}`);
    this.#begin(page);
    super.open(page);
  }

  /** What wasn't saved is forgotten. */
  goBack = (): void => {
    // The main page stores nothing in either record, so this empties both.
    this.#begin("org_info");
    this.returnTo("org_info");
  };

  #begin(page: SettingsPage): void {
    // One action for both, so no observer sees the new form beside the old messages.
    runInAction(() => {
      this.form = new EditedRecord(this.#storedOn(page));
      this.messages = new EditedRecord(page === "messaging_settings" ? this.#storedMessages : {});
    });
  }

  #storedOn(page: SettingsPage): Record<string, string> {
    // The list becomes one text to edit, and a school without networks starts with an empty one.
    if (page === "trusted_ips") return { trusted_ips: this.org.trusted_ips?.join(",") ?? "" };
    const settings = this.org.default_class_settings as Record<string, string | boolean | number> | undefined;
    return Object.fromEntries(
      choicesOn(page).map(({ key, options }) => {
        // Options hold texts, while the record may hold booleans or numbers: a stored `true`
        // becomes "true" and finds its option. A missing setting becomes "undefined", and like any
        // value that is not among the options it falls back to the first, so `options` must not be
        // empty.
        const stored = String(settings?.[key]);
        return [key, options.some(({ value }) => value === stored) ? stored : options[0]!.value];
      }),
    );
  }

  /* Classes and accounts */

  get choices(): readonly SchoolChoice[] {
    // For the rows only. `#storedOn` and the saves use `choicesOn` without this filter, so a
    // hidden choice keeps its stored value and is sent along.
    return choicesOn(this.page).filter(({ flag }) => !flag || flagStore.isOn(flag));
  }

  /**
   * The change is made at once, and the warning only informs: closing it takes nothing back. The
   * first option never warns.
   */
  choose = ({ key, options, warning }: SchoolChoice, value: string): void => {
    this.form.change({ [key]: value });
    if (warning && value !== options[0]!.value) void tell({ message: warning });
  };

  /** What classes get: what is new, or all of it again for whoever has changed nothing. */
  get #choicesForClasses(): readonly SchoolChoice[] {
    // With one changed key only that choice is named in the confirmation. With none, `holdsWork`
    // is false and all of them are, apart from the undecided ones.
    const { changes, edited, holdsWork } = this.form;
    return choicesOn(this.page).filter(
      ({ key }) => (key in changes || !holdsWork) && edited[key] !== UNDECIDED,
    );
  }

  saveChoices = async (): Promise<void> => {
    // Nothing is sent without the confirmation. If sending fails afterwards, the next line returns
    // before `goBack`, so the page keeps its edits for another try.
    if (!(await confirmForAllClasses(this.#choicesForClasses))) return;
    if (!(await this.once(() => orTell(this.#sendChoices())))) return;
    this.goBack();
    await flash(UPDATED, 3500);
  };

  async #sendChoices(): Promise<unknown> {
    // Whoever goes back meanwhile has confirmed them all the same.
    const { page, form } = this;
    // Read before `form.take`, while changes are still measured against what the page opened with.
    const changed = Object.keys(form.changes);
    // What a colleague has saved meanwhile stays.
    await orgDataManager.load(this.orgId, { fresh: true });
    form.take(this.#storedOn(page));
    // The whole page is sent, not only the changes. Left out are undecided choices, and the rating
    // scale while its flag is off.
    const chosen = Object.entries(form.edited)
      .filter(([key]) => key !== "rating_scale" || flagStore.isOn("show-rating-scale-class-setting"))
      .filter(([, value]) => value !== UNDECIDED);
    // The older page has its own address, and its request doesn't tell which settings were
    // changed.
    if (page === "default_class_settings") return sendOlderChoices(this.orgId, chosen);
    // If only comments were changed, `changed_setting` is "student_comments_enabled", though likes
    // go along with their stored value. With two changes the keys are joined by a comma, and with
    // none the parameter is undefined instead of an empty text.
    const params = {
      org_id: this.orgId,
      ...Object.fromEntries(chosen),
      // The others confirm nothing: teachers may have changed them in their classes.
      changed_setting: changed.join(",") || undefined,
    };
    this.track("changed_schoolwide_settings", params);
    return orgDataManager.change("/api/org/default_class_settings", params);
  }

  /* Networks */

  saveNetworks = async (): Promise<void> => {
    const { stored, edited } = this.form;
    const networks = readNetworks(edited.trusted_ips!);
    const wrong = networks.filter((network) => !isNetwork(network));
    // One wrong network stops the whole save. The form is left as it is, so the text can be
    // corrected.
    if (wrong.length) return void tellInvalidNetworks(wrong);
    // What a colleague has changed meanwhile stays.
    const params = {
      org_id: this.orgId,
      trusted_ips: networks.join(","),
      former_trusted_ips: stored.trusted_ips,
    };
    this.track("submitted_trusted_ips", params);
    // A function, so that the request begins only when `once` runs it.
    const save = () => orgDataManager.change("/api/org/set_trusted_ips", params);
    if (!(await this.once(() => orTell(withSpinner(null, save()))))) return;
    this.goBack();
    await flash(UPDATED, 3500);
  };

  /* What teachers may do */

  allow = ({ name, event, path, parameter }: Permission, isOn: boolean): Promise<unknown> => {
    // The request's parameter may differ from the record's field: `teacher_historic_data_access`
    // is sent as `teacher_hist_data_access_enabled`. The field's name serves for showing the
    // switch, the parameter for the service.
    const params = { org_id: this.orgId, [parameter]: isOn };
    this.track(event, params);
    return this.#permissions.set({ [name]: isOn }, () => orgDataManager.change(path, params));
  };

  /* Messages */

  @computed get #storedMessages(): MessageChoiceValues {
    // Every setting gets a key, even one the school's record lacks: its value is then undefined.
    const settings = Object.values(MessagingSetting);
    return Object.fromEntries(settings.map((setting) => [setting, this.org[setting]])) as MessageChoiceValues;
  }

  /**
   * Only the record of the open page is ever filled, so asking both covers whichever page it is.
   */
  override get holdsWork(): boolean {
    return this.form.holdsWork || this.messages.holdsWork;
  }

  leavePage = async (): Promise<void> => {
    if (await this.mayDropPage()) this.goBack();
  };

  leaveMessages = async (): Promise<void> => {
    // Without changes nobody is asked.
    const mayLeave =
      !this.holdsWork ||
      (await ask({
        title: t("schoolMessagingSettings:dismissUpdatesModalTitle"),
        message: t("schoolMessagingSettings:dismissUpdatesModalDetails", { schoolName: this.org.name }),
        ok: t("schoolMessagingSettings:dismissUpdates"),
        cancel: t("schoolMessagingSettings:backToMessagesSettings"),
        tone: "DANGER",
      }));
    if (mayLeave) this.goBack();
  };

  saveMessages = async (): Promise<void> => {
    const isSure = await ask({
      title: t("schoolMessagingSettings:updateMessagesSettingsModalTitle"),
      message: t("schoolMessagingSettings:updateMessagesSettingsModalDetails"),
      ok: t("schoolMessagingSettings:updateSettings"),
      tone: "NEUTRAL",
    });
    if (!isSure) return;
    if (!(await this.once(() => orTell(withSpinner(null, this.#sendMessages()))))) return;
    // This save stays on its page. As `goBack` doesn't replace the record here, it has to take the
    // stored settings again.
    this.messages.take(this.#storedMessages);
    await flash(t("schoolMessagingSettings:messageSettingsUpdated"), 2400);
  };

  async #sendMessages(): Promise<true> {
    // Held in a constant because `goBack` may put a new record in its place during the load: what
    // was confirmed is still what is sent.
    const { messages } = this;
    // What a colleague has saved meanwhile stays.
    await orgDataManager.load(this.orgId, { fresh: true });
    messages.take(this.#storedMessages);
    // `org_id` comes last, so no setting can take its place.
    const params = { ...messages.edited, org_id: this.orgId };
    this.track("updated_org_messages_settings", { schoolName: this.org.name, ...params });
    return orgDataManager.change("/api/org/update_org_messaging_permissions", params);
  }
}

/** Also those whose rows are hidden: they go along, except the stars. */
function choicesOn(page: SettingsPage): readonly SchoolChoice[] {
  if (page === "default_class_settings") return OLDER_CHOICES;
  return page === "schoolwide_settings" ? SCHOOL_CHOICES : [];
}
