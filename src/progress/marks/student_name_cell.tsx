/*
 * Draws a student's picture beside the name, which runs in the direction of its own letters,
 * whatever the direction of the page.
 */
import type { StudentRecord } from "../../core/records/class_info";
import { Avatar } from "../../design/core/avatar";
import styles from "./student_name_cell.module.css";

export function StudentNameCell({ student }: { student: StudentRecord }) {
  return (
    <span className={styles.student}>
      <Avatar src={student.profile_photo_url} size={32} imageOnly bordered className={styles.picture} />
      <span dir="auto" className={styles.name}>
        {student.display_name}
      </span>
    </span>
  );
}
