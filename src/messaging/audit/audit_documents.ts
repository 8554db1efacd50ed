/*
 * Builds the GraphQL queries for auditing a class or a person. Both kinds ask the same
 * conversationsView field and differ only in the variables and input that SUBJECTS supplies. For
 * each kind there is one query for the list of conversations, one for a single conversation with
 * its messages, and one for messages alone; all are built once, when the module loads.
 */
import { gqlDocument, type GqlDocument } from "../graphql/ask";
import type { ConversationRecord, PageInfo } from "../graphql/records";

interface ConversationsView {
  /** "Audit View for " or "Class Audit View for " and whose it is. */
  description: string;
  /**
   * A list even when one conversation is asked for by its id, so a reader of that answer has to
   * take it out of the list.
   */
  conversationsConnection: { pageInfo?: PageInfo; conversations: ConversationRecord[] };
}

type Kind = "class" | "person";

/**
 * Spread into each query beside the payload, so that __typename tells an answer from a refusal.
 */
const ERROR = "... on Error { errorType debugMessage errorCode }";

/**
 * The two strings of a kind belong together: GraphQL rejects a query that uses an undeclared
 * variable or declares an unused one. A person also needs an organization, a class doesn't.
 */
const SUBJECTS = {
  class: {
    variables: "$classId: ClassID!, $startTime: DateTime!, $endTime: DateTime!",
    input: "auditClass: { classId: $classId, startTime: $startTime, endTime: $endTime }",
  },
  person: {
    variables: "$personId: PersonID!, $orgId: OrganizationID!, $startTime: DateTime!, $endTime: DateTime!",
    input: "auditPerson: { personId: $personId, orgId: $orgId, startTime: $startTime, endTime: $endTime }",
  },
};

/** With the earlier forms of edited messages. */
const MESSAGES = `
  fragment AuditItemFieldsFragment on Item {
    id createDate text textLang primaryType pageIds ...ItemPagesFragment
    editCount firstPageCompositeImageMapJson compositeImageUrl compositeImageResizableUrl audioCaptionUrl videoUrl
    attachment { url sourceUrl } compositeImageSize { height width } version
  }
  fragment AuditMessageFieldsFragment on Message {
    ...MessagePreviewFieldsFragment
    linkedConversationEdge { ...LinkedConversationFieldsFragment }
    item { ...AuditItemFieldsFragment }
    permissions { canRemove canEdit } removedBy { id displayName }
    detectedLang detectedLangConfidence hasEdits
    changedActionsConnection(page: { last: 10 }) {
      pageInfo { endCursor hasNextPage }
      edges { changedAction { message { ...MessagePreviewFieldsFragment item { ...AuditItemFieldsFragment } } } }
    }
  }
  fragment AuditMessagesConnectionFragment on Conversation {
    messagesConnection(page: { first: $numMessages, after: $messagesCursor }) {
      pageInfo { endCursor hasNextPage } edges { message { ...AuditMessageFieldsFragment } }
    }
  }`;

/**
 * Without $cursor it gets the first 15 conversations; with the endCursor of one page it gets the
 * next.
 */
function listDocument(kind: Kind): GqlDocument<ConversationsView> {
  const { variables, input } = SUBJECTS[kind];
  return gqlDocument(`
    query ${kind}AuditConversationsView(${variables}, $cursor: String) {
      conversationsView(input: { page: { first: 15, after: $cursor }, ${input} }) {
        __typename
        ... on ConversationsViewPayload {
          description
          conversationsConnection {
            pageInfo { endCursor hasNextPage }
            conversations { ...ConversationPreviewFieldsFragment ...MessagesPreviewConnectionFragment }
          }
        }
        ${ERROR}
      }
    }`);
}

/**
 * The kind begins the operation's name, as in "classAuditConversationView". MESSAGES is always
 * appended, and GraphQL forbids unused fragments, so the selection has to spread
 * AuditMessagesConnectionFragment.
 */
function conversationDocument(kind: Kind, name: string, selection: string): GqlDocument<ConversationsView> {
  const { variables, input } = SUBJECTS[kind];
  return gqlDocument(`
    query ${kind}${name}(
      $conversationId: String!, $messagesCursor: String, $numMessages: Int = 20, ${variables}
    ) {
      conversationsView(input: { ${input}, conversationId: $conversationId }) {
        __typename
        ... on ConversationsViewPayload { conversationsConnection { conversations { ${selection} } } }
        ${ERROR}
      }
    }
    ${MESSAGES}`);
}

/**
 * `messages` leaves out the conversation's own fields, which suits fetching further pages by
 * $messagesCursor once `conversation` has brought them.
 */
function documentsFor(kind: Kind) {
  return {
    list: listDocument(kind),
    conversation: conversationDocument(
      kind,
      "AuditConversationView",
      "...ConversationFieldsFragment ...AuditMessagesConnectionFragment",
    ),
    messages: conversationDocument(
      kind,
      "AuditConversationViewMessages",
      "...AuditMessagesConnectionFragment",
    ),
  };
}

/**
 * The keys equal the values of auditType in a scope, so a document can be looked up by it.
 */
export const AUDIT_DOCUMENTS = { class: documentsFor("class"), person: documentsFor("person") };
