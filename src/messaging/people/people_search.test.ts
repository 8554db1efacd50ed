/*
 * Checks how toRows arranges hits and those who belong to them, with a plain table in place of the
 * loader.
 */
import { expect, test } from "vitest";
import { toRows } from "./people_search";
import type { KnownPerson } from "./person";

const person = (name: string, more: Partial<KnownPerson> = {}): KnownPerson => ({
  id: name,
  displayName: name,
  ...more,
});

const [NOOR, OMAR, PRIYA] = [person("Noor"), person("Omar"), person("Priya")];
/**
 * Omar is both a hit and Noor's parent. Without showsMore his own row goes and the one below Noor
 * stays.
 */
const RELATED: Record<string, KnownPerson | undefined> = {
  Noor: person("Noor", { parents: [OMAR] }),
  Omar: person("Omar", { children: [person("Noor", { parents: [OMAR, person("Salma")] })] }),
  Priya: person("Priya", { teaches: [{ id: "class.12", teachers: [PRIYA, person("Jonas")] }] }),
};

test.each([
  ["parents only below their children", [NOOR, OMAR], false, ["Noor", "- Omar"]],
  ["everybody who belongs to somebody", [NOOR, OMAR], true, ["Noor", "- Omar", "Omar", "- Noor", "- Salma"]],
  ["colleagues, but never the signed-in person", [PRIYA], true, ["Priya"]],
])("the rows of a search show %s", (_, hits, showsMore, names) => {
  // Jonas is Priya's only colleague here, so leaving him out as the signed-in person leaves Priya
  // alone.
  const rows = toRows(hits, (id) => RELATED[id], { ownId: "Jonas", showsMore });
  expect(rows.map((row) => (row.isSecondaryResult ? "- " : "") + row.displayName)).toEqual(names);
});
