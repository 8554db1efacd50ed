import type { ClassSummary } from "../../core/records/account";
import type { AccountInfo } from "../../core/records/account_settings";
import type { OrphanedClass } from "../../core/records/school_people";

/** As much of the settings of a teacher's account as their classes need. */
export interface TeacherSettings {
  /** The school whose dashboard is open. */
  readonly orgId?: string;
  readonly userInfo: AccountInfo;
  readonly accountSettingsData: {
    /** The dashboard's table loads again. */
    settingsEdited: boolean;
    updatedClasses: readonly ClassSummary[];
    classesAdminIsTeacherOn: readonly OrphanedClass[];
  };
  merge(stored: Partial<AccountInfo>): void;
  close(): void;
}
