import { tellError } from "../../console/alerts/or_tell";
import type { Activity } from "../../core/records/activity";
import { withSpinner } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { t } from "../../strings";
import { editPrompt, LONGEST_INSTRUCTIONS, type EditedActivity } from "../requests";
import ActivityEditor from "./activity_editor";

interface EditActivityDialogProps {
  /** One that the teacher may change. */
  activity: Activity;
  dialog: OpenDialog<Activity>;
}

export default function EditActivityDialog({ activity, dialog }: EditActivityDialogProps) {
  const save = async (edited: EditedActivity) => {
    const saving = editPrompt(activity.prompt_id, edited, activity.class_id);
    try {
      dialog.close(await withSpinner("Saving Activity...", saving));
    } catch (error) {
      void tellError(error);
      throw error;
    }
  };
  return (
    <ActivityEditor
      title={t("activityLibrary:editActivity.editActivity")}
      activity={activity}
      longestInstructions={LONGEST_INSTRUCTIONS}
      onSave={save}
      onBack={() => dialog.dismiss()}
    />
  );
}
