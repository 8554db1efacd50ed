/*
 * Fills the shared map of left lists, forgets by id, and checks which paths survive.
 */
import { expect, test } from "vitest";
import { keepLeft, leftLists } from "./left_lists";

const CLASS = "/class/class.1/display/approved";

test.each([
  ["another folder", ["tag.1"], [`${CLASS}/folder/tag.1`, `${CLASS}/folder/tag.1/person.2`]],
  ["another student", ["person.1"], [`${CLASS}/person.1`, `${CLASS}/person_group.1`]],
])("once a post has come to %s, all lists but those of it are as they were", (_, moved, forgotten) => {
  // `tag.12` and `person.12` begin with forgotten ids, so matching by prefix instead of by whole
  // path segment would drop them.
  const others = [CLASS, `${CLASS}/folder/tag.12`, `${CLASS}/person.12`];
  for (const path of [...others, ...forgotten]) {
    keepLeft(leftLists.lists, path, { entries: [], place: undefined });
  }
  leftLists.forgetThoseOf(moved);
  expect([...leftLists.lists.keys()]).toEqual(others);
});
