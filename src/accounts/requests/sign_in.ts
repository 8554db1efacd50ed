import type { LoginResponse } from "../../console/account/account_service";
import { services } from "../../console/services";
import type { Role } from "../../core/records/account";
import { isLtiSession } from "../../core/account/lti_launch";

/** Takes over the account that the service has signed in. Resolves once its dashboard has come, or failed. */
export async function signIn(reply: LoginResponse, role: Role): Promise<void> {
  const { accountService } = services;
  await new Promise<void>((resolve, reject) => {
    accountService.login(reply, role, resolve).catch(reject);
  });
  if (isLtiSession()) accountService.usedLTILogin(true);
}
