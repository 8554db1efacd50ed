import { observable, observableRef, runInAction, when } from "mobx";
import { accountService } from "../../console/account/account_service";
import { SERVER_ERROR_CODES } from "../../console/constants/server_error_codes";
import { navService } from "../../console/navigation/nav_service";
import { serverService } from "../../console/requests/server_service";
import { router } from "../../console/router/console_router";
import { updateAppConfig } from "../../console/start/app_config";
import { utilService } from "../../console/utils/util_service";
import { LinkedPage } from "../shared/linked_page";
import { PasswordLink } from "./password_link";

/** For people who forgot their password: first the mail, then the page to which its link leads. */
export class ResetPasswordController extends LinkedPage {
  readonly link = this.route.params.passwordToken ? new PasswordLink(this.route.params.passwordToken) : null;
  readonly formData = observable({ email: "", password: "" });
  @observableRef accessor passwordRequest: { readonly isLoading: boolean } | null = null;

  override start(): void {
    super.start();
    updateAppConfig({ windowTitle: { i18nKey: "signIn:pageTitle.resetPassword" } });
    void this.signOut("reset_password frontend").then(() => this.link?.validateToken());
  }

  resetPassword = (): void => {
    if (this.passwordRequest?.isLoading) return;
    const toSignIn = () => navService.goToPath("/login", true);
    const request = accountService.sendPasswordResetEmail(this.formData.email.trim(), toSignIn);
    runInAction(() => (this.passwordRequest = request));
  };

  changePassword = (): void => {
    if (this.passwordRequest?.isLoading) return;
    const request = serverService.makePostRequest(
      "/api/auth/change_password",
      { password_token: this.link?.token, new_password: this.formData.password },
      () => {
        navService.goToPath("/login", true);
        void sayOnSignInPage("Password changed. Please sign in.");
      },
      (error) => {
        if (error.error_code === SERVER_ERROR_CODES.invalidPasswordResetToken) {
          navService.goToPath("/login", true);
        }
        void utilService.handleRequestError(error);
      },
    );
    runInAction(() => (this.passwordRequest = request));
  };
}

/** Every move clears what stands on top of the page. */
async function sayOnSignInPage(successMessage: string): Promise<void> {
  await when(() => router.current?.pattern.startsWith("/login/") ?? false);
  updateAppConfig({ successMessage });
}
