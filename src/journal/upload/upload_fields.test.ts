/*
 * Checks how a finished post becomes the fields and parameters of an upload. One student's new
 * post is the base, and the cases spread their own changes over it, so each shows only what
 * differs. The LTI launch id lives outside the post, in shared state, and is reset after every
 * test.
 */
import { afterEach, expect, test } from "vitest";
import { setLtiLaunchId } from "../../core/account/lti_launch";
import { newItemEditorData } from "../records/item_editor_data";
import { getUploadFields, getUploadParams, type FinishedPost } from "./upload_fields";

const post: FinishedPost = {
  itemUploadType: "new",
  classId: "class.1",
  itemData: { ...newItemEditorData(), item_id: "a-uuid", primary_item_type: "collection" },
  taggedStudents: ["person.ann"],
  poster: { currentRole: "student", personId: "person.ann" },
};
/**
 * Kept as const so that the role stays the literal "teacher" and fits the type of a poster.
 */
const teacher = { currentRole: "teacher", personId: "person.tea" } as const;

// The launch id outlives a test, and would otherwise turn up in the parameters of the next one.
afterEach(() => setLtiLaunchId(null));

test("a new post says whose it is and where it belongs", () => {
  // toEqual passes over keys that hold undefined, so tag_id_list, which has no ticks to come from,
  // needs no mention.
  expect(getUploadFields(post)).toEqual({
    item_id: "a-uuid",
    class_id: "class.1",
    is_draft: false,
    tagged_person_id_list: ["person.ann"],
    tagged_skills: {},
    user_id: "person.ann",
    item_primary_type: "collection",
    upload_source: "WEBAPP",
  });
  const chosen = {
    ticks: { folders: ["tag.1"], skills: [{ skill_id: "skill.1", score: 3, name: "Reading" }] },
  };
  expect(getUploadFields({ ...post, ...chosen })).toMatchObject({
    tag_id_list: ["tag.1"],
    tagged_skills: { updates: [{ skill_id: "skill.1", score: 3 }] },
  });
});

test.each<[string, Partial<FinishedPost>, string[] | undefined]>([
  ["an edit leaves its people", { itemUploadType: "edit" }, undefined],
  ["a copy gets those that were chosen", { itemUploadType: "duplicate" }, ["person.ann"]],
  [
    "a teacher's answer for a student is that student's",
    { poster: teacher, activity: { prompt_id: "prompt.1" }, studentId: "person.bob" },
    ["person.bob"],
  ],
])("%s", (_, changes, people) => {
  expect(getUploadFields({ ...post, ...changes }).tagged_person_id_list).toEqual(people);
});

test("students name themselves, and an edit its student", () => {
  expect(getUploadParams(post)).toEqual({
    type: "new_item",
    is_draft: false,
    debug_item_id: "a-uuid",
    user_id: "person.ann",
  });
  // The poster is still person.ann, so person.bob can only come from studentId.
  const edit = { ...post, itemUploadType: "edit", studentId: "person.bob" } as const;
  expect(getUploadParams(edit)).toMatchObject({ type: "update_item", user_id: "person.bob" });
  expect(getUploadParams({ ...post, poster: teacher })).not.toHaveProperty("user_id");
});

test("a platform's word for no launch is none", () => {
  // This is the word as text, which is truthy, so getUploadParams alone would send it.
  setLtiLaunchId("undefined");
  expect(getUploadParams(post)).not.toHaveProperty("lti_launch_id");
  setLtiLaunchId("launch-1");
  expect(getUploadParams(post)).toHaveProperty("lti_launch_id", "launch-1");
});
