/*
 * Checks a school's roster in two steps and puts what is wrong into sentences for whoever chose
 * the file. `openRoster` looks for the column names and gives either errors about the whole file
 * or a table of the rows below them. `rosterFaults` takes that table, with the `studentIdField`
 * found on the way, and yields one list of messages per row, empty where there is nothing to tell.
 */
import { validateEmail } from "../validate_email";
import {
  findColumnHeaders,
  plainName,
  repeatedColumns,
  requiredColumns,
  type ImportTable,
  type OpenedTable,
} from "./import_table";

/** Files with the classes, teachers and students of a whole school: a row for each student of a class. */

/** Beside the teacher of the class. */
export const CO_TEACHERS = Array.from({ length: 19 }, (_, index) => `co-teacher_${index + 1}`);

/**
 * Ten columns and three for each of the 19 co-teachers make 67, the last being
 * "co-teacher_19_last_name". They are compared with what `rosterKey` returns, so an entry in
 * another spelling would match no column.
 */
export const ROSTER_COLUMNS: readonly string[] = [
  ...["teacher_email", "teacher_first_name", "teacher_last_name", "class_name", "student_name"],
  ...["student_id", "student_email", "grade_level", "sign_in_mode", "student_password"],
  ...CO_TEACHERS.flatMap((teacher) => [`${teacher}_email`, `${teacher}_first_name`, `${teacher}_last_name`]),
];

const TEACHER_EMAILS = ["teacher_email", ...CO_TEACHERS.map((teacher) => `${teacher}_email`)];
const SIGN_IN_MODES = ["class_code", "google", "email", ""];

const USE_TEMPLATE =
  "You must use Kivora's roster import template. All column names and column order must match the Kivora roster import template exactly.";
const TRY_AGAIN = "Please fix this error in your CSV file and try again.";

/** " Class code" → "class_code" */
export function rosterKey(name: string): string {
  return plainName(name.trim());
}

export function openRoster(rows: string[][]): OpenedTable {
  const header = findColumnHeaders(rows, "school");
  if (header.row === null) {
    // With no field to name, the hint about the template takes the place of the list.
    const missing = header.missingRequiredFields.join(", ");
    return { errors: [missing ? `Missing required fields: ${missing}` : USE_TEMPLATE] };
  }
  const columns = rows[header.row]!;
  const repeated = repeatedColumns(columns, plainName);
  if (repeated.length) {
    return {
      errors: repeated.map(
        (column) =>
          `Error: Column "${column}"appears more than once. Please remove duplicate columns from your CSV file and try again.`,
      ),
    };
  }
  return { table: { columns, rows: rows.slice(header.row + 1), studentIdField: header.studentIdField } };
}

/** What is wrong with each row, one after the other: a large file can be checked with pauses. */
export function* rosterFaults({ columns, rows, studentIdField }: ImportTable): Generator<string[]> {
  const required = [...requiredColumns("school"), studentIdField!];
  const addresses = studentIdField === "student_id" ? [...TEACHER_EMAILS, "student_email"] : TEACHER_EMAILS;
  const checks = columns.flatMap((name, index) => {
    const key = rosterKey(name);
    // Columns without a name are dropped, but the others keep their place: of "a", "" and "b", 0
    // and 2 remain, which still fit `cells`.
    return name
      ? {
          name,
          index,
          isKnown: ROSTER_COLUMNS.includes(key),
          isRequired: required.includes(key),
          isAddress: addresses.includes(key),
          isMode: key === "sign_in_mode",
        }
      : [];
  });
  for (const [index, cells] of rows.entries()) {
    const row = index + 2;
    const faults: string[] = [];
    // Kept apart until the end of the row, because they are dropped if as many are missing as are
    // required. `faults` are told even then.
    const missing: string[] = [];
    for (const { name, index: place, isKnown, isRequired, isAddress, isMode } of checks) {
      const cell = cells[place];
      // Told with the first row alone, or each row would repeat it. `undefined` means that the row
      // ends before this column; an empty cell still counts.
      if (!index && cell !== undefined && !isKnown) {
        faults.push(`The column: "${name}" is not a valid column name. ${USE_TEMPLATE}`);
      }
      if (isRequired && !cell?.trim()) {
        missing.push(`Required field ${name} missing for row ${row}. ${TRY_AGAIN}`);
      }
      if (isAddress && cell && !validateEmail(cell.trim())) {
        faults.push(
          `Invalid ${name}: "${cell}" in row ${row}. ${name} must be a valid email address. ${TRY_AGAIN}`,
        );
      }
      // "Class Code" is compared as "class_code". A row that ends before this column needs no
      // mode.
      if (isMode && cell !== undefined && !SIGN_IN_MODES.includes(rosterKey(cell))) {
        faults.push(
          `Invalid ${name}: "${cell}" at row ${row}. ${name} must be either: "Class Code", "Google", "Email". ${TRY_AGAIN}`,
        );
      }
    }
    // Without any of them it is a blank row.
    yield missing.length < required.length ? [...faults, ...missing] : faults;
  }
}
