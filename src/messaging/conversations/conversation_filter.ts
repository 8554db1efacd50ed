/*
 * Decides what a list of conversations asks the service for and which rows it may keep or take in.
 * A state pairs a filter with the text or class it needs. `toVariables` turns it into a query,
 * `stillFits` judges a row that is already listed, and `matches` one that has just had news. All
 * of them are pure functions of their arguments.
 */
import type { ClassSummary } from "../../core/records/account";
import { ClassRecipientRole } from "../graphql/enums";
import type { ConversationRecord } from "../graphql/records";

export const ConversationFilter = {
  AllMessages: 0,
  Announcements: 1,
  Conversations: 2,
  Class: 3,
  Hidden: 4,
  TextSearch: 5,
} as const;
export type ConversationFilter = (typeof ConversationFilter)[keyof typeof ConversationFilter];

/** What the list shows. */
export interface ConversationFilterState {
  filter: ConversationFilter;
  /** With `TextSearch`. */
  searchText?: string;
  /** With `Class`. */
  filteredClass?: Pick<ClassSummary, "class_id">;
}

export const ALL_MESSAGES: ConversationFilterState = { filter: ConversationFilter.AllMessages };

/**
 * The class is compared by reference, so two objects with the same `class_id` count as different
 * filters.
 */
export function isSameFilter(one: ConversationFilterState, other: ConversationFilterState): boolean {
  return (
    one.filter === other.filter &&
    one.searchText === other.searchText &&
    one.filteredClass === other.filteredClass
  );
}

/** What the service is asked for. */
export function toVariables({ filter, filteredClass }: ConversationFilterState): Record<string, unknown> {
  switch (filter) {
    case ConversationFilter.Announcements:
      return { isClosedToGroup: true };
    case ConversationFilter.Conversations:
      return { isClosedToGroup: false };
    case ConversationFilter.Hidden:
      return { isHidden: true };
    case ConversationFilter.Class: {
      const { Family, Student, Teacher } = ClassRecipientRole;
      const recipient = { classId: filteredClass?.class_id, roles: [Family, Student, Teacher] };
      return { classRecipients: [recipient], matchRecipients: "ANY" };
    }
    // A text search ends here as well as `AllMessages`, so `searchText` is not among these
    // variables.
    default:
      return {};
  }
}

/** Whether a row that the service put there still belongs there, after what has been done with it. */
export function stillFits(
  { filter }: ConversationFilterState,
  { isClosedToGroup, isHidden, isArchived }: ConversationRecord,
  canHide: boolean,
): boolean {
  const isAway = Boolean(isHidden || isArchived);
  // This has to come before the next check, which would turn away the very rows that this filter
  // shows.
  if (filter === ConversationFilter.Hidden) return isAway;
  if (isAway && canHide) return false;
  if (filter === ConversationFilter.Announcements) return isClosedToGroup === true;
  // An unknown `isClosedToGroup` passes here but not under `Announcements`, which wants exactly
  // true.
  if (filter === ConversationFilter.Conversations) return !isClosedToGroup;
  return true;
}

/** Whether one that just had news belongs there. What a search finds, only the service knows. */
export function matches(state: ConversationFilterState, conversation: ConversationRecord): boolean {
  const { filter, filteredClass } = state;
  if (filter === ConversationFilter.TextSearch) return false;
  // Announcements, conversations and hidden ones get true without a look at their fields;
  // `stillFits` is what tells those apart.
  if (filter !== ConversationFilter.Class) return true;
  // Without a `classesConnection` the answer is false, and only the classes held so far are
  // searched.
  return Boolean(
    conversation.classesConnection?.edges.some((edge) => edge.classId === filteredClass?.class_id),
  );
}
