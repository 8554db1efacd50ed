import type { FileSubject } from "../../../../../schools/bulk_update/compare";
import type { Cells, FileRow } from "../../../../../schools/bulk_update/file_row";
import type { Job } from "../../../jobs";

/** Whoever changes the records, now or when a mail tells what became of them. */
export type Work = Pick<Job<unknown>, "service" | "db" | "session">;

export interface DataKind {
  /** For messages, and the beginning of its ids. */
  noun: string;
  idKind: string;
  /** The first says which record a row is about, and by that what the file holds. */
  columns: readonly [string, ...string[]];
  cells: (work: Work, id: string) => Cells | undefined;
  judge: (work: Work, row: FileRow) => void;
}

export const subjectOf = ({ cells, judge, ...kind }: DataKind, work: Work): FileSubject => ({
  ...kind,
  cells: (id) => cells(work, id),
  judge: (row) => judge(work, row),
});

/**
 * For what brings people to their journals. Nobody sees beforehand what a file takes away here, and most cells are empty because
 * somebody had nothing to say there. What is meant to go does so by a school's own files, which have a preview.
 */
export function refuseEmptied(row: FileRow, column: string): void {
  if (row.changed(column) !== "") return;
  row.refuse(column, `"${column}" is empty. Please write what stood there, or leave out the column.`);
}

export function refuseNew(row: FileRow, noun: string): void {
  if (!row.before) row.refuse("", `Only districts and schools can be created here, no ${noun}.`);
}
