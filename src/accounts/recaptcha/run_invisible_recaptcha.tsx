/*
 * Turns the reCAPTCHA component into a promise of a token. The site key is chosen first, then the
 * component is put into the page, and whichever comes first settles the promise: a token, an error
 * or the time limit. Along the way the start of a challenge is noted, which decides what is logged
 * and makes open dialogs give way. Whatever the outcome, the timer is cleared and the dialogs are
 * brought back.
 */
import { BackendError, ClientNetworkError } from "../../core/api/api_error";
import { buildSettings } from "../../core/build_settings";
import { isMobileWebviewApp } from "../../core/environment/environment";
import type { NativeAppConfig } from "../../core/host/native_app_config";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import { loggingService } from "../../core/logging/logging_service";
import { dialogStack } from "../../design/dialogs/open_dialog";
import { appendToDOMWithPromise } from "../../design/overlays/dom_overlay";
import { t } from "../../strings";
import { InvisibleRecaptcha } from "./invisible_recaptcha";

/** Tells the sign-ins apart in the logs. */
export interface RecaptchaContext {
  context: string;
  role?: string;
}

/**
 * Three minutes, counted from the moment the component is put into the page, and including the
 * time spent on a challenge.
 */
const LONGEST_MS = 180_000;
/** A check that nobody noticed needs no line in the logs. */
const NOTICEABLE_SECONDS = 10;

/** Proves that a person sits here; most never see it. Rejects with an `ApiError`, also when they don't go along with it. */
export async function runInvisibleRecaptcha(context: RecaptchaContext): Promise<string> {
  const siteKey = getGoogleCaptchaKey(await findEndpoint());
  const start = Date.now();
  let challengeStart: number | undefined;
  // Does nothing until a challenge opens, so that the `finally` below can call it in either case.
  let showDialogs = () => {};
  const secondsSince = (time: number) => (Date.now() - time) / 1000;

  // A check of 4 seconds without a challenge leaves no line, one of 12 seconds is logged as
  // "invisible", and one with a challenge is logged however short it was.
  const log = (status: string) => {
    const durationSeconds = secondsSince(start);
    const challengeOpened = challengeStart !== undefined;
    if (!challengeOpened && durationSeconds < NOTICEABLE_SECONDS) return;
    loggingService.info(`ReCAPTCHA: ${challengeOpened ? "challenge shown" : "invisible"}`, {
      ...context,
      status,
      challengeOpened,
      durationSeconds,
      ...(challengeOpened && { challengeDurationSeconds: secondsSince(challengeStart!) }),
    });
  };

  let timer: ReturnType<typeof setTimeout> | undefined;
  try {
    // The `await` matters: without it `finally` would run at once, clearing the time limit while
    // the check still goes on.
    return await appendToDOMWithPromise<string>((resolve, reject) => {
      timer = setTimeout(() => {
        reject(refusal());
        log("timeout");
      }, LONGEST_MS);
      return (
        <InvisibleRecaptcha
          siteKey={siteKey}
          onSuccess={(token) => {
            log("success");
            resolve(token);
          }}
          onErrored={(reason) => {
            log(reason);
            reject(reason === "unreachable" ? new ClientNetworkError(reason) : refusal());
          }}
          onChallenge={() => {
            challengeStart = Date.now();
            // Its pictures can't lie over them.
            showDialogs = dialogStack.makeWay();
          }}
        />
      );
    });
  } finally {
    clearTimeout(timer);
    showDialogs();
  }
}

/** As the service refuses. */
function refusal(): BackendError {
  return new BackendError({
    error_title: t("signIn:recaptchaRequiredError.title"),
    error_message: t("signIn:recaptchaRequiredError.message"),
  });
}

/**
 * In the phone app the page's own host doesn't tell which service it talks to, so the app is asked
 * for its endpoint.
 */
async function findEndpoint(): Promise<string> {
  if (!isMobileWebviewApp()) return window.location.host;
  const message = { namespace: NativeNamespace.Initializer, action: "getAppConfig" };
  return (await NativeBridge.sendMessage<NativeAppConfig>(message)).tuvoApiEndpoint;
}

function getGoogleCaptchaKey(endpoint: string): string {
  const { siteKey, testSiteKey } = buildSettings.recaptcha;
  // A host such as "latest.example.test" gets the test key, and one without "latest" in it gets
  // the other.
  return endpoint.includes("latest") ? testSiteKey : siteKey;
}
