import { expect, test } from "vitest";
import { readGridAddress, writeGridAddress, type ProgressFilters } from "./address";

const PAGE = "/class/class.1/progress-dashboard/";

test.each<[address: string, filters: ProgressFilters]>([
  ["activities", {}],
  ["activities/students/a,b/folders/c", { students: ["a", "b"], folders: ["c"] }],
  // A comma, a slash, a blank, a percent sign and a question mark within a title.
  ["activities/prompt_queries/1%2C2%2F3%204%25%3F,x", { promptQueries: ["1,2/3 4%?", "x"] }],
  // What can't be read, isn't known or has no values narrows nothing.
  ["activities/students/%E0%A4%A/groups/g,%", { groups: ["g"] }],
  ["activities/colours/red/groups/g", { groups: ["g"] }],
  ["activities/groups/g/students", { groups: ["g"] }],
  ["activities/students//groups/g", { groups: ["g"] }],
  // The later values count.
  ["activities/groups/g/groups/h", { groups: ["h"] }],
])("%s narrows the grid to %j", (address, filters) => {
  expect(readGridAddress(PAGE + address)).toEqual({ kind: "activities", filters });
});

test("an address brings back what it was made of, in the same order", () => {
  const filters = { promptQueries: ["50%, or 1/2?", "#1 & more"], students: ["person.1"], folders: [] };
  const address = writeGridAddress("class.1", { kind: "skills", filters });
  expect(address).toMatch(
    /^\/class\/class\.1\/progress-dashboard\/skills\/prompt_queries\/[^/]+\/students\/person\.1$/,
  );
  const { folders: _, ...rest } = filters;
  expect(readGridAddress(address)).toEqual({ kind: "skills", filters: rest });
});

test("only the two grids have addresses", () => {
  expect(readGridAddress(`${PAGE}calendar`)).toBeNull();
  expect(readGridAddress("/class/class.1")).toBeNull();
});
