import { useState, type ReactNode } from "react";
import { Link } from "../../design/core/link";
import { Popover } from "../../design/core/popover";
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
          Classes: <ClassNames names={currentClasses} />
        </span>
      </div>
      {children}
    </li>
  );
}

/** The first one, and the others on request. */
function ClassNames({ names }: { names: readonly string[] }) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  if (names.length < 2) return names[0];
  return (
    <>
      {names[0]}{" "}
      <Link onClick={({ currentTarget }) => setAnchor(currentTarget)}>+ {names.length - 1} more</Link>
      <Popover
        open={anchor !== null}
        anchorEl={anchor}
        onClose={() => setAnchor(null)}
        aria-label="Current Classes"
      >
        <div className={styles.classes}>
          <strong>Current Classes</strong>
          <p>{names.join(", ")}</p>
        </div>
      </Popover>
    </>
  );
}
