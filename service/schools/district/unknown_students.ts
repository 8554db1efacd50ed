/*
 * Lists the students of a school who have no ID of its own, and takes the IDs an administrator
 * types in for them. Both functions find the school through administeredSchool. IS_UNKNOWN decides
 * who belongs on the list, for the students as well as for the choice of classes. Once
 * setStudentIds has written an ID, that student no longer matches it and is gone from the next
 * listing.
 */
import type { UnknownStudentPage } from "../../../src/core/records/district";
import { refuseTakenId } from "../../classes/students/directory";
import { familyOfStudent } from "../../classes/families/members";
import type { ApiRequest } from "../../http/api";
import { refused } from "../../http/errors";
import type { PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { photoUrl } from "../../people/icons";
import { list } from "../../http/record_list";
import { allowStudentOf } from "../../people/rights";
import { personRow } from "../../people/rows";
import { LONGEST_STUDENT_ID } from "../../people/student_ids";
import { MOST_ROWS, pageOf } from "../tables/table_page";

export const IS_UNKNOWN = `SELECT person_id FROM org_student JOIN person USING (person_id)
  WHERE org_id = @orgId AND org_student.archive_date IS NULL AND org_person_id IS NULL`;

/** Whom the school knows by no id of its own. */
export function unknownStudents(request: ApiRequest<PersonSession>): UnknownStudentPage {
  const { service, db, parameters } = request;
  const orgId = administeredSchool(request);
  const classId = parameters.optionalText("class_id");
  // All matching IDs are read, as student_count must cover more than the page shown. person_id
  // settles the order of equal names, so that nobody changes places between two pages.
  const rows = db.all<{ person_id: string }>(
    `${IS_UNKNOWN} AND (@classId IS NULL OR person_id IN (
       SELECT person_id FROM class_student WHERE class_id = @classId))
     ORDER BY folded(org_student.display_name), person_id`,
    { orgId, classId },
  );
  // Runs twice for each student on the page, once for current and once for archived classes. It is
  // therefore called after pageOf has cut the rows, not before.
  const classesOf = (studentId: string, isArchived: boolean) =>
    list(
      db.all<{ class_id: string; name: string }>(
        `SELECT class_id, class_name AS name FROM class_student JOIN class USING (class_id)
         WHERE person_id = @studentId AND org_id = @orgId
           AND (archive_date IS NOT NULL) = @isArchived ORDER BY counted(folded(class_name))`,
        { studentId, orgId, isArchived },
      ),
    );
  // class_list doesn't follow the chosen class: it keeps all current classes with an unknown
  // student, so that another can be picked.
  return {
    student_count: rows.length,
    max_count: MOST_ROWS,
    class_list: db.all(
      // With the sign, each student is looked up among the unknown ones, not each of those in every class.
      `SELECT class_id, class_name FROM class
       WHERE org_id = @orgId AND archive_date IS NULL AND EXISTS (
         SELECT 1 FROM class_student AS own WHERE own.class_id = class.class_id AND +person_id IN (${IS_UNKNOWN}))
       ORDER BY counted(folded(class_name))`,
      { orgId },
    ),
    students: list(
      pageOf(request, rows).map(({ person_id }) => {
        // The row must exist, as IS_UNKNOWN joins person.
        const { display_name, email, photo } = personRow(db, person_id)!;
        return {
          person_id,
          display_name,
          email: email ?? undefined,
          profile_photo_url: photoUrl(service, photo),
          attends: classesOf(person_id, false),
          archived_attends: classesOf(person_id, true),
          parents: list(familyOfStudent(db, person_id)),
        };
      }),
    ),
  };
}

/** All of them or none. */
export function setStudentIds(request: ApiRequest<PersonSession>): void {
  const { db, parameters } = request;
  const orgId = administeredSchool(request);
  // A field left empty, or with nothing but spaces, is dropped and leaves its student unchanged.
  const ids = Object.entries(parameters.record("student_id_data") ?? {})
    .map(([personId, id]) => [personId, String(id).trim().slice(0, LONGEST_STUDENT_ID)] as const)
    .filter(([, id]) => id);
  // Compared after trimming and cutting, as stored: "12" and "12 " are the same ID, and the set of
  // 1 is smaller than the 2 entries.
  if (new Set(ids.map(([, id]) => id)).size < ids.length) {
    throw refused("Each student must have a unique ID.");
  }
  db.transaction(() => {
    // A refusal in any round throws out of the transaction, which takes back the IDs written in
    // earlier rounds.
    for (const [personId, studentId] of ids) {
      allowStudentOf(db, personId, orgId);
      refuseTakenId(db, orgId, studentId, personId);
      const { display_name, org_person_id } = personRow(db, personId)!;
      // The same ID once more is no conflict, so sending a form twice does no harm. A different
      // one is kept, and the words tell which it is.
      if (org_person_id !== null && org_person_id !== studentId) {
        const words = `Somebody has given ${display_name} the ID ${org_person_id} meanwhile.`;
        throw refused("This student has an ID by now.", words);
      }
      db.change("person", { person_id: personId, org_person_id: studentId });
    }
  });
}
