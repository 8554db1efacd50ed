/*
 * Chooses what to show where the conversation list has no messages. The tests go from narrow to
 * broad: a search text wins over a filter, and a filter over the role of the account. The views
 * for the roles share one layout and one button, whose click hands a placeholder id to
 * goToConversation, so moving to the draft is left to the caller. What a view offers depends on
 * the checks in may_begin and, for teachers, on the person record in conversations; the views that
 * read these stores are observers and follow their changes.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { HELP_CENTER_URLS } from "../../../console/constants/links";
import { accountStore } from "../../../core/account/account_store";
import { deviceInfo } from "../../../core/environment/device_info";
import { laterBuildSettings } from "../../../core/later_build_settings";
import { Button } from "../../../design/core/button";
import { Link } from "../../../design/core/link";
import { Add } from "../../../design/icons/add";
import { Announcement } from "../../../design/icons/announcement";
import type { Icon } from "../../../design/icons/create_icon";
import { Messages } from "../../../design/icons/messages";
import { t, Trans } from "../../../strings";
import { ConversationFilter } from "../../conversations/conversation_filter";
import { conversations } from "../../conversations/conversations";
import { DRAFT_ANNOUNCEMENT_ID, DRAFT_CONVERSATION_ID } from "../../graphql/placeholder_ids";
import styles from "./empty_state.module.css";
import { canCreateAnnouncement, canStartNewConversation } from "./may_begin";

interface EmptyStateProps {
  /**
   * Called from here with the id of a draft, not with that of an existing conversation.
   */
  goToConversation: (id: string) => void;
}

/** In place of messages, where there are none: what may come, and how to begin. */
export const ConversationListEmptyState = observer(function ConversationListEmptyState(
  props: EmptyStateProps,
) {
  // The search has to be tested first. ListSearch sets the TextSearch filter together with the
  // text, so the filter test below would catch a search too and answer with NothingMatches,
  // without the name that was looked for.
  const { filter, searchText } = conversations.filter;
  if (searchText) {
    return (
      <div className={styles.state}>
        <p className={styles.quiet}>
          {t("messaging:conversationListEmptyState.noThreadsWithAnyoneNamed", { userName: searchText })}
        </p>
        <SearchBetaNotice />
      </div>
    );
  }
  // Past this line the list is unfiltered, so being empty means that there are no messages yet. An
  // empty Hidden list, for example, stops here and suggests another filter instead of greeting a
  // beginner.
  if (filter !== ConversationFilter.AllMessages) return <NothingMatches />;
  switch (accountStore.currentRole) {
    case "teacher":
      return <TeacherEmptyState {...props} />;
    case "student":
      return (
        <ReaderEmptyState
          {...props}
          text={t("messaging:conversationListEmptyState.messagesFromYourTeachersWillAppearHere")}
          more={t("messaging:conversationListEmptyState.youCanCreateConversationsWithYourTeacher")}
          testId=":msg-student-empty-state-create-new-conversation"
        />
      );
    case "parent":
      return (
        <ReaderEmptyState
          {...props}
          text={t("messaging:conversationListEmptyState.messagesFromChildsTeachersWillAppearHere")}
          more={t("messaging:conversationListEmptyState.youCanCreateConversationsWithChildsTeacher")}
          testId=":msg-family-empty-state-create-new-conversation"
        />
      );
    case "org_admin":
      return (
        <Layout image={COMMUNITY} title={t("messaging:conversationListEmptyState.easilyMessageFamilies")}>
          <p>{t("messaging:conversationListEmptyState.adminEmptyState")}</p>
          <NewAnnouncement {...props} testId=":msg-admin-empty-state-create-new-announcement" />
        </Layout>
      );
    // A role that is missing or has no text of its own draws nothing.
    default:
      return null;
  }
});

function NothingMatches() {
  return (
    <div className={`${styles.state} ${styles.quiet}`}>
      <p>{t("messaging:conversationListEmptyState.noMessagesMatchedSearch")}</p>
      <p>{t("messaging:conversationListEmptyState.tryAnotherFilter")}</p>
    </div>
  );
}

const COMMUNITY = "/images/drawings/messaging_community.svg";
const CONNECTION = "/images/drawings/messaging_connection.svg";

/**
 * The picture has an empty alt, so screen readers pass over it, and the title and children have to
 * carry the whole message. Its fixed size keeps the text from jumping once the picture loads.
 */
function Layout({ image, title, children }: { image: string; title: string; children: ReactNode }) {
  return (
    <div className={styles.state}>
      <img src={image} alt="" width={144} height={144} />
      <h2>{title}</h2>
      {children}
    </div>
  );
}

interface BeginProps extends EmptyStateProps {
  draftId?: string;
  icon: Icon;
  variant?: "contained" | "text";
  testId: string;
}

function Begin({ icon: BeginIcon, variant = "contained", testId, goToConversation, ...props }: BeginProps) {
  // The draft id decides both where the click leads and what the button says. Left out, it becomes
  // DRAFT_CONVERSATION_ID with the conversation title; any other id gets the announcement title,
  // so a third kind of draft would need a label of its own here.
  const { draftId = DRAFT_CONVERSATION_ID } = props;
  return (
    <Button
      variant={variant}
      color="primary"
      size="large"
      startIcon={<BeginIcon />}
      testId={testId}
      onClick={() => goToConversation(draftId)}
    >
      {draftId === DRAFT_CONVERSATION_ID
        ? t("messaging:createNew.conversation.title")
        : t("messaging:createNew.announcement.title")}
    </Button>
  );
}

/**
 * Checks the permission itself, so a layout can place it without asking first: for those who may
 * not announce, it renders false, which React leaves blank. The draft id and icon stand after the
 * spread and so win over props of the same name.
 */
const NewAnnouncement = observer(function NewAnnouncement(props: EmptyStateProps & { testId: string }) {
  return canCreateAnnouncement() && <Begin {...props} draftId={DRAFT_ANNOUNCEMENT_ID} icon={Announcement} />;
});

/** For students and families. */
const ReaderEmptyState = observer(function ReaderEmptyState(
  props: EmptyStateProps & { text: string; more: string; testId: string },
) {
  // The invitation and its button depend on the same check and appear together. While the
  // permission is still undefined, only the first text shows, and the rest follows once the store
  // knows more.
  const { goToConversation, text, more, testId } = props;
  return (
    <Layout image={CONNECTION} title={t("messaging:conversationListEmptyState.noMessagesYet")}>
      <p>{text}</p>
      {canStartNewConversation() && (
        <>
          <p>{more}</p>
          <Begin icon={Add} goToConversation={goToConversation} testId={testId} />
        </>
      )}
    </Layout>
  );
});

const TeacherEmptyState = observer(function TeacherEmptyState(props: EmptyStateProps) {
  const { person } = conversations;
  // Both permissions must hold, the general one and the one for families of taught classes.
  // Without a person record the result is undefined, which counts as a no. A truthy result also
  // proves that person exists, and the code after the next return relies on that.
  const canStart = canStartNewConversation() && person?.canInitiateConversationsWithFamiliesOfTaughtClasses;
  const title = t("messaging:conversationListEmptyState.easilyMessageFamilies");
  const both = t("messaging:conversationListEmptyState.createConversationsAndAnnouncements");
  const announcementButton = (
    <NewAnnouncement {...props} testId=":msg-teacher-empty-state-create-new-announcement" />
  );
  if (!canStart) {
    return (
      <Layout image={COMMUNITY} title={title}>
        <p>{t("messaging:conversationListEmptyState.teacherEmptyStateTeacherCannotInitiate")}</p>
        {announcementButton}
      </Layout>
    );
  }
  // Reads person without a question mark because canStart was truthy, so this test can't move
  // above the previous one. Trans puts the link at the place that the translation marks with index
  // 0; the order of the array therefore matters, while the key only satisfies React.
  if (!person.canBeMessagedByFamiliesOfTaughtClasses) {
    return (
      <Layout image={COMMUNITY} title={title}>
        <p>{both}</p>
        <p>
          <Trans
            i18nKey="messaging:conversationListEmptyState.teacherEmptyStateFamiliesCannotInitiate"
            components={[<Link key="more" href={HELP_CENTER_URLS.messagingSettings} target="_blank" />]}
          />
        </p>
      </Layout>
    );
  }
  return (
    <Layout image={COMMUNITY} title={title}>
      <p>
        {both} {t("messaging:conversationListEmptyState.teacherEmptyStateFamiliesCanInitiate")}
      </p>
      <div className={styles.buttons}>
        {announcementButton}
        <Begin
          {...props}
          icon={Messages}
          variant="text"
          testId=":msg-teacher-empty-state-create-new-conversation"
        />
      </div>
    </Layout>
  );
});

/** Below the greeting, as long as that stands alone. */
export const FirstMessageHint = observer(function FirstMessageHint() {
  const deed = deviceInfo.isTouchEnabled ? "tap" : "click";
  // The two words complete the translation key below: a touch device and the right to announce
  // give description.tapCreateNew, neither of them gives description.clickCreateNewConversation.
  // That makes four possible keys, and each needs its string. The const assertion keeps the key a
  // literal type instead of a plain string.
  const button = canCreateAnnouncement() ? "CreateNew" : "CreateNewConversation";
  return (
    <div className={styles.first}>
      <Messages size={40} />
      <b>{t("messaging:conversationListEmptyState.title")}</b>
      {canStartNewConversation() && (
        <p>
          <Trans
            i18nKey={`messaging:conversationListEmptyState.description.${deed}${button}` as const}
            components={{ 1: <b /> }}
          />
        </p>
      )}
    </div>
  );
});

/** Asks those who search what they missed. */
export function SearchBetaNotice() {
  return (
    <div className={styles.beta}>
      {t("messaging:searchBeta.searchIsInBeta")}
      <Link href={laterBuildSettings.messagesSearchSurveyUrl} target="_blank">
        {t("messaging:searchBeta.fillOutShortSurvey")}
      </Link>
    </div>
  );
}
