/**
 * One line of a table for spreadsheets. Families and students choose their names themselves: what begins like a
 * formula gets an apostrophe, or the spreadsheet of whoever opens the table would run it.
 */
export function csvLine(cells: string[]): string {
  const quoted = cells.map((cell) => {
    const text = /^[=+\-@\t\r\n]/.test(cell) ? `'${cell}` : cell;
    return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
  });
  return `${quoted.join(",")}\r\n`;
}

/** A cell that comes back as people see it. */
export function withoutFormulaMark(cell: string): string {
  return /^'[=+\-@\t\r\n]/.test(cell) ? cell.slice(1) : cell;
}
