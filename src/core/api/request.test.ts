/*
 * Checks what requests put on the wire and how their promises end, with the mock `sent` in place
 * of `fetch`. The tests read address, headers and body from the recorded calls, by number, and
 * steer the outcome through the replies that `sent` hands out. Identity and policy are kept by the
 * modules under test from one test to the next, so both are set anew before each. Where the waits
 * between tries matter, the clock is a fake one that the test moves by hand.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { OutdatedError } from "./api_error";
import { identifyRequests, startVisit } from "./exchange";
import { get, getOnce, post, setRequestPolicy } from "./request";
import { getAsUser, postAsUser } from "./request_as_user";
import { SILENCE_MS } from "./transfer";

const sent = vi.fn<(address: string, init: RequestInit) => Promise<Response>>();
/**
 * Without an argument the envelope has no `response` at all, since JSON leaves out what is
 * undefined.
 */
const ok = (response?: unknown) => Response.json({ status: "OK", response });
/**
 * Comes with HTTP status 200: it is the `error_dict` that turns it into a `BackendError`.
 */
const refused = (error_code: number) =>
  Response.json({ status: "ERROR", error_dict: { error_code, error_title: "No" } });
const lost = new TypeError("Failed to fetch");
const onNoAccess = vi.fn<() => void>();
const onSessionEnd = vi.fn<() => void>();

// The reset also takes away implementations, so the default reply has to be set after it.
// `setRequestPolicy` starts from the empty policy, which drops whatever an earlier test has set.
beforeEach(() => {
  vi.stubGlobal("fetch", sent);
  vi.stubGlobal("navigator", { onLine: true, userAgent: "" });
  for (const mock of [sent, onNoAccess, onSessionEnd]) mock.mockReset();
  sent.mockImplementation(async () => ok({ n: 1 }));
  identifyRequests(() => ({ authToken: "mine", personId: "person.42" }));
  setRequestPolicy({ params: () => ({ _bundle: "kivora.web" }), onNoAccess, onSessionEnd });
});

// Brings back `fetch` and `navigator`, but not the clock: a test with fake timers has to return to
// the real ones itself.
afterEach(() => {
  vi.unstubAllGlobals();
});

const header = (name: string, call = 0) => new Headers(sent.mock.calls[call]![1].headers).get(name);
/**
 * One entry per call, questions about the fate included; null where a call carried no key.
 */
const keys = () => sent.mock.calls.map((_, call) => header("idempotency-key", call));

test("a GET asks in the address, a POST says what to do in its body", async () => {
  expect(await get("/api/x?a=1", { ids: [1, 2], none: undefined })).toEqual({ n: 1 });
  await post("/api/x", { ids: [1, 2], _bundle: "own" });
  await post("/api/x", null, {
    query: { a: 1 },
    body: "zip",
    headers: { "content-type": "application/zip" },
  });
  // Lists are repeated in an address but numbered in a form, where `%5B0%5D` is `[0]`. The
  // caller's `_bundle` replaces that of the policy. With a body of its own, the third request has
  // no form to hold the policy's parameters, so they move into the address.
  expect(sent.mock.calls.map(([address, { method, body }]) => [method, address, body])).toEqual([
    ["GET", "/api/x?a=1&_bundle=kivora.web&ids=1&ids=2", undefined],
    ["POST", "/api/x", "_bundle=own&ids%5B0%5D=1&ids%5B1%5D=2"],
    ["POST", "/api/x?_bundle=kivora.web&a=1", "zip"],
  ]);
  expect(header("authorization")).toBe("Bearer mine");
  expect(header("content-type", 1)).toMatch("x-www-form-urlencoded");
  expect(header("content-type", 2)).toBe("application/zip");
});

// The second path begins with a slash and contains `/api/`, yet a browser reads it as another
// host. The third stays on our host but outside the API. Each is refused before `fetch` is called.
test("only our own service gets the token", async () => {
  for (const path of ["https://elsewhere.test/api/x", "//elsewhere.test/api/", "/files/x"]) {
    await expect(get(path)).rejects.toThrow("only for our own service");
  }
  expect(sent).not.toHaveBeenCalled();
});

test("a deed without anything to answer is still done", async () => {
  sent.mockResolvedValueOnce(ok());
  expect(await post("/api/x")).toEqual({});
});

// The replies are functions because the body of a `Response` can be read just once.
test.each([
  ["a page in place of data", () => new Response("<html>"), { code: -1, suggestedAction: "retry" }],
  ["nothing at all", () => Response.json(null), { code: -1, suggestedAction: "retry" }],
  [
    "a service that is down",
    () => new Response("", { status: 503 }),
    { code: 503, uiTitle: { i18nKey: "common:offlineErrorAlertTitle" } },
  ],
  [
    "a missing record",
    () => new Response("", { status: 404 }),
    { uiTitle: { i18nKey: "common:notFoundErrorTitle" } },
  ],
  ["a refusal", () => refused(705), { code: 705, uiTitle: "No" }],
])("turns %s into an error", async (_, reply, error) => {
  sent.mockImplementation(async () => reply());
  await expect(get("/api/x")).rejects.toMatchObject(error);
  // Even an unusable reply is an answer, so the GET isn't repeated as it would be after a broken
  // connection.
  expect(sent).toHaveBeenCalledTimes(1);
});

const never = () => ok({ fate: "never" });
const notYet = () => ok({ fate: "not yet" });
const noLine = () => Promise.reject(lost);
const busy = () => new Response("", { status: 504 });
const hotel = () => new Response("<html>", { headers: { "content-type": "text/html" } });

// The replies are used up in the order in which requests go out, be it the deed or a question
// about its fate; the number counts the deed alone. In the first row the deed is lost, two
// questions are lost too, the third hears `not yet`, and the deed goes out a second time. In the
// row with three deeds, deed and question take turns until the fate is `never`, and the last 504
// is the outcome.
test.each<[string, (() => Response | Promise<Response>)[], number, object]>([
  ["was lost, and the line with it", [noLine, noLine, noLine, notYet, ok], 2, {}],
  ["a hotel has kept, which wants a sign-in first", [hotel, hotel, notYet, ok], 2, {}],
  ["arrived, but for the answer", [noLine, () => ok({ fate: "done", answer: { n: 7 } })], 1, { n: 7 }],
  ["is still at work", [busy, () => ok({ fate: "at work" }), notYet, () => ok({ n: 8 })], 2, { n: 8 }],
  ["was done so long ago that the answer is forgotten", [noLine, () => refused(709)], 1, { code: 709 }],
  ["gets in no way to a service that answers", [busy, notYet, busy, notYet, busy, never], 3, { code: 504 }],
  ["somebody has ended elsewhere", [noLine, never, () => refused(409)], 2, { code: 409 }],
  ["may no longer be done", [noLine, notYet, () => new Response("", { status: 403 })], 2, { code: 403 }],
  ["is refused at last", [noLine, notYet, () => refused(400)], 2, { code: 400 }],
])("what %s ends once its fate is known", async (_, replies, times, outcome) => {
  vi.useFakeTimers();
  // Otherwise each request would be sent twice at once.
  vi.stubGlobal("navigator", { onLine: false, userAgent: "" });
  sent.mockImplementation(async () => replies.shift()!());
  const end = vi.fn<(outcome: unknown) => void>();
  // Both a reply and an error end up in `end`, so that one expectation serves for either.
  void post("/api/x").then(end, end);
  await vi.advanceTimersByTimeAsync(30_000);
  vi.useRealTimers();
  expect(end).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(outcome));
  expect(sent.mock.calls.filter(([address]) => address === "/api/x")).toHaveLength(times);
  // Deed and questions share one key, by which the service can tell a repeat from a new deed.
  expect(new Set(keys()).size).toBe(1);
  // By then they may be anywhere.
  expect(onNoAccess).not.toHaveBeenCalled();
});

// Three posts are pressed on a dead line, then the person changes, a fourth is pressed, and the
// line comes back.
test("what was pressed on a dead line goes out in that order, in the name of who pressed it", async () => {
  vi.useFakeTimers();
  vi.stubGlobal("navigator", { onLine: false, userAgent: "" });
  let isDead = true;
  const names: string[] = [];
  // A request on the dead line fails before it is noted, and questions about the fate aren't noted
  // either, so `names` holds just the deeds that arrived, in order.
  sent.mockImplementation(async (address, { headers }) => {
    if (isDead) throw lost;
    if (address === "/api/deed/fate") return notYet();
    names.push(`${address} ${new Headers(headers).get("authorization")}`);
    return ok();
  });
  // Errors are turned into values here, or `Promise.all` further down would reject at the first of
  // them.
  const outcomes = ["a", "b", "c"].map((name) => post(`/api/${name}`).catch((error: unknown) => error));
  // With `onlyNow` it gives up while the line is still dead. That `/api/log` is missing from
  // `names` shows that it isn't sent later.
  const report = post("/api/log", null, { onlyNow: true }).catch((error: unknown) => error);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await report).toMatchObject({ code: -1 });
  // From here on `mine` is no longer the current token, but the three that wait must still go out
  // with it.
  startVisit();
  identifyRequests(() => ({ authToken: "next" }));
  outcomes.push(post("/api/d"));
  isDead = false;
  await vi.advanceTimersByTimeAsync(10_000);
  vi.useRealTimers();
  expect(names).toEqual(
    ["/api/a mine", "/api/b mine", "/api/c mine", "/api/d next"].map((name) => name.replace(" ", " Bearer ")),
  );
  // The first three were done, yet whoever pressed them has gone, so their promises end with
  // `OutdatedError` and don't hand the reply to the next person.
  const isOutdated = (await Promise.all(outcomes)).map((outcome) => outcome instanceof OutdatedError);
  expect(isOutdated).toEqual([true, true, true, false]);
});

// The two seconds that pass here stay below the five after which `PlaceInOrder.hold` may let
// others go, so it is the answer `at work` that frees the next post.
test("what is still at work holds up nobody behind it", async () => {
  vi.useFakeTimers();
  vi.stubGlobal("navigator", { onLine: false, userAgent: "" });
  sent.mockImplementation(async (address) => {
    if (address === "/api/import") throw lost;
    return address === "/api/deed/fate" ? ok({ fate: "at work" }) : ok();
  });
  void post("/api/import");
  await vi.advanceTimersByTimeAsync(1000);
  const next = vi.fn<() => void>();
  void post("/api/x").then(next);
  await vi.advanceTimersByTimeAsync(1000);
  vi.useRealTimers();
  expect(next).toHaveBeenCalled();
});

test("a line that hangs ends, but none on which a long reply still comes", async () => {
  vi.useFakeTimers();
  const part = new TextEncoder().encode(" ");
  // Sends one space each time, a millisecond before the silence would count as too long, and never
  // closes. The reply therefore lasts longer than `SILENCE_MS` without ever being silent for that
  // long.
  const slow = new ReadableStream({
    async pull(stream) {
      await new Promise((done) => setTimeout(done, SILENCE_MS - 1));
      stream.enqueue(part);
    },
  });
  sent.mockImplementation(async (_, { signal }) => {
    // `cancel` rejects while a reader holds the stream, which mustn't surface as an unhandled
    // rejection.
    signal!.addEventListener("abort", () => void slow.cancel().catch(() => {}));
    // The call under way is already counted, so the first request gets the slow stream. Later ones
    // settle on abort alone, like a real `fetch` whose server says nothing.
    return sent.mock.calls.length === 1
      ? new Response(slow)
      : new Promise((_done, fail) => signal!.addEventListener("abort", () => fail(signal!.reason)));
  });
  const ends = vi.fn<() => void>();
  const long = new AbortController();
  get("/api/long", null, { signal: long.signal }).catch(ends);
  await vi.advanceTimersByTimeAsync(SILENCE_MS * 3);
  expect(ends).not.toHaveBeenCalled();
  const hanging = get("/api/x").catch((error: unknown) => error);
  await vi.advanceTimersByTimeAsync(SILENCE_MS);
  expect(await hanging).toMatchObject({ code: -1, suggestedAction: "retry" });
  // The long request and the hanging one: what ended through silence wasn't sent again.
  expect(sent).toHaveBeenCalledTimes(2);
  long.abort();
  vi.useRealTimers();
});

// The first call makes two requests, as its first one is lost, and the second call makes the
// third.
test("a GET that sends a mail goes out again under the same key, but a further one is another", async () => {
  sent.mockRejectedValueOnce(lost);
  await getOnce("/api/mail");
  await getOnce("/api/mail");
  const [first, second, third] = keys();
  expect([second === first, third === first]).toEqual([true, false]);
  expect(first).toBeTruthy();
});

test("nothing goes out again while the device is offline, or once nobody waits", async () => {
  sent.mockRejectedValue(lost);
  vi.stubGlobal("navigator", { onLine: false, userAgent: "" });
  await expect(get("/api/x")).rejects.toMatchObject({ code: -1 });
  vi.stubGlobal("navigator", { onLine: true, userAgent: "" });
  await expect(get("/api/x", null, { signal: AbortSignal.abort() })).rejects.toBeInstanceOf(OutdatedError);
  // One for each `get`. The mock ignores the signal and fails both in the same way, so it is the
  // aborted signal that makes the second error an `OutdatedError`.
  expect(sent).toHaveBeenCalledTimes(2);
});

test.each([
  ["a reply", () => ok({ n: 1 })],
  ["the lack of access", () => new Response("", { status: 403 })],
  ["the end of the session", () => refused(610)],
])("%s for an earlier visit reaches nobody", async (_, reply) => {
  sent.mockImplementation(async () => reply());
  const late = get("/api/x");
  const upload = post("/api/x", null, { body: "zip", outlivesAccount: true }).catch(
    (error: unknown) => error,
  );
  // Has to follow both calls without an `await` between, or the replies would still arrive within
  // the visit in which they were asked for.
  startVisit();
  await expect(late).rejects.toBeInstanceOf(OutdatedError);
  expect(await upload).not.toBeInstanceOf(OutdatedError);
  expect(onNoAccess).not.toHaveBeenCalled();
  expect(onSessionEnd).not.toHaveBeenCalled();
});

// First the caller keeps the refusal to itself, then the same refusal reaches the policy, exactly
// once.
test.each([
  [403, () => new Response("", { status: 403 }), onNoAccess],
  [610, () => refused(610), onSessionEnd],
])("the app hears of a refusal with %i, unless that is up to the caller", async (code, reply, react) => {
  sent.mockImplementation(async () => reply());
  await expect(get("/api/x", null, { movesNobody: true })).rejects.toMatchObject({ code });
  expect(react).not.toHaveBeenCalled();
  await expect(get("/api/x")).rejects.toMatchObject({ code });
  expect(react).toHaveBeenCalledTimes(1);
});

test.each([
  ["the person on the device", { a: 1 }, "a=1&class_user_id=person.42&user_id=person.42"],
  ["another one", { user_id: "person.7" }, "class_user_id=person.7&user_id=person.7"],
  ["nobody", { user_id: null, a: 1 }, "a=1"],
])("asks in the name of %s", async (_, params, query) => {
  // Without the policy's `_bundle` the address shows just what `withUser` adds. A `user_id` of
  // null leaves out both names, while a missing one is filled with the current person.
  setRequestPolicy({});
  await getAsUser("/api/x", params);
  await postAsUser("/api/x", params);
  expect(sent.mock.calls.map(([address]) => address)).toEqual([`/api/x?${query}`, `/api/x?${query}`]);
});

// The second reply answers `/api/auth/is_token_valid`. A named user means that the token still
// holds and the first error stands; an empty answer, or a check that itself fails with 500, leads
// to `logout`.
test.each([
  [{ auth_user_id: "person.7" }, "cancel", "common:notAuthorizedErrorTitle"],
  [{}, "logout", "common:requireLoginErrorTitle"],
  [undefined, "logout", "common:requireLoginErrorTitle"],
])("asks about the very token that was refused: %j", async (validity, suggestedAction, i18nKey) => {
  sent
    .mockResolvedValueOnce(new Response("", { status: 403 }))
    .mockResolvedValueOnce(validity ? ok(validity) : new Response("", { status: 500 }));
  const refusal = getAsUser("/api/x", {}, { headers: { authorization: "Bearer of another" } });
  await expect(refusal).rejects.toMatchObject({ code: 403, suggestedAction, uiTitle: { i18nKey } });
  expect(header("authorization", 1)).toBe("Bearer of another");
  expect(onNoAccess).not.toHaveBeenCalled();
});
