/*
 * Lets staff edit the note on one school without overwriting what a colleague wrote meanwhile. The
 * note is fetched afresh on opening, and edits stay in `typed` until they are saved. Saving sends
 * both the new text and the one it started from; if the backend reports that it was overtaken, the
 * note is reloaded and both texts are joined for another try. Closing hands a note back to the
 * opener, either from the save's reply or from the last load.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { tellError } from "../../console/alerts/or_tell";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { Show } from "../../console/elements/show";
import { CheckButton } from "../../console/elements/square_buttons";
import { BackendError } from "../../core/api/api_error";
import { get, post } from "../../core/api/request";
import type { OrgInfo } from "../../core/records/school";
import type { StaffSchoolNote } from "../../core/records/staff";
import { useLoaded } from "../../core/store/use_loaded";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogContent } from "../../design/core/dialog";
import { TextField } from "../../design/core/text_field";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { useWorkInDialog } from "../../design/dialogs/dialog_around";
import { ask, flash } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";

const FLASH_MS = 2500;

interface InternalNotesDialogProps {
  dialog: OpenDialog<Pick<StaffSchoolNote, "internal_note">>;
  orgInfo: Pick<StaffSchoolNote, "org_id">;
}

export default observer(function InternalNotesDialog({
  dialog,
  orgInfo: { org_id },
}: InternalNotesDialogProps) {
  // A colleague may have written something since the page behind was loaded, and must not lose it.
  const note = useLoaded(async () => (await get<OrgInfo>("/api/org/info", { org_id })).internal_note ?? "");
  // Undefined until the first edit, so that the field shows the loaded note; an empty string is an
  // edit that clears it.
  const [typed, setTyped] = useState<string>();
  const saving = useOneAtATime();
  useWorkInDialog(saving.isBusy);
  const isChanged = typed !== undefined && typed !== note.value;

  useEffect(() => dialog.askWhile(() => isChanged), [dialog, isChanged]);

  const save = async () => {
    if (!isChanged) return;
    const params = { org_id, internal_note: typed, former_note: note.value };
    // `takeBoth` is part of the run, which therefore lasts through its alert and reload. It
    // resolves to nothing, and that keeps the dialog open below.
    const reply = await saving.run(() =>
      post<{ org: StaffSchoolNote }>("/api/org/edit_internal_note", params).catch(takeBoth),
    );
    if (!reply) return;
    dialog.close(reply.org);
    void flash("Notes Saved!", FLASH_MS);
  };

  /** What a colleague has written meanwhile joins what stands here. */
  const takeBoth = async (error: unknown) => {
    await tellError(error);
    if (!(error instanceof BackendError && error.isOvertaken)) return;
    // The reload comes first: `note.value` then holds the colleague's text, both for joining and
    // as `former_note` of the next save. What was typed stands first, then an empty line, then
    // theirs.
    await note.load();
    setTyped([typed, note.value].join("\n\n"));
  };

  const exit = async () => {
    const question = "You have unsaved changes, are you sure you want to exit?";
    if (isChanged && !(await ask({ message: question }))) return;
    // Without a loaded note there is nothing to report; otherwise even an unchanged note goes
    // back, since it may be newer than the opener's.
    if (note.value === undefined) dialog.dismiss();
    else dialog.close({ internal_note: note.value });
  };

  return (
    <>
      <ModalHeader
        title="Internal Notes"
        endButton={<CheckButton disabled={saving.isBusy} onClick={() => void save()} />}
      >
        <ExitButton onClick={() => void exit()} />
      </ModalHeader>
      <DialogContent>
        {saving.isBusy ? (
          <>
            <CircularProgress aria-hidden /> Saving Notes...
          </>
        ) : (
          <Show loaded={note}>
            {(stored) => (
              <TextField
                multiline
                autoFocus
                fullWidth
                rows={8}
                maxRows={16}
                aria-label="Internal Notes"
                value={typed ?? stored}
                onChange={({ target }) => setTyped(target.value)}
              />
            )}
          </Show>
        )}
      </DialogContent>
    </>
  );
});
