/*
 * Draws a calendar as a table from a CalendarModel, with a header above it and the caller's
 * content below. An open day in the model swaps the month's header for the day's. The components
 * keep no state of their own: they read the model while rendering, and clicks go back to it as
 * goToMonth, goToDate or goToCalendar.
 */
import { observer } from "mobx-react-lite";
import type { CSSProperties, ReactNode } from "react";
import { WEEK_DAYS } from "../../console/constants/calendar_names";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { CircularProgress } from "../../design/core/circular_progress";
import { IconButton } from "../../design/core/icon_button";
import { joinClasses } from "../../design/core/join_classes";
import { Left } from "../../design/icons/left";
import { Right } from "../../design/icons/right";
import { t, today } from "../../strings";
import styles from "./calendar.module.css";
import type { CalendarCell } from "./calendar_days";
import type { CalendarModel } from "./calendar_model";

type Props = { model: CalendarModel };

/** `children` are what there is on the open day. */
export const CalendarGrid = observer(function CalendarGrid({
  model,
  children,
}: Props & { children?: ReactNode }) {
  // The children are drawn whether or not a day is open, so the caller decides when to pass them;
  // Calendar does so only for an open day.
  return (
    <div className={styles.calendar}>
      {model.openDay ? <DayHeader model={model} /> : <MonthHeader model={model} />}
      <Days model={model} />
      {children}
    </div>
  );
});

const MonthHeader = observer(function MonthHeader({ model }: Props) {
  // goToMonth is called apart from the model, so it has to be bound to it, as the arrow function
  // in CalendarController is.
  const { month, goToMonth, canGetPreviousMonth, canGetNextMonth, isLoading } = model;
  // Adding or subtracting a month shortens the day where needed: 31 March 2025 less one month is
  // 28 February. That does no harm, as the title needs just the month and year.
  return (
    <header className={styles.header}>
      <IconButton
        aria-label={t("calendar:viewPreviousMonthAriaLabel")}
        disabled={!canGetPreviousMonth}
        onClick={() => goToMonth(month.subtract(1, "month"))}
      >
        <Left size={20} />
      </IconButton>
      <Button variant="outlined" size="small" onClick={() => goToMonth(today())}>
        {t("calendar:viewTodayButtonText")}
      </Button>
      <IconButton
        aria-label={t("calendar:viewNextMonthAriaLabel")}
        disabled={!canGetNextMonth}
        onClick={() => goToMonth(month.add(1, "month"))}
      >
        <Right size={20} />
      </IconButton>
      <h2 aria-live="polite" className={styles.title}>
        {t("calendar:monthAndYearHeading", { date: month.toDate() })}
      </h2>
      {isLoading && <CircularProgress size={20} />}
    </header>
  );
});

const DayHeader = observer(function DayHeader({ model: { openDay, goToCalendar } }: Props) {
  // CalendarGrid renders this header only while a day is open; without one this would throw.
  const date = openDay!.toDate();
  return (
    <header className={styles.header}>
      <Button variant="outlined" size="small" startIcon={<Left size={16} />} onClick={goToCalendar}>
        {t("calendar:currentMonth", { date })}
      </Button>
      <h2 className={styles.title}>{t("calendar:currentDate", { date })}</h2>
    </header>
  );
});

const Days = observer(function Days({ model }: Props) {
  const { weeks } = model;
  // The stylesheet gets the number of rows through --weeks, because months differ: buildMonth
  // gives 4 for February 2026 and 6 for March 2025. The cast is there because CSSProperties knows
  // no custom properties. WEEK_DAYS has to start with Sunday, as the cells of buildWeek do, or the
  // headings would stand over the wrong days.
  return (
    <table
      aria-label="Calendar View"
      className={styles.days}
      style={{ "--weeks": weeks.length } as CSSProperties}
    >
      <thead>
        <tr>
          {WEEK_DAYS.map((name) => (
            <th key={name} scope="col">
              <span className={styles.full}>{t(`calendar:dayOfWeek.${name}.full`)}</span>
              <span className={styles.short} aria-hidden>
                {t(`calendar:dayOfWeek.${name}.short`)}
              </span>
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {weeks.map((week, row) => (
          // eslint-disable-next-line react/no-array-index-key -- a week is its place in the month
          <tr key={row}>
            {week.map((cell, column) => (
              // eslint-disable-next-line react/no-array-index-key -- and a day its place in the week
              <td key={column} className={cell ? undefined : styles.outside}>
                {cell && <DayCell cell={cell} model={model} />}
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  );
});

/** The last post of an open day may have been deleted, or moved to another. */
export function EmptyDay() {
  return <p className={styles.nothing}>{t("calendar:emptyDay")}</p>;
}

/** Only days with something lead somewhere. */
const DayCell = observer(function DayCell({ cell, model }: Props & { cell: CalendarCell }) {
  const { date, day, count } = cell;
  // Compared by calendar day, so the time within either value doesn't matter.
  const isOpen = model.openDay?.isSame(day, "day") ?? false;
  const isToday = day.isSame(today(), "day");
  const number = (
    <span
      aria-current={isToday ? "date" : undefined}
      className={joinClasses(styles.date, isToday && styles.today)}
    >
      {date}
    </span>
  );
  // A day with a count of 0 is a plain div, which takes neither focus nor clicks.
  if (!count) return <div className={styles.day}>{number}</div>;
  // The model's counted is part of both string keys: "item" gives calendar:itemAriaLabel and
  // common:itemWithCount, so another value needs both strings too. Without an open day
  // aria-pressed is left out, so that the days of a month are not announced as toggles.
  return (
    <ButtonBase
      aria-label={t(`calendar:${model.counted}AriaLabel`, { date: day.toDate(), count })}
      aria-pressed={model.openDay ? isOpen : undefined}
      className={joinClasses(styles.day, styles.filled, isOpen && styles.open)}
      onClick={() => model.goToDate(cell)}
    >
      {number} <span className={styles.count}>{t(`common:${model.counted}WithCount`, { count })}</span>
    </ButtonBase>
  );
});
