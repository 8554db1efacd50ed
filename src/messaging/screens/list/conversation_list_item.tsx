/*
 * Draws a conversation in the list as one wide button, with an optional menu beside it for hiding
 * or showing it again. The list item works out the unread count and whether there is a menu, and
 * hands both to ConversationRow, which does the layout and the long press. The menu's state is
 * created in the item and shared with HideMenu, so that a long press on the row and a click on the
 * button open the same menu.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef, type ReactNode } from "react";
import { flagStore } from "../../../core/flags/flag_store";
import { queryPreservingHistory } from "../../../core/routing/history";
import { MESSAGING_BASE_ROUTE } from "../../../core/routing/routing_utils";
import { useEventTracking } from "../../../core/tracking/tracking_context";
import { Badge } from "../../../design/core/badge";
import { ButtonBase } from "../../../design/core/button_base";
import { IconButton } from "../../../design/core/icon_button";
import { Menu } from "../../../design/core/menu";
import { MenuItem } from "../../../design/core/menu_item";
import { joinClasses } from "../../../design/core/join_classes";
import { Hide } from "../../../design/icons/hide";
import { More } from "../../../design/icons/more";
import { Show } from "../../../design/icons/show";
import { t } from "../../../strings";
import type { Conversation } from "../../conversations/conversation";
import { ConversationFilter } from "../../conversations/conversation_filter";
import { loadConversation } from "../../conversations/conversation_loading";
import { conversations } from "../../conversations/conversations";
import { setHidden } from "../../conversations/conversation_settings";
import { WELCOME_CONVERSATION_ID } from "../../conversations/welcome_message";
import { CloseMenuButton } from "../frame/close_menu_button";
import { useMenuRoute, type MenuRoute } from "../frame/menu_route";
import { useLongPress } from "../frame/use_long_press";
import { conversationTitle } from "../recipients/conversation_title";
import { ConversationListItemContent } from "./conversation_list_item_content";
import styles from "./conversation_list_item.module.css";

interface ConversationListItemProps {
  conversation: Conversation;
  isSelected: boolean;
  goToConversation: (id: string) => void;
  /**
   * Takes away the unread count, the early loading that hangs on it, and the menu.
   */
  isReadOnly?: boolean;
  /** From 0, among those that a search has found. */
  searchResultIndex?: number;
}

export const ConversationListItem = observer(function ConversationListItem({
  conversation,
  isSelected,
  goToConversation,
  isReadOnly,
  searchResultIndex,
}: ConversationListItemProps) {
  const { id, isLoaded, isArchived, readStatus } = conversation;
  // Falls to 0 for a read-only row or a missing read status, and 0 means neither a badge nor early
  // loading.
  const unreadCount = (!isReadOnly && readStatus?.unreadCount) || 0;
  const canHide = flagStore.isOn("enable-hide-conversations");
  // The welcome conversation and archived ones can't be hidden from here, and neither can any
  // while the flag is off.
  const hasMenu = canHide && !isReadOnly && !isArchived && id !== WELCOME_CONVERSATION_ID;
  const menu = useMenuRoute();
  const row = useRef<HTMLDivElement>(null);
  const { trackEvent } = useEventTracking();

  // What is new opens without a wait.
  useEffect(() => {
    // Skips what is loaded already. A load that fails isn't repeated by this effect until the
    // unread count changes or the row mounts anew.
    if (unreadCount && !isLoaded) void loadConversation(id);
  }, [unreadCount, isLoaded, id]);

  const open = () => {
    // Compared with undefined because 0 is a valid index: the first result must be tracked too,
    // and it is sent as position 1.
    if (searchResultIndex !== undefined) {
      trackEvent("clickMessagesSearchResult", { position: searchResultIndex + 1 });
    }
    trackEvent("goToConversation", { conversationId: id });
    goToConversation(id);
  };

  // A long press anchors the menu to the whole row, a click to the small button. The ref is set by
  // then, since a press needs a mounted row. Without a menu the long press is undefined.
  return (
    <ConversationRow
      rowRef={row}
      isSelected={isSelected}
      className={hasMenu ? styles.withToggle : undefined}
      testId=":conversation-list-item"
      onClick={open}
      onLongPress={hasMenu ? () => menu.openMenu(row.current!) : undefined}
      content={
        <ConversationListItemContent
          conversation={conversation}
          isSelected={isSelected}
          unread={unreadCount > 0 ? <UnreadCount count={unreadCount} /> : undefined}
        />
      }
    >
      {hasMenu && <HideMenu conversation={conversation} menu={menu} isSelected={isSelected} />}
    </ConversationRow>
  );
});

/**
 * The label gives screen readers a phrase in place of a bare number. The caller leaves this out
 * when the count is 0.
 */
function UnreadCount({ count }: { count: number }) {
  return (
    <span
      className={styles.unread}
      // eslint-disable-next-line jsx-a11y/prefer-tag-over-role -- a number with words of its own
      role="img"
      aria-label={t("messaging:unreadMessageCountLabel", { count })}
    >
      <Badge badgeContent={count} />
    </span>
  );
}

interface ConversationRowProps {
  isSelected: boolean;
  onClick: () => void;
  onLongPress?: () => void;
  content: ReactNode;
  className?: string;
  testId?: string;
  rowRef?: React.Ref<HTMLDivElement>;
  /** Buttons beside the one that opens the conversation. */
  children?: ReactNode;
}

/**
 * The layout of a row without any knowledge of conversations, so it can carry other content as
 * well. The children stand beside the main button and not inside it, since a button may not hold
 * another. The long press listens on the surrounding element and so covers both. useLongPress is
 * called on every render, even without a handler, as hooks must be.
 */
export function ConversationRow(props: ConversationRowProps) {
  const { isSelected, onClick, onLongPress, content, className, testId, rowRef, children } = props;
  return (
    <div
      ref={rowRef}
      className={joinClasses(styles.row, isSelected && styles.selected, className)}
      {...useLongPress(onLongPress)}
    >
      <ButtonBase
        className={styles.button}
        aria-current={isSelected || undefined}
        testId={testId}
        onClick={onClick}
      >
        {content}
      </ButtonBase>
      {children}
    </div>
  );
}

interface HideMenuProps {
  conversation: Conversation;
  menu: MenuRoute;
  isSelected: boolean;
}

const HideMenu = observer(function HideMenu({ conversation, menu, isSelected }: HideMenuProps) {
  const { id } = conversation;
  // The list on show decides between hiding and showing again; the conversation itself isn't
  // asked.
  const isHiddenShown = conversations.filter.filter === ConversationFilter.Hidden;
  const deed = isHiddenShown ? "unhideConversation" : "hideConversation";
  const choose = async () => {
    // Awaited so that the menu's own step in the route is gone before the address is replaced
    // below.
    await menu.closeMenu();
    // Not awaited, so a selected conversation is left at once, whatever becomes of the request.
    void setHidden(id, !isHiddenShown);
    // It isn't in this list any more.
    if (isSelected) queryPreservingHistory.replace(`/${MESSAGING_BASE_ROUTE}/`);
  };
  // The label includes the conversation's title, as otherwise the menu buttons of all rows would
  // sound alike. The same deed names both the tracked event and the string of the entry.
  return (
    <>
      <IconButton
        className={styles.toggle}
        aria-label={`${t("messaging:conversationListItemMenu.openLabel")}: ${conversationTitle(conversation)}`}
        aria-controls="long-menu"
        aria-haspopup
        aria-expanded={menu.isMenuOpen}
        instrument="openConversationListItemMenu"
        testId=":conversation-list-item-button"
        onClick={({ currentTarget }) => menu.openMenu(currentTarget)}
      >
        <More />
      </IconButton>
      <Menu
        id="long-menu"
        open={menu.isMenuOpen}
        anchorEl={menu.menuAnchorEl}
        onClose={() => void menu.closeMenu()}
      >
        <MenuItem
          instrument={deed}
          testId={isHiddenShown ? ":unhide-conversation" : ":hide-conversation"}
          onClick={() => void choose()}
        >
          {isHiddenShown ? <Show /> : <Hide />}
          {t(`messaging:conversationListItemMenu.${deed}`)}
        </MenuItem>
        <CloseMenuButton
          testId=":close-conversation-list-item-menu-btn"
          onClick={() => void menu.closeMenu()}
        />
      </Menu>
    </>
  );
});
