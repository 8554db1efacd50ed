import type { BulkUpdateDetail } from "../../../src/core/records/bulk_update";
import { hasLostZeros } from "../known_students";
import { ARCHIVED } from "./columns";

/** What stands in a row, by column. */
export type Cells = Readonly<Record<string, string>>;

/** Spreadsheets translate the words. */
const FLAGS: Record<string, boolean> = {
  true: true,
  yes: true,
  "1": true,
  wahr: true,
  vrai: true,
  verdadero: true,
  vero: true,
  waar: true,
  false: false,
  no: false,
  "0": false,
  falsch: false,
  faux: false,
  falso: false,
  onwaar: false,
};

/** Long texts would hide the other changes. */
const LONGEST_SHOWN = 200;

export function flagText(isSet: boolean): string {
  return isSet ? "TRUE" : "FALSE";
}

/** Cells as they are compared: spreadsheets change line ends, and blanks at the edge mean nothing. */
export function tidyCell(text: string): string {
  return text.replaceAll(/\r\n?/g, "\n").trim();
}

/** What a spreadsheet loses by itself when it opens and saves a file is no change. */
function isOnlyDamaged(before: string, text: string): boolean {
  if (hasLostZeros(before, text)) return true;
  // Under Windows it knows only western letters: "Yılmaz" comes back as "Y?lmaz".
  return (
    text.includes("?") &&
    text.length === before.length &&
    before.split("").every((letter, at) => letter === text[at] || (letter > "\xff" && text[at] === "?"))
  );
}

/** What the rows of a file know of each other. */
interface WholeFile {
  /** What earlier rows hold for themselves, with the number of the row. */
  claims: Map<string, number>;
  /** What the file says of a record. */
  textOf(id: string, column: string): string | undefined;
}

/** A row of an uploaded file beside the record that it is about. Models note here what it changes, and what is wrong. */
export class FileRow {
  readonly errors: BulkUpdateDetail[] = [];
  readonly warnings: BulkUpdateDetail[] = [];
  readonly updates: BulkUpdateDetail[] = [];
  /** What can't be done of a row whose rest is. */
  readonly leftOut: string[] = [];
  /** What the preview calls the record: a row that gives it another name is found by the present one. */
  name = "";
  /** How many others are called the same, where the row adds a record. */
  namesakes = 0;
  /** The people whom it brings into a class or takes out of one. */
  readonly reassigned = { teachers: new Set<string>(), students: new Set<string>() };
  /** Classes that an administrator has taken over, as nobody else was left to teach them. */
  readonly takenOver: string[] = [];
  /** Writes what the row says. */
  apply = (): void => {};
  /** Writes what has to be where the row can't be imported: others may have what it was to give up. */
  giveUp = (): void => {};

  constructor(
    readonly row: number,
    /** Of the record. A new one has it from its place in the file, so that a second try finds what the first has added. */
    readonly id: string,
    /** Nothing for a new record. */
    readonly before: Cells | undefined,
    private readonly cells: Cells,
    private readonly file: WholeFile,
  ) {}

  get outcome(): "created" | "deleted" | "updated" | undefined {
    if (!this.updates.length) return undefined;
    if (!this.before) return "created";
    return this.updates.some(({ message }) => message === ARCHIVED) ? "deleted" : "updated";
  }

  refuse(field: string, message: string): void {
    this.errors.push({ row: this.row, field, message });
  }

  warn(field: string, warning_message: string, message: string): void {
    this.warnings.push({ row: this.row, field, warning_message, message });
  }

  leaveOut(field: string, message: string): void {
    this.warn(field, "Left out.", message);
    this.leftOut.push(message);
  }

  note(field: string, message: string): void {
    this.updates.push({ row: this.row, field, message });
  }

  /** What will stand in the column. One that the file lacks stays as it is. */
  value(column: string): string {
    return this.#cell(column) ?? this.before?.[column] ?? "";
  }

  /** What stands there now. Of a new record, what will. */
  present(column: string): string {
    return this.before?.[column] ?? this.value(column);
  }

  hasColumn(column: string): boolean {
    return this.cells[column] !== undefined;
  }

  #cell(column: string): string | undefined {
    const text = this.cells[column];
    const before = tidyCell(this.before?.[column] ?? "");
    return text !== undefined && isOnlyDamaged(before, text) ? before : text;
  }

  /** The new text of a cell, or nothing where it stays as it was. */
  changed(column: string): string | undefined {
    const text = this.#cell(column);
    if (text === undefined || text === tidyCell(this.before?.[column] ?? "")) return undefined;
    // 123456789012 comes back as 1.23457E+11.
    if (/^\d([.,]\d+)?E\+\d+$/i.test(text)) {
      this.refuse(
        column,
        "Your spreadsheet has shortened this number. Make the column a text column, and enter it again.",
      );
      return undefined;
    }
    return text;
  }

  /** The same, told in the preview. */
  take(column: string): string | undefined {
    const text = this.changed(column);
    if (text === undefined || !this.before) return text;
    const shown = text.length > LONGEST_SHOWN ? `${text.slice(0, LONGEST_SHOWN)}…` : text;
    this.note(column, text ? `${column} changed to ${shown}` : `${column} removed`);
    return text;
  }

  /** The new choice in a column of TRUE and FALSE. An empty cell says nothing. */
  changedFlag(column: string): boolean | undefined {
    const text = this.cells[column]?.toLowerCase();
    if (!text) return undefined;
    if (!Object.hasOwn(FLAGS, text)) {
      this.refuse(column, "Please write TRUE or FALSE.");
      return undefined;
    }
    return flagText(FLAGS[text]!) === (this.before?.[column] ?? "FALSE") ? undefined : FLAGS[text];
  }

  /** For existing records: what is new can't be archived yet. */
  takeArchived(): boolean | undefined {
    const isArchived = this.before && this.changedFlag(ARCHIVED);
    if (isArchived !== undefined) this.note(ARCHIVED, isArchived ? ARCHIVED : "No longer archived");
    return isArchived;
  }

  /** Whether another row gives that record something else there. */
  isGivenUp(column: string, text: string, id: string): boolean {
    const next = this.file.textOf(id, column);
    return next !== undefined && next.toLowerCase() !== text.toLowerCase() && !isOnlyDamaged(text, next);
  }

  /** Whether another row archives that record. */
  isArchivedToo(id: string): boolean {
    return FLAGS[this.file.textOf(id, ARCHIVED)?.toLowerCase() ?? ""] === true;
  }

  /** No other row of the file may have the same there. */
  claim(column: string, text: string): void {
    const key = `${column} ${text.toLowerCase()}`;
    const { claims } = this.file;
    const earlier = claims.get(key);
    if (earlier === undefined) claims.set(key, this.row);
    else if (earlier !== this.row) this.refuse(column, `Row ${earlier} has the same.`);
  }
}
