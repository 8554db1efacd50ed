/*
 * Draws a class's activity screen from its controller: class navigation, banners, the chosen
 * folder, and the feed as a list or a calendar. `defineScreen` joins the controller class, the
 * view and the frame around it. Navigation and banners appear straight away, while the feed waits
 * for the class record. The parts are observers that hold hardly any state of their own, so a
 * change in the controller redraws them, and what people press goes back to its methods.
 */
import { observer } from "mobx-react-lite";
import { useCallback } from "react";
import { chooseActivityFolder, classFrame, ClassNavContentActivities, ClassNavPanel } from "../../classes";
import { accountSession } from "../../console/account/account_session";
import { emptyStateImageForGrade } from "../../console/constants/grade_pictures";
import { classDataManager } from "../../console/data/class_data_manager";
import { AfterFrame } from "../../console/elements/after_frame";
import { NotificationBar } from "../../console/elements/notification_bar";
import { PullToRefresh } from "../../console/elements/pull_to_refresh";
import { WaitForRecord } from "../../console/elements/wait_for_record";
import { defineScreen } from "../../console/screen";
import type { Activity } from "../../core/records/activity";
import { Button } from "../../design/core/button";
import { IconButton } from "../../design/core/icon_button";
import { Close } from "../../design/icons/close";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { useMediaQuery } from "../../design/theme/use_media_query";
import { ClassFilterBar, PostList, startCampaign } from "../../journal";
import { EmptyState } from "../../console/elements/empty_state";
import { LtiFeedBanner } from "../../console/learning_platform/feed_banner";
import { t } from "../../strings";
import { ActivityCalendarView } from "../calendar/activity_calendar_view";
import { ActivityCard } from "../card/activity_card";
import { ActivityFeedController } from "./activity_feed_controller";
import styles from "./activity_feed.module.css";

type Props = { controller: ActivityFeedController };

export default defineScreen(
  ActivityFeedController,
  observer(function ActivityFeedScreen({ controller }) {
    // One object for both places of the navigation, the side panel and the tab bar, so that their
    // count and actions cannot differ.
    const filters = {
      promptCount: controller.list.items.length,
      onBulkArchive: () => void controller.archiveMany(),
      onRenew: controller.renew,
    };
    // A missing `class_id` means that the class has not come yet; `WaitForRecord` then stands in
    // the feed's place and has it brought. The section takes a `tabIndex` of -1 so that it can
    // receive focus from code without being a stop for the Tab key.
    return (
      <>
        <ClassNavPanel selectedFeedType="prompts">
          <ClassNavContentActivities position="class-nav" {...filters} />
        </ClassNavPanel>
        <div className={styles.column}>
          <AfterFrame>
            <div className={styles.tabs}>
              <ClassNavContentActivities position="tab-bar" {...filters} />
            </div>
            <Banners controller={controller} />
            {controller.folder && (
              <div className={styles.folder}>
                <ClassFilterBar
                  feedType="prompts"
                  folderFilter={controller.folder}
                  onClick={() => void chooseActivityFolder()}
                />
              </div>
            )}
            {/* The class decides which banners push the feed down. */}
            {controller.classInfo.class_id ? (
              <section id="kv-feed_column_prompts" aria-label="Activity Feed" tabIndex={-1}>
                <Feed controller={controller} />
              </section>
            ) : (
              <WaitForRecord bring={() => classDataManager.bring(controller.classId)} />
            )}
          </AfterFrame>
        </div>
      </>
    );
  }),
  {
    // The `content` selector must match the id of the feed's section in the view above; if one is
    // renamed, the other has to follow.
    frame: ({ classInfo, isInstructor }) =>
      classFrame(classInfo, "prompts", {
        hasPlus: isInstructor,
        spokenTitle: "Activities",
        content: "#kv-feed_column_prompts",
      }),
  },
);

/**
 * Kept outside the component, so that the list gets the same function on each draw.
 */
const idOf = ({ prompt_id }: Activity) => prompt_id;

const Feed = observer(function Feed({ controller }: Props) {
  const { list, classInfo } = controller;
  const students = classInfo.students?.objects;
  // The function stays the same until the controller or the students change, which spares the list
  // a new `renderEntry` on each redraw. `students` has to be among the dependencies, or cards
  // would go on with the list from before the students came.
  const renderEntry = useCallback(
    (activity: Activity) => (
      <ActivityCard
        activity={activity}
        students={students}
        onOpen={() => controller.openResponses(activity)}
      />
    ),
    [controller, students],
  );
  // This return must stay below `useCallback`, since React needs the hooks to run in the same
  // order on each draw. The calendar uses the same cards as the list.
  if (controller.calendar) {
    return <ActivityCalendarView calendar={controller.calendar} renderEntry={renderEntry} />;
  }
  // `startId` is null unless somebody comes back from an activity's answers; the list is then
  // given that activity to start from.
  return (
    <PullToRefresh onRefresh={controller.refresh}>
      <ScreenreaderHeader text="Activity Feed" />
      {list.isEmpty ? (
        <NoActivities controller={controller} />
      ) : (
        <PostList
          list={list}
          idOf={idOf}
          renderEntry={renderEntry}
          distance={1}
          startId={controller.startId}
        />
      )}
    </PullToRefresh>
  );
});

/**
 * Teachers see the same invitation to the library whatever the filter or folder; for students the
 * sentence depends on both.
 */
const NoActivities = observer(function NoActivities({ controller }: Props) {
  const { isInstructor, classInfo, folder, filter } = controller;
  if (isInstructor) {
    return (
      <EmptyState picture={emptyStateImageForGrade(classInfo.grade_level ?? "")}>
        <p>
          Students use Kivora's creative tools to capture learning. Start by browsing ideas ready to use in
          your class!
        </p>
        <Button variant="contained" onClick={controller.openLibrary}>
          {t("promptFeed:browseCommunityLibrary")}
        </Button>
      </EmptyState>
    );
  }
  // The blank in front belongs to this piece, so that the sentence closes up when there is no
  // folder. In a folder named Math, the in-progress filter gives "You have no activity responses
  // in progress in the Math folder."
  const place = folder ? ` in the ${folder.tag_name} folder` : "";
  // A filter other than these two, or none, falls through to the sentence about activities waiting
  // for a response.
  return (
    <EmptyState>
      <p>
        {filter === "in_progress"
          ? `You have no activity responses in progress${place}.`
          : filter === "completed"
            ? `You have not completed any activities${place}.`
            : `There are no activities${place} waiting for your response.`}
      </p>
    </EmptyState>
  );
});

/**
 * The banners do not exclude one another, so all three can stand here together. Closing the
 * campaign goes through the controller, whose own flag has to change for the banner to disappear.
 */
const Banners = observer(function Banners({ controller }: Props) {
  // At 599 pixels the campaign shows its first sentence alone; from 600 on, the second follows,
  // bringing its own leading blank.
  const isNarrow = useMediaQuery("(width < 600px)");
  return (
    <>
      <LtiFeedBanner
        type="ltiClassActivitiesBanner"
        connectedLmsNames={controller.classInfo.connected_lms_names}
      />
      {accountSession.hasSavedSignupActivity && (
        <NotificationBar color="action" buttonText="Go to Activity Library" onClick={controller.openLibrary}>
          View your saved activity
        </NotificationBar>
      )}
      {controller.showsCampaign && (
        <div className={styles.campaign}>
          <NotificationBar color="action" buttonText="Get Started" onClick={startCampaign}>
            We Zorbel Challenge is live!
            {!isNarrow && " Motivate students to read and get rewarded along the way."}
          </NotificationBar>
          <IconButton aria-label="Close" onClick={controller.closeCampaign}>
            <Close size={20} />
          </IconButton>
        </div>
      )}
    </>
  );
});
