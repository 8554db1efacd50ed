/*
 * Asks for a name and copies a lesson under it. The typed name is the only state: it fills the
 * field, decides whether the form can be sent, and goes along with the copy request. The dialog
 * closes with the finished copy, or is dismissed without one.
 */
import { useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { CheckedForm } from "../../console/elements/checked_form";
import { SubmitButton } from "../../console/elements/submit_button";
import { Button } from "../../design/core/button";
import type { Activity } from "../../core/records/activity";
import { DialogActions, DialogContent, DialogTitle } from "../../design/core/dialog";
import { TextField } from "../../design/core/text_field";
import { withSpinner } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { useText } from "../../strings";
import { copyAndEdit } from "../library_requests";

interface LessonCopyDialogProps {
  /** Closes with the copy. */
  dialog: OpenDialog<Activity>;
  lessonId: string;
  /** It stands in somebody else's library. */
  isExternal: boolean;
  /**
   * The name that the field begins with.
   */
  parentName: string;
}

/** Copies a lesson under another name. */
export default function LessonCopyDialog({
  dialog,
  lessonId,
  isExternal,
  parentName,
}: LessonCopyDialogProps) {
  const t = useText();
  // The parent's name counts only for the first render; a later change of it wouldn't overwrite
  // what was typed. Once the field is emptied, it shows an error and the submit button is
  // disabled.
  const [name, setName] = useState(parentName);
  const copyLesson = async () => {
    // The new name travels with the copy request, so there is no second step that could leave a
    // copy under the old name.
    const request = copyAndEdit(lessonId, isExternal, { name });
    const copy = await orTell(withSpinner("Copying...", request));
    // Without a copy the dialog stays open and keeps the typed name for another try.
    if (copy) dialog.close(copy);
  };
  return (
    <CheckedForm onSubmit={copyLesson}>
      <DialogTitle>{t("lessonDetails:saveAsDialogTitle")}</DialogTitle>
      <DialogContent>
        <p>{t("lessonDetails:saveAsDialogDescription")}</p>
        <TextField
          fullWidth
          autoFocus
          label={t("lessonDetails:saveAsNameFieldLabel")}
          error={!name}
          helperText={!name && t("lessonDetails:saveAsNameFieldEmptyError")}
          maxLength={500}
          testId="save-as-input"
          value={name}
          onChange={({ target }) => setName(target.value)}
        />
      </DialogContent>
      <DialogActions>
        <Button variant="outlined" onClick={() => dialog.dismiss()}>
          {t("lessonDetails:saveAsCancelButton")}
        </Button>
        <SubmitButton disabled={!name} testId="save-as-submit-btn">
          {t("lessonDetails:saveAsSaveButton")}
        </SubmitButton>
      </DialogActions>
    </CheckedForm>
  );
}
