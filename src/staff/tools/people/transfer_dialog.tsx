/*
 * Last step of moving teachers to another school: it lists each teacher found with their present
 * orgs and number of classes, and sends the move once confirmed. The summary it is given supplies
 * the list, the question and the request, so what is sent matches what was shown. Addresses
 * without a teacher are displayed but play no part in the move.
 */
import { ModalHeader } from "../../../console/elements/modal_header";
import { post } from "../../../core/api/request";
import { LINE_SEPARATOR, type TeacherTransfer } from "../../../core/records/support_tools";
import { DialogActions, DialogContent } from "../../../design/core/dialog";
import { ask, tell } from "../../../design/dialogs/ask";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import styles from "../../frame/tool.module.css";
import { ToolForm, type Wait } from "../../frame/tool_form";
import { foreignDomains } from "./foreign_domains";

interface TransferDialogProps {
  dialog: OpenDialog;
  transfer: TeacherTransfer;
}

export default function TransferDialog({ dialog, transfer }: TransferDialogProps) {
  const { org, results, unknown_emails } = transfer;
  const submit = async (wait: Wait) => {
    // Domains that the school doesn't list change the question but don't forbid the move. For a
    // school with `oak.test`, a teacher at `elm.test` brings up the warning that names `elm.test`.
    const domains = foreignDomains(transfer);
    const message = domains.length
      ? `The following email domains do not match the valid domains of the school. [${domains.join(", ")}]. Are you sure you want to move these accounts?`
      : "Are you sure you want to perform this transfer? It might be difficult to undo.";
    if (!(await ask({ message }))) return;
    // The keys of `results` are the person ids, joined into one string for the service.
    const params = { org_id: org.org_id, teacher_ids: Object.keys(results).join(LINE_SEPARATOR) };
    // On a refusal above or a missing reply here the dialog stays open with its list, which allows
    // another try.
    if (!(await wait(post("/api/admin/util/bulk_transfer_teachers_to_org", params)))) return;
    // Dismissed first, so the message doesn't wait behind or over a form already submitted.
    dialog.dismiss();
    await tell({ message: "Your transfer has begun! You will receive an email once it is complete." });
  };

  return (
    <>
      <ModalHeader title="Transfer Teachers Confirmation" />
      <DialogContent>
        <h3 className={styles.heading}>Moving to: {org.name}</h3>
        {Object.entries(results).map(([personId, { email, name, current_orgs, num_classes }]) => (
          <ul key={personId} className={styles.record}>
            <li>Email: {email}</li>
            <li>Name: {name}</li>
            <li>
              {current_orgs.length > 1 ? "Current Orgs" : "Current Org"}: {current_orgs.join(", ")}
            </li>
            <li>Total classes: {num_classes}</li>
          </ul>
        ))}
        {unknown_emails.length > 0 && <p>No teacher has these addresses: {unknown_emails.join(", ")}</p>}
      </DialogContent>
      <DialogActions>
        <ToolForm button="Submit Teacher Transfer" run={submit} />
      </DialogActions>
    </>
  );
}
