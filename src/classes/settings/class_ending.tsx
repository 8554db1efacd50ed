/*
 * Shows the two buttons that reset a class's codes and archive or restore the class. Both requests
 * go through `model.once` under a name; `isBusy` disables both buttons, while `busyWith` tells
 * which of them shows the progress. The questions and requests of archiving lie in
 * `archiveOrRestoreClass`, which gets from here what to do afterwards and how to send.
 */
import { observer } from "mobx-react-lite";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { post } from "../../core/api/request";
import { Button } from "../../design/core/button";
import { ask, flash } from "../../design/dialogs/ask";
import { archiveOrRestoreClass } from "./archive_class";
import styles from "./settings.module.css";
import type { SettingsModel } from "./settings_model";

/** What concerns the class as a whole, at the end of its settings. */
export const ClassEnding = observer(function ClassEnding({ model }: { model: SettingsModel }) {
  const { info, isBusy, busyWith } = model;
  return (
    <div className={styles.ending}>
      <Button
        variant="outlined"
        color="error"
        fullWidth
        disabled={isBusy}
        isBusy={busyWith === "reset"}
        onClick={() => void resetCodes(model)}
      >
        Reset Class QR Code and Family Invite Codes
      </Button>
      <Button
        variant="outlined"
        color={info.archived ? "primary" : "error"}
        fullWidth
        disabled={isBusy}
        isBusy={busyWith === "archive"}
        onClick={() => void archiveOrRestore(model)}
      >
        {info.archived ? "Unarchive class" : "Archive class"}
      </Button>
    </div>
  );
});

async function resetCodes(model: SettingsModel): Promise<void> {
  const isSure = await ask({
    title: "Are you sure you want to deactivate the class QR code and family invite codes?",
    message:
      "Students will be signed out and must scan the new student code to sign in. Families who have not yet connected will need a new invite handout or invite link. Invitations that were sent to them by email or text message still work.",
    ok: "Reset All Codes",
    tone: "DANGER",
  });
  if (!isSure) return;
  // A function, so nothing is sent before `model.once` calls it.
  const reset = () => post("/api/class/invalidate_qr_codes", { class_id: model.classId });
  if (await model.once(() => orTell(reset()), "reset")) await flash("Class and Family Codes Reset", 3000);
}

/** Whoever has archived the class has nothing more to set. */
function archiveOrRestore(model: SettingsModel): Promise<void> {
  const { classId, dialog, info } = model;
  // Noted up front, because `finish` writes the opposite to the class's record before it looks at
  // this again. For an active class it is false: the record gets true and the dialog closes. For
  // an archived one the record gets false and the dialog stays.
  const isArchived = Boolean(info.archived);
  const finish = () => {
    classDataManager.updateClassInfo(classId, { archived: !isArchived });
    if (!isArchived) dialog.dismiss();
  };
  // `info` is partial and may lack the id, so the model's own is laid over it.
  return archiveOrRestoreClass({ ...info, class_id: classId }, finish, (request) =>
    model.once(request, "archive"),
  );
}
