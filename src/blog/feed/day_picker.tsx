/*
 * Offers the days from the first to the last post in a calendar, with the days between that have
 * none closed. The chosen day is held by the route: a pick changes the address, and the calendar
 * takes its value from there.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent } from "react";
import { Show } from "../../console/elements/show";
import type { BlogCalendarReply } from "../../core/records/blog";
import type { CalendarDayCount } from "../../core/records/item";
import type { Loaded } from "../../core/store/loaded";
import { Calendar } from "../../design/inputs/calendar";
import { localDay } from "../../journal";
import { useBlog } from "../blog";
import { dayKey, dayOf, pathOfDay } from "./blog_filter";
import styles from "./side_column.module.css";

/** The days with posts. Whoever opens it comes to the latest of them. */
export const DayPicker = observer(function DayPicker({ calendar }: { calendar: Loaded<BlogCalendarReply> }) {
  return (
    <div className={styles.calendar}>
      <Show loaded={calendar} empty={null} isEmpty={({ counts }) => !counts.objects.length}>
        {({ counts }) => <Days counts={counts.objects} />}
      </Show>
    </div>
  );
});

/**
 * The counts must not be empty, which the check in DayPicker ensures, and must run from the oldest
 * day to the latest.
 */
const Days = observer(function Days({ counts }: { counts: readonly CalendarDayCount[] }) {
  const { route, router } = useBlog();
  const [first, last] = [counts[0]!, counts.at(-1)!].map((count) => localDay(count).toDate());
  const day = dayOf(route);
  const goToLastDay = useEffectEvent(() => {
    if (!day) router.goTo(pathOfDay(last!));
  });
  // Runs once, on mounting, so clearing the day later doesn't send the reader back to the last
  // one.
  useEffect(() => goToLastDay(), []);
  const withPosts = new Set(counts.map(({ timestamp }) => timestamp));
  return (
    <Calendar
      value={day ?? last}
      minDate={first}
      maxDate={last}
      isClosed={(date) => !withPosts.has(dayKey(date))}
      onPick={(date) => {
        // Two Date objects are never equal by identity, hence the comparison by key.
        if (!day || dayKey(date) !== dayKey(day)) router.goTo(pathOfDay(date));
      }}
    />
  );
});
