import { action, computed, observable, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { tellInvalidNetworks } from "../../console/alerts/network_alert";
import { orgDataManager } from "../../console/data/org_data_manager";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { InTurn } from "../../core/api/in_turn";
import { flagStore } from "../../core/flags/flag_store";
import type { OrgInfo } from "../../core/records/school";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { NamedChanges } from "../../core/utils/named_changes";
import { isNetwork, readNetworks } from "../../core/utils/networks";
import { ask, flash, tell, withSpinner } from "../../design/dialogs/ask";
import { askToLeave } from "../../design/dialogs/ask_to_leave";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { MessagingSetting } from "../../messaging";
import { t } from "../../strings";
import { OLDER_CHOICES, SCHOOL_CHOICES, UNDECIDED, type SchoolChoice } from "./class_choices";
import { MessageChoices, type MessageChoiceValues } from "./message_choices";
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

/** What teachers may do at the school, by its name in the school's record. */
const PERMISSIONS = {
  teacher_historic_data_access: {
    event: "changed_teacher_access_to_portfolio_history",
    path: "/api/org/edit_org_settings",
    parameter: "teacher_hist_data_access_enabled",
  },
  allow_home_student_login_code_generation: {
    event: "changed_teacher_access_to_generating_home_learning_codes",
    path: "/api/org/toggle_home_student_login_code_generation",
    parameter: "allow_home_student_login_code_generation",
  },
} as const;
type Permission = keyof typeof PERMISSIONS;

const NOTHING: ReadonlyMap<string, string> = new Map();
const UPDATED = "Settings Updated!";

/** What administrators decide for their whole school. All of it is read from the one record of the school. */
export class SchoolSettings extends PagedModel<SettingsPage> {
  /** Chosen, and not yet saved. */
  readonly #edits = observable.map<string, string>();
  @observable accessor typedNetworks: string | undefined;
  /** When somebody began to type. */
  #knownNetworks: readonly string[] | undefined;
  /** Of the page on show. */
  #changes = new NamedChanges();
  readonly messages = new MessageChoices();
  /** Permissions as somebody has just set them. */
  readonly #pressed = observable.map<Permission, boolean>();
  readonly #requests = new InTurn();

  constructor(
    dialog: OpenDialog<unknown>,
    readonly orgId: string,
  ) {
    super(dialog, "loading_org");
  }

  get org(): Partial<OrgInfo> {
    return orgDataManager.get(this.orgId);
  }

  /** Others may have changed something meanwhile. Without the newest the settings show what is known. */
  override start(): void {
    void orTell(orgDataManager.load(this.orgId, { fresh: true })).then(() => this.returnTo("org_info"));
  }

  track = (event: string, properties: object = {}): void => {
    const { orgId } = this;
    trackScreenEvent(event, "manageOrg", { orgId, districtId: this.org.district_id, ...properties });
  };

  override open(page: SettingsPage): void {
    this.track(`opened_${page}`);
    if (page === "messaging_settings") this.messages.take(this.#storedMessages);
    super.open(page);
  }

  /** What wasn't saved is forgotten. */
  @action goBack = (): void => {
    this.#edits.clear();
    this.typedNetworks = undefined;
    this.#knownNetworks = undefined;
    this.#changes = new NamedChanges();
    this.returnTo("org_info");
  };

  /* Classes and accounts */

  get choices(): readonly SchoolChoice[] {
    const all = this.page === "default_class_settings" ? OLDER_CHOICES : SCHOOL_CHOICES;
    return all.filter(({ flag }) => !flag || flagStore.isOn(flag));
  }

  valueOf = ({ key, options }: SchoolChoice, edits: ReadonlyMap<string, string> = this.#edits): string => {
    const settings = this.org.default_class_settings as Record<string, string | boolean | number> | undefined;
    const stored = settings?.[key];
    const value = edits.get(key) ?? String(stored ?? options[0]!.value);
    return options.some((option) => option.value === value) ? value : options[0]!.value;
  };

  choose = ({ key, options, warning }: SchoolChoice, value: string): void => {
    runInAction(() => this.#edits.set(key, value));
    if (warning && value !== options[0]!.value) void tell({ message: warning });
  };

  /** Those whose rows are hidden go along, too, except the stars. */
  saveChoices = async (): Promise<void> => {
    if (!(await confirmForAllClasses())) return;
    if (!(await this.once(() => orTell(this.#sendChoices())))) return;
    this.goBack();
    await flash(UPDATED, 3500);
  };

  async #sendChoices(): Promise<unknown> {
    const isOlder = this.page === "default_class_settings";
    // Whoever goes back meanwhile has confirmed them all the same.
    const edits = new Map(this.#edits);
    const all = isOlder ? OLDER_CHOICES : SCHOOL_CHOICES;
    const valuesWith = (chosen: ReadonlyMap<string, string>) =>
      Object.fromEntries(all.map((choice) => [choice.key, this.valueOf(choice, chosen)]));
    const changed = Object.keys(this.#changes.fields(valuesWith(NOTHING), valuesWith(edits)));
    // What a colleague has saved meanwhile stays.
    await orgDataManager.load(this.orgId, { fresh: true });
    const chosen = all
      .filter(({ key }) => key !== "rating_scale" || flagStore.isOn("show-rating-scale-class-setting"))
      .map((choice) => [choice.key, this.valueOf(choice, edits)] as const)
      .filter(([, value]) => value !== UNDECIDED);
    if (isOlder) return sendOlderChoices(this.orgId, chosen);
    const params = {
      org_id: this.orgId,
      ...Object.fromEntries(chosen),
      // Sent again after a lost answer, they confirm none of the others, which teachers may have changed in their classes.
      changed_setting: changed.join(",") || undefined,
    };
    this.track("changed_schoolwide_settings", params);
    return orgDataManager.change("/api/org/default_class_settings", params);
  }

  /* Networks */

  get networks(): string {
    return this.typedNetworks ?? this.#storedNetworks;
  }

  get #storedNetworks(): string {
    return this.org.trusted_ips?.join(",") ?? "";
  }

  typeNetworks = (text: string): void => {
    this.#knownNetworks ??= this.org.trusted_ips;
    runInAction(() => (this.typedNetworks = text));
  };

  saveNetworks = async (): Promise<void> => {
    const networks = readNetworks(this.networks);
    const wrong = networks.filter((network) => !isNetwork(network));
    if (wrong.length) return void tellInvalidNetworks(wrong);
    // What a colleague has changed meanwhile stays.
    const known = this.#knownNetworks ?? this.org.trusted_ips ?? [];
    const { former, wanted } = this.#changes.lists(known, networks);
    const params = {
      org_id: this.orgId,
      trusted_ips: wanted.join(","),
      former_trusted_ips: former.join(","),
    };
    this.track("submitted_trusted_ips", params);
    const save = () => orgDataManager.change("/api/org/set_trusted_ips", params);
    if (!(await this.once(() => orTell(withSpinner(null, save()))))) return;
    this.goBack();
    await flash(UPDATED, 3500);
  };

  /* What teachers may do */

  isAllowed = (permission: Permission): boolean =>
    this.#pressed.get(permission) ?? Boolean(this.org[permission]);

  /** Shows at once, and goes back when it is refused. One may press on meanwhile: the last press is saved last. */
  allow = async (permission: Permission, isOn: boolean): Promise<void> => {
    const { event, path, parameter } = PERMISSIONS[permission];
    runInAction(() => this.#pressed.set(permission, isOn));
    const params = { org_id: this.orgId, [parameter]: isOn };
    this.track(event, params);
    await orTell(this.#requests.send(() => orgDataManager.change(path, params)));
    runInAction(() => {
      if (this.#pressed.get(permission) === isOn) this.#pressed.delete(permission);
    });
  };

  /* Messages */

  @computed get #storedMessages(): MessageChoiceValues {
    const settings = Object.values(MessagingSetting);
    return Object.fromEntries(settings.map((setting) => [setting, this.org[setting]])) as MessageChoiceValues;
  }

  override get holdsWork(): boolean {
    const { page, choices, valueOf, typedNetworks } = this;
    if (page === "messaging_settings") return this.messages.changeCount > 0;
    const isChanged = choices.some((choice) => valueOf(choice) !== valueOf(choice, NOTHING));
    return isChanged || (typedNetworks !== undefined && typedNetworks !== this.#storedNetworks);
  }

  leavePage = async (): Promise<void> => {
    if (!this.holdsWork || (await askToLeave())) this.goBack();
  };

  leaveMessages = async (): Promise<void> => {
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
    const isSaved = await this.once(() => orTell(withSpinner(null, this.#sendMessages())));
    if (!isSaved) return this.messages.doubt();
    this.messages.take(this.#storedMessages);
    await flash(t("schoolMessagingSettings:messageSettingsUpdated"), 2400);
  };

  async #sendMessages(): Promise<true> {
    const { changes } = this.messages;
    // What a colleague has saved meanwhile stays.
    await orgDataManager.load(this.orgId, { fresh: true });
    const params = { ...this.#storedMessages, ...changes, org_id: this.orgId };
    this.track("updated_org_messages_settings", { schoolName: this.org.name, ...params });
    return orgDataManager.change("/api/org/update_org_messaging_permissions", params);
  }
}
