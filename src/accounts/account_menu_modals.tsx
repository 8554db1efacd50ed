/*
 * Registers what opens the dialogs of the account menu, as a side effect of importing this module.
 * Each entry hands its arguments and the dialog's handle to a component behind a dynamic import,
 * and names the dialog. What openDialog answers goes back to the caller.
 */
import { openDialog } from "../console/dialogs/dialog_list";
import { registerModals } from "../console/dialogs/modal_service";
import { lazyComponent } from "../core/utils/load_on_demand";
import styles from "./account_menu_modals.module.css";
import type { AccountSettingsInputs } from "./settings/account_settings_controller";

// What the menu of the account opens. Nobody needs it before they have signed in.
const AccountSettingsModal = lazyComponent(() => import("./settings/account_settings_modal"));
const DebugSettings = lazyComponent(() => import("./settings/debug_settings"));
const DevicePrintout = lazyComponent(() => import("./settings/device_printout"));
const SelectASchool = lazyComponent(() => import("./settings/select_a_school"));

/**
 * Shared by the three small dialogs. "as const" keeps "xs" a literal type instead of a string.
 */
const paper = { maxWidth: "xs", fullWidth: true } as const;

registerModals({
  scrollToNotificationsOnLoad: false,

  // The arguments come by position and go on as one object, so their order here has to match that
  // of the callers.
  openAccountSettingsModal(menuType, modalState, teacherObj, requireAdminPassword, familyObj) {
    const inputs = { menuType, modalState, teacherObj, requireAdminPassword, familyObj };
    return openDialog<unknown>(
      (dialog) => <AccountSettingsModal dialog={dialog} inputs={inputs as AccountSettingsInputs} />,
      {
        name: "accountSettings",
        fullWidth: true,
        paperClassName: styles.settings,
        // The keys save and go back as its buttons do, and nothing while it is busy.
        closesOnEscape: false,
      },
    );
  },

  openDebugSettingsModal: () =>
    openDialog((dialog) => <DebugSettings dialog={dialog} />, { name: "debugSettings", ...paper }),

  openDevicePrintoutModal: () =>
    openDialog((dialog) => <DevicePrintout dialog={dialog} />, { name: "deviceInformation", ...paper }),

  // A choice can be reported through isAccepted, apart from the string with which the dialog may
  // end.
  openSelectASchoolModal: (schools, isAccepted) =>
    openDialog<string>(
      (dialog) => (
        <SelectASchool dialog={dialog} orgsToChooseFrom={schools} selectASchoolCallback={isAccepted} />
      ),
      { name: "selectASchool", ...paper },
    ),
});
