/*
 * Pins down which contacts count as valid and when ContactField shows its verdict. The table feeds
 * isContact directly; the second test drives one field with fake timers.
 */
import { expect, test, vi } from "vitest";
import { ContactField, isContact } from "./contact_field";

test.each([
  ["Ana@Mail.TEST", true],
  ["a.b.c@mail1.school-2.test", true],
  ['"Ana Maria"@mail.test', true],
  ["ana@[10.0.0.1]", true],
  ["ana@mail", false],
  ["ana@mail.t", false],
  ["ana..maria@mail.test", false],
  [" ana@mail.test", false],
  ["(555) 123-4567", true],
  ["555-123-4567", true],
  ["1-555-123-4567", true],
  ["555 123 4567", true],
  ["555.1234567", true],
  ["12345678901234", true],
  ["123456789012345", false],
  ["555.123.4567", false],
  ["+1 (555) 123-4567", false],
  ["123456", false],
])("whether an invitation can go to %s", (contact, isValid) => {
  expect(isContact(contact)).toBe(isValid);
});

test("a mistake is told after a pause, or when the field is left", () => {
  vi.useFakeTimers();
  const listed = new Set(["ana@mail.test"]);
  const field = new ContactField((contact) => listed.has(contact));
  field.type("ana@");
  vi.advanceTimersByTime(499);
  // One millisecond short of the 500 the field already knows of the mistake, but doesn't show it.
  expect([field.status, field.shownStatus]).toEqual(["invalid", "empty"]);
  vi.advanceTimersByTime(1);
  expect(field.shownStatus).toBe("invalid");
  field.type("ana@mail.test");
  // No time passes after this typing: settle alone brings the new verdict out.
  field.settle();
  expect(field.shownStatus).toBe("listed");
  vi.useRealTimers();
});
