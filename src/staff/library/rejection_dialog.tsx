/*
 * Asks why a submission is rejected and sends the answer. The outer component loads the offered
 * reasons, a record from code to explanation, and draws the form only once they are there. The
 * form begins with the codes and the custom text of an earlier rejection, and closes the dialog
 * with true after the request succeeds.
 */
import { useRef, useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { ModalHeader } from "../../console/elements/modal_header";
import { Show } from "../../console/elements/show";
import { get, post } from "../../core/api/request";
import type { Submission } from "../../core/records/library_approval";
import { useLoaded } from "../../core/store/use_loaded";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import { TextField } from "../../design/core/text_field";
import { Tooltip } from "../../design/core/tooltip";
import { withSpinner } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import styles from "./library.module.css";
import { OTHER, readable, sortReasons } from "./reasons";

const ROOT = "/api/admin/prompt_library/approval";

interface RejectionDialogProps {
  dialog: OpenDialog<true>;
  submission: Submission;
}

export default function RejectionDialog({ dialog, submission }: RejectionDialogProps) {
  // The keys become the checkboxes and the values their tooltips.
  const reasons = useLoaded(() => get<Record<string, string>>(`${ROOT}/rejection_reasons`));
  return (
    <>
      <ModalHeader title={<span dir="auto">Reject: "{submission.name}"</span>} />
      <Show loaded={reasons}>
        {(loaded) => <Reasons reasons={loaded} submission={submission} dialog={dialog} />}
      </Show>
    </>
  );
}

function Reasons({
  dialog,
  submission,
  reasons,
}: RejectionDialogProps & { reasons: Record<string, string> }) {
  const { prompt_id, version, submission_rejection_codes: earlier } = submission;
  const [ticked, setTicked] = useState(() => earlier.objects.filter((code) => Object.hasOwn(reasons, code)));
  // The field needs a string, so a missing custom reason becomes "".
  const [custom, setCustom] = useState(submission.submission_rejection_custom_reason ?? "");
  const customField = useRef<HTMLInputElement>(null);

  const tick = (code: string, isOn: boolean) => {
    setTicked(isOn ? [...ticked, code] : ticked.filter((other) => other !== code));
    // It stands last, below the edge of small windows.
    if (code === OTHER) customField.current?.scrollIntoView({ block: "nearest" });
  };
  // The button is disabled without a tick, so rejection_codes has at least one code.
  const reject = async () => {
    const request = post(`${ROOT}/reject_prompt`, {
      prompt_id,
      prompt_version: version,
      rejection_codes: ticked.join(","),
      submission_rejection_custom_reason: custom,
    });
    // If the request fails the dialog stays open, with ticks and text kept for another try.
    if (await orTell(withSpinner("Rejecting…", request))) dialog.close(true);
  };
  return (
    <>
      <DialogContent className={styles.decision}>
        <p>
          What does the author need to change before we can approve this activity?
          <br />
          (Select one or more options.)
        </p>
        {sortReasons(Object.keys(reasons)).map((code) => (
          <div key={code} className={styles.reason}>
            <Tooltip title={reasons[code]} side="right">
              <Checkbox
                label={readable(code)}
                checked={ticked.includes(code)}
                onChange={(_, isOn) => tick(code, isOn)}
              />
            </Tooltip>
            {code === OTHER && (
              <TextField
                ref={customField}
                fullWidth
                aria-label="Custom reason"
                disabled={!ticked.includes(OTHER)}
                value={custom}
                onChange={({ target }) => setCustom(target.value)}
              />
            )}
          </div>
        ))}
      </DialogContent>
      <DialogActions>
        <Button variant="contained" color="error" disabled={!ticked.length} onClick={() => void reject()}>
          Reject
        </Button>
      </DialogActions>
    </>
  );
}
