/*
 * Lays out the class journal: the navigation panel, the banners, the filters, and then either the
 * calendar or the feed. The controller decides what may be seen, and until it has granted access
 * neither the page nor its frame is filled. The feed receives its list, actions and filter from
 * the controller, and pulling it down calls the same refresh as the button in the banners. The
 * second argument of defineScreen derives the frame's view and title from the same controller.
 */
import { observer } from "mobx-react-lite";
import { Suspense } from "react";
import { classFrame, ClassNavContentStudents, ClassNavPanel } from "../../classes";
import { AfterFrame } from "../../console/elements/after_frame";
import { PullToRefresh } from "../../console/elements/pull_to_refresh";
import { defineScreen } from "../../console/screen";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { Calendar } from "../calendar/calendar";
import { JournalHeader } from "../filters/journal_header";
import { ClassBanners } from "./class_banners";
import { ClassController } from "./class_controller";
import { ClassEmptyState } from "./class_empty_state";
import { FeedPosts } from "./feed_posts";
import styles from "./feed_screen.module.css";

/**
 * The import starts when the field is first rendered, so its code isn't fetched through here while
 * the filter bar is off. The Suspense boundary in Filters covers the wait.
 */
const StudentOrGroupField = lazyComponent(() => import("../filters/student_or_group_field"));

type Props = { controller: ClassController };

export default defineScreen(
  ClassController,
  observer(function ClassScreen({ controller }) {
    const { classId, feedType, isCalendar } = controller;
    // This test has to come first. An archived class leaves hasAccessToClass false as well, so in
    // the other order the next line would return before the message.
    if (controller.isArchivedClass) return <p className={styles.archived}>This class has been archived.</p>;
    // Nothing is drawn before start has checked access, nor while somebody without access is being
    // sent away.
    if (!controller.hasAccessToClass) return null;
    const label = isCalendar ? "Class Journal Calendar" : "Class Journal Feed";
    // The key on the student list makes React mount it anew for each feed type, so no component
    // state passes from one to the other.
    return (
      <>
        <ClassNavPanel selectedFeedType="journal">
          <ClassNavContentStudents key={feedType} showClassList {...{ classId, feedType }} />
        </ClassNavPanel>
        <div className={styles.column}>
          <AfterFrame>
            <ClassBanners controller={controller} />
            <Filters controller={controller} />
            <section id="class-feed" aria-label={label} tabIndex={-1} data-testid=":class-feed">
              <ScreenreaderHeader text={label} />
              {isCalendar ? (
                <Calendar calendarType="class" />
              ) : (
                <PullToRefresh onRefresh={controller.refreshEntireFeed}>
                  <div data-testid=":journal-feed">
                    <FeedPosts
                      list={controller.list}
                      actions={controller.actions}
                      feedType={feedType}
                      filter={controller.filter}
                      startId={controller.startId}
                      empty={<ClassEmptyState controller={controller} />}
                    />
                  </div>
                </PullToRefresh>
              )}
            </section>
          </AfterFrame>
        </div>
      </>
    );
  }),
  {
    // Content names the section above by its id, so the two must be changed together.
    frame: ({ classInfo, hasAccessToClass, isCalendar, isQueue }) => {
      if (!hasAccessToClass) return {};
      // The calendar has a view of its own but shares the name "Journal" with the feed.
      const view = isQueue ? "unapprovedJournal" : isCalendar ? "calendarJournal" : "journal";
      const name = isQueue ? "Unapproved Posts" : "Journal";
      // An archived class adds to the spoken title, for example "Unapproved Posts (archived)".
      const spokenTitle = classInfo.archived ? `${name} (archived)` : name;
      return classFrame(classInfo, view, { hasPlus: true, spokenTitle, content: "#class-feed" });
    },
  },
);

/**
 * Offers one of two ways to filter. The filter bar knows students and groups and reports a choice
 * to goToFilteredView, while the older header is also given the folder.
 */
const Filters = observer(function Filters({ controller }: Props) {
  const { classInfo, feedType, filter, isQueue, studentGroups } = controller;
  const { studentFilter, folderFilter, studentGroupFilter } = controller;
  // While the field's code loads, an empty block stands in its place. A chosen student goes before
  // a chosen group, the same order in which goToFilteredView compares.
  if (controller.usesFilterBar) {
    return (
      <Suspense fallback={<div className={styles.filterPlace} />}>
        <StudentOrGroupField
          classIcon={classInfo.icon_url}
          students={classInfo.students?.objects ?? []}
          studentGroups={studentGroups}
          chosenId={filter.studentId ?? filter.groupId}
          onChoose={controller.goToFilteredView}
        />
      </Suspense>
    );
  }
  // A filter counts here once its record has been found. The queue without one puts the onNarrow
  // class on the header; a queue narrowed to a folder, or any other feed type, leaves it off.
  const isNarrowed = Boolean(studentFilter ?? folderFilter ?? studentGroupFilter);
  return (
    <div className={isQueue && !isNarrowed ? styles.onNarrow : undefined}>
      <JournalHeader
        {...{ feedType, studentFilter, folderFilter, studentGroupFilter }}
        hasIconButtonSwitch={!isQueue}
      />
    </div>
  );
});
