import { readCsv } from "./csv/read_csv";
import { COMMA, isAddition, isNumbered, tidyName } from "./names";
import { folded } from "./search_text";

/** What schools call the columns with their students' names, as `folded` has it. */
const COLUMNS = {
  last: /^(last|family|sur) ?names?$|^last$|^(nach|familien)namen?$|apellido|^nom de famille$|^cognome$|^sobrenome$|^achternaam$|^e(ft|tt)erna[mv]n$|^(اللقب|اسم العايلة|姓)$/,
  first:
    /^(first|given|fore|middle) ?names?$|^first$|^vornamen?$|^prenoms?$|^voornaam$|^forna[mv]n$|^(الاسم الاول|名)$/,
  whole:
    /^((students?|pupils?|child|learner|full)('?s)? )?names?($|,| \()|^students?$|^(nom|nombres?|nome|naam|namn|navn)($|,| et | e )|^(الاسم|اسم الطالب|(学生)?姓名)$/,
};
/** "Student Last Name" */
const WHOSE =
  /^((students?|pupils?|child|learner|legal)('?s)? )+(?=(last|family|sur|first|given|fore|middle) ?name)/;
/** Rows above the names of the columns. */
const LONGEST_TITLE = 3;

const BULLET = /^ *([-–•*·☐☑✓]+ +|\p{N}+[.)] *(?=\p{L}))/u;
/** "3 B" is a class. */
const NUMBER = /^ *\p{N}+ +(?=\p{L}[\p{L}'’])/u;

/**
 * The students of a list that somebody has typed or pasted, each as `readName` takes them: one in a line, in the columns
 * of a spreadsheet, or all in one line. Numbers, addresses and the names of columns are nobody.
 */
export function readNames(text: string): string[] {
  const lines = withoutNumbers(
    text
      // Spreadsheets quote cells with several lines.
      .replace(/(?<=^|[\t,;\n])"(?:[^"]|"")*"(?=$|[\t,;\r\n])/g, (cell) => cell.replace(/[\r\n]+/g, " "))
      // Address books write them behind the names.
      .replace(/<[^<>]*@[^<>]*>|(?<=\p{L}) +\(?[^\s(),;]+@[^\s(),;]+\)?/gu, "")
      // "Name (Last, First)" is one column.
      .replace(/\([^()\n]*\)/g, (hint) => hint.replaceAll(",", " "))
      .split(/[\r\n]+/)
      // "Owls:" stands above a list.
      .filter((line) => /[^\s\p{P}]/u.test(line) && !/[:：]\s*$/.test(line)),
  );
  const separator =
    ["\t", ";", "；", "、", "，", "،"].find((sign) => lines.some((line) => line.includes(sign))) ?? ",";
  const rows = lines.map((line) => cellsOf(line, separator));
  const names =
    inOneLine(rows, separator) ??
    inColumns(rows, separator) ??
    // "Garcia, Ana" stays together.
    rows.map((cells) => namesAmong(cells).join(COMMA.test(separator) ? `${separator} ` : " "));
  return names.map(tidyName).filter(Boolean);
}

function cellsOf(line: string, separator: string): string[] {
  try {
    const [row] = readCsv(line, separator);
    return row!.cells.map((cell) => cell.trim());
  } catch {
    // The quotes belong to a name: Ana "Annie" Garcia.
    return line.split(separator).map((cell) => cell.trim());
  }
}

/** Some call their students "Student 7". */
function namesAmong(cells: string[]): string[] {
  const names = cells.filter((cell) => cell && !isNumbered(cell));
  return names.length ? names : cells.filter(Boolean);
}

function inOneLine([cells, other]: string[][], separator: string): string[] | undefined {
  if (!cells || other) return undefined;
  const names = namesAmong(cells);
  // A single comma or tab stands within a name.
  const people = names.filter((name) => !isAddition(name));
  return people.length > (/[;；、]/.test(separator) ? 1 : 2) ? names : undefined;
}

/** Of a list that names its columns, perhaps below a title. */
function inColumns(rows: string[][], separator: string): string[] | undefined {
  for (let title = 0; title <= LONGEST_TITLE; title++) {
    const names = belowHeader(rows.slice(title), separator);
    if (names) return names;
  }
  return undefined;
}

function belowHeader([header = [], ...rows]: string[][], separator: string): string[] | undefined {
  const kinds = header.map((cell) => {
    const name = folded(cell).replace(WHOSE, "");
    return Object.values(COLUMNS).findIndex((names) => names.test(name));
  });
  const placesOf = (kind: number) => kinds.flatMap((own, place) => (own === kind ? place : []));
  const [last, first, whole] = [placesOf(0), placesOf(1), placesOf(2).slice(0, 1)] as const;
  const [named, other] = header.filter((_, place) => kinds[place]! >= 0);
  if (!rows.length || !named) return undefined;
  // "Last, Ana" may be somebody, and "Student, Ana".
  const surnames = COMMA.test(separator) ? /^(last|first|students?)$/i : /^(last|first)$/i;
  if (header.length > 1 && !other && surnames.test(named)) return undefined;
  if (header.length === 1) return rows.map((cells) => cells.join(", "));
  // "Name" is the surname beside "Vorname", and the first name beside "Apellidos".
  const columns =
    last.length || first.length ? [last.length ? last : whole, first.length ? first : whole] : [whole];
  return rows.map((cells) =>
    columns
      .map((places) => places.flatMap((place) => cells[place] || []).join(" "))
      .filter(Boolean)
      .join(", "),
  );
}

/** Those of the lines, that is. The first one may name the columns. */
function withoutNumbers(lines: string[]): string[] {
  const plain = lines.map((line) => line.replace(BULLET, ""));
  const areNumbered = plain.length > 1 && plain.slice(1).every((line) => NUMBER.test(line));
  return areNumbered ? plain.map((line) => line.replace(NUMBER, "")) : plain;
}
