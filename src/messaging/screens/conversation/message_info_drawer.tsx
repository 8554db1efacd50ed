/*
 * Draws a side drawer about one message, steered by the address and not by a flag: the id behind
 * "/msg/" picks the message from the conversation, and closing takes a step back. From top to
 * bottom come the message, its edit history where allowed, and a row for each reader. With no
 * readers, heading and list are both left out.
 */
import { observer } from "mobx-react-lite";
import { Virtuoso } from "react-virtuoso";
import { accountStore } from "../../../core/account/account_store";
import { useLocation } from "../../../core/routing/router";
import { getRouteSuffix } from "../../../core/routing/routing_utils";
import { CloseButton } from "../../../design/core/close_button";
import { Drawer } from "../../../design/core/drawer";
import { t } from "../../../strings";
import type { Conversation } from "../../conversations/conversation";
import { getSeenByEdges } from "../../conversations/conversation_utils";
import type { ReadEdge } from "../../graphql/records";
import { PersonAvatar } from "../../people/avatars";
import { stepBack } from "../frame/menu_route";
import { describePerson } from "../recipients/describe_person";
import { blockedOrDisconnectedPrefix } from "../recipients/relationship_text";
import { MessageHistory } from "./message_history";
import styles from "./message_info_drawer.module.css";
import { PlainMessage } from "./plain_message";

interface MessageInfoDrawerProps {
  conversation: Conversation;
  /**
   * Left out counts as no. Even when true, the history appears only for a message that has edits.
   */
  canViewMessageHistory?: boolean;
}

/** Open while the address ends in a message of the conversation: who has seen it, and what it said before. */
export const MessageInfoDrawer = observer(function MessageInfoDrawer({
  conversation,
  canViewMessageHistory,
}: MessageInfoDrawerProps) {
  const messageId = getRouteSuffix(useLocation().pathname, "/msg/");
  // An empty or missing suffix skips the lookup and ends in the same early return as an id that
  // isn't found.
  const message = messageId && conversation.findMessage(messageId);
  // Hooks have to stay above this return, or their number would change between renders when the
  // address changes.
  if (!message) return null;
  // MessageStatus counts the result of the same call with the same arguments, so the number below
  // a message and the rows here agree. Change both together.
  const readers = getSeenByEdges(conversation, message, accountStore.authUser?.person_id);
  const close = () => void stepBack();
  // Virtuoso draws only the rows near the visible part, so it needs a height from its styles. Rows
  // are keyed by person, which requires that nobody occurs twice among the readers.
  return (
    <Drawer
      open
      anchor="right"
      paperClassName={styles.paper}
      aria-label={t("messaging:messageInfo")}
      onClose={close}
    >
      <div className={styles.header}>
        <CloseButton
          aria-label={t("messaging:closeMessageInfo")}
          instrument="clickCloseMessageInfoButton"
          onClick={close}
        />
        <b>{t("messaging:messageInfo")}</b>
      </div>
      <div className={styles.message}>
        <PlainMessage message={message} timestamp={message.createDate} className={styles.cut} />
      </div>
      {message.hasEdits && canViewMessageHistory && (
        <MessageHistory conversation={conversation} message={message} />
      )}
      {readers.length > 0 && (
        <>
          <h2 className={styles.heading}>{t("messaging:seenBy")}</h2>
          <Virtuoso
            className={styles.readers}
            data={readers}
            computeItemKey={(_, { personId }) => personId}
            itemContent={(_, edge) => <Reader edge={edge} conversation={conversation} />}
          />
        </>
      )}
    </Drawer>
  );
});

/**
 * An observer of its own, so that a change to what one row reads redraws that row without the
 * whole drawer.
 */
const Reader = observer(function Reader({
  edge,
  conversation,
}: {
  edge: ReadEdge;
  conversation: Conversation;
}) {
  // The conversation goes along because the description is made for a person within it.
  const { isBlocked, isDisconnected, children, relationship } = describePerson(edge.personId, {
    conversation,
  });
  // For somebody disconnected the picture is drawn with canView false, and a notice takes the
  // place of the relationship.
  return (
    <div className={styles.reader}>
      <PersonAvatar person={edge.person} imageOnly altText="" blocked={isBlocked} canView={!isDisconnected} />
      <div>
        {blockedOrDisconnectedPrefix(isBlocked, isDisconnected)}
        {edge.person.displayName} {children}
        <div className={styles.relationship}>
          {isDisconnected ? t("messaging:noLongerAssociated") : relationship}
        </div>
      </div>
    </div>
  );
});
