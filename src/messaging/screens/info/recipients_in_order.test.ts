/*
 * Checks the whole order at once, with input that is out of order in both people and classes.
 */
import { expect, test } from "vitest";
import type { GroupRecipient, PersonRecipient } from "../recipients/recipients";
import { recipientsInOrder } from "./recipients_in_order";

test("the reader comes first, classes last, with a row for each role", () => {
  // The name doubles as the id, so "Me" can be passed as the reader's own id.
  const person = (displayName: string, isOwner = false) =>
    ({ recipientType: "person", id: displayName, displayName, isOwner }) as PersonRecipient;
  const group = (className: string, roles: GroupRecipient["roles"]) =>
    ({ recipientType: "group", id: className, className, roles, canView: true }) as GroupRecipient;
  const people = [person("Adam"), person("Me"), person("Zoe", true), person("Bea")];
  // Zoe comes before Adam as an owner. Room 12 lists students first, yet its family row leads,
  // because rows sort by role before class.
  const rows = recipientsInOrder(
    people,
    [group("Room 12", ["STUDENT", "FAMILY"]), group("Art", ["STUDENT"])],
    "Me",
  );
  expect(
    rows.map((row) =>
      row.recipientType === "person" ? row.displayName : `${row.roles[0]} ${row.className}`,
    ),
  ).toEqual(["Me", "Zoe", "Adam", "Bea", "FAMILY Room 12", "STUDENT Art", "STUDENT Room 12"]);
});
