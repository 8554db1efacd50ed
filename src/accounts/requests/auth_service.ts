import { accountService } from "../../console/account/account_service";
import { navService } from "../../console/navigation/nav_service";
import type { ServerRequest } from "../../console/requests/server_request";
import { serverService } from "../../console/requests/server_service";
import { router } from "../../console/router/console_router";
import type { AuthService } from "../../console/start/provider_sign_in";
import { utilService } from "../../console/utils/util_service";
import { getLtiContinueUrl, getLtiLaunchId } from "../../core/account/lti_launch";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import type { Role } from "../../core/records/account";
import type { ErrorDict } from "../../core/records/errors";
import type { SignedInPerson } from "../../core/records/sign_in";
import { signIn } from "./sign_in";

export const AuthServiceEvents = {
  /** For the sign-in page on show: brings the address to which it leads. */
  CONTINUE_URL_EVENT: "authService.continueUrl",
} as const;

/** Finishes the sign-ins that the phone app holds at Clever and ClassLink itself. Screens bind spinners to the answers. */
export const authService = {
  handleCleverAuthOnMobile: (code: string): ServerRequest =>
    exchange("/api/auth/clever", { code, login_role: accountService.currentRole }, () =>
      accountService.usedCleverLogin(true),
    ),

  handleClasslinkAuthOnMobile: (code: string): ServerRequest =>
    exchange("/api/auth/classlink", { code }, () => accountService.usedClasslinkLogin(true)),
} satisfies AuthService;

function exchange(url: string, params: object, mark: () => void): ServerRequest {
  return serverService.makePostRequest<SignedInPerson>(
    url,
    { ...params, lti_launch_id: getLtiLaunchId() },
    (reply) => {
      const finish = () => {
        mark();
        goOn();
      };
      signIn(reply, reply.user_role as Role, finish).catch(
        (error: ErrorDict) => void utilService.handleRequestError(error),
      );
    },
  );
}

function goOn(): void {
  const address = getLtiContinueUrl();
  const isSigningIn = /^(\/student)?\/login(\/|$)/.test(router.location.path);
  if (address && isSigningIn) callbacksService.notify(AuthServiceEvents.CONTINUE_URL_EVENT, address);
  else navService.goToAccountHome();
}
