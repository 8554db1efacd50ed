/*
 * Shows the rows of people and classes in a conversation and decides which of them the reader may
 * remove. Further pages load in the background while the list is mounted, so rows and count can
 * grow. The rights worked out for a row go on to its RecipientMenu, and a removal that is under
 * way puts a spinner where the menu was. Readers of an announcement see its owners and no classes.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef } from "react";
import { accountStore } from "../../../core/account/account_store";
import { CircularProgress } from "../../../design/core/circular_progress";
import { t } from "../../../strings";
import type { Conversation } from "../../conversations/conversation";
import { loadMoreConnections } from "../../conversations/conversation_loading";
import { audienceKey } from "../../conversations/conversation_settings";
import { classRoleMemberIds, isAnnouncementRecipient } from "../../conversations/conversation_utils";
import { ClassAvatar, PersonAvatar } from "../../people/avatars";
import { collectConversationPersonIds } from "../list/use_people_on_show";
import { describePerson } from "../recipients/describe_person";
import {
  groupRecipients,
  personRecipients,
  type GroupRecipient,
  type PersonRecipient,
} from "../recipients/recipients";
import { blockedOrDisconnectedPrefix } from "../recipients/relationship_text";
import { AddRecipientsRow } from "./add_recipients_row";
import { groupName } from "./group_name";
import styles from "./info_drawer.module.css";
import { RecipientMenu } from "./recipient_menu";
import { recipientsInOrder } from "./recipients_in_order";

/** A hundred people stand on each; whoever looks for one of more has the search. */
const MOST_PAGES = 10;
/**
 * Also the wait before the first further page, since the timer starts when the list mounts.
 */
const PAUSE_MS = 300;

interface RecipientListProps {
  conversation: Conversation;
  goToConversation: (id: string) => void;
}

/** Who belongs to a conversation, and what the reader may do about it. */
export const RecipientList = observer(function RecipientList({
  conversation,
  goToConversation,
}: RecipientListProps) {
  const { permissions } = conversation;
  const ownId = accountStore.authUser?.person_id ?? "";
  // Must run before the early return below, as a hook may not be skipped between renders.
  useLoadAll(conversation);
  const isReader = isAnnouncementRecipient(conversation, ownId);
  // Readers of an announcement see whose it is, and not who else got it.
  const people = personRecipients(conversation).filter(({ isOwner }) => isOwner || !isReader);
  const recipients = recipientsInOrder(people, isReader ? [] : groupRecipients(conversation), ownId);
  if (!recipients.length) return null;
  // Counts people and not rows, because one row can stand for a whole class.
  const numRecipients = 1 + collectConversationPersonIds(conversation).length;
  const canEdit = permissions?.canEditConversationAudiences === true;
  return (
    <section className={styles.section}>
      <h2 className={styles.heading}>
        {isReader
          ? t("messaging:recipientList.membersTitle")
          : t("messaging:recipientList.membersTitleWithCount", { numRecipients })}
      </h2>
      {canEdit && <AddRecipientsRow conversation={conversation} />}
      {recipients.map((recipient) => {
        // Nobody can be removed while there are just two rows, and the reader's own row never can.
        // leavesTwo tells whether a removal would leave two single people. With the reader, Ann
        // and a class, removing the class does; removing Ann doesn't, as the class remains. An
        // announcement never sets it.
        const shared = {
          conversation,
          canRemove:
            canEdit && recipients.length > 2 && recipient.id !== ownId && mayRemove(conversation, recipient),
          leavesTwo:
            !conversation.isClosedToGroup &&
            recipients.length === 3 &&
            recipients.every((other) => other === recipient || other.recipientType === "person"),
          goToConversation,
        };
        // A class with students and families has two rows with the same id, so its key needs the
        // role as well.
        return recipient.recipientType === "person" ? (
          <PersonRow key={recipient.id} person={recipient} {...shared} />
        ) : (
          <GroupRow key={`${recipient.id}-${recipient.roles[0]}`} group={recipient} {...shared} />
        );
      })}
    </section>
  );
});

/** Families and students only take back whoever hasn't written yet, which may change while they look. */
function mayRemove(
  { permissions, messages }: Conversation,
  recipient: PersonRecipient | GroupRecipient,
): boolean {
  // Moderators may remove any recipient. Others may remove a person marked canBeRemoved who wrote
  // none of the messages held here, but never a class. As this runs while the observer renders, a
  // new message from that person takes the right away.
  return (
    permissions?.canModerate === true ||
    (recipient.recipientType === "person" &&
      recipient.canBeRemoved &&
      !messages.some(({ message }) => message.authorId === recipient.id))
  );
}

/** Page after page, with a pause between them. */
function useLoadAll({ id, peopleConnection, classesConnection }: Conversation): void {
  // Kept in a ref so that counting a page doesn't render the list again.
  const pages = useRef({ people: 0, classes: 0 });
  const peopleInfo = peopleConnection?.pageInfo;
  const classesInfo = classesConnection?.pageInfo;
  useEffect(() => {
    const timer = setTimeout(() => {
      const loaded = pages.current;
      // One page for each run of the timer, people before classes. With three further pages of
      // people the count goes to 1, 2 and 3, and classes start once hasNextPage is false or the
      // limit is reached. New page info runs the effect again, which is what asks for the next
      // page.
      if (peopleInfo?.hasNextPage && loaded.people < MOST_PAGES) {
        // Counted before the answer comes, so a failed load uses up one of the pages too.
        loaded.people++;
        void loadMoreConnections(id, "people");
      } else if (classesInfo?.hasNextPage && loaded.classes < MOST_PAGES) {
        loaded.classes++;
        void loadMoreConnections(id, "classes");
      }
    }, PAUSE_MS);
    // Page info that changes within the pause starts the wait anew, and an unmounted list asks for
    // nothing more.
    return () => clearTimeout(timer);
  }, [id, peopleInfo, classesInfo]);
}

interface RowProps {
  conversation: Conversation;
  canRemove: boolean;
  leavesTwo: boolean;
  goToConversation: (id: string) => void;
}

const PersonRow = observer(function PersonRow({ person, ...props }: RowProps & { person: PersonRecipient }) {
  const { id, displayName, canView, isOwner } = person;
  const { conversation } = props;
  const { isBlocked, children, relationship } = describePerson(id, { conversation, isOwner });
  // Requests are kept by key, so only the row of the person being removed shows the spinner.
  const removal = conversation.requests.of(`remove ${id}`);
  return (
    <div className={styles.row} data-testid=":msg-recipient-list-item-person">
      <PersonAvatar person={person} imageOnly altText="" blocked={isBlocked} canView={canView} />
      <div className={styles.words}>
        {blockedOrDisconnectedPrefix(isBlocked, !canView)}
        <b>{displayName}</b> {children}
        <div className={styles.small}>
          {canView ? relationship : t("messaging:recipientList.recipientCannotView")}
        </div>
      </div>
      {removal.isLoading ? <CircularProgress size={20} /> : <RecipientMenu recipient={person} {...props} />}
    </div>
  );
});

const GroupRow = observer(function GroupRow({ group, ...props }: RowProps & { group: GroupRecipient }) {
  const { id, className = "", roles, canView } = group;
  // Safe to take the first, since recipientsInOrder gives each class row exactly one role.
  const role = roles[0]!;
  // Built from the same class and role that the menu passes on for removal, so the students' row
  // doesn't spin while the families of that class are removed.
  const removal = props.conversation.requests.of(`remove ${audienceKey({ classId: id, roles: [role] })}`);
  return (
    <div className={styles.row} data-testid=":msg-recipient-list-item-group">
      <ClassAvatar classInfo={group} imageOnly altText="" canView={canView} />
      <div className={styles.words}>
        <b>{groupName(group)}</b>
        <div className={styles.small}>
          {canView
            ? t("messaging:recipientList.group.numPeople", { count: classRoleMemberIds(group, role).length })
            : t("messaging:recipientList.classRecipientCannotView", { className })}
        </div>
      </div>
      {removal.isLoading ? <CircularProgress size={20} /> : <RecipientMenu recipient={group} {...props} />}
    </div>
  );
});
