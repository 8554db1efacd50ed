import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import type { Activity } from "../../core/records/activity";
import { DialogContent } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { ActivityCard } from "../card/activity_card";

interface ActivityDialogProps {
  dialog: OpenDialog;
  activity: Activity;
  /** While somebody records, for instance. */
  disableClickEvent?: boolean;
}

/** An activity to read, for those who are answering it and for families. */
export default function ActivityDialog({ dialog, activity, disableClickEvent }: ActivityDialogProps) {
  return (
    <>
      <ModalHeader title={activity.name}>
        <ExitButton onClick={() => dialog.close()} />
      </ModalHeader>
      <DialogContent>
        <div inert={disableClickEvent}>
          <ActivityCard activity={activity} hidesReview isToRead />
        </div>
      </DialogContent>
    </>
  );
}
