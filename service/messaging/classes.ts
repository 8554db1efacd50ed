/*
 * Presents a class to a viewer, with its people by role and the roles that the viewer may write
 * to. The lists and counts are functions, so their queries wait until one is called, and they go
 * through `viewer.once` under a key for each role and class. Hiding the members empties the lists
 * but not the counts.
 */
import { classSettings } from "../school/class_settings";
import { IS_OPEN_TO_FAMILIES } from "../school/family_access";
import { photoUrl } from "../school/icons";
import { classRow } from "../school/presenters";
import { themeOf } from "../school/themes";
import { findPerson, presentPerson } from "./people";
import type { Viewer } from "./viewer";

export const CLASS_ROLES = ["TEACHER", "FAMILY", "STUDENT"] as const;
export type ClassRole = (typeof CLASS_ROLES)[number];

const MEMBERS: Record<ClassRole, string> = {
  TEACHER: `SELECT person_id AS id FROM class_member
    WHERE class_id = @classId AND role = 'teacher' AND leave_date IS NULL ORDER BY join_date`,
  STUDENT: `SELECT person_id AS id FROM class_member
    WHERE class_id = @classId AND role = 'student' AND leave_date IS NULL ORDER BY join_date`,
  FAMILY: `SELECT DISTINCT parent_id AS id FROM class_member JOIN family ON child_id = person_id AND approved = 1
    JOIN class USING (class_id)
    WHERE class_id = @classId AND role = 'student' AND leave_date IS NULL AND ${IS_OPEN_TO_FAMILIES}`,
};

/** A class with the ids of its people, unless their names are hidden from the viewer. */
export function presentClass(viewer: Viewer, classId: string, withMembers = true) {
  // The key holds `withMembers` because the two forms differ: without it, a class first presented
  // with hidden names could be reused where they should show.
  return viewer.once(`class ${classId} ${withMembers}`, () => {
    const { db, service } = viewer;
    // The class must exist: its row is read without a check.
    const row = classRow(db, classId)!;
    const { icon, theme_id, grade_level } = classSettings(row.settings);
    // This key leaves out `withMembers`, since the ids are the same in both forms.
    const ids = (role: ClassRole) =>
      viewer.once(`${role} of ${classId}`, () =>
        db.all<{ id: string }>(MEMBERS[role], { classId }).map(({ id }) => id),
      );
    const shown = (role: ClassRole) => (withMembers ? ids(role) : []);
    return {
      id: classId,
      className: row.class_name,
      gradeLevel: grade_level,
      iconUrl: photoUrl(service, icon),
      themeColor: themeOf(theme_id).color,
      org: row.org_id,
      canInitiateConversation: () => startableRoles(viewer, classId, row.org_id),
      familyIds: () => shown("FAMILY"),
      studentIds: () => shown("STUDENT"),
      teacherIds: () => shown("TEACHER"),
      familyIdsCount: () => ids("FAMILY").length,
      studentIdsCount: () => ids("STUDENT").length,
      teacherIdsCount: () => ids("TEACHER").length,
      teachers: () => shown("TEACHER").map((id) => presentPerson(viewer, findPerson(viewer, id)!)),
    };
  });
}

/** Whom of a class the viewer may start a conversation with. */
export function startableRoles(viewer: Viewer, class_id: string, org_id: string | null): ClassRole[] {
  // Each role is asked about by itself, so one that is refused doesn't rule out the others. The
  // answer keeps the order of `CLASS_ROLES`.
  return CLASS_ROLES.filter((role) => viewer.typesFor([{ role, class_id, org_id }]).includes("CONVERSATION"));
}
