/*
 * Checks the `get` and `post` of `rest_client`, and `gqlPost`, with the mock `sent` in place of
 * `fetch`. Unlike the functions of `request`, these don't reject in the failures tried here: they
 * resolve to an object with either `result` or `error`, so the tests await the call and look into
 * what it gave. Each test sets the replies first, then makes the call, and reads address and
 * headers from the recorded calls.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { identifyRequests } from "./exchange";
import { gqlPost, toGqlAlias } from "./gql_post";
import { get, post } from "./rest_client";

const sent = vi.fn<(address: string, settings: RequestInit) => Promise<Response>>();
const ok = (response: unknown) => Response.json({ status: "OK", response });

// `console.error` is silenced because many tests here provoke failures. The default reply is set
// after the reset, which would otherwise remove it.
beforeEach(() => {
  vi.stubGlobal("fetch", sent);
  vi.spyOn(console, "error").mockImplementation(() => {});
  sent.mockReset().mockImplementation(async () => ok({ n: 1 }));
  identifyRequests(() => ({ authToken: "mine", personId: "person.42" }));
});

// Stubbed globals and spies are undone separately: the first call brings back `fetch`, the second
// `console.error`.
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const header = (name: string, call = 0) => new Headers(sent.mock.calls[call]![1].headers).get(name);

// Here null is sent as the word `null` and undefined is left out, except for `user_id`, where null
// means nobody and drops both names. An object with `params` in it is taken as options, not as
// parameters, as the last row shows.
test.each([
  [
    "for whoever is signed in",
    { a: 1, b: undefined, c: null },
    "a=1&c=null&class_user_id=person.42&user_id=person.42",
  ],
  ["for another person", { user_id: "person.7" }, "class_user_id=person.7&user_id=person.7"],
  ["for nobody", { user_id: null, text: "a b&c" }, "text=a+b%26c"],
  ["with whole options", { params: { a: 1, user_id: null } }, "a=1"],
])("asks %s", async (_, options, query) => {
  expect(await get("/api/x", options)).toEqual({ result: { n: 1 } });
  expect(sent.mock.calls[0]![0]).toBe(`/api/x?${query}`);
  expect(header("authorization")).toBe("Bearer mine");
  expect(header("content-type")).toMatch("application/json");
});

// `fetch` derives the type from such a body itself, and for multipart forms also the boundary,
// which a header set by hand would lack. The body must get there as the same object, not as a
// copy.
test("leaves the description of forms to the browser", async () => {
  const body = new URLSearchParams({ name: "Felix" });
  await post("/api/x", { body });
  expect(sent.mock.calls[0]![1].body).toBe(body);
  expect(header("content-type")).toBeNull();
});

// The refusal comes as an `error` in the result, before `fetch` is called. The second path looks
// like one of ours but names another host.
test("never takes the token to another address", async () => {
  for (const path of ["https://elsewhere.test/api/x", "//elsewhere.test/api/", "/files/x"]) {
    expect((await get(path)).error?.message).toMatch("use fetch instead of api");
  }
  expect(sent).not.toHaveBeenCalled();
});

test("tries once more when the connection breaks, but not when the service has answered", async () => {
  sent.mockRejectedValueOnce(new TypeError("Failed to fetch"));
  expect((await post("/api/x")).result).toEqual({ n: 1 });

  // The reset also sets the count back to zero, so the two calls below are the first try and its
  // single repeat.
  sent.mockReset().mockRejectedValue(new TypeError("Failed to fetch"));
  expect((await post("/api/x")).error).toMatchObject({ code: -1, suggestedAction: "retry" });
  expect(sent).toHaveBeenCalledTimes(2);

  // A 500 also suggests `retry`, but that is left to the person: the service has answered and may
  // have done the work.
  sent.mockReset().mockResolvedValue(new Response("", { status: 500, statusText: "Oops" }));
  expect((await post("/api/x")).error).toMatchObject({ code: 500, suggestedAction: "retry" });
  expect(sent).toHaveBeenCalledTimes(1);
});

// Each `Response` is made once, with the table, which is enough because its one test reads the
// body a single time. The last two rows have HTTP status 200 and fail through their envelope: 611
// leads to `logout`, 705 to `cancel`, both in the service's own words.
test.each([
  ["a page in place of data", new Response("<html>"), { code: -1, suggestedAction: "retry" }],
  ["nothing at all", Response.json(null), { code: -1, suggestedAction: "retry" }],
  [
    "a missing record",
    new Response("", { status: 404 }),
    { uiTitle: { i18nKey: "common:notFoundErrorTitle" } },
  ],
  [
    "a service that is down",
    new Response("", { status: 503 }),
    { uiTitle: { i18nKey: "common:offlineErrorAlertTitle" } },
  ],
  [
    "an invalid session",
    Response.json({ status: "ERROR", error_dict: { error_code: 611, error_title: "Bye" } }),
    { code: 611, suggestedAction: "logout", uiTitle: "Bye" },
  ],
  [
    "a refusal in the service's words",
    Response.json({
      status: "ERROR",
      error_dict: { error_code: 705, error_title: "Full", error_message: "Too many" },
    }),
    { code: 705, suggestedAction: "cancel", uiTitle: "Full", uiMessage: "Too many" },
  ],
])("turns %s into an error with words", async (_, response, error) => {
  sent.mockResolvedValue(response);
  expect((await get("/api/x")).error).toMatchObject(error);
});

test.each([
  [{ auth_user_id: "person.7" }, "cancel", "common:notAuthorizedErrorTitle"],
  [{}, "logout", "common:requireLoginErrorTitle"],
])("asks about the very token that was refused: %j", async (validity, suggestedAction, i18nKey) => {
  // The first reply refuses the request, the second says whether its token still holds.
  sent.mockResolvedValueOnce(new Response("", { status: 403 })).mockResolvedValueOnce(ok(validity));
  const { error } = await get("/api/x", { customHeaders: { Authorization: "Bearer of another account" } });
  expect(error).toMatchObject({ code: 403, suggestedAction, uiTitle: { i18nKey } });
  // Call 1 is the question about the token. It carries the caller's header, not `Bearer mine`, or
  // the answer would be about the wrong account.
  expect(header("authorization", 1)).toBe("Bearer of another account");
});

// These replies have no envelope with a `status`. Of `{ a: 1, b: 2 }` the result is 1, and
// `errors` count even where data came along. In a typed error `__typename` goes with the suggested
// action, `errorCode` with the words, and `debugMessage` is filled into them; a code without
// words, such as `Slowly`, gets the generic title.
test.each([
  ["the first field", { data: { a: 1, b: 2 } }, { result: 1 }],
  [
    "a request that fails",
    { data: { a: 1 }, errors: [{ message: "No" }] },
    { error: { suggestedAction: "retry" } },
  ],
  ["no data", { data: {} }, { error: { code: -1 } }],
  [
    "a typed error with words of its own",
    { data: { a: { __typename: "InvalidArgument", errorCode: "TooManyRecipients", debugMessage: "51" } } },
    {
      error: {
        suggestedAction: "edit",
        uiTitle: { i18nKey: "common:errors.TooManyRecipients.title" },
        uiMessage: { i18nKey: "common:errors.TooManyRecipients.message", values: { error: "51" } },
      },
    },
  ],
  [
    "a typed error without words",
    { data: { a: { __typename: "TooManyRequests", errorCode: "Slowly" } } },
    { error: { suggestedAction: "retry", uiTitle: { i18nKey: "common:genericErrorTitle" } } },
  ],
])("reads %s from a GraphQL reply", async (_, reply, expected) => {
  sent.mockResolvedValue(Response.json(reply));
  expect(await gqlPost({ query: "{ a }" })).toMatchObject(expected);
  expect(sent.mock.calls[0]![0]).toBe("/kv2_gql?");
  expect(header("classCodeStudentId")).toBe("person.42");
});

// A GraphQL name may hold letters, digits and underscores, so the dot is dropped and each hyphen
// becomes an underscore.
test("makes aliases of ids", () => {
  expect(toGqlAlias("conv.a-b-c")).toBe("conva_b_c");
});
