import type { ComponentType } from "react";
import { ArchivedClasses } from "../../classes";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { TaughtClasses, TeacherRemoved, UntaughtClasses } from "../../schools";
import type { AccountSettingsController } from "./account_settings_controller";
import type { ModalState } from "./modal_states";

type Step = ComponentType<{ settings: AccountSettingsController }>;

const profilePhoto = lazyComponent(() => import("./profile_photo"));
const twoFactorSetUp = lazyComponent(() => import("../two_factor/two_factor_set_up"));

/** What each step shows. Those about classes belong to other features, which offer them through their index. */
export const steps: Partial<Record<ModalState, Step>> = {
  profileCameraUpload: profilePhoto,
  profileFileUpload: profilePhoto,
  edit_theme: lazyComponent(() => import("./edit_theme")),
  removeChildren: lazyComponent(() => import("./remove_children")),
  updatePassword: lazyComponent(() => import("./update_password")),
  twoFactorAuthentication: twoFactorSetUp,
  "twoFactorAuthentication:setup": twoFactorSetUp,
  "twoFactorAuthentication:success": twoFactorSetUp,
  updateSchoolDirectory: lazyComponent(() => import("./school_directory")),
  downloadJournalArchives: lazyComponent(() => import("./journal_archives")),
  removeTeacherWarning: lazyComponent(() => import("./remove_teacher_warning")),
  accountActivityDetails: lazyComponent(() => import("./account_activity_step")),
  archivedClasses: ArchivedClasses,
  currentClasses: TaughtClasses,
  addClasses: UntaughtClasses,
  teacherRemoved: TeacherRemoved,
  officeHours: lazyComponent(() => import("./office_hours")),
  updateEmail: lazyComponent(() => import("./update_email")),
};
