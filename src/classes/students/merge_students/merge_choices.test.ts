/*
 * Checks what is sent for two merged students, and how their classes are joined.
 */
import { expect, test } from "vitest";
import type { SchoolStudent } from "../../../core/records/class_students";
import { classesOf, MergeChoices, union } from "./merge_choices";

/**
 * The cast lets a test name only the fields it is about.
 */
const student = (person_id: string, fields: Partial<SchoolStudent>) =>
  ({ person_id, display_name: person_id, attends: { objects: [] }, ...fields }) as SchoolStudent;

const classes = (...ids: string[]) => ({
  objects: ids.map((class_id) => ({ class_id, name: class_id, grade_level: "2" })),
});

test("the first student counts, and the other where they alone have something", () => {
  const merge = new MergeChoices([
    student("Ann", { first_name: "Ann", last_name: "Lee", email: "ann@a.test" }),
    student("Annie", {
      first_name: "Annie",
      email: "annie@a.test",
      profile_photo_url: "/2",
      profile_photo_id: "2",
    }),
  ]);
  // Ann has no photo, so Annie's is taken from the start, while the email, which both have, stays
  // Ann's.
  expect(merge.params).toMatchObject({ display_name: "Ann", email: "ann@a.test", profile_photo: "2" });
  expect([merge.isOpen("email"), merge.isOpen("profile_photo_url"), merge.isShown("org_person_id")]).toEqual([
    true,
    false,
    false,
  ]);
  merge.choose("display_name", 1);
  expect(merge.params).toMatchObject({ first_name: "Annie", display_name: "Annie", email: "ann@a.test" });
  // The names come as a set: Annie has no last name, and Lee isn't borrowed from Ann.
  expect(merge.params.last_name).toBeUndefined();
});

test("classes of both stand there once, archived ones as well", () => {
  const one = student("1", { attends: classes("a", "b"), archived_attends: classes("c") });
  const other = student("2", { attends: classes("d", "c", "a") });
  // From a, b, c and d, c, a each id keeps its first place, so only d is new.
  expect(union([one, other].map(classesOf)).map(({ id }) => id)).toEqual(["a", "b", "c", "d"]);
});
