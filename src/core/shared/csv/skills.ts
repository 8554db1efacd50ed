/*
 * Checks a list of skills in two steps. `openSkills` finds the column names and gives either
 * errors about the whole file or a table of tidied rows. `skillFaults` goes through that table in
 * order and yields one list of messages per row, remembering the quick codes of earlier rows, so
 * that a repeated code is told where it comes again and not where it stood first.
 */
import {
  findColumnHeaders,
  normalizeFieldName,
  repeatedColumns,
  type ImportTable,
  type OpenedTable,
} from "./import_table";

/** Files with the skills of a school. */

export const SKILL_COLUMNS: readonly string[] = [
  ...["name", "quick_code", "grade_level", "subject", "category", "description"],
];

export function openSkills(rows: string[][]): OpenedTable {
  // Done before the search, so that a heading broken into "Grade" and "Level" on two lines is
  // looked up as "Grade Level". The table keeps these tidied cells, too.
  const tidy = rows.map((cells) => cells.map((cell) => cell.replaceAll("\n", " ")));
  const { row } = findColumnHeaders(tidy, "skills");
  if (row === null) {
    return {
      errors: [
        "Cannot find row with required column headers.",
        "Row 1 of your spreadsheet should have the following column values:",
        "Name",
        "Quick Code (Quick Code is required and must be unique)",
        "Grade Level (Use 'All' if Skill applies to multiple grade levels)",
        "Subject",
        "Category",
        "Description",
      ],
    };
  }
  const columns = tidy[row]!;
  // Compared by the same key as in `skillFaults`. Two columns for the quick code would send two
  // cells of one row through `repeatedCode`.
  const repeated = repeatedColumns(columns, normalizeFieldName);
  if (repeated.length) {
    return { errors: repeated.map((column) => `Error: Column "${column}" appears more than once.`) };
  }
  return { table: { columns, rows: tidy.slice(row + 1) } };
}

/** What is wrong with each row. `gradeLevels` are those that classes have. */
export function* skillFaults(
  { columns, rows }: ImportTable,
  gradeLevels: readonly string[],
): Generator<string[]> {
  const grades = new Set([...gradeLevels, "All"].map((grade) => grade.toLowerCase()));
  /** By the code in small letters: the ways in which it was written so far. */
  const codes = new Map<string, Set<string>>();
  for (const [index, cells] of rows.entries()) {
    const row = index + 2;
    const faults: string[] = [];
    // Faults that count only if the row has something in it. Those in `faults` are told for a
    // blank row, too, or a wrong column name would be lost when the first row is blank.
    const ofRow: string[] = [];
    let isBlank = true;
    for (const [place, name] of columns.entries()) {
      // What stands below no name is ignored, and doesn't keep a row from being blank.
      if (!name) continue;
      const key = normalizeFieldName(name);
      const cell = cells[place]?.trim() ?? "";
      isBlank &&= !cell;
      if (!index && cells[place] !== undefined && !SKILL_COLUMNS.includes(key)) {
        faults.push(
          `Error: Invalid Column Name: "${name}". Valid headerfields are name, quick code, grade level, subject, category, and description.`,
        );
      }
      if (key === "quick_code") {
        if (!cell) ofRow.push(`Error: Missing Quick Code - Row ${row}`);
        else faults.push(...repeatedCode(codes, cell, row));
      }
      if (key === "grade_level") {
        if (!cell) ofRow.push(`Error: Missing Grade Level - Row ${row}`);
        if (!grades.has(cell.toLowerCase())) {
          ofRow.push(
            `Grade level of ${cell} not recognized in Row ${row}. Please use Pre-K, K, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, other, or All.`,
          );
        }
      }
    }
    yield isBlank ? faults : [...faults, ...ofRow];
  }
}

/**
 * Compares without regard to capitals, but shows each spelling. After "ab1" in row 2, "AB1" in row
 * 3 gives "Duplicate Quick Codes: 'AB1 and ab1' - Row 3". A second "ab1" adds nothing to the set,
 * so one form is left and the message is in the singular.
 */
function repeatedCode(codes: Map<string, Set<string>>, code: string, row: number): string[] {
  const earlier = codes.get(code.toLowerCase());
  if (!earlier) {
    codes.set(code.toLowerCase(), new Set([code]));
    return [];
  }
  earlier.add(code);
  const forms = [...earlier].sort();
  const last = forms.pop()!;
  if (!forms.length) return [`Error: Duplicate Quick Code: '${last}' - Row ${row}`];
  const list = forms.length === 1 ? `${forms[0]} and ${last}` : `${forms.join(", ")}, and ${last}`;
  return [`Error: Duplicate Quick Codes: '${list}' - Row ${row}`];
}
