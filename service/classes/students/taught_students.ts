/*
 * Lists, one page at a time, the students in a teacher's unarchived classes at one school, with a
 * count of the posts on which each was tagged in the last thirty days. The page query and the
 * total are both built on the TAUGHT subquery, so they draw on the same set of people. The total
 * ignores the search term and the paging.
 */
import type { TaughtStudents } from "../../../src/core/records/class_students";
import { folded } from "../../../src/core/shared/search_text";
import type { ApiRequest } from "../../http/api";
import type { PersonSession } from "../../rights";

const MONTH = 30 * 24 * 3600;
/** Further than that nobody pages: there is a search. */
const MOST_LISTED = 1000;

/** Everybody at a school whom the teacher teaches, and how much they have posted lately. */
export function taughtStudents({
  service,
  db,
  parameters,
  session,
}: ApiRequest<PersonSession>): TaughtStudents {
  const term = folded(parameters.optionalText("search_term")?.trim() ?? "");
  const order = parameters.flag("reverse") ? "DESC" : "ASC";
  // Students with equal folded names are ordered by person_id, so that LIMIT and OFFSET cut the
  // pages at a stable place. The coalesce matters because a NULL org_person_id would turn the
  // whole searched text NULL and hide the student from every search.
  const students = db.all<TaughtStudents["students"][number]>(
    `SELECT person_id, display_name, (
       SELECT count(*) FROM item_person JOIN shown_item AS item USING (item_id) JOIN class USING (class_id)
       WHERE item_person.person_id = person.person_id AND org_id = @orgId AND item.create_date > @since) AS item_count
     FROM person WHERE person_id IN (${TAUGHT}) AND (@term = ''
       OR instr(folded(display_name || ' ' || coalesce(org_person_id, '')), @term))
     ORDER BY folded(display_name) ${order}, person_id LIMIT @count OFFSET @start`,
    {
      orgId: parameters.text("org_id"),
      teacherId: session.personId,
      term,
      since: service.now() - MONTH,
      start: parameters.amount("start", 0),
      count: parameters.amount("count", 25, MOST_LISTED),
    },
  );
  const student_count = db.count(`SELECT count(*) FROM (${TAUGHT})`, {
    orgId: parameters.text("org_id"),
    teacherId: session.personId,
  });
  return { students, student_count, max_count: MOST_LISTED };
}

/**
 * DISTINCT keeps a student who sits in two of the teacher's classes from being counted twice in
 * student_count.
 */
const TAUGHT = `SELECT DISTINCT student.person_id FROM class_teacher AS teacher JOIN class USING (class_id)
  JOIN class_student AS student USING (class_id)
  WHERE teacher.person_id = @teacherId AND archive_date IS NULL AND org_id = @orgId`;
