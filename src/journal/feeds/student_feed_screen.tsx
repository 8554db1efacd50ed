/*
 * Draws the class journal for students from the state of its controller: a side panel of people,
 * the filter header, and one column with the posts, the calendar or a notice. The controller
 * decides from the class settings and the signed-in person whether posts may show, and the
 * observers here redraw when that answer, the filters or the class change. Buttons and pulling to
 * refresh call back into the controller, which owns the list.
 */
import { observer } from "mobx-react-lite";
import { classFrame, ClassNavContentStudents, ClassNavPanel } from "../../classes";
import { AfterFrame } from "../../console/elements/after_frame";
import { PullToRefresh } from "../../console/elements/pull_to_refresh";
import { defineScreen } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";
import { Button } from "../../design/core/button";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { Calendar } from "../calendar/calendar";
import { JournalHeader } from "../filters/journal_header";
import { EmptyState } from "../../console/elements/empty_state";
import { FeedPosts } from "./feed_posts";
import styles from "./feed_screen.module.css";
import { StudentFeedController } from "./student_feed_controller";

type Props = { controller: StudentFeedController };

export default defineScreen(
  StudentFeedController,
  observer(function StudentFeedScreen({ controller }) {
    // There are three states of showItems. While it is null the column shows neither posts nor a
    // notice, true brings the feed or the calendar, and false the notice that viewing is turned
    // off. That is why the notice compares with false: a plain negation would flash it before the
    // decision has been made.
    const { classId, feedType, isCalendar, showClassList, showItems } = controller;
    const label = isCalendar ? "Class Journal Calendar" : "Class Journal Feed";
    // With no classmates to show and no person known, the panel would have nobody to name, so its
    // content is left out.
    const hasPeople = showClassList || accountStore.personId !== null;
    return (
      <>
        <ClassNavPanel selectedFeedType="journal">
          {hasPeople && showItems !== null && (
            <ClassNavContentStudents
              key={feedType}
              classId={classId}
              showClassList={showClassList}
              feedType={feedType}
            />
          )}
        </ClassNavPanel>
        <div className={styles.column}>
          <AfterFrame>
            <JournalHeader
              hasIconButtonSwitch
              feedType={feedType}
              studentFilter={controller.currentStudent}
              folderFilter={controller.currentFolder}
            />
            <section id="feed_column" aria-label={label} tabIndex={-1}>
              {showItems && <ScreenreaderHeader text={label} />}
              {showItems && isCalendar && <Calendar calendarType="class" />}
              {showItems && !isCalendar && (
                <PullToRefresh onRefresh={controller.refreshEntireFeed}>
                  <FeedPosts
                    list={controller.list}
                    actions={controller.actions}
                    feedType={feedType}
                    distance={1}
                    empty={<NoPosts controller={controller} />}
                  />
                </PullToRefresh>
              )}
              {showItems === false && (
                <EmptyState picture={IMAGE_PATHS.EMPTY_STATES.unapproved_items}>
                  <p>Viewing journals is turned OFF for your class. Add a piece of work instead!</p>
                  <AddButton controller={controller} />
                </EmptyState>
              )}
            </section>
          </AfterFrame>
        </div>
      </>
    );
  }),
  {
    // This is a function of the controller, since the title and the selected entry depend on the
    // class and the kind of feed. The content selector must match the id of the section above.
    frame: ({ classInfo, isCalendar }) =>
      classFrame(classInfo, isCalendar ? "calendarJournal" : "journal", {
        hasPlus: true,
        spokenTitle: classInfo.archived ? "Journal (archived)" : "Journal",
        content: "#feed_column",
      }),
  },
);

/**
 * Picks the sentence by what the address narrows to and what is known of it. With a student named
 * Ana and a folder named Math it reads "Nothing has been added to Ana’s Math folder."; without a
 * student it names the folder alone. While a student is in the address but their name is not
 * known, the paragraph stays empty and the button still shows.
 */
const NoPosts = observer(function NoPosts({ controller }: Props) {
  const { studentId, folderId, currentStudent, currentFolder } = controller;
  const name = currentStudent?.display_name;
  return (
    <EmptyState>
      <p>
        {!studentId && !folderId && "Nothing has been added to your class."}
        {!studentId && currentFolder && `Nothing has been added to ${currentFolder.tag_name} folder.`}
        {/* The name may come after the posts. */}
        {name && !currentFolder && `Nothing has been added to ${name}’s journal yet.`}
        {name && currentFolder && `Nothing has been added to ${name}’s ${currentFolder.tag_name} folder.`}
      </p>
      <AddButton controller={controller} />
    </EmptyState>
  );
});

/**
 * Stands both in the empty feed and in the notice that viewing is off, so that students can add
 * work in either case.
 */
function AddButton({ controller }: Props) {
  return (
    <Button
      variant="contained"
      color="secondary"
      size="large"
      testId=":student-add-item-btn"
      onClick={controller.openAddItemPage}
    >
      + Add Something!
    </Button>
  );
}
