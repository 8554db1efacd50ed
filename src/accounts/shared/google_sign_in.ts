import type { Params } from "../../core/api/request";
import type { SignedInPerson, SignInDemand } from "../../core/records/sign_in";
import { tell } from "../../design/dialogs/ask";
import type { ConsentStep } from "../consents/consent_step";
import { createAccountService } from "../requests/create_account_service";

export type GoogleRequest = (
  params: Params,
  options?: { signal?: AbortSignal },
) => Promise<SignedInPerson | SignInDemand>;

interface GoogleSignInOptions {
  request?: GoogleRequest;
  /** Of the page: who has gone back is neither signed in nor asked for consents. */
  signal?: AbortSignal;
}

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
  { request = createAccountService.asyncGoogleLoginRequest, signal }: GoogleSignInOptions,
): Promise<SignedInPerson | undefined> {
  for (let demands = 0; demands <= MOST_DEMANDS; demands++) {
    const reply = await request(
      { ...params, id_token, data_protection_requirements: consents.accepted },
      { signal },
    );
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
