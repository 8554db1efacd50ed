import { wholeName, type Names } from "../../../src/core/shared/names";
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
  const children = studentsOf(db, classId);
  const usualNames = children.map((child) => usualName(child, usual));
  const needsMore = repeatedIn(usualNames);
  const names = children.map((child, index) => {
    const name = usualNames[index]!;
    return needsMore(name) ? longName(child) : name;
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

/** Of one child, who may have left the class since. Whoever names many has asked for `names` once. */
export function childName(
  db: Database,
  classId: string,
  studentId: string,
  usual?: Usual,
  names = childNames(db, classId, usual),
): string {
  return names.get(studentId)?.name ?? usualName(personRow(db, studentId)!, usual);
}

/** The same for a page that anybody can open: "Lou Be." and "Lou Bi." tell no more of their last names than they need. */
export function publicChildNames(db: Database, classId: string): Map<string, string> {
  const children = studentsOf(db, classId);
  const needsMore = repeatedIn(children.map((child) => usualName(child)));
  return new Map(
    children.map((child) => {
      const name = usualName(child);
      return [child.person_id, needsMore(name) ? shortenedName(child, children) : name];
    }),
  );
}

function shortenedName(child: PersonRow, classmates: PersonRow[]): string {
  const whole = longName(child);
  // Chinese and Korean families are called by a letter or two.
  if (!whole.includes(" ")) return whole;
  // Some differ by an accent alone, as many in Vietnam do: they are told apart by all of their names.
  const others = classmates.filter((other) => longName(other) !== whole).map(comparedName);
  for (const { 0: letter, index } of child.last_name.matchAll(/\p{L}(?=.)/gu)) {
    const last_name = child.last_name.slice(0, index + letter.length);
    const beginning = comparedName({ ...child, last_name });
    if (!others.some((name) => name.startsWith(beginning))) return `${child.first_name} ${last_name}.`;
  }
  return whole;
}

function comparedName({ first_name, last_name }: Names): string {
  return folded(`${first_name} ${last_name}`);
}

function longName(child: PersonRow): string {
  return child.last_name ? wholeName(child) : child.display_name;
}

function studentsOf(db: Database, classId: string): PersonRow[] {
  return db.all<PersonRow>(
    "SELECT person.* FROM class_student JOIN person USING (person_id) WHERE class_id = @classId",
    { classId },
  );
}

function usualName(student: PersonRow, usual: Usual = "display_name"): string {
  return student[usual] || student.display_name;
}

/** Names that differ by capitals or accents only are one to a reader. */
export function repeatedIn(names: string[]): (name: string) => boolean {
  const [seen, repeated] = [new Set<string>(), new Set<string>()];
  for (const name of names.map(folded)) (seen.has(name) ? repeated : seen).add(name);
  return (name) => repeated.has(folded(name));
}
