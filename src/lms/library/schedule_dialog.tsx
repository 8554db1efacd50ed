/*
 * Offers "now" or a later date and hands the answer to whoever opened the dialog. SelectDate
 * reports each change into the time state, and the button closes the dialog with that value. The
 * close button dismisses it without a time.
 */
import { useState } from "react";
import { SelectDate, type StartTime } from "../../console/elements/select_date";
import { Button } from "../../design/core/button";
import { CloseButton } from "../../design/core/close_button";
import { DialogActions, DialogContent, DialogTitle } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { useText } from "../../strings";
import styles from "./library.module.css";

/** Asks when students get an activity. Closes with the time in seconds, or "" for at once. */
export default function ScheduleDialog({ dialog }: { dialog: OpenDialog<number | ""> }) {
  const t = useText("ltiIntegration");
  // Three kinds of value: "" for at once, a number for a set time, undefined while there is no
  // usable one. It starts as "", so the button works straight away; undefined disables it. The ??
  // "" at closing satisfies the type, since the disabled button keeps undefined from getting
  // there.
  const [time, setTime] = useState<StartTime>("");
  return (
    <>
      <CloseButton className={styles.close} onClick={() => dialog.dismiss()} />
      <DialogTitle>{t("ltiIntegration:promptShareView.title")}</DialogTitle>
      <DialogContent>
        <p className={styles.question}>{t("ltiIntegration:promptShareView.instructions")}</p>
        <SelectDate
          hidesPickers
          dayFormat="ll"
          texts={{
            question: t("ltiIntegration:promptShareView.selectionLabel"),
            now: t("ltiIntegration:promptShareView.assignImmediately"),
            later: t("ltiIntegration:promptShareView.assignLater"),
            date: t("ltiIntegration:promptShareView.date"),
            time: t("ltiIntegration:promptShareView.time"),
          }}
          onUpdateTimestamp={setTime}
        />
      </DialogContent>
      <DialogActions>
        <Button
          variant="contained"
          testId=":prompt-share-view-btn"
          disabled={time === undefined}
          onClick={() => dialog.close(time ?? "")}
        >
          {t("ltiIntegration:promptShareView.assign")}
        </Button>
      </DialogActions>
    </>
  );
}
