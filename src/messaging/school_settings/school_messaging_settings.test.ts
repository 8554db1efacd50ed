/*
 * Checks that districts get the same choices as schools, in the same order, with SCHOOLS_DECIDE
 * put before them. Each row is flattened to section, title and values, so that both lists can be
 * compared whole.
 */
import { beforeAll, expect, test } from "vitest";
import { loadi18nNamespaces } from "../../strings";
import { schoolMessagingSettingsSections } from "./school_messaging_settings";

beforeAll(loadi18nNamespaces);

test("districts may leave each choice to their schools", () => {
  const choices = (isDistrictDashboard: boolean) =>
    schoolMessagingSettingsSections({ isDistrictDashboard }).flatMap(({ sectionLabel, rows }) =>
      rows.map(({ title, options }) => [sectionLabel, title, ...options.map(({ value }) => value)]),
    );
  const ofSchool = choices(false);
  expect(ofSchool[4]).toEqual([
    ...["Teachers", "can create conversations with teachers or administrators:"],
    ...["CLASS_TEACHERS", "ALL_TEACHERS_ADMINS", "NONE"],
  ]);
  // The section and the title take two places, so the rest is the number of options.
  expect(ofSchool.map(({ length }) => length - 2)).toEqual([3, 3, 3, 3, 3, 4]);
  expect(choices(true)).toEqual(
    ofSchool.map(([section, title, ...values]) => [section, title, "SCHOOLS_DECIDE", ...values]),
  );
});
