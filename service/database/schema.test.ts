/*
 * Runs completeSchema against real SQLite databases and checks what becomes of tables, rows,
 * references and copies. Most tests fill a database with an older shape, complete it with changed
 * schemas and compare the outcome with what a new database would hold. The last ones run the
 * program's own schemas instead, and query SQLite's catalog for rules that they must keep. Each
 * test opens databases of its own, so their order doesn't matter.
 */
import { execFileSync } from "node:child_process";
import { mkdtempSync, readdirSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import SQLite from "better-sqlite3";
import { expect, onTestFinished, test, vi } from "vitest";
import { schemas } from "../subsystems";
import { completeSchema } from "./schema";

const PEOPLE = "CREATE TABLE IF NOT EXISTS person (id TEXT PRIMARY KEY, name TEXT);";

/**
 * The posts name their people without REFERENCES, so "gone" can stand there though no such person
 * exists. "b" comes before "a" to show later that rows keep their order of arrival, not that of
 * their ids.
 */
function olderDatabase(): SQLite.Database {
  const database = new SQLite(":memory:");
  completeSchema(database, [
    `${PEOPLE}
     CREATE TABLE IF NOT EXISTS post (id TEXT PRIMARY KEY, author_id TEXT, editor_id TEXT);
     CREATE TABLE IF NOT EXISTS comment (post_id TEXT NOT NULL REFERENCES post ON DELETE CASCADE, text TEXT);
     CREATE INDEX IF NOT EXISTS post_author ON post (author_id);
     CREATE VIEW IF NOT EXISTS author AS SELECT author_id FROM post;
     CREATE TRIGGER IF NOT EXISTS post_gone AFTER DELETE ON post BEGIN SELECT 1; END;
     INSERT INTO person VALUES ('ada', 'Ada');
     INSERT INTO post VALUES ('b', 'ada', 'ada'), ('a', 'ada', 'gone'), ('c', 'gone', 'ada');
     INSERT INTO comment VALUES ('a', 'Fine'), ('b', 'Good'), ('c', 'Nice');`,
  ]);
  return database;
}

test("an older database becomes like a new one and keeps its rows", () => {
  const database = olderDatabase();
  const schema = `${PEOPLE}
    CREATE TABLE IF NOT EXISTS post (
      id TEXT PRIMARY KEY COLLATE NOCASE,
      version INTEGER NOT NULL DEFAULT 1, -- In the middle.
      author_id TEXT REFERENCES person ON DELETE CASCADE,
      editor_id TEXT REFERENCES person ON DELETE SET NULL
    );
    CREATE TABLE IF NOT EXISTS comment (post_id TEXT NOT NULL REFERENCES post ON DELETE CASCADE, text TEXT);
    CREATE INDEX IF NOT EXISTS post_author ON post (author_id, version);
    CREATE VIEW IF NOT EXISTS author AS SELECT author_id, version FROM post;
    CREATE TRIGGER IF NOT EXISTS post_gone AFTER DELETE ON post BEGIN SELECT 2; END;`;
  completeSchema(database, [schema]);
  expect(database.prepare("SELECT * FROM post").all()).toEqual([
    { id: "b", version: 1, author_id: "ada", editor_id: "ada" },
    // Whoever was deleted while nothing referred to them is gone here, too.
    { id: "a", version: 1, author_id: "ada", editor_id: null },
  ]);
  // The comment on "c" takes a second round. The first deletes post "c", as its author is gone,
  // but foreign keys are off during the rebuild, so nothing cascades. Only the next check finds
  // "Nice" without its post.
  expect(database.prepare("SELECT text FROM comment").pluck().all()).toEqual(["Fine", "Good"]);
  // Renaming new_post to post leaves quotes around the name in the stored SQL, which a fresh
  // database doesn't have.
  const partsOf = (one: SQLite.Database) =>
    one.prepare("SELECT name, replace(sql, '\"', '') AS sql FROM sqlite_master ORDER BY name").all();
  const fresh = new SQLite(":memory:");
  completeSchema(fresh, [schema]);
  expect(partsOf(database)).toEqual(partsOf(fresh));
  // References hold again.
  database.exec("DELETE FROM post WHERE id = 'A'");
  // "A" finds post "a" through the new NOCASE. Its comment "Fine" goes by cascade, which needs
  // foreign keys switched on again, and "Good" remains.
  expect(database.prepare("SELECT count(*) FROM comment").pluck().get()).toBe(1);
});

test("a database that can't be brought up to date stays as it was", () => {
  const database = olderDatabase();
  const before = database.serialize();
  const newPeople = "CREATE TABLE IF NOT EXISTS person (id TEXT PRIMARY KEY, name TEXT COLLATE NOCASE);";
  // The title has neither a value in the old rows nor a default, so copying the posts fails. By
  // then person has already been rebuilt: the byte comparison below shows that this is rolled
  // back, too.
  const newPosts =
    "CREATE TABLE IF NOT EXISTS post (id TEXT PRIMARY KEY, author_id TEXT, title TEXT NOT NULL)";
  expect(() => completeSchema(database, [newPeople + newPosts])).toThrow("NOT NULL");
  expect(database.serialize().equals(before)).toBe(true);
});

test("what this version doesn't know is kept in a copy, which it names, until somebody throws all away", () => {
  const folder = mkdtempSync(join(tmpdir(), "kivora-schema-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const log = vi.spyOn(console, "log").mockImplementation(() => {});
  onTestFinished(() => log.mockRestore());
  const database = new SQLite(join(folder, "kivora.sqlite"));
  completeSchema(database, [PEOPLE]);
  database.exec("INSERT INTO person VALUES ('ada', 'Ada')");
  completeSchema(database, [PEOPLE.replace("name TEXT", "name TEXT, age TEXT")]);
  expect(readdirSync(folder)).toEqual(["kivora.sqlite"]);
  // Adding age lost nothing, so there was no copy. Now name and age both fall away, and the copy
  // has to be made before the rebuild drops them.
  completeSchema(database, [PEOPLE.replace(", name TEXT", "")]);
  database.close();
  const copy = readdirSync(folder).find((name) => name !== "kivora.sqlite")!;
  expect(log.mock.calls.join()).toContain(join(folder, copy));
  const kept = new SQLite(join(folder, copy));
  expect(kept.prepare("SELECT name FROM person").pluck().all()).toEqual(["Ada"]);
  kept.close();
  const env = { ...process.env, KIVORA_DATA: folder };
  // The script's path is relative, so the tests have to start in the folder that holds scripts.
  execFileSync(process.execPath, ["--import", "tsx", "scripts/reset.ts"], { env });
  expect(readdirSync(folder)).toEqual(["lock"]);
});

test("moves between classes that an older database hasn't followed yet come along", () => {
  const database = new SQLite(":memory:");
  database.exec(`CREATE TABLE membership_change (person_id TEXT NOT NULL, class_id TEXT NOT NULL);
    INSERT INTO membership_change VALUES ('ada', 'class.1')`);
  // completeSchema itself only carries rows between tables and columns of the same name. This move
  // has to come from statements in the schemas, which still see user_version 0 here, because it is
  // set after they have run.
  completeSchema(database, schemas);
  const moves = database.prepare("SELECT * FROM place_change").all();
  expect(moves).toEqual([{ person_id: "ada", place_id: "class.1" }]);
});

test("whatever goes with something else is found by an index: no deletion reads whole tables", () => {
  const database = new SQLite(":memory:");
  completeSchema(database, schemas);
  // An index helps only if the column comes first in it: (author_id, version) finds an author's
  // posts, (version, author_id) doesn't. A partial index will do if it leaves out nothing but
  // nulls, since a deleted key is looked up by its value.
  const slow = database
    .prepare(
      `SELECT owned.name || '.' || link."from" FROM sqlite_master AS owned
         JOIN pragma_foreign_key_list(owned.name) AS link
       WHERE owned.type = 'table' AND NOT EXISTS (
         SELECT 1 FROM pragma_index_list(owned.name) AS list JOIN pragma_index_info(list.name) AS info
           LEFT JOIN sqlite_master AS made ON made.name = list.name
         WHERE info.seqno = 0 AND info.name = link."from"
           AND (NOT list.partial OR made.sql LIKE '%WHERE ' || link."from" || ' IS NOT NULL'))`,
    )
    .pluck()
    .all();
  expect(slow).toEqual([]);
});

/** As TypeScript: what a CHECK allows is all that a column holds. */
function typeOf({ name, type, isThere, sql }: { name: string; type: string; isThere: number; sql: string }) {
  // From "CHECK (kind IN ('a', 'b'))" the column kind gets "a" | "b". Without a CHECK in just this
  // spelling the declared type decides, and whatever isn't TEXT becomes number.
  const [, words] = new RegExp(`CHECK \\(${name} IN \\(([^)]+)\\)`).exec(sql) ?? [];
  const union = words?.replaceAll("'", '"').replaceAll(",", " |");
  return `    ${name}: ${union ?? (type === "TEXT" ? "string" : "number")}${isThere ? "" : " | null"};`;
}

test("rows have the types that their schema gives them", async () => {
  const database = new SQLite(":memory:");
  completeSchema(database, schemas);
  // The table's SQL is handed through to each column's row, as typeOf looks for the CHECK in it.
  const columns = database.prepare(
    `SELECT name, type, "notnull" OR pk AS isThere, @sql AS sql FROM pragma_table_info(@table) ORDER BY cid`,
  );
  // Sorted by name, so that the order in which schemas create their tables doesn't change the
  // written file.
  const tables = database
    .prepare(
      `SELECT name AS "table", sql FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite_%' ORDER BY name`,
    )
    .all() as { table: string; sql: string }[];
  const lines = [
    "/** The rows of the database, made of the schemas: `npm test -- schema -u` writes this anew. */",
    "export interface Tables {",
    ...tables.flatMap((one) => [
      `  ${one.table}: {`,
      ...(columns.all(one) as Parameters<typeof typeOf>[0][]).map(typeOf),
      "  };",
    ]),
    "}\n",
  ];
  await expect(lines.join("\n")).toMatchFileSnapshot("tables.ts");
});
