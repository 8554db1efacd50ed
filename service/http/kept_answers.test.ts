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
  let number = 0;
  const deed = vi.fn<() => unknown>().mockImplementation(() => ({ number: ++number }));
  const app = new Hono();
  const api = new Api(app, service);
  app.onError((_, context) => context.text("Something went wrong.", 500));
  api.post("/api/deed", anyone, deed);
  api.repeatable("/api/setting", anyone, deed);
  api.get("/api/mail", anyone, deed);
  const send = async (key?: string, { token = "", path = "/api/deed", method = "POST" } = {}) => {
    const headers = { ...(key && { "idempotency-key": key }), ...(token && { authorization: token }) };
    const device = { incoming: { socket: {} } };
    const reply = await app.request(path, { method, headers }, device);
    return reply.ok ? ((await reply.json()) as { response?: unknown }).response : reply.status;
  };
  return { deed, send };
}

test("whoever sends the same again, even at once, gets the answer of the one deed", async () => {
  const { deed, send } = makeDeed();
  let finish = (_answer: object) => {};
  deed.mockReturnValueOnce(new Promise((resolve) => (finish = resolve)));
  const both = [send("a"), send("a")];
  await expect.poll(() => deed).toHaveBeenCalledOnce();
  const answer = { text: "é".repeat(300_000) };
  finish(answer);
  expect(await Promise.all([...both, send("a")])).toEqual([answer, answer, answer]);
  expect(deed).toHaveBeenCalledTimes(1);
  expect(await Promise.all([send("b"), send(), send()])).toEqual([
    { number: 1 },
    { number: 2 },
    { number: 3 },
  ]);
});

test("the same key of somebody else, or for something else, is another deed", async () => {
  const { send } = makeDeed();
  const others = [{ token: "Bearer one" }, { token: "Bearer other" }, { path: "/api/setting" }];
  const answers = await Promise.all([send("c"), ...others.map((other) => send("c", other))]);
  expect(answers).toEqual([1, 2, 3, 4].map((number) => ({ number })));
  const prove = (proof: string) => send("d", { path: `/api/deed?item=1&g_recaptcha_response=${proof}` });
  expect(await prove("first")).toEqual(await prove("second"));
});

test.each([
  ["refused", new ServiceError(400, "No"), undefined],
  ["without access", new NoAccess(), 403],
  ["broken", new Error("Oh"), 500],
])("what was %s is tried anew, also by whoever was waiting", async (name, failure, outcome) => {
  const { deed, send } = makeDeed();
  deed.mockRejectedValueOnce(failure);
  expect(await Promise.all([send(name), send(name), send(name)])).toEqual([
    outcome,
    { number: 1 },
    { number: 1 },
  ]);
});

test("what only sets something is done every time", async () => {
  const { send } = makeDeed();
  expect(await send("d", { path: "/api/setting" })).toEqual({ number: 1 });
  expect(await send("d", { path: "/api/setting" })).toEqual({ number: 2 });
});

test("a GET that does something is done once for each key, and others every time", async () => {
  const { send } = makeDeed();
  const ask = (key?: string) => send(key, { path: "/api/mail", method: "GET" });
  const answers = [await ask("m"), await ask("m"), await ask(), await ask()];
  expect(answers).toEqual([1, 1, 2, 3].map((number) => ({ number })));
});

test("answers are kept for a day, and nobody can read them in the database", async () => {
  const { deed, send } = makeDeed();
  deed.mockReturnValueOnce({ token: "secret" });
  await send("e");
  const rows = () => service.db.all<{ answer: string }>("SELECT answer FROM kept_answer");
  expect(JSON.stringify(rows())).not.toMatch(/secret|Bearer/);
  const now = vi.spyOn(service, "now").mockReturnValue(Date.now() / 1000 + 25 * 3600);
  expect(await send("e")).toEqual({ number: 1 });
  now.mockRestore();
  expect(rows()).toHaveLength(1);
});

test("GraphQL keeps its word, too", async () => {
  const teacher = kivora.as(DEMO.teacher);
  const count = async (key: string) => {
    const reply = await teacher.fetch("/kv2_gql", {
      method: "POST",
      headers: { "content-type": "application/json", "idempotency-key": key },
      body: JSON.stringify({
        query: '{ getCount(input: {field: "total"}) { ... on CountPayload { count } } }',
      }),
    });
    return ((await reply.json()) as { data: { getCount: { count: number } } }).data.getCount.count;
  };
  const before = await count("f");
  addMessage(service, { conversationId: "conv.bean-plants", authorId: DEMO.family, content: "Hello!" });
  expect([await count("f"), await count("g")]).toEqual([before, before + 1]);
});
