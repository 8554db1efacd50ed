/*
 * Opens the account dialogs and registers their openers with the modal service, so that callers
 * reach them there. An opener hands `openDialog` a function that draws the component, and returns
 * the open dialog for its caller to follow. The components are imported on demand. Only the data
 * protection dialog is remembered here, so that it can be taken away from outside.
 */
import type { DataProtectionRequirements } from "../console/account/data_protection";
import { GDPR_CONSTANTS } from "../console/constants/links";
import { MODAL_DISMISS_REASONS, openDialog, type OpenDialog } from "../console/dialogs/dialog_list";
import { registerModals } from "../console/dialogs/modal_service";
import { services } from "../console/services";
import type { StudentRecord } from "../core/records/school";
import { lazyComponent } from "../core/utils/load_on_demand";
import type { StudentPickerProps } from "./student_pickers/student_picker";

const DataProtectionConfirm = lazyComponent(() => import("./consents/data_protection_confirm"));
const StudentPicker = lazyComponent(() => import("./student_pickers/student_picker"));
const TwoFactorLoginDialog = lazyComponent(() => import("./two_factor/two_factor_login_dialog"));

const paper = { maxWidth: "xs", fullWidth: true } as const;

/** At most one asks at a time. */
let consentDialog: OpenDialog<string> | undefined;

function openDataProtectionOnCreateAccountModal(requirements: DataProtectionRequirements) {
  // Has to come before the new dialog is stored; afterwards it would dismiss the new one instead
  // of the old.
  dismissDataProtectionModal();
  services.trackingService.trackCustomPageView(GDPR_CONSTANTS.ANALYTICS_PAGE_VIEW_NAME);
  consentDialog = openDialog<string>(
    (dialog) => <DataProtectionConfirm requirements={requirements} dialog={dialog} />,
    { name: "dataProtection", ...paper },
  );
  return consentDialog;
}

/** Takes away the question of a screen that was left. */
function dismissDataProtectionModal(): void {
  // Does nothing if no dialog is remembered. An answer does not clear the variable, so this can
  // also reach a dialog that has already closed.
  consentDialog?.dismiss(MODAL_DISMISS_REASONS.page_left);
  consentDialog = undefined;
}

function openTwoFactorAuthenticationModal(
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
 * `dialog` is left out of the props because `openDialog` supplies it. Both student lists below
 * come through here and differ in what narrows them: a select handler or a list of ids.
 */
function openPicker(props: Omit<StudentPickerProps, "dialog">) {
  return openDialog<StudentRecord>((dialog) => <StudentPicker dialog={dialog} {...props} />, {
    name: "studentPicker",
    ...paper,
  });
}

const own = {
  openDataProtectionOnCreateAccountModal,
  dismissDataProtectionModal,
  openTwoFactorAuthenticationModal,
  openStudentSelectorList: (classId: string, onSelectHandler?: StudentPickerProps["onSelectHandler"]) =>
    openPicker({ classId, onSelectHandler }),
  openSpecifiedStudentSelectorList: (params: { classId: string; studentIdList: readonly string[] }) =>
    openPicker(params),
};

/**
 * Derived from `own`, so a function added there is typed on `ModalService` too, through the merged
 * declaration below.
 */
type OwnModals = typeof own;

declare module "../console/dialogs/modal_service" {
  // eslint-disable-next-line typescript/no-empty-object-type
  interface ModalService extends OwnModals {}
}
// Runs on import. The declaration above gives the types alone; the functions are there once this
// module has been loaded.
registerModals(own);
