import { ModalHeader } from "../../console/elements/modal_header";
import type { Activity } from "../../core/records/activity";
import { DialogContent } from "../../design/core/dialog";
import { ActivityCard } from "../card/activity_card";

interface ActivityDialogProps {
  activity: Activity;
  /** While somebody records, for instance. */
  disableClickEvent?: boolean;
}

/** An activity to read, for those who are answering it and for families. */
export default function ActivityDialog({ activity, disableClickEvent }: ActivityDialogProps) {
  return (
    <>
      <ModalHeader title={activity.name} />
      <DialogContent>
        <div inert={disableClickEvent}>
          <ActivityCard activity={activity} hidesReview isToRead />
        </div>
      </DialogContent>
    </>
  );
}
