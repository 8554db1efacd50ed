/*
 * Lets somebody pick a first and a last day in calendars, or take a whole week or month from a
 * button. The state is a Picking: the range so far and the end that the next day sets. The two
 * fields switch that end, and a day clicked in the calendars goes through pickDay, which returns
 * the next Picking. The caller learns of nothing until the dialog closes with the picked range or
 * with that of a preset; dismiss carries no range.
 */
import { useState } from "react";
import { Button } from "../../design/core/button";
import { DialogActions } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Calendar } from "../../design/inputs/calendar";
import { TextFieldButton } from "../../design/inputs/text_field_button";
import { useMediaQuery } from "../../design/theme/use_media_query";
import { dayjs, t, today } from "../../strings";
import { toDay, type DateRange } from "../data/date_range";
import styles from "./date_range_dialog.module.css";
import { firstMonths, pickDay, presets, type Picking } from "./ranges";

interface DateRangeDialogProps {
  dialog: OpenDialog<DateRange>;
  range: DateRange;
  bounds: DateRange;
  /**
   * Replaces the usual text of the done button, as the export does.
   */
  doneText?: string;
}

/** Closes with the days that somebody has chosen. A preset is a choice at once. */
export default function DateRangeDialog({ dialog, range, bounds, doneText }: DateRangeDialogProps) {
  // Waiting for a start means that the first click replaces the range offered. Opened with March
  // 8–14, a click on the 10th gives 10–10, and the 12th then makes it 10–12.
  const [picking, setPicking] = useState<Picking>({ range, end: "start" });
  const isPhone = useMediaQuery("(width < 600px)");
  // Clicking a field changes only which end comes next; the range stays until a day is picked.
  const field = (end: Picking["end"]) => (
    <TextFieldButton
      fullWidth
      label={t(end === "start" ? "dates:startDate" : "dates:endDate")}
      value={describe(picking.range, end)}
      testId={`:progress-dashboard-${end}-date-field`}
      className={picking.end === end ? styles.active : undefined}
      onClick={() => setPicking({ ...picking, end })}
    />
  );
  // Days are written year first with fixed widths, so comparing them as text puts them in date
  // order. A preset is disabled only when it ends before the first day allowed; one that begins
  // earlier but reaches into the bounds can still be chosen, and is passed on whole.
  return (
    <div className={styles.picker}>
      <div className={styles.fields}>
        {field("start")}
        {field("end")}
      </div>
      <Months
        range={picking.range}
        bounds={bounds}
        isPhone={isPhone}
        onPick={(day) => setPicking(pickDay(picking, day))}
      />
      <DialogActions className={styles.actions}>
        <div className={styles.presets}>
          {presets().map((preset) => (
            <Button
              key={preset.label}
              variant="outlined"
              testId=":progress-dashboard-change-date-btn"
              disabled={preset.range.end < bounds.start}
              onClick={() => dialog.close(preset.range)}
            >
              {t(preset.label)}
            </Button>
          ))}
        </div>
        {isPhone && (
          <Button testId=":progress-dashboard-cancel-btn" onClick={() => dialog.dismiss()}>
            {t("common:cancelButtonTitle")}
          </Button>
        )}
        <Button
          variant="contained"
          testId=":progress-dashboard-done-btn"
          onClick={() => dialog.close(picking.range)}
        >
          {doneText ?? t("common:doneButtonTitle")}
        </Button>
      </DialogActions>
    </div>
  );
}

/** Without the year while both days lie in this one. */
function describe(range: DateRange, end: Picking["end"]): string {
  const date = dayjs(range[end]);
  // Both days are tested for either field, so the two always use the same format. In 2026, a range
  // from December 28, 2025 to January 3 shows the year in both.
  const isThisYear = [range.start, range.end].every((day) => dayjs(day).isSame(today(), "year"));
  return isThisYear ? t("dates:monthAndDay", { date }) : date.format("LL");
}

interface MonthsProps {
  range: DateRange;
  bounds: DateRange;
  isPhone: boolean;
  onPick: (day: string) => void;
}

/** Two months side by side, which turn together; on phones there is room for one. */
function Months({ range, bounds, isPhone, onPick }: MonthsProps) {
  // The initial month is worked out once, when the dialog opens. Later picks change the marked
  // days but do not turn the calendars under the pointer.
  const [right, setRight] = useState(() => dayjs(isPhone ? range.start : firstMonths(range, bounds)));
  const shared = {
    value: dayjs(range.start).toDate(),
    rangeEnd: dayjs(range.end).toDate(),
    minDate: dayjs(bounds.start).toDate(),
    maxDate: dayjs(bounds.end).toDate(),
    // The calendar deals in Date objects, while ranges hold days as text.
    onPick: (day: Date) => onPick(toDay(day)),
  };
  // Only the right month is stored, and the left is derived from it, so they cannot drift apart.
  // Turning the left one to January therefore stores February.
  return (
    <div className={styles.months}>
      {!isPhone && (
        <Calendar
          {...shared}
          arrow="previous"
          month={right.subtract(1, "month").toDate()}
          onMonthChange={(month) => setRight(dayjs(month).startOf("month").add(1, "month"))}
        />
      )}
      <Calendar
        {...shared}
        arrow={isPhone ? undefined : "next"}
        month={right.toDate()}
        onMonthChange={(month) => setRight(dayjs(month).startOf("month"))}
      />
    </div>
  );
}
