import SQLite from "better-sqlite3";
import { folded } from "../../src/core/utils/search_text";

interface Column {
  name: string;
  type: string;
  dflt_value: string | null;
}

/**
 * Brings a database file up to the schemas: missing tables, indexes and columns are added, nothing is dropped.
 * So a newer Kivora opens an older one's data, as long as new columns may be null or have a default. Views hold nothing,
 * and are made anew.
 */
export function completeSchema(database: SQLite.Database, schemas: string[]): void {
  const wanted = new SQLite(":memory:");
  // Names are searched and sorted by it, so indexes have it, too: "Änne" stands before "Berta".
  for (const sqlite of [database, wanted]) {
    sqlite.function("folded", { deterministic: true }, (text) => folded(String(text ?? "")));
  }
  for (const schema of schemas) wanted.exec(schema);
  const tables = wanted
    .prepare("SELECT name FROM sqlite_master WHERE type = 'table'")
    .pluck()
    .all() as string[];
  database.transaction(() => {
    for (const table of tables) {
      const present = columnsOf(database, table).map((column) => column.name);
      if (!present.length) continue;
      for (const column of columnsOf(wanted, table).filter(({ name }) => !present.includes(name))) {
        const fallback = column.dflt_value === null ? "" : ` DEFAULT ${column.dflt_value}`;
        database.exec(`ALTER TABLE ${table} ADD COLUMN ${column.name} ${column.type}${fallback}`);
      }
    }
    const views = database.prepare("SELECT name FROM sqlite_master WHERE type = 'view'").pluck().all();
    for (const view of views as string[]) database.exec(`DROP VIEW ${view}`);
    for (const schema of schemas) database.exec(schema);
  })();
  wanted.close();
}

function columnsOf(database: SQLite.Database, table: string): Column[] {
  return database.pragma(`table_info(${table})`) as Column[];
}
