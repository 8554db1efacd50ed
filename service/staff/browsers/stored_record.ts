/*
 * Reads one record by an id whose kind decides the table, the key and the columns. Only columns
 * and settings named by that kind reach the caller, so a new column stays hidden until its kind
 * lists it.
 */
import type { StoredRecord } from "../../../src/core/records/browsers";
import type { Database, Values } from "../../database/database";
import { kindOf, type Kind } from "./kinds";

/** All of a record that staff may read, by its id. Columns that say nothing are left out. */
export function storedRecord(db: Database, id: string): { kind: Kind; record: StoredRecord } | undefined {
  const kind = kindOf(id);
  if (!kind) return undefined;
  const columns = [kind.key, ...kind.columns, ...(kind.settings ? ["settings"] : [])];
  const row = db.get<Values>(`SELECT ${columns.join(", ")} FROM ${kind.table} WHERE ${kind.key} = @id`, {
    id,
  });
  if (!row) return undefined;
  const { settings, ...stored } = row;
  // Zero and false are kept; only null and empty text are dropped.
  const filled = Object.entries(stored).filter(([, value]) => value !== null && value !== "");
  return {
    kind,
    record: {
      ...Object.fromEntries(filled),
      ...(kind.settings && { settings: allowed(settings, kind.settings) }),
    },
  };
}

/**
 * Settings are one JSON text in the row, so the choice of names is made here after parsing and not
 * in the SELECT.
 */
function allowed(settings: unknown, names: readonly string[]): StoredRecord {
  const all = Object.entries(JSON.parse(String(settings)) as StoredRecord);
  return Object.fromEntries(all.filter(([name]) => names.includes(name)));
}
