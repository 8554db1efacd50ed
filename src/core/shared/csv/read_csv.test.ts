import { expect, test } from "vitest";
import { decodeCsv, readCsv, separatorOf } from "./read_csv";

const rows = (text: string) => [...readCsv(text, separatorOf(text))].map(({ row, cells }) => [row, ...cells]);

test.each([
  ["line ends of all systems", "a,b\r\n1,2\r3,4\n5,6", [1, 2, 3, 4]],
  ["blank lines, which keep their number", "a,b\n\n\r\n1,2\n", [1, 4]],
  ["semicolons, also where a name has a comma", 'a;b\n"Baker, Chloe";2\n', [1, 2]],
  ["tabs", "a\tb\n1\t2", [1, 2]],
  ["line breaks and quotes in a cell", 'a,b\n"one\r\n""two""",2\n3,\n', [1, 2, 3]],
])("reads %s", (_, text, numbers) => {
  const read = rows(text);
  expect(read.map(([row]) => row)).toEqual(numbers);
  for (const cells of read) expect(cells).toHaveLength(3);
});

test("cells come as they were written", () => {
  expect(rows('"a ""b""", c,\n"",,"x\ny"')).toEqual([
    [1, 'a "b"', " c", ""],
    [2, "", "", "x\ny"],
  ]);
});

test.each([
  ['a,b\n1,two "2"', "CSVDataError: Illegal Quote [Row:2][Col:2]"],
  ['a,b\n"1" x,2', "CSVDataError: Illegal State [Row:2][Col:1]"],
  ['a,b\n\n1,"2\n3,4\n', "CSVDataError: Illegal Data [Row:3][Col:2]"],
])("%j can't be read", (text, message) => {
  expect(() => rows(text)).toThrow(message);
});

test.each([
  ["columns", ",".repeat(20_000)],
  ["rows", "\n".repeat(1_100_000)],
  ["letters", "a".repeat(40_000)],
  ["quotes", `"${'""'.repeat(40_000)}"`],
])("no spreadsheet has so many %s", (_, text) => {
  expect(() => rows(text)).toThrow("Illegal Data");
});

test("letters of every spreadsheet", () => {
  const text = "José O’Donoghue, 5 €";
  expect(decodeCsv(new TextEncoder().encode(`\uFEFF${text}`))).toBe(text);
  expect(decodeCsv(Buffer.from(`\uFEFF${text}`, "utf16le"))).toBe(text);
  expect(decodeCsv(Buffer.from(`\uFEFF${text}`, "utf16le").swap16())).toBe(text);
  expect(decodeCsv(Buffer.from("Jos\xe9 O\x92Donoghue, 5 \x80", "latin1"))).toBe(text);
  expect(decodeCsv(Buffer.from("Jos\x8e O\xd5Donoghue, 5 \xdb", "latin1"))).toBe(text);
  // "ليلى", with the letters of Arabic Windows.
  expect(() => decodeCsv(Buffer.from("\xe1\xed\xe1\xec", "latin1"))).toThrow("CSV UTF-8");
});
