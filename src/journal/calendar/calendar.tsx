import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { accountService } from "../../console/account/account_service";
import { WEEK_DAYS } from "../../console/constants/calendar_names";
import { TryAgain } from "../../console/elements/try_again";
import { classService } from "../../console/navigation/class_service";
import { router } from "../../console/router/console_router";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { CircularProgress } from "../../design/core/circular_progress";
import { IconButton } from "../../design/core/icon_button";
import { joinClasses } from "../../design/core/palette";
import { Left } from "../../design/icons/left";
import { Right } from "../../design/icons/right";
import { drawing } from "../../design/pictures/picture_address";
import { t } from "../../strings";
import styles from "./calendar.module.css";
import { CalendarController, type CalendarPlace } from "./calendar_controller";
import type { CalendarCell } from "./calendar_days";
import { CalendarPost } from "./calendar_post";

/** The work of a class or a student, day by day. The address says which days, and whose. */
export const Calendar = observer(function Calendar(place: CalendarPlace) {
  return <OneCalendar key={JSON.stringify(router.current?.params)} {...place} />;
});

const OneCalendar = observer(function OneCalendar(place: CalendarPlace) {
  const [controller] = useState(() => new CalendarController(place));
  useEffect(() => controller.start(), [controller]);
  const { counts, isLoading, isEmptyCalendar, openDay } = controller;
  if (!counts) {
    if (isLoading) return <CircularProgress className={styles.waiting} debugMessage="calendar" />;
    return <TryAgain onClick={controller.loadCounts} />;
  }
  if (isEmptyCalendar) {
    const canAdd = place.calendarType === "class" && accountService.isInstructor();
    return (
      <div className={styles.empty}>
        <img src={drawing("journal")} alt="" />
        <p>{t("calendar:emptyState")}</p>
        {canAdd && (
          <Button
            variant="contained"
            color="secondary"
            size="large"
            onClick={() => classService.openAddItemPage()}
          >
            + Add Something!
          </Button>
        )}
      </div>
    );
  }
  return (
    <div className={styles.calendar}>
      {openDay ? <DayHeader controller={controller} /> : <MonthHeader controller={controller} />}
      <Days controller={controller} />
      {openDay && <Posts controller={controller} />}
    </div>
  );
});

type Props = { controller: CalendarController };

const MonthHeader = observer(function MonthHeader({ controller }: Props) {
  const { month, today, goToMonth, canGetPreviousMonth, canGetNextMonth, isLoading } = controller;
  return (
    <header className={styles.header}>
      <IconButton
        aria-label={t("calendar:viewPreviousMonthAriaLabel")}
        disabled={!canGetPreviousMonth}
        onClick={() => goToMonth(month.subtract(1, "month"))}
      >
        <Left size={20} />
      </IconButton>
      <Button variant="outlined" size="small" onClick={() => goToMonth(today)}>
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
      {isLoading && <CircularProgress size={20} debugMessage="calendar-request" />}
    </header>
  );
});

const DayHeader = observer(function DayHeader({ controller: { openDay, goToCalendar } }: Props) {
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

const Days = observer(function Days({ controller }: Props) {
  const { weeks } = controller;
  return (
    <table aria-label="Calendar View" className={styles.days}>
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
                {cell && <DayCell {...{ cell, controller }} />}
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  );
});

/** Only days with posts lead somewhere. */
const DayCell = observer(function DayCell({ cell, controller }: Props & { cell: CalendarCell }) {
  const { date, day, count } = cell;
  const isOpen = controller.openDay?.isSame(day, "day") ?? false;
  const number = (
    <span
      aria-current={day.isToday() ? "date" : undefined}
      className={joinClasses(styles.date, day.isToday() && styles.today)}
    >
      {date}
    </span>
  );
  if (!count) return <div className={styles.day}>{number}</div>;
  return (
    <ButtonBase
      aria-label={t("calendar:itemAriaLabel", { date: day.toDate(), count })}
      aria-pressed={controller.openDay ? isOpen : undefined}
      className={joinClasses(styles.day, styles.filled, isOpen && styles.open)}
      onClick={() => controller.goToDate(cell)}
    >
      {number}
      <span className={styles.count}>{t("common:itemWithCount", { count })}</span>
    </ButtonBase>
  );
});

const Posts = observer(function Posts({ controller }: Props) {
  const { items, isLoadingItems, loadItems, openItemModal } = controller;
  if (isLoadingItems && !items) {
    return <CircularProgress className={styles.waiting} debugMessage="calendar-feed" />;
  }
  if (!items) return <TryAgain onClick={loadItems} />;
  return (
    <ul className={styles.posts}>
      {items.map((item) => (
        <li key={item.item_id}>
          <CalendarPost item={item} onClick={() => openItemModal(item)} />
        </li>
      ))}
    </ul>
  );
});
