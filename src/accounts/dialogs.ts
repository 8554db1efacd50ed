import type { DataProtectionRequirements } from "../console/account/data_protection";
import { GDPR_CONSTANTS } from "../console/constants/links";
import { trackingService } from "../console/tracking/tracking_service";
import { dialog, type OpenDialog } from "../design/dialogs/open_dialog";
import styles from "./dialogs.module.css";
import type { AccountSettingsInputs } from "./settings/account_settings_controller";

const openConsents = dialog(() => import("./consents/data_protection_confirm"), {
  name: "dataProtection",
  maxWidth: "xs",
});

/** At most one asks at a time. */
let consentDialog: OpenDialog<string> | undefined;

export function openDataProtectionOnCreateAccountModal(requirements: DataProtectionRequirements) {
  dismissDataProtectionModal();
  trackingService.trackCustomPageView(GDPR_CONSTANTS.ANALYTICS_PAGE_VIEW_NAME);
  consentDialog = openConsents({ requirements });
  return consentDialog;
}

/** Takes away the question of a screen that was left. */
export function dismissDataProtectionModal(): void {
  consentDialog?.takeAway();
  consentDialog = undefined;
}

/** Closes with the code. */
export const openTwoFactorAuthenticationModal = dialog(() => import("./two_factor/two_factor_login_dialog"), {
  name: "twoFactorAuthentication",
  maxWidth: "xs",
});

/** For students of a class who share its device. */
export const openStudentPicker = dialog(() => import("./student_pickers/student_picker"), {
  name: "studentPicker",
  maxWidth: "xs",
});

const openSettings = dialog(() => import("./settings/account_settings_modal"), {
  name: "accountSettings",
  fillsPhones: true,
  paperClassName: styles.settings,
});

/** Links to them can be followed while they are open. */
let settingsDialog: OpenDialog<boolean> | undefined;

/**
 * One's own settings, opened at a step; or those of somebody at a school that one administers. Closes with whether
 * anything has changed.
 */
export function openAccountSettingsModal(inputs: AccountSettingsInputs = {}) {
  settingsDialog?.takeAway();
  settingsDialog = openSettings({ inputs });
  return settingsDialog;
}

export const openDebugSettingsModal = dialog(() => import("./settings/debug_settings"), {
  name: "debugSettings",
  maxWidth: "xs",
});

export const openDevicePrintoutModal = dialog(() => import("./settings/device_printout"), {
  name: "deviceInformation",
  maxWidth: "xs",
});

/** Closes with the id of the school, once the check has accepted it. */
export const openSelectASchoolModal = dialog(() => import("./settings/select_a_school"), {
  name: "selectASchool",
  maxWidth: "xs",
});
