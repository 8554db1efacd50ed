import { createHash } from "node:crypto";
import type { BulkUpdateModelType } from "../../../src/core/records/bulk_update";
import {
  CsvError,
  readCsv,
  separatorOf,
  UnreadableFile,
  type CsvRow,
} from "../../../src/core/shared/csv/read_csv";
import { csvLine, withoutFormulaMark } from "../../files/csv";
import { ARCHIVED, HOW_TO_BRING_BACK, KIVORA_ID } from "./columns";
import { FileRow, flagText, tidyCell, type Cells } from "./file_row";
import { MODELS } from "./models";
import type { SchoolWork } from "./models/model";

/**
 * What a preview has shown, by the number of the row: for each column that changes, a mark of what stood there. Nobody
 * has agreed to more.
 */
export type SeenChanges = Partial<Record<number, Record<string, string>>>;

/** No column is called that. */
const NAMESAKES = "";
/** Rows above the names of the columns. */
const LONGEST_TITLE = 10;
/** With commas: "1,5" and "2,4,6", but not the end of "person.12,4711". */
const NUMBERS = /(?<![\w.])[\d.]+(?:,\d+)+/g;
const ONCE_MORE = "Please upload the file again.";

/** The records that a file is about. */
export interface FileSubject {
  /** For messages, and the beginning of its ids. */
  noun: string;
  idKind: string;
  /** The first says which record a row is about. */
  columns: readonly string[];
  /** As a `Model` has it. */
  listColumn?: string;
  cells: (id: string, isNamed?: boolean) => Cells | undefined;
  judge: (row: FileRow) => void;
  /** Whom a row without an ID means, who is there already. */
  find?: (cells: Cells) => string | undefined;
  /** Those that are called the same: a new record may be one of them, once more. */
  namesakes?: (row: FileRow) => string[];
}

interface ComparedFile {
  /** New records get their ids from it. */
  id: string;
  text: string;
  /** Once somebody has agreed to the preview. Nothing else counts then. */
  seen?: SeenChanges;
}

/** Compares a file with the school. */
export function compareFile(
  school: SchoolWork,
  type: BulkUpdateModelType,
  file: ComparedFile,
): Generator<FileRow> {
  const model = MODELS[type];
  const subject: FileSubject = {
    noun: `${model.noun} of your school`,
    idKind: model.idKind,
    columns: [KIVORA_ID, ...model.columns],
    listColumn: model.listColumn,
    cells: (id, isNamed) => model.cells(school, id, isNamed),
    judge: (row) => model.judge(school, row),
    find: (cells) => model.find?.(school, cells),
    namesakes: (row) => model.namesakes?.(school, row) ?? [],
  };
  return compareRows(subject, file);
}

/** Row by row. Each row is judged by what the earlier ones have changed, if they were applied; nothing here writes. */
export function* compareRows(
  {
    noun,
    idKind,
    columns: known,
    listColumn,
    cells: cellsOf,
    judge,
    find,
    namesakes = () => [],
  }: FileSubject,
  { id: fileId, text: saved, seen }: ComparedFile,
): Generator<FileRow> {
  const [idColumn = ""] = known;
  const text = joinedLines(saved, known);
  const header = findHeader(text, known);
  if (!header) throw new UnreadableFile("It is empty.");
  const columns = header.cells.map((name) => columnCalled(known, name));
  const named = columns.filter((column) => column !== undefined);
  const repeated = named.find((column, index) => named.indexOf(column) !== index);
  if (repeated) throw new UnreadableFile(`The column "${repeated}" appears more than once.`);
  if (!named.some((column) => column !== idColumn)) {
    throw new UnreadableFile("Its first row doesn't name the columns.");
  }
  const texts = new Map<string, Map<string, string>>();
  const file = {
    claims: new Map<string, number>(),
    textOf(id: string, column: string) {
      if (!texts.has(column)) texts.set(column, new Map(textsIn(text, columns, [idColumn, column], seen)));
      return texts.get(column)!.get(id);
    },
  };
  const valuesOf = (cells: string[]) => {
    const values: Record<string, string> = {};
    for (const [index, column] of columns.entries()) {
      const cell = cells[index];
      if (column && cell !== undefined) values[column] = tidyCell(withoutFormulaMark(cell));
    }
    return values;
  };
  const hasMore = (cells: string[]) => cells.slice(columns.length).some((cell) => cell.trim());
  function* newRows(): Generator<[row: number, values: Record<string, string>]> {
    for (const { row, cells } of readRows(text)) {
      const values = valuesOf(cells);
      if (row > header!.row && !values[idColumn] && !hasMore(cells)) yield [row, values];
    }
  }
  const lists = new Map(listColumn ? joinedLists(newRows(), listColumn) : []);
  /** The records of the rows so far. */
  const own = new Set<string>();
  const top = new FileRow(header.row, "", undefined, {}, file);
  for (const [index, name] of header.cells.entries()) {
    if (!columns[index] && name.trim()) top.warn(name.trim(), "Unknown column.", "It changes nothing.");
  }
  if (top.warnings.length) yield top;

  for (const { row, cells } of readRows(text)) {
    if (row <= header.row || cells.every((cell) => !cell.trim()) || (seen && !seen[row])) continue;
    const values = valuesOf(cells);
    const list = lists.get(row);
    if (list?.length === 0) continue;
    if (list) values[listColumn!] = tidyCell(list.join("\n"));
    const newId = idOfNew(idKind, fileId, row);
    // An import that broke off has added it.
    const isAdded = !values[idColumn] && cellsOf(newId) !== undefined;
    const foundId = values[idColumn] || isAdded ? undefined : find?.(values);
    // A list from elsewhere names whom the school has now: who is in its archive comes back, and who has only come back with a
    // class stays when that ends. One of numbers and addresses alone says nothing about that.
    const isNamed = Boolean(foundId && values["First Name"] && !values[ARCHIVED]);
    if (isNamed) values[ARCHIVED] = flagText(false);
    const givenId = values[idColumn] || foundId;
    const id = givenId || newId;
    const before = cellsOf(id, isNamed);
    own.add(id);
    if (isAdded) continue;
    if (before && seen) keepOnly(values, Object.keys(seen[row]!));
    const fileRow = new FileRow(row, id, before, values, file);
    if (hasMore(cells)) {
      fileRow.refuse(
        "",
        "This row has more cells than the first one. Does a name with a comma lack its quotes?",
      );
    } else if (givenId && !before) {
      fileRow.refuse(idColumn, `No ${noun} has this ID.`);
    } else {
      if (givenId) fileRow.claim(idColumn, givenId);
      if (!fileRow.errors.length) judge(fileRow);
      if (!before && !fileRow.errors.length) {
        const others = namesakes(fileRow).filter((other) => !own.has(other));
        fileRow.namesakes = others.length;
        if (others.length) {
          const other = idKind === "person" ? "somebody else" : "another one";
          const areArchived = others.every((one) => cellsOf(one)?.[ARCHIVED] === flagText(true));
          const message = areArchived
            ? `${fileRow.name} is archived at your school. ${HOW_TO_BRING_BACK}`
            : `${fileRow.name} is at your school already. Check that this is ${other}.`;
          fileRow.warn("", "Same name.", message);
        }
        // A colleague may have imported the same file.
        if (seen && fileRow.namesakes > Number(seen[row]![NAMESAKES] ?? 0)) {
          fileRow.refuse("", `Somebody else has added ${fileRow.name} since the preview. ${ONCE_MORE}`);
        }
      }
      // What an import has written before it broke off is no change any more. An address may have gone to an earlier row.
      const isOther = ([column, mark]: [string, string]) =>
        seen![row]![column] !== mark && (column !== "Email" || before![column]);
      if (seen && before && Object.entries(marksOf(fileRow)).some(isOther)) {
        fileRow.refuse("", `Somebody else has changed this since the preview. ${ONCE_MORE}`);
      }
    }
    yield fileRow;
  }
}

/** What the rows of a new record list together, with the first of them. The others get an empty list. */
function* joinedLists(
  rows: Iterable<[row: number, values: Record<string, string>]>,
  listColumn: string,
): Generator<[row: number, listed: string[]]> {
  const lists = new Map<string, string[]>();
  for (const [row, { [listColumn]: listed = "", ...others }] of rows) {
    const record = JSON.stringify(others).toLowerCase();
    const list = lists.get(record);
    if (list) list.push(listed);
    else lists.set(record, [listed]);
    yield [row, list ? [] : lists.get(record)!];
  }
}

/** Of a row that changes something, as the preview keeps them. A new record has only the number of its namesakes. */
export function marksOf({ before, updates, namesakes }: FileRow): Record<string, string> {
  if (!before) return namesakes ? { [NAMESAKES]: String(namesakes) } : {};
  return Object.fromEntries(
    updates.map(({ field = "" }) => [field, hashOf(before[field] ?? "").slice(0, 8)]),
  );
}

function hashOf(text: string): string {
  return createHash("sha256").update(text).digest("hex");
}

/** By the record's id, of the rows that count. */
function* textsIn(
  text: string,
  columns: readonly (string | undefined)[],
  [idColumn, column]: [string, string],
  seen: SeenChanges | undefined,
): Generator<[id: string, text: string]> {
  const [idPlace, place] = [columns.indexOf(idColumn), columns.indexOf(column)];
  for (const { row, cells } of readRows(text)) {
    const [id, cell] = [cells[idPlace]?.trim(), cells[place]];
    if (id && cell !== undefined && (!seen || seen[row]?.[column] !== undefined)) {
      yield [id, tidyCell(withoutFormulaMark(cell))];
    }
  }
}

/** A column left out changes nothing. */
function keepOnly(values: Record<string, string>, columns: string[]): void {
  for (const column of Object.keys(values)) if (!columns.includes(column)) delete values[column];
}

/** Ends with an `UnreadableFile` where the file breaks off. */
export function* readRows(text: string, separator = separatorOf(text)): Generator<CsvRow> {
  try {
    yield* readCsv(text, separator);
  } catch (error) {
    if (!(error instanceof CsvError)) throw error;
    throw new UnreadableFile(`Row ${error.row}, column ${error.column}: a quotation mark stands alone.`);
  }
}

/**
 * A spreadsheet that parts cells by semicolons takes a line with commas for one cell, tears it where a list has semicolons,
 * and saves all others as long: "Kivora ID,Students;;;". Joined again, the lines are as they were. What people enter below
 * them has cells of its own: "Ada;Ito".
 */
function joinedLines(text: string, known: readonly string[]): string {
  const [names = ""] = /^[^;\r\n]*(?=;+(?:[\r\n]|$))/.exec(text) ?? [];
  // A title may have commas, too.
  if (!names.includes(",") || !names.split(",").every((name) => known.includes(name))) return text;
  const lines: string[] = [];
  /** A line ended within quotation marks: its cell goes on in the next one. */
  let isOpen = false;
  for (const { row, cells } of readRows(text, ";")) {
    const filled = cells.slice(0, cells.findLastIndex(Boolean) + 1);
    const line = filled.join(";");
    // "Garcia, Ana" and "1,5 Liter" are cells, "person.ana,Ana" begins a line.
    const isTorn = isOpen || /,(?! )/.test(cells[0]!.replaceAll(NUMBERS, ""));
    if (isTorn && line.split('"').length % 2 === 0) isOpen = !isOpen;
    lines[row - 1] = isTorn ? line : csvLine(filled).trimEnd();
  }
  return lines.join("\n");
}

/** Of several columns the one that the file names. */
export function columnIn(text: string, columns: readonly string[]): string | undefined {
  const header = findHeader(text, columns);
  return header?.cells.map((name) => columnCalled(columns, name)).find(Boolean);
}

/** The row that names the columns: sheets often begin with a title. The first one where none does. */
function findHeader(text: string, known: readonly string[]): CsvRow | undefined {
  let first: CsvRow | undefined;
  for (const row of readRows(text)) {
    first ??= row;
    if (row.cells.some((name) => columnCalled(known, name))) return row;
    if (row.row > LONGEST_TITLE) break;
  }
  return first;
}

function columnCalled(columns: readonly string[], typed: string): string | undefined {
  const plain = (name: string) => name.toLowerCase().replaceAll(/\s+/g, " ").trim();
  return columns.find((column) => plain(column) === plain(typed));
}

/** The same for the same row, however often a file is read; nobody can guess it before. */
function idOfNew(kind: string, fileId: string, row: number): string {
  return `${kind}.${hashOf(`${fileId} ${row}`).slice(0, 32)}`;
}
