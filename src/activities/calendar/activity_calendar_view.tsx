/*
 * Draws the month grid of an ActivityCalendar and, below it, the activities of the open day. It
 * starts the calendar on mounting and, as an observer, redraws when the calendar's observable
 * values change.
 */
import { observer } from "mobx-react-lite";
import { useEffect, type ReactNode } from "react";
import { TryAgain } from "../../console/elements/try_again";
import type { Activity } from "../../core/records/activity";
import { CircularProgress } from "../../design/core/circular_progress";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { CalendarGrid, EmptyDay, PostList } from "../../journal";
import type { ActivityCalendar } from "./activity_calendar";
import styles from "./activity_calendar.module.css";

interface ActivityCalendarViewProps {
  calendar: ActivityCalendar;
  renderEntry: (activity: Activity) => ReactNode;
}

/**
 * Kept outside the component, so that PostList gets the same function on each render.
 */
const idOf = ({ prompt_id }: Activity) => prompt_id;

/** The activities of a class, day by day. */
export const ActivityCalendarView = observer(function ActivityCalendarView({
  calendar,
  renderEntry,
}: ActivityCalendarViewProps) {
  // What start returns becomes the effect's cleanup: it stops the calendar on unmounting, or
  // before another calendar is started in its place.
  useEffect(() => calendar.start(), [calendar]);
  const { counts, isLoading, loadCounts, openDay, list } = calendar;
  // The missing counts decide, not isLoading. While another month or a reload is on its way, the
  // former counts stay on show instead of giving way to the spinner. loadCounts is an arrow
  // function, so it can be passed on without its calendar.
  if (!counts) return isLoading ? <CircularProgress /> : <TryAgain onClick={loadCounts} />;
  return (
    <>
      <ScreenreaderHeader text="Activity Calendar" />
      <CalendarGrid model={calendar} />
      {openDay && (
        <div className={styles.day}>
          {list.isEmpty ? (
            <EmptyDay />
          ) : (
            <PostList list={list} idOf={idOf} renderEntry={renderEntry} distance={1} />
          )}
        </div>
      )}
    </>
  );
});
