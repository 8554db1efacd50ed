import type { ApiError } from "../../core/api/api_error";
import type { Role } from "../../core/records/account";
import { SIGN_IN_ERRORS, type SignedInPerson } from "../../core/records/sign_in";
import { loginService } from "../requests/login_service";
import { lastTyped } from "./forgot_password";
import type { SignInController } from "./sign_in_controller";

/** Whom the typed address and password let in. Rejects with an `ApiError`. */
export async function askPassword(
  page: SignInController,
  { email, password }: { email: string; password: string },
  role: Role,
): Promise<SignedInPerson> {
  // Within a learning platform the page of a refusal takes the place of the form.
  if (page.isLtiSession) lastTyped.email = email;
  const request = { email: email.trim(), password, classes: true, role, ...page.launchParams };
  try {
    return await loginService.loginUser(request, { signal: page.signal });
  } catch (error) {
    if ((error as ApiError).code === SIGN_IN_ERRORS.unknownEmail) page.isEmailFixed = false;
    throw error;
  }
}
