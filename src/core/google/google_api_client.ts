/*
 * Signs people in at Google, asks for scopes and loads Google's API parts, through the identity
 * services or the older sign-in. A flag makes that choice, and it is read anew at each sign-in,
 * grant and sign-out. `loadApi` prepares the shared API object and is also handed to the older
 * sign-in, so both ways start from the same script and key. Failures of signing in, granting and
 * signing out pass through `rejectWithError`, which logs them and turns them into a
 * `GoogleAuthError`.
 */
import { buildSettings } from "../build_settings";
import { isMobileWebviewApp } from "../environment/environment";
import { flagStore } from "../flags/flag_store";
import { loggingService } from "../logging/logging_service";
import { loadScript } from "../utils/load_script";
import { google, type AuthResponse, type GoogleApi } from "./google";
import { GoogleAuthError } from "./google_auth_error";
import { OlderGoogleSignIn } from "./older_google_sign_in";

/** Unless the service says otherwise. */
const usesIdentityServices = () => flagStore.value("enable-google-identity-services") !== false;

/** Google draws its own button for them, but not in the phone app. */
export const drawsItsOwnButton = () =>
  !isMobileWebviewApp() && usesIdentityServices() && flagStore.isOn("enable-new-google-sign-in-button");

/**
 * Takes several names in one text, joined by colons. The error is empty because both callers
 * replace it with their own message.
 */
const loadParts = (api: GoogleApi, names: string) =>
  new Promise<void>((resolve, reject) => {
    api.load(names, { callback: resolve, onerror: () => reject(new Error()) });
  });

async function loadApi(): Promise<GoogleApi> {
  // A failed download is swallowed here because the check for the API object below decides: a
  // script that runs without leaving one ends in the same error.
  if (!google.getGAPI()) await loadScript(buildSettings.google.apiScript).catch(() => {});
  const api = google.getGAPI();
  if (!api) throw new GoogleAuthError("Unable to load Google API");
  // Parts already there aren't loaded again. If only `client` was loaded and the flag is then
  // switched off, the missing `auth2` brings the call back here for "client:auth2".
  if (!api.client || !(usesIdentityServices() || api.auth2)) {
    await loadParts(api, usesIdentityServices() ? "client" : "client:auth2").catch(() => {
      throw new GoogleAuthError("Google client libraries failed to load.");
    });
  }
  api.client?.setApiKey(buildSettings.google.apiKey);
  return api;
}

/**
 * Creating it only stores the loader, so nothing is fetched until a method is called, and a
 * bundler may drop it when unused.
 */
const older = /* @__PURE__ */ new OlderGoogleSignIn(loadApi);

/** Google puts the same in many forms. Only the key and the message are logged: the rest may hold tokens. */
function errorFromResponse(value: unknown, source = "unknown", fallback?: string): GoogleAuthError {
  // A key found in the value wins over `fallback`. An error that is a `GoogleAuthError` already
  // keeps its identity and its cause.
  const key = findKey(value);
  const error =
    value instanceof GoogleAuthError
      ? value
      : new GoogleAuthError(key ?? fallback ?? "An unknown error occurred.");
  loggingService.error("Google API error", {
    error_source: source,
    native_error_key: error.native_error_key,
    error_msg: error.message,
    using_google_identity_services: usesIdentityServices(),
  });
  return error;
}

function findKey(value: unknown): string | undefined {
  // An empty text counts as no key, so that the fallback gets its turn.
  if (typeof value === "string") return value || undefined;
  if (typeof value !== "object" || value === null) return undefined;
  const { error, message, result } = value as {
    error?: unknown;
    message?: unknown;
    result?: { error?: unknown };
  };
  if (typeof error === "string") return error;
  if (typeof message === "string") return message;
  // `{ result: { error: { message: "x" } } }` has no text at the top, so the search goes on in the
  // inner error and gives "x".
  return result?.error ? findKey(result.error) : undefined;
}

/**
 * `work` has to report its failure through its promise, since only a rejection is caught here.
 */
function rejectWithError<Result>(source: string, work: () => Promise<Result>): Promise<Result> {
  return work().catch((error: unknown) => {
    throw errorFromResponse(error, source);
  });
}

/** All that the page wants of Google. Promises reject with a `GoogleAuthError`. */
export const googleApiClient = {
  errorFromResponse,

  signIn: (): Promise<AuthResponse> =>
    rejectWithError("signIn", () =>
      usesIdentityServices() ? google.signIn() : older.signIn({ prompt: "select_account" }),
    ),

  /** Who is signed in at Google already isn't asked again. */
  signInSilently: (): Promise<AuthResponse> =>
    rejectWithError("signIn", () => (usesIdentityServices() ? google.signIn() : older.signIn())),

  grantAccess: (
    scopes?: string[],
    discoveryDocs?: string[],
    afterInit?: () => unknown,
  ): Promise<AuthResponse> =>
    rejectWithError("grantAccess", async () => {
      if (usesIdentityServices()) {
        await loadApi();
        return google.grantAccess(scopes ?? ["openid"], discoveryDocs, afterInit);
      }
      // The order matters: `getInstance` loads the client that the next line relies on, and
      // `afterInit` is awaited before anybody is asked for scopes.
      await older.getInstance();
      await google.getGAPI()!.client!.init({ discoveryDocs });
      await afterInit?.();
      return older.signIn({ scope: scopes?.join(" ") });
    }),

  signOut: (): Promise<void> =>
    rejectWithError("signOut", () => (usesIdentityServices() ? google.signOut() : older.signOut())),

  // A failure to load or initialize counts as not signed in.
  isSignedIn: (): Promise<boolean> => older.isSignedIn().catch(() => false),

  async loadLibrary(names?: string | string[]): Promise<void> {
    const api = await loadApi();
    // "a" stays "a", `["a", "b"]` becomes "a:b", and no names give an empty text, which is refused
    // below.
    const list = [names ?? []].flat().join(":");
    if (!list) throw new GoogleAuthError("Google library to load missing.");
    await loadParts(api, list).catch(() => {
      throw new GoogleAuthError(`Google libraries '${list}' failed to load.`);
    });
  },
};
