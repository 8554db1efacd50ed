/*
 * Gathers the screens of classes for whoever imports them by name. Some are passed on directly and
 * load along with this module; the others are wrapped in `scriptOnDemand` with a dynamic
 * `import()`, whose code is fetched when that function is called.
 */
import { scriptOnDemand } from "../core/utils/load_on_demand";

export { acceptCoteacherInvitation, coteacherInvitationLink } from "./coteachers/invitation_screens";
export { default as settingsLink } from "./settings_link_screen";
/**
 * Each path is a literal inside `import()`, from which a bundler can tell what to split off.
 */
export const homeLearning = scriptOnDemand(() => import("./codes/home_learning/home_learning_screen"));
export const taughtStudents = scriptOnDemand(() => import("./students/taught/taught_students_screen"));
export const inviteFamilies = scriptOnDemand(() => import("./families/invite_screen/invite_families_screen"));
export const familyInvitation = scriptOnDemand(() => import("./families/invitation_page/invitation_screen"));
export const familySignup = scriptOnDemand(() => import("./families/signup_page/signup_screen"));
export const approveParent = scriptOnDemand(() => import("./families/approvals/approve_parent_screen"));
export const schoolFamilies = scriptOnDemand(() => import("./families/school/school_families_screen"));
export { classCodePoster, printInvites } from "./printed_sheet_screens";
