/*
 * Shows the current days and offers two ways to change them: the arrows shift the range with
 * stepRange, and the control between them opens the date range dialog. No range is kept here; each
 * new one goes to onChange and comes back through the range prop. A choice in the dialog is also
 * tracked under the name in instrument, while the arrows carry event names of their own.
 */
import { observer } from "mobx-react-lite";
import { useEventTracking } from "../../core/tracking/tracking_context";
import { IconButton } from "../../design/core/icon_button";
import { Calendar } from "../../design/icons/calendar";
import { Left } from "../../design/icons/left";
import { Right } from "../../design/icons/right";
import { TextFieldButton } from "../../design/inputs/text_field_button";
import { useMediaQuery } from "../../design/theme/use_media_query";
import { t } from "../../strings";
import type { DateRange } from "../data/date_range";
import { formatDateRangeLabel } from "../data/date_range_label";
import styles from "./date_range_selector.module.css";
import { openDateRange } from "./open_date_range";
import { lengthOf, stepRange } from "./ranges";

interface DateRangeSelectorProps {
  range: DateRange;
  bounds: DateRange;
  onChange: (range: DateRange) => void;
  /** Recorded when somebody chooses other days. */
  instrument: string;
}

/** The days on show, with a step to those before and after. */
export const DateRangeSelector = observer(function DateRangeSelector(props: DateRangeSelectorProps) {
  const { range, bounds, onChange, instrument } = props;
  const { trackEvent } = useEventTracking();
  const isPhone = useMediaQuery("(width < 600px)");
  // The field's width follows this text at 8 units a character plus 6, but is at least 92. The 14
  // characters of "Mar 29 – Apr 4" give 118.
  const text = formatDateRangeLabel(range);
  const select = async () => {
    const chosen = await openDateRange({ range, bounds }).result;
    // A dialog left without a choice records no event and changes nothing.
    if (!chosen) return;
    const { start: startDate, end: endDate } = chosen;
    // The length counts both ends, so March 8–14 is sent as 7.
    trackEvent(instrument, { startDate, endDate, dateRangeLength: lengthOf(chosen) });
    onChange(chosen);
  };
  const field = { label: t("progressDashboard:selectDatesLabel"), testId: ":select-dates" };
  // The arrows stop at the bounds because stepRange cuts each end alone. With a first day of
  // January 12, stepping back from January 12–31 would cut the start to the 12th but put the end
  // on the 11th, before it.
  return (
    <div className={styles.selector}>
      <IconButton
        aria-label={t("progressDashboard:goToPreviousDate")}
        testId=":go-to-previous-date"
        instrument="goToPreviousDateRange"
        disabled={range.start <= bounds.start}
        onClick={() => onChange(stepRange(range, -1, bounds))}
      >
        <Left />
      </IconButton>
      {isPhone ? (
        <IconButton aria-label={field.label} testId={field.testId} onClick={() => void select()}>
          <Calendar />
        </IconButton>
      ) : (
        <TextFieldButton
          {...field}
          value={text}
          startAdornment={<Calendar size={20} />}
          className={styles.field}
          inputProps={{ style: { width: `calc(${Math.max(92, 8 * text.length + 6)} * var(--px))` } }}
          onClick={() => void select()}
        />
      )}
      <IconButton
        aria-label={t("progressDashboard:goToNextDate")}
        testId=":go-to-next-date"
        instrument="goToNextDateRange"
        disabled={range.end >= bounds.end}
        onClick={() => onChange(stepRange(range, 1, bounds))}
      >
        <Right />
      </IconButton>
    </div>
  );
});
