/** The whole file is no use. The message says why. */
export class UnreadableFile extends Error {}

/** A row of a file, numbered as spreadsheets do: blank rows count, line breaks within a cell don't. */
export interface CsvRow {
  row: number;
  cells: string[];
}

/**
 * Why a file can't be read, and where: a quote in the middle of a cell, text behind a closing quote, or a quote that
 * nothing closes. A reader that guesses would put people's data into the wrong cells.
 */
export class CsvError extends Error {
  constructor(
    fault: "Illegal Quote" | "Illegal State" | "Illegal Data",
    readonly row: number,
    readonly column: number,
  ) {
    super(`CSVDataError: ${fault} [Row:${row}][Col:${column}]`);
  }
}

/** As much as spreadsheets hold. Files that go beyond it are made to keep others waiting. */
const MOST = { rows: 1_048_576, columns: 16_384, letters: 32_767, cells: 10_000_000 };

/** Row by row, so that a large file can be read with pauses. Blank rows are left out. */
export function* readCsv(text: string, separator = ","): Generator<CsvRow> {
  const plainCell = new RegExp(`[^${separator}\\r\\n]*`, "y");
  let at = 0;
  let cellsLeft = MOST.cells;
  for (let row = 1; at < text.length; row += 1) {
    if (row > MOST.rows) throw new CsvError("Illegal Data", row, 1);
    const cells: string[] = [];
    for (;;) {
      const column = cells.length + 1;
      if (column > MOST.columns || cellsLeft-- === 0) throw new CsvError("Illegal Data", row, column);
      if (text[at] === '"') {
        const end = closingQuote(text, at + 1);
        if (end < 0 || end - at > 2 * MOST.letters) throw new CsvError("Illegal Data", row, column);
        cells.push(text.slice(at + 1, end).replaceAll('""', '"'));
        at = end + 1;
        if (at < text.length && ![separator, "\r", "\n"].includes(text[at]!)) {
          throw new CsvError("Illegal State", row, column);
        }
      } else {
        plainCell.lastIndex = at;
        const cell = plainCell.exec(text)![0];
        if (cell.includes('"')) throw new CsvError("Illegal Quote", row, column);
        if (cell.length > MOST.letters) throw new CsvError("Illegal Data", row, column);
        cells.push(cell);
        at += cell.length;
      }
      if (text[at] !== separator) break;
      at += 1;
    }
    if (text[at] === "\r") at += 1;
    if (text[at] === "\n") at += 1;
    if (cells.length > 1 || cells[0]) yield { row, cells };
  }
}

/** Two quotes stand for one. */
function closingQuote(text: string, from: number): number {
  let at = text.indexOf('"', from);
  while (at >= 0 && text[at + 1] === '"') at = text.indexOf('"', at + 2);
  return at;
}

/** Where commas stand in numbers, spreadsheets separate cells by semicolons; some save tabs. */
export function separatorOf(text: string): string {
  const lines = text
    .slice(0, 100_000)
    .replaceAll(/"[^"]*"/g, "")
    .split(/[\r\n]+/);
  const header = lines.find((line) => /[,;\t]/.test(line)) ?? "";
  const count = (separator: string) => header.split(separator).length;
  return [",", ";", "\t"].reduce((best, other) => (count(other) > count(best) ? other : best));
}

/**
 * What Windows calls the characters from 80 to 9F, all others are Unicode's. Not every decoder of "windows-1252" knows
 * them.
 */
const WINDOWS_CHARACTERS = "€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8dŽ\x8f\x90‘’“”•–—˜™š›œ\x9džŸ";

/** What files from Macs look like when they are read as those of Windows, where nothing looks like it. */
const LETTERS_OF_MACS = anyOf(
  // No capital follows a small letter, and few signs stand within a word: JosŽ, MŸller, Gonz‡lez, S¿ren, Zo‘.
  /(?<=[a-z])[À-ÖØ-ÞŠŒŽŸ]|(?<=[A-Z])[ŠŒŽŸ](?=[a-z])/,
  /(?<=[A-Za-z])[ƒ‡ˆ‰˜\x81\x8d\x8f\x90\x9d]|[ƒ†\x81](?=[A-Za-z])/,
  /(?<=[A-Za-z])(?:[§¿¾™](?=[a-z])|[‹›](?=[eo])|‘(?=[lnst]))|(?<=[AEOaeou])[•”](?=[a-z])|(?<=[A-Z]o)‘/,
  // Jesœs and Bjšrn, but neither Cœur nor Miloš.
  /(?<=[A-Za-z])œ(?![dintu])|(?<=\b[A-Z][^\Waeiouyr]*)š(?=[^\Waeiouy])/,
  // Garc’a, Mu–oz and L—pez, but neither "Lee’s", "Dej’a", "qu’a" nor "Mon–Fri".
  /(?<=[A-Za-z][bcflmrt])’[ao]s?(?![a-z])|(?<=[A-Za-z][b-df-hj-np-tv-xz])’[a-z]*ez(?![a-z])|’az(?![a-z])/,
  /(?<=[A-Za-z][aeiou])–(?:[ao]s?|[eo]z)(?![a-z])|(?<=[A-Za-z])—(?:n|[a-z]+ez)(?![a-z])/,
  // M†LLER, PE„A, GARCêA, GONZçLEZ
  /(?<=[A-Z])(?:[€‚„¯®](?=[A-Z])|êA|îP|ç[LNR])/,
);
/** José, Ángel, JOSÉ */
const LETTERS_OF_WINDOWS = anyOf(
  /(?<=[a-z])[¹³ß-öø-ÿ]|(?<![a-z])[À-ÖØ-Þ](?=[a-z])/,
  // A Mac's "O’Brien" is "OÕBrien".
  /(?<=[A-Z])[À-ÖØ-Þ](?![A-Z]?[a-z])/,
  // O’Brien and De’Andre. A Mac's "í" stands there in "DíAZ" at most.
  /(?<=[A-Za-z])’(?=[A-Z][a-z])/,
);
/** How workbooks begin, new ones and old ones. */
const WORKBOOKS = ["PK\x03\x04", "\xd0\xcf\x11\xe0"];
const OTHER_LETTERS = [
  // No western word has so many accents: it is Arabic, Russian or Chinese. A Mac's line of dashes is "ÑÑÑÑ".
  /(?!(.)\1)[¡-ÿ]{4}/,
  // Miłosz, Dąbrowski and MIŁOSZ from Poland, but neither "m³", "x³y" nor "£5".
  /[A-Z][a-zà-ÿ]*[¹³][a-z]|[A-Z]£[A-Z]/,
  // Łukasz, Łucja, Paweł, Michał and Rafał have it at an end.
  /£uka|£ucj|(?:pawe|micha|rafa)[³£]/i,
];

/**
 * The text of a file as spreadsheets save it: in UTF-8, as "Unicode text", or with the letters of Windows or of Macs. Which
 * others it may have nobody can tell.
 */
export function decodeCsv(bytes: Uint8Array): string {
  if (WORKBOOKS.includes(String.fromCharCode(...bytes.subarray(0, 4)))) {
    throw new UnreadableFile('It is a workbook. Please save it as "CSV UTF-8", and choose that file.');
  }
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return new TextDecoder("utf-16le").decode(bytes);
  if (bytes[0] === 0xfe && bytes[1] === 0xff) return new TextDecoder("utf-16be").decode(bytes);
  try {
    return new TextDecoder("utf-8", { fatal: true }).decode(bytes);
  } catch {
    const letters = new Uint16Array(bytes);
    for (let place = 0; place < letters.length; place++) {
      const letter = letters[place]!;
      if (letter >= 0x80 && letter <= 0x9f) letters[place] = WINDOWS_CHARACTERS.charCodeAt(letter - 0x80);
    }
    const text = new TextDecoder("utf-16le").decode(letters);
    if (OTHER_LETTERS.some((letters) => letters.test(text))) {
      throw new UnreadableFile(
        'Its letters can\'t be read. Please save it as "CSV UTF-8", and choose it again.',
      );
    }
    const isFromMac = countOf(LETTERS_OF_MACS, text) > countOf(LETTERS_OF_WINDOWS, text);
    return isFromMac ? new TextDecoder("macintosh").decode(bytes) : text;
  }
}

function anyOf(...patterns: RegExp[]): RegExp {
  return new RegExp(`(?=[^\\0-\\x7f])(?:${patterns.map(({ source }) => source).join("|")})`, "g");
}

/** A million letters say enough, and hold nobody up. */
function countOf(letters: RegExp, text: string): number {
  return text.slice(0, 1_000_000).match(letters)?.length ?? 0;
}
