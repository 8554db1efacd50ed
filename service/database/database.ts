import SQLite from "better-sqlite3";
import { countStatement } from "../budget";
import { grouped } from "./grouped";
import { completeSchema } from "./schema";
import type { Tables } from "./tables";

type Value = string | number | bigint | Buffer | null;
export type Values = Record<string, Value | boolean | undefined>;
/** Whether a column may be null says the database. */
type Stored<Column> = (Column extends number ? number | boolean : Column) | null | undefined;
type RowOf<Name extends keyof Tables> = { [Column in keyof Tables[Name]]?: Stored<Tables[Name][Column]> };
/** Objects are settings: only what they say changes in the JSON of their column, and null takes a setting away. */
type ChangesOf<Name extends keyof Tables> = {
  [Column in keyof Tables[Name]]?: Stored<Tables[Name][Column]> | object;
};

/** Prepared statements only: values never become part of the SQL text. */
export class Database {
  readonly #sqlite: SQLite.Database;
  readonly #statements = new Map<string, SQLite.Statement>();
  readonly #keys = new Map<string, string[]>();

  constructor(file: string, schemas: string[]) {
    this.#sqlite = new SQLite(file);
    this.#sqlite.pragma("journal_mode = WAL");
    this.#sqlite.pragma("synchronous = NORMAL");
    // Pages of the log. Before it is that long, a thread has emptied it: see checkpoints.ts.
    this.#sqlite.pragma("wal_autocheckpoint = 50000");
    // In kilobytes: a page with much on it is written in one go.
    this.#sqlite.pragma("cache_size = -20000");
    this.#sqlite.pragma("foreign_keys = ON");
    completeSchema(this.#sqlite, schemas);
  }

  all<Row>(sql: string, values: Values = {}): Row[] {
    return this.#prepare(sql).all(storable(values)) as Row[];
  }

  get<Row>(sql: string, values: Values = {}): Row | undefined {
    return this.#prepare(sql).get(storable(values)) as Row | undefined;
  }

  /** The one column that the query answers, such as ids. */
  column<Content = string>(sql: string, values: Values = {}): Content[] {
    return this.all<Record<string, Content>>(sql, values).map((row) => Object.values(row)[0]!);
  }

  /** Whether the query finds a row. */
  has(sql: string, values: Values = {}): boolean {
    return this.get(sql, values) !== undefined;
  }

  /** The one number that the query answers, such as a count. */
  count(sql: string, values: Values = {}): number {
    return Number(Object.values(this.get<Record<string, number>>(sql, values) ?? {})[0] ?? 0);
  }

  /** Answers how many rows changed. */
  run(sql: string, values: Values = {}): number {
    return this.#prepare(sql).run(storable(values)).changes;
  }

  /**
   * Inserts a row, or changes the given columns of the one with the same key. Columns are the code's own words,
   * never input. (SQLite's REPLACE would delete the old row first, and with it all that belongs to it.)
   */
  put<Name extends keyof Tables>(table: Name, row: RowOf<Name>): void {
    const columns = Object.keys(row);
    const keys = this.#keysOf(table);
    const changes = columns.filter((column) => !keys.includes(column));
    const onConflict = changes.length
      ? `UPDATE SET ${changes.map((column) => `${column} = excluded.${column}`).join(", ")}`
      : "NOTHING";
    this.run(
      `INSERT INTO ${table} (${columns.join(", ")}) VALUES (${columns.map((column) => `@${column}`).join(", ")})
       ON CONFLICT (${keys.join(", ")}) DO ${onConflict}`,
      row as Values,
    );
  }

  /** Changes the given columns of the row with the given key, if it is there. Columns are the code's own words. */
  change<Name extends keyof Tables>(table: Name, row: ChangesOf<Name>): void {
    const keys = this.#keysOf(table);
    const values: Values = {};
    const changes: string[] = [];
    for (const [column, value] of Object.entries(row)) {
      const isSettings = typeof value === "object" && value !== null && !Buffer.isBuffer(value);
      values[column] = isSettings ? JSON.stringify(value) : (value as Value);
      if (keys.includes(column)) continue;
      changes.push(`${column} = ${isSettings ? `json_patch(${column}, @${column})` : `@${column}`}`);
    }
    if (!changes.length) return;
    const condition = keys.map((key) => `${key} = @${key}`).join(" AND ");
    this.run(`UPDATE ${table} SET ${changes.join(", ")} WHERE ${condition}`, values);
  }

  /** Deletes the rows that have these values. Answers how many there were. Columns are the code's own words. */
  remove<Name extends keyof Tables>(table: Name, values: RowOf<Name>): number {
    const condition = Object.keys(values).map((column) => `${column} = @${column}`);
    return this.run(`DELETE FROM ${table} WHERE ${condition.join(" AND ")}`, values as Values);
  }

  /** Sets what its owner has in such a list, and nothing else: `db.link("activity_tag", { prompt_id }, "tag_id", folders)`. */
  link<Name extends keyof Tables>(
    table: Name,
    owner: RowOf<Name>,
    column: keyof Tables[Name] & string,
    ids: readonly string[],
  ): void {
    this.remove(table, owner);
    const columns = Object.keys(owner);
    this.run(
      `INSERT INTO ${table} (${[...columns, column].join(", ")})
       SELECT DISTINCT ${columns.map((name) => `@${name}`).join(", ")}, value FROM json_each(@ids)`,
      { ...(owner as Values), ids: JSON.stringify(ids) },
    );
  }

  /** For tables that anybody can fill: the oldest rows make room. */
  keepNewest(table: string, most: number): void {
    this.run(`DELETE FROM ${table} WHERE rowid <= (SELECT max(rowid) FROM ${table}) - @most`, { most });
  }

  /**
   * What a query finds about these ids, which it selects from as "chosen", by id:
   * `db.related("item_id", ids, "SELECT item_id, tag_id FROM chosen JOIN item_tag USING (item_id)")`.
   */
  related<Row extends object>(key: keyof Row & string, ids: string[], sql: string): (id: string) => Row[] {
    const rows = this.all<Row>(`WITH chosen AS (SELECT value AS ${key} FROM json_each(@ids)) ${sql}`, {
      ids: JSON.stringify(ids),
    });
    const found = grouped(rows, (row) => row[key] as string);
    return (id) => found.get(id) ?? [];
  }

  transaction<Result>(work: () => Result): Result {
    return this.#sqlite.transaction(work).immediate();
  }

  close(): void {
    this.#sqlite.close();
  }

  #keysOf(table: string): string[] {
    let keys = this.#keys.get(table);
    if (!keys) {
      const columns = this.#sqlite.pragma(`table_info(${table})`) as { name: string; pk: number }[];
      keys = columns.filter((column) => column.pk).map((column) => column.name);
      this.#keys.set(table, keys);
    }
    return keys;
  }

  #prepare(sql: string): SQLite.Statement {
    countStatement();
    let statement = this.#statements.get(sql);
    if (!statement) {
      statement = this.#sqlite.prepare(sql);
      this.#statements.set(sql, statement);
    }
    return statement;
  }
}

/** SQLite knows neither booleans nor undefined. */
function storable(values: Values): Record<string, Value> {
  return Object.fromEntries(
    Object.entries(values).map(([name, value]) => [
      name,
      typeof value === "boolean" ? Number(value) : (value ?? null),
    ]),
  );
}
