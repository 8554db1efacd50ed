/*
 * Shows the teachers found for a list of addresses, asks once more and then requests ambassador
 * status for them. `DATES` drives both the list before the update and the one after it, so the two
 * show the same fields in the same order. After a reply this dialog goes away and a separate list
 * tells the result for each person.
 */
import { ModalHeader } from "../../../console/elements/modal_header";
import { post } from "../../../core/api/request";
import {
  LINE_SEPARATOR,
  type AmbassadorCandidate,
  type AmbassadorDates,
  type AmbassadorUpdate,
} from "../../../core/records/support_tools";
import { DialogActions, DialogContent } from "../../../design/core/dialog";
import { ask } from "../../../design/dialogs/ask";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { dayjs, useText } from "../../../strings";
import { tellList } from "../../frame/tell_list";
import styles from "../../frame/tool.module.css";
import { ToolForm, type Wait } from "../../frame/tool_form";

/** By the words before them here, and by the text that tells them afterwards. */
const DATES = [
  ["last_ambassador_training_date", "Last Ambassador Training Date", "lastAmbassadorTraining"],
  ["became_ambassador_on", "Date Became Ambassador On", "becameAmbassadorOn"],
  [
    ...["ambassador_application_received_date", "Ambassador Application Received Date"],
    "ambassadorApplicationReceived",
  ],
  ["first_became_ambassador_date", "First Became Ambassador Date", "firstBecameAmbassador"],
] as const satisfies readonly (readonly [keyof AmbassadorDates, string, string])[];

interface AmbassadorsDialogProps {
  dialog: OpenDialog;
  /**
   * Keyed by person id, and those keys are what gets submitted.
   */
  people: Record<string, AmbassadorCandidate>;
  /** Typed addresses of nobody. */
  unknown: readonly string[];
}

export default function AmbassadorsDialog({ dialog, people, unknown }: AmbassadorsDialogProps) {
  const submit = async (wait: Wait) => {
    // Unmatched addresses go into the question alone. They don't block the update of the others,
    // as the request is built from `people`.
    const warning = unknown.length
      ? `The following emails do not match any teacher accounts in the database. [${unknown.join(", ")}]. Cannot edit these accounts.`
      : "";
    if (!(await ask({ message: `Are you sure you want to continue?${warning}` }))) return;
    // The ids are sent as one string, joined by the separator that the summary request also uses
    // for its addresses.
    const reply = await wait(
      post<AmbassadorUpdate>("/api/admin/util/bulk_edit_ambassador_status", {
        teacher_ids: Object.keys(people).join(LINE_SEPARATOR),
      }),
    );
    // Without a reply the dialog stays open, so the same people can be submitted again.
    if (!reply) return;
    // Closed before the results open, so that the list doesn't appear on top of a finished form.
    dialog.dismiss();
    const results = Object.entries(reply.result);
    // One updated person is enough for the title "Success!". If one of two was updated, the other
    // still appears below as "Not updated."
    const isAnyDone = results.some(([, { is_ambassador }]) => is_ambassador);
    // Not awaited, so the run ends without waiting for the list.
    void tellList({
      title: isAnyDone ? "Success!" : "Updates Not Complete",
      message: isAnyDone ? "Updates Complete: " : "",
      entries: results.map(([personId, result]) =>
        result.is_ambassador ? <NewAmbassador key={personId} {...result} /> : `${personId} Not updated.`,
      ),
    });
  };

  return (
    <>
      <ModalHeader title="Update Ambassador Status" />
      <DialogContent>
        <h3 className={styles.heading}>Confirm Update for These Teachers:</h3>
        {Object.entries(people).map(([personId, person]) => (
          <Candidate key={personId} {...person} />
        ))}
      </DialogContent>
      <DialogActions>
        <ToolForm button="Submit Update" run={submit} />
      </DialogActions>
    </>
  );
}

/**
 * The named fields are taken out and the rest is gathered in `dates`, from which the entries of
 * `DATES` pick theirs. Those lines appear for a valid person who is an ambassador already.
 */
function Candidate({
  name,
  email,
  person_obj_is_valid,
  person_is_ambassador,
  ...dates
}: AmbassadorCandidate) {
  return (
    <ul className={styles.record}>
      <li>Name: {name}</li>
      <li>Email: {email}</li>
      <li>{person_obj_is_valid ? "Valid for Ambassador update!" : "Invalid Person, cannot update."}</li>
      {person_obj_is_valid && person_is_ambassador && (
        <>
          <li>Person is Ambassador already:</li>
          {DATES.map(([field, label]) => {
            const date = dates[field];
            // The service counts in seconds and dayjs in milliseconds: 1600000000 becomes
            // 1600000000000. A date that is missing gets no line.
            return date && <li key={field}>{`${label}: ${dayjs(date * 1000).format("lll")}`}</li>;
          })}
        </>
      )}
    </ul>
  );
}

/**
 * Counterpart of `Candidate` for a person just updated, with translated sentences in place of
 * fixed labels.
 */
function NewAmbassador({ name, ...dates }: AmbassadorUpdate["result"][string]) {
  const t = useText("adminBulkEditAmbassador");
  return (
    <>
      <div>Name: {name} </div>
      {DATES.map(([field, , text]) => {
        // Absent dates are left out here too, and the text likewise gets milliseconds.
        const date = dates[field];
        return date && <div key={field}>{t(`adminBulkEditAmbassador:${text}`, { date: date * 1000 })}</div>;
      })}
    </>
  );
}
