import type { Service } from "../../../service";
import type { StatusField } from "../../import_status";
import type { Cells, FileRow } from "../file_row";

/** A school, and the administrator in whose name it changes. */
export interface SchoolWork {
  service: Service;
  orgId: string;
  adminId: string;
  /** Teachers who are new or have a new address get their activation mail at once. */
  mailsTeachers?: boolean;
}

/** One kind of record that schools change by file. */
export interface Model<Columns extends readonly string[] = readonly string[]> {
  /** For messages, and the beginning of its ids. */
  noun: string;
  idKind: "person" | "class" | "skill" | "lesson";
  /** Of the file that schools get, edit and send back, after the ID. */
  columns: Columns;
  /**
   * Lists from elsewhere have somebody new once for each of the people whom this column names. Rows that say the same in all
   * others are one.
   */
  listColumn?: string;
  /** What the task of an upload calls it. */
  csvType: string;
  /** Where the school's record says that it is being imported, and with which word. */
  status?: { field: StatusField; code: string };
  /** The tab on which its records stand. */
  view: string;
  /** All that the file lists, in its order. */
  ids(school: SchoolWork, withArchived: boolean): string[];
  /**
   * A record as the file shows it, with a text for each column; nothing for what isn't the school's. For a list that names
   * somebody, they are archived until more than a restored class has brought them back.
   */
  cells(school: SchoolWork, id: string, isNamed?: boolean): Record<Columns[number], string> | undefined;
  /** Whom a row without Kivora's ID means, of those at the school. */
  find?(school: SchoolWork, cells: Cells): string | undefined;
  /** The school's records that are called like the new one of the row. */
  namesakes?(school: SchoolWork, row: FileRow): string[];
  /** Notes on the row what it changes and what is wrong with it, and gives it the way to write that. */
  judge(school: SchoolWork, row: FileRow): void;
}

export function idsOf(rows: { id: string }[]): string[] {
  return rows.map(({ id }) => id);
}
