import type { ClassRecipientRole, ConversationType } from "./enums";

/** ISO 8601 in UTC, without the zone's letter. */
export type DateTime = string;

export interface PageInfo {
  endCursor?: string | null;
  startCursor?: string | null;
  hasNextPage: boolean;
}

export interface Connection<Edge> {
  edges: readonly Edge[];
  pageInfo?: PageInfo;
}

export interface OfficeHours {
  timezone: string;
  /** "HH:mm". */
  startTime: string;
  endTime: string;
  /** From 0, Monday, to 6, Sunday. */
  activeDays: readonly number[];
}

export interface Person {
  __typename?: "Person";
  id: string;
  displayName: string;
  profilePhotoUrl?: string | null;
  officeHours?: OfficeHours | null;
  /** What may be started with them. */
  canMessageUserForType?: readonly ConversationType[];
  canBlockUser?: boolean;
}

/** Whoever has one of the roles in the class. */
export interface ClassRecipient {
  classId: string;
  roles: readonly ClassRecipientRole[];
}

interface ImageSize {
  width: number;
  height: number;
}

export interface ItemPage {
  id: string;
  linkRefId?: string | null;
  compositeImageUrl?: string | null;
  compositeImageResizableUrl?: string | null;
  compositeImageMapJson?: string | null;
  compositeImageSize?: ImageSize | null;
  caption?: string | null;
  audioCaptionUrl?: string | null;
  videoUrl?: string | null;
}

/** A post that a message holds. */
export interface Item {
  id: string;
  createDate?: DateTime;
  text?: string | null;
  textLang?: string | null;
  primaryType?: string | null;
  pageIds?: readonly string[] | null;
  editCount?: number;
  firstPageCompositeImageMapJson?: string | null;
  compositeImageUrl?: string | null;
  compositeImageResizableUrl?: string | null;
  compositeImageSize?: ImageSize | null;
  audioCaptionUrl?: string | null;
  videoUrl?: string | null;
  attachment?: { url?: string | null; sourceUrl?: string | null } | null;
  version?: number;
  shareToken?: string | null;
  /** Only of one that was loaded by itself. */
  pages?: readonly ItemPage[];
}

/** The message of another conversation to which a private one answers. */
export interface LinkedConversationEdge {
  conversationId: string;
  linkedConversationSnippet?: string | null;
  linkedConversationTimestamp?: DateTime | null;
  linkedConversationMessageId?: string | null;
  linkedConversationMessageHasItem?: boolean | null;
}

export interface Message {
  id: string;
  content: string;
  createDate: DateTime;
  lastUpdated?: DateTime;
  authorId: string;
  isRemoved?: boolean;
  linkedConversationEdge?: LinkedConversationEdge | null;
  item?: Item | null;
  permissions?: { canRemove: boolean; canEdit: boolean };
  removedBy?: Pick<Person, "id" | "displayName"> | null;
  detectedLang?: string | null;
  detectedLangConfidence?: number | null;
  hasEdits?: boolean;
  /** Its earlier forms, as far as they were loaded. */
  changedActionsConnection?: Connection<{ changedAction: { message: Message } }>;
}

/** Tells its conversation, too, and whether that has lost its last teacher meanwhile. */
export interface DeliveredMessage extends Message {
  conversationEdge: { conversation: Pick<ConversationRecord, "id" | "reachesStaff"> };
}

export interface ScheduledMessage {
  id: string;
  authorId?: string;
  scheduledTime: DateTime;
  content?: string;
  conversationId?: string | null;
  item?: Item | null;
}

export interface ScheduledMessageEdge {
  scheduledMessageId: string;
  scheduledMessage: ScheduledMessage;
  conversationId?: string | null;
}

/** What was scheduled and isn't sent. */
export interface UnsentMessage {
  scheduledMessage: ScheduledMessage;
  recipients: readonly string[];
  isClosedToGroup: boolean;
  refusal: "ARCHIVED" | "NOT_ALLOWED" | "DELETED";
}

export interface PeopleEdge {
  __typename?: string;
  personId: string;
  person: Person;
  canView?: boolean;
  isOwner?: boolean;
  canBeOwner?: boolean;
  canBeRemoved?: boolean;
  lastSeenMessageId?: string | null;
}

export interface ReadEdge {
  __typename?: string;
  personId: string;
  person: Person;
  lastSeenMessageId?: string | null;
}

export interface MessagingClass {
  className?: string;
  iconUrl?: string | null;
  themeColor?: string | null;
  familyIds?: readonly (string | null)[] | null;
  studentIds?: readonly (string | null)[] | null;
  teacherIds?: readonly (string | null)[] | null;
}

export interface ClassesEdge extends ClassRecipient {
  class: MessagingClass;
  canView?: boolean;
}

interface ConversationPermissions {
  /** Only one that was loaded in full tells. */
  canAccessInfoDrawer?: boolean;
  canTurnOffReplies?: boolean;
  canReply?: boolean;
  canEditConversationLabel?: boolean;
  canEditConversationAudiences?: boolean;
  canEditOwnership?: boolean;
  /** Only staff make an announcement of it, or take out whoever has written there. */
  canModerate?: boolean;
  canUpdateReadStatus?: boolean;
  canViewMessageHistory?: boolean;
  canViewArchivedFreeClassWarning?: boolean;
  canScheduleMessage?: boolean;
}

/** Lists know only a part of it. */
export interface ConversationRecord {
  id: string;
  /** An announcement: only its owners write, and see the names of all. */
  isClosedToGroup?: boolean;
  lastUpdated?: DateTime;
  messageCount?: number;
  authorId?: string;
  author?: Person | null;
  ownerIds?: readonly string[];
  membersCount?: number;
  readStatus?: { lastSeenMessageId?: string | null; unreadCount?: number } | null;
  label?: string | null;
  esRoutingEntityName?: string | null;
  permissions?: ConversationPermissions;
  /** A teacher or an administrator reads it and can answer, here or elsewhere. */
  reachesStaff?: boolean;
  settings?: { repliesEnabled: boolean };
  isArchived?: boolean;
  isHidden?: boolean;
  commonClassIds?: readonly string[];
  peopleConnection?: Connection<PeopleEdge>;
  readConnection?: Connection<ReadEdge>;
  classesConnection?: Connection<ClassesEdge>;
  /** The earliest first. */
  scheduledMessagesConnection?: Connection<ScheduledMessageEdge>;
  /** The newest first. */
  messagesConnection?: Connection<{ message: Message }>;
}

/** The signed-in person, and what they may do here. */
export interface MessagingPerson {
  id: string;
  orgTeachesOrgIds?: readonly string[] | null;
  firstAccessToMessaging?: DateTime | null;
  canInitiateConversations: boolean;
  hasArchivedConversations: boolean;
  canBeMessagedByFamiliesOfTaughtClasses: boolean;
  canInitiateConversationsWithFamiliesOfTaughtClasses: boolean;
  canScheduleMessagesForType: readonly ConversationType[];
}

export interface BlockUserEdge {
  personId: string;
  blockedPersonId: string;
}
