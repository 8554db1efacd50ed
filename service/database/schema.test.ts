import SQLite from "better-sqlite3";
import { expect, test } from "vitest";
import { subsystems } from "../subsystems";
import { completeSchema } from "./schema";

test("an older database gets the new columns and keeps its rows", () => {
  const database = new SQLite(":memory:");
  completeSchema(database, ["CREATE TABLE IF NOT EXISTS post (id TEXT PRIMARY KEY)"]);
  database.exec("INSERT INTO post VALUES ('post.1')");
  completeSchema(database, [
    "CREATE TABLE IF NOT EXISTS post (id TEXT PRIMARY KEY, version INTEGER NOT NULL DEFAULT 1, note TEXT)",
  ]);
  expect(database.prepare("SELECT * FROM post").all()).toEqual([{ id: "post.1", version: 1, note: null }]);
});

test("whatever goes with something else is found by an index: no deletion reads whole tables", () => {
  const database = new SQLite(":memory:");
  completeSchema(
    database,
    subsystems.map(({ schema }) => schema),
  );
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
