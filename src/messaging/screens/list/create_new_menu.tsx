/*
 * Offers the button that begins a conversation or an announcement, in a form that depends on what
 * the person may do. There are three outcomes: a faded button that explains, a button that goes
 * straight to one kind of draft, or a button with a menu of both. Beginning something means going
 * to the fixed id of its draft through `goToConversation`. The early returns narrow the cases, so
 * the menu at the end can rely on announcements being allowed.
 */
import { observer } from "mobx-react-lite";
import type { MouseEvent } from "react";
import { IconButton } from "../../../design/core/icon_button";
import { Menu } from "../../../design/core/menu";
import { MenuItem, type MenuItemProps } from "../../../design/core/menu_item";
import { joinClasses } from "../../../design/core/join_classes";
import { Add } from "../../../design/icons/add";
import { Announcement } from "../../../design/icons/announcement";
import type { Icon } from "../../../design/icons/create_icon";
import { Messages } from "../../../design/icons/messages";
import { t } from "../../../strings";
import { conversations } from "../../conversations/conversations";
import { DRAFT_ANNOUNCEMENT_ID, DRAFT_CONVERSATION_ID } from "../../graphql/placeholder_ids";
import { CloseMenuButton } from "../frame/close_menu_button";
import { useMenuRoute } from "../frame/menu_route";
import { tellOnlyAnnouncements, tellOnlyReplies } from "../only_some_messages";
import styles from "./create_new_menu.module.css";
import { canCreateAnnouncement, canStartNewConversation, hasReplyEducation } from "./may_begin";

/** Begins a conversation or an announcement, or says why one can't. */
export const CreateNewMenu = observer(function CreateNewMenu({
  goToConversation,
}: {
  goToConversation: (id: string) => void;
}) {
  const isExplained = hasReplyEducation();
  // `canStart` can also be undefined while it isn't known; here that counts as no. The panel shows
  // this component only once it is known.
  const [canAnnounce, canStart] = [canCreateAnnouncement(), canStartNewConversation()];
  const menu = useMenuRoute();
  // Spread before the other props of each button, so that a label, class or test id given after it
  // replaces the one from here.
  const round = {
    className: styles.round,
    "aria-label": t("messaging:createNew.createNewMessage"),
    testId: ":msg-new-message-button",
  };

  // The button only looks disabled. It still takes the click, because the click is what brings up
  // the explanation.
  if (isExplained && !canAnnounce && !canStart) {
    return (
      <IconButton
        {...round}
        className={joinClasses(styles.round, styles.faded)}
        instrument="clickDisabledStartNewConversationButton"
        testId=":msg-new-message-button-disabled"
        onClick={() => void tellOnlyReplies()}
      >
        <Add />
      </IconButton>
    );
  }
  // One choice needs no menu. Somebody who may announce but not start gets the direct button only
  // if `isExplained` is false; otherwise the menu opens, with the conversation faded in it.
  // Somebody who may start but not announce goes directly to the draft of a conversation.
  if (!canAnnounce || (!canStart && !isExplained)) {
    const id = canAnnounce ? DRAFT_ANNOUNCEMENT_ID : DRAFT_CONVERSATION_ID;
    return (
      <IconButton
        {...round}
        aria-label={
          canAnnounce
            ? t("messaging:createNew.announcement.ariaLabel")
            : t("messaging:createNew.conversation.ariaLabel")
        }
        instrument={canAnnounce ? "startNewAnnouncement" : "startNewConversation"}
        eventProperties={{ type: id }}
        onClick={() => goToConversation(id)}
      >
        <Add />
      </IconButton>
    );
  }

  // Waits until the menu is closed before it goes on to the draft, so the two steps don't overlap.
  // `explain` keeps the same order for its message.
  const open = async (draftId: string) => {
    await menu.closeMenu();
    goToConversation(draftId);
  };
  const explain = async () => {
    await menu.closeMenu();
    await tellOnlyAnnouncements();
  };
  // Announcements are allowed from here on, and either `canStart` or `isExplained` is true. Hence
  // the first item needs no condition, while the second has two forms.
  return (
    <>
      <IconButton
        {...round}
        aria-haspopup
        aria-expanded={menu.isMenuOpen}
        onClick={({ currentTarget }: MouseEvent) => menu.openMenu(currentTarget)}
      >
        <Add />
      </IconButton>
      <Menu
        open={menu.isMenuOpen}
        anchorEl={menu.menuAnchorEl}
        onClose={() => void menu.closeMenu()}
        testId=":msg-new-message-button-menu"
        aria-label={t("messaging:createNew.createNewMessage")}
      >
        <CreateNewMenuItem
          icon={Announcement}
          title={t("messaging:createNew.announcement.title")}
          body={announcementBody(isExplained)}
          aria-label={t("messaging:createNew.announcement.ariaLabel")}
          testId=":msg-new-announcement-button"
          instrument="startNewConversation"
          eventProperties={{ type: DRAFT_ANNOUNCEMENT_ID }}
          onClick={() => void open(DRAFT_ANNOUNCEMENT_ID)}
        />
        <CreateNewMenuItem
          icon={Messages}
          title={t("messaging:createNew.conversation.title")}
          body={
            isExplained
              ? t("messaging:createNew.conversation.body")
              : t("messaging:createNew.conversation.bodyLegacy")
          }
          aria-label={t("messaging:createNew.conversation.ariaLabel")}
          {...(canStart
            ? {
                testId: ":msg-new-conversation-button",
                instrument: "startNewConversation",
                eventProperties: { type: DRAFT_CONVERSATION_ID },
                onClick: () => void open(DRAFT_CONVERSATION_ID),
              }
            : {
                className: styles.faded,
                testId: ":msg-new-conversation-button-disabled",
                instrument: "clickDisabledStartNewConversationMenuItem",
                // Reached only when `isExplained` is true, as the other case without `canStart`
                // has returned above with a single button.
                onClick: () => void explain(),
              })}
        />
        <CloseMenuButton testId=":msg-close-create-new-menu" onClick={() => void menu.closeMenu()} />
      </Menu>
    </>
  );
});

/**
 * Tells whether families can write first, but only where replies are explained. While `person`
 * isn't loaded, the text is the one saying that they can't.
 */
function announcementBody(isExplained: boolean): string {
  if (!isExplained) return t("messaging:createNew.announcement.body");
  return conversations.person?.canBeMessagedByFamiliesOfTaughtClasses
    ? t("messaging:createNew.announcement.bodyFamiliesCanInitiateConversations")
    : t("messaging:createNew.announcement.bodyFamiliesCannotInitiateConversations");
}

interface CreateNewMenuItemProps extends MenuItemProps {
  icon: Icon;
  title: string;
  body: string;
}

/**
 * An `aria-label` takes the place of an element's content for screen readers, so the body has to
 * be joined to it or it wouldn't be read out. The label stands after the spread props to replace
 * the shorter one, and callers have to pass one.
 */
function CreateNewMenuItem({ icon: ItemIcon, title, body, ...props }: CreateNewMenuItemProps) {
  return (
    <MenuItem {...props} aria-label={`${props["aria-label"]}: ${body}`}>
      <ItemIcon size={32} />
      <span className={styles.lines}>
        {title} <span className={styles.body}>{body}</span>
      </span>
    </MenuItem>
  );
}
