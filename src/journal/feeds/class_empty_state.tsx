/*
 * Shows what stands in a class journal when its list is empty. The queue reports that everything
 * has been approved, a filtered feed names the student, group or folder that has nothing, and a
 * feed without a filter is treated as a new class and gets an introduction. The controller
 * supplies both the filter's ids and the records found for them: the ids decide which case
 * applies, the records give the names in the sentences. What the teacher presses in the
 * introduction is reported to tracking.
 */
import { observer } from "mobx-react-lite";
import { accountSession } from "../../console/account/account_session";
import { emptyStateImageForGrade } from "../../console/constants/grade_pictures";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { FEED_TYPES } from "../../console/constants/states";
import { NotificationBar } from "../../console/elements/notification_bar";
import { OnboardingVideo } from "../../console/elements/onboarding_video";
import { classService } from "../../console/navigation/class_service";
import { getJournalPath } from "../../console/navigation/journal_path";
import { navService } from "../../console/navigation/nav_service";
import { trackingService } from "../../console/tracking/tracking_service";
import { flagStore } from "../../core/flags/flag_store";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { t } from "../../strings";
import type { ClassController } from "./class_controller";
import { EmptyState } from "../../console/elements/empty_state";
import styles from "./class_empty_state.module.css";

const { EMPTY_STATES } = IMAGE_PATHS;

export const ClassEmptyState = observer(function ClassEmptyState({
  controller,
}: {
  controller: ClassController;
}) {
  const { classId, filter, isQueue, studentFilter, studentGroupFilter, folderFilter } = controller;
  // A student's name goes before a group's. It is undefined when neither record is found, even if
  // the filter has an id.
  const name = studentFilter?.display_name ?? studentGroupFilter?.name;
  const folder = folderFilter?.tag_name;
  if (isQueue) {
    // Ada and the folder Art give "Ada's posts in the Art folder have been approved!", the folder
    // alone gives "All posts in the Art folder have been approved!". With neither, posts is empty
    // and the sentence speaks of the whole class. The same value picks the way on: from a narrowed
    // queue to the whole queue, from the whole queue to the journal.
    const posts = name ? `${name}'s posts` : folder && "All posts";
    const place = folder ? ` in the ${folder} folder` : "";
    return (
      <EmptyState picture={EMPTY_STATES.unapproved_items} testId=":empty-feed-img">
        <p>
          {posts ? `${posts}${place} have been approved!` : "Everything in your class has been approved!"}
        </p>
        {posts ? (
          <a href={`#${getJournalPath({ classId, feedType: FEED_TYPES.unapproved })}`}>
            View all unapproved posts
          </a>
        ) : (
          <ButtonBase className={styles.link} onClick={controller.goToClassFeed}>
            Go to Class Journal!
          </ButtonBase>
        )}
      </EmptyState>
    );
  }
  // The ids are tested rather than the names, so a filtered feed isn't taken for a new class while
  // the record behind its id hasn't been found.
  if (!Object.values(filter).some(Boolean))
    return <NewClass grade={controller.classInfo.grade_level ?? ""} />;
  // The conditions exclude one another: a name alone, a folder alone, or both together, as in
  // "Nothing has been added to Ada's Art folder."
  return (
    <EmptyState>
      <p>
        {name && !folder && `Nothing has been added to ${name}'s journal.`}
        {folder && !name && `Nothing has been added to ${folder} folder.`}
        {folder && name && `Nothing has been added to ${name}'s ${folder} folder.`}
      </p>
      <a href={HELP_CENTER_URLS.addPost} target="_blank" rel="noopener noreferrer">
        Show me how
      </a>
    </EmptyState>
  );
});

/** Shows a teacher who begins what a class can do. */
const NewClass = observer(function NewClass({ grade }: { grade: string }) {
  // The flag chooses between the library and the video. The picture and the button below it do the
  // same, so the picture is hidden from screen readers and left out of the tab order; otherwise
  // people would meet the same control twice.
  const hasLibrary = flagStore.isOn("use-activity-library-new-teacher-experience");
  const goToLibrary = () => openLibrary(grade);
  return (
    <div className={styles.empty}>
      {accountSession.hasSavedSignupActivity && (
        <NotificationBar
          color="primary"
          buttonText="Go to Activity Library"
          onClick={() => navService.goToPath("/activities/library")}
        >
          View your saved activity
        </NotificationBar>
      )}
      <h2 className={styles.heading}>See How Kivora Empowers Students to Demonstrate Learning</h2>
      {hasLibrary ? (
        <>
          <ButtonBase testId=":emptyClassImgGoToLibrary" tabIndex={-1} aria-hidden onClick={goToLibrary}>
            <img src={emptyStateImageForGrade(grade)} alt="" className={styles.picture} />
          </ButtonBase>
          <Button variant="contained" testId=":emptyClassGoToLibrary" onClick={goToLibrary}>
            {t("promptFeed:browseCommunityLibrary")}
          </Button>
        </>
      ) : (
        <OnboardingVideo onPlay={trackPlay} onPause={trackPause} onFinish={trackFinish} />
      )}
    </div>
  );
});

/**
 * Serves both the picture and the button, so a press on either is tracked alike. The grade is
 * passed on to the page that opens.
 */
function openLibrary(grade: string): void {
  trackScreenEvent("JournalEmptyStateGoToLibrary", "ClassJournalFeed");
  classService.openActivityLibraryGetStartedPage(grade);
  const { OPEN_PROMPT_LIBRARY } = trackingService.CATEGORIES;
  trackingService.trackGenericEvent(OPEN_PROMPT_LIBRARY, "journal_tab_empty_state");
}

/**
 * Returns a handler instead of tracking at once. The three handlers below are made when the module
 * loads, so the video gets the same functions at each render.
 */
const trackVideo = (event: string) => () => trackingService.trackGenericEvent("teacher_onboarding", event);
const trackPlay = trackVideo("play_onboarding_video");
const trackPause = trackVideo("pause_onboarding_video");
const trackFinish = trackVideo("finish_onboarding_video");
