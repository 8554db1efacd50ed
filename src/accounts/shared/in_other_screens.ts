/*
 * Wraps three account screens in `lazyComponent`, each behind a dynamic import of its own, so that
 * importing these names doesn't import the screens.
 */
import { lazyComponent } from "../../core/utils/load_on_demand";

export const AccountRedirectScreen = lazyComponent(() => import("../account_redirect_screen"));

/** Sign-in and sign-up inside other screens. */
export const FamilyLogin = lazyComponent(() => import("../forms/family_login"));
export const TeacherLogin = lazyComponent(() => import("../forms/teacher_login"));
