// @vitest-environment jsdom
import { expect, test } from "vitest";
import type { ConversationRecord, Message } from "../graphql/records";
import { Conversation } from "./conversation";

/**
 * Ids are compared as strings, so the padding makes them sort like the numbers; without it
 * "msg.10" would come before "msg.9".
 */
const idOf = (number: number) => `msg.${String(number).padStart(4, "0")}`;
const makeMessage = (number: number): Message => ({
  id: idOf(number),
  content: String(number),
  authorId: "person.a",
  createDate: `2026-01-01T00:00:00.${String(number).padStart(3, "0")}`,
});

/** Messages from the newest to the oldest. */
const page = (newest: number, oldest: number): ConversationRecord => ({
  id: "conv.a",
  lastUpdated: makeMessage(newest).createDate,
  permissions: { canAccessInfoDrawer: true },
  messagesConnection: {
    edges: Array.from({ length: newest - oldest + 1 }, (_, index) => ({
      message: makeMessage(newest - index),
    })),
    pageInfo: { endCursor: String(oldest), hasNextPage: oldest > 1 },
  },
});

const numbers = ({ messages }: Conversation) => messages.map(({ message }) => Number(message.content));

test("messages that are loaded again join those that are here, unless some between them are missing", () => {
  const conversation = new Conversation("conv.a");
  conversation.takePreview(page(3, 3));
  // Nothing is known to be complete yet, and the page ends at 6, so 4 and 5 may be missing.
  // Message 3 is dropped rather than shown next to a gap.
  conversation.takeWhole(page(10, 6), 1);
  expect(numbers(conversation)).toEqual([10, 9, 8, 7, 6]);
  conversation.takeOlderMessages(page(5, 1));
  // It comes over connection 1, the one of the load, so the messages now count as complete up to
  // 11 instead of 10.
  conversation.addMessage(makeMessage(11), false, 1);

  // The connection was lost, and 12 with it.
  conversation.addMessage(makeMessage(13), false, 2);
  // Message 13 came over another connection and left the complete part ending at 11. This page
  // reaches down to 9, so it overlaps that part, brings 12, and 8 to 1 can stay.
  conversation.takeWhole(page(13, 9), 2);
  expect(numbers(conversation)).toEqual([13, 12, 11, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1]);
  // What is held goes further back than the page, so its cursor is kept; the page's own, 9, would
  // load 8 to 1 again.
  expect(conversation.messagesConnection?.pageInfo?.endCursor).toBe("1");

  // This time too many to tell.
  conversation.addMessage(makeMessage(30), false, 3);
  // The page ends at 26, above 13, where the complete part ends. Only messages newer than 30 would
  // be kept, and there are none.
  conversation.takeWhole(page(30, 26), 3);
  expect(numbers(conversation)).toEqual([30, 29, 28, 27, 26]);
  expect(conversation.messagesConnection?.pageInfo?.endCursor).toBe("26");
});

test("a message counts once, and a reply that is older than it takes nothing back", () => {
  const conversation = new Conversation("conv.a");
  conversation.takeWhole({ ...page(5, 1), messageCount: 5, readStatus: { unreadCount: 0 } }, 1);
  const late = { ...page(5, 1), messageCount: 5, readStatus: { unreadCount: 0 } };
  conversation.addMessage(makeMessage(6), false, 1);
  conversation.addMessage(makeMessage(6), false, 1);
  // Its `lastUpdated` is that of message 5, before 6, so its count of 5 and its unread count of 0
  // are ignored.
  conversation.takePreview(late);
  expect(conversation).toMatchObject({ messageCount: 6, readStatus: { unreadCount: 1 } });
  conversation.addMessage(makeMessage(7), true, 1);
  expect(conversation.readStatus).toEqual({ unreadCount: 0, lastSeenMessageId: idOf(7) });
});

test("lists and changes don't make a conversation look as if it were here as a whole", () => {
  const conversation = new Conversation("conv.a");
  // As nothing is loaded yet, `canAccessInfoDrawer` is taken out of the change, while `canReply`
  // stays and is still there in the merged permissions below.
  conversation.takeChange({ permissions: { canAccessInfoDrawer: true, canReply: true } });
  expect(conversation.isLoaded).toBe(false);
  conversation.takeWhole(page(2, 1));
  conversation.takePreview({ id: "conv.a", permissions: { canUpdateReadStatus: true } });
  expect(conversation.isLoaded).toBe(true);
  expect(conversation.permissions).toEqual({
    canAccessInfoDrawer: true,
    canReply: true,
    canUpdateReadStatus: true,
  });
});

test("pages of people stay when the first comes again, but not after somebody has come or gone", () => {
  const person = (id: string, more = {}) => ({ personId: id, person: { id, displayName: id, ...more } });
  const people = (hasNextPage: boolean, ...edges: ReturnType<typeof person>[]) => ({
    peopleConnection: { edges, pageInfo: { hasNextPage, endCursor: edges.at(-1)?.personId } },
  });
  const conversation = new Conversation("conv.a");
  conversation.takeWhole({
    ...page(1, 1),
    ...people(true, person("a", { canBlockUser: true }), person("b")),
  });
  conversation.takePage({ id: "conv.a", ...people(false, person("c")) });
  // The first page comes again without `canBlockUser` and with `hasNextPage` true; neither may
  // undo what the fuller load and the second page brought.
  conversation.takePreview({ id: "conv.a", ...people(true, person("a"), person("b")) });
  expect(conversation.peopleConnection?.edges.map(({ personId }) => personId)).toEqual(["a", "b", "c"]);
  expect(conversation.peopleConnection?.pageInfo?.hasNextPage).toBe(false);
  expect(conversation.peopleConnection?.edges[0]?.person.canBlockUser).toBe(true);
  // A change replaces the pages instead of joining them, or "a" would remain.
  conversation.takeChange(people(true, person("b"), person("c")));
  expect(conversation.peopleConnection?.edges.map(({ personId }) => personId)).toEqual(["b", "c"]);
});
