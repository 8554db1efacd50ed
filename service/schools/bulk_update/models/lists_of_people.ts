/*
 * Turns a cell that names several people into lists of who comes and who goes, and writes such
 * cells. takeList splits the text into parts, and readPart looks up the entries of a part through
 * the function that the caller hands in; findStudent and findTeacher have a fitting result. What
 * can't be resolved ends up on the row, as a refusal or, with advice, as something left out. The
 * outcome is always measured against the people who were there before.
 */
import { studentWithNumber } from "../../known_students";
import type { FileRow } from "../file_row";
import type { SchoolWork } from "./model";

/** Classes and families name people in one cell: "Felix Marchetti <person.felix>; Amara Okonkwo <person.amara>". */

export interface Listed {
  id: string;
  display_name: string;
}

const MOST_NAMED = 5;

export function listCell(people: Listed[]): string {
  // Semicolons, commas and angle brackets separate things when a cell is read, so a name loses
  // them: "Garcia, Ana" with the id p1 becomes "Garcia Ana <p1>".
  return people
    .map(({ id, display_name }) => `${display_name.replaceAll(/[;,<>\s]+/g, " ")} <${id}>`)
    .join("; ");
}

/** Who comes and who goes, in the words of the preview. */
export function takeList(
  row: FileRow,
  column: string,
  before: Listed[],
  find: (typed: string) => Listed[],
  /** Those who are found come without the others, for whom this is said. */
  advice?: string,
): { added: Listed[]; removed: Listed[] } {
  const text = row.changed(column);
  // An untouched cell moves nobody. An empty text is different: it goes on, finds no people, and
  // so removes all of `before`.
  if (text === undefined) return { added: [], removed: [] };
  // Keyed by id, so somebody named twice in the cell is added once.
  const people = new Map<string, Listed>();
  const unknown: string[] = [];
  for (const part of text.split(/[;\n]/)) {
    const { found, faults } = readPart(part, find);
    // The "Ana" of "Garcia, Ana" may be another child. Who stays out with the unknown one is told, too.
    const whole = advice && found.length ? `"${part.trim()}": ` : "";
    if (faults.length) unknown.push(...faults.map((fault) => whole + fault));
    else for (const one of found) people.set(one.id, one);
  }
  // Waits until all parts are read, because leaving out is possible only if somebody was found in
  // any of them. With nobody found, the cell is refused even where there is advice.
  for (const fault of unknown) {
    if (advice && people.size) row.leaveOut(column, `${fault} ${advice}`);
    else row.refuse(column, fault);
  }
  const known = new Set(before.map(({ id }) => id));
  const added = [...people.values()].filter(({ id }) => !known.has(id));
  const removed = before.filter(({ id }) => !people.has(id));
  if (row.before && added.length) row.note(column, `${column} added: ${namesOf(added)}`);
  if (row.before && removed.length) row.note(column, `${column} removed: ${namesOf(removed)}`);
  return { added, removed };
}

function readPart(part: string, find: (typed: string) => Listed[]): { found: Listed[]; faults: string[] } {
  const found: Listed[] = [];
  const faults: string[] = [];
  for (const entry of part.split(",")) {
    // The text in angle brackets wins over the name beside it: "Felix Marchetti <person.felix>" is
    // looked up as "person.felix". Without brackets the whole entry is looked up.
    const typed = (/<([^<>]*)>/.exec(entry)?.[1] ?? entry).trim();
    // Blank entries, as after a trailing comma, are no fault.
    if (!typed) continue;
    const [one, other] = find(typed);
    if (!one) faults.push(`Your school has nobody called "${entry.trim()}". Please add them first.`);
    else if (other) faults.push(`"${typed}" means several people. Please write the ID of one.`);
    else found.push(one);
  }
  return { found, faults };
}

export function namesOf(people: Listed[]): string {
  const shown = people.slice(0, MOST_NAMED).map(({ display_name }) => display_name);
  // Seven people give the first five names "and 2 more".
  const others = people.length - shown.length;
  return shown.join(", ") + (others ? ` and ${others} more` : "");
}

/** By Kivora's or the school's id, by address or by whole name. */
export function findStudent({ service: { db }, orgId }: SchoolWork, typed: string): Listed[] {
  const byId = db.all<Listed>(
    `SELECT home_school.person_id AS id, home_school.display_name FROM home_school
     WHERE org_id = @orgId AND person_id = @typed`,
    { orgId, typed },
  );
  // An exact id ends the search, so that it can't become ambiguous through somebody else's number
  // or name.
  if (byId.length) return byId;
  const numbered = studentWithNumber(db, orgId, typed, () => false)?.person_id;
  // UNION makes one row of somebody found in several ways. Two rows are enough for readPart to see
  // that a text is ambiguous.
  return db.all<Listed>(
    `SELECT person_id AS id, display_name FROM home_school WHERE org_id = @orgId AND person_id IN (
       SELECT @numbered UNION SELECT person_id FROM person WHERE org_person_id = @typed
       UNION SELECT person_id FROM person WHERE email = @typed)
     UNION SELECT person_id, display_name FROM home_school WHERE org_id = @orgId AND display_name = @typed LIMIT 2`,
    { orgId, typed, numbered },
  );
}

/**
 * Id, address and name count alike here, so a match by id doesn't rule out a second teacher with
 * that text as a name.
 */
export function findTeacher({ service: { db }, orgId }: SchoolWork, typed: string): Listed[] {
  return db.all<Listed>(
    `SELECT person_id AS id, display_name FROM person_role JOIN person USING (person_id)
     WHERE scope_id = @orgId AND role = 'teacher'
       AND (person_id = @typed OR email = @typed OR display_name = @typed COLLATE NOCASE) LIMIT 2`,
    { orgId, typed },
  );
}
