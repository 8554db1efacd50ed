/*
 * Takes cells through csvLine and back through withoutFormulaMark, then reads a file name out of a
 * reply's header.
 */
import { expect, test } from "vitest";
import { csvLine, csvReply, withoutFormulaMark } from "./csv";

test.each([
  ["=1+1", "'=1+1"],
  ["Rosa;=cmd|' /C calc'!A0", "Rosa;'=cmd|' /C calc'!A0"],
  ["Rosa\n@SUM(A1)", '"Rosa\n\'@SUM(A1)"'],
  ['Rosa;"=1+1;x', '"Rosa;""\'=1+1;x"'],
  ["Lee-Ann; O'Neill + Sons", "Lee-Ann; O'Neill + Sons"],
])("%j is no formula, wherever a spreadsheet parts its cells, and comes back as it was", (cell, text) => {
  expect(csvLine([cell])).toBe(`${text}\r\n`);
  // The quoting has to be undone first, as a reader of CSV would.
  expect(withoutFormulaMark(text.replaceAll(/^"|"$/g, "").replaceAll('""', '"'))).toBe(cell);
});

test("a class with an apostrophe in its name has its file named after it", async () => {
  const reply = csvReply("Ada’s and Noor's class", (async function* () {})());
  // An apostrophe left unencoded would clash with the two that end the charset prefix.
  const [, name] = reply.headers.get("content-disposition")!.split("UTF-8''");
  expect([name!.includes("'"), decodeURIComponent(name!)]).toEqual([false, "Ada’s and Noor's class.csv"]);
});
