/*
 * Picks one of four texts: a fixed one for ordinary conversations, and for announcements one that
 * follows from two settings of `conversations.person`.
 */
import { observer } from "mobx-react-lite";
import { HELP_CENTER_URLS } from "../../../console/constants/links";
import { Link } from "../../../design/core/link";
import { t, Trans } from "../../../strings";
import { conversations } from "../../conversations/conversations";
import styles from "./draft_conversation.module.css";

/** Who will be able to answer. */
export const DraftDescription = observer(function DraftDescription({
  isAnnouncement,
}: {
  isAnnouncement: boolean;
}) {
  // May be missing. The announcement then says that no one can reply, as if
  // `canInitiateConversations` were false. The order of the branches matters: only behind that
  // check can the families' setting be read without `?.`.
  const { person } = conversations;
  // An array, as `components` takes it here, hence the `key`.
  const learnMore = [<Link key="more" href={HELP_CENTER_URLS.messagingSettings} target="_blank" />];
  return (
    <p className={styles.description}>
      {!isAnnouncement ? (
        t("messaging:draft.conversationDescription")
      ) : !person?.canInitiateConversations ? (
        <Trans i18nKey="messaging:draft.announcementDescriptionNoOneCanReply" components={learnMore} />
      ) : person.canBeMessagedByFamiliesOfTaughtClasses ? (
        t("messaging:draft.announcementDescriptionFamiliesCanReply")
      ) : (
        <Trans i18nKey="messaging:draft.announcementDescriptionFamiliesCannotReply" components={learnMore} />
      )}
    </p>
  );
});
