import { when } from "mobx";
import { expect, onTestFinished, test, vi } from "vitest";
import { DEMO_CONVERSATIONS } from "../../../service/messaging/demo";
import { addMessage } from "../../../service/messaging/messages";
import { DEMO } from "../../../service/people/demo";
import { SILENCE_MS } from "../../core/api/transfer";
import { startTestPage } from "../../core/store/test_page";

const kivora = await startTestPage();
vi.stubGlobal("window", document.defaultView);
const CONVERSATION = DEMO_CONVERSATIONS.direct;
const MESSAGES = 200;

/** The same numbers at each run. */
function numbersFrom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state * 1_103_515_245 + 12_345) % 2_147_483_648;
    return state / 2_147_483_648;
  };
}
const random = numbersFrom(18);

/** Whatever goes wrong on the way to the service, or on the way back. */
let isLineBad = false;
const { fetch } = globalThis;
vi.stubGlobal("fetch", async (address: string, init?: RequestInit) => {
  const luck = isLineBad ? random() : 1;
  if (luck < 0.1) throw new TypeError("Never arrived");
  const reply = await fetch(address, init);
  if (luck < 0.2) throw new TypeError("The reply got lost");
  return reply;
});
// Sockets take seconds to come back, and up to a minute when a line is cut before it stands. Here they have less time.
// A connection still has its whole ten seconds, of which the service waits three for its greeting, and a request the time
// that a busy machine needs to answer it.
const PATIENCE = [3_000, 10_000, SILENCE_MS];
const { setTimeout: wait } = globalThis;
vi.stubGlobal("setTimeout", (work: () => void, delay = 0, ...rest: never[]) =>
  wait(work, delay >= 2500 && !PATIENCE.includes(delay) ? delay / 100 : delay, ...rest),
);

/** A browser of their own. */
async function startPage(personId: string) {
  vi.resetModules();
  const { openAccount } = await import("../../core/account/open_account");
  const { messagingGraphqlClient } = await import("../../core/api/messaging_graphql_client");
  const { conversations } = await import("./conversations");
  const { loadConversations, openConversation } = await import("./on_show");
  const loading = await import("./conversation_loading");
  const { sendMessage } = await import("./sending");
  await openAccount({ personId, authToken: kivora.as(personId).token });
  // Or it would still catch up while the next test counts who does.
  onTestFinished(() => messagingGraphqlClient.close());
  await loadConversations();
  openConversation(CONVERSATION);
  await when(() => conversations.connection !== undefined);
  const conversation = conversations.of(CONVERSATION);
  return {
    conversation,
    messagingGraphqlClient,
    send: (content: string) => sendMessage(CONVERSATION, content),
    cut: () => messagingGraphqlClient.reconnect(),
    /** What stands there in the end, once everything has gone that waits. */
    async read(): Promise<string[]> {
      while (conversation.pendingMessages.length) {
        await conversation.pendingMessages[0]!.requestState.retry?.();
        await when(() => !conversation.pendingMessages.some(({ requestState }) => requestState.isLoading));
      }
      await when(() => conversations.connection !== undefined && !conversation.requests.of("load").isLoading);
      while (await loading.loadMoreConversation(CONVERSATION));
      return conversation.messages.map(({ message }) => message.content).reverse();
    },
  };
}

test("200 messages arrive once and in order on both sides, however often the line is cut", async () => {
  const pages = [await startPage(DEMO.teacher), await startPage(DEMO.family)];
  isLineBad = true;
  const sent: Promise<void>[] = [];
  for (let number = 0; number < MESSAGES; number++) {
    const sender = Number(random() < 0.5);
    sent.push(pages[sender]!.send(`${sender} ${String(number).padStart(3, "0")}`));
    if (random() < 0.05) pages[Number(random() < 0.5)]!.cut();
    await new Promise((done) => setTimeout(done, random() * 20));
  }
  await Promise.all(sent);
  isLineBad = false;
  const isSame = async () => String(await pages[0]!.read()) === String(await pages[1]!.read());
  await expect.poll(isSame).toBe(true);
  const own = (await pages[0]!.read()).filter((content) => /^[01] \d{3}$/.test(content));
  expect(own).toHaveLength(MESSAGES);
  for (const sender of "01") {
    const theirs = own.filter((content) => content.startsWith(sender));
    expect(theirs).toEqual(theirs.toSorted());
  }
});

test("who comes back is brought up to date once, as soon as they look", async () => {
  const { conversation, messagingGraphqlClient, cut } = await startPage(DEMO.teacher);
  const asked = vi.spyOn(globalThis, "fetch");
  const countRefreshes = () =>
    asked.mock.calls.filter(([, init]) => String(init?.body as string).includes("query newConversations"))
      .length;
  const visibility = vi.spyOn(document, "visibilityState", "get").mockReturnValue("hidden");
  cut();
  await when(() => !messagingGraphqlClient.isConnected);
  await when(() => messagingGraphqlClient.isConnected);
  // The subscriptions follow the connection: once one of these is heard, they stand.
  const hello = { conversationId: CONVERSATION, authorId: DEMO.family, content: "Hello?" };
  const hear = () => {
    addMessage(kivora.service, hello);
    return conversation.messages[0]?.message.content;
  };
  await expect.poll(hear).toBe("Hello?");
  expect(countRefreshes()).toBe(0);
  visibility.mockRestore();
  document.dispatchEvent(new window.Event("visibilitychange"));
  await expect.poll(countRefreshes).toBe(1);
  document.dispatchEvent(new window.Event("visibilitychange"));
  expect(countRefreshes()).toBe(1);
});
