import { lazyComponent } from "../core/utils/load_on_demand";

export { openStudentSelectorList } from "./dialogs";
export { authService } from "./requests/auth_service";
export { authCheckService } from "./route_guard/auth_check_service";
export { signOutOfGoogleToo } from "./sign_out/google_sign_out";

export const AccountRedirectScreen = lazyComponent(() => import("./account_redirect_screen"));

/* For other pages to which a mail leads. */
export { FormPage, FormPageWaiting } from "./shared/form_page";
export { LinkedPage } from "./shared/linked_page";

/** Sign-in and sign-up inside other screens. */
export const FamilyLogin = lazyComponent(() => import("./forms/family_login"));
export const TeacherLogin = lazyComponent(() => import("./forms/teacher_login"));
