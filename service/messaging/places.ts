import type { Database } from "../database/database";
import { IS_OPEN_TO_FAMILIES } from "../people/families/access";

/** Whom of a class a message can go to. */
export const CLASS_ROLES = ["TEACHER", "FAMILY", "STUDENT"] as const;
export type ClassRole = (typeof CLASS_ROLES)[number];

/** Something that a person is: in a class that is in use, or at a school. */
export interface Place {
  role: "ADMIN" | "TEACHER" | "STUDENT" | "FAMILY";
  org_id: string | null;
  /** Without one they belong to the school itself. */
  class_id: string | null;
  /** Whose family they are. */
  child_id: string | null;
  class_settings: string | null;
  /** A teacher whom others have let into the class, and who knows nobody else of its school's children and families. */
  is_invited: number;
}

const inClasses = (areMeant: string, areOpen: string = IS_OPEN_TO_FAMILIES) => `
  SELECT upper(role) AS role, org_id, class_id, NULL AS child_id, class.settings AS class_settings,
    EXISTS (SELECT 1 FROM invited_teacher AS invited
      WHERE invited.class_id = class.class_id AND invited.person_id = @personId) AS is_invited
    FROM present_member JOIN class USING (class_id)
    WHERE person_id = @personId AND ${areMeant}
  UNION ALL SELECT 'FAMILY', org_id, class_id, child_id, class.settings, 0
    FROM connected_family JOIN class_student ON person_id = child_id
    JOIN class USING (class_id)
    WHERE parent_id = @personId AND ${areMeant} AND ${areOpen}`;

export function placesOf(db: Database, personId: string): Place[] {
  return findPlaces(db, personId, inClasses("archive_date IS NULL"));
}

/** Also as family where the class is closed to families: it may be for a day, and they belong to it all the same. */
export function lastingPlacesOf(db: Database, personId: string): Place[] {
  return findPlaces(db, personId, inClasses("archive_date IS NULL", "TRUE"));
}

function findPlaces(db: Database, personId: string, ofClasses: string): Place[] {
  return db.all<Place>(
    `${ofClasses}
     UNION ALL SELECT 'TEACHER', scope_id, NULL, NULL, NULL, 0 FROM person_role
     WHERE person_id = @personId AND role = 'teacher' AND scope_id != ''
     UNION ALL SELECT 'ADMIN', scope_id, NULL, NULL, NULL, 0 FROM person_role
     WHERE person_id = @personId AND role = 'org_admin' AND scope_id != ''
     UNION ALL SELECT 'ADMIN', org_id, NULL, NULL, NULL, 0 FROM person_role JOIN org ON district_id = scope_id
     WHERE person_id = @personId AND role = 'district_admin'`,
    { personId },
  );
}

/** Archived classes that somebody had not left by then. They keep what was said there. */
export function endedPlacesOf(db: Database, personId: string): Place[] {
  return db.all<Place>(inClasses("archive_date IS NOT NULL"), { personId });
}

export function isStaffPlace({ role }: Pick<Place, "role">): boolean {
  return role === "ADMIN" || role === "TEACHER";
}

export function classIdsOf(places: Place[], role?: Place["role"]): string[] {
  return [
    ...new Set(places.flatMap((place) => (!role || place.role === role ? (place.class_id ?? []) : []))),
  ];
}

export function orgIdsOf(places: Place[], role?: Place["role"]): string[] {
  return [...new Set(places.flatMap((place) => (!role || place.role === role ? (place.org_id ?? []) : [])))];
}
