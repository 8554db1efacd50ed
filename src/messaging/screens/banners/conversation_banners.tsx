/*
 * Chooses at most one strip of text for an open conversation. The value of isClosedToGroup decides
 * first: closed conversations go to the announcement branch, which treats recipients and others
 * differently, and the rest go to the family branch, where five conditions must hold together.
 * Either branch may still answer null, and then nothing is drawn. The components that choose are
 * observers, so a change in the stores they read, such as a flag or the account, makes them choose
 * again.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { HELP_CENTER_URLS } from "../../../console/constants/links";
import { accountStore } from "../../../core/account/account_store";
import { flagStore } from "../../../core/flags/flag_store";
import { Link } from "../../../design/core/link";
import { joinClasses } from "../../../design/core/join_classes";
import { useIsWidescreen } from "../../../design/theme/use_is_widescreen";
import { t, Trans } from "../../../strings";
import { isAnnouncementRecipient, isNonOwnerMember } from "../../conversations/conversation_utils";
import { conversations } from "../../conversations/conversations";

import { ClassRecipientRole } from "../../graphql/enums";
import type { ConversationRecord } from "../../graphql/records";
import { takesPrivateReplies } from "../conversation/private_reply";
import { hasRoomForMore } from "../frame/room_for_more";
import styles from "./banners.module.css";

/** The reader, somebody else, and a third who reads along. */
const SMALLEST_GROUP = 3;

/** Under the header of an open conversation: who can answer, and who reads along. */
export const ConversationBanners = observer(function ConversationBanners({
  conversation,
}: {
  conversation: ConversationRecord;
}) {
  if (!hasRoomForMore()) return null;
  return conversation.isClosedToGroup ? (
    <AnnouncementBanner conversation={conversation} />
  ) : (
    <FamilyRecipientBanner conversation={conversation} />
  );
});

const AnnouncementBanner = observer(function AnnouncementBanner({
  conversation,
}: {
  conversation: ConversationRecord;
}) {
  // Needed for the last text alone, but a hook has to run on each render in the same order, so it
  // stands before the early returns.
  const isWidescreen = useIsWidescreen();
  // This flag works in two ways: it silences the reminder for recipients, and for others it swaps
  // the general reminder for the one about families, provided that families are addressed.
  const hasReplyEducation = flagStore.isOn("messaging-reply-education");
  if (isAnnouncementRecipient(conversation, accountStore.authUser?.person_id ?? "")) {
    // The button for a private answer takes its place.
    if (hasReplyEducation || takesPrivateReplies(conversation)) return null;
    return <Banner>{t("messaging:announcementRecipientBannerReminder")}</Banner>;
  }
  // One class edge with the Family role is enough, even if other roles are addressed too. Without
  // a classesConnection this is undefined, which counts as no families, and the general reminder
  // at the end is used.
  const reachesFamilies = conversation.classesConnection?.edges.some(({ roles }) =>
    roles?.includes(ClassRecipientRole.Family),
  );
  if (hasReplyEducation && reachesFamilies) {
    // While there is no person, both settings are undefined, and the next line then shows nothing
    // instead of claiming that families can't reply.
    const { canInitiateConversations, canBeMessagedByFamiliesOfTaughtClasses } = conversations.person ?? {};
    // Just one combination gets past: canInitiateConversations true and
    // canBeMessagedByFamiliesOfTaughtClasses not. The others end here with null and don't fall
    // through to the general reminder.
    if (!canInitiateConversations || canBeMessagedByFamiliesOfTaughtClasses) return null;
    return (
      <Banner isWhole>
        <Trans
          i18nKey="messaging:announcementSenderBannerFamiliesCannotReply"
          components={{ 0: <Link href={HELP_CENTER_URLS.messagingSettings} target="_blank" /> }}
        />
      </Banner>
    );
  }
  return (
    <Banner>
      <Trans
        i18nKey={
          isWidescreen
            ? "messaging:announcementSenderBannerReminderMultiOwner"
            : "messaging:announcementSenderBannerReminderShortenedMultiOwner"
        }
        components={{ 0: <b /> }}
      />
    </Banner>
  );
});

/** Families may take a group for a talk with the teacher alone. */
const FamilyRecipientBanner = observer(function FamilyRecipientBanner({
  conversation,
}: {
  conversation: ConversationRecord;
}) {
  const { currentRole, authUser } = accountStore;
  // An unknown count becomes 0, which is below SMALLEST_GROUP, so the banner stays away until the
  // count is there.
  const { membersCount = 0, permissions } = conversation;
  const isShown =
    flagStore.isOn("messaging-reply-education") &&
    currentRole === "parent" &&
    membersCount >= SMALLEST_GROUP &&
    permissions?.canReply &&
    isNonOwnerMember(conversation, authUser, currentRole);
  if (!isShown) return null;
  // The count leaves out the reader: a group of 3 members is announced with 2.
  return (
    <Banner isWhole className={styles.family}>
      {t("messaging:conversationFamilyRecipientBanner", { count: membersCount - 1 })}
    </Banner>
  );
});

interface BannerProps {
  /** In as many lines as it takes; otherwise it ends in "…". */
  isWhole?: boolean;
  className?: string;
  children: ReactNode;
}

/**
 * Without isWhole the paragraph gets the oneLine class, so longer texts have to ask for their full
 * height.
 */
function Banner({ isWhole, className, children }: BannerProps) {
  return (
    <div className={joinClasses(styles.banner, className)}>
      <p className={isWhole ? undefined : styles.oneLine}>{children}</p>
    </div>
  );
}
