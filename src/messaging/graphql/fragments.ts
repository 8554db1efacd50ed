/**
 * Completes a GraphQL document with the definitions of the fragments it spreads, directly or by
 * way of other fragments. The fragments are kept as plain text and indexed by name once, when the
 * module loads. `withFragments` then looks for spreads in the document and in every text it adds,
 * until no new one turns up. A document therefore only has to name what it uses.
 */
const PAGE_INFO = "pageInfo { endCursor hasNextPage }";

/**
 * The order is free, as fragments are found by name, but names must be unique: in the index a
 * later one would replace an earlier. Some pairs select the same connection, such as the two for
 * people, and GraphQL merges these only if their arguments are equal, so change `first: 100` in
 * both or in neither. `MessagesConnectionFragment` uses variables that the including document has
 * to declare.
 */
const FRAGMENTS = [
  `fragment ItemFieldsFragment on Item {
    id createDate text textLang primaryType pageIds editCount firstPageCompositeImageMapJson
    compositeImageUrl compositeImageResizableUrl audioCaptionUrl videoUrl
    attachment { url sourceUrl } compositeImageSize { height width } version shareToken
  }`,
  `fragment ItemPagesFragment on Item {
    pages {
      id linkRefId compositeImageUrl compositeImageResizableUrl compositeImageMapJson
      compositeImageSize { width height } caption audioCaptionUrl videoUrl
    }
  }`,
  `fragment MessagePreviewFieldsFragment on Message { id content createDate lastUpdated authorId isRemoved }`,
  `fragment LinkedConversationFieldsFragment on LinkedConversationEdge {
    linkedConversationSnippet linkedConversationTimestamp linkedConversationMessageId
    linkedConversationMessageHasItem conversationId
  }`,
  `fragment MessageFieldsFragment on Message {
    ...MessagePreviewFieldsFragment
    linkedConversationEdge { ...LinkedConversationFieldsFragment }
    item { ...ItemFieldsFragment }
    permissions { canRemove canEdit }
    removedBy { id displayName }
    detectedLang detectedLangConfidence hasEdits
  }`,
  `fragment MessagesPreviewConnectionFragment on Conversation {
    messagesConnection(page: { first: 1 }) { edges { message { ...MessagePreviewFieldsFragment } } }
  }`,
  `fragment MessagesConnectionFragment on Conversation {
    messagesConnection(page: { first: $numMessages, after: $messagesCursor }) {
      ${PAGE_INFO} edges { message { ...MessageFieldsFragment } }
    }
  }`,
  `fragment BasicPersonFieldsFragment on Person {
    __typename id displayName profilePhotoUrl officeHours { timezone startTime endTime activeDays }
  }`,
  `fragment BasicClassFieldsFragment on Class { id className }`,
  `fragment BasicOrgFieldsFragment on Organization { id name }`,
  `fragment ConversationSettingsFragment on Conversation { settings { repliesEnabled } }`,
  `fragment ConversationPermissionsFragment on Conversation {
    permissions {
      canAccessInfoDrawer canTurnOffReplies canReply canEditConversationLabel canEditConversationAudiences
      canEditOwnership canModerate canUpdateReadStatus canViewMessageHistory canViewArchivedFreeClassWarning
      canScheduleMessage
    }
  }`,
  `fragment ConversationPreviewPeopleConnectionFragment on Conversation {
    peopleConnection(page: { first: 100 }) {
      edges { __typename personId person { ...BasicPersonFieldsFragment } canView isOwner } ${PAGE_INFO}
    }
  }`,
  `fragment ConversationPeopleConnectionFragment on Conversation {
    ...ConversationPreviewPeopleConnectionFragment
    peopleConnection(page: { first: 100 }) {
      edges { person { canBlockUser canMessageUserForType } isOwner canBeOwner canBeRemoved lastSeenMessageId canView }
    }
  }`,
  `fragment ConversationPreviewClassesConnectionFragment on Conversation {
    classesConnection(page: { first: 100 }) {
      edges { classId class { className iconUrl themeColor } roles } ${PAGE_INFO}
    }
  }`,
  `fragment ConversationClassesConnectionFragment on Conversation {
    ...ConversationPreviewClassesConnectionFragment
    classesConnection(page: { first: 100 }) { edges { class { familyIds studentIds teacherIds } canView } }
  }`,
  `fragment ConversationPreviewScheduledMessagesConnectionFragment on Conversation {
    scheduledMessagesConnection(page: { last: 5 }) {
      edges { scheduledMessageId scheduledMessage { id scheduledTime } conversationId } ${PAGE_INFO}
    }
  }`,
  `fragment ScheduledMessageFields on ScheduledMessage {
    id authorId content scheduledTime conversationId item { ...ItemFieldsFragment }
  }`,
  `fragment ScheduledMessageEdgeFields on ConversationScheduledMessagesEdge {
    scheduledMessageId scheduledMessage { ...ScheduledMessageFields } conversationId
  }`,
  `fragment ConversationScheduledMessagesConnectionFragment on Conversation {
    scheduledMessagesConnection(page: { last: 5 }) { edges { ...ScheduledMessageEdgeFields } ${PAGE_INFO} }
  }`,
  `fragment ConversationPreviewFieldsFragment on Conversation {
    id isClosedToGroup lastUpdated messageCount authorId ownerIds membersCount
    author { ...BasicPersonFieldsFragment canMessageUserForType }
    readStatus { lastSeenMessageId unreadCount }
    label esRoutingEntityName permissions { canUpdateReadStatus } isArchived isHidden commonClassIds
    ...ConversationPreviewPeopleConnectionFragment
    ...ConversationPreviewClassesConnectionFragment
    ...ConversationPreviewScheduledMessagesConnectionFragment
  }`,
  `fragment ConversationFieldsFragment on Conversation {
    ...ConversationPreviewFieldsFragment
    ...ConversationPermissionsFragment
    reachesStaff
    ...ConversationSettingsFragment
    ...ConversationPeopleConnectionFragment
    readConnection(page: { first: 100 }) {
      edges { __typename personId person { ...BasicPersonFieldsFragment } lastSeenMessageId } ${PAGE_INFO}
    }
    ...ConversationClassesConnectionFragment
    ...ConversationScheduledMessagesConnectionFragment
  }`,
];

/**
 * Each text must begin with the word `fragment` and its name, without leading space: "fragment
 * ItemPagesFragment on Item" gets the key "ItemPagesFragment". One that doesn't match would throw
 * as soon as the module loads.
 */
const byName = new Map(FRAGMENTS.map((text) => [/^fragment (\w+)/.exec(text)![1]!, text]));

/** Adds the fragments that a document uses, those within fragments as well, each once. */
export function withFragments(document: string): string {
  // Holds whole texts, so a fragment reached by two ways is kept once, and fragments that spread
  // each other couldn't make the walk endless. The document goes in first and stays first.
  const texts = new Set([document]);
  // The set grows while we walk through it.
  for (const text of texts) {
    // The name must follow the dots directly. Inline fragments such as `... on Error` have a space
    // there and are passed over.
    for (const [, name] of text.matchAll(/\.\.\.(\w+)/g)) {
      // A name without an entry adds nothing, and its spread stays in the text as it was.
      const fragment = byName.get(name!);
      if (fragment) texts.add(fragment);
    }
  }
  // A document that spreads only `MessageFieldsFragment` ends up as five texts: itself, that
  // fragment, and the three which the fragment spreads for the preview, the linked conversation
  // and the item.
  return [...texts].join("\n");
}
