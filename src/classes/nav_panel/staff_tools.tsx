/*
 * Offers staff a button that deletes a class and, where asked for, one that opens its settings.
 * Deletion runs through a typed confirmation, the request and a closing message before it leads
 * away from the class. A step that yields nothing ends the chain there.
 */
import { promptFor } from "../../console/alerts/browser_dialogs";
import { orTell } from "../../console/alerts/or_tell";
import { navService } from "../../console/navigation/nav_service";
import { post } from "../../core/api/request";
import { Button } from "../../design/core/button";
import { tell } from "../../design/dialogs/ask";
import { openManageClassModal } from "../dialogs";
import styles from "./class_nav_content_students.module.css";

interface StaffToolsProps {
  classId: string;
  /** Where no header of the class has them. */
  hasSettings: boolean;
}

/** For Kivora's own staff, who help classes that are stuck. */
export function StaffTools({ classId, hasSettings }: StaffToolsProps) {
  return (
    <div className={styles.staffTools}>
      <Button variant="outlined" color="error" onClick={() => void deleteClass(classId)}>
        Delete Class
      </Button>
      {hasSettings && (
        <Button variant="outlined" onClick={() => openManageClassModal(undefined, classId)}>
          Class Settings
        </Button>
      )}
    </div>
  );
}

/**
 * Resolves early on a cancelled prompt or a failed request, and never navigates in those cases.
 */
async function deleteClass(class_id: string): Promise<void> {
  // The typed text is not compared with anything here. It goes along in the request, and the names
  // are in snake case because they are the keys of its body.
  const delete_confirm = promptFor("Delete class? Enter delete confirmation to continue:");
  if (!delete_confirm) return;
  if (!(await orTell(post("/api/class/delete", { class_id, delete_confirm })))) return;
  // Navigation waits for the message to be answered, since the page behind it belongs to a class
  // that no longer exists.
  if (await tell({ message: "Class deleted!" })) navService.goToPath("/admin/dashboard/stats2");
}
