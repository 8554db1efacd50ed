/*
 * Checks that the ten survey filters turn into the expected short titles, in the order they are
 * listed.
 */
import { expect, test } from "vitest";
import { filterTitle, SURVEY_FILTERS } from "./survey_filters";

test("staff read the filters of surveys in short", () => {
  expect(SURVEY_FILTERS.map(filterTitle)).toEqual([
    ...["28d All", "28d All T", "28d All P", "28d All A"],
    ...["28d Initial T", "28d Initial P", "28d Initial A"],
    ...["28d Rolling T", "28d Rolling P", "28d Rolling A"],
  ]);
});
