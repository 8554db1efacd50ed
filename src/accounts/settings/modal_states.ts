/*
 * Names the pages of the account settings and works out, for a move from one to another, the new
 * title and where back leads. `moveBetween` looks up the title of the next page first, then
 * applies its rules from top to bottom, the first match winning. It keeps no history: the answer
 * depends on its arguments and the loaded texts alone.
 */
import { t } from "../../strings";

/** What the settings show: their main menu, or one of its steps. */
export type ModalState =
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

/**
 * Functions rather than strings, so that `t` runs at the time of the move and not on import, when
 * the texts may not be loaded yet. States left out give an undefined title.
 */
const TITLES: Partial<Record<ModalState, (name: string) => string>> = {
  profileCameraUpload: () => "Take Profile Photo",
  profileFileUpload: () => "Upload Profile Photo",
  edit_theme: () => "Edit Theme",
  updatePassword: () => "Update Password",
  twoFactorAuthentication: () => t("multiFactorAuth:multiFactorAuth"),
  updateSchoolDirectory: () => "School Directory",
  removeChildren: () => "Manage Connected Students",
  downloadJournalArchives: () => "Download Journal Archive",
  archivedClasses: () => "Archived Classes",
  currentClasses: (name) => `${name}'s Current Classes`,
  addClasses: (name) => `Add ${name} to Classes`,
  removeTeacherWarning: (name) => `Remove ${name} from School`,
  teacherRemoved: (name) => `${name} Successfully Removed`,
  accountActivityDetails: () => t("accountSettings:profileOptions.accountActivityDetails"),
  updateEmail: () => "Update Email",
  officeHours: () => t("teacherOfficeHours:officeHoursTitle"),
};

interface Move {
  /** Undefined keeps the title. */
  title?: string;
  /** Where the back button leads. */
  back: ModalState;
}

/** `name` is that of the person whose settings are on show. */
export function moveBetween(current: ModalState, next: ModalState, name: string): Move {
  const title = TITLES[next]?.(name);
  // Comes before the rule for `addClasses`, so opening that step straight from the menu leads back
  // to the menu, not to `currentClasses`.
  if (current === "mainMenu") return { title, back: current };
  if (next === "teacherRemoved") return { title, back: current };
  if (next === "addClasses") return { title, back: "currentClasses" };
  // The last line would give the same back target, but not the title of the class list.
  if (current === "addClasses" && next === "currentClasses") return { title, back: "mainMenu" };
  const areTwoFactor = [current, next].every((state) => state.startsWith("twoFactorAuthentication"));
  if (areTwoFactor) {
    // From the first page to its setup, back returns to the first page. From setup to success it
    // is the main menu, so back doesn't reopen a finished setup.
    const back = current === "twoFactorAuthentication" ? current : "mainMenu";
    return { title: t("multiFactorAuth:multiFactorAuth"), back };
  }
  // Suits a return to the main menu, which has no entry in `TITLES`.
  return { title: t("accountSettingsMenu:account"), back: "mainMenu" };
}
