/**
 * Pairs constant objects with union types of their values under the same names, so each string is
 * spelt once.
 */
type ValueOf<Enum> = Enum[keyof Enum];

export const ConversationType = { Conversation: "CONVERSATION", Announcement: "ANNOUNCEMENT" } as const;
export type ConversationType = ValueOf<typeof ConversationType>;

export const ClassRecipientRole = { Student: "STUDENT", Family: "FAMILY", Teacher: "TEACHER" } as const;
export type ClassRecipientRole = ValueOf<typeof ClassRecipientRole>;
