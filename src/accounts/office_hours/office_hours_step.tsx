/*
 * Shows a teacher's office hours in the settings, or a button to set them if there are none. The
 * record belongs to `settings`; this step reads it and changes it through `merge`, after the
 * server has accepted a save or a removal. Editing goes through the form's dialog, while removal
 * is asked and sent by the card itself. Opening the form at once is also possible, by a flag on
 * `settings`.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { OFFICE_DAYS } from "../../console/constants/calendar_names";
import { post } from "../../core/api/request";
import type { OfficeHoursRecord } from "../../core/records/account_settings";
import { Button } from "../../design/core/button";
import { ask, withSpinner } from "../../design/dialogs/ask";
import { Delete } from "../../design/icons/delete";
import { Drawing } from "../../design/icons/drawing";
import { dayjs, useText } from "../../strings";
import type { AccountSettingsController } from "../settings/account_settings_controller";
import { Description } from "./description";
import { openOfficeHoursForm } from "./dialogs";
import styles from "./office_hours.module.css";

/** When a teacher wants to hear of messages: shows the hours, and changes them. */
export default observer(function OfficeHoursStep({ settings }: { settings: AccountSettingsController }) {
  const t = useText("teacherOfficeHours");
  const hours = settings.userInfo.office_hours;
  const edit = async () => {
    // Missing hours are passed on as they are, and the form takes them as a first setting. A
    // dialog closed without saving gives no record, and then nothing is merged.
    const saved = await openOfficeHoursForm({ hours }).result;
    if (saved) settings.merge({ office_hours: saved });
  };
  // An effect event sees the latest `settings` and `edit` without being a dependency, so the
  // effect below can keep its empty list.
  const start = useEffectEvent(() => {
    if (!settings.beginsWithHours) return;
    // Lowered before the form opens, so that mounting this step again does not open it a second
    // time.
    settings.beginsWithHours = false;
    void edit();
  });
  // Once per mount; opening a dialog while rendering would be a side effect in the wrong place.
  useEffect(() => start(), []);
  return (
    <div className={styles.panel}>
      <Description />
      {hours ? (
        <HoursCard hours={hours} onEdit={edit} onRemoved={() => settings.merge({ office_hours: null })} />
      ) : (
        <Button variant="contained" testId=":set-office-hours-btn" onClick={edit}>
          {t("teacherOfficeHours:setYourOfficeHours")}
        </Button>
      )}
    </div>
  );
});

interface HoursCardProps {
  hours: OfficeHoursRecord;
  /**
   * Also serves the button that stands here while there are no hours.
   */
  onEdit: () => void;
  /**
   * Called after the server has deleted the hours. Merging null then puts the button in place of
   * this card.
   */
  onRemoved: () => void;
}

function HoursCard({ hours, onEdit, onRemoved }: HoursCardProps) {
  const t = useText();
  // Going through `OFFICE_DAYS` instead of `active_days` gives the order of the week without
  // sorting: [3,1] yields the name at 1, then the one at 3. Numbers that have no name fall out.
  const days = OFFICE_DAYS.filter((_, day) => hours.active_days.includes(day));
  const remove = async () => {
    const isSure = await ask({
      title: t("teacherOfficeHours:removeOfficeHoursTitle"),
      message: t("teacherOfficeHours:removeOfficeHoursMessage"),
      ok: t("teacherOfficeHours:remove"),
      tone: "DANGER",
      testId: ":remove-office-hours-confirm",
      isTracked: true,
    });
    // Each part waits for the one before: no request without a yes, and no `onRemoved` without a
    // successful answer, so after a failure the card stays.
    if (isSure && (await orTell(withSpinner("", post("/api/person/delete_office_hours"))))) onRemoved();
  };
  return (
    <section className={styles.card}>
      <h3>{t("teacherOfficeHours:yourOfficeHours")}</h3>
      <dl>
        <dt>{t("teacherOfficeHours:hours")}</dt>
        <dd data-testid=":office-hours-time-range">
          {t("teacherOfficeHours:timeRange", {
            startTime: dayjs(hours.start_time, "HH:mm"),
            endTime: dayjs(hours.end_time, "HH:mm"),
          })}
        </dd>
        <dt>{t("teacherOfficeHours:days")}</dt>
        <dd data-testid=":office-hours-day-range">
          {days.map((day) => t(`calendar:dayOfWeek.${day}.full`)).join(", ")}
        </dd>
      </dl>
      <div className={styles.actions}>
        <Button
          variant="outlined"
          color="primary"
          startIcon={<Drawing size={20} />}
          testId=":edit-office-hours"
          instrument="editOfficeHours"
          onClick={onEdit}
        >
          {t("teacherOfficeHours:editOfficeHours")}
        </Button>
        <Button
          color="error"
          startIcon={<Delete size={20} />}
          testId=":remove-office-hours"
          instrument="removeOfficeHours"
          onClick={remove}
        >
          {t("teacherOfficeHours:removeOfficeHours")}
        </Button>
      </div>
    </section>
  );
}
