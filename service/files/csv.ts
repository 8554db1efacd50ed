import { Readable } from "node:stream";
import { savedAs } from "./saved_as";

/**
 * Where a spreadsheet could see a formula: it may part cells by semicolons or tabs, whatever stands around them, and takes
 * the quotation marks away with which such a cell begins.
 */
const FORMULA = /^(?=[\t\r\n])|((?:^|[;\t\r\n])"*)(?=[=+\-@])/g;
const MARKED_FORMULA = /^'(?=[\t\r\n])|((?:^|[;\t\r\n])"*)'(?=[=+\-@])/g;

/**
 * One line of a table for spreadsheets. Families and students choose their names themselves: what begins like a
 * formula gets an apostrophe, or the spreadsheet of whoever opens the table would run it.
 */
export function csvLine(cells: string[]): string {
  const quoted = cells.map((cell) => {
    const text = cell.replaceAll(FORMULA, "$1'");
    return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
  });
  return `${quoted.join(",")}\r\n`;
}

/** A cell that comes back as people see it. */
export function withoutFormulaMark(cell: string): string {
  return cell.replaceAll(MARKED_FORMULA, "$1");
}

/** A table that the browser saves while it is made, and that nobody keeps in between. */
export function csvReply(name: string, lines: AsyncIterable<string>): Response {
  return new Response(Readable.toWeb(Readable.from(lines)) as ReadableStream, {
    headers: {
      "cache-control": "no-store",
      "content-type": "text/csv; charset=utf-8",
      "content-disposition": savedAs(`${name}.csv`),
      "x-content-type-options": "nosniff",
    },
  });
}
