import SQLite from "better-sqlite3";
import { expect, test } from "vitest";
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
