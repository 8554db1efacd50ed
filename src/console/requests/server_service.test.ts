// @vitest-environment jsdom
import { runInAction } from "mobx";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { accountStore } from "../../core/account/account_store";
import type { ErrorDict } from "../../core/records/errors";
import { beginConsole } from "../lifetime";
import { ServerService } from "./server_service";

/**
 * Two cases of the table below, a reply without an envelope and a page that isn't JSON, expect
 * these words with nothing else named. For status 500 they come with a title of their own.
 */
const WENT_WRONG = "Sorry, something went wrong. Please try again.";
/**
 * Stands where a callback must not run. A call from within `finish` throws inside a promise nobody
 * awaits, so it shows as an unhandled rejection, which Vitest reports as an error.
 */
const never = () => expect.unreachable();
const sent = vi.fn<(address: string, init: RequestInit) => Promise<Response>>();
const failed = vi.fn<(error: ErrorDict) => void>();
const apiError = vi.fn<() => boolean>(() => false);
const authError = vi.fn<() => void>();

let server: ServerService;
let endConsole: () => void;

beforeEach(() => {
  vi.stubGlobal("fetch", sent);
  // `mockClear` forgets the calls but keeps implementations: `apiError` still answers false, while
  // a reply set by the last test would stay if the next line didn't set `sent` anew.
  for (const mock of [sent, failed, apiError, authError]) mock.mockClear();
  // A function and not one fixed reply, since the body of a `Response` can be read only once and
  // some tests send several requests.
  sent.mockImplementation(async () => Response.json({ status: "OK", response: { n: 1 } }));
  runInAction(() => (accountStore.authToken = "secret"));
  endConsole = beginConsole();
  server = new ServerService();
  server.setAPIErrorCallback(apiError);
  server.setHandleAuthErrorCallback(authError);
});
afterEach(() => endConsole());

/**
 * The timer fires after the promise callbacks already queued, so a mocked reply has reached
 * `finish` before the assertions run.
 */
const settle = () => new Promise((done) => setTimeout(done));
const refusal = { error_code: 610, error_title: "Sign in", error_message: "again" };

test.each([
  ["a refusal", Response.json({ status: "ERROR", error_dict: refusal }), refusal],
  ["a reply without an envelope", Response.json({ hello: 1 }), { error_message: WENT_WRONG }],
  ["a page instead of a reply", new Response("<html>"), { error_message: WENT_WRONG }],
  [
    "a broken service",
    new Response("", { status: 500 }),
    { error_title: "500 Status Code", error_message: WENT_WRONG },
  ],
  ["a service that rests", new Response("", { status: 503 }), { status_code: 503, url: "/api/x" }],
  ["no right to it", new Response("", { status: 403 }), { status_code: 403 }],
])("tells the caller of %s", async (_, reply, error) => {
  sent.mockResolvedValue(reply);
  const request = server.makeGetRequest("/api/x", null, never, failed);
  expect(request.isLoading).toBe(true);
  await settle();
  expect(request.isLoading).toBe(false);
  expect(failed).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(error));
  // Compares identity: only the first case holds this very object, so only a refusal within the
  // envelope may reach the API error callback.
  expect(apiError).toHaveBeenCalledTimes(error === refusal ? 1 : 0);
  expect(authError).toHaveBeenCalledTimes(reply.status === 403 ? 1 : 0);
});

test("without a connection the words say so", async () => {
  sent.mockRejectedValue(new TypeError("Failed to fetch"));
  server.makePostRequest("/api/x", {}, undefined, failed);
  await settle();
  expect(failed.mock.lastCall![0]).toMatchObject({ status_code: -1, error_title: "No Internet Connection" });
});

test("the check of a token hears itself that it was refused", async () => {
  sent.mockResolvedValue(new Response("", { status: 403 }));
  server.makePostRequest("/api/auth/is_token_valid", {}, undefined, failed);
  await settle();
  expect(failed.mock.lastCall![0].error_title).toBe("403 Status Code");
  expect(authError).not.toHaveBeenCalled();
});

test.each([
  ["what the last account may not see", new Response("", { status: 403 }), { status_code: 403 }],
  [
    "the end of the last account's session",
    Response.json({ status: "ERROR", error_dict: refusal }),
    { error_code: 610 },
  ],
])("%s says nothing about this one", async (_, reply, error) => {
  sent.mockResolvedValue(reply);
  server.makeGetRequest("/api/x", null, never, failed);
  // Changed after sending but before the reply is handled: the request still holds "secret" while
  // the store says "next", which is how a late reply can be told from one for the present account.
  runInAction(() => (accountStore.authToken = "next"));
  await settle();
  // Without words nobody is told, nor signed out.
  expect(failed).toHaveBeenCalledExactlyOnceWith(error);
  expect(authError).not.toHaveBeenCalled();
});

test("no callback runs for a request that was cancelled, or after the console's end", async () => {
  // The mocked `fetch` doesn't heed the abort signal, so the `isCancelled` check in `finish` has
  // to keep both callbacks silent. The spinner ends nevertheless.
  const request = server.makeGetRequest("/api/x", null, never, never);
  request.cancel();
  await settle();
  expect(request.isLoading).toBe(false);
  server.makeGetRequest("/api/x", null, never, never);
  // Ended while the reply is still on its way. `afterEach` calls the same function again, so it
  // has to bear a second call.
  endConsole();
  await settle();
});

test("only our own service gets the token, and a sign-out still has it", async () => {
  const tokenOf = (call: number) => new Headers(sent.mock.calls[call]![1].headers).get("authorization");
  server.makeGetRequest("/api/x", null, () => {});
  server.makeGetRequest("https://files.test/api/x", null, () => {});
  server.setLogoutCallback(() => runInAction(() => (accountStore.authToken = undefined)));
  // The callback set above clears the token, so the sign-out request must have its headers before
  // the callback runs. That request is call 2, and call 3 goes out without a token.
  server.logout("bored");
  server.makeGetRequest("/api/x", null, () => {});
  expect([0, 1, 2, 3].map(tokenOf)).toEqual(["Bearer secret", null, "Bearer secret", null]);
  expect(sent.mock.calls[2]![1]).toMatchObject({
    keepalive: true,
    body: expect.stringContaining("reason=bored"),
  });
});

test("the browser describes a multipart form itself", () => {
  const form = new FormData();
  // The body is taken by the form, so `item_id` moves into the address. The empty content type
  // removes the header, because only the browser knows the boundary it puts between the parts.
  server.makeUploadRequest("/api/x", form, { item_id: 5 }, { "Content-Type": "" });
  const [address, { headers, body }] = sent.mock.lastCall!;
  expect(address).toMatch(/^\/api\/x\?_tz_offset=-?\d+&item_id=5$/);
  expect(new Headers(headers).has("content-type")).toBe(false);
  expect(body).toBe(form);
});
