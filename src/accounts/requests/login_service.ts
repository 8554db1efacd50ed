import { BackendError, OutdatedError } from "../../core/api/api_error";
import { post } from "../../core/api/request";
import { buildSettings } from "../../core/build_settings";
import type { ClassInfo } from "../../core/records/class_info";
import type { SignedInClass, SignedInPerson, SignInDemand } from "../../core/records/sign_in";
import { t } from "../../strings";
import { openTwoFactorAuthenticationModal } from "../dialogs";
import { runInvisibleRecaptcha } from "../recaptcha/run_invisible_recaptcha";
import { generateStateParam, startState } from "./oauth_state";

/** One record lives for one attempt: it grows with each thing that the service asks for, and is sent again whole. */
export interface LoginRequest {
  email: string;
  password: string;
  classes?: boolean;
  /** Chosen on the page; it grants nothing. */
  role?: string;
  lti_launch_id?: string | null;
  two_factor_authentication_code?: string;
  g_recaptcha_response?: string;
  /** The code of a child, for example, who is connected at the same time. */
  [further: string]: unknown;
}

interface ClassCodeRequest {
  class_code: string;
  lti_launch_id?: string | null;
  g_recaptcha_response?: string;
}

interface LoginOptions {
  /** Invitations have an address of their own. */
  path?: string;
  /** Of the page: who has gone back is neither signed in nor asked for anything more. */
  signal?: AbortSignal;
}

const isDone = (reply: SignInDemand) =>
  !reply.two_factor_authentication_required && !reply.recaptcha_required;

/** Promises reject with an `ApiError`. */
export const loginService = {
  async loginUser(
    request: LoginRequest,
    { path = "/api/auth/login", signal }: LoginOptions = {},
  ): Promise<SignedInPerson> {
    for (;;) {
      const reply = await post<SignedInPerson & SignInDemand>(path, request, { signal, isDone });
      if (reply.two_factor_authentication_required) await addCode(request, reply, path);
      else if (!reply.recaptcha_required) return reply;
      else {
        const context = { context: "emailLogin", role: request.role };
        request.g_recaptcha_response = await runInvisibleRecaptcha(context);
      }
    }
  },

  /** Codes of students at home sign in a person. */
  async loginClassCodeUser(
    request: ClassCodeRequest,
    { signal }: LoginOptions = {},
  ): Promise<SignedInClass | SignedInPerson> {
    for (;;) {
      const reply = await post<(SignedInClass | SignedInPerson) & SignInDemand>(
        "/api/auth/join_class/class_code",
        { ...request },
        { signal, isDone },
      );
      if (!reply.recaptcha_required) return reply;
      const context = { context: "classCodeLogin", role: "student" };
      request.g_recaptcha_response = await runInvisibleRecaptcha(context);
    }
  },

  /** Ask for it when the person goes there: each address brings a state of its own, which replaces the last. */
  getCleverRedirectUri(inFrame: boolean): string {
    const { authorizeUrl, clientId } = buildSettings.clever;
    const redirectUri = encodeURIComponent(`${window.location.origin}/auth/clever`);
    return `${authorizeUrl}?response_type=code&client_id=${clientId}&redirect_uri=${redirectUri}&state=${startState(inFrame)}`;
  },

  getClassLinkRedirectUri: () => `${window.location.origin}/#/auth/classlink_redirect`,

  generateStateParam,

  joinClass: (params: { join_code: string; lti_launch_id?: string | null }) =>
    post<{ class?: ClassInfo }>("/api/class/join_class", params),
};

async function addCode(request: LoginRequest, demand: SignInDemand, path: string): Promise<void> {
  const { two_factor_authentication_method: mfaMethod = "app", redacted_email, expiration_time } = demand;
  const resendEmail =
    mfaMethod === "email" ? () => post<SignInDemand>(path, request).then(() => {}) : undefined;
  // A second code would be checked with the first one.
  delete request.two_factor_authentication_code;
  const dialog = openTwoFactorAuthenticationModal({
    mfaMethod,
    resendEmail,
    redactedEmail: redacted_email,
    expirationTime: expiration_time,
  });
  const code = await dialog.result;
  // Whoever went back has left the sign-in, and knows it.
  if (dialog.isTakenAway) throw new OutdatedError();
  // As the service refuses.
  if (!code) {
    throw new BackendError({
      error_title: t("signIn:twoFactorAuthRequiredError.title"),
      error_message: t("signIn:twoFactorAuthRequiredError.message"),
    });
  }
  request.two_factor_authentication_code = code;
}
