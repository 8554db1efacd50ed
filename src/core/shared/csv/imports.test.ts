/*
 * Runs whole files through the roster and skills imports and compares the messages that people
 * would get. Text becomes rows through importRows, then opening either gives errors for the file
 * as a whole or a table, whose rows are checked one by one. Further tests cover the choice of the
 * student's identifier, the form in which files are sent, and the spreadsheet templates, which
 * must name the same columns as the code.
 */
import { readFileSync } from "node:fs";
import { strFromU8, unzipSync } from "fflate";
import { expect, test } from "vitest";
import { findColumnHeaders, importRows, matrixToString } from "./import_table";
import { openRoster, ROSTER_COLUMNS, rosterFaults } from "./roster";
import { openSkills, SKILL_COLUMNS, skillFaults } from "./skills";

const HEADER = "Teacher Email,Teacher First Name,Teacher Last Name,Class Name,Student Name,Student ID";
/**
 * The first four cells of a row; a test adds the student's name and ID to fit the header.
 */
const ANA = "ana@school.test,Ana,Lee,Room 1";

/**
 * A file that can't be opened has only its own errors; the rows are looked at once there is a
 * table.
 */
function rosterErrors(text: string): string[] {
  const opened = openRoster([...importRows(text)]);
  return opened.table ? [...rosterFaults(opened.table)].flat() : opened.errors;
}

/**
 * The grade levels are handed in. Case doesn't matter, as "pre-k" passes for "Pre-K", and "All"
 * passes without being in the list.
 */
function skillErrors(text: string): string[] {
  const opened = openSkills([...importRows(text)]);
  return opened.table ? [...skillFaults(opened.table, ["Pre-K", "K", "1", "other"])].flat() : opened.errors;
}

/** The first words of a message say enough. */
const begun = (errors: string[], beginnings: string[]) =>
  errors.map((error, index) => error.slice(0, beginnings[index]?.length));

// Row numbers in messages count from the header, which is row 1: the second student stands in row
// 3. An ID column with a blank before it isn't recognised, since identifierIn doesn't trim names,
// while the search for required columns does.
test.each<[string, string, string[]]>([
  ["a good file below a title", `Our school\n\n${HEADER}\n${ANA},Tom Ash,1\n`, []],
  ["a column name in two lines", `${HEADER.replace("Class Name", '"Class\nName"')}\n${ANA},Tom Ash,1`, []],
  ["semicolons", `${HEADER}\n${ANA},Tom Ash,1`.replaceAll(",", ";"), []],
  [
    "hints in column names",
    `${HEADER.replace("Student Name", "Student Name (First Last)")}\n${ANA},Tom,1`,
    ['The column: "Student Name (First Last)" is not a valid column name.'],
  ],
  [
    "no ID",
    `${HEADER.replace("Student ID", "Grade Level")}\n`,
    ["You must use Kivora's roster import template."],
  ],
  [
    "an ID column with a blank before it",
    `${HEADER.replace("Student ID", " Student ID")}\n`,
    ["You must use"],
  ],
  [
    "a column that is missing",
    `${HEADER.replace("Class Name", "Class")}\n`,
    ["Missing required fields: Class name"],
  ],
  ["a column twice", `${HEADER},student id\n`, ['Error: Column "student id"appears more than once.']],
  [
    "an unknown column, once",
    `${HEADER},Homeroom\n${ANA},Tom,1,a\n${ANA},Ida,2,b`,
    ['The column: "Homeroom"'],
  ],
  ["a blank row", `${HEADER}\n,,,,,\n${ANA},Tom,1`, []],
  ["a missing cell", `${HEADER}\n${ANA},Tom,1\n${ANA},Ida`, ["Required field Student ID missing for row 3."]],
  [
    "addresses",
    `${HEADER},Co-Teacher 1 Email\nana,Ana,Lee,Room 1,Tom,1,bo@school`,
    ['Invalid Teacher Email: "ana" in row 2.', 'Invalid Co-Teacher 1 Email: "bo@school" in row 2.'],
  ],
  [
    "ways to sign in",
    `${HEADER},Sign In Mode\n${["Class code", "GOOGLE", " email ", "", "Clever"].map((mode) => `${ANA},Tom,1,${mode}`).join("\n")}`,
    ['Invalid Sign In Mode: "Clever" at row 6.'],
  ],
])("a roster with %s", (_, text, errors) => {
  // An error beyond the expected ones is kept whole by the cut, so one too many fails the test
  // like one too few.
  expect(begun(rosterErrors(text), errors)).toEqual(errors);
});

// Codes that differ only in case count as duplicates, and each message names the forms met up to
// its row.
test.each<[string, string, string[]]>([
  ["good rows", "Quick Code (unique),Grade Level\nA,pre-k\nB,All\nC,Other\n,\n", []],
  [
    "one code in several forms",
    "Quick Code,Grade Level\nABC,K\nabc,K\nAbc,K",
    [
      "Error: Duplicate Quick Codes: 'ABC and abc' - Row 3",
      "Error: Duplicate Quick Codes: 'ABC, Abc, and abc' - Row 4",
    ],
  ],
  ["one code twice", "Quick Code,Grade Level\nABC,K\nABC,K", ["Error: Duplicate Quick Code: 'ABC' - Row 3"]],
  [
    "only a name",
    "Name,Quick Code,Grade Level\nReads,,",
    [
      "Error: Missing Quick Code - Row 2",
      "Error: Missing Grade Level - Row 2",
      "Grade level of  not recognized in Row 2.",
    ],
  ],
  [
    "an unknown column",
    "Quick Code,Grade Level,Notes\nA,13,x",
    ['Error: Invalid Column Name: "Notes".', "Grade level of 13 not recognized in Row 2."],
  ],
])("skills with %s", (_, text, errors) => {
  expect(begun(skillErrors(text), errors)).toEqual(errors);
});

test("a file without the columns of skills is told what they are", () => {
  // Only the number of messages is checked. For such a header findColumnHeaders names no column
  // that is lacking: one of two is absent, and 1 isn't below 2 - 1.
  expect(skillErrors("Name,Quick Code\nReads,A")).toHaveLength(8);
});

test("the ID wins over the address, wherever it stands", () => {
  // The address is put in the first column and the ID stays last, so that order alone would choose
  // wrongly.
  const columns = [...HEADER.split(",").toSpliced(0, 0, "Student Email")];
  expect(findColumnHeaders([columns], "school")).toEqual({ row: 0, studentIdField: "student_id" });
});

test("files are sent in one form", () => {
  // Semicolons become commas, the two line ends within a cell become one, and nothing after the
  // last semicolon still makes an empty cell.
  const rows = [...importRows('a;"say ""hi"""\r\n"one\r\n\r\ntwo";')];
  expect(matrixToString(rows)).toBe('"a","say ""hi"""\n"one\ntwo",""\n');
});

test("the templates have the columns that the imports know", () => {
  const columnsOf = (name: string) => {
    // An .xlsx file is a zip archive. The path is relative to the directory in which the tests
    // run.
    const parts = unzipSync(readFileSync(`public/static/kv/xls/${name}.xlsx`));
    const sheet = strFromU8(parts["xl/worksheets/sheet1.xml"]!);
    // Reads texts that stand in the sheet itself; a template saved with shared strings would keep
    // them in another part of the archive and yield none here.
    return Array.from(sheet.matchAll(/<t>([^<]*)<\/t>/g), ([, text]) => text!);
  };
  const names = (columns: string[]) => columns.map((column) => column.toLowerCase().replaceAll(" ", "_"));
  expect(names(columnsOf("roster_template"))).toEqual(ROSTER_COLUMNS);
  expect(openRoster([columnsOf("roster_template")]).errors).toBeUndefined();
  // The order of the columns counts too.
  expect(names(columnsOf("skills_template"))).toEqual(SKILL_COLUMNS);
});
