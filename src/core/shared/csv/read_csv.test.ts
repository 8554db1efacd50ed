/*
 * Checks both steps by which an uploaded file becomes rows: decodeCsv finds the encoding of the
 * bytes, and readCsv splits the text at the separator that separatorOf has found. Rows must keep
 * the numbers that they have in the file, and faults must tell row and column. For the encodings,
 * names are turned into the bytes of Windows or of Macs and must come back unchanged, while bytes
 * of other code pages must be refused.
 */
import { expect, test } from "vitest";
import { decodeCsv, readCsv, separatorOf } from "./read_csv";

/**
 * The row number goes before the cells, so a row of two columns has three items.
 */
const rows = (text: string) => [...readCsv(text, separatorOf(text))].map(({ row, cells }) => [row, ...cells]);

// The numbers are those of rows as a spreadsheet shows them: blank lines are skipped but counted,
// and a cell with line breaks doesn't add to the count.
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
  // The blank before the c stays, and a quoted empty cell reads like one with nothing in it.
  expect(rows('"a ""b""", c,\n"",,"x\ny"')).toEqual([
    [1, 'a "b"', " c", ""],
    [2, "", "", "x\ny"],
  ]);
});

// A quote that is never closed is reported where it opened, here row 3, column 2, and not at the
// end of the text.
test.each([
  ['a,b\n1,two "2"', "CSVDataError: Illegal Quote [Row:2][Col:2]"],
  ['a,b\n"1" x,2', "CSVDataError: Illegal State [Row:2][Col:1]"],
  ['a,b\n\n1,"2\n3,4\n', "CSVDataError: Illegal Data [Row:3][Col:2]"],
])("%j can't be read", (text, message) => {
  // The reader is a generator, so the error comes only while its rows are being collected.
  expect(() => rows(text)).toThrow(message);
});

// Each text goes beyond one limit. In the last, every doubled quote stands for one, which makes a
// single cell of 40,000 characters.
test.each([
  ["columns", ",".repeat(20_000)],
  ["rows", "\n".repeat(1_100_000)],
  ["letters", "a".repeat(40_000)],
  ["quotes", `"${'""'.repeat(40_000)}"`],
])("no spreadsheet has so many %s", (_, text) => {
  expect(() => rows(text)).toThrow("Illegal Data");
});

test("letters of every spreadsheet", () => {
  const text = "José O’Donoghue, 5 €, 王芳";
  // The mark at the beginning must not end up in the text, where it would become part of the first
  // column's name.
  expect(decodeCsv(new TextEncoder().encode(`\uFEFF${text}`))).toBe(text);
  expect(decodeCsv(new TextEncoder().encode(text))).toBe(text);
  expect(decodeCsv(Buffer.from(`\uFEFF${text}`, "utf16le"))).toBe(text);
  // Swapping the bytes of each pair turns little-endian UTF-16 into big-endian.
  expect(decodeCsv(Buffer.from(`\uFEFF${text}`, "utf16le").swap16())).toBe(text);
});

/** The characters from 80 on. */
const OF_WINDOWS = `€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8dŽ\x8f\x90‘’“”•–—˜™š›œ\x9džŸ${Buffer.from(Array.from({ length: 96 }, (_, place) => 0xa0 + place)).toString("latin1")}`;
/**
 * Decoding the bytes 80 to FF in order puts each character at the place of its byte less 80.
 */
const OF_MACS = new TextDecoder("macintosh").decode(
  new Uint8Array(Array.from({ length: 128 }, (_, place) => 0x80 + place)),
);

/**
 * Encodes by place in the table: in that of Windows "€" is at 0 and becomes byte 80. A letter
 * beyond ASCII must be in the table, as indexOf would answer -1 and quietly give 7F.
 */
function saved(text: string, characters: string): Uint8Array {
  return Uint8Array.from(text, (letter) =>
    letter < "\x80" ? letter.charCodeAt(0) : 0x80 + characters.indexOf(letter),
  );
}

// Nothing in such a file names its encoding, and the header is plain ASCII, so the few other
// letters must decide. For Windows "é" is E9, which Macs read as "È".
test.each([
  // One letter or sign alone.
  ...["José", "Zoë", "Müller", "Núñez", "Ángel", "Éloïse", "école", "Søren", "Åsa", "Jürgen Weiß"],
  ...["JOSÉ", "ZOË", "MUÑOZ", "FRANÇOIS", "ANDRéE", "ŽIGA", "CŒUR", "Miloš", "Kryštof", "Krško", "Žiga"],
  ...["Lœtitia", "Cœur", "Nataša", "Šimon", "Œdipe", "½ day", "Year 3 – Owls", "Year 3–4", "Mon–Fri"],
  ...["reading–writing", "Maths—mornings", "pre–algebra", "Anna–Emma", "back—to—school", "so…yes", "5 €"],
  ...["O’Brien", "D’Angelo", "Mrs. Lee’s class", "De’Andre", "Dar’ius", "Isma’il", "Ka‘iulani", "don’t"],
  ...["Dej’a", "Shan’a"],
  ...["he’d, we’ve, I’m", "rock ’n’ roll", "il n’a pas", "qu’a-t-elle", "dell’Aquila", "“Owls”", "‘Owls’"],
  ...["„Eulen“", "‚Eulen‘", "»Eulen«", "«Hiboux»", "• Owls", "Maths • Art", "Kivora™", "¿Qué tal?", "¡Hola!"],
  // Lists, also with signs that Macs have for letters.
  "José García\nreading–writing",
  "María López\nSofía Peña\nRamón Díaz\nIñigo Muñoz\nMs. Ortiz’s class",
  "Zoé Lefèvre\nFrançois Côté\nAnaïs Noël\nBenoît\nL’été à l’école – CP",
  "João Guimarães\nInês Conceição\nJúlia Simões\nLuís",
  "Jörg Schröder\nKäthe Weiß\nUlf Grün\nKlasse 3a – „Füchse“",
  "Søren Kjær\nÅse Ødegård\nBjörn Sjöström\nPäivi Mäkelä\nÞór Sigurðsson",
  "JOSÉ GARCÍA\nZOË MÜLLER\nÉLODIE CÔTÉ\nÅSA ÖBERG",
  "Miloš Šimic\nTomaž Žagar\nZoë\n5 € … “late”",
  "Amir’a Lee\nConor O’Brien",
  "Amir’a Lee\nDe’Andre Hill",
  "12 m³\n£5\nx³y\nnotes³",
])("Windows: %s", (list) => {
  expect(decodeCsv(saved(`Name,Class\n${list}`, OF_WINDOWS))).toBe(`Name,Class\n${list}`);
});

// The reverse case: on Macs "é" is 8E, which Windows reads as "Ž".
test.each([
  ...[
    "José",
    "Zoë",
    "Müller",
    "García",
    "María",
    "Sofía",
    "Díaz",
    "Muñoz",
    "Peña",
    "López",
    "Ramón",
    "Jesús",
  ],
  ...[
    "Jörg",
    "Jäger",
    "Håkan",
    "Søren",
    "François",
    "Élodie",
    "Anaïs",
    "Noël",
    "João",
    "JOSÉ",
    "GARCÍA",
    "PEÑA",
  ],
  "José O’Donoghue, 5 €",
  "Zoë Smith\nMs. Lee’s class – “Owls”…",
  "————\nÁngel Martín\nÓscar Gómez",
  "João Guimarães\nInês Conceição",
])("Macs: %s", (list) => {
  expect(decodeCsv(saved(`Name,Class\n${list}`, OF_MACS))).toBe(`Name,Class\n${list}`);
});

// The letters are written as Latin-1 shows their bytes: the "³" in "Pawe³" is B3, a Polish "ł" in
// that code page.
test.each([
  ["ليلى, of Arabic Windows", "\xe1\xed\xe1\xec"],
  ["Анна, of Russian Windows", "\xc0\xed\xed\xe0"],
  ["王芳, of Chinese Windows", "\xcd\xf5\xb7\xbc"],
  ...["Ma³gorzata", "Zaj¹c", "MIKO£AJ", "Pawe³", "£ukasz"].map((name) => [
    `${name}, of Polish Windows`,
    name,
  ]),
])("nobody guesses %s", (_, letters) => {
  // An error that names the format to save in is expected here, in place of wrongly spelt names.
  expect(() => decodeCsv(Buffer.from(`Name,Class\n${letters}`, "latin1"))).toThrow("CSV UTF-8");
});
