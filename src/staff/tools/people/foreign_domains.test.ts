/*
 * Checks that foreign domains come out once each, in order of first appearance.
 */
import { expect, test } from "vitest";
import { foreignDomains } from "./foreign_domains";

test("names each domain that isn't the school's once, whatever its letters", () => {
  // The two elm addresses differ in capitals and a trailing blank, yet count as one; oak is the
  // school's own.
  const emails = ["ada@Oak.test", "ben@elm.test", "cem@ELM.test ", "dia@ash.test"];
  const results = Object.fromEntries(
    emails.map((email) => [email, { email, name: "", current_orgs: [], num_classes: 0 }]),
  );
  const org = { org_id: "org.oak", name: "Oak", valid_domains: ["oak.test"] };
  expect(foreignDomains({ org, results, unknown_emails: [] })).toEqual(["elm.test", "ash.test"]);
});
