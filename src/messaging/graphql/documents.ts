/*
 * Builds the GraphQL texts for messaging: queries first, then mutations, then subscriptions. The
 * small builders supply the common frame of a root field with one `input`, its `__typename`, a
 * payload selection and an error selection, and `gqlDocument` appends the definitions of the
 * fragments that are spread. The type parameter says what the reply looks like, but nothing checks
 * it against the text, so a selection and its type have to change together. Documents with one
 * root field are typed by what that field answers, those with several by the whole data.
 */
import { ERROR, gqlDocument, mutation, subscription } from "./ask";
import type {
  BlockUserEdge,
  Connection,
  ConversationRecord,
  DeliveredMessage,
  Item,
  Message,
  MessagingPerson,
  PageInfo,
  ReadEdge,
  ScheduledMessage,
  UnsentMessage,
} from "./records";

export * from "./count_documents";

// Queries

interface ConversationsReply {
  /**
   * The outer `person` is the root field and the inner one the record in its payload, since a
   * document with several root fields is answered with all its data.
   */
  person: { person: MessagingPerson };
  conversationsSearch: {
    /**
     * `conversation` is optional because it is selected only on `ConversationRecipientEdge`. An
     * edge of another type brings no more than its `__typename`.
     */
    conversationsConnection: { pageInfo: PageInfo; edges: { conversation?: ConversationRecord }[] };
  };
}

/** Has two root fields. */
export const conversations = gqlDocument<ConversationsReply>(`
  query conversations(
    $conversationsCursor: String, $isClosedToGroup: Boolean, $isHidden: Boolean,
    $classRecipients: [ClassRecipient!], $matchRecipients: MatchRecipients,
    $checkUnreadCounts: Boolean, $searchText: String
  ) {
    person(input: {}) {
      __typename
      ... on PersonPayload {
        person {
          id orgTeachesOrgIds firstAccessToMessaging canInitiateConversations hasArchivedConversations
          canBeMessagedByFamiliesOfTaughtClasses canInitiateConversationsWithFamiliesOfTaughtClasses
          canScheduleMessagesForType
        }
      }
      ${ERROR}
    }
    conversationsSearch(input: {
      page: { first: 15, after: $conversationsCursor }, isClosedToGroup: $isClosedToGroup, isHidden: $isHidden,
      classRecipients: $classRecipients, matchRecipients: $matchRecipients,
      checkUnreadCounts: $checkUnreadCounts, searchText: $searchText
    }) {
      __typename
      ... on ConversationsSearchPayload {
        conversationsConnection {
          pageInfo { endCursor hasNextPage }
          edges {
            __typename
            ... on ConversationRecipientEdge {
              conversation { ...ConversationPreviewFieldsFragment ...MessagesPreviewConnectionFragment }
            }
          }
        }
      }
      ${ERROR}
    }
  }`);

/**
 * Takes the same recipient and visibility filters as `conversations`, so that a check can cover
 * the list on screen. The page size is written into the text, and there is neither a cursor nor
 * `pageInfo`: a caller gets at most `first` edges.
 */
const searchSince = (name: string, first: number, selection: string) => `
  query ${name}(
    $updatedSince: DateTime!, $isHidden: Boolean, $isClosedToGroup: Boolean,
    $classRecipients: [ClassRecipient!], $matchRecipients: MatchRecipients
  ) {
    conversationsSearch(input: {
      page: { first: ${first} }, updatedSince: $updatedSince, isHidden: $isHidden,
      isClosedToGroup: $isClosedToGroup, classRecipients: $classRecipients, matchRecipients: $matchRecipients
    }) {
      __typename
      ... on ConversationsSearchPayload { conversationsConnection { edges { __typename ${selection} } } }
      ${ERROR}
    }
  }`;

/** Whether anything is newer than what the page knows. */
export const newConversations = gqlDocument<{
  /**
   * One id is enough to answer the question, and an empty `edges` means that nothing is newer.
   */
  conversationsConnection: { edges: { conversationId?: string }[] };
}>(searchSince("newConversations", 1, "... on ConversationRecipientEdge { conversationId }"));

/**
 * Loads the changed conversations with the same two preview fragments as `conversations`, so an
 * entry from here can take the place of one in the list.
 */
export const existingConversations = gqlDocument<{
  conversationsConnection: { edges: { conversation?: ConversationRecord }[] };
}>(
  searchSince(
    "existingConversations",
    1000,
    `... on ConversationRecipientEdge {
      conversation { ...ConversationPreviewFieldsFragment ...MessagesPreviewConnectionFragment } canView
    }`,
  ),
);

/**
 * Serves queries, mutations and subscriptions alike. Which fields of the record are filled depends
 * on the selection of each document.
 */
interface ConversationReply {
  conversation: ConversationRecord;
}

/**
 * `variables` continues the list after `$conversationId`, hence the leading comma: ",
 * $peopleCursor: String" gives `query conversation($conversationId: ConversationID!,
 * $peopleCursor: String)`. It must declare whatever variables the selection uses, those inside
 * fragments included.
 */
const conversationQuery = (variables: string, selection: string) =>
  gqlDocument<ConversationReply>(`
  query conversation($conversationId: ConversationID!${variables}) {
    conversation(input: { conversationId: $conversationId }) {
      __typename
      ... on ConversationPayload { conversation { ${selection} } }
      ${ERROR}
    }
  }`);

/** A conversation with a page of its messages. */
export const ConversationQuery = conversationQuery(
  ", $messagesCursor: String, $numMessages: Int = 20",
  "...ConversationFieldsFragment ...MessagesConnectionFragment",
);

/**
 * Declares no message variables, so `MessagesConnectionFragment`, which uses `$numMessages` and
 * `$messagesCursor`, can't be added to its selection alone.
 */
export const ConversationFieldsQuery = conversationQuery("", "...ConversationFieldsFragment");

/** How far the person has read several conversations, each under a name of its own. */
export const readStatusesOf = (conversationIds: readonly string[]) =>
  gqlDocument<Record<string, ConversationReply>>(`
  query readStatuses {
    ${conversationIds
      .map(
        (id, index) => `status${index}: conversation(input: { conversationId: ${JSON.stringify(id)} }) {
          __typename
          ... on ConversationPayload {
            conversation {
              id lastUpdated messageCount readStatus { lastSeenMessageId unreadCount }
              ...MessagesPreviewConnectionFragment
            }
          }
          ${ERROR}
        }`,
      )
      .join("\n")}
  }`);

/**
 * Continues the people of `ConversationPeopleConnectionFragment`: the page size and the fields of
 * an edge are the same, so later pages can be appended to the first. Pass `endCursor` as
 * `$peopleCursor` while `hasNextPage` is true. A field added to one belongs in the other, too.
 */
export const ConversationPeoplePageQuery = conversationQuery(
  ", $peopleCursor: String",
  `peopleConnection(page: { first: 100, after: $peopleCursor }) {
    edges {
      __typename personId person { ...BasicPersonFieldsFragment canBlockUser canMessageUserForType }
      canView isOwner canBeOwner canBeRemoved lastSeenMessageId
    }
    pageInfo { endCursor hasNextPage }
  }`,
);

/**
 * Continues `ConversationClassesConnectionFragment` by the hundred. These edges come without
 * `canView`, so it is undefined on classes from later pages.
 */
export const ConversationClassesPageQuery = conversationQuery(
  ", $classesCursor: String",
  `classesConnection(page: { first: 100, after: $classesCursor }) {
    edges { classId class { className iconUrl familyIds studentIds teacherIds themeColor } roles }
    pageInfo { endCursor hasNextPage }
  }`,
);

/**
 * Has the page size and edge fields of `readConnection` in `ConversationFieldsFragment`, whose
 * `endCursor` it takes up.
 */
export const ConversationReadPageQuery = conversationQuery(
  ", $readCursor: String",
  `readConnection(page: { first: 100, after: $readCursor }) {
    edges { __typename personId person { ...BasicPersonFieldsFragment } lastSeenMessageId }
    pageInfo { endCursor hasNextPage }
  }`,
);

/**
 * Goes backwards, with `last` and `before`, unlike the pages of people and classes. The size of
 * five matches `ConversationScheduledMessagesConnectionFragment`, so both cut the list alike.
 */
export const ConversationScheduledMessagesPageQuery = conversationQuery(
  ", $cursor: String",
  `scheduledMessagesConnection(page: { last: 5, before: $cursor }) {
    pageInfo { endCursor hasNextPage } edges { ...ScheduledMessageEdgeFields }
  }`,
);

/** What was scheduled and isn't sent. */
export const unsentMessages = gqlDocument<{ messages: readonly UnsentMessage[] }>(`
  query unsentMessages {
    unsentMessages(input: {}) {
      __typename
      ... on UnsentMessagesPayload {
        messages { scheduledMessage { ...ScheduledMessageFields } recipients isClosedToGroup refusal }
      }
      ${ERROR}
    }
  }`);

/**
 * There is no cursor variable, so one page of up to 1000 is all it can load. `hasNextPage` tells
 * whether the list was cut there.
 */
export const blockedUsers = gqlDocument<{
  person: { id: string; blockUsersConnection: Connection<{ blockedPersonId: string }> };
}>(`
  query blockedUsers($personId: PersonID) {
    person(input: { personId: $personId }) {
      __typename
      ... on PersonPayload {
        person {
          blockUsersConnection(page: { first: 1000 }) {
            pageInfo { endCursor hasNextPage } edges { blockedPersonId }
          }
        }
      }
      ${ERROR}
    }
  }`);

/**
 * The counterpart of `conversationQuery` for one message. `Result` describes the message alone,
 * and the wrapper adds the `message` key under which the payload holds it.
 */
const messageQuery = <Result>(variables: string, selection: string) =>
  gqlDocument<{ message: Result }>(`
  query message($messageId: MessageID!${variables}) {
    message(input: { messageId: $messageId }) {
      __typename
      ... on MessagePayload { message { ${selection} } }
      ${ERROR}
    }
  }`);

/** The post of a message, with all its pages. */
export const MessageItemQuery = messageQuery<{ item?: Item | null }>(
  "",
  "item { ...ItemFieldsFragment ...ItemPagesFragment }",
);

/** The earlier forms of a message. */
export const MessageChangedActionsQuery = messageQuery<DeliveredMessage>(
  ", $cursor: String",
  `id conversationEdge { conversation { id } }
  changedActionsConnection(page: { last: 5, before: $cursor }) {
    pageInfo { startCursor endCursor hasNextPage }
    edges { changedAction { message { ...MessageFieldsFragment item { ...ItemFieldsFragment } } } }
  }`,
);

// Mutations

const DELIVERED_MESSAGE = `message {
  ...MessageFieldsFragment conversationEdge { conversation { id reachesStaff } }
}`;

/**
 * Shared by `sendMessage` and `startConversation`. All four may be left out, for a message that
 * answers no other. The names serve twice, as variables and as fields of the input, so renaming
 * one changes what the service is sent. Keep the literal type as well: `ask` learns the permitted
 * names from it, and a plain `string` would hide them.
 */
const LINK = `$linkedConversationId: ConversationID, $linkedConversationSnippet: String,
  $linkedConversationTimestamp: DateTime, $linkedConversationMessageId: String`;

/**
 * The required `tempId` comes back in this reply, and `newMessages` can carry one too, so a caller
 * can tie either to the message it sent.
 */
export const sendMessage = mutation<{ messageId: string; message: DeliveredMessage; tempId: string }>()(
  "sendMessage",
  `$conversationId: ConversationID!, $content: String!, $tempId: String!, ${LINK}, $itemId: String,
    $isPomvix: Boolean`,
  `... on SendMessagePayload { messageId ${DELIVERED_MESSAGE} tempId }`,
);

/**
 * The reply lacks `conversationEdge`, unlike that of `removeMessage`, so the caller must remember
 * which conversation the message is in. `message` itself may be null.
 */
export const editMessage = mutation<{ messageId: string; message?: Message | null }>()(
  "editMessage",
  "$messageId: MessageID!, $content: String!, $itemId: String, $itemUpdated: Boolean",
  "... on EditMessagePayload { messageId message { ...MessageFieldsFragment } }",
);

/**
 * Either list may be left out, but neither may hold a null. A class recipient has the shape of
 * `ClassRecipient`, a class with roles.
 */
const RECIPIENTS = "$personRecipients: [PersonID!], $classRecipients: [ClassRecipient!]";

/**
 * Both the conversation and the recipients are optional in the text, so it can schedule into a
 * conversation or for recipients without one. The compiler doesn't check that either is given.
 */
export const scheduleMessage = mutation<{
  scheduledMessageId: string;
  scheduledMessage: ScheduledMessage;
}>()(
  "scheduleMessage",
  `$conversationId: ConversationID, $content: String!, $scheduledTime: DateTime!, $itemId: String,
    ${RECIPIENTS}, $isClosedToGroup: Boolean`,
  "... on ScheduleMessagePayload { scheduledMessageId scheduledMessage { ...ScheduledMessageFields } }",
);

/**
 * Only `$isClosedToGroup` is required. The first message is optional along with its temporary id,
 * so `tempId` in the reply may be missing.
 */
export const startConversation = mutation<{ conversationId: string; tempId?: string | null }>()(
  "startConversation",
  `$isClosedToGroup: Boolean!, ${RECIPIENTS}, $label: String, $initialMessageContent: String,
    $initialMessageItemId: String, $initialMessageTempId: String, ${LINK}, $isPomvix: Boolean`,
  "... on StartConversationPayload { conversationId tempId }",
);

/**
 * Here the operation and the root field differ in name: the text reads `mutation
 * updateConvReadStatus(...) { updateConversationReadStatus(input: ...) }`. Without `field`, the
 * operation's name would be used for both.
 */
export const updateConvReadStatus = mutation<{ readStatusEdge: { conversationId: string } }>()(
  "updateConvReadStatus",
  "$conversationId: ConversationID!, $lastSeenMessageId: MessageID!, $seenMessageCount: Int!",
  "... on UpdateConversationReadStatusPayload { readStatusEdge { conversationId } }",
  { field: "updateConversationReadStatus" },
);

/**
 * Answers with the message as `messageUpdates` delivers it, `isRemoved` and `removedBy` included,
 * so one handler can take both.
 */
export const removeMessage = mutation<{ message: DeliveredMessage }>()(
  "removeMessage",
  "$messageId: MessageID!",
  `... on RemoveMessagePayload { ${DELIVERED_MESSAGE} }`,
);

/**
 * Wants the id of the scheduled message, which is of another type than the `MessageID` of a sent
 * one.
 */
export const cancelScheduledMessage = mutation<{ isCanceled: boolean }>()(
  "cancelScheduledMessage",
  "$scheduledMessageId: ScheduledMessageID!",
  "... on CancelScheduledMessagePayload { isCanceled }",
);

/**
 * `$isBlocked` is the state wanted and not a toggle: true blocks, false lifts the block.
 */
export const updateUserBlockStatus = mutation<{ isBlocked: boolean; blockUserEdge: BlockUserEdge }>()(
  "updateUserBlockStatus",
  "$userId: PersonID!, $isBlocked: Boolean!",
  "... on BlockUserPayload { isBlocked blockUserEdge { personId blockedPersonId } }",
);

/**
 * The flag is inverted: `$ownershipRevoked` false makes the person an owner, true takes that away.
 * The reply holds the complete `ownerIds` but no conversation id.
 */
export const updateConversationPersonOwner = mutation<{ conversation: { ownerIds: string[] } }>()(
  "updateConversationPersonOwner",
  "$userId: PersonID!, $ownershipRevoked: Boolean!, $conversationId: ConversationID!",
  "... on UpdateConversationPersonOwnerPayload { conversation { ownerIds } }",
);

/**
 * `payload` must be the type that the root field answers with, as the inline fragment selects
 * nothing on another. The reply brings the new count and the first pages of people and classes, so
 * the caller needn't work them out from what it sent.
 */
const changeRecipients = (name: string, payload: string) =>
  mutation<ConversationReply>()(
    name,
    `$conversationId: ConversationID!, ${RECIPIENTS}`,
    `... on ${payload} {
      conversation {
        id membersCount ...ConversationPeopleConnectionFragment ...ConversationClassesConnectionFragment
      }
    }`,
  );

/**
 * The recipients given are those to take out, not those who stay.
 */
export const removeConversationRecipients = changeRecipients(
  "removeConversationRecipients",
  "RemoveConversationRecipientsPayload",
);
export const addConversationRecipients = changeRecipients(
  "addConversationRecipients",
  "AddConversationRecipientsPayload",
);

/**
 * Answers with the flag alone, so the caller has to keep the conversation's id.
 */
export const updateConversationVisibility = mutation<{ isHidden: boolean }>()(
  "updateConversationVisibility",
  "$conversationId: ConversationID!, $isHidden: Boolean!",
  "... on UpdateConversationVisibilityPayload { isHidden }",
);

/**
 * Only `id` and the changed field come back. Merge them into the known record, as replacing it
 * would lose the rest.
 */
export const updateConversationIsClosedToGroup = mutation<ConversationReply>()(
  "updateConversationIsClosedToGroup",
  "$conversationId: ConversationID!, $isClosedToGroup: Boolean!",
  "... on UpdateConversationIsClosedToGroupPayload { conversation { id isClosedToGroup } }",
);

/**
 * `$label` can't be null, though `label` in a record can.
 */
export const updateConversationLabel = mutation<ConversationReply>()(
  "updateConversationLabel",
  "$conversationId: ConversationID!, $label: String!",
  "... on UpdateConversationLabelPayload { conversation { id label } }",
);

/**
 * The reply has three of the permissions, so they must be merged into the known ones: put in their
 * place, they would drop others such as `canModerate`. The error selection is its own and leaves
 * out `errorCode`, so a refusal arrives without a code.
 */
export const updateConversationReplies = mutation<ConversationReply>()(
  "updateConversationReplies",
  "$conversationId: ConversationID!, $repliesEnabled: Boolean!",
  `... on UpdateConversationRepliesPayload {
    conversation {
      id isArchived permissions { canReply canEditConversationLabel canEditConversationAudiences }
    }
  }`,
  { error: "... on Error { debugMessage }" },
);

// Subscriptions

export const convSeenStatus = subscription<ReadEdge>()(
  "convSeenStatus",
  "$conversationId: ConversationID!",
  `... on ConversationReadStatusEdge {
    person { ...BasicPersonFieldsFragment } personId lastSeenMessageId
  }`,
  { field: "conversationSeenStatus" },
);

/**
 * For what concerns a person across conversations, with `$personId` as the only variable. `Result`
 * is stated by the caller, while the variables are inferred from the literal, which is why
 * `subscription` is called in two steps.
 */
const personal = <Result>(name: string, selection: string) =>
  subscription<Result>()(name, "$personId: PersonID!", selection);

/**
 * `tempId` is optional here, unlike in the reply of `sendMessage`, so a handler must manage
 * without it.
 */
export const newMessages = personal<{ message: DeliveredMessage; tempId?: string | null }>(
  "newMessages",
  `... on NewMessage { ${DELIVERED_MESSAGE} tempId }`,
);

/**
 * Brings `conversationEdge` along, as the subscription isn't bound to one conversation and the
 * handler must find out where the message belongs.
 */
export const messageUpdates = personal<{ message: DeliveredMessage }>(
  "messageUpdates",
  `... on MessageUpdate { ${DELIVERED_MESSAGE} }`,
);

/**
 * Carries people, classes, settings and scheduled messages, but no messages, `readStatus` or
 * `lastUpdated`. Merge it into the known record to keep those.
 */
export const conversationUpdates = personal<ConversationReply & { isRenewal?: boolean | null }>(
  "conversationUpdates",
  `... on ConversationUpdate {
    isRenewal
    conversation {
      id label isClosedToGroup isArchived esRoutingEntityName ownerIds membersCount reachesStaff
      ...ConversationSettingsFragment ...ConversationPermissionsFragment
      ...ConversationPeopleConnectionFragment ...ConversationClassesConnectionFragment
      ...ConversationScheduledMessagesConnectionFragment
    }
  }`,
);

/**
 * The payload type is the same as for `conversationUpdates`. Only the root field tells that the
 * conversation is to go, so the two need separate handlers.
 */
export const removeConversation = personal<{ conversation: { id: string } }>(
  "removeConversation",
  "... on ConversationUpdate { conversation { id } }",
);

/**
 * Reports both blocking and its end, told apart by `isBlocking`. Here the flag is part of the
 * edge, while `updateUserBlockStatus` answers with `isBlocked` beside it.
 */
export const blockStatus = personal<BlockUserEdge & { isBlocking: boolean }>(
  "blockStatus",
  "... on BlockUserEdge { personId blockedPersonId isBlocking }",
);
