/*
 * Tables of input and expected output for small text helpers: links, search, colours, e-mail
 * addresses, names, picture addresses and numbers. The cases share no state, so they can run in
 * any order.
 */
import { expect, test } from "vitest";
import { plainNumber } from "./plain_number";
import { getAdjustedImageUrl, getResizedImageUrlFromResizableUrl } from "./resizable_image_url";
import { safeHref } from "./safe_href";
import { stringToColor } from "./string_to_color";
import { getStudentNameString } from "./student_name";
import { holdsText } from "../shared/search_text";
import { validateEmail } from "../shared/validate_email";

test.each([
  ["https://kivora.test/a", true],
  ["/relative", true],
  ["mailto:a@b.test", true],
  ["blob:http://localhost/1", true],
  ["javascript:alert(1)", false],
  [" java\nscript:alert(1)", false],
  ["data:text/html,<script>", false],
  ["http://[", false],
])("%j may be followed: %s", (url, safe) => {
  expect(safeHref(url)).toBe(safe ? url : undefined);
});

test.each([
  ["Isaac O’Donoghue", "o'donoghue"],
  ["Anne–Marie Núñez", "anne-marie nun"],
  ["The “Bean” Diary", '"bean"'],
  ["Åsa Lind", "ÅSA L"],
  ["Łukasz Sørensen", "lukasz sor"],
])("%s is found as a keyboard types it: %s", (name, typed) => {
  expect(holdsText(name, typed)).toBe(true);
});

// "abc" hashes to 96354, which is 0x017862. The lowest byte becomes red and the third one blue, so
// it reads 62, 78, 01.
test.each([
  ["abc", "#627801"],
  ["", "#000000"],
])("%j has the colour %s", (text, color) => {
  expect(stringToColor(text)).toBe(color);
});

test.each([
  ["o'neil+class@my-school.k12.test", true],
  ["nobody", false],
  ["a@b@c.test", false],
  ["a.b@test", false],
  ["", false],
])("%j is an e-mail address: %s", (text, valid) => {
  expect(validateEmail(text)).toBe(valid);
});

test("a long text that is no e-mail address is told at once", () => {
  expect(validateEmail(`a@${"a.".repeat(200_000)}!`)).toBe(false);
});

test("a student's full name stands before a shortened one", () => {
  const student = { first_name: "Maya", last_name: "Lindqvist", display_name: "Maya L." };
  expect(getStudentNameString(student)).toBe("Maya Lindqvist (Maya L.)");
  expect(getStudentNameString({ ...student, display_name: "Maya Lindqvist" })).toBe("Maya Lindqvist");
  // The second spelling equals first and last name joined by a space, so it isn't repeated in
  // brackets.
  for (const display_name of ["王小明", "小明 王", ""]) {
    expect(getStudentNameString({ first_name: "小明", last_name: "王", display_name })).toBe("王小明");
  }
});

test("the size of a picture joins the query that is there", () => {
  expect(getResizedImageUrlFromResizableUrl(100, 50, "/a?v=1", true)).toBe("/a?v=1&w=100&h=50");
  expect(getResizedImageUrlFromResizableUrl(100, 50, "/a")).toBe("/a?w=100&h=50&mode=clip");
  // The picture's own "?" and "=" are encoded and stay inside `url`. The height is left out, so no
  // `h` appears.
  expect(getAdjustedImageUrl("a/b.jpg?x=1", 200)).toMatch(
    /\/files\/resize\?url=a%2Fb\.jpg%3Fx%3D1&mode=clip&w=200$/,
  );
});

// Both rows of digits begin at a code divisible by 16, so the remainder is the digit: U+0663 gives
// 3.
test.each([
  ["٠١٠ ١٢٣٤-٥٦٧٨٩", "010 1234-56789"],
  ["۰۹۱۲۳۴۵۶۷۸۹", "09123456789"],
  ["\u202a+20 10 1234 5678\u202c", "+20 10 1234 5678"],
])("%j is the number %s", (typed, number) => {
  expect(plainNumber(typed)).toBe(number);
});
