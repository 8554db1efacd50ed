import type { ReactNode } from "react";
import { ShortNames } from "../../console/elements/short_names";
import type { TeacherRow } from "./class_teachers";
import styles from "./teachers.module.css";

interface TeacherItemProps {
  teacher: TeacherRow;
  /** Stands below the name. */
  note?: ReactNode;
  emailLabel?: string;
  /** What one can do with them. */
  children: ReactNode;
}

export function TeacherItem({ teacher, note, emailLabel, children }: TeacherItemProps) {
  const { fullName, email, currentClasses } = teacher;
  return (
    <li className={styles.teacher}>
      <div>
        <strong>{fullName}</strong>
        {note}
        {email && (
          <span>
            {emailLabel}
            {email}
          </span>
        )}
        <span>
          Classes: <ShortNames names={currentClasses} most={1} title="Current Classes" />
        </span>
      </div>
      {children}
    </li>
  );
}
