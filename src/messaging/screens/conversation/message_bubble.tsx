/*
 * Draws one message of a conversation with its author, content, timestamp, translation, status and
 * the way into its menu. MessageBubble picks one of three bodies: a notice for a removed message,
 * the composer during an edit, or else MessageCard. It works out the translation, the private
 * reply and the menu button once and hands them down, so the card needs nothing of the
 * conversation. The card in turn decides whether the content may be seen. The bubble has to render
 * within a ConversationContext, which tells whether it is read-only and how to go elsewhere.
 */
import { observer } from "mobx-react-lite";
import { useMemo, useRef, type ReactNode } from "react";
import { accountStore } from "../../../core/account/account_store";
import { deviceInfo } from "../../../core/environment/device_info";
import { flagStore } from "../../../core/flags/flag_store";
import type { RequestState } from "../../../core/store/request_state";
import { ButtonBase } from "../../../design/core/button_base";
import { CircularProgress } from "../../../design/core/circular_progress";
import { IconButton } from "../../../design/core/icon_button";
import { joinClasses } from "../../../design/core/join_classes";
import { Delete } from "../../../design/icons/delete";
import { Lock } from "../../../design/icons/lock";
import { More } from "../../../design/icons/more";
import { Linkify } from "../../../design/text/linkify";
import { useIsWidescreen } from "../../../design/theme/use_is_widescreen";
import { getDeviceDetectedLanguage, StringTrans, t } from "../../../strings";
import { isUserBlocked } from "../../conversations/blocking";
import type { Conversation } from "../../conversations/conversation";
import { messageItemOf } from "../../conversations/message_items";
import { WELCOME_MESSAGE_ID } from "../../conversations/welcome_message";
import { draftOf } from "../../drafts/draft";

import type { Message } from "../../graphql/records";
import { PersonAvatar } from "../../people/avatars";
import type { AttachmentTranslation } from "../attachment/attachment_card";
import { MessageAttachment } from "../attachment/message_attachment";
import { LinkPreviews } from "../attachment/link_preview";
import { LinkedConversationLink } from "../attachment/linked_conversation";
import { findMessageLinks, messageLinks, MOST_PREVIEWS } from "../attachment/message_links";
import { useLongPress } from "../frame/use_long_press";
import { wordsOf } from "../list/conversation_list_item_content";
import { nameOf } from "../list/conversation_subtitle";
import { describePerson } from "../recipients/describe_person";
import { blockedOrDisconnectedPrefix } from "../recipients/relationship_text";
import { useConversationContext } from "./conversation_context";
import { EditMessage } from "./edit_message";
import { languageName } from "./languages";
import styles from "./message_bubble.module.css";
import type { OpenMessageMenu } from "./message_menu";
import { MessageStatus } from "./message_status";
import { MessageTimestamp } from "./message_timestamp";
import { useMessageTranslation } from "./message_translation";
import { removalOf } from "./plain_message";
import { beginPrivateReply, canReplyPrivately } from "./private_reply";
import { isMessageVisible } from "./shown_blocked_messages";

/** Of the button, for those who hear it. */
const LONGEST_NAME = 60;

interface MessageBubbleProps {
  conversation: Conversation;
  message: Message;
  /** Of one that is on its way, or whose edit is. */
  requestState?: RequestState;
  /** Whose messages stand on the right; the reader's, unless an administrator looks at those of somebody else. */
  fromPersonId?: string;
  /**
   * Called with the message and an element: the bubble's column after a long press, or the button
   * with the dots when that was pressed.
   */
  openMenu: OpenMessageMenu;
}

/** A message within its conversation, with everything that one can do with it. */
export const MessageBubble = observer(function MessageBubble(props: MessageBubbleProps) {
  const { conversation, message, requestState, openMenu } = props;
  const { fromPersonId = accountStore.authUser?.person_id } = props;
  const { id, authorId } = message;
  const { isReadOnly, goToConversation } = useConversationContext();
  // Decides more than the side: one's own messages have no author picture and no translation
  // control, but carry a status line unless they are removed.
  const isOwn = authorId === fromPersonId;
  const isWidescreen = useIsWidescreen();
  const bubble = useRef<HTMLDivElement>(null);
  // Called for own and removed messages too, because hooks can't be conditional; the markup below
  // decides whether the result is used.
  const translation = useMessageTranslation(message);
  const link = message.linkedConversationEdge;
  // The conversation's draft holds a single id, so beginning to edit another message ends the edit
  // shown here.
  const isEditing = draftOf(conversation.id).editingMessageId === id;

  // Stays undefined where no private reply is possible, which also keeps its button away. When
  // pressed, it begins the reply first, as that returns the id of the conversation to go to.
  const onReply =
    !isReadOnly && canReplyPrivately(conversation, authorId)
      ? () => goToConversation(beginPrivateReply(conversation, authorId, message))
      : undefined;
  // Of one that isn't sent yet there is nothing to know.
  const hasMenu = id.startsWith("msg") || (deviceInfo.isTouchEnabled && Boolean(message.content));
  // There is one way into the menu, never two: a long press on a narrow touch device, the dots
  // anywhere else, a wide touch screen included. A pending message with text thus has a menu on a
  // touch device, while one with only a post has none.
  const opensByHold = deviceInfo.isTouchEnabled && !isWidescreen;
  // The hold is off during an edit, else a long press to select words in the field would open the
  // menu. The ref is read only when the press fires, by which time the column is mounted.
  const hold = useLongPress(
    hasMenu && opensByHold && !isEditing ? () => openMenu(message, bubble.current!) : undefined,
  );
  // Is false when there is no menu or a hold opens it, and React renders nothing for false, so it
  // can be placed in the footer and in the removed card without a check. The spoken name is cut:
  // of a text with 200 characters, the first 60 follow "more: ".
  const dots = hasMenu && !opensByHold && (
    <IconButton
      size="small"
      color="inherit"
      aria-label={`more: ${wordsOf(message).slice(0, LONGEST_NAME)}`}
      aria-controls="long-menu"
      aria-haspopup
      instrument="openMessageMenu"
      testId=":msg-bubble-options"
      onClick={({ currentTarget }) => openMenu(message, currentTarget)}
    >
      <More size={16} />
    </IconButton>
  );
  // Standing on the right doesn't prove that the reader wrote it: in read-only mode fromPersonId
  // may be somebody else, so the name is shown there instead of "you". Messages of others get a
  // status line only in read-only mode or when their translation has failed, and removed ones get
  // none.
  return (
    <div className={joinClasses(styles.message, isOwn && styles.own, isEditing && styles.editing)}>
      {!isOwn && <AuthorPicture {...props} />}
      <div ref={bubble} className={styles.column} data-testid=":msg-bubble-container" {...hold}>
        {!isOwn || isReadOnly ? (
          <AuthorName {...props} />
        ) : (
          <span className={styles.heard}>{t("messaging:you")}</span>
        )}
        {link && <LinkedConversationLink link={link} onGo={() => goToConversation(link.conversationId)} />}
        {message.isRemoved ? (
          <RemovedMessageCard message={message}>{dots}</RemovedMessageCard>
        ) : isEditing ? (
          <EditMessage conversation={conversation} message={message} />
        ) : (
          <MessageCard
            message={message}
            isPending={requestState !== undefined}
            isPrivateReply={Boolean(link) && isOwn && flagStore.isOn("announcement-reply-snippet-v2")}
            text={translation.content}
            translation={{
              toggle:
                !isOwn && translation.canTranslate ? () => void translation.toggle("attachment") : undefined,
              isShown: translation.isShown,
              isLoading: translation.isLoading,
              label: translation.label,
              text: translation.itemText,
            }}
            footer={
              <>
                <span className={styles.when}>
                  <span data-testid=":msg-bubble-timestamp">
                    <MessageTimestamp timestamp={message.createDate} />
                    {message.hasEdits && ` (${t("messaging:edited").toLowerCase()})`}
                  </span>
                  {!isOwn && translation.canTranslate && (
                    <TranslationControl translation={translation} language={message.detectedLang} />
                  )}
                  {onReply && flagStore.isOn("private-replies-v2") && (
                    <ButtonBase
                      className={styles.small}
                      instrument="replyToMessage"
                      eventProperties={{ from: "PrivateReplyButton" }}
                      testId=":private-reply-button"
                      onClick={onReply}
                    >
                      {(conversation.ownerIds?.length ?? 0) > 1
                        ? t("messaging:privatelyReplyTo", { userName: nameOf(conversation, authorId) ?? "" })
                        : t("messaging:privatelyReply")}
                    </ButtonBase>
                  )}
                </span>
                {dots}
              </>
            }
          />
        )}
        {(isOwn || isReadOnly || translation.error) && !message.isRemoved && (
          <MessageStatus
            conversation={conversation}
            message={message}
            requestState={requestState}
            error={
              translation.error &&
              (translation.error.debugMessage || <StringTrans localizationKey={translation.error.uiTitle} />)
            }
            isOwn={isOwn}
          />
        )}
      </div>
    </div>
  );
});

interface MessageCardProps {
  message: Message;
  /**
   * True as soon as the bubble has a requestState, whatever that state is. It also holds back the
   * link previews.
   */
  isPending?: boolean;
  /** The reader's own, to an announcement. */
  isPrivateReply: boolean;
  /** In place of its own words. */
  text?: string;
  /** Of its post. */
  translation: AttachmentTranslation;
  /**
   * Built by MessageBubble, since the reply button in it depends on the conversation.
   */
  footer?: ReactNode;
}

const MessageCard = observer(function MessageCard(props: MessageCardProps) {
  const { message, isPending, isPrivateReply, text, translation, footer } = props;
  const { id, content, item } = message;
  // Governs the whole card: when false, the post and the previews are dropped and a notice
  // replaces the words, even if the message had none. The footer stays in either case.
  const isVisible = isMessageVisible(message);
  const post = isVisible ? item : null;
  const isWelcome = id === WELCOME_MESSAGE_ID;
  // Memoised by content, so the text is searched again only when it changes. The welcome message
  // yields no links and therefore no previews, and canFollow lets every address in it pass.
  const links = useMemo(() => (isWelcome ? [] : findMessageLinks(content)), [isWelcome, content]);
  // Mail addresses are nothing that the service could refuse.
  const canFollow = (address: string) =>
    isWelcome ||
    !findMessageLinks(address).length ||
    messageLinks.canFollow(address, links.length <= MOST_PREVIEWS);
  // A translation takes the place of the message's own words whenever there is one; only null or
  // undefined falls back to content. Whether the text block shows at all still depends on content,
  // so a message with only a post has none.
  return (
    <>
      {isVisible && !isPending && <LinkPreviews links={links} />}
      <div
        className={joinClasses(styles.card, post && styles.withPost, isPending && styles.pending)}
        data-testid=":msg-bubble"
      >
        {isPrivateReply && (
          <div className={styles.reply}>
            <Lock size={16} />
            {t("messaging:yourPrivateReply")}
          </div>
        )}
        {post && <MessageAttachment whole={messageItemOf(message)} item={post} translation={translation} />}
        {(content || !isVisible) && (
          <div className={styles.text} dir="auto" data-testid=":msg-bubble-contents">
            {isVisible ? (
              <Linkify className={styles.link} validate={canFollow}>
                {text ?? content}
              </Linkify>
            ) : (
              t("messaging:userBlocked")
            )}
          </div>
        )}
        <div className={styles.footer}>{footer}</div>
      </div>
    </>
  );
});

/**
 * The children are the dots, which keep the menu within reach after a removal. Where a hold opens
 * it, the column around this card handles the press.
 */
function RemovedMessageCard({ message, children }: { message: Message; children: ReactNode }) {
  return (
    <div className={styles.removed} data-testid=":msg-removed-message">
      <Delete size={16} />
      {removalOf(message)}
      {children}
    </div>
  );
}

const AuthorPicture = observer(function AuthorPicture({ conversation, message }: MessageBubbleProps) {
  const { authorId } = message;
  // Looks for the author among the conversation's people first, then takes the conversation's own
  // author if the ids match. Somebody found in neither place is passed on with a display name
  // alone.
  const edge = conversation.peopleConnection?.edges.find(({ personId }) => personId === authorId);
  const author = edge?.person ?? (conversation.author?.id === authorId ? conversation.author : undefined);
  const person = author ?? { displayName: nameOf(conversation, authorId) };
  // Only an explicit false on the edge forbids viewing; a missing edge or value counts as allowed.
  // The alternative text is empty because AuthorName already gives the name beside the picture.
  return (
    <PersonAvatar
      person={person}
      size={34}
      imageOnly
      altText=""
      blocked={isUserBlocked(authorId)}
      canView={edge?.canView !== false}
    />
  );
});

/** "Elena Herrera (Family of Mateo Herrera)" */
const AuthorName = observer(function AuthorName({ conversation, message }: MessageBubbleProps) {
  const { authorId } = message;
  // Supplies only what stands around the name. The name itself comes from nameOf, as it does for
  // the picture when no person is found.
  const { isBlocked, isDisconnected, children, relationship } = describePerson(authorId, { conversation });
  return (
    <div className={styles.author}>
      {blockedOrDisconnectedPrefix(isBlocked, isDisconnected)}
      <b>{nameOf(conversation, authorId)}</b>
      {children && ` ${children}`}
      {relationship && <>, {relationship}</>}
    </div>
  );
});

interface TranslationControlProps {
  /**
   * The result of the bubble's own hook call, not of a second one, so this control and the toggle
   * on the attachment work on the same translation.
   */
  translation: ReturnType<typeof useMessageTranslation>;
  language?: string | null;
}

function TranslationControl({ translation, language }: TranslationControlProps) {
  const { isShown, isLoading, label, toggle } = translation;
  // Is undefined for a language that is missing, undetermined or malformed, and the notice then
  // leaves it out. For "es" on a device set to "en-GB" it is "Spanish".
  const sourceLanguageName = languageName(language, getDeviceDetectedLanguage());
  return (
    <span>
      <ButtonBase
        className={styles.small}
        testId=":msg-bubble-translate"
        onClick={() => void toggle("message")}
      >
        {label}
      </ButtonBase>{" "}
      {isShown &&
        (sourceLanguageName
          ? t("messaging:translatedByGoogleWithLanguage", { sourceLanguageName })
          : t("messaging:translatedByGoogle"))}
      {isLoading && <CircularProgress size={13} color="inherit" />}
    </span>
  );
}
