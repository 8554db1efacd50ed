/*
 * Draws the introduction to office hours and reports the choice through `dialog`. The large button
 * closes with true, while the close button dismisses without a value. `introduce` waits for that
 * result: true leads to the settings page for office hours, and anything else is tracked as
 * closing the introduction, provided the dialog was not taken away.
 */
import { ModalHeader } from "../../console/elements/modal_header";
import { Button } from "../../design/core/button";
import { CloseButton } from "../../design/core/close_button";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { drawing } from "../../design/pictures/picture_address";
import { useText } from "../../strings";
import { Description } from "./description";
import styles from "./office_hours.module.css";

/** Closes with true to go on to the settings. */
export default function IntroductionDialog({ dialog }: { dialog: OpenDialog<boolean> }) {
  // The keys below still carry their namespace, in the same form that `Description` uses for its
  // own.
  const t = useText("teacherOfficeHours");
  return (
    <>
      <ModalHeader title={t("teacherOfficeHours:introducingOfficeHours")}>
        <CloseButton onClick={() => dialog.dismiss()} />
      </ModalHeader>
      <DialogContent className={styles.form}>
        <img src={drawing("messaging_connection")} alt="" className={styles.drawing} />
        <Description isIntroduction />
      </DialogContent>
      <DialogActions>
        <Button
          variant="contained"
          size="large"
          fullWidth
          testId=":set-office-hours-from-intro"
          instrument="clickSetOfficeHoursFromNuxModal"
          onClick={() => dialog.close(true)}
        >
          {t("teacherOfficeHours:setYourOfficeHours")}
        </Button>
      </DialogActions>
    </>
  );
}
