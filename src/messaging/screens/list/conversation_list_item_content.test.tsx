/*
 * Renders the snippet of a conversation's row to plain markup and looks in it for the words
 * expected when a message is scheduled, with the strings loaded beforehand.
 */
import { renderToStaticMarkup } from "react-dom/server";
import { beforeAll, expect, test } from "vitest";
import { loadi18nNamespaces } from "../../../strings";
import { snippetOf } from "./conversation_list_item_content";

beforeAll(() => loadi18nNamespaces());

const scheduledMessage = { id: "smsg.1", content: "Bring boots", scheduledTime: "2027-03-01T08:00:00" };
const message = {
  id: "msg.1",
  content: "Good morning",
  authorId: "person.2",
  createDate: "2027-02-01T08:00:00",
};

// Being archived doesn't decide alone: with a last message the row shows that one, and only with
// empty `messages` does it say that the scheduled one stays unsent.
test.each([
  { words: "Scheduled for", isArchived: false, messages: [{ message }] },
  { words: "Good morning", isArchived: true, messages: [{ message }] },
  { words: "will not be sent", isArchived: true, messages: [] },
])("a conversation's row says of a scheduled message: $words", ({ words, isArchived, messages }) => {
  const conversation = {
    id: "conv.1",
    isArchived,
    messagesConnection: { edges: messages },
    scheduledMessagesConnection: { edges: [{ scheduledMessageId: scheduledMessage.id, scheduledMessage }] },
  };
  expect(renderToStaticMarkup(snippetOf(conversation))).toContain(words);
});
