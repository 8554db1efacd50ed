import { observable, when } from "mobx";
import { sendPasswordResetEmail } from "../../console/account/sign_in";
import { tellError } from "../../console/alerts/or_tell";
import { goToLaunchSignIn } from "../../console/learning_platform/launch_sign_in";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { watchPlace } from "../../console/router/watch_place";
import { showSuccess } from "../../console/alerts/page_notices";
import { isLtiSession } from "../../core/account/lti_launch";
import type { ApiError } from "../../core/api/api_error";
import { post } from "../../core/api/request";
import { SIGN_IN_ERRORS } from "../../core/records/sign_in";
import { lastTyped } from "../shared/forgot_password";
import { LinkedPage } from "../shared/linked_page";
import { PasswordLink } from "./password_link";

interface ChangedPassword {
  email: string;
  /** It still waits for an answer. */
  family_invite_id?: string;
}

/** For people who forgot their password: first the mail, then the page to which its link leads. */
export class ResetPasswordController extends LinkedPage {
  readonly link = this.route.params.passwordToken
    ? new PasswordLink(this.route.params.passwordToken, () => this.#signOut())
    : null;
  readonly formData = observable({ email: lastTyped.email, password: "" });
  /** From which somebody came here. */
  readonly invitation = this.route.params.family_invite_id;

  override start(): void {
    if (!this.link) void this.#signOut();
  }

  #signOut(): Promise<void> {
    return this.signOut("reset_password frontend");
  }

  resetPassword = async (): Promise<void> => {
    const isHere = watchPlace();
    const email = this.formData.email.trim();
    const isSent = await sendPasswordResetEmail(email, this.invitation);
    if (!isSent || !isHere()) return;
    lastTyped.email = email;
    if (isLtiSession()) goToLaunchSignIn();
    else navService.goToPath("/login", true);
  };

  changePassword = async (): Promise<void> => {
    const isHere = watchPlace();
    const params = {
      password_token: this.link?.token,
      new_password: this.formData.password,
      family_invite_id: this.invitation,
    };
    try {
      const { email, family_invite_id } = await post<ChangedPassword>("/api/auth/change_password", params);
      if (!isHere()) return;
      // The mail's link may have opened a tab of its own.
      lastTyped.email = email;
      const next = family_invite_id ? `/family_invite/${family_invite_id}` : "/login";
      // The link has ended, and signs out whoever goes back to it.
      navService.goToPath(next, true).replace();
      void sayOnNextPage("Password changed. Please sign in.");
    } catch (error) {
      const isOver = (error as ApiError).code === SIGN_IN_ERRORS.invalidPasswordToken;
      if (isOver && isHere()) navService.goToPath("/login", true);
      void tellError(error);
    }
  };
}

/** Every move clears what stands on top of the page. */
async function sayOnNextPage(successMessage: string): Promise<void> {
  const { current } = router;
  await when(() => router.current !== current);
  showSuccess(successMessage);
}
