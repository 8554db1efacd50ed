import { computed, observable, runInAction } from "mobx";
import { accountSession } from "../../console/account/account_session";
import { refreshDashboardInfo } from "../../console/account/dashboard";
import { accountStore } from "../../core/account/account_store";
import { getRoleDisplayName } from "../../core/account/roles";
import { orTell, tellError } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { router } from "../../console/router/console_router";
import { get } from "../../core/api/request";
import { stuck } from "../../core/api/stuck";
import type { ChildSummary, ClassSummary } from "../../core/records/account";
import type {
  AccountInfo,
  SchoolFamilyMember,
  SchoolTeacher,
  TwoFactorInfo,
} from "../../core/records/account_settings";
import type {
  AccountSetting,
  AccountSettingsPermissions,
  SettingPermission,
} from "../../core/records/dashboard";
import type { OrphanedClass } from "../../core/records/school_people";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { wholeName } from "../../core/shared/names";
import { flash, tell } from "../../design/dialogs/ask";
import { askForText } from "../../design/dialogs/ask_for_text";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { saveSettings, type MenuType, type RosterIds } from "./save_settings";

export type SettingsPage =
  | "mainMenu"
  | "profileCameraUpload"
  | "profileFileUpload"
  | "edit_theme"
  | "updatePassword"
  | "twoFactorAuthentication"
  | "twoFactorAuthentication:setup"
  | "twoFactorAuthentication:success"
  | "updateSchoolDirectory"
  | "removeChildren"
  | "downloadJournalArchives"
  | "archivedClasses"
  | "currentClasses"
  | "addClasses"
  | "removeTeacherWarning"
  | "teacherRemoved"
  | "accountActivityDetails"
  | "updateEmail"
  | "officeHours";

export interface AccountSettingsInputs {
  menuType?: MenuType;
  page?: SettingsPage;
  /** The teacher whose settings an administrator changes. */
  teacherObj?: SchoolTeacher;
  /** The administrator confirms a new address with their own password. */
  requireAdminPassword?: boolean;
  /** The family member whose settings an administrator changes. */
  familyObj?: SchoolFamilyMember;
}

/** What the pages read and write together. */
interface AccountSettingsData extends RosterIds {
  menuType: MenuType;
  /** The person whose settings these are. */
  userInfo: AccountInfo;
  /** A step has changed something at the service. */
  settingsEdited: boolean;
  childArray: readonly ChildSummary[];
  twoFactorAuthentication: TwoFactorInfo;
  /** What became of the classes of a teacher who was removed from the school. */
  updatedClasses: readonly ClassSummary[];
  classesAdminIsTeacherOn: readonly OrphanedClass[];
}

/** The settings of an account: one's own, or those of a teacher or family member at a school that one administers. */
export class AccountSettingsController extends PagedModel<SettingsPage, boolean> {
  readonly accountSettingsData: AccountSettingsData;
  /** The school whose dashboard is open, for administrators. */
  readonly orgId = router.current?.params.orgId;
  /** From the first moment: a page that came and went again would begin twice. */
  @observable accessor isLoading: boolean;
  /** Something in the main menu waits to be saved. */
  @observable accessor isDirty = false;
  /** Not saved yet. */
  readonly edits: Partial<AccountInfo> = {};
  readonly #rosterIds: Partial<RosterIds> = {};
  /** Whoever was led straight to their office hours has come to set them. */
  beginsWithHours: boolean;
  /** The teacher's classes, or the menu: both lead to the other classes. */
  beforeAddClasses: SettingsPage = "mainMenu";
  @observable accessor #wasRefused = false;
  readonly #leaving = new OneAtATime();
  /** Other work, such as a theme on its way, must not keep what was typed from being saved. */
  readonly #saving = new OneAtATime();

  constructor(
    private readonly inputs: AccountSettingsInputs,
    dialog: OpenDialog<boolean>,
  ) {
    const { menuType = "editingOwnSettings", page = "mainMenu", teacherObj, familyObj } = inputs;
    super(dialog, page);
    this.beginsWithHours = page === "officeHours";
    const person = teacherObj?.teacher_info ?? familyObj?.family_info ?? accountStore.currentUser;
    this.accountSettingsData = observable(
      {
        menuType,
        userInfo: observable({ ...person } as AccountInfo, {}, { deep: false }),
        settingsEdited: false,
        childArray: familyObj?.family_info.children?.objects ?? accountStore.childrenSummaryList,
        twoFactorAuthentication: observable<TwoFactorInfo>({}),
        cleverIds: "",
        classlinkIds: "",
        updatedClasses: [],
        classesAdminIsTeacherOn: [],
      },
      {},
      { deep: false },
    );
    this.#readRosterIds();
    this.isLoading = this.#isLoadable;
  }

  override start(): () => void {
    void this.load();
    void this.dialog.result.then(() => this.dialog.isTakenAway && this.#saveWhatIsLeft());
    window.addEventListener("pagehide", this.#saveWhatIsLeft);
    return () => window.removeEventListener("pagehide", this.#saveWhatIsLeft);
  }

  /* Who it is about, and who may change what */

  get isOwn(): boolean {
    return this.accountSettingsData.menuType === "editingOwnSettings";
  }

  get userInfo(): AccountInfo {
    return this.accountSettingsData.userInfo;
  }

  get personName(): string {
    const { first_name, last_name, display_name = "" } = this.userInfo;
    return !this.isOwn && first_name && last_name ? wholeName(this.userInfo) : display_name;
  }

  @computed get #permissions(): Partial<AccountSettingsPermissions> {
    const managed = this.inputs.teacherObj ?? this.inputs.familyObj;
    return managed?.account_settings_config ?? accountSession.accountSettingsPermissions ?? {};
  }

  permission(setting: AccountSetting): SettingPermission {
    return this.#permissions[setting] ?? "hidden";
  }

  isHidden(...settings: AccountSetting[]): boolean {
    return settings.every((setting) => this.permission(setting) === "hidden");
  }

  get isEditorStaff(): boolean {
    return accountStore.isAdmin();
  }

  get isEditorAdministrator(): boolean {
    return this.isEditorStaff || accountStore.isOrgAdmin() || accountStore.isDistrictAdmin();
  }

  /** People whom a roster has brought keep its address. */
  get canOpenEmail(): boolean {
    const { menuType, userInfo } = this.accountSettingsData;
    if (menuType === "adminEditingFamilySettings" || this.inputs.teacherObj?.keeps_address) return false;
    const hasRosterIds = this.isOwn
      ? accountStore.hasThirdPartyId()
      : Boolean(userInfo.clever_ids?.length || userInfo.classlink_ids?.length);
    return this.permission("email") === "editable" || !hasRosterIds;
  }

  /** A teacher whom the school has added. The mail to them may have ended or got lost. */
  get hasNeverComeIn(): boolean {
    const { teacherObj } = this.inputs;
    return teacherObj !== undefined && !teacherObj.teacher_info.last_seen_time;
  }

  /** Whose colour the settings show: families have one of their own, all others that of the class on show. */
  get themed(): Pick<AccountInfo, "theme"> | undefined {
    if (accountStore.currentRole === "parent") return this.userInfo;
    const { classId } = this;
    return classId ? classDataManager.get(classId) : undefined;
  }

  get classId(): string | undefined {
    return router.current?.params.classId;
  }

  /* Loading */

  /** Students of a class have no account of their own to ask for. */
  get #isLoadable(): boolean {
    return this.isOwn && accountStore.isAuthedUser();
  }

  async load(): Promise<void> {
    if (!this.#isLoadable) return;
    try {
      const [{ user }, { two_factor_authentication_info = {} }] = await Promise.all([
        get<{ user: AccountInfo }>("/api/person/info_v2"),
        get<{ two_factor_authentication_info?: TwoFactorInfo }>("/api/person/2fa_settings"),
      ]);
      runInAction(() => {
        Object.assign(this.userInfo, user);
        Object.assign(this.accountSettingsData.twoFactorAuthentication, two_factor_authentication_info);
        this.#readRosterIds();
        this.isLoading = false;
      });
    } catch (error) {
      void tellError(error);
      this.close();
    }
  }

  #readRosterIds(): void {
    if (!this.isEditorAdministrator) return;
    const { clever_ids = [], classlink_ids = [] } = this.userInfo;
    const ids = { cleverIds: clever_ids.join(","), classlinkIds: classlink_ids.join(",") };
    runInAction(() => Object.assign(this.accountSettingsData, ids));
  }

  override get isBusy(): boolean {
    return this.#saving.isBusy || super.isBusy;
  }

  override open(page: SettingsPage): void {
    if (page === "addClasses") this.beforeAddClasses = this.page;
    super.open(page);
  }

  /** Back from a page whose work has ended, unless somebody has left it meanwhile. */
  finish(page: SettingsPage): void {
    if (this.page === page) this.returnTo("mainMenu");
  }

  /* Changes */

  /**
   * The current password of whoever sits here. Null for administrators who are spared the question, and nothing when
   * somebody went back.
   */
  async askForPassword(): Promise<string | null | undefined> {
    const isSpared =
      this.accountSettingsData.menuType === "adminEditingTeacherSettings" &&
      !this.inputs.requireAdminPassword;
    if (isSpared) return null;
    const role = getRoleDisplayName(accountStore.currentRole ?? "");
    const message = `For security, please enter the current password for your Kivora ${role} account.`;
    return askForText({ message, isPassword: true });
  }

  /** Of the main menu; they wait for the exit button. */
  edit = (changes: Partial<AccountInfo>): void => {
    Object.assign(this.edits, changes);
    runInAction(() => {
      Object.assign(this.userInfo, changes);
      this.isDirty = true;
    });
  };

  editRosterIds(ids: Partial<RosterIds>): void {
    Object.assign(this.#rosterIds, ids);
    runInAction(() => {
      Object.assign(this.accountSettingsData, ids);
      this.isDirty = true;
    });
  }

  /** What the service has stored. A new photo must not undo the name that somebody has just typed. */
  merge = (stored: Partial<AccountInfo>): void => {
    runInAction(() => {
      Object.assign(this.userInfo, stored, this.edits);
      // The table of a school's people, from which the settings were opened, still has the old address or photo.
      this.accountSettingsData.settingsEdited = true;
    });
  };

  /** The menu has no button that saves: its cross does. While that is stuck it leads out. */
  override leave(): void {
    if (this.page === "teacherRemoved") this.close();
    else if (this.#saving.isBusy && stuck.count > 0) super.leave();
    else void this.saveAndClose();
  }

  /** Whoever has gone on meanwhile finds what was refused. */
  override get holdsWork(): boolean {
    return this.dialog.isAside && this.#wasRefused;
  }

  saveAndClose = (): Promise<void> =>
    this.#leaving.run(async () => {
      if (!this.isDirty || (await this.#save())) this.close();
    });

  /** A link elsewhere or a closed tab has taken the settings away, which means the same as their exit button. */
  readonly #saveWhatIsLeft = (): void => {
    if (this.isDirty && !this.#leaving.isBusy) void this.#save();
  };

  /** False when nothing was saved, of which the person has been told. */
  async #save(): Promise<boolean> {
    if (!this.userInfo.first_name && this.permission("first_name") === "editable") {
      void tell({ message: "Must enter a first name!" });
      return false;
    }
    const { accountSettingsData, userInfo, edits, orgId } = this;
    const { menuType } = accountSettingsData;
    const changed = { menuType, userInfo, edits, orgId, rosterIds: this.#rosterIds };
    const stored = await this.#saving.run(() => orTell(saveSettings(changed)));
    this.#wasRefused = !stored;
    if (!stored) return false;
    this.merge(stored);
    if (this.isOwn) {
      void refreshDashboardInfo();
      await flash("Settings Saved", 1500);
    }
    return true;
  }

  close = (): void => this.dialog.close(this.isDirty || this.accountSettingsData.settingsEdited);
}
