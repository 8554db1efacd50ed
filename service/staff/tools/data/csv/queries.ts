/*
 * Turns what staff typed into the kind and the ids of the records meant. A query is split into an
 * id and a keyword; the id is widened to schools first and then to classes, as the class lookup
 * needs the schools found, and the keyword's SQL picks its ids from both sets. A typed list skips
 * these steps and takes its kind from the entries themselves. Input that can't be read, or a
 * query's id that nothing is known by, ends in an error.
 */
import type { Database } from "../../../../database/database";
import { gone, refused } from "../../../../http/errors";
import { KINDS } from "./kinds";

export interface Found {
  /** One of `KINDS`. */
  kind: string;
  ids: string[];
}

/** Within the schools and the classes that a query means. */
const STUDENTS = `SELECT person_id FROM org_student
    WHERE org_id IN (SELECT value FROM json_each(@schools)) AND archive_date IS NULL
  UNION SELECT person_id FROM class_student JOIN person USING (person_id)
    WHERE class_id IN (SELECT value FROM json_each(@classes))
      AND NOT is_sample`;

const KEYWORDS: Record<string, { kind: string; sql: string }> = {
  students: { kind: "person", sql: STUDENTS },
  teachers: {
    kind: "person",
    sql: `SELECT person_id FROM person_role
        WHERE scope_id IN (SELECT value FROM json_each(@schools)) AND role = 'teacher'
      UNION SELECT person_id FROM class_teacher
        WHERE class_id IN (SELECT value FROM json_each(@classes))`,
  },
  admins: {
    kind: "person",
    sql: `SELECT person_id FROM person_role WHERE role IN ('org_admin', 'district_admin')
      AND (scope_id = @id OR scope_id IN (SELECT value FROM json_each(@schools)))`,
  },
  families: {
    kind: "person",
    sql: `SELECT DISTINCT parent_id FROM connected_family WHERE child_id IN (${STUDENTS})`,
  },
  classes: { kind: "class", sql: "SELECT value FROM json_each(@classes)" },
  schools: {
    kind: "org",
    sql: `SELECT value FROM json_each(@schools)
      UNION SELECT org_id FROM class WHERE class_id IN (SELECT value FROM json_each(@classes))
        AND org_id IS NOT NULL`,
  },
};

/**
 * Takes the value by position, as the queries name their column differently. `String` would turn a
 * NULL into the text "null", so the SQL has to leave out a missing `org_id`.
 */
const firstColumn = <Row extends object>(rows: Row[]) => rows.map((row) => String(Object.values(row)[0]));

/** "org.willowbrook-primary:::teachers" */
export function findByQuery(db: Database, query: string): Found {
  // The first group is greedy, so the last ":::" divides: "a:::b:::students" gives the id "a:::b".
  // Without a ":::" both parts stay empty and the query is refused below.
  const [, id = "", keyword = ""] = /^(.*):::(.*)$/s.exec(query.trim())?.map((part) => part.trim()) ?? [];
  if (keyword === "deleted_items") {
    throw refused("There are no deleted items.", "Here posts are deleted for good.");
  }
  // Without `hasOwn`, a keyword like "constructor" would find what objects inherit and pass as
  // known.
  const known = Object.hasOwn(KEYWORDS, keyword) ? KEYWORDS[keyword] : undefined;
  if (!id || !known) {
    throw refused(
      "This query can't be read.",
      `Please write an ID or a domain, ":::" and one of these: ${Object.keys(KEYWORDS).join(", ")}.`,
    );
  }
  const schools = schoolsOf(db, id);
  const classes = classesOf(db, id, schools);
  // An id that exists but has neither schools nor classes gives an empty or short result, not an
  // error.
  if (!schools.length && !classes.length && !isKnown(db, id)) {
    throw gone("Nothing was found.", `Kivora knows nothing by "${id}".`);
  }
  const values = { id, schools: JSON.stringify(schools), classes: JSON.stringify(classes) };
  // `ORDER BY 1` sorts the whole UNION by its one column, so the order is the same from one call
  // to the next.
  return { kind: known.kind, ids: firstColumn(db.all<object>(`${known.sql} ORDER BY 1`, values)) };
}

/**
 * The id may be a school's, its district's, one of its domains or its directory record's. Only the
 * typed side is put in lower case for the domain.
 */
function schoolsOf(db: Database, id: string): string[] {
  return firstColumn(
    db.all<object>(
      `SELECT org_id FROM org WHERE org_id = @id OR district_id = @id
         OR EXISTS (SELECT 1 FROM json_each(settings, '$.valid_domains') WHERE value = lower(@id))
       UNION SELECT org_id FROM school_record WHERE school_record_id = @id AND org_id IS NOT NULL`,
      { id },
    ),
  );
}

/**
 * Takes the schools that `schoolsOf` found, so a district's id reaches the classes of its schools
 * too. A person's id leads to the classes they are a present member of.
 */
function classesOf(db: Database, id: string, schools: string[]): string[] {
  return firstColumn(
    db.all<object>(
      `SELECT class_id FROM class WHERE class_id = @id OR org_id IN (SELECT value FROM json_each(@schools))
       UNION SELECT class_id FROM present_member WHERE person_id = @id`,
      { id, schools: JSON.stringify(schools) },
    ),
  );
}

function isKnown(db: Database, id: string): boolean {
  return db.has(
    `SELECT 1 FROM district WHERE district_id = @id UNION SELECT 1 FROM person WHERE person_id = @id
     UNION SELECT 1 FROM school_record WHERE school_record_id = @id`,
    { id },
  );
}

/** Ids or addresses, all of one kind. What isn't there is left out of the file. */
export function findByList(db: Database, typed: string): Found {
  const entries = typed
    .split(",")
    .map((entry) => entry.trim())
    .filter(Boolean);
  const kinds = new Set(entries.map((entry) => (entry.includes("@") ? "person" : entry.split(".")[0]!)));
  const [kind = ""] = kinds;
  if (kinds.size !== 1 || !Object.hasOwn(KINDS, kind)) {
    throw refused(
      "Everything in the list must be of the same type.",
      "It holds people, classes, school records, orgs or districts.",
    );
  }
  const idOf = (entry: string) =>
    entry.includes("@")
      ? db.get<{ id: string }>("SELECT person_id AS id FROM person WHERE email = @entry", { entry })?.id
      : entry;
  // An address that nobody has falls out here, while ids pass through unchecked. The set joins a
  // person who was typed both by id and by address.
  return { kind, ids: [...new Set(entries.flatMap((entry) => idOf(entry) ?? []))] };
}
