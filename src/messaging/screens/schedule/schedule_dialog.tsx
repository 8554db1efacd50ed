/*
 * Asks for a day and a time and hands them to the caller's schedule function as one formatted
 * text. Each choice is written both to the caller's chosen object, which survives the dialog, and
 * to local state, which makes it render. The combined time is checked while rendering and once
 * more on sending; only when the service has accepted it is the choice cleared and the dialog
 * closed. While the request runs, both fields are disabled, and mayLeave decides whether the
 * cancel button is, too.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { deviceInfo } from "../../../core/environment/device_info";
import type { RequestState } from "../../../core/store/request_state";
import {
  datetimeInFuture,
  generateDatetime,
  getDateProperties,
  getTimeProperties,
  MINIMUM_MINUTES_IN_FUTURE,
} from "../../../core/utils/datetime_utils";
import { useEventTracking } from "../../../core/tracking/tracking_context";
import { Alert } from "../../../design/core/alert";
import { Button } from "../../../design/core/button";
import { DialogActions, DialogContent, DialogTitle } from "../../../design/core/dialog";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { TimeClock } from "../../../design/icons/time_clock";
import { DatePicker } from "../../../design/inputs/date_pickers";
import { TimePickerDropdown } from "../../../design/inputs/time_picker_dropdown";
import { dayjs, StringTrans, t, today } from "../../../strings";
import { RequestError } from "../request_error";
import { firstDay, TIME_STEP } from "./first_day";
import { mayLeave } from "./may_leave";
import styles from "./schedule_dialog.module.css";

/** Outlives the dialog: who cancels finds the time again. */
export interface ChosenTime {
  date?: Date | null;
  time?: Date | null;
}

interface ScheduleDialogProps {
  dialog: OpenDialog;
  /**
   * Changed in place by the dialog. The caller has to keep this object and pass the same one next
   * time, or the earlier choice is gone.
   */
  chosen: ChosenTime;
  isAnnouncement: boolean;
  /**
   * Goes only into the tracking event of the schedule button, not into what is scheduled.
   */
  messageDetails: Record<string, unknown>;
  request: RequestState;
  /** Gets the time in ISO 8601 with its zone; resolves to whether the service has taken it. */
  schedule: (scheduledTime: string) => Promise<boolean>;
}

/** When to send a message. */
export default observer(function ScheduleDialog(props: ScheduleDialogProps) {
  const { dialog, chosen, isAnnouncement, messageDetails, request, schedule } = props;
  const [{ date, time }, setTime] = useState(chosen);
  const { trackEvent } = useEventTracking();
  const datetime = generateDatetime(date && dayjs(date), time && dayjs(time));
  // Takes just the field that changed; the other one stays as it was in the shared object. State
  // gets a copy, since React skips a render when it is handed the same object again, and this one
  // is changed in place.
  const choose = (change: ChosenTime) => {
    Object.assign(chosen, change);
    setTime({ ...chosen });
  };

  // A time can be fine when last rendered and too early when the button is pressed. The empty
  // choose({}) then changes no value but renders again, so isTooSoon is worked out anew and the
  // alert appears instead of a request.
  const send = async () => {
    // The clock has gone on since the time was chosen.
    if (!datetime || !datetimeInFuture(datetime)) return choose({});
    // On a refusal the dialog stays open with the chosen time, and the request's error shows above
    // the fields.
    if (!(await schedule(datetime.format("YYYY-MM-DDTHH:mm:ssZ")))) return undefined;
    // Has to empty the shared object before closing, otherwise the next message would start with
    // the time that was just used.
    choose({ date: undefined, time: undefined });
    return dialog.close();
  };
  // An error that asks for a new sign-in goes to RequestError, which raises a dialog of its own
  // and draws nothing here. Other errors are written into this dialog, where the time can still be
  // changed.
  const needsSignIn = request.error?.suggestedAction === "logout";
  // Only today needs a lower limit for the time. For a later day minTime is undefined, so 08:00
  // tomorrow can be picked at 20:00 tonight.
  const isToday = date && dayjs(date).isSame(today(), "day");
  // With no complete date and time there is no warning, but the schedule button is disabled in
  // both cases.
  const isTooSoon = datetime && !datetimeInFuture(datetime);
  return (
    <>
      <DialogTitle>
        {isAnnouncement
          ? t("messaging:scheduledMessages.create.announcementModalTitle")
          : t("messaging:scheduledMessages.create.conversationModalTitle")}
      </DialogTitle>
      <DialogContent>
        {isTooSoon && (
          <Alert severity="error">{t("messaging:scheduledMessages.create.datetimeMustBeInFuture")}</Alert>
        )}
        {needsSignIn && <RequestError request={request} />}
        {request.error && !needsSignIn && (
          <Alert severity="error">
            <StringTrans localizationKey={request.error.uiTitle} />{" "}
            <StringTrans localizationKey={request.error.uiMessage} />
          </Alert>
        )}
        <div className={styles.fields}>
          <label>
            {t("messaging:scheduledMessages.create.date")}
            <DatePicker
              emptyLabel={t("messaging:scheduledMessages.create.datePlaceholder")}
              testId=":msg-schedule-modal-date"
              fullWidth
              minDate={firstDay(!deviceInfo.isTouchEnabled)}
              disabled={request.isLoading}
              value={date}
              onChange={(day) => choose({ date: day })}
              onClose={() => {
                // Reads the shared object and not the date in state: choose has updated it at
                // once, while the state seen by this handler may still be that of the previous
                // render.
                if (chosen.date)
                  trackEvent("scheduledDateChangedByPicker", getDateProperties(dayjs(chosen.date)));
              }}
            />
          </label>
          <label>
            {t("messaging:scheduledMessages.create.time")}
            <TimePickerDropdown
              time={time}
              onChange={(hour) => choose({ time: hour })}
              timeIncrement={TIME_STEP}
              minTime={isToday ? dayjs().add(MINIMUM_MINUTES_IN_FUTURE, "minute").toDate() : undefined}
              trackingPrefix="scheduledTime"
              disabled={request.isLoading}
              testId=":msg-schedule-modal-time"
            />
          </label>
        </div>
      </DialogContent>
      <DialogActions>
        <Button
          variant="outlined"
          instrument="cancelScheduleMessage"
          testId=":msg-schedule-modal-cancel"
          disabled={!mayLeave(request)}
          onClick={() => dialog.dismiss()}
        >
          {t("messaging:scheduledMessages.create.cancel")}
        </Button>
        <Button
          variant="contained"
          startIcon={<TimeClock size={20} />}
          isBusy={request.isLoading}
          instrument="scheduleMessage"
          eventProperties={{
            ...messageDetails,
            localDatetime: datetime?.format(),
            ...getDateProperties(datetime),
            ...getTimeProperties(datetime),
          }}
          testId=":msg-schedule-modal-schedule-message"
          disabled={!datetime || isTooSoon}
          onClick={() => void send()}
        >
          {t("messaging:schedule")}
        </Button>
      </DialogActions>
    </>
  );
});
