/*
 * Finds the people and classes that a viewer can look up or choose as recipients. The searches let
 * SQL gather candidates around the viewer's places, then ask the viewer's rules in code who may
 * appear, and present what is left. Ids from the places go into SQL as JSON lists that json_each
 * unfolds. findClass stands apart: it opens one class by its id and refuses with a reason where a
 * search would just leave the class out.
 */
import { folded } from "../../src/core/shared/search_text";
import { NO_PAGES, pageOf, type Page } from "../graphql/pages";
import { Refusal } from "../graphql/schema";
import { classRow, type PersonRow } from "../people/rows";
import { findPerson, mayLookUp } from "./people";
import { CLASS_ROLES, classIdsOf, orgIdsOf } from "./places";
import { presentClass, presentPerson } from "./present_people";
import type { Viewer } from "./viewer";

const MOST_HITS = 30;
/** "O’Neill-Baker" is found by each of its parts. */
const NAME_PARTS = "' ' || replace(replace(folded(display_name), '-', ' '), '''', ' ')";

/** Everybody in the viewer's classes, in schools where they may write to everybody, and else the school's staff. */
const WITHIN_REACH = `
  WITH near AS (
    SELECT class_id FROM class WHERE archive_date IS NULL
      AND (class_id IN (SELECT value FROM json_each(@classIds)) OR org_id IN (SELECT value FROM json_each(@openIds)))),
  people AS (
    SELECT person_id FROM present_member WHERE class_id IN near
    UNION SELECT parent_id FROM class_student JOIN connected_family ON child_id = person_id
      WHERE class_id IN near
    UNION SELECT person_id FROM person_role
      WHERE scope_id IN (SELECT value FROM json_each(@orgIds)) AND role IN ('teacher', 'org_admin'))`;

export function searchPeople(viewer: Viewer, searchText: string) {
  const { db, places, personId } = viewer;
  // Splits at the marks that NAME_PARTS turns into blanks, or "o'dono" could not match. Empty
  // pieces go, and words after the tenth are ignored.
  const words = folded(searchText)
    .split(/[\s'-]+/)
    .filter(Boolean)
    .slice(0, 10);
  // Without words the query is skipped, as its condition would be incomplete SQL. Otherwise each
  // word has to match. The blanks before the name and in the pattern tie a word to the start of a
  // part: "% march%" finds " rosa marchetti", "% chetti%" doesn't. IS NOT also works for a viewer
  // whose personId is null, where <> would drop everybody.
  const rows = words.length
    ? db.all<PersonRow>(
        `${WITHIN_REACH} SELECT person.* FROM people JOIN person USING (person_id)
         WHERE person_id IS NOT @personId AND ${words
           .map((_word, index) => `${NAME_PARTS} LIKE @word${index} ESCAPE '\\'`)
           .join(" AND ")}
         ORDER BY folded(display_name) LIMIT 500`,
        {
          personId,
          classIds: JSON.stringify(classIdsOf(places)),
          openIds: JSON.stringify(orgIdsOf(places).filter((orgId) => isOpen(viewer, orgId))),
          orgIds: JSON.stringify(orgIdsOf(places)),
          // Names are found by how their parts begin.
          ...Object.fromEntries(
            words.map((word, index) => [`word${index}`, `% ${word.replace(/[\\%_]/g, "\\$&")}%`]),
          ),
        },
      )
    : [];
  // Filtered before it is cut, so that people who may not be looked up take no places among the
  // hits. The filter sees at most the first 500 matches by name.
  const people = rows.filter(({ person_id }) => mayLookUp(viewer, person_id)).slice(0, MOST_HITS);
  return {
    __typename: "PeopleSearchPayload",
    peopleConnection: {
      pageInfo: { ...NO_PAGES, startCursor: people[0]?.person_id },
      people: people.map((row) => presentPerson(viewer, row)),
    },
  };
}

/** Whether the viewer may write to students or families whom they don't teach. */
function isOpen(viewer: Viewer, org_id: string): boolean {
  // With class_id null the question is about the school and no particular class. A single
  // permitted type is enough.
  return (
    viewer.typesFor((["STUDENT", "FAMILY"] as const).map((role) => ({ role, org_id, class_id: null })))
      .length > 0
  );
}

/** Who else looks after the students that the viewer teaches or is family of. */
export function suggestedRecipients(viewer: Viewer) {
  const { db, personId, places } = viewer;
  // Both lists start from connected: the viewer's own children and the students of classes the
  // viewer teaches. The sql passed in says whom to take from there. The viewer is dropped from the
  // result, as are people with whom no CONVERSATION is allowed.
  const find = (sql: string) =>
    db
      .all<{ id: string }>(
        `WITH connected AS (
           SELECT value AS student_id FROM json_each(@children)
           UNION SELECT person_id FROM class_student
             WHERE class_id IN (SELECT value FROM json_each(@taught))) ${sql}`,
        {
          children: JSON.stringify(places.flatMap(({ child_id }) => child_id ?? [])),
          taught: JSON.stringify(classIdsOf(places, "TEACHER")),
        },
      )
      .filter(({ id }) => id !== personId && viewer.typesWith(id).includes("CONVERSATION"))
      .map(({ id }) => presentPerson(viewer, findPerson(viewer, id)!));
  return {
    __typename: "SuggestedRecipientsPayload",
    teachersOfConnectedStudents: find(
      `SELECT DISTINCT teacher.person_id AS id FROM connected JOIN class_student AS student
        ON student.person_id = student_id
       JOIN class USING (class_id) JOIN class_teacher AS teacher USING (class_id)
       WHERE archive_date IS NULL`,
    ),
    familiesOfConnectedStudents: find(
      "SELECT DISTINCT parent_id AS id FROM connected JOIN connected_family ON child_id = student_id",
    ),
  };
}

/** The classes that hold somebody whom the viewer may write to. */
export function searchClasses(viewer: Viewer, page: Page | null | undefined) {
  const { places, db } = viewer;
  // The list is filtered before it is paged, because a limit in SQL would also count classes that
  // typesFor then removes. NOT IN gives 0 for the viewer's own classes, which puts them first, and
  // class_id settles equal names so that the order is definite.
  const found = viewer.once("classes to write to", () =>
    db
      .all<{ class_id: string; org_id: string | null }>(
        `SELECT class_id, org_id FROM class WHERE archive_date IS NULL
           AND (class_id IN (SELECT value FROM json_each(@classIds)) OR org_id IN (SELECT value FROM json_each(@orgIds)))
         ORDER BY class_id NOT IN (SELECT value FROM json_each(@classIds)), counted(folded(class_name)), class_id`,
        { classIds: JSON.stringify(classIdsOf(places)), orgIds: JSON.stringify(orgIdsOf(places)) },
      )
      .filter((row) => viewer.typesFor(CLASS_ROLES.map((role) => ({ ...row, role }))).length > 0),
  );
  const { rows, pageInfo } = pageOf(
    page,
    (cursor, limit) => {
      // Goes on after the class that the cursor names: found at index 1, the page starts at 2. A
      // cursor that isn't in the list gives -1 + 1 = 0, so paging begins again at the top.
      const start = cursor ? found.findIndex(({ class_id }) => class_id === cursor) + 1 : 0;
      return found.slice(start, start + limit);
    },
    ({ class_id }) => class_id,
  );
  return {
    __typename: "ClassesSearchPayload",
    classesConnection: {
      pageInfo,
      classes: rows.map((row) => presentClass(viewer, row.class_id)),
    },
  };
}

export function findClass(viewer: Viewer, classId: string) {
  const row = classRow(viewer.db, classId);
  if (!row) throw new Refusal("NotFound", "There is no such class.");
  // Two classes without a school both have null there, which must not count as a shared school. A
  // viewer with a deviceClassId gets in only by a place in the class itself, not by the school.
  const isKnown = viewer.places.some(
    (place) =>
      place.class_id === classId ||
      (place.org_id !== null && place.org_id === row.org_id && viewer.deviceClassId === undefined),
  );
  if (!isKnown) throw new Refusal("NotAllowed", "You don't belong to this class.");
  return { __typename: "ClassPayload", class: presentClass(viewer, classId) };
}
