import type { StudentRecord } from "../../core/records/school";
import { Avatar } from "../../design/core/avatar";
import { Account } from "../../design/icons/account";
import styles from "./student_name_cell.module.css";

export function StudentNameCell({ student }: { student: StudentRecord }) {
  return (
    <span className={styles.student}>
      <Avatar src={student.profile_photo_url} size={32} imageOnly bordered className={styles.picture}>
        <Account size={20} />
      </Avatar>
      <span dir="auto" className={styles.name}>
        {student.display_name}
      </span>
    </span>
  );
}
