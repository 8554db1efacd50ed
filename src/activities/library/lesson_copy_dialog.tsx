import { useState } from "react";
import { CheckedForm } from "../../console/elements/checked_form";
import { SubmitButton } from "../../console/elements/submit_button";
import { Button } from "../../design/core/button";
import { DialogActions, DialogContent, DialogTitle } from "../../design/core/dialog";
import { TextField } from "../../design/core/text_field";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { useText } from "../../strings";

interface LessonCopyDialogProps {
  /** Closes with the name of the copy. */
  dialog: OpenDialog<string>;
  parentName: string;
}

/** Names the copy of a lesson. */
export default function LessonCopyDialog({ dialog, parentName }: LessonCopyDialogProps) {
  const t = useText();
  const [name, setName] = useState(parentName);
  return (
    <CheckedForm onSubmit={() => dialog.close(name)}>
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
