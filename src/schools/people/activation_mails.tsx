/*
 * Body of a dialog with a single button that posts the school's id to the server and, when that
 * succeeds, flashes a short note. The server picks the recipients, as nothing but the id is sent,
 * and the dialog does not close itself afterwards.
 */
import { orTell } from "../../console/alerts/or_tell";
import { ModalHeader } from "../../console/elements/modal_header";
import { post } from "../../core/api/request";
import { Button } from "../../design/core/button";
import { DialogContent } from "../../design/core/dialog";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { flash } from "../../design/dialogs/ask";
import styles from "./people.module.css";

/** Reminds teachers of the school who have never come. */
export default function ActivationMails({ orgId }: { orgId: string }) {
  const { isBusy, run } = useOneAtATime();
  const send = async () => {
    const path = "/api/org/send_teacher_account_activation_email";
    // Passing the request through run ties it to isBusy, which the button shows. A falsy outcome
    // skips the note below.
    const isSent = await run(() => orTell(post(path, { org_id: orgId })));
    if (isSent) await flash("Account Activation Emails Sent", 1500);
  };
  return (
    <>
      <ModalHeader title="Send Account Activation Emails" />
      <DialogContent className={styles.centered}>
        <p>
          Send account activation email to all teachers in your school who have not activated their Kivora
          account.
        </p>
        <Button variant="contained" isBusy={isBusy} onClick={() => void send()}>
          Send Account Activation Emails
        </Button>
      </DialogContent>
    </>
  );
}
