/*
 * Checks that a request repeated under the same idempotency key does its work once, and what
 * becomes of the kept answers as time passes or space runs short. Each test that calls makeDeed
 * gets an app, a mock and a counter of its own, but all share one service with one kept_answer
 * table. A key used in one test is therefore still known in the next, so tests need keys of their
 * own or must clear the table first.
 */
import { Hono } from "hono";
import { expect, test, vi } from "vitest";
import { anyone } from "../rights";
import { addMessage } from "../messaging/messages";
import { DEMO } from "../people/demo";
import { startTestService } from "../test_service";
import { Api } from "./api";
import { NoAccess, ServiceError } from "./errors";

const kivora = await startTestService();
const { service } = kivora;

/** An address of its own, which notes every deed. */
function makeDeed() {
  // Counts runs of the default implementation alone. A deed replaced by one of the mock's "Once"
  // values leaves the number as it was, so the next ordinary run still answers 1.
  let number = 0;
  const deed = vi.fn<() => unknown>().mockImplementation(() => ({ number: ++number }));
  const app = new Hono();
  const api = new Api(app, service);
  app.onError((_, context) => context.text("Something went wrong.", 500));
  api.post("/api/deed", anyone, deed);
  api.tellFates("/api/fate", anyone);
  api.getOnce("/api/mail", anyone, deed);
  api.get("/api/list", anyone, deed);
  const send = async (
    key?: string,
    { token = "", path = "/api/deed", method = "POST", destroyed = false } = {},
  ) => {
    // Without a key or token the header is left out altogether, since spreading undefined or an
    // empty text adds nothing.
    const headers = { ...(key && { "idempotency-key": key }), ...(token && { authorization: token }) };
    const device = { incoming: { socket: { destroyed } } };
    const reply = await app.request(path, { method, headers }, device);
    // A refusal arrives here as undefined: its reply is ok but has no `response`. Missing access
    // and breakdowns show as their status, 403 or 500.
    return reply.ok ? ((await reply.json()) as { response?: unknown }).response : reply.status;
  };
  return { deed, send };
}

test("whoever sends the same again, even at once, gets the answer of the one deed", async () => {
  const { deed, send } = makeDeed();
  let finish = (_answer: object) => {};
  // The promise hands over its resolver at once, so `finish` works before the first request is
  // sent, and the deed stays pending until the test calls it.
  deed.mockReturnValueOnce(new Promise((resolve) => (finish = resolve)));
  const both = [send("a"), send("a")];
  await expect.poll(() => deed).toHaveBeenCalledOnce();
  // Each "é" takes two bytes in UTF-8, so an answer cut or counted by the wrong unit would not
  // come back equal.
  const answer = { text: "é".repeat(300_000) };
  finish(answer);
  expect(await Promise.all([...both, send("a")])).toEqual([answer, answer, answer]);
  expect(deed).toHaveBeenCalledTimes(1);
  // A new key runs the deed, and so does each request without a key: nothing links the two keyless
  // ones.
  expect(await Promise.all([send("b"), send(), send()])).toEqual([
    { number: 1 },
    { number: 2 },
    { number: 3 },
  ]);
});

test.each([
  ["refused", new ServiceError(400, "No"), undefined],
  ["without access", new NoAccess(), 403],
  ["broken", new Error("Oh"), 500],
])("what was %s is tried anew, also by whoever was waiting", async (name, failure, outcome) => {
  const { deed, send } = makeDeed();
  deed.mockRejectedValueOnce(failure);
  // The first request takes the failure, and both waiting ones wake. One of them runs the deed and
  // gets 1; the other finds the key running again, waits once more and gets the kept answer.
  // Without that second look the last would be 2.
  expect(await Promise.all([send(name), send(name), send(name)])).toEqual([
    outcome,
    { number: 1 },
    { number: 1 },
  ]);
});

test.each([
  ["done", 1, { fate: "done", answer: { number: 1 } }, { number: 1 }],
  ["refused", 1, { fate: "never" }, undefined],
  ["lost on its way", 0, { fate: "never" }, undefined],
])("the fate of what was %s holds for good", async (outcome, times, fate, later) => {
  const { deed, send } = makeDeed();
  // The test before has already kept an answer under the plain key "refused", which would be found
  // here.
  const key = `once ${outcome}`;
  if (outcome === "refused") deed.mockRejectedValueOnce(new ServiceError(400, "No"));
  for (let time = 0; time < times; time++) await send(key);
  const ask = () => send(key, { path: "/api/fate" });
  // Asking for the fate is itself a deed: where nothing was kept, it stores that the key will not
  // be done, so the send that follows is refused without running.
  expect([await ask(), await send(key), await ask()]).toEqual([fate, later, fate]);
  expect(deed).toHaveBeenCalledTimes(times);
});

test("what is still at work has no fate yet, and a crash leaves nothing half done", async () => {
  const { deed, send } = makeDeed();
  let finish = (_answer: object) => {};
  deed.mockReturnValueOnce(new Promise((resolve) => (finish = resolve)));
  const ask = (key: string) => send(key, { path: "/api/fate" });
  const answer = send("slow");
  await expect.poll(() => deed).toHaveBeenCalledOnce();
  expect(await ask("slow")).toEqual({ fate: "at work" });
  finish({});
  await answer;
  expect(await ask("slow")).toEqual({ fate: "done", answer: {} });
  const { db } = service;
  const names = () => db.column("SELECT first_name FROM person WHERE person_id = @id", { id: DEMO.teacher });
  const before = names();
  // This throws synchronously, within the transaction, so the changed name is rolled back and no
  // answer is stored. A deed that returned a promise would have left the transaction before it
  // failed.
  deed.mockImplementationOnce(() => {
    db.change("person", { person_id: DEMO.teacher, first_name: "Half" });
    throw new Error("Oh");
  });
  expect([await send("half"), names(), await ask("half")]).toEqual([500, before, { fate: "never" }]);
});

test("a GET that does something is done once for each key, and others every time", async () => {
  const { send } = makeDeed();
  const ask = (key?: string, path = "/api/mail") => send(key, { path, method: "GET" });
  expect([await ask("m"), await ask("m"), await ask()]).toEqual([
    { number: 1 },
    { number: 1 },
    { number: 2 },
  ]);
  // The key "m" has a kept answer by now, yet a plain `get` pays no heed to it and runs the deed
  // twice more.
  expect([await ask("m", "/api/list"), await ask("m", "/api/list")]).toEqual([{ number: 3 }, { number: 4 }]);
});

test("who has gone gets no answers, but what they have sent is done", async () => {
  const { deed, send } = makeDeed();
  // The destroyed socket stands for a client that has hung up. A plain GET is then skipped, while
  // the POST below still runs.
  await send(undefined, { path: "/api/list", method: "GET", destroyed: true });
  expect(deed).not.toHaveBeenCalled();
  await send(undefined, { destroyed: true });
  expect(deed).toHaveBeenCalledOnce();
});

test("answers are kept for a day, that it was done for months, and nobody can read them in the database", async () => {
  const { deed, send } = makeDeed();
  deed.mockReturnValueOnce({ token: "secret" });
  await send("e");
  const rows = () => service.db.all<{ answer: string }>("SELECT answer FROM kept_answer");
  expect(JSON.stringify(rows())).not.toMatch(/secret|Bearer/);
  const now = vi.spyOn(service, "now");
  // The service counts in seconds. KeptAnswers reads `now` from the service at each call, so the
  // spy takes effect in the instance that exists already.
  const pass = (days: number) => now.mockReturnValue(Date.now() / 1000 + days * 24 * 3600);
  pass(3);
  await send("f");
  // A refusal, with words.
  expect(await send("e")).toBeUndefined();
  // Three days are more than the one day for answers: keeping "f" has emptied "e", whose row stays
  // to tell that it was done.
  expect(rows().filter(({ answer }) => answer)).toHaveLength(1);
  pass(200);
  // After 200 days, more than the 180 for deeds, "e" is unknown and runs again. It gets 2, since
  // "f" was 1 and the first "e" had a set answer.
  expect(await send("e")).toEqual({ number: 2 });
  now.mockRestore();
  // Keeping "e" anew deleted the rows older than 180 days, among them "f", which is 197 days old
  // by then.
  expect(rows()).toHaveLength(1);
});

test("nobody fills the disk with answers, but what was done is known to be done", async () => {
  const { deed, send } = makeDeed();
  const count = () => service.db.count("SELECT count(*) FROM kept_answer WHERE answer <> ''");
  // Rows of earlier tests would be counted too, and the last of them is dated 200 days ahead.
  service.db.run("DELETE FROM kept_answer");
  for (let number = 0; number < 210; number++) await send(`many ${number}`);
  expect(count()).toBe(200);
  deed.mockReturnValue({ text: "x".repeat(8_000_000) });
  for (const key of ["large", "larger", "largest"]) await send(key);
  // The newest answer is kept whatever its size. Two of these, once sealed, exceed the 20,000,000
  // bytes for one asker, so each new one empties the one before, and the small ones with it.
  expect(count()).toBe(1);
  expect(await send("largest")).toHaveProperty("text");
  // A refusal, with words.
  expect([await send("large"), await send("large", { path: "/api/fate" })]).toEqual([undefined, undefined]);
  // 210 small and 3 large: the repeated sends and the question after the fate ran nothing.
  expect(deed).toHaveBeenCalledTimes(213);
});

test("GraphQL does a change once, and answers a question anew", async () => {
  const teacher = kivora.as(DEMO.teacher);
  const send = async (query: string) => {
    // The key is made from the query, so the same text sent twice counts as the same request.
    const headers = { "content-type": "application/json", "idempotency-key": btoa(query) };
    const body = JSON.stringify({ query });
    const reply = await teacher.fetch("/kv2_gql", { method: "POST", headers, body });
    return JSON.stringify(await reply.json());
  };
  const ask = () => send('{ getCount(input: {field: "total"}) { ... on CountPayload { count } } }');
  const rename = (label: string) =>
    send(`mutation { updateConversationLabel(input: {conversationId: "conv.bean-plants", label: "${label}"}) {
      __typename } }`);
  const before = await ask();
  addMessage(service, { conversationId: "conv.bean-plants", authorId: DEMO.family, content: "Hello!" });
  expect(await ask()).not.toBe(before);
  // The third rename repeats the key of the first and is not carried out, so "Peas" stays. Were it
  // done again, the label would be "Beans".
  for (const name of ["Beans", "Peas", "Beans"]) await rename(name);
  const { label } = service.db.get<{ label: string }>(
    "SELECT label FROM conversation WHERE conversation_id = 'conv.bean-plants'",
  )!;
  expect(label).toBe("Peas");
  const headers = { "idempotency-key": btoa("never sent") };
  const fate = await teacher.fetch("/api/deed/fate", { method: "POST", headers });
  expect(await fate.json()).toMatchObject({ response: { fate: "never" } });
  // Asking for the fate has settled it: the request that comes after all is turned away with 409,
  // before its empty body matters.
  expect((await teacher.fetch("/kv2_gql", { method: "POST", headers, body: "{}" })).status).toBe(409);
});
