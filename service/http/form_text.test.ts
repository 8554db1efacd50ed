/*
 * Holds readFormText to the answers of URLSearchParams, also for empty fields, broken percent
 * codes and invalid UTF-8.
 */
import { expect, test } from "vitest";
import { readFormText } from "./form_text";

test.each([
  ["a=1&b=2"],
  [""],
  ["a&b=&=c&&d=e=f&"],
  ["a+b=c+d%2B%26%3D&a%5B0%5D=1"],
  ["x=100%+sure%20%zz%2&y=%"],
  ["n=%C3%A9%FF&ü=ö"],
])("reads %j as browsers do", (text) => {
  expect(readFormText(Buffer.from(text))).toEqual([...new URLSearchParams(text)]);
});
