import { wholeName } from "../../../src/core/shared/names";
import { folded } from "../../../src/core/shared/search_text";
import type { Database } from "../../database/database";
import { personRow, type PersonRow } from "../rows";

/** As most texts there call a child. */
type Usual = "first_name" | "display_name";

export interface ChildName {
  name: string;
  /** On paper it tells them from a classmate of the same name: what their school calls them, or else their picture. */
  mark?: { number?: string; photo?: string };
}

/**
 * What the students of a class are called on the way into their journals, by id: as is usual there, or by their whole
 * name where two would be called alike. Otherwise a family joins the journal of another child.
 */
export function childNames(
  db: Database,
  classId: string,
  usual: Usual = "display_name",
): Map<string, ChildName> {
  const children = db.all<PersonRow>(
    "SELECT person.* FROM class_student JOIN person USING (person_id) WHERE class_id = @classId",
    { classId },
  );
  const usualNames = children.map((child) => usualName(child, usual));
  const needsMore = repeatedIn(usualNames);
  const names = children.map((child, index) => {
    const name = usualNames[index]!;
    if (!needsMore(name)) return name;
    return child.last_name ? wholeName(child) : child.display_name;
  });
  const needsMark = repeatedIn(names);
  return new Map(
    children.map(({ person_id, org_person_id: number, photo }, index) => {
      const name = names[index]!;
      const mark = number ? { number } : photo ? { photo } : undefined;
      return [person_id, { name, mark: needsMark(name) ? mark : undefined }];
    }),
  );
}

/** Of one child, who may have left the class since. */
export function childName(db: Database, classId: string, studentId: string, usual?: Usual): string {
  return childNames(db, classId, usual).get(studentId)?.name ?? usualName(personRow(db, studentId)!, usual);
}

function usualName(student: PersonRow, usual: Usual = "display_name"): string {
  return student[usual] || student.display_name;
}

/** Names that differ by capitals or accents only are one to a reader. */
function repeatedIn(names: string[]): (name: string) => boolean {
  const [seen, repeated] = [new Set<string>(), new Set<string>()];
  for (const name of names.map(folded)) (seen.has(name) ? repeated : seen).add(name);
  return (name) => repeated.has(folded(name));
}
