/*
 * Lets somebody choose up to which day activities are archived. The picked moment lives in the
 * dialog's state, from where it feeds both the date in the text and the calendar. Nothing is
 * archived here: the button only closes the dialog with that moment, and whoever opened it acts on
 * the number.
 */
import { useState } from "react";
import { ModalHeader } from "../../console/elements/modal_header";
import { Button } from "../../design/core/button";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Calendar } from "../../design/inputs/calendar";
import { dayjs, useText } from "../../strings";

/** Closes with the end of the chosen day, in seconds since 1970. */
export default function BulkArchive({ dialog }: { dialog: OpenDialog<number> }) {
  const t = useText("promptFeed");
  // Held in state so that the calendar's latest day stays the same through every render.
  const [now] = useState(() => new Date());
  // Starts at the present moment; picking a day moves it to 23:59:59, so that the whole day
  // counts.
  const [until, setUntil] = useState(now);
  return (
    <>
      <ModalHeader title={t("promptFeed:archiveActivities")} />
      <DialogContent>
        <p>{t("promptFeed:bulkArchiveMessage")}</p>
        <p>
          {t("promptFeed:archiveDateLabel")} <strong>{dayjs(until).format("ll")}</strong>
        </p>
        <Calendar
          value={until}
          maxDate={now}
          onPick={(day) => setUntil(dayjs(day).hour(23).minute(59).second(59).toDate())}
        />
      </DialogContent>
      <DialogActions>
        <Button variant="contained" onClick={() => dialog.close(until.getTime() / 1000)}>
          {t("promptFeed:archiveActivities")}
        </Button>
      </DialogActions>
    </>
  );
}
