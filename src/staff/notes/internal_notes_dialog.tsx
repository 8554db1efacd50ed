/*
 * A dialog for reading and changing the internal note of a school. The typed text is kept apart
 * from the stored note, and the difference between them decides whether saving does anything and
 * whether leaving asks first. A successful save closes the dialog with the school's new record,
 * for whoever opened it.
 */
import { useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { CheckButton } from "../../console/elements/square_buttons";
import { post } from "../../core/api/request";
import type { StaffSchoolNote } from "../../core/records/staff";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogContent } from "../../design/core/dialog";
import { TextField } from "../../design/core/text_field";
import { ask, flash } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";

const FLASH_MS = 2500;

interface InternalNotesDialogProps {
  dialog: OpenDialog<StaffSchoolNote>;
  orgInfo: Pick<StaffSchoolNote, "org_id"> & Partial<StaffSchoolNote>;
}

export default function InternalNotesDialog({ dialog, orgInfo }: InternalNotesDialogProps) {
  // A school without a note starts from an empty string, so opening and leaving it untouched
  // doesn't count as a change.
  const { org_id, internal_note: stored = "" } = orgInfo;
  const [typed, setTyped] = useState(stored);
  const [isSaving, setSaving] = useState(false);
  // Compares the text itself, so typing something and taking it back counts as unchanged.
  const isChanged = typed !== stored;

  const save = async () => {
    // Without a change no request is made, and the dialog stays open.
    if (!isChanged) return;
    setSaving(true);
    const reply = await orTell(
      post<{ org: StaffSchoolNote }>("/api/org/edit_internal_note", { org_id, internal_note: typed }),
    );
    // Comes before the look at the reply, so that after a failure the text field returns. The
    // typed text survives because it lives in this component, not in the field that the spinner
    // replaced.
    setSaving(false);
    if (!reply) return;
    // Hands on the record from the reply, not the text typed here.
    dialog.close(reply.org);
    void flash("Notes Saved!", FLASH_MS);
  };

  const exit = async () => {
    const question = "You have unsaved changes, are you sure you want to exit?";
    // The question is asked only if there is something to lose; answering no keeps the dialog
    // open.
    if (!isChanged || (await ask({ message: question }))) dialog.dismiss();
  };

  return (
    <>
      <ModalHeader
        title="Internal Notes"
        endButton={<CheckButton disabled={isSaving} onClick={() => void save()} />}
      >
        <ExitButton onClick={() => void exit()} />
      </ModalHeader>
      <DialogContent>
        {isSaving ? (
          <>
            <CircularProgress aria-hidden /> Saving Notes...
          </>
        ) : (
          <TextField
            multiline
            autoFocus
            fullWidth
            rows={8}
            maxRows={16}
            aria-label="Internal Notes"
            value={typed}
            onChange={({ target }) => setTyped(target.value)}
          />
        )}
      </DialogContent>
    </>
  );
}
