/*
 * Opens the dialogs of the accounts area and gives their handles back to the caller. Each opener
 * builds the content from the props it is given and passes it to openDialog with a name and size
 * options; the type argument says what the dialog closes with. The handles of the consent question
 * and the account settings are also kept in module variables, so that a second opening can take
 * the first one away. The other handles are kept nowhere here.
 */
import type { DataProtectionRequirements } from "../console/account/data_protection";
import { GDPR_CONSTANTS } from "../console/constants/links";
import { trackingService } from "../console/tracking/tracking_service";
import type { SchoolFamilyMember, SchoolTeacher } from "../core/records/account_settings";
import type { OrgSummary, StudentRecord } from "../core/records/school";
import { lazyComponent } from "../core/utils/load_on_demand";
import { openDialog, type OpenDialog } from "../design/dialogs/open_dialog";
import styles from "./dialogs.module.css";
import type { AccountSettingsInputs } from "./settings/account_settings_controller";
import type { StudentPickerProps } from "./student_pickers/student_picker";

/**
 * The imports sit inside functions, so the code of a dialog is loaded only when lazyComponent
 * calls for it. A plain import of one of these modules would load it together with the openers,
 * for everybody who uses any of them.
 */
const AccountSettingsModal = lazyComponent(() => import("./settings/account_settings_modal"));
const DataProtectionConfirm = lazyComponent(() => import("./consents/data_protection_confirm"));
const DebugSettings = lazyComponent(() => import("./settings/debug_settings"));
const DevicePrintout = lazyComponent(() => import("./settings/device_printout"));
const SelectASchool = lazyComponent(() => import("./settings/select_a_school"));
const StudentPicker = lazyComponent(() => import("./student_pickers/student_picker"));
const TwoFactorLoginDialog = lazyComponent(() => import("./two_factor/two_factor_login_dialog"));

/**
 * Without the const assertion "xs" would widen to string, which a narrower option type refuses.
 */
const paper = { maxWidth: "xs", fullWidth: true } as const;

/** At most one asks at a time. */
let consentDialog: OpenDialog<string> | undefined;

export function openDataProtectionOnCreateAccountModal(requirements: DataProtectionRequirements) {
  // Must come before the new dialog is stored: the variable holds one handle, and overwriting it
  // would leave the older question open with nothing here to close it.
  dismissDataProtectionModal();
  trackingService.trackCustomPageView(GDPR_CONSTANTS.ANALYTICS_PAGE_VIEW_NAME);
  consentDialog = openDialog<string>(
    (dialog) => <DataProtectionConfirm requirements={requirements} dialog={dialog} />,
    { name: "dataProtection", ...paper },
  );
  return consentDialog;
}

/** Takes away the question of a screen that was left. */
export function dismissDataProtectionModal(): void {
  // Does nothing when no question was asked, so screens may call it on leaving without checking.
  // Nothing here clears the handle when the dialog closes by itself, so it may also reach one that
  // has ended.
  consentDialog?.takeAway();
  consentDialog = undefined;
}

export function openTwoFactorAuthenticationModal(
  mfaMethod: "email" | "app",
  redactedEmail?: string,
  expirationTime?: number,
  resendEmail?: () => Promise<void>,
) {
  const props = { mfaMethod, redactedEmail, expirationTime, resendEmail };
  return openDialog<string>((dialog) => <TwoFactorLoginDialog dialog={dialog} {...props} />, {
    name: "twoFactorAuthentication",
    ...paper,
  });
}

/**
 * The dialog prop is left out of the parameter because it exists only inside the callback of
 * openDialog. Both list openers go through here and so share one dialog name.
 */
function openPicker(props: Omit<StudentPickerProps, "dialog">) {
  return openDialog<StudentRecord>((dialog) => <StudentPicker dialog={dialog} {...props} />, {
    name: "studentPicker",
    ...paper,
  });
}

export function openStudentSelectorList(
  classId: string,
  onSelectHandler?: StudentPickerProps["onSelectHandler"],
) {
  return openPicker({ classId, onSelectHandler });
}

export function openSpecifiedStudentSelectorList(params: {
  classId: string;
  studentIdList: readonly string[];
}) {
  return openPicker(params);
}

/** Links to them can be followed while they are open. */
let settingsDialog: OpenDialog<boolean> | undefined;

/**
 * One's own settings, opened at a step; or those of somebody at a school that one administers. Closes with whether
 * anything has changed.
 */
export function openAccountSettingsModal(
  menuType?: string,
  modalState?: string,
  teacherObj?: SchoolTeacher,
  requireAdminPassword?: boolean,
  familyObj?: SchoolFamilyMember,
) {
  // The cast replaces a check: menuType and modalState are plain strings here, and nothing
  // compares them with what AccountSettingsInputs allows. Callers must pass values that the
  // settings know.
  const inputs = { menuType, modalState, teacherObj, requireAdminPassword, familyObj };
  // A link inside the settings may open them at another step. Taking the old dialog away first
  // keeps them from lying on top of each other.
  settingsDialog?.takeAway();
  settingsDialog = openDialog<boolean>(
    (dialog) => <AccountSettingsModal dialog={dialog} inputs={inputs as AccountSettingsInputs} />,
    { name: "accountSettings", fullWidth: true, paperClassName: styles.settings },
  );
  return settingsDialog;
}

export function openDebugSettingsModal() {
  return openDialog<unknown>((dialog) => <DebugSettings dialog={dialog} />, {
    name: "debugSettings",
    ...paper,
  });
}

export function openDevicePrintoutModal() {
  return openDialog<unknown>((dialog) => <DevicePrintout dialog={dialog} />, {
    name: "deviceInformation",
    ...paper,
  });
}

/** Closes with the id of the school, once the check has accepted it. */
export function openSelectASchoolModal(
  schools: readonly OrgSummary[],
  isAccepted: (orgId: string) => boolean,
) {
  return openDialog<string>(
    (dialog) => (
      <SelectASchool dialog={dialog} orgsToChooseFrom={schools} selectASchoolCallback={isAccepted} />
    ),
    { name: "selectASchool", ...paper },
  );
}
