/*
 * Edits a copy of the office hours in local state and posts it on saving. The pickers and
 * checkboxes change that state, and the validity of the times follows from it at each render.
 * Nothing reaches the caller before the server has accepted the hours; then the dialog closes with
 * them, and the caller puts them into its own data.
 */
import { useState } from "react";
import { addSeenFeatureNux } from "../../console/account/seen_hints";
import { orTell } from "../../console/alerts/or_tell";
import { OFFICE_DAYS } from "../../console/constants/calendar_names";
import { NUX_KEYS } from "../../console/constants/hints";
import { ModalHeader } from "../../console/elements/modal_header";
import { post } from "../../core/api/request";
import type { OfficeHoursRecord } from "../../core/records/account_settings";
import { useEventTracking } from "../../core/tracking/tracking_context";
import { Alert } from "../../design/core/alert";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { CloseButton } from "../../design/core/close_button";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import { flash, withSpinner } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { TimePickerDropdown } from "../../design/inputs/time_picker_dropdown";
import { useIsWidescreen } from "../../design/theme/use_is_widescreen";
import { dayjs, useText } from "../../strings";
import { Description } from "./description";
import styles from "./office_hours.module.css";

interface OfficeHoursFormProps {
  dialog: OpenDialog<OfficeHoursRecord>;
  /**
   * Null or undefined means none are set yet: the form then starts from `NEW_HOURS` and its title
   * says "set" instead of "edit".
   */
  hours: OfficeHoursRecord | null | undefined;
}

/**
 * The times are valid from the start but no day is ticked, so Save stays disabled until one is.
 */
const NEW_HOURS: OfficeHoursRecord = { start_time: "07:00", end_time: "16:00", active_days: [] };

export default function OfficeHoursForm({ dialog, hours }: OfficeHoursFormProps) {
  const t = useText("teacherOfficeHours");
  const isWide = useIsWidescreen();
  const { trackEvent } = useEventTracking();
  // `hours` counts for the first render only. Later changes replace the state object instead of
  // writing into it, which keeps `NEW_HOURS` and the caller's record as they were.
  const [form, setForm] = useState(hours ?? NEW_HOURS);
  const { start_time, end_time, active_days } = form;
  // Zero-padded "HH:mm" texts sort like times: "07:00" < "16:00" holds, "16:00" < "07:00" and
  // equal times do not. An empty end fails the comparison by itself, but an empty start would pass
  // it, hence the separate check.
  const areTimesValid = start_time !== "" && start_time < end_time;

  const save = async () => {
    // The times carry no zone, so the browser's own zone goes along with them.
    const timezone = Intl.DateTimeFormat().resolvedOptions().timeZone;
    // `active_days` stands after the spread to replace the array with its JSON text, such as
    // "[1,3]".
    const params = { ...form, active_days: JSON.stringify(active_days), timezone };
    // Without a successful answer the dialog stays open with its entries, and the introduction is
    // not marked as seen.
    if (!(await orTell(withSpinner("", post("/api/person/update_office_hours", params))))) return;
    // Nobody has to introduce them any more.
    addSeenFeatureNux(NUX_KEYS.TEACHER_OFFICE_HOURS);
    // The server gets day numbers, the tracked event gets their names.
    const days = active_days.map((day) => OFFICE_DAYS[day]);
    trackEvent("saveOfficeHours", { ...form, active_days: days, timezone });
    await flash(t("teacherOfficeHours:officeHoursSaved"), 2000);
    // Comes after the message has been waited for, so the caller receives the hours only then.
    // They go back with `active_days` still an array.
    dialog.close(form);
  };

  const timePicker = (name: "start" | "end") => {
    const time = form[`${name}_time`];
    return (
      <TimePickerDropdown
        time={time ? dayjs(time, "HH:mm").toDate() : null}
        timeIncrement={30}
        trackingPrefix="officeHoursTime"
        testId={`:office_hours_${name}_timepicker`}
        // What somebody types may be no time.
        onChange={(picked) => {
          // An unreadable time is kept as "", which makes `areTimesValid` false: the error shows
          // and Save is disabled until a time is picked.
          const text = dayjs(picked).isValid() ? dayjs(picked).format("HH:mm") : "";
          // Builds on the current state, not on that of the render, so a late change from one
          // picker does not undo the other's.
          setForm((current) => ({ ...current, [`${name}_time`]: text }));
        }}
      />
    );
  };

  return (
    <>
      <ModalHeader title={t(`teacherOfficeHours:${hours ? "editYourOfficeHours" : "setYourOfficeHours"}`)}>
        <CloseButton instrument="closeViewEditOfficeHours" onClick={() => dialog.dismiss()} />
      </ModalHeader>
      <DialogContent className={styles.form}>
        {!areTimesValid && <Alert severity="error">{t("teacherOfficeHours:invalidHoursError")}</Alert>}
        <Description />
        <h3>{t("teacherOfficeHours:hours")}</h3>
        <div className={styles.times}>
          {timePicker("start")}
          {t("teacherOfficeHours:to")}
          {timePicker("end")}
        </div>
        <fieldset className={styles.days}>
          <legend>{t("teacherOfficeHours:days")}</legend>
          {OFFICE_DAYS.map((name, day) => (
            <Checkbox
              key={name}
              testId={`:edit-office-hours-day-${name.toLowerCase()}`}
              label={t(`calendar:dayOfWeek.${name}.${isWide ? "short" : "full"}`)}
              checked={active_days.includes(day)}
              onChange={(_, isActive) => {
                // Taking the day out first prevents duplicates. Ticking 2 with [1,3] gives
                // [1,3,2]: the order is that of ticking, so whoever shows the days has to order
                // them.
                const others = active_days.filter((other) => other !== day);
                setForm({ ...form, active_days: isActive ? [...others, day] : others });
              }}
            />
          ))}
        </fieldset>
      </DialogContent>
      <DialogActions>
        <Button
          variant="contained"
          size="large"
          fullWidth
          testId=":save-office-hours"
          disabled={!areTimesValid || !active_days.length}
          onClick={save}
        >
          {t("teacherOfficeHours:saveOfficeHours")}
        </Button>
      </DialogActions>
    </>
  );
}
