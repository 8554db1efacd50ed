/*
 * Draws one teacher as a row with name, note, email and classes. The caller's children become the
 * actions of the row, so that the same row serves for adding and removing.
 */
import type { ReactNode } from "react";
import { ActionRow } from "../../console/elements/settings_rows";
import { ShortNames } from "../../console/elements/short_names";
import type { TeacherRow } from "./class_teachers";

interface TeacherItemProps {
  teacher: TeacherRow;
  /** Stands below the name. */
  note?: ReactNode;
  /**
   * Stands directly before the email, so it brings its own space, as in "Email: ". Without an
   * email it isn't shown either.
   */
  emailLabel?: string;
  /** What one can do with them. */
  children: ReactNode;
}

export function TeacherItem({ teacher, note, emailLabel, children }: TeacherItemProps) {
  const { fullName, email, currentClasses } = teacher;
  return (
    <ActionRow actions={children}>
      {fullName}
      {note && <small>{note}</small>}
      {email && (
        <small>
          {emailLabel}
          {email}
        </small>
      )}
      <small>
        Classes: <ShortNames names={currentClasses} most={1} title="Current Classes" />
      </small>
    </ActionRow>
  );
}
