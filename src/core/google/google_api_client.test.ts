// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { flagStore } from "../flags/flag_store";
import { accountStore } from "../account/account_store";
import { tabStorage } from "../store/tab_storage";
import { googleApiClient } from "./google_api_client";
import { TOKEN } from "./google_storage";
import type { AuthResponse } from "./google";

const SCOPES = ["drive", "photos"];

/** Google's scripts, which answer each question for an access token with the next of these. */
let answers: AuthResponse[];
const client = { setApiKey: () => {}, init: () => Promise.resolve(), setToken: () => {} };

beforeEach(() => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  answers = [];
  // Compares whole words of the scope. A token without a scope has been granted nothing.
  const hasGrantedAllScopes = ({ scope }: { scope?: string }, ...scopes: string[]) =>
    scopes.every((wanted) => scope?.split(" ").includes(wanted));
  const initTokenClient = ({ callback, error_callback }: { [name: string]: (answer: object) => void }) => ({
    requestAccessToken() {
      // Answers with a `type` stand for a window that failed, and go to the other callback than
      // refusals with an `error`. Each answer is used up, so one question more than a test has
      // prepared for makes the grant fail.
      const answer = answers.shift()!;
      if ("type" in answer) error_callback!(answer);
      else callback!(answer);
    },
  });
  // As `accounts` is there already, no script is loaded.
  vi.stubGlobal("google", { accounts: { id: {}, oauth2: { hasGrantedAllScopes, initTokenClient } } });
  vi.stubGlobal("gapi", { client });
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  // A granted token is kept for the tab and would answer the next test's question.
  tabStorage.remove(TOKEN);
  flagStore.flags = undefined;
});

/**
 * The lifetime is in seconds: 3600 puts the end 3,600,000 ms after the grant.
 */
const token = (access_token: string, scope = SCOPES.join(" ")) => ({ access_token, scope, expires_in: 3600 });
const as = (person_id?: string) => {
  accountStore.authUser = person_id ? { person_id } : undefined;
};

test("what somebody grants holds for them alone, for these rights, until it ends", async () => {
  answers = [token("first"), token("second"), token("third", "calendar"), token("fourth")];
  const ask = async (scopes = SCOPES) => (await googleApiClient.grantAccess(scopes)).access_token;
  as("person.1");
  // The second call gets the stored token, as person, time and scopes all fit. Otherwise it would
  // have taken "second" from the list.
  expect([await ask(), await ask()]).toEqual(["first", "first"]);
  as("person.2");
  expect(await ask()).toBe("second");
  // The stored token covers "drive photos" but not "calendar", so the same person is asked again.
  expect(await ask(["calendar"])).toBe("third");
  vi.spyOn(Date, "now").mockReturnValue(Date.now() + 3_601_000);
  expect(await ask()).toBe("fourth");
});

test("where children work without a name each is asked for their own files", async () => {
  answers = [token("first"), token("second")];
  // Without a person the stored token is never used again. Two missing ids would otherwise count
  // as the same person.
  as(undefined);
  await googleApiClient.grantAccess(SCOPES);
  expect(await googleApiClient.grantAccess(SCOPES)).toMatchObject({ access_token: "second" });
});

test("a full device keeps nobody from Google", async () => {
  vi.spyOn(Storage.prototype, "setItem").mockImplementation(() => {
    throw new Error("The storage is full.");
  });
  answers = [token("first"), token("second")];
  as("person.1");
  await googleApiClient.grantAccess(SCOPES);
  // "second" stays unused: the token is still found in the tab although the browser's storage
  // refuses to keep it.
  expect(await googleApiClient.grantAccess(SCOPES)).toMatchObject({ access_token: "first" });

  // Only the middle of the three parts is decoded, to find whom to remember for the sign-out. That
  // this can't be stored mustn't stop the sign-in either.
  const credential = `header.${btoa('{"sub":"1"}')}.signature`;
  // Answers during `initialize`, so the promise is settled before `prompt` is called.
  const initialize = ({ callback }: { callback(answer: AuthResponse): void }) => callback({ credential });
  Object.assign(globalThis.google!.accounts.id, { initialize, prompt: () => {} });
  expect(await googleApiClient.signIn()).toMatchObject({ id_token: credential });
});

test.each<[answer: object, cause: string]>([
  [{ type: "popup_closed" }, "googleAuthClosedByUser"],
  [{ type: "popup_failed_to_open" }, "popupBlockerEnabledByUser"],
  [{ error: "access_denied" }, "googleAuthDeniedByUser"],
  [token("some", "drive"), "insufficientAccess"],
])("%o is told as %s", async (answer, cause) => {
  answers = [answer];
  // The last answer does bring a token, but for "drive" alone. As "photos" is missing, it is
  // refused and not stored.
  await expect(googleApiClient.grantAccess(SCOPES)).rejects.toMatchObject({ [cause]: true });
});

test("errors of all forms come down to a key, and no token reaches the logs", () => {
  // The message lies two levels deep, with a token beside it that would show up if the whole
  // response were logged.
  const nested = { result: { error: { message: "x" } }, access_token: "secret" };
  expect(googleApiClient.errorFromResponse(nested).message).toBe("x");
  expect(googleApiClient.errorFromResponse({}, "test", "fallback").native_error_key).toBe("fallback");
  expect(googleApiClient.errorFromResponse("Requests from IP address\n1.2.3.4 are blocked")).toMatchObject({
    blockedIPAddress: true,
  });
  expect(JSON.stringify(vi.mocked(console.error).mock.calls)).not.toContain("secret");
});

test("with the identity services off, the older library signs in", async () => {
  flagStore.flags = { ["enable-google-identity-services"]: false };
  let isSignedIn = false;
  // The response lies under a further property, and callers are expected to get the inner object
  // alone.
  const user = { getAuthResponse: () => ({ Zi: { id_token: "token" } }) };
  const instance = {
    isSignedIn: { get: () => isSignedIn },
    currentUser: { get: () => user },
    signIn: vi.fn<(options: object) => Promise<typeof user>>(() => Promise.resolve(user)),
  };
  vi.stubGlobal("gapi", { client, auth2: { init: () => {}, getAuthInstance: () => instance } });
  expect(await googleApiClient.signIn()).toEqual({ id_token: "token" });
  isSignedIn = true;
  expect(await googleApiClient.signInSilently()).toEqual({ id_token: "token" });
  // One call in all: the silent sign-in took the response of the current user and opened no
  // account chooser.
  expect(instance.signIn.mock.calls).toEqual([[{ prompt: "select_account" }]]);
  expect(await googleApiClient.isSignedIn()).toBe(true);
});
