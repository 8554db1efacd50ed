import { observable } from "mobx";
import { orTell } from "../../../console/alerts/or_tell";
import { orgDataManager } from "../../../console/data/org_data_manager";
import { accountStore } from "../../../core/account/account_store";
import { getOnce } from "../../../core/api/request";
import type { OrgInfo } from "../../../core/records/school";
import { Loaded } from "../../../core/store/loaded";
import { OneAtATime } from "../../../core/utils/one_at_a_time";
import { ask, tell } from "../../../design/dialogs/ask";
import { t } from "../../../strings";

type FamilyAccessSetting = "enabled" | "disabled" | "teachers_decide";

const ENABLED: Record<FamilyAccessSetting, boolean | undefined> = {
  enabled: true,
  disabled: false,
  teachers_decide: undefined,
};

/** Whether a school's classes are open to families, and the links with which they come. */
export class SchoolFamilies {
  /** On its way to the service. */
  @observable accessor chosen: FamilyAccessSetting | undefined = undefined;
  readonly mailing = new OneAtATime();
  readonly school = new Loaded(() => orgDataManager.load(this.orgId), { whenNeeded: true });

  constructor(
    private readonly orgId: string,
    /** Leads back to where they came from. */
    readonly leave: () => unknown,
  ) {}

  get #org(): Partial<OrgInfo> {
    return orgDataManager.get(this.orgId);
  }

  get orgName(): string | undefined {
    return this.#org.name;
  }

  get adminEmail(): string | undefined {
    return accountStore.currentUser?.email;
  }

  get access(): FamilyAccessSetting {
    if (this.chosen) return this.chosen;
    const isEnabled = this.#org.default_class_settings?.parent_access_enabled;
    if (isEnabled === undefined) return "teachers_decide";
    return isEnabled ? "enabled" : "disabled";
  }

  /** Shown at once; a refusal puts the old choice back. */
  setAccess = async (setting: FamilyAccessSetting): Promise<void> => {
    this.chosen = setting;
    await orTell(this.#save(ENABLED[setting]));
    this.chosen = undefined;
  };

  async #save(parent_access_enabled: boolean | undefined): Promise<void> {
    const org_id = this.orgId;
    // All that a school has decided goes along: what a colleague has saved meanwhile stays.
    const { default_class_settings } = await orgDataManager.load(org_id, { fresh: true });
    const params = {
      ...default_class_settings,
      parent_access_enabled,
      // It confirms none of the others.
      changed_setting: "parent_access_enabled",
      org_id,
    };
    await orgDataManager.change("/api/org/default_class_settings", params);
  }

  /** The service sends the table by mail. */
  mailLinks = async (): Promise<void> => {
    if (this.mailing.isBusy || (this.access === "disabled" && !(await this.#isSure()))) return;
    await this.mailing.run(async () => {
      const { adminEmail } = this;
      const request = getOnce("/api/org/bulk_family_invite_links/", { format: "csv", org_id: this.orgId });
      if (!(await orTell(request.finally(this.leave)))) return;
      await tell({
        title: t("bulkFamilyInvites:checkEmail"),
        message: t("bulkFamilyInvites:emailCopy", { adminEmail }),
        testId: ":generated-admin-bulk-family-invites-ok-button",
      });
    });
  };

  #isSure(): Promise<boolean> {
    return ask({
      title: t("bulkFamilyInvites:checkAccessSettings"),
      message: t("bulkFamilyInvites:disabledStateContent"),
      ok: "Get Family Data and Invites",
    });
  }
}
