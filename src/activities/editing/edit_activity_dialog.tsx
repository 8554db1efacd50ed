/*
 * Puts the activity editor into a dialog whose result is the saved activity. Saving closes it with
 * what was saved, while going back dismisses it without a value, so whoever awaits the result must
 * be ready to get nothing.
 */
import { accountStore } from "../../core/account/account_store";
import type { Activity } from "../../core/records/activity";
import { LONGEST_INSTRUCTIONS } from "../../core/records/creation_limits";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { t } from "../../strings";
import ActivityEditor from "./activity_editor";

interface EditActivityDialogProps {
  /** One that the teacher may change. */
  activity: Activity;
  dialog: OpenDialog<Activity>;
}

export default function EditActivityDialog({ activity, dialog }: EditActivityDialogProps) {
  return (
    <ActivityEditor
      title={t("activityLibrary:editActivity.editActivity")}
      activity={activity}
      orgId={accountStore.getUserOrgId()}
      longestInstructions={LONGEST_INSTRUCTIONS}
      onSaved={(saved) => dialog.close(saved)}
      onBack={() => dialog.dismiss()}
    />
  );
}
