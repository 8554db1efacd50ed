/*
 * Turns the people and classes of a loaded conversation into flat lists of recipients, each marked
 * with whether they can still see it. Both lists take that mark from the same flag-dependent
 * check, and otherReaders joins them and keeps those who can. The signed-in person is read from
 * the account store at each call, so results aren't tied to one account.
 */
import { accountStore } from "../../../core/account/account_store";
import { flagStore } from "../../../core/flags/flag_store";
import { t } from "../../../strings";
import { ClassRecipientRole } from "../../graphql/enums";
import type { ConversationRecord, MessagingClass, Person } from "../../graphql/records";

interface Recipient {
  /** They have left the class or school otherwise, or the class is archived. */
  canView: boolean;
}

export interface PersonRecipient extends Person, Recipient {
  /**
   * Tells the two kinds apart where they share a list.
   */
  recipientType: "person";
  isOwner: boolean;
  canBeOwner: boolean;
  canBeRemoved: boolean;
}

/** A class that the conversation goes to. */
export interface GroupRecipient extends MessagingClass, Recipient {
  recipientType: "group";
  id: string;
  roles: readonly ClassRecipientRole[];
}

/** As far as they are loaded. */
export function personRecipients(
  { peopleConnection, ownerIds }: ConversationRecord,
  { withoutSelf = false } = {},
): PersonRecipient[] {
  const ownId = accountStore.authUser?.person_id;
  // Edges whose person isn't there are skipped. For ownership the edge's own isOwner wins, even
  // when false; ownerIds is asked only when the edge says nothing, and the last resort is false.
  return (peopleConnection?.edges ?? [])
    .filter(({ personId, person }) => person && !(withoutSelf && personId === ownId))
    .map(({ personId, person, isOwner, canBeOwner = false, canBeRemoved = false, canView }) => ({
      ...person,
      recipientType: "person",
      isOwner: isOwner ?? ownerIds?.includes(personId) ?? false,
      canBeOwner,
      canBeRemoved,
      canView: isVisible(canView),
    }));
}

export function groupRecipients({ classesConnection }: ConversationRecord): GroupRecipient[] {
  // A class without roles addresses nobody, so it drops out, as does one whose record is missing.
  // The id comes from the edge and overrides any in the record.
  return (classesConnection?.edges ?? []).flatMap(({ classId, class: record, roles, canView }) =>
    record && roles?.length
      ? { ...record, recipientType: "group", id: classId, roles, canView: isVisible(canView) }
      : [],
  );
}

/** Others may have left, or have deleted their account. */
export function otherReaders(conversation: ConversationRecord): (PersonRecipient | GroupRecipient)[] {
  // While the flag is off everybody counts as able to see, so the filter then removes nobody.
  const others = [...personRecipients(conversation, { withoutSelf: true }), ...groupRecipients(conversation)];
  return others.filter(({ canView }) => canView);
}

/** Only a plain no counts. */
function isVisible(canView: boolean | undefined): boolean {
  // A missing canView counts as yes. An explicit false counts only while the flag is on.
  return canView !== false || !flagStore.isOn("gc-indicate-users-cannot-view-conversation");
}

const ROLE_NAMES = {
  TEACHER: "common:teachers",
  STUDENT: "common:students",
  FAMILY: "common:families",
} as const;

/** "Students, Families" */
export function roleListLabel(roles: readonly ClassRecipientRole[]): string {
  // Keeps the order of the roles as given and gives an empty string for none.
  return roles.map((role) => t(ROLE_NAMES[role])).join(", ");
}
