/*
 * Finds the component that draws a given state of the settings dialog. The components are wrapped
 * for loading on demand, so their code needn't come with this table. A state that isn't found here
 * is looked up among the steps that other features supply, at the time of the call.
 */
import type { ComponentType } from "react";
import { features } from "../../console/features";
import { lazyComponent } from "../../core/utils/load_on_demand";
import type { AccountSettingsController } from "./account_settings_controller";
import type { ModalState } from "./modal_states";

type Step = ComponentType<{ settings: AccountSettingsController }>;

/**
 * Created once and shared by several states. As the component stays the same, React can keep it
 * mounted when the dialog moves from one of these states to the next.
 */
const profilePhoto = lazyComponent(() => import("./profile_photo"));
const twoFactorSetUp = lazyComponent(() => import("../two_factor/two_factor_set_up"));

/**
 * Partial, because not every state has a step here. The lookup below relies on the gaps being
 * undefined.
 */
type Steps = Partial<Record<ModalState, Step>>;

const steps: Steps = {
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
  officeHours: lazyComponent(() => import("../office_hours/office_hours_step")),
  updateEmail: lazyComponent(() => import("./update_email")),
};

/** What the step shows. Those about classes belong to other features, which may connect after this script has come. */
export const stepOf = (state: ModalState): Step | undefined =>
  steps[state] ?? (features.accountSteps as Steps)[state];
