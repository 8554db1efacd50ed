/*
 * Gathers account screens under the names by which the rest of the program can take them. The
 * plain re-exports are loaded together with this module, while the ClassLink pages wait behind a
 * dynamic import until they are wanted.
 */
import { scriptOnDemand } from "../core/utils/load_on_demand";

// Pages to which mails and other people's links lead, also visitors. They are small and come together.
export { default as ambassadorApplication } from "./ambassadors/application_screen";
export { default as ambassadorTraining } from "./ambassadors/courses_screen";
export { default as deleteAccount } from "./link_pages/delete_account_screen";
export { default as invitedTeacher } from "./link_pages/invited_teacher_screen";
export { default as linkTelevision } from "./link_pages/link_account_code_screen";
export { default as unsubscribe } from "./link_pages/unsubscribe_screen";
export { default as verifyEmail } from "./link_pages/email_verification_screen";
export { default as activateAccount } from "./password/activate_account_screen";
export { default as downloadApp } from "./password/download_app_screen";
export { default as resetPassword } from "./password/reset_password_screen";
export { default as appSignIn } from "./school_portals/app_sign_in_screen";
export { default as switchAccount } from "./switcher/switch_account_screen";
export { default as settingsRedirect } from "./settings/account_settings_redirect_screen";

// Rare: each comes in a script of its own.
export const classlinkDownload = scriptOnDemand(() => import("./school_portals/classlink_download_screen"));
/**
 * The import stays inside the arrow function: a static re-export like those above would pull the
 * page into the common script.
 */
export const classlinkRedirect = scriptOnDemand(() => import("./school_portals/classlink_redirect_screen"));
