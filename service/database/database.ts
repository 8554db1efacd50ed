import SQLite from "better-sqlite3";
import { completeSchema } from "./schema";

type Value = string | number | bigint | Buffer | null;
export type Values = Record<string, Value | boolean | undefined>;

/** Prepared statements only: values never become part of the SQL text. */
export class Database {
  readonly #sqlite: SQLite.Database;
  readonly #statements = new Map<string, SQLite.Statement>();

  constructor(file: string, schemas: string[]) {
    this.#sqlite = new SQLite(file);
    this.#sqlite.pragma("journal_mode = WAL");
    this.#sqlite.pragma("synchronous = NORMAL");
    this.#sqlite.pragma("foreign_keys = ON");
    completeSchema(this.#sqlite, schemas);
  }

  all<Row>(sql: string, values: Values = {}): Row[] {
    return this.#prepare(sql).all(storable(values)) as Row[];
  }

  get<Row>(sql: string, values: Values = {}): Row | undefined {
    return this.#prepare(sql).get(storable(values)) as Row | undefined;
  }

  /** Answers how many rows changed. */
  run(sql: string, values: Values = {}): number {
    return this.#prepare(sql).run(storable(values)).changes;
  }

  /** Inserts a row, or replaces the one with the same key. Columns are the code's own words, never input. */
  put(table: string, row: Values): void {
    const columns = Object.keys(row);
    this.run(
      `INSERT OR REPLACE INTO ${table} (${columns.join(", ")}) VALUES (${columns.map((c) => `@${c}`).join(", ")})`,
      row,
    );
  }

  transaction<Result>(work: () => Result): Result {
    return this.#sqlite.transaction(work).immediate();
  }

  close(): void {
    this.#sqlite.close();
  }

  #prepare(sql: string): SQLite.Statement {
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
