/*
 * Draws the bar above a journal: a filter button, the filter bar next to it and, on request, a
 * switch between list and calendar. Button and bar share one handler, picked by feed type: a
 * family feed opens a choice of folders, other feeds the list of students. The handlers read
 * class, child and feed from the current route when they are pressed, not from the props. Choosing
 * a folder or another view ends in a move to a new path, so this component keeps no state of its
 * own.
 */
import { observer } from "mobx-react-lite";
import { openFolderSelector, openStudentList } from "../../classes";
import { FEED_TYPES } from "../../console/constants/states";
import { journalCalendars } from "../../console/data/calendars";
import { classDataManager } from "../../console/data/class_data_manager";
import { IconButtonSwitch } from "../../console/elements/button_switches";
import { getJournalPath } from "../../console/navigation/journal_path";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { IconButton } from "../../design/core/icon_button";
import { Filter } from "../../design/icons/filter";
import { t } from "../../strings";
import { getChildPath } from "../feeds/family/child_names";
import { ClassFilterBar, type JournalFilters } from "./class_filter_bar";
import styles from "./journal_header.module.css";

interface JournalHeaderProps extends JournalFilters {
  feedType: string;
  /** Offers the calendar, too. */
  hasIconButtonSwitch?: boolean;
}

/** Above a journal: what it shows, and the ways to see something else. */
export const JournalHeader = observer(function JournalHeader(props: JournalHeaderProps) {
  const { feedType, hasIconButtonSwitch, ...filters } = props;
  const isFamily = feedType === FEED_TYPES.family;
  const open = isFamily ? chooseChildFolder : chooseStudent;
  return (
    <div className={styles.header}>
      <IconButton
        testId=":journal-filter-button"
        aria-label={t(isFamily ? "journalFeed:filterByFolder" : "journalFeed:filterByStudent")}
        onClick={open}
      >
        <Filter size={22} />
      </IconButton>
      <ClassFilterBar {...filters} feedType={feedType} onClick={open} />
      {hasIconButtonSwitch && (
        <IconButtonSwitch
          iconLeft="list"
          iconRight="calendar"
          labelLeft={t("journalFeed:feedSwitcher.feedView")}
          labelRight={t("journalFeed:feedSwitcher.calendarView")}
          isLeftButtonActive={feedType !== FEED_TYPES.calendar}
          onLeftClick={() => switchTo(FEED_TYPES.approved)}
          onRightClick={() => switchTo(FEED_TYPES.calendar)}
        />
      )}
    </div>
  );
});

/**
 * Read anew at every call, because the handlers stand outside the component. With no current route
 * it gives an empty object, so that destructuring it doesn't throw and the defaults of the callers
 * apply.
 */
const routeParams = () => router.current?.params ?? {};

function track(event: string): void {
  trackScreenEvent(event, "ClassJournalFeed", { class_id: routeParams().classId });
}

function chooseStudent(): void {
  const { classId = "", feedType = FEED_TYPES.approved } = routeParams();
  // For anyone but a student this is true before the class is looked up. For a student it depends
  // on the class record alone, and an absent flag counts as no.
  const canSeeClass =
    accountStore.currentRole !== "student" ||
    Boolean(classDataManager.get(classId).approved_items_visible_to_class);
  track("FilterByFolderOrStudent");
  openStudentList(classId, canSeeClass, feedType);
}

function chooseChildFolder(): void {
  const { childId = "", classId = "" } = routeParams();
  void openFolderSelector({ classId, childId }).result.then((folder) => {
    // Undefined leaves the page as it is. Anything else moves on: a folder gives its tag_id to the
    // path, while a null would pass this check and give a path without a folder.
    if (folder !== undefined) navService.goToPath(getChildPath(childId, classId, folder?.tag_id));
  });
}

/** The other view begins with everything. */
function switchTo(feedType: string): void {
  const { classId = "" } = routeParams();
  track(feedType === FEED_TYPES.calendar ? "JournalCalendarView" : "JournalListView");
  journalCalendars.drop(classId);
  // The && may leave false, null or an empty string here; the || turns each into undefined, so
  // that the path gets a real id or none.
  const studentId = (accountStore.currentRole === "student" && accountStore.personId) || undefined;
  navService.goToPath(getJournalPath({ classId, feedType, studentId }));
}
