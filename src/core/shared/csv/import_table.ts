import { inWords } from "../in_words";
import { readCsv, separatorOf } from "./read_csv";

/** What a file with a school's roster or skills must name, whatever else it holds and in whatever order. */
const REQUIRED_COLUMNS = {
  school: ["teacher_email", "teacher_first_name", "teacher_last_name", "class_name", "student_name"],
  skills: ["quick_code", "grade_level"],
};

type StudentIdField = "student_id" | "student_email";

type HeaderSearch =
  | { row: number; studentIdField?: StudentIdField }
  /** No row names the columns. Those that the closest one lacks, as people write them. */
  | { row: null; missingRequiredFields: string[] };

/** A file from the row with the names of its columns on. That is row 1 for whoever is told of a fault. */
export interface ImportTable {
  columns: string[];
  rows: string[][];
  /** The column that tells students apart. */
  studentIdField?: StudentIdField;
}

/** What is wrong with a file as a whole, or the table that it holds. */
export type OpenedTable =
  | { errors: string[]; table?: undefined }
  | { errors?: undefined; table: ImportTable };

export function requiredColumns(kind: keyof typeof REQUIRED_COLUMNS): readonly string[] {
  return REQUIRED_COLUMNS[kind];
}

/** Blank rows are left out, and blank lines within a cell. */
export function* importRows(text: string): Generator<string[]> {
  for (const { cells } of readCsv(text, separatorOf(text))) {
    yield cells.map((cell) => (/[\r\n]/.test(cell) ? cell.replaceAll(/[\r\n]+/g, "\n") : cell));
  }
}

/** Sheets often begin with a title, or with notes. */
export function findColumnHeaders(
  rows: readonly string[][],
  kind: keyof typeof REQUIRED_COLUMNS,
): HeaderSearch {
  const required = REQUIRED_COLUMNS[kind];
  let closest: string[] = [];
  for (const [row, cells] of rows.entries()) {
    const missing = new Set(required);
    for (const cell of cells) missing.delete(normalizeFieldName(cell));
    if (!missing.size) {
      if (kind === "skills") return { row };
      const studentIdField = identifierIn(cells);
      if (studentIdField) return { row, studentIdField };
    }
    if (missing.size < required.length - 1) closest = [...missing];
  }
  return { row: null, missingRequiredFields: closest.map(inWords) };
}

function identifierIn(cells: string[]): StudentIdField | undefined {
  const names = cells.map(plainName);
  return (["student_id", "student_email"] as const).find((field) => names.includes(field));
}

/** "Class Name" → "class_name" */
export function plainName(name: string): string {
  return name.toLowerCase().replaceAll(/\s/g, "_");
}

/** The same without a hint: "Student Name (First Last)" → "student_name" */
export function normalizeFieldName(name: string): string {
  const plain = plainName(name.trim());
  const hint = plain.indexOf("(");
  // With the blank before it.
  return hint < 0 ? plain : plain.slice(0, Math.max(0, hint - 1));
}

/** Names that stand there already, as they are written. The later column would hide the earlier one. */
export function repeatedColumns(columns: readonly string[], nameOf: (column: string) => string): string[] {
  const names = new Set<string>();
  return columns.filter((column) => {
    const name = nameOf(column);
    const isRepeated = column !== "" && names.has(name);
    names.add(name);
    return isRepeated;
  });
}

/** As text again, always in the same form, whatever the file looked like. */
export function matrixToString(rows: readonly string[][]): string {
  const quoted = (cell: string) => {
    // Most cells of a roster: it has columns for many teachers.
    if (!cell) return '""';
    return `"${cell.replaceAll('"', '""')}"`;
  };
  return rows.map((cells) => `${cells.map(quoted).join(",")}\n`).join("");
}
