/*
 * Puts together the drawer for one conversation. A group shows its type to owners and its
 * recipients to everybody, while a conversation that isn't a group shows how the other person is
 * related. Both end in the archive section, whose action may also close the drawer and leave the
 * conversation. What the reader may do comes from the conversation's permissions and owner ids,
 * and the observers draw again when these change.
 */
import { observer } from "mobx-react-lite";
import { accountStore } from "../../../core/account/account_store";
import { queryPreservingHistory } from "../../../core/routing/history";
import { MESSAGING_BASE_ROUTE } from "../../../core/routing/routing_utils";
import { Link } from "../../../design/core/link";
import { Announcement } from "../../../design/icons/announcement";
import { Group } from "../../../design/icons/group";
import { UserRoleIcon } from "../../../design/icons/user_role_icon";
import { t } from "../../../strings";
import type { Conversation } from "../../conversations/conversation";
import { ConversationFilter } from "../../conversations/conversation_filter";
import { setArchived } from "../../conversations/conversation_settings";
import { isGroupConversation } from "../../conversations/conversation_utils";
import { conversations } from "../../conversations/conversations";
import { openTypeDialog } from "../dialogs";
import { isOnShow } from "../frame/menu_route";
import { ArchiveSection } from "../recipients/archive_section";
import { ConversationInfoDrawerShell } from "../recipients/conversation_info_drawer_shell";
import { describePerson } from "../recipients/describe_person";
import { personRecipients } from "../recipients/recipients";
import styles from "./info_drawer.module.css";
import { RecipientList } from "./recipient_list";

interface ConversationInfoDrawerProps {
  conversation: Conversation;
  isOpen: boolean;
  onClose: () => void;
  /**
   * Handed down through the recipient list to each recipient's menu, where a private reply calls
   * it with the conversation to show.
   */
  goToConversation: (id: string) => void;
}

/** What a conversation is called, who belongs to it, and how it is archived. */
export const ConversationInfoDrawer = observer(function ConversationInfoDrawer(
  props: ConversationInfoDrawerProps,
) {
  const { conversation, isOpen, onClose, goToConversation } = props;
  const { permissions, ownerIds } = conversation;
  const isGroup = isGroupConversation(conversation);
  // Undefined owner ids make this undefined, which hides the type section just as false does.
  const isOwner = ownerIds?.includes(accountStore.authUser?.person_id ?? "");

  // Given to the archive section in place of the bare setArchived, because the reader may have to
  // leave the conversation afterwards.
  const archive = async (isArchived: boolean) => {
    const isDone = await setArchived(conversation.id, isArchived);
    // Compares where the conversation now belongs with the list on show. Archiving from the usual
    // list gives true against false, so the reader leaves; archiving while the hidden ones are
    // shown gives true against true, so the drawer stays. A failed change stays too, and so does
    // one that ends after the reader has gone to another conversation.
    const isHiddenShown = conversations.filter.filter === ConversationFilter.Hidden;
    // It stands in the other list now.
    if (!isDone || isArchived === isHiddenShown || !isOnShow(conversation.id)) return;
    onClose();
    // Replaces the address, so that going back doesn't lead to the conversation just left.
    queryPreservingHistory.replace(`/${MESSAGING_BASE_ROUTE}/`);
  };
  return (
    <ConversationInfoDrawerShell
      conversation={conversation}
      isDrawerOpen={isOpen}
      canEditConversationLabel={isGroup && permissions?.canEditConversationLabel}
      onClose={onClose}
    >
      {isGroup ? (
        <>
          {isOwner && <TypeSection conversation={conversation} />}
          <RecipientList conversation={conversation} goToConversation={goToConversation} />
        </>
      ) : (
        <Relationship conversation={conversation} />
      )}
      <ArchiveSection conversation={conversation} setArchived={archive} />
    </ConversationInfoDrawerShell>
  );
});

const TypeSection = observer(function TypeSection({ conversation }: { conversation: Conversation }) {
  // The link to the type dialog needs canReply in both directions. Turning a group chat into an
  // announcement needs canModerate as well; turning an announcement into a group chat doesn't.
  const { isClosedToGroup, permissions } = conversation;
  return (
    <section className={styles.section}>
      <h2 className={styles.heading}>{t("messaging:conversationType")}</h2>
      <div className={styles.type}>
        <span className={styles.icon}>
          {isClosedToGroup ? <Announcement size={30} /> : <Group size={30} />}
        </span>
        <div>
          <b data-testid=":msg-type-header">
            {isClosedToGroup ? t("messaging:announcement") : t("messaging:groupChat")}
          </b>
          <div className={styles.small}>
            {isClosedToGroup
              ? t("messaging:announcementDescriptionMultiOwner")
              : t("messaging:groupChatDescription")}{" "}
            {permissions?.canReply && (isClosedToGroup || permissions.canModerate) && (
              <Link testId=":edit-conversation-type" onClick={() => openTypeDialog({ conversation })}>
                {t("messaging:conversationInfoDrawer.editConversationType")}
              </Link>
            )}
          </div>
        </div>
      </div>
    </section>
  );
});

const Relationship = observer(function Relationship({ conversation }: { conversation: Conversation }) {
  // Takes the first of the others and gathers the rest, so that the next line can insist on
  // exactly one. With nobody else, or with two or more, there is no single relationship to name
  // and nothing is drawn.
  const [other, ...more] = personRecipients(conversation, { withoutSelf: true });
  if (!other || more.length) return null;
  const { relationship, role } = describePerson(other.id, { conversation });
  return (
    <div className={styles.subtitle}>
      <UserRoleIcon role={role} />
      {relationship}
    </div>
  );
});
