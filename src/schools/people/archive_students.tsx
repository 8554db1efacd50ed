/*
 * Dialog that shows how many student accounts can be archived, asks for confirmation and then has
 * the server archive them. Counting and archiving go to the same endpoint and differ in one flag.
 * The count is loaded when the dialog appears, and the dialog closes with true once the archiving
 * has been requested and the notice about the delay is read.
 */
import { observer } from "mobx-react-lite";
import { orTell } from "../../console/alerts/or_tell";
import { ModalHeader } from "../../console/elements/modal_header";
import { Show } from "../../console/elements/show";
import { Waiting } from "../../console/paged_dialog/paged_dialog";
import { post } from "../../core/api/request";
import { useLoaded } from "../../core/store/use_loaded";
import { Button } from "../../design/core/button";
import { DialogContent } from "../../design/core/dialog";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { ask, tell } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { t } from "../../strings";
import styles from "./people.module.css";

/**
 * With count_only set to true the request serves to fill the dialog; with false it does the
 * archiving. That one argument separates the two, so take care when changing a call.
 */
const request = (org_id: string, count_only: boolean) =>
  post<{ num_students: number }>("/api/org/bulk_archive_students", { org_id, count_only });

interface ArchiveStudentsProps {
  dialog: OpenDialog<boolean>;
  orgId: string;
}

/** Puts away the accounts of those who are in no class any more. */
export default observer(function ArchiveStudents({ dialog, orgId }: ArchiveStudentsProps) {
  const old = useLoaded(() => request(orgId, true));
  const { isBusy, run } = useOneAtATime();
  // The count is there for the wording of the question and is not sent along with the request. It
  // is never 0 here, as the button is disabled then.
  const archive = async (count: number) => {
    const isSure = await ask({
      title: "Archive Student Accounts",
      message: `Please confirm you are authorized to archive ${count} student accounts.`,
      ok: "Archive Accounts",
      tone: "DANGER",
    });
    if (!isSure) return;
    const reply = await run(() => orTell(request(orgId, false)));
    // Without a reply there is no notice and the dialog stays open, so its opener isn't told of a
    // change.
    if (!reply) return;
    await tell({
      title: "Archiving Inactive Students",
      message: "It will take a few minutes for the changes to be reflected in your dashboard.",
    });
    // Comes after the awaited notice, so the opener learns of the change once the notice is gone.
    dialog.close(true);
  };
  return (
    <>
      <ModalHeader title={t("bulkArchiveStudents:modalHeader")} />
      <DialogContent className={styles.centered}>
        {isBusy ? (
          <Waiting />
        ) : (
          <Show loaded={old}>
            {({ num_students: count }) => (
              <>
                <p>{t("bulkArchiveStudents:numOldStudents", { count })}</p>
                <Button
                  variant="contained"
                  color="error"
                  disabled={!count}
                  onClick={() => void archive(count)}
                >
                  {t("bulkArchiveStudents:modalButton")}
                </Button>
                <p>{t("bulkArchiveStudents:modalCleverNote")}</p>
              </>
            )}
          </Show>
        )}
      </DialogContent>
    </>
  );
});
