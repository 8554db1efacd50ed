/*
 * Shows the start and the due date of an assignment as boxes that open a dialog when pressed. The
 * dialog keeps its own draft and closes with the result on saving or with undefined on cancelling.
 * The box waits for that result and passes it to onChange, so the dates themselves stay with
 * whoever draws the box. A start has to lie ahead of the clock when it is reported, and a due date
 * is moved to the end of its day.
 */
import type { Dayjs } from "dayjs";
import { useState } from "react";
import { generateDatetime, MINIMUM_MINUTES_IN_FUTURE } from "../../core/utils/datetime_utils";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { DialogActions, DialogContent, DialogTitle } from "../../design/core/dialog";
import { Switch } from "../../design/core/switch";
import { openDialog, type OpenDialog } from "../../design/dialogs/open_dialog";
import { DownArrow } from "../../design/icons/down_arrow";
import { Calendar } from "../../design/inputs/calendar";
import { ClickableTooltip } from "../../design/inputs/clickable_tooltip";
import { TimePickerDropdown } from "../../design/inputs/time_picker_dropdown";
import { dayjs, useText, today } from "../../strings";
import styles from "./assigning.module.css";
import { roundToQuarter } from "./class_assignment";

interface DateBoxProps {
  text: string;
  label: string;
  onClick: () => void;
}

function DateBox({ text, label, onClick }: DateBoxProps) {
  return (
    <ButtonBase className={styles.dateBox} aria-label={`${label}: ${text}`} onClick={onClick}>
      {text}
      <DownArrow size={16} />
    </ButtonBase>
  );
}

interface StartDateProps {
  /** Nothing means at once. */
  start: Dayjs | undefined;
  /** What the box says then. */
  now?: string;
  onChange: (start: Dayjs) => void;
}

export function StartDate({ start, now: nowText, onChange }: StartDateProps) {
  const t = useText("assignActivity");
  // Undefined without a start and false for one that has passed; the box treats both as now.
  const isLater = start?.isAfter(dayjs());
  // If today is 5 March, a start at 15:00 today shows as today with its time, one on 6 March shows
  // with its date, and one that is already over reads as today and now, unless the caller gave
  // other words for that.
  const day =
    isLater && !start!.isSame(today(), "day") ? start!.format("MMMM DD") : t("assignActivity:today");
  const time = isLater ? start!.format("LT") : t("assignActivity:now");
  const choose = async () => {
    // Taken once: if it moved on with each drawing, the picked day would be lost.
    const now = dayjs();
    const chosen = await openDialog<Dayjs | undefined>(
      (dialog) => <StartDateDialog dialog={dialog} start={start ?? now} now={now} />,
      { name: "startDate", maxWidth: "md" },
    ).result;
    // Compared with a fresh clock, because the dialog may have stood open until the chosen time
    // was past. Such a time is dropped and the former start stays; cancelling gives undefined and
    // ends the same way.
    if (chosen?.isAfter(dayjs())) onChange(chosen);
  };
  return (
    <DateBox
      label={t("assignActivity:startDate")}
      text={nowText && !isLater ? nowText : `${day}, ${time}`}
      onClick={() => void choose()}
    />
  );
}

/**
 * Day and time are separate drafts that generateDatetime joins on saving, so picking another day
 * leaves the chosen time alone.
 */
function StartDateDialog({
  dialog,
  start,
  now,
}: {
  dialog: OpenDialog<Dayjs | undefined>;
  start: Dayjs;
  now: Dayjs;
}) {
  const t = useText("assignActivity");
  const soonest = now.add(MINIMUM_MINUTES_IN_FUTURE, "minute");
  // soonest is passed in the place of now, so a start that comes too early moves to the quarter
  // after it: with soonest at 10:07 the dialog offers 10:15, with soonest at 10:15 it offers
  // 10:30. A start later than soonest is kept to the minute. The function form runs this once, so
  // redrawing does not undo what the user picks.
  const [time, setTime] = useState(() => roundToQuarter(start.isBefore(soonest) ? soonest : start, soonest));
  // Late in the evening the next quarter belongs to tomorrow.
  const [day, setDay] = useState(() => (time.isAfter(start, "day") ? time : start));
  // The lower limit for the time holds while the picked day is today; for another day none is
  // passed.
  const earliest = day.isSame(now, "day") ? soonest.toDate() : undefined;
  return (
    <>
      <DialogTitle>{t("assignActivity:startDate")}</DialogTitle>
      <DialogContent className={styles.dates}>
        <Calendar value={day.toDate()} minDate={now.toDate()} onPick={(picked) => setDay(dayjs(picked))} />
        <TimePickerDropdown
          trackingPrefix="activityScheduledTime"
          testId=":activity-schedule-modal-time"
          timeIncrement={15}
          showTimeIcon
          time={time.toDate()}
          minTime={earliest}
          onChange={(chosen) => setTime(dayjs(chosen))}
        />
      </DialogContent>
      <Buttons
        testId=":activity-schedule-modal"
        onCancel={() => dialog.close(undefined)}
        onSave={() => dialog.close(generateDatetime(day, time))}
      />
    </>
  );
}

interface DueDateProps {
  due: Dayjs | undefined;
  /** The start, or now. */
  start: Dayjs | undefined;
  archivesWhenDue: boolean;
  onChange: (due: Dayjs, archivesWhenDue: boolean) => void;
}

interface DueDateChoice {
  due: Dayjs;
  archives: boolean;
}

export function DueDate({ due, start, archivesWhenDue, onChange }: DueDateProps) {
  const t = useText("assignActivity");
  const choose = async () => {
    // Leaves students a day for their work, in keeping with the 24 hours that startAt in
    // ClassAssignment asks for. A start on 5 March at 09:00 gives 6 March at 09:00. It is worked
    // out on each press, because without a start it depends on the clock.
    const earliest = (start ?? dayjs()).add(1, "day");
    const chosen = await openDialog<DueDateChoice | undefined>(
      (dialog) => (
        <DueDateDialog dialog={dialog} earliest={earliest} due={due ?? earliest} archives={archivesWhenDue} />
      ),
      { name: "dueDate", maxWidth: "md" },
    ).result;
    // Both values arrive together, so the archive switch takes effect with the due date and is
    // dropped with it on cancelling.
    if (chosen) onChange(chosen.due, chosen.archives);
  };
  return (
    <DateBox
      label={t("assignActivity:dueDate")}
      text={due?.format("MMMM DD") ?? t("assignActivity:none")}
      onClick={() => void choose()}
    />
  );
}

/**
 * The remaining props seed the state and are not followed afterwards. Saving sets the picked day
 * to 23:59, so the hour that due or earliest came with does not matter: for a start on 5 March at
 * 09:00, picking 6 March gives 6 March at 23:59, almost 39 hours later.
 */
function DueDateDialog({
  dialog,
  earliest,
  ...initial
}: DueDateChoice & { dialog: OpenDialog<DueDateChoice | undefined>; earliest: Dayjs }) {
  const t = useText("assignActivity");
  const [day, setDay] = useState(initial.due);
  const [archives, setArchives] = useState(initial.archives);
  return (
    <>
      <DialogTitle>{t("assignActivity:dueDate")}</DialogTitle>
      <DialogContent className={styles.dates}>
        <Calendar
          value={day.toDate()}
          minDate={earliest.toDate()}
          onPick={(picked) => setDay(dayjs(picked))}
        />
        <div className={styles.row}>
          {/* eslint-disable-next-line jsx-a11y/label-has-associated-control -- the switch is within */}
          <label className={styles.archive}>
            <span>{t("assignActivity:archiveActivity")}</span>
            <Switch checked={archives} onChange={({ target }) => setArchives(target.checked)} />
          </label>
          <ClickableTooltip tooltipTitle={t("assignActivity:autoArchiveTooltip")} />
        </div>
      </DialogContent>
      <Buttons
        testId=":activity-due-date-modal"
        onCancel={() => dialog.close(undefined)}
        onSave={() => dialog.close({ due: day.hour(23).minute(59).startOf("minute"), archives })}
      />
    </>
  );
}

interface ButtonsProps {
  /** Begins those of both. */
  testId: string;
  onCancel: () => void;
  onSave: () => void;
}

/**
 * Neither button closes anything by itself: the dialogs do that in onCancel and onSave, each with
 * its own kind of result.
 */
function Buttons({ testId, onCancel, onSave }: ButtonsProps) {
  const t = useText("assignActivity");
  return (
    <DialogActions>
      <Button variant="outlined" testId={`${testId}-cancel`} onClick={onCancel}>
        {t("common:cancelButtonTitle")}
      </Button>
      <Button variant="contained" testId={`${testId}-save`} onClick={onSave}>
        {t("assignActivity:save")}
      </Button>
    </DialogActions>
  );
}
