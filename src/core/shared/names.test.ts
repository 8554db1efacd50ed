/*
 * Pins down how names are taken from text that people type or paste. One table covers a single
 * name, which `readName` parts into first and last name; the other covers whole lists, from which
 * `readNames` takes one text per student without parting it. Two short tests between them cover
 * letters lost by a spreadsheet and the way Chinese names are put together again.
 */
import { expect, test } from "vitest";
import { readNames } from "./name_list";
import { lostLetters, readName, wholeName } from "./names";

// The bar parts first name from last, so "Cher | " has an empty last name. Small words at the end
// of the given names move to the surname: "Berg, Lisa von der" gives "von der Berg". "DE LA TOUR"
// is cut off as a surname in capitals, but "AJ" is not, as its last word would need three letters.
// In "Tom, 3B" only an addition follows the comma, so "Tom" stays the first name. A lone comma has
// no parts and is kept as it is.
test.each([
  ["Ana Garcia", "Ana | Garcia"],
  ["Ana María García López", "Ana | María García López"],
  ["  Ana \t Garcia ", "Ana | Garcia"],
  ["Garcia, Ana", "Ana | Garcia"],
  ["García López,Ana María", "Ana María | García López"],
  ["von Berg, Lisa", "Lisa | von Berg"],
  ["Berg, Lisa von der", "Lisa | von der Berg"],
  ["garcia, ana", "ana | garcia"],
  ["DE LA TOUR Jean-Pierre", "Jean-Pierre | DE LA TOUR"],
  ["Marie DUPONT", "Marie | DUPONT"],
  ["AJ Smith", "AJ | Smith"],
  ["Tom Ash, Jr.", "Tom | Ash, Jr."],
  ["Ash, Tom, Jr.", "Tom | Ash, Jr."],
  ["Ash, Jr., Tom", "Tom | Ash, Jr."],
  ["ASH, TOM, JR.", "TOM | ASH, JR."],
  ["Ash III, Tom", "Tom | Ash III"],
  ["Garcia, Ana, Maria", "Ana Maria | Garcia"],
  ["Ana Garcia, 3B", "Ana | Garcia, 3B"],
  ["Garcia, Ana, 3B", "Ana | Garcia, 3B"],
  ["Garcia, Ana (3B)", "Ana (3B) | Garcia"],
  ["Tom, 3B", "Tom | 3B"],
  ["Garcia,", "Garcia | "],
  ["الخطيب، ليلى", "ليلى | الخطيب"],
  ["\u202Bليلى الخطيب\u202C", "ليلى | الخطيب"],
  ["王小明", "王小明 | "],
  ["王 小明", "小明 | 王"],
  ["Student 12", "Student | 12"],
  ["Cher", "Cher | "],
  [",", ", | "],
])("%s is read as %s", (text, names) => {
  const { first_name, last_name } = readName(text);
  expect(`${first_name} | ${last_name}`).toBe(names);
});

test("letters that a spreadsheet has lost are told", () => {
  // The first five are damaged: nothing but question marks, two or more standing alone, or one
  // right before a letter. The last three have a mark that ends a word, stands in brackets or is
  // another character.
  const names = ["??", "? ?", "Wang ??", "?ukasz", "Nguy?n", "Who?", "Tom (?)", "¿Ana?"];
  // The text from "of" to the full stop is compared as a whole, so a name told by mistake would
  // fail the test, too.
  expect(lostLetters(names)).toContain(' of "??", "? ?", "Wang ??", "?ukasz", "Nguy?n". ');
  expect(lostLetters(["Who?"])).toBeUndefined();
});

test("Chinese names are written as they are read", () => {
  // `readName` takes the part before the space as the family, and `wholeName` puts it first again,
  // without the space.
  expect(wholeName(readName("王 小明"))).toBe("王小明");
});

const PLAIN = ["Ana Garcia", "Tom Lee"];
/**
 * `readNames` leaves the surname in front, with its comma. Turning it round is up to `readName`.
 */
const TURNED = ["García López, Ana María", "Lee, Tom"];

// Many rows stand close to a limit. Three names with commas in one line are three people, but
// "Garcia, Ana" is one child, and "Jr." isn't counted as a third. The Chinese "、" parts two
// already. "Last, Ana" must not pass for a header, and "Student 1" is kept because no cell of its
// row is free of digits.
test.each<[string, string, string[]]>([
  ["lines", "Ana Garcia\r\n\r\n Tom  Lee \r\n", PLAIN],
  ["lines with the surname first", "García López, Ana María\nLee, Tom\n", TURNED],
  ["one line", "Ana Garcia, Tom Lee, Bo Cox", [...PLAIN, "Bo Cox"]],
  ["one line with Arabic commas", "ليلى، عمر، سارة", ["ليلى", "عمر", "سارة"]],
  ["one line with Chinese commas", "王小明、李华", ["王小明", "李华"]],
  ["addresses behind the names", "Ana Garcia ANA@b.test\nTom Lee (t@b.test)", PLAIN],
  ["an address book", "García López, Ana María <a@b.test>; Lee, Tom <t@b.test>;", TURNED],
  ["one row of a spreadsheet", "Ana Garcia\tTom Lee\tBo Cox", [...PLAIN, "Bo Cox"]],
  ["one child alone", "Garcia, Ana", ["Garcia, Ana"]],
  ["one junior alone", "Ash, Tom, Jr.", ["Ash, Tom, Jr."]],
  ["numbers", "1. Ana Garcia\n2) Tom Lee", PLAIN],
  ["numbers without a sign", "Name\n11 Ana Garcia\n12 Tom Lee", PLAIN],
  ["numbers and surnames first", "1. García López, Ana María\n2. Lee, Tom", TURNED],
  ["numbers, surnames first and no sign", "1 García López, Ana María\n2 Lee, Tom", TURNED],
  ["a class before the names", "3 B\tAna Garcia\n3 B\tTom Lee", PLAIN],
  ["bullets", "• Ana Garcia\n- Tom Lee", PLAIN],
  ["numbers in a column", "1\tAna Garcia\t12/04/2018\n2\tTom Lee\t", PLAIN],
  ["two columns", "Ana\tGarcia\nTom\tLee", PLAIN],
  ["a heading", "Students\nAna Garcia\nTom Lee", PLAIN],
  ["a title", "Owls:\nAna Garcia\nTom Lee", PLAIN],
  [
    "a title above the header",
    "Owls 2026\n\nStudent Last Name\tStudent First Name\nGarcía López\tAna María\nLee\tTom",
    TURNED,
  ],
  ["a header with a comma", "Name (Last, First)\nGarcía López, Ana María\nLee, Tom", TURNED],
  ["cells of two lines", 'Last\tFirst\n"García\r\nLópez"\tAna María\nLee\tTom', TURNED],
  [
    "the header of a spreadsheet",
    "ID\tLast Name\tFirst Name\tClass\n4711\tGarcía López\tAna María\tOwls\n4712\tLee\tTom\tOwls",
    TURNED,
  ],
  ["short names of columns", "Last\tFirst\tDOB\nGarcía López\tAna María\t1/2/2018\nLee\tTom\t", TURNED],
  [
    "one column of names among others",
    'Student Name,Grade\n"García López, Ana María",2\n"Lee, Tom",2',
    TURNED,
  ],
  ["surnames that columns have, too", "Last, Ana\nFirst, Tom", ["Last, Ana", "First, Tom"]],
  ["a German file", 'Name;Vorname;Klasse\n"García López";Ana María;3b\nLee;Tom;3b', TURNED],
  [
    "a Spanish one",
    "Nº,Nombre,Primer apellido,Segundo apellido\n1,Ana María,García,López\n2,Tom,Lee,",
    TURNED,
  ],
  ["a file with whole names", 'Nr;Name;Klasse\n1;"García López, Ana María";3b\n2;Lee, Tom;3b', TURNED],
  ["an Arabic sheet", "الرقم\tالاسم الأول\tاسم العائلة\n١\tليلى\tالخطيب", ["الخطيب, ليلى"]],
  ["quotes and no header", '1,"García López, Ana María",3B\n2,"Lee, Tom",3B', TURNED],
  ["classes behind the names", "García López, Ana María, 3B\nLee, Tom, 3B", TURNED],
  [
    "classes in the same place as the names",
    "Garcia, Ana (3B)\nLee, Tom - 3B",
    ["Garcia, Ana (3B)", "Lee, Tom - 3B"],
  ],
  ["nicknames", 'Ana "Annie" Garcia\nTom Lee', ['Ana "Annie" Garcia', "Tom Lee"]],
  ["students without names", "Student 1\nStudent 2", ["Student 1", "Student 2"]],
  ["initials that look like a header", "Student, One\nStudent, Two", ["Student, One", "Student, Two"]],
  ["numbers alone", "1\n2", ["1", "2"]],
  ["nothing", " \n,\n---", []],
])("a list with %s", (_, text, names) => {
  expect(readNames(text)).toEqual(names);
  // What was read must read the same again, one name per line. A result that looked like a header,
  // a numbered line or a list in one line would change here.
  expect(readNames(names.join("\n"))).toEqual(names);
});
