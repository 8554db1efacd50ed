type ValueOf<Enum> = Enum[keyof Enum];

export const ConversationType = { Conversation: "CONVERSATION", Announcement: "ANNOUNCEMENT" } as const;
export type ConversationType = ValueOf<typeof ConversationType>;

/** Of refusals that have words of their own, or that screens tell apart. */
export const MessagingErrorCode = {
  TooManyRecipients: "TooManyRecipients",
  MessageContentTooLarge: "MessageContentTooLarge",
  MessageContentContainsBadWords: "MessageContentContainsBadWords",
  ScheduledMessageNoScheduledTime: "ScheduledMessageNoScheduledTime",
  ScheduledMessageScheduledTimeInPast: "ScheduledMessageScheduledTimeInPast",
  ScheduledMessageScheduledTimeTooClose: "ScheduledMessageScheduledTimeTooClose",
  ScheduledMessageSendTimeTooClose: "ScheduledMessageSendTimeTooClose",
  AuthError: "AuthError",
} as const;
export type MessagingErrorCode = ValueOf<typeof MessagingErrorCode>;

/** How a search compares the classes that a conversation reaches. */
export const MatchRecipients = { All: "ALL", Any: "ANY", Exact: "EXACT" } as const;
export type MatchRecipients = ValueOf<typeof MatchRecipients>;

export const ClassRecipientRole = { Student: "STUDENT", Family: "FAMILY", Teacher: "TEACHER" } as const;
export type ClassRecipientRole = ValueOf<typeof ClassRecipientRole>;
