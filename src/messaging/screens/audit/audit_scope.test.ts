/*
 * Checks which addresses readAuditScope accepts, by their dates and by the org that a person
 * needs.
 */
import { expect, test } from "vitest";
import { readAuditScope } from "./audit_scope";

// The first two cases mark the limit: 30 days apart passes, 31 doesn't. The thirteenth month fails
// because dates are parsed strictly.
test.each([
  ["start_date=2023-01-01&end_date=2023-01-31", true],
  ["start_date=2023-01-01&end_date=2023-02-01", false],
  ["start_date=2023-01-02&end_date=2023-01-01", false],
  ["start_date=2023-01-01", false],
  ["start_date=2023-13-01&end_date=2023-01-01", false],
])("%s: %s", (search, isValid) => {
  expect(readAuditScope({ auditType: "class", auditId: "class.1" }, search).isValidRange).toBe(isValid);
});

test("a person is read for a school only", () => {
  const dates = "start_date=2023-01-01&end_date=2023-01-31";
  const person = { auditType: "person", auditId: "person.1" };
  expect(readAuditScope(person, dates).scope).toBeUndefined();
  expect(readAuditScope(person, `${dates}&org=org.1`).scope).toMatchObject({
    auditId: "person.1",
    orgId: "org.1",
  });
});
