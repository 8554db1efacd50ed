import SQLite from "better-sqlite3";
import { counted } from "../../src/core/shared/name_order";
import { folded } from "../../src/core/shared/search_text";

/** A table, or an index, view or trigger, which hold nothing of their own. */
interface Part {
  type: string;
  name: string;
  sql: string;
}

interface Column {
  name: string;
  notnull: number;
  dflt_value: string | null;
}

/**
 * Brings a database file up to the schemas, so that a newer Kivora opens an older one's data. What is missing is made, and
 * what has changed is made anew. Rows stay, as long as new columns may be null or have a default.
 */
export function completeSchema(database: SQLite.Database, schemas: string[]): void {
  const model = new SQLite(":memory:");
  // Names are searched and sorted by it, so indexes have it, too: "Änne" stands before "Berta".
  for (const sqlite of [database, model]) {
    sqlite.function("folded", { deterministic: true }, (text) => folded(String(text ?? "")));
    sqlite.function("counted", { deterministic: true }, (text) => counted(String(text ?? "")));
  }
  for (const schema of schemas) model.exec(schema);
  const wanted = partsOf(model);
  // An index and a trigger may have one name.
  const texts = new Set(wanted.map(({ type, name, sql }) => `${type} ${name} ${tidy(sql)}`));
  const isOutdated = ({ type, name, sql }: Part) => !texts.has(`${type} ${name} ${tidy(sql)}`);
  const tables = partsOf(database).filter(({ type }) => type === "table");
  const outdated = new Set(tables.filter(isOutdated).map(({ name }) => name));
  const changed = wanted.filter(({ type, name }) => type === "table" && outdated.has(name));
  const lost = changed.flatMap(({ name }) => {
    const known = new Set(columnsOf(model, name).map((column) => column.name));
    return columnsOf(database, name).filter((column) => !known.has(column.name));
  });
  model.close();
  if (lost.length) keepCopy(database);
  if (changed.length) rebuild(database, changed);
  database.transaction(() => {
    dropAround(database, isOutdated);
    for (const schema of schemas) database.exec(schema);
    // What is done to older rows once, and would be wrong for new ones, asks for an earlier version.
    database.pragma("user_version = 3");
  })();
}

/** An older Kivora may have been started on a newer one's data, and would delete what it doesn't know. */
function keepCopy(database: SQLite.Database): void {
  if (database.memory) return;
  const copy = `${database.name}.${new Date().toISOString().replaceAll(":", "-")}`;
  database.prepare("VACUUM INTO ?").run(copy);
  console.log(
    `This version of Kivora doesn't use all that the database holds. A copy of it is kept in ${copy}`,
  );
}

function partsOf(database: SQLite.Database): Part[] {
  return database
    .prepare<[], Part>(
      "SELECT type, name, sql FROM sqlite_master WHERE sql IS NOT NULL AND name NOT LIKE 'sqlite~_%' ESCAPE '~'",
    )
    .all();
}

/** Comments and line ends change nothing. SQLite adds quotes when it renames a table. */
function tidy(sql: string): string {
  return sql
    .replaceAll(/--.*|"/g, "")
    .replaceAll(/\s+/g, " ")
    .replaceAll(/ ?([(),]) ?/g, "$1");
}

/** Indexes, views and triggers. The schemas make them again. */
function dropAround(database: SQLite.Database, isMeant: (part: Part) => boolean): void {
  for (const part of partsOf(database)) {
    if (part.type !== "table" && isMeant(part)) database.exec(`DROP ${part.type} ${part.name}`);
  }
}

/** All tables or none: after a kill in the middle, the next start finds them as they were. */
function rebuild(database: SQLite.Database, tables: Part[]): void {
  // A table that goes would take along whatever refers to it.
  database.pragma("foreign_keys = OFF");
  try {
    database.transaction(() => {
      dropAround(database, () => true);
      for (const table of tables) rebuildTable(database, table);
      dropLostReferences(database);
    })();
  } finally {
    database.pragma("foreign_keys = ON");
  }
}

function rebuildTable(database: SQLite.Database, { name, sql }: Part): void {
  const former = new Set(columnsOf(database, name).map((column) => column.name));
  database.exec(sql.replace(name, `new_${name}`));
  const columns = columnsOf(database, `new_${name}`).filter((column) => former.has(column.name));
  const values = columns.map((column) =>
    column.notnull && column.dflt_value !== null
      ? `coalesce(${column.name}, ${column.dflt_value})`
      : column.name,
  );
  // Some lists are in the order in which their rows have come.
  const place = /WITHOUT ROWID/i.test(sql) ? "" : "rowid, ";
  database.exec(
    `INSERT INTO new_${name} (${place}${columns.map((column) => column.name).join(", ")})
       SELECT ${place}${values.join(", ")} FROM ${name};
     DROP TABLE ${name};
     ALTER TABLE new_${name} RENAME TO ${name};`,
  );
}

function columnsOf(database: SQLite.Database, table: string): Column[] {
  return database.pragma(`table_info(${table})`) as Column[];
}

/**
 * Columns that were no references so far may name what has been deleted since. They end as they would have done then,
 * which can leave others behind.
 */
function dropLostReferences(database: SQLite.Database): void {
  const find = database.prepare<[], { owner: string; field: string; isLost: string; on_delete: string }>(
    `SELECT DISTINCT lost."table" AS owner, link."from" AS field, on_delete,
       link."from" || ' NOT IN (SELECT ' || coalesce(link."to", key.name) || ' FROM ' || link."table" || ')' AS isLost
     FROM pragma_foreign_key_check AS lost JOIN pragma_foreign_key_list(lost."table") AS link ON link.id = lost.fkid
       JOIN pragma_table_info(link."table") AS key ON key.pk = 1`,
  );
  for (let lost = find.all(); lost.length; lost = find.all()) {
    for (const { owner, field, isLost, on_delete } of lost) {
      database.exec(
        on_delete === "SET NULL"
          ? `UPDATE ${owner} SET ${field} = NULL WHERE ${isLost}`
          : `DELETE FROM ${owner} WHERE ${isLost}`,
      );
    }
  }
}
