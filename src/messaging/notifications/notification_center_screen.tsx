/*
 * Draws the notification center: a bar of class navigation for all but families, a button for
 * newer notifications, and below it the lines or a note that there are none. The state lives in
 * the controller; the components here read it and send presses back. `controller.refresh` is
 * shared by the pull gesture, the button and each line, which hands it to `followNotification`.
 * The observed parts draw themselves anew as pages arrive.
 */
import { observer } from "mobx-react-lite";
import { Virtuoso } from "react-virtuoso";
import { classFrame, ClassNavContentNotifications, ClassNavPanel } from "../../classes";
import { AfterFrame } from "../../console/elements/after_frame";
import { ListEnd } from "../../console/elements/list_end";
import { PullToRefresh } from "../../console/elements/pull_to_refresh";
import { defineScreen } from "../../console/screen";
import type { NotificationRecord } from "../../core/records/notifications";
import { Avatar } from "../../design/core/avatar";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { Notifications } from "../../design/icons/notifications";
import { Up } from "../../design/icons/up";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { serviceText } from "../../design/text/service_text";
import { EmptyState } from "../../console/elements/empty_state";
import { useText } from "../../strings";
import { followNotification } from "./follow_notification";
import { NotificationCenterController } from "./notification_center_controller";
import { timeAgo } from "./time_ago";
import styles from "./notification_center.module.css";

type Props = { controller: NotificationCenterController };

export default defineScreen(
  NotificationCenterController,
  observer(function NotificationCenter({ controller }) {
    return (
      <>
        {!controller.isFamily && (
          <ClassNavPanel selectedFeedType="inbox">
            <ClassNavContentNotifications />
          </ClassNavPanel>
        )}
        <div className={styles.column}>
          <AfterFrame>
            <ScreenreaderHeader text="Notifications" />
            <PullToRefresh onRefresh={controller.refresh}>
              {controller.hasNewOnes && (
                <Button
                  variant="contained"
                  startIcon={<Up size={20} />}
                  className={styles.refresh}
                  onClick={controller.refresh}
                >
                  Refresh
                </Button>
              )}
              {controller.list.isEmpty ? (
                <NoNotifications controller={controller} />
              ) : (
                <Lines controller={controller} />
              )}
            </PullToRefresh>
          </AfterFrame>
        </div>
      </>
    );
  }),
  {
    // Families have no class to frame the page with, so they get plain titles. For the others the
    // frame is built from `classInfo`, which needs the `classId` of the route.
    frame: (page) =>
      page.isFamily
        ? { spokenTitle: "Notifications", windowTitle: { i18nKey: "windowTitles:family.notifications" } }
        : classFrame(page.classInfo, "inbox", { hasPlus: true, spokenTitle: "Notifications" }),
  },
);

/**
 * Draws the lines in a virtual list that scrolls with the window and asks for the next page at its
 * end. A heading appears where the section differs from that of the line before: with sections
 * none, "Today", "Today", "Earlier", it stands above the second and the fourth line. This relies
 * on the order of `controller.lines`, in which those without a section come first. At index 0
 * there is no line before, which the optional access allows for. Lines are keyed by id, not by
 * index, because a later page can put some in front.
 */
const Lines = observer(function Lines({ controller }: Props) {
  const { lines, list } = controller;
  return (
    <div className={styles.list} data-testid=":notifications-list">
      <Virtuoso
        useWindowScroll
        data={lines}
        computeItemKey={(_, { id }) => id}
        increaseViewportBy={600}
        endReached={list.loadMoreItems}
        itemContent={(index, { section, notification }) => (
          <>
            {section && section !== lines[index - 1]?.section && (
              <h2 className={styles.heading}>{section}</h2>
            )}
            <Line notification={notification} onRefresh={controller.refresh} />
          </>
        )}
      />
      <ListEnd list={list} />
    </div>
  );
});

interface LineProps {
  notification: NotificationRecord;
  onRefresh: () => void;
}

/**
 * One notification as a button. A line with a background color of its own shows no time. It needs
 * no observer: what it draws comes from the record it is given.
 */
function Line({ notification, onRefresh }: LineProps) {
  const { html, image_url, background_color, timestamp } = notification;
  return (
    <ButtonBase
      className={styles.line}
      style={{ background: background_color }}
      testId=":notification-list-item"
      instrument="clickedNotification"
      eventProperties={{ screen: "notificationsTab" }}
      onClick={() => void followNotification(notification, onRefresh)}
    >
      <Avatar src={image_url} size={48} imageOnly>
        <Notifications />
      </Avatar>
      <span className={styles.words}>
        <span dir="auto">{serviceText(html)}</span>
        {!background_color && <span className={styles.time}>{timeAgo(timestamp)}</span>}
      </span>
    </ButtonBase>
  );
}

/**
 * Stands in for the list when it is empty. Families get other words and no link, since the link
 * leads to the journal of one class. The values it reads are fixed for the life of the controller,
 * so it isn't an observer.
 */
function NoNotifications({ controller: { classId = "", isFamily, role } }: Props) {
  const t = useText("notifications");
  // Parents also get the second address here, but the link that uses it isn't drawn for them.
  const journal = role === "student" ? "#/student/feed/" : "#/class/";
  return (
    <EmptyState picture={IMAGE_PATHS.EMPTY_STATES.notifications}>
      <p>{t(isFamily ? "notifications:familyEmptyDetail" : "notifications:emptyDetail")}</p>
      {!isFamily && (
        <a href={journal + encodeURIComponent(classId)}>{t("notifications:classJournalHelperLink")}</a>
      )}
    </EmptyState>
  );
}
