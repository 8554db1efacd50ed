import { readFileSync } from "node:fs";
import { conversationsHolding, hasReceived, reachesOwnPost } from "../access/conversations";
import { Refusal, type GraphqlContext, type Resolver } from "../graphql/schema";
import { beginWith, subscribeTo } from "../graphql/topics";
import { translate } from "../journal/languages";
import type { Subsystem } from "../subsystem";
import { mayAudit, readerOf, viewConversations } from "./audit";
import { startClock } from "./clock";
import { conversationsBetween, conversationsOf, type ConversationsSearchInput } from "./conversation_list";
import {
  addRecipients,
  removeRecipients,
  updateBlockStatus,
  updateIsClosedToGroup,
  updateLabel,
  updateOwner,
  updateReadStatus,
  updateReplies,
  updateVisibility,
} from "./conversation_settings";
import { makeDemoConversations } from "./demo";
import { editMessage, removeMessage, sendMessage, visibleConversation } from "./messages";
import { findPerson, mayLookUp } from "./people";
import { presentPost } from "./posts";
import { presentConversation, presentMessageIn } from "./present_conversation";
import { presentPerson } from "./present_people";
import { unsentMessages } from "./present_scheduled";
import { seenTopic } from "./readers";
import { findMessage } from "./rows";
import { cancelScheduledMessage, scheduleMessage } from "./schedule";
import { findClass, searchClasses, searchPeople, suggestedRecipients } from "./search";
import { startConversation } from "./start_conversation";
import { topicOf, type News, type PersonalTopic } from "./topics";
import { countUnread } from "./unread";
import { newViewer, viewerOf, type Viewer } from "./viewer";

export const messaging: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),

  graphql: {
    types: readFileSync(new URL("schema.graphql", import.meta.url), "utf8"),
    resolvers: {
      getCount: (_args, context) => countOf(viewerOf(context)),
      person: answer(person),
      conversationsSearch: answer(searchConversations),
      conversation: answer((viewer, { conversationId }: { conversationId: string }) => ({
        __typename: "ConversationPayload",
        conversation: presentConversation(viewer, visibleConversation(viewer, conversationId)),
      })),
      unsentMessages: answer((viewer) => unsentMessages(viewer)),
      message: answer(message),
      item: answer(item),
      translateText: answer((_viewer, { texts, targetLang }: { texts?: string[]; targetLang: string }) => ({
        __typename: "TranslationPayload",
        translations: (texts ?? []).map((text) => translate(text, targetLang.slice(0, 10))),
      })),
      peopleSearch: answer((viewer, { searchText }: { searchText: string }) =>
        searchPeople(viewer, searchText),
      ),
      suggestedRecipients: answer((viewer) => suggestedRecipients(viewer)),
      canMessageClassSearch: answer((viewer, { page }: ConversationsSearchInput) =>
        searchClasses(viewer, page),
      ),
      class: answer((viewer, { classId }: { classId: string }) => findClass(viewer, classId)),
      conversationsView: answer(viewConversations),

      sendMessage: change(sendMessage),
      editMessage: change(editMessage),
      removeMessage: change((viewer, { messageId }: { messageId: string }) =>
        removeMessage(viewer, messageId),
      ),
      scheduleMessage: change(scheduleMessage),
      cancelScheduledMessage: change((viewer, { scheduledMessageId }: { scheduledMessageId: string }) =>
        cancelScheduledMessage(viewer, scheduledMessageId),
      ),
      startConversation: change(startConversation),
      updateConversationReadStatus: change(updateReadStatus),
      updateUserBlockStatus: change(updateBlockStatus),
      updateConversationPersonOwner: change(updateOwner),
      addConversationRecipients: change(addRecipients),
      removeConversationRecipients: change(removeRecipients),
      updateConversationVisibility: change(updateVisibility),
      updateConversationIsClosedToGroup: change(updateIsClosedToGroup),
      updateConversationLabel: change(updateLabel),
      updateConversationReplies: change(updateReplies),

      newMessages: personal("newMessages"),
      messageUpdates: personal("messageUpdates"),
      conversationUpdates: personal("conversationUpdates"),
      removeConversation: personal("removeConversation"),
      blockStatus: personal("blockStatus"),
      conversationSeenStatus,
      unreadMessagingCount(_args, context) {
        const field = "unreadMessagingCount";
        const viewer = newViewer(context);
        if (!viewer.personId) return refuse(field);
        const topic = topicOf(field, viewer.personId);
        // The device of a class shows less than the person's own, for which the count was made.
        const present = (count: unknown) => (viewer.deviceClassId === undefined ? count : countOf(viewer));
        return beginWith({ [field]: countOf(viewer) }, subscribeTo(context.service, field, topic, present));
      },
    },
  },

  startWork: startClock,
  makeDemoData: makeDemoConversations,
};

/** A query. */
function answer<Input>(find: (viewer: Viewer, input: Input) => unknown): Resolver<{ input: Input }> {
  return ({ input }, context) => find(viewerOf(context), input);
}

/** A change, for which somebody must be known by name. */
function change<Input>(make: (viewer: Viewer, input: Input) => unknown): Resolver<{ input: Input }> {
  return ({ input }, context) => {
    if (!context.session.personId) throw new Refusal("NotAllowed", "Please sign in with a name of your own.");
    return make(viewerOf(context).anew(), input);
  };
}

function countOf({ db, personId, deviceClassId }: Viewer) {
  return { __typename: "CountPayload", count: personId ? countUnread(db, personId, deviceClassId) : 0 };
}

function person(viewer: Viewer, { personId }: { personId?: string | null }) {
  const wanted = personId ?? viewer.personId;
  const row = wanted ? findPerson(viewer, wanted) : undefined;
  if (!row) throw new Refusal("NotFound", "There is no such person.");
  if (!mayLookUp(viewer, row.person_id)) throw new Refusal("NotAllowed", "You have no class in common.");
  // Other people's conversations are none of one's business.
  const more = row.person_id === viewer.personId && {
    conversationsConnection: () => viewer.once("conversations", () => conversationsOf(viewer, {})),
  };
  return { __typename: "PersonPayload", person: Object.assign(presentPerson(viewer, row), more) };
}

function searchConversations(viewer: Viewer, input: ConversationsSearchInput) {
  return {
    __typename: "ConversationsSearchPayload",
    conversationsConnection: input.exactMatchRecipients
      ? conversationsBetween(viewer, input)
      : conversationsOf(viewer, input),
  };
}

function message(viewer: Viewer, { messageId }: { messageId: string }) {
  const row = findMessage(viewer.db, messageId);
  if (!row) throw new Refusal("NotFound", "There is no such message.");
  return {
    __typename: "MessagePayload",
    message: presentMessageIn(readerOf(viewer, row.conversation_id), row),
  };
}

/**
 * A post for whoever makes it for a message, for those who see a message that holds it, and for auditors. Journals have rules
 * of their own.
 */
function item(viewer: Viewer, { itemId }: { itemId: string }) {
  const post = presentPost(viewer, itemId);
  if (!post) throw new Refusal("NotFound", "The attachment no longer exists.");
  const isTheirs =
    viewer.db.has("SELECT 1 FROM item WHERE item_id = @itemId AND author_id = @personId AND NOT is_listed", {
      itemId,
      personId: viewer.personId,
    }) && reachesOwnPost(viewer.db, itemId, viewer);
  const mayRead =
    isTheirs ||
    hasReceived(viewer.db, viewer.personId ?? "", itemId, viewer.deviceClassId) ||
    conversationsHolding(viewer.db, itemId).some((id) => mayAudit(viewer, id));
  if (!mayRead) {
    throw new Refusal("NotAllowed", "This attachment is not for you.");
  }
  return { __typename: "ItemPayload", item: post };
}

/** What concerns a person is told to that person only. */
function personal(field: PersonalTopic): Resolver<{ input: { personId: string } }> {
  return ({ input: { personId } }, context) =>
    personId === context.session.personId
      ? subscribeTo(context.service, field, topicOf(field, personId), (news) =>
          (news as News)(newViewer(context)),
        )
      : refuse(field);
}

function conversationSeenStatus(
  { input: { conversationId } }: { input: { conversationId: string } },
  context: GraphqlContext,
) {
  const field = "conversationSeenStatus";
  // Asked each time, as somebody may be removed while they listen.
  const isTheirs = () => newViewer(context).reads(conversationId);
  if (!isTheirs()) return refuse(field);
  return subscribeTo(context.service, field, seenTopic(conversationId), (present) =>
    isTheirs() ? (present as News)(newViewer(context)) : undefined,
  );
}

async function* refuse(field: string) {
  yield { [field]: new Refusal("NotAllowed", "These messages are somebody else's.").payload };
}
