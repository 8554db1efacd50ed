import type { Params } from "../../core/api/request";
import type { SignedInPerson, SignInDemand } from "../../core/records/sign_in";
import { tell } from "../../design/dialogs/ask";
import type { ConsentStep } from "../consents/consent_step";
import { createAccountService } from "../requests/create_account_service";

export type GoogleRequest = (params: Params) => Promise<SignedInPerson | SignInDemand>;

/** Then the service and this page don't understand each other. */
const MOST_DEMANDS = 2;

/**
 * Shows the service who the person is at Google. For a new account it may want consents, and then gets the same again
 * with them. Undefined when the person doesn't agree. Rejects with an `ApiError`.
 */
export async function signInWithGoogleToken(
  id_token: string,
  params: Params,
  consents: ConsentStep,
  request: GoogleRequest = createAccountService.asyncGoogleLoginRequest,
): Promise<SignedInPerson | undefined> {
  for (let demands = 0; demands <= MOST_DEMANDS; demands++) {
    const reply = await request({
      ...params,
      id_token,
      data_protection_requirements: consents.accepted,
    });
    if ("person" in reply) return reply;
    if (demands === MOST_DEMANDS) break;
    consents.require(reply.data_protections ?? {});
    if (!(await consents.pass())) return undefined;
  }
  void tell({
    title: "Request Failed",
    message:
      "Something is wrong with data protections and Google Login. Please contact Kivora support for assistance",
  });
  return undefined;
}
