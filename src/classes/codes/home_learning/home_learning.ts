import { observableRef } from "mobx";
import { orTell } from "../../../console/alerts/or_tell";
import { classDataManager } from "../../../console/data/class_data_manager";
import { orgDataManager } from "../../../console/data/org_data_manager";
import { accountStore } from "../../../core/account/account_store";
import { getOnce, post } from "../../../core/api/request";
import type { HomeCodeFormat } from "../../../core/records/class_students";
import type { OrgInfo } from "../../../core/records/school";
import { Loaded } from "../../../core/store/loaded";
import { OneAtATime } from "../../../core/utils/one_at_a_time";
import { openURLInNewWindow } from "../../../core/utils/open_url";
import { ask, flash, tell } from "../../../design/dialogs/ask";
import { mayGetHomeLearningCodes } from "./home_learning_right";

/** Whose codes: of a school, of all whom a teacher teaches, or of one class. */
export type HomeLearningKind = "org_admin" | "teacher" | "class";

export interface HomeLearningPlace {
  type?: HomeLearningKind;
  classId?: string;
  orgId?: string;
}

const CODES = "/api/auth/home_student_login_codes";

/** The codes with which students sign in at home. Those who may not get them leave again. */
export class HomeLearning {
  @observableRef accessor kind: HomeLearningKind | undefined = undefined;
  /** Something is being saved, and can't be changed meanwhile. `busyWith` says whether teachers are to get codes. */
  readonly saving = new OneAtATime<boolean>();
  readonly mailing = new OneAtATime();
  /** The title names the school or the class. */
  readonly named = new Loaded(
    async () => {
      if (this.kind === "org_admin") await orgDataManager.load(this.#orgId ?? "");
      else if (this.kind === "class") await classDataManager.load(this.place.classId ?? "");
      return true;
    },
    { whenNeeded: true },
  );
  #orgId: string | undefined;

  constructor(
    private readonly place: HomeLearningPlace,
    /** Leads back to where they came from. */
    readonly leave: () => unknown,
  ) {}

  async start(): Promise<void> {
    if (!(await mayGetHomeLearningCodes())) {
      this.leave();
      return;
    }
    const { type, classId, orgId = accountStore.getUserOrgId() } = this.place;
    this.#orgId = orgId;
    const isAdministrator = accountStore.currentRole === "org_admin";
    if (isAdministrator && !orgId && !type) {
      this.leave();
      return;
    }
    const kind = type ?? (isAdministrator ? "org_admin" : classId ? "class" : "teacher");
    this.kind = kind;
  }

  /* What is known of the place */

  get school(): Partial<OrgInfo> {
    return orgDataManager.get(this.#orgId ?? "");
  }

  get adminEmail(): string | undefined {
    return accountStore.getEmail();
  }

  get className(): string | undefined {
    return this.place.classId && classDataManager.get(this.place.classId).name;
  }

  get classes() {
    return accountStore.teachesSummaryList;
  }

  /* Codes */

  openClassCodes = (format: HomeCodeFormat, classId = this.place.classId!): void => {
    openURLInNewWindow(`${CODES}/class?class_id=${encodeURIComponent(classId)}&format=${format}`);
  };

  openTeacherCodes = (): void => {
    openURLInNewWindow(`${CODES}/teacher?format=csv`);
  };

  /** Those of a whole school come by mail. */
  mailSchoolCodes = (): Promise<void> =>
    this.mailing.run(async () => {
      const { adminEmail } = this;
      const request = getOnce(`${CODES}/org`, { format: "csv", org_id: this.#orgId });
      if (!(await orTell(request.finally(this.leave)))) return;
      await tell({
        title: "Check Your Email in a Few Minutes",
        message: `It takes a few minutes to generate student codes. When the codes are ready, you will receive an email to ${adminEmail} with a secure link to download a CSV.`,
        testId: ":generated-admin-home-learning-codes-ok-button",
      });
    });

  /** Whoever came in with one of the class's codes has to leave, too. */
  resetClassCodes = async (): Promise<void> => {
    if (this.saving.isBusy) return;
    const isSure = await ask({
      title: "Reset Home Learning Codes for Entire Class",
      message: `If all the home learning codes for ${this.className} have been compromised, use this option to reset all codes. You can get new codes for all students in your class by clicking the "Print Codes" or "Download Codes" options. Students who are also in other classes need new codes there, too.`,
      ok: "Reset All Codes",
      tone: "DANGER",
    });
    if (!isSure) return;
    const params = { class_id: this.place.classId };
    if (await this.saving.run(() => orTell(post(`${CODES}/invalidate/class`, params))))
      void flash("Home Learning Codes Reset", 3000);
  };

  letTeachersGetCodes = (isAllowed: boolean): Promise<unknown> =>
    this.saving.run(() => {
      const path = "/api/org/toggle_home_student_login_code_generation";
      const params = { org_id: this.#orgId!, allow_home_student_login_code_generation: isAllowed };
      return orTell(orgDataManager.change(path, params));
    }, isAllowed);
}
