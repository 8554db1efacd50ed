import { when } from "mobx";
import { beforeAll, expect, test } from "vitest";
import { addMessage } from "../../../service/messaging/messages";
import { DEMO_CONVERSATIONS } from "../../../service/messaging/demo";
import { DEMO } from "../../../service/school/demo";
import { startTestConsole } from "../../console/test_console";

const { kivora } = await startTestConsole();
const { accountStore } = await import("../../core/account/account_store");
const { conversations } = await import("./conversations");
const { loadConversations, loadMoreConversations } = await import("./list_loading");
const { loadConversation, loadMoreConversation, openConversation } = await import("./conversation_loading");
const { sendMessage } = await import("./sending");

const { service } = kivora;
const DIRECT = DEMO_CONVERSATIONS.direct;

beforeAll(() => accountStore.login({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token }));

const contents = (id: string) => conversations.of(id).messages.map(({ message }) => message.content);

test("the list loads page by page, a conversation with its messages", async () => {
  await loadConversations();
  expect(conversations.listRequest.error).toBeUndefined();
  expect(conversations.list).toHaveLength(15);
  expect(conversations.person?.canInitiateConversations).toBe(true);
  await loadMoreConversations();
  expect(conversations.list).toHaveLength(30);
  const dates = conversations.list.map(({ lastUpdated }) => lastUpdated ?? "");
  expect(dates).toEqual(dates.toSorted().reverse());

  const teachers = conversations.of(DEMO_CONVERSATIONS.teachers);
  expect(teachers.isLoaded).toBe(false);
  await loadConversation(teachers.id);
  expect(teachers.isLoaded).toBe(true);
  expect(teachers.messages).toHaveLength(20);
  await loadMoreConversation(teachers.id);
  expect(teachers.messages).toHaveLength(40);
  const ids = teachers.messages.map(({ message }) => message.id);
  expect(ids).toEqual(ids.toSorted().reverse());
});

test("messages arrive live, once, on both sides", async () => {
  const close = openConversation(DIRECT);
  await when(
    () => conversations.connection !== undefined && !conversations.of(DIRECT).requests.of("load").isLoading,
  );
  addMessage(service, { conversationId: DIRECT, authorId: DEMO.family, content: "Is he awake?" });
  await when(() => contents(DIRECT)[0] === "Is he awake?");
  expect(conversations.of(DIRECT).readStatus?.unreadCount).toBeGreaterThan(0);

  await Promise.all([sendMessage(DIRECT, "Yes!"), sendMessage(DIRECT, "And counting beans.")]);
  expect(contents(DIRECT).slice(0, 3)).toEqual(["And counting beans.", "Yes!", "Is he awake?"]);
  expect(conversations.of(DIRECT).pendingMessages).toEqual([]);
  expect(conversations.of(DIRECT).readStatus?.unreadCount).toBe(0);
  expect(conversations.list[0]?.id).toBe(DIRECT);
  close();
});
