/*
 * Draws one student's work for any controller built on the common base, which brings its own list,
 * calendar addresses and actions. The main column waits for the student, then shows posts or the
 * calendar, and the side column switches between the two and offers the filters. Choices of
 * classes and folders come back through the controller with the replies, so the panel and the
 * notice fill in later than the frame around them.
 */
import { observer } from "mobx-react-lite";
import { IconButtonSwitch } from "../../console/elements/button_switches";
import { Show } from "../../console/elements/show";
import { ButtonBase } from "../../design/core/button_base";
import { CircularProgress } from "../../design/core/circular_progress";
import { FolderSolid } from "../../design/icons/folder_solid";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { t } from "../../strings";
import { Calendar } from "../calendar/calendar";
import { EmptyState } from "../../console/elements/empty_state";
import { FeedPosts } from "./feed_posts";
import { OrgFilterList } from "./org_filter_list";
import type { StudentWorkController } from "./student_work_controller";
import styles from "./student_work_screen.module.css";

type Props = { controller: StudentWorkController };

/** The work of one student, and beside it the classes and folders to which one can narrow it. */
export const StudentWorkScreen = observer(function StudentWorkScreen({ controller }: Props) {
  // The student is null until the controller has begun to load them, for instance while it leads
  // on to an earlier selection. Then the column holds no list, and so nothing is drawn for an
  // address that is about to be replaced.
  const { isCalendar, student, filterData } = controller;
  // Choices that are not yet known count as present, so the panel stands there with its spinner.
  // Once they are known, one class and no folder keep it (1 + 0), while none of either (0 + 0)
  // takes it away.
  const hasChoices = !filterData || filterData.class_filters.length + filterData.tag_filters.length > 0;
  return (
    <div className={styles.screen}>
      <section id="feed_column" tabIndex={-1} className={styles.column}>
        <ScreenreaderHeader text="Student Journal" />
        <FilterNotice controller={controller} />
        {/* The student first: their name stands in the title, and their list must be theirs. */}
        {student && (
          <Show loaded={student}>
            {({ display_name }) =>
              isCalendar ? (
                <div className={styles.calendar}>
                  <Calendar
                    calendarType="student"
                    paths={controller.calendarPaths}
                    getPath={controller.getCalendarPath}
                    setFilterObj={controller.setFilterObj}
                    preventTaggedStudentClicks
                  />
                </div>
              ) : (
                <FeedPosts
                  list={controller.list}
                  actions={controller.actions}
                  empty={<NoWork controller={controller} name={display_name} />}
                />
              )
            }
          </Show>
        )}
      </section>
      <aside className={styles.side}>
        <IconButtonSwitch
          iconLeft="list"
          iconRight="calendar"
          labelLeft={t("journalFeed:feedSwitcher.feedView")}
          labelRight={t("journalFeed:feedSwitcher.calendarView")}
          isLeftButtonActive={!isCalendar}
          onLeftClick={() => controller.switchFeedType("studentFeed")}
          onRightClick={() => controller.switchFeedType("calendar")}
        />
        {hasChoices && (
          <div className={styles.panel}>
            <h2 className={styles.heading}>Select to Filter Portfolio by:</h2>
            {filterData ? (
              <OrgFilterList filters={filterData} controller={controller} />
            ) : (
              <CircularProgress className={styles.waiting} />
            )}
          </div>
        )}
      </aside>
    </div>
  );
});

/**
 * Both filters are null until the filter data is there, even if the address names a class or
 * folder, so the notice can appear after the first drawing. A class or folder missing from that
 * data still gets a general name, which keeps the reset button within reach.
 */
const FilterNotice = observer(function FilterNotice({ controller }: Props) {
  const { classFilter, folderFilter } = controller;
  if (!classFilter && !folderFilter) return null;
  return (
    <p className={styles.notice}>
      Filtering by: {classFilter?.class_name}
      {classFilter && folderFilter && " and "}
      {folderFilter && (
        <>
          <FolderSolid size={20} color={folderFilter.color} />
          {folderFilter.name}
        </>
      )}
      <ButtonBase className={styles.reset} onClick={controller.resetFilters}>
        Reset All Filters
      </ButtonBase>
    </p>
  );
});

/**
 * Names that are missing drop out before the rest is joined. Class Art and folder Drawings give
 * "in Art and Drawings", the folder alone gives "in Drawings", and with neither the sentence ends
 * in "yet".
 */
const NoWork = observer(function NoWork({ controller, name }: Props & { name: string }) {
  const { classFilter, folderFilter } = controller;
  const place = [classFilter?.class_name, folderFilter?.name].filter(Boolean).join(" and ");
  return (
    <EmptyState>
      <p>
        Nothing has been added to {name}’s journal {place ? `in ${place}` : "yet"}. Check back soon!
      </p>
    </EmptyState>
  );
});
