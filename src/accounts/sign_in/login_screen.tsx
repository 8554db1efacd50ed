/*
 * Joins the sign-in controller to what is drawn: a waiting page while a signed-in person is led
 * on, the choice of a role while the address names none, and otherwise the forms of that role,
 * loaded on demand.
 */
import { observer } from "mobx-react-lite";
import { defineScreen } from "../../console/screen";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { FormPageWaiting } from "../shared/form_page";
import { logoTitle } from "../shared/logo_title";
import { LoginController } from "./login_controller";
import { RoleChoice } from "./role_choice";

/** Nobody needs them before a role is chosen. */
const RoleForms = lazyComponent(() => import("./role_forms"));

export default defineScreen(
  LoginController,
  observer(function LoginScreen({ controller }) {
    // Comes before the role is looked at, so somebody already signed in sees no form even if the
    // address names a role.
    if (controller.isLeading) return <FormPageWaiting />;
    return controller.role ? <RoleForms page={controller} /> : <RoleChoice page={controller} />;
  }),
  {
    frame: ({ role, isSignUp, hasWayBack, clickedShowRoleSelector }) => ({
      fillsWindow: !role,
      title: logoTitle(clickedShowRoleSelector),
      windowTitle: {
        i18nKey: role
          ? (`signIn:pageTitle.${isSignUp ? "signUp" : "signIn"}.${role}` as const)
          : "signIn:pageTitle.selectRole",
      },
      hasBackButton: hasWayBack,
      hidesAccount: true,
      hidesMessages: true,
      isWhite: true,
    }),
  },
);
