import { alertService } from "../../console/alerts/alert_service";
import { postReply } from "../../console/data/ask_service";
import { navService } from "../../console/navigation/nav_service";
import { utilService } from "../../console/utils/util_service";
import type { ErrorDict } from "../../core/records/errors";
import { Button } from "../../design/core/button";
import { openManageClassModal } from "../dialogs";
import styles from "./student_list_dialog.module.css";

/** For Kivora's own staff, who help classes that are stuck. */
export function StaffTools({ classId }: { classId: string }) {
  return (
    <div className={styles.staffTools}>
      <Button color="error" onClick={() => void deleteClass(classId)}>
        Delete Class
      </Button>
      <Button onClick={() => openManageClassModal(undefined, classId)}>Class Settings</Button>
    </div>
  );
}

async function deleteClass(class_id: string): Promise<void> {
  // eslint-disable-next-line no-alert -- nobody presses this by accident
  const delete_confirm = window.prompt("Delete class? Enter delete confirmation to continue:");
  if (!delete_confirm) return;
  try {
    await postReply("/api/class/delete", { class_id, delete_confirm });
  } catch (error) {
    void utilService.handleRequestError(error as ErrorDict);
    return;
  }
  alertService.openAlertModal(null, "Class deleted!", false, () =>
    navService.goToPath("/admin/dashboard/stats2"),
  );
}
