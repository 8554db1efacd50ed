/*
 * Turns the bytes of a roster CSV into classes, teachers and students that point to one another.
 * The whole table is checked first, and a fault refuses the file before any row is linked. Then
 * the rows are merged one by one into three maps, whose objects the classes' sets share, so what a
 * later row adds to a student shows in all their classes.
 */
import { decodeCsv } from "../../../src/core/shared/csv/read_csv";
import { importRows, matrixToString, type ImportTable } from "../../../src/core/shared/csv/import_table";
import { CO_TEACHERS, openRoster, rosterFaults, rosterKey } from "../../../src/core/shared/csv/roster";
import { readName, tidyName, wholeName, type Names } from "../../../src/core/shared/names";
import { inSlices } from "../../core/slices";
import { refused } from "../../http/errors";

export interface FileTeacher {
  email: string;
  first_name: string;
  last_name: string;
  /** How many classes of the file they teach. */
  classCount: number;
}

export interface FileStudent {
  /** What tells them apart: the school's ID, or else their address. */
  key: string;
  /**
   * Undefined when the file gives none; `key` is then the address.
   */
  studentId?: string;
  /** By what they are called as a whole. */
  names: Map<string, Names>;
  emails: Set<string>;
  passwords: Set<string>;
}

export interface FileClass {
  name: string;
  grade: string;
  modes: Set<string>;
  teachers: Set<FileTeacher>;
  students: Set<FileStudent>;
  /**
   * Keys that stand in more than one row of this class.
   */
  repeatedIds: Set<string>;
}

/** Who learns what with whom. Classes of one name are different ones when their teachers are. */
interface People {
  /**
   * All three maps have keys in lower case, so "A12" and "a12" are one student. Whoever looks
   * something up must lower the key, too.
   */
  classes: Map<string, FileClass>;
  teachers: Map<string, FileTeacher>;
  students: Map<string, FileStudent>;
}

export interface RosterFile extends People {
  /** The lines of the file as it may be kept: without passwords. */
  keptLines(): Generator<string>;
}

/** The page has checked the file; others may send anything. */
export async function readRosterFile(bytes: Uint8Array): Promise<RosterFile> {
  const table = await checkedTable(bytes);
  // A column the file lacks has no place here; its cells then read as "", the same as blank ones.
  const places = new Map(table.columns.map((column, place) => [rosterKey(column), place]));
  const people: People = { classes: new Map(), teachers: new Map(), students: new Map() };
  await inSlices(table.rows, (cells) =>
    addRow(people, table, (column) => cells[places.get(column) ?? -1]?.trim() ?? ""),
  );
  const passwords = places.get("student_password");
  return {
    ...people,
    // Password cells are emptied but not dropped, so the other cells stay under their headings.
    *keptLines() {
      yield matrixToString([table.columns]);
      for (const cells of table.rows) {
        yield matrixToString([cells.map((cell, place) => (place === passwords ? "" : cell))]);
      }
    },
  };
}

async function checkedTable(bytes: Uint8Array): Promise<ImportTable> {
  const refusal = (why = "") => refused("This file can't be imported.", why);
  const rows: string[][] = [];
  try {
    // Has to be awaited inside the `try`: the rows are parsed as they are drawn, so a bad one
    // throws here.
    await inSlices(importRows(decodeCsv(bytes)), (cells) => rows.push(cells));
  } catch (error) {
    throw refusal((error as Error).message);
  }
  const opened = openRoster(rows);
  if (!opened.table) throw refusal(opened.errors[0]);
  const { table } = opened;
  const faults: string[] = [];
  await inSlices(rosterFaults(table), (ofRow) => faults.push(...ofRow));
  if (faults.length) throw refusal(faults[0]);
  return table;
}

function addRow(
  { classes, teachers, students }: People,
  { studentIdField }: ImportTable,
  cell: (column: string) => string,
): void {
  // `studentIdField` names the column that tells students apart in this file.
  const [email, name, key] = [cell("teacher_email"), tidyName(cell("class_name")), cell(studentIdField!)];
  // A blank row.
  if (!email || !name || !key) return;
  const row = found(classes, `${email} ${name}`.toLowerCase(), () => ({
    name,
    grade: cell("grade_level"),
    modes: new Set<string>(),
    teachers: new Set<FileTeacher>(),
    students: new Set<FileStudent>(),
    repeatedIds: new Set<string>(),
  }));
  for (const column of ["teacher", ...CO_TEACHERS]) {
    const address = cell(`${column}_email`);
    if (!address) continue;
    const teacher = found(teachers, address.toLowerCase(), () => ({
      email: address,
      classCount: 0,
      first_name: cell(`${column}_first_name`),
      last_name: cell(`${column}_last_name`),
    }));
    // Must come before the add: a teacher in 30 rows of one class counts as one class.
    if (!row.teachers.has(teacher)) teacher.classCount += 1;
    row.teachers.add(teacher);
  }
  const student = found(students, key.toLowerCase(), () => ({
    key,
    studentId: cell("student_id") || undefined,
    names: new Map<string, Names>(),
    emails: new Set<string>(),
    passwords: new Set<string>(),
  }));
  // Also before the add, or every student would seem repeated.
  if (row.students.has(student)) row.repeatedIds.add(key);
  row.students.add(student);
  const names = readName(cell("student_name"));
  // The same name in two rows stays one entry, so a size above 1 means differing names.
  student.names.set(wholeName(names), names);
  const mode = rosterKey(cell("sign_in_mode"));
  if (mode) row.modes.add(mode);
  const address = cell("student_email").toLowerCase();
  if (address) student.emails.add(address);
  const password = cell("student_password");
  if (password) student.passwords.add(password);
}

/**
 * `make` runs for a new key alone, so the first row settles a teacher's spelling and names, and
 * later rows don't change them.
 */
function found<Value>(map: Map<string, Value>, key: string, make: () => Value): Value {
  let value = map.get(key);
  if (value === undefined) map.set(key, (value = make()));
  return value;
}
