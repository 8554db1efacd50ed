/*
 * Shows one audited conversation: header, messages, and the drawers about a message and about the
 * conversation. Its data lives in messagingAudit; the component asks for it once there is a scope
 * and renders again as the store changes. Until then it shows a skeleton, or an error with another
 * try. ConversationContext tells the elements inside that they are read-only, while the archive
 * section in the drawer still writes through the store.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useMemo, useState } from "react";
import { TryAgain } from "../../../console/elements/try_again";
import { flagStore } from "../../../core/flags/flag_store";
import { StringTrans, t } from "../../../strings";
import { messagingAudit } from "../../audit/messaging_audit";
import { ConversationContext } from "../conversation/conversation_context";
import { ConversationHeader } from "../conversation/conversation_header";
import viewStyles from "../conversation/conversation_view.module.css";
import { MessageInfoDrawer } from "../conversation/message_info_drawer";
import { MessageList } from "../conversation/message_list";
import { openMessageInfo } from "../frame/menu_route";
import { InfoButton } from "../info/info_button";
import { ConversationSkeleton } from "../list/skeletons";
import { collectConversationPersonIds, usePeopleOnShow } from "../list/use_people_on_show";
import { ArchiveSection } from "../recipients/archive_section";
import { ConversationInfoDrawerShell } from "../recipients/conversation_info_drawer_shell";
import { useLoadingTiming } from "../timings";
import styles from "./audit_screen.module.css";

interface AuditConversationProps {
  conversationId: string;
  /** Whose messages stand on the right. */
  auditedPersonId?: string;
}

/** One of the conversations, as it was in these days. Reading it changes nothing. */
export const AuditConversation = observer(function AuditConversation({
  conversationId: id,
  auditedPersonId,
}: AuditConversationProps) {
  const { scope } = messagingAudit;
  // Used before loading has ended: the hooks below go through its messages, so they have to be a
  // list even then.
  const conversation = messagingAudit.of(id);
  const { isLoaded, messages, requests } = conversation;
  const [isInfoOpen, setInfoOpen] = useState(false);
  // Waits for the scope, which says whose messages and which days are meant. If isLoaded turns
  // false again, the effect loads once more.
  useEffect(() => {
    if (scope && !isLoaded) void messagingAudit.loadConversation(id);
  }, [scope, isLoaded, id]);
  useLoadingTiming("auditConversationLoaded", !isLoaded);
  // Stands above the returns for loading and errors, since React needs the same hooks on each
  // render.
  usePeopleOnShow([
    ...messages.map(({ message }) => message.authorId),
    ...collectConversationPersonIds(conversation, 10),
  ]);
  // Kept as one object, because a new one on each render would render all users of the context
  // again. goToConversation does nothing: no element inside can lead to another conversation
  // through it.
  const context = useMemo(
    () => ({ isReadOnly: true, goToConversation: () => {}, showMessageInfo: openMessageInfo }),
    [],
  );
  if (!isLoaded) {
    // Only the first load can take the whole place with its error. Loading more has its own
    // request, which goes to the list, so the messages already there stay.
    const { error } = requests.of("load");
    if (!error) return <ConversationSkeleton numMessages={6} />;
    return (
      <div className={styles.notice} role="alert">
        <StringTrans localizationKey={error.uiTitle} /> <StringTrans localizationKey={error.uiMessage} />
        <TryAgain onClick={() => messagingAudit.loadConversation(id)} />
      </div>
    );
  }
  // The flag hides just the button: the drawer is there anyway, but closed, as nothing else sets
  // isInfoOpen to true. The key gives each conversation a list of its own, with no state left from
  // the one before.
  return (
    <ConversationContext value={context}>
      <div className={viewStyles.header}>
        <ConversationHeader conversation={conversation} />
        {flagStore.isOn("audit-conversation-info-drawer") && <InfoButton onClick={() => setInfoOpen(true)} />}
      </div>
      {messages.length ? (
        <MessageList
          key={id}
          conversation={conversation}
          fromPersonId={auditedPersonId ?? ""}
          loadMoreRequest={requests.of("loadMore")}
          loadMoreMessages={() => messagingAudit.loadMoreMessages(id)}
        />
      ) : (
        <p className={styles.empty}>{t("messaging:audit.noMessagesWithinDateRange")}</p>
      )}
      <MessageInfoDrawer conversation={conversation} canViewMessageHistory />
      <ConversationInfoDrawerShell
        conversation={conversation}
        isDrawerOpen={isInfoOpen}
        onClose={() => setInfoOpen(false)}
      >
        <ArchiveSection
          conversation={conversation}
          setArchived={(isArchived) => messagingAudit.setArchived(id, isArchived)}
        />
      </ConversationInfoDrawerShell>
    </ConversationContext>
  );
});
