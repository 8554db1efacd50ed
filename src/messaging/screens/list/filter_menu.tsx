/*
 * Draws a button and the menu that it opens, to choose which conversations the list shows. The
 * choice isn't kept here: it arrives as filterState and leaves through setFilter, so the button
 * and the marked entry change only when the parent passes the new state back. Roles, classes and
 * flags decide which groups of entries appear. Whether the menu is open, and at which element, is
 * held by useMenuRoute, to which the button hands itself on a click.
 */
import { observer } from "mobx-react-lite";
import { Fragment, type ReactNode } from "react";
import { accountStore } from "../../../core/account/account_store";
import { isStudentOnly } from "../../../core/account/roles";
import { flagStore } from "../../../core/flags/flag_store";
import type { ClassSummary } from "../../../core/records/account";
import { Badge } from "../../../design/core/badge";
import { Button } from "../../../design/core/button";
import { IconButton } from "../../../design/core/icon_button";
import { Menu } from "../../../design/core/menu";
import { MenuDivider, MenuItem } from "../../../design/core/menu_item";
import { Announcement } from "../../../design/icons/announcement";
import { DownArrow } from "../../../design/icons/down_arrow";
import { Filter } from "../../../design/icons/filter";
import { Hide } from "../../../design/icons/hide";
import { Messages } from "../../../design/icons/messages";
import { t } from "../../../strings";
import { ConversationFilter, type ConversationFilterState } from "../../conversations/conversation_filter";
import { CloseMenuButton } from "../frame/close_menu_button";
import { useMenuRoute } from "../frame/menu_route";
import styles from "./filter_menu.module.css";

interface ConversationFilterMenuProps {
  filterState: ConversationFilterState;
  setFilter: (filter: ConversationFilterState) => void;
  /** Only an icon, beside the search. */
  compact: boolean;
}

/** Narrows the list to a kind of conversations, or to those of a class. */
export const ConversationFilterMenu = observer(function ConversationFilterMenu(
  props: ConversationFilterMenuProps,
) {
  const { filterState, setFilter } = props;
  const { filter, filteredClass } = filterState;
  const { authUser, classesForAllRoles } = accountStore;
  const { classesYouTeach, classesYouAttend, classesYourChildrenAttend } = classesForAllRoles;
  // Those who are only students get a shorter menu: no message types, and the classes they attend
  // follow without a divider or heading. While nobody is signed in this is false, which leads to
  // the longer form.
  const isStudent = authUser !== undefined && isStudentOnly(authUser);
  const menu = useMenuRoute();

  // Closes the menu first and reports the choice only when that is done; should closing fail, the
  // filter stays as it was. The click handlers don't wait for the promise, hence the void in front
  // of their calls.
  const choose = async (choice: ConversationFilterState) => {
    await menu.closeMenu();
    setFilter(choice);
  };
  // A row for a kind that needs no class. The name is never shown: it ends the instrument name and
  // looks up the test id, so "Hidden" gives selectConversationFilterHidden and
  // :message-filter-hidden. The choice carries no filteredClass, which drops a class chosen
  // earlier.
  const entry = (kind: ConversationFilter, label: string, icon: ReactNode, name: string) => (
    <MenuItem
      selected={filter === kind}
      className={filter === kind ? styles.selected : undefined}
      aria-label={label}
      instrument={`selectConversationFilter${name}`}
      testId={`:message-filter-${TEST_NAMES[name]}`}
      onClick={() => void choose({ filter: kind })}
    >
      {icon}
      {label}
    </MenuItem>
  );
  // Serves taught classes, attended ones and those of children alike. Test ids count from 1, so
  // the first class is :filter-class-1. The count starts again with every call, which is why just
  // one group asks for them: a second would repeat the same ids.
  const classEntries = (classes: readonly ClassSummary[], hasTestIds = false) =>
    classes.map((one, index) => {
      // Compares ids, not objects, so a class stays marked when its record has been loaded anew.
      // The filter is tested as well, because a filteredClass means something only together with
      // the Class kind. A class that stands in two groups is marked in both.
      const isSelected = filter === ConversationFilter.Class && filteredClass?.class_id === one.class_id;
      return (
        <MenuItem
          key={one.class_id}
          selected={isSelected}
          className={isSelected ? styles.selected : undefined}
          aria-label={one.name}
          instrument="selectConversationFilterClass"
          testId={hasTestIds ? `:filter-class-${index + 1}` : undefined}
          onClick={() => void choose({ filter: ConversationFilter.Class, filteredClass: one })}
        >
          <span className={styles.class} style={{ background: one.theme?.color ?? "var(--fadedPurple)" }}>
            {one.icon_url && <img src={one.icon_url} alt="" />}
          </span>
          {one.name}
        </MenuItem>
      );
    });

  return (
    <>
      <FilterToggle {...props} onClick={menu.openMenu} isOpen={menu.isMenuOpen} />
      <Menu
        open={menu.isMenuOpen}
        anchorEl={menu.menuAnchorEl}
        onClose={() => void menu.closeMenu()}
        hideBottomDrawerItemDividers
        className={styles.menu}
        aria-label={t("messaging:conversationFilters.filterYourMessages")}
      >
        {entry(
          ConversationFilter.AllMessages,
          t("messaging:conversationFilters.allMessages"),
          null,
          "AllMessages",
        )}
        {!isStudent && (
          <>
            <Heading>{t("messaging:conversationFilters.messageTypes")}</Heading>
            {entry(
              ConversationFilter.Announcements,
              t("messaging:conversationFilters.announcements"),
              <Announcement />,
              "Announcements",
            )}
            {entry(
              ConversationFilter.Conversations,
              t("messaging:conversationFilters.conversations"),
              <Messages />,
              "Conversations",
            )}
          </>
        )}
        {classesYouTeach.length > 0 && (
          <>
            <MenuDivider />
            <Heading>{t("messaging:conversationFilters.classesYouTeach")}</Heading>
            {classEntries(classesYouTeach, true)}
          </>
        )}
        {classesYouAttend.length > 0 && (
          <>
            {!isStudent && (
              <>
                <MenuDivider />
                <Heading>{t("messaging:conversationFilters.classesYouAttend")}</Heading>
              </>
            )}
            {classEntries(classesYouAttend)}
          </>
        )}
        {classesYourChildrenAttend.map(({ child, classes }) => (
          <Fragment key={child.person_id}>
            <MenuDivider />
            <Heading>
              {t("messaging:conversationFilters.classesYourChildAttends", { childName: child.display_name })}
            </Heading>
            {classEntries(classes)}
          </Fragment>
        ))}
        {flagStore.isOn("enable-hide-conversations") && (
          <>
            <MenuDivider />
            {entry(ConversationFilter.Hidden, hiddenLabel(), <Hide />, "Hidden")}
          </>
        )}
        <CloseMenuButton testId=":close-conversation-filter-menu-btn" onClick={() => void menu.closeMenu()} />
      </Menu>
    </>
  );
});

/**
 * Keyed by the name passed to entry. A new kind needs a line here too: the type accepts any string
 * as a key, so the compiler won't report a missing one. It may stand below the component because
 * it is read only while rendering, when the module has already run.
 */
const TEST_NAMES: Record<string, string> = {
  AllMessages: "all",
  Announcements: "announcements",
  Conversations: "conversations",
  Hidden: "hidden",
};

/**
 * Shared by the menu entry and the button, so that both use the same words under either state of
 * the flag.
 */
function hiddenLabel(): string {
  return flagStore.isOn("allow-manual-closing-of-conversations")
    ? t("messaging:conversationFilters.archivedAndHidden")
    : t("messaging:conversationFilters.hidden");
}

function Heading({ children }: { children: ReactNode }) {
  return <div className={styles.heading}>{children}</div>;
}

interface FilterToggleProps extends ConversationFilterMenuProps {
  isOpen: boolean;
  /**
   * Takes the element, not the event, since the menu needs something to be anchored to.
   */
  onClick: (anchor: Element) => void;
}

function FilterToggle({ filterState, compact, isOpen, onClick }: FilterToggleProps) {
  const { filter, filteredClass } = filterState;
  // Decides about the dot on the compact button. A chosen class or kind gets one; a text search
  // doesn't, although it is a filter in the state as well.
  const isShown = filter !== ConversationFilter.AllMessages && filter !== ConversationFilter.TextSearch;
  // Both forms of the button carry the same label, state and test id, so screen readers and tests
  // find either in the same way.
  const shared = {
    "aria-label": t("messaging:conversationFilters.filterYourMessages"),
    "aria-haspopup": true,
    "aria-expanded": isOpen,
    instrument: "openConversationFiltersMenu",
    testId: ":message-filter-toggle",
    // The current target is the button itself, even when the click lands on the icon inside it, so
    // the menu is anchored to the whole button.
    onClick: ({ currentTarget }: { currentTarget: Element }) => onClick(currentTarget),
  } as const;
  if (compact) {
    return (
      <IconButton {...shared}>
        {isShown ? (
          <Badge variant="dot" color="primary">
            <Filter />
          </Badge>
        ) : (
          <Filter />
        )}
      </IconButton>
    );
  }
  // Kinds without a line here, such as AllMessages and TextSearch, come out undefined and fall
  // back to the label for all messages, as does Class without a chosen class. The whole table is
  // built on each render, whatever the filter, so reading the class name has to allow for there
  // being no class.
  const names = {
    [ConversationFilter.Announcements]: t("messaging:conversationFilters.announcements"),
    [ConversationFilter.Conversations]: t("messaging:conversationFilters.conversations"),
    [ConversationFilter.Class]: (filteredClass as ClassSummary | undefined)?.name,
    [ConversationFilter.Hidden]: hiddenLabel(),
  };
  return (
    <Button {...shared} variant="outlined" fullWidth className={styles.toggle} endIcon={<DownArrow />}>
      {names[filter as keyof typeof names] ?? t("messaging:conversationFilters.allMessages")}
    </Button>
  );
}
