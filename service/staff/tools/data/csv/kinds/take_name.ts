import { hasBlockedWord } from "../../../../../people/blocked_words";
import type { FileRow } from "../../../../../schools/bulk_update/file_row";
import type { Work } from "./kind";

/** The new or present name of a school or district, which many will read. */
export function takeName({ db }: Work, row: FileRow, column: string): string {
  const name = row.take(column);
  row.name = row.value(column).slice(0, 200);
  if (!row.name) row.refuse(column, "Please enter a name.");
  if (name && hasBlockedWord(db, "default_bad_words", name)) {
    row.refuse(column, "This name has words that don't belong in a classroom.");
  }
  return row.name;
}
