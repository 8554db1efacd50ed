/*
 * Provides the one menu that all bubbles of a conversation share. A bubble hands its message and
 * an anchor to the function in the ref, which stores the message and opens the menu through the
 * menu route. Only then is the inner menu mounted, and it works out its entries from permissions,
 * flags and the conversation's context. Most entries close the menu before they act, and editing
 * and removal may first ask in a dialog.
 */
import { observer } from "mobx-react-lite";
import { useImperativeHandle, useState, type ReactNode, type Ref } from "react";
import { accountStore } from "../../../core/account/account_store";
import { deviceInfo } from "../../../core/environment/device_info";
import { flagStore } from "../../../core/flags/flag_store";
import { Menu } from "../../../design/core/menu";
import { MenuItem, type MenuItemProps } from "../../../design/core/menu_item";
import { ask } from "../../../design/dialogs/ask";
import { copyText } from "../../../design/dialogs/copy_text";
import { Copy } from "../../../design/icons/copy";
import { Delete } from "../../../design/icons/delete";
import { Drawing } from "../../../design/icons/drawing";
import { Hide } from "../../../design/icons/hide";
import { Info } from "../../../design/icons/info";
import { Messages } from "../../../design/icons/messages";
import { Show } from "../../../design/icons/show";
import { t } from "../../../strings";
import { isUserBlocked } from "../../conversations/blocking";
import type { Conversation } from "../../conversations/conversation";
import { beginEdit, removeMessage } from "../../conversations/messages";
import { DraftStorageKey, getDraftValue, setDraftValue } from "../../drafts/draft_storage";
import type { Message } from "../../graphql/records";
import { peopleCache } from "../../people/people_cache";
import { nameOf } from "../list/conversation_subtitle";
import { useMenuRoute, type MenuRoute } from "../frame/menu_route";
import { BlockUserMenuItem } from "../recipients/block_user_menu_item";
import { useConversationContext } from "./conversation_context";
import { findEdited } from "./edit_message";
import { beginPrivateReply, canReplyPrivately } from "./private_reply";
import { shownBlockedMessages } from "./shown_blocked_messages";

/**
 * The anchor is the element at which the menu is placed.
 */
export type OpenMessageMenu = (message: Message, anchor: Element) => void;

interface MessageMenuProps {
  conversation: Conversation;
  /** Gets the function that opens it. */
  ref: Ref<OpenMessageMenu>;
}

/** One for all messages: if each followed the address for its own, hundreds would be drawn anew whenever one opens. */
export const MessageMenu = observer(function MessageMenu({ conversation, ref }: MessageMenuProps) {
  const menu = useMenuRoute();
  // Stays set after closing; whether anything shows is up to isMenuOpen. After a fresh mount there
  // is no message, so nothing is drawn even if the route counts as open.
  const [message, setMessage] = useState<Message>();
  // There is no dependency list, so the function is renewed after each render and uses the current
  // menu.
  useImperativeHandle(ref, () => (chosen, anchor) => {
    setMessage(chosen);
    menu.openMenu(anchor);
  });
  // While closed, the inner menu isn't mounted, so none of its lookups of people, flags or drafts
  // run.
  if (!message || !menu.isMenuOpen) return null;
  // The chosen object may be outdated by now, so the record is looked up again by id. If the
  // conversation has none, the chosen one serves.
  const current = conversation.findMessage(message.id) ?? message;
  return <OpenMenu conversation={conversation} message={current} menu={menu} />;
});

interface OpenMenuProps {
  conversation: Conversation;
  message: Message;
  menu: MenuRoute;
}

/** Everything that one can do with a message. The service decides again. */
const OpenMenu = observer(function OpenMenu({ conversation, message, menu }: OpenMenuProps) {
  const { id, content, authorId, isRemoved, permissions } = message;
  const { isReadOnly, showMessageInfo, goToConversation } = useConversationContext();
  // The prefix tells messages that the service knows from those still on their way; MessageStatus
  // tests the same. Only the former have an info entry.
  const isSent = id.startsWith("msg");
  // All four must hold. The last keeps a second edit from starting while another message of the
  // conversation is being edited.
  const canEdit =
    flagStore.isOn("messaging-gc-enable-message-edit") &&
    permissions?.canEdit &&
    !isReadOnly &&
    !findEdited(conversation);
  // Without a cached person the entry for blocking is left out.
  const author = peopleCache.getCachedPerson(authorId)?.person;
  // Decides both the icon and the label of the entry that toggles a blocked author's message.
  const isVisible = shownBlockedMessages.has(id);

  /** The menu's step is taken back first. */
  const after = (act: () => unknown) => async () => {
    // Closing takes back a step of navigation. An act that navigates, such as showing the message
    // info, has to wait for it, or its own step could be the one taken back. If closing fails, the
    // act doesn't run.
    await menu.closeMenu();
    await act();
  };
  // The props are spread before onClick, so none of them can replace the handler that closes the
  // menu first.
  const entry = (icon: ReactNode, label: string, act: () => unknown, props?: MenuItemProps) => (
    <MenuItem {...props} onClick={() => void after(act)()}>
      {icon}
      {label}
    </MenuItem>
  );

  // Copying is the entry that does it the other way round: it starts within the click and closes
  // the menu afterwards, because browsers may refuse a clipboard write that comes after a wait. If
  // copying fails, the menu stays open.
  return (
    <Menu
      id="long-menu"
      open={menu.isMenuOpen}
      anchorEl={menu.menuAnchorEl}
      onClose={() => void menu.closeMenu()}
      aria-label={t("messaging:messageHeader")}
    >
      {deviceInfo.isTouchEnabled && content && (
        <MenuItem
          instrument="copyMessageText"
          testId=":msg-copy-message-text"
          onClick={() => void copyText(content).then(menu.closeMenu)}
        >
          <Copy />
          {t("messaging:copyMessageText")}
        </MenuItem>
      )}
      {canEdit &&
        entry(
          <Drawing />,
          t("messaging:editMessage.menuItem"),
          () => warnOnce().then((agrees) => agrees && beginEdit(conversation.id, message)),
          {
            instrument: "selectEditMessage",
            testId: ":msg-edit-message",
          },
        )}
      {!isReadOnly &&
        canReplyPrivately(conversation, authorId) &&
        !flagStore.isOn("private-replies-v2") &&
        entry(
          <Messages />,
          t("messaging:privatelyReplyTo", { userName: nameOf(conversation, authorId) ?? "" }),
          () => goToConversation(beginPrivateReply(conversation, authorId, message)),
          {
            instrument: "replyToMessage",
            eventProperties: { from: "ReplyToMenuItem" },
            testId: ":msg-reply-to-message",
          },
        )}
      {isSent &&
        entry(<Info />, t("messaging:viewMessageInfoMenuItem"), () => showMessageInfo(id), {
          instrument: "viewMessageHistory",
          testId: ":msg-show-message-info",
        })}
      {!isRemoved &&
        !isReadOnly &&
        permissions?.canRemove &&
        entry(<Delete />, t("messaging:removeMessage.menuItem"), () => askAndRemove(id), {
          color: "error",
          instrument: "removeMessage",
          testId: ":msg-remove-message",
        })}
      {!isReadOnly &&
        isUserBlocked(authorId) &&
        entry(
          isVisible ? <Hide /> : <Show />,
          isVisible ? t("messaging:hideMessage") : t("messaging:showMessage"),
          () => shownBlockedMessages.toggle(id),
          { instrument: "toggleMessageVisibility", testId: ":msg-toggle-message-visibility" },
        )}
      {!isReadOnly && author?.canBlockUser && (
        <BlockUserMenuItem
          blockeeId={authorId}
          blockeeName={nameOf(conversation, authorId)}
          closeMenu={menu.closeMenu}
        />
      )}
    </Menu>
  );
});

/** Readers don't hear of changes. One is told so once on each device. */
async function warnOnce(): Promise<boolean> {
  // The mark is stored under the person's id, so another person on the same device is asked too.
  const personId = accountStore.authUser?.person_id;
  // Once agreed, later edits go straight on without a dialog.
  if (getDraftValue(DraftStorageKey.HAS_SEEN_EDIT_WARNING, personId)) return true;
  const agrees = await ask({
    title: { i18nKey: "messaging:editMessage.confirmationTitle" },
    message: { i18nKey: "messaging:editMessage.confirmationMessage" },
    ok: { i18nKey: "messaging:editMessage.confirmationButton" },
    testId: ":msg-confirm-edit-btn",
    isTracked: true,
  });
  // Only agreement is stored. After a refusal the caller doesn't begin the edit, and the next
  // attempt asks again.
  if (agrees) setDraftValue(DraftStorageKey.HAS_SEEN_EDIT_WARNING, true, personId);
  return agrees;
}

/**
 * Asks each time, unlike the warning about edits. It runs through the menu's wrapper, so the menu
 * is closed before the dialog opens.
 */
async function askAndRemove(messageId: string): Promise<void> {
  const agrees = await ask({
    title: { i18nKey: "messaging:removeMessage.confirmationTitle" },
    message: { i18nKey: "messaging:removeMessage.confirmationText" },
    ok: { i18nKey: "messaging:removeMessage.confirmationButton" },
    tone: "DANGER",
    testId: ":msg-remove-confirm",
    isTracked: true,
  });
  // A refusal ends here without an error, and nothing is sent.
  if (agrees) await removeMessage(messageId);
}
