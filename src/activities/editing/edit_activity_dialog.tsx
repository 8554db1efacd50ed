import { useEffect, useState } from "react";
import type { Activity } from "../../core/records/activity";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { t } from "../../strings";
import { ActivityEditor } from "./activity_editor";
import { ActivityForm } from "./activity_form";

const LONGEST_INSTRUCTIONS = 2000;

interface EditActivityDialogProps {
  /** One that the teacher may change. */
  activity: Activity;
  dialog: OpenDialog<Activity>;
}

export default function EditActivityDialog({ activity, dialog }: EditActivityDialogProps) {
  const [form] = useState(() => new ActivityForm(activity, { longestInstructions: LONGEST_INSTRUCTIONS }));
  const leave = async () => {
    if (await form.mayLeave()) dialog.dismiss();
  };
  const save = async () => {
    const saved = await form.save();
    if (saved) dialog.close(saved);
  };
  useEffect(() => {
    dialog.onEscape = () => {
      if (!form.attaching) void leave();
    };
    return form.guard(leave);
  });
  return (
    <ActivityEditor
      form={form}
      title={t("activityLibrary:editActivity.editActivity")}
      onBack={() => void leave()}
      onSave={() => void save()}
    />
  );
}
