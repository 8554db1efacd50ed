import type { ReactNode } from "react";
import { flagStore } from "../../../core/flags/flag_store";
import { isUserBlocked } from "../../conversations/blocking";

import type { ConversationRecord } from "../../graphql/records";
import { peopleCache } from "../../people/people_cache";
import {
  getPersonRelationshipContext,
  relatedStudentsText,
  relationshipTitleText,
  type RelationshipRole,
} from "../../people/relationships";
import { getRelationshipContextText } from "./relationship_text";

interface PersonDescription {
  isBlocked: boolean;
  /** They have left the class or school, and with it the conversation. */
  isDisconnected: boolean;
  /** "(Family of Felix)", to follow the name. */
  children?: string;
  /** "Teacher - Room 12", for a line of its own. */
  relationship?: ReactNode;
  role?: RelationshipRole;
}

interface Options {
  conversation?: ConversationRecord;
  /** Below whom somebody stands in a list. */
  primaryPerson?: { id: string; displayName: string };
  /** Of the conversation, where that is worth a word. */
  isOwner?: boolean;
}

/** What stands beside somebody's name, wherever messages show it. It is complete once the people cache has loaded them. */
export function describePerson(
  personId: string,
  { conversation, primaryPerson, isOwner }: Options = {},
): PersonDescription {
  const isBlocked = isUserBlocked(personId);
  const entry = peopleCache.getCachedPerson(personId);
  const edge = conversation?.peopleConnection?.edges.find((one) => one.personId === personId);
  // Without an answer they can.
  const isDisconnected =
    edge?.canView === false && flagStore.isOn("gc-indicate-users-cannot-view-conversation");
  if (!flagStore.isOn("messaging-gc-relationship-context-refactor")) {
    const { textElement, personRole } = getRelationshipContextText(entry, {
      selectedStudent: primaryPerson,
      isBlocked,
      isOwner,
      simplified: flagStore.isOn("messaging-gc-context-visual-improvements"),
    });
    return { isBlocked, isDisconnected, relationship: textElement, role: personRole };
  }
  const context =
    entry?.person && getPersonRelationshipContext(entry.person, { conversation, primaryPerson });
  if (!context) return { isBlocked, isDisconnected };
  return {
    isBlocked,
    isDisconnected,
    children: relatedStudentsText(context),
    relationship: relationshipTitleText(context),
    role: context.role,
  };
}
