/*
 * Shows one month as a table and lets a day be picked by mouse or keyboard. One day is always the
 * focused one, and its month is the month on show, so arrows and keys both work by moving that day
 * through `moveTo`. Each move is first brought within `minDate` and `maxDate`. The chosen day
 * stays with the caller, who hears of a pick through `onPick`. With `month` set, the caller also
 * decides which month shows and is told when a move leaves it.
 */
import { useEffect, useRef, useState, type KeyboardEvent } from "react";
import { dayjs, useText, today } from "../../strings";
import { IconButton } from "../core/icon_button";
import { joinClasses } from "../core/join_classes";
import { DownArrow } from "../icons/down_arrow";
import styles from "./calendar.module.css";

type Day = ReturnType<typeof dayjs>;

interface CalendarProps {
  value?: Date | null;
  /**
   * Gets the picked day with the hour and minute of `value`, or of today() without one.
   */
  onPick: (day: Date) => void;
  /** Shown first when there is no value yet. */
  initialFocusedDate?: Date | null;
  /**
   * This day itself can be picked; its time of day doesn't count.
   */
  minDate?: Date | null;
  /**
   * Included as well, and compared by day.
   */
  maxDate?: Date | null;
  /** Days between the two that can't be picked. The keyboard goes over them. */
  isClosed?: (day: Date) => boolean;
  /** The last of several chosen days, of which `value` is the first. */
  rangeEnd?: Date;
  /** With these somebody else says which month shows, such as another calendar beside this one. */
  month?: Date;
  /**
   * Called only when `month` is set and a move ends outside it.
   */
  onMonthChange?: (month: Date) => void;
  /** Where two stand side by side, each has one of the arrows. */
  arrow?: "previous" | "next";
}

/** A month of days. The arrow keys go from day to day, Page Up and Page Down from month to month. */
export function Calendar(props: CalendarProps) {
  const { value, onPick, initialFocusedDate, minDate, maxDate, isClosed } = props;
  const { rangeEnd, month, onMonthChange, arrow } = props;
  const t = useText();
  const chosen = value ? dayjs(value) : undefined;
  /** Another day keeps the time of day. */
  const time = chosen ?? today();
  const isOffered = (day: Day) =>
    !(minDate && day.isBefore(minDate, "day")) && !(maxDate && day.isAfter(maxDate, "day"));

  // The day that the keyboard is on; its month is the one that shows.
  const [lastFocused, setFocused] = useState(() =>
    nearestOffered(chosen ?? dayjs(initialFocusedDate ?? undefined)),
  );
  // When the caller shows a month that the last focused day is not in, its first day stands in.
  // Last on 12 April with May showing, the focus is on 1 May.
  const focused = !month || lastFocused.isSame(month, "month") ? lastFocused : dayjs(month).startOf("month");
  // Attached only to the button of the focused day, so it moves along with it at each render.
  const focusedDay = useRef<HTMLButtonElement>(null);
  // True while the next effect should take the browser's focus. A calendar on its own takes it on
  // opening; one with `month` waits for a key.
  const followsKeyboard = useRef(!month);
  const hasOpened = useRef(false);
  useEffect(() => {
    // What stands above it in a dialog is to be read first.
    if (followsKeyboard.current) focusedDay.current?.focus({ preventScroll: !hasOpened.current });
    // Reset after each move, so that a click on a month arrow leaves the focus on that arrow.
    followsKeyboard.current = false;
    hasOpened.current = true;
  }, [lastFocused]);

  const moveTo = (day: Day) => {
    setFocused(day);
    // If the caller doesn't follow with a new `month`, `focused` falls back to the first day of
    // the old one.
    if (month && !day.isSame(month, "month")) onMonthChange?.(day.toDate());
  };

  // Brings a day within the limits. With `minDate` on 10 May, Page Up on 20 May gives 20 April and
  // so ends on 10 May. Closed days are not skipped. Being a function declaration, it can already
  // be called by the first `useState` above.
  function nearestOffered(day: Day): Day {
    if (minDate && day.isBefore(minDate, "day")) return dayjs(minDate);
    return maxDate && day.isAfter(maxDate, "day") ? dayjs(maxDate) : day;
  }

  const onKeyDown = (event: KeyboardEvent) => {
    // In right-to-left text the left arrow goes forward: subtracting -1 adds a day.
    const forward = getComputedStyle(event.currentTarget).direction === "rtl" ? -1 : 1;
    // Day.js keeps a month step inside the target month, so Page Down on 31 January lands on the
    // last day of February. Home and End follow the week of the current locale.
    const steps: Record<string, Day | undefined> = {
      ArrowLeft: focused.subtract(forward, "day"),
      ArrowRight: focused.add(forward, "day"),
      ArrowUp: focused.subtract(1, "week"),
      ArrowDown: focused.add(1, "week"),
      Home: focused.startOf("week"),
      End: focused.endOf("week"),
      PageUp: focused.subtract(1, event.shiftKey ? "year" : "month"),
      PageDown: focused.add(1, event.shiftKey ? "year" : "month"),
    };
    const next = steps[event.key];
    // Other keys, such as Tab and Enter, keep their usual effect.
    if (!next) return;
    // Otherwise the page would scroll as well.
    event.preventDefault();
    event.stopPropagation();
    // Has to be set before the move, as the effect that follows it reads this.
    followsKeyboard.current = true;
    moveTo(nearestOffered(next));
  };

  // May lie in the month before: if the 1st is a Wednesday and weeks start on Monday, the table
  // starts two days earlier.
  const firstDay = focused.startOf("month").startOf("week");
  // Six weeks hold any month, as 31 days after at most 6 leading ones make 37. Weeks that start
  // after the month's end are dropped, so 28 days that begin with a week need four rows.
  const weeks = Array.from({ length: 6 }, (_, week) =>
    Array.from({ length: 7 }, (__, day) => firstDay.add(week * 7 + day, "day")),
  ).filter(([first]) => !first!.startOf("week").isAfter(focused.endOf("month")));
  // Counts both ends, unlike `isEnd`, which is true for the ends alone.
  const isBetween = (day: Day) =>
    rangeEnd !== undefined && !day.isBefore(chosen, "day") && !day.isAfter(rangeEnd, "day");
  const isEnd = (day: Day) =>
    Boolean(chosen?.isSame(day, "day") || (rangeEnd && day.isSame(rangeEnd, "day")));
  // A month can be turned to if its nearest day is offered. With `minDate` on 20 April and the
  // focus on 5 May, 30 April is offered, so the arrow works, and 5 April becomes 20 April.
  const turnTo = (day: Day, label: string, className: string | undefined, isPossible: boolean) => (
    <IconButton aria-label={label} disabled={!isPossible} onClick={() => moveTo(nearestOffered(day))}>
      <DownArrow size={14} className={className} />
    </IconButton>
  );

  return (
    <div className={styles.calendar}>
      <div className={styles.header}>
        {arrow === "next" ? (
          <span />
        ) : (
          turnTo(
            focused.subtract(1, "month"),
            t("calendar:viewPreviousMonthAriaLabel"),
            styles.previous,
            isOffered(focused.startOf("month").subtract(1, "day")),
          )
        )}
        <div className={styles.month} aria-live="polite">
          {focused.format("MMMM YYYY")}
        </div>
        {arrow === "previous" ? (
          <span />
        ) : (
          turnTo(
            focused.add(1, "month"),
            t("calendar:viewNextMonthAriaLabel"),
            styles.next,
            isOffered(focused.endOf("month").add(1, "day")),
          )
        )}
      </div>
      {/* eslint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- its days have the focus */}
      <table onKeyDown={onKeyDown}>
        <thead>
          <tr>
            {weeks[0]!.map((day) => (
              <th key={day.day()} scope="col" abbr={day.format("dddd")}>
                {day.format("dd")}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {weeks.map((week) => (
            <tr key={week[0]!.format()}>
              {week.map((day) => (
                <td
                  key={day.date()}
                  className={joinClasses(
                    isBetween(day) && day.isSame(focused, "month") && styles.between,
                    chosen?.isSame(day, "day") && styles.first,
                    rangeEnd && day.isSame(rangeEnd, "day") && styles.last,
                  )}
                >
                  {day.isSame(focused, "month") && (
                    <button
                      type="button"
                      ref={day.isSame(focused, "day") ? focusedDay : undefined}
                      tabIndex={day.isSame(focused, "day") ? 0 : -1}
                      disabled={!isOffered(day)}
                      aria-disabled={isClosed?.(day.toDate())}
                      aria-label={day.format("dddd, LL")}
                      aria-current={day.isSame(today(), "day") ? "date" : undefined}
                      aria-pressed={isEnd(day)}
                      className={joinClasses(styles.day, day.isSame(today(), "day") && styles.today)}
                      onClick={() => {
                        // A closed day has only `aria-disabled`, so that it can still take the
                        // focus; its clicks arrive here and must be stopped.
                        if (!isClosed?.(day.toDate())) {
                          // Days in the table start at midnight, so the time is put back: with a
                          // value at 14:30, a click on the 9th gives the 9th at 14:30, with zero
                          // seconds.
                          onPick(day.hour(time.hour()).minute(time.minute()).toDate());
                        }
                      }}
                    >
                      {day.date()}
                    </button>
                  )}
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}
