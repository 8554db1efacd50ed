/*
 * Signs people in with Google and creates accounts for students and teachers. Signing in takes two
 * steps: `signInWithGoogle` gets a token from the phone app or from Google's own client, and
 * `asyncGoogleLoginRequest` sends the service the params that its caller puts together. Failures
 * of the first step are shown here and end in undefined, while failed requests reject and are left
 * to the caller. Feature flags that come with a finished sign-in or a new teacher are stored
 * before the reply is returned.
 */
import { setSiteError } from "../../console/alerts/page_notices";
import { locationService } from "../../console/data/location_service";
import { post, type Params, type RequestOptions } from "../../core/api/request";
import { buildSettings } from "../../core/build_settings";
import { isIOSWebviewApp } from "../../core/environment/environment";
import type { FeatureFlags } from "../../core/flags/feature_flags";
import { flagStore } from "../../core/flags/flag_store";
import { googleApiClient } from "../../core/google/google_api_client";
import { GoogleAuthError } from "../../core/google/google_auth_error";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import type { SignedInPerson, SignInDemand } from "../../core/records/sign_in";
import { tell } from "../../design/dialogs/ask";
import { loadi18nNamespaces, t } from "../../strings";
import { showHostError } from "../shared/host_error";

/**
 * The keys are names of flags on a `GoogleAuthError`, and their order counts: if several are set,
 * the first one here gives the text.
 */
const GOOGLE_TEXTS = {
  thirdPartyCookiesBlockedByUser: "googleAuth:thirdPartyCookiesBlockedByUser.message",
  popupBlockerEnabledByUser: "googleAuth:popupBlockerEnabledByUser.message",
  blockedIPAddress: "googleAuth:blockedIPAddress.message",
  insufficientAccess: "googleAuth:insufficientAccess.message",
  authSuppressedByUserCooldown: "googleAuth:authSuppressedCooldown.message",
} as const;

/** Makes accounts, and signs in with Google. Requests reject with an `ApiError`. */
export const createAccountService = {
  /**
   * Answers the token by which the service knows the person. Undefined when there is none, of which they have been told
   * where that helps.
   */
  async signInWithGoogle({ silent = false } = {}): Promise<string | undefined> {
    // Comes before either way of signing in, so neither the phone app nor Google is asked. The
    // dialog isn't awaited: the caller gets undefined while it is still open.
    if (locationService.isCountryAGoogleBlockedCountries()) {
      void tell({
        title: "Google Sign in Unavailable",
        message:
          "Google sign in is unavailable in your location. Please sign in with your email address and a password instead. Set a password on your account by choosing the Forgot Password button.",
      });
      return undefined;
    }
    const { clientId, iosClientId } = buildSettings.google;
    const message = {
      namespace: NativeNamespace.Auth,
      action: "doSingleSignOn",
      parameters: { service: "google", serverClientId: isIOSWebviewApp() ? iosClientId : clientId },
    };
    // Where the app around the page can do the sign-in, its answer is final: a failure there
    // doesn't fall through to Google's client in the browser.
    if (NativeBridge.canSendMessage(message)) {
      try {
        return (await NativeBridge.sendMessage<{ idToken: string }>(message)).idToken;
      } catch (error) {
        showHostError(error);
        return undefined;
      }
    }
    try {
      return (await (silent ? googleApiClient.signInSilently() : googleApiClient.signIn())).id_token;
    } catch (error) {
      await createAccountService.handleGoogleAuthError(error);
      return undefined;
    }
  },

  /** Without `person` the service asks for consents, and wants the same request again with them. */
  async asyncGoogleLoginRequest(
    params: Params,
    options?: RequestOptions,
  ): Promise<SignedInPerson | SignInDemand> {
    const path = "/api/auth/google_auth_login_v3";
    // Tells a finished sign-in from a demand for consents, both for `post` and by the same mark
    // that callers can check.
    const isDone = (answer: SignedInPerson | SignInDemand) => "person" in answer;
    const reply = await post<SignedInPerson | SignInDemand>(path, params, { ...options, isDone });
    // A demand may come without flags, and then the stored ones stay as they are.
    if ("feature_flags" in reply) takeFlags(reply);
    return reply;
  },

  /** Says on top of the page what went wrong. Whoever closed Google's window knows it. */
  async handleGoogleAuthError(error: unknown): Promise<void> {
    // Anything that isn't a `GoogleAuthError` yet is turned into one, so that the flags below can
    // be read from it.
    const failure = error instanceof GoogleAuthError ? error : googleApiClient.errorFromResponse(error);
    if (failure.googleAuthClosedByUser || failure.googleAuthDeniedByUser) return;
    // If the texts fail to load, the error is still reported rather than replaced by a second one.
    await loadi18nNamespaces().catch(() => {});
    const values = { featureName: "Google Sign In" };
    const cause = Object.keys(GOOGLE_TEXTS).find((name) => failure[name as keyof typeof GOOGLE_TEXTS]);
    // A known cause has a text of its own. Otherwise the general text is followed by the failure's
    // message, as in "general text: message", and an empty message leaves no colon behind.
    const siteError = cause
      ? t(GOOGLE_TEXTS[cause as keyof typeof GOOGLE_TEXTS], values)
      : [t("googleAuth:genericError.message", values), failure.message].filter(Boolean).join(": ");
    setSiteError(siteError);
  },

  /** The page signs the new student in itself. */
  createStudent: (params: Params) => post("/api/person/student/create", params),

  async asyncCreateTeacherAccount(params: Params, options?: RequestOptions): Promise<SignedInPerson> {
    const reply = await post<SignedInPerson>("/api/person/teacher/create", params, options);
    // Taken before the reply is returned, so the caller already goes on under the new person's
    // flags.
    takeFlags(reply);
    return reply;
  },
};

function takeFlags({ feature_flags }: SignedInPerson): void {
  flagStore.take(feature_flags as FeatureFlags);
}
