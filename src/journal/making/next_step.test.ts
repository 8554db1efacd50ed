/*
 * Runs the rules for the next step of a post against tables of situations. Each row changes a few
 * fields of a shared base, so what it spreads is what decides its outcome. The base stays on the
 * shortest path, straight to "post", and a row that expects another step shows which field leads
 * there.
 */
import { expect, test } from "vitest";
import { firstStep, stepAfter, stepAfterEditor, type NextStep, type PostSituation } from "./next_step";

/**
 * With folderSelectionMode "never" and no shared device, nothing is left to ask.
 */
const student: PostSituation = {
  itemUploadType: "new",
  itemType: "collection",
  hasClass: true,
  isStudent: true,
  isInstructor: false,
  isSharedDevice: false,
  isForStudent: false,
  hasActivity: false,
  isAttachment: false,
  folderSelectionMode: "never",
};
const teacher = { ...student, isStudent: false, isInstructor: true };
/**
 * Neither student nor instructor, and without a class: firstStep posts for them before it looks at
 * roles.
 */
const family = { ...student, isStudent: false, hasClass: false };
const note = { itemType: "text" };
const answer = { hasActivity: true };

// The order of the checks matters here. The visitor has no class either, but isTryIt is tested
// before hasClass, so the step is "sign_up" and not "post".
test.each<[string, PostSituation, NextStep]>([
  ["a student's drawing goes out at once", student, "post"],
  ["where the class asks teachers alone for folders", { ...student, folderSelectionMode: "teacher" }, "post"],
  ["where it asks everybody", { ...student, folderSelectionMode: "teacher_student" }, "tag_folders"],
  ["an answer has its folder", { ...student, ...answer, folderSelectionMode: "teacher_student" }, "post"],
  ["on a shared device somebody says whose it is", { ...student, isSharedDevice: true }, "tag_students"],
  ["but not of an answer", { ...student, isSharedDevice: true, ...answer }, "post"],
  ["a teacher says whose it is", teacher, "tag_students"],
  ["but not what a message takes along", { ...teacher, isAttachment: true }, "post"],
  ["a visitor who has tried an activity may sign up", { ...family, ...answer, isTryIt: true }, "sign_up"],
  ["a note is looked at first", { ...teacher, ...note }, "edit_item"],
  ["a family's picture for a message", { ...family, isAttachment: true }, "post"],
  ["a stored drawing opens in the editor", { ...teacher, itemUploadType: "edit" }, "edit_drawing"],
  ["a stored PDF doesn't", { ...teacher, itemUploadType: "edit", itemType: "pdf" }, "edit_item"],
])("first: %s", (_, post, step) => expect(firstStep(post)).toBe(step));

// The second column is the step just finished. In "a teacher's copy of a note" the upload type is
// "duplicate", so it is neither new nor an edit; no student is settled by a teacher's role, hence
// "tag_students". Once they are chosen, a copy skips the folders, while a new post with mode
// "teacher" goes on to "tag_folders".
test.each<[string, Parameters<typeof stepAfter>[0], PostSituation, NextStep]>([
  ["a student's note", "edit_item", { ...student, ...note }, "post"],
  ["a teacher's note", "edit_item", { ...teacher, ...note }, "tag_students"],
  ["an edited note", "edit_item", { ...teacher, ...note, itemUploadType: "edit" }, "post"],
  ["a teacher's copy of a note", "edit_item", { ...teacher, itemUploadType: "duplicate" }, "tag_students"],
  ["a student's copy", "edit_item", { ...student, itemUploadType: "duplicate" }, "post"],
  ["a teacher answers for a student", "edit_item", { ...teacher, ...answer, isForStudent: true }, "post"],
  ["students are chosen", "tag_students", { ...teacher, folderSelectionMode: "teacher" }, "tag_folders"],
  ["students of a copy are chosen", "tag_students", { ...teacher, itemUploadType: "duplicate" }, "post"],
  ["folders are chosen", "tag_folders", teacher, "post"],
])("next: %s", (_, from, post, step) => expect(stepAfter(from, post)).toBe(step));

// Upload type and role must both match: the teacher's edit and the student's copy each miss one of
// them.
test("of stored drawings, only a teacher's copy needs students", () => {
  expect(stepAfterEditor({ ...teacher, itemUploadType: "edit" })).toBe("post");
  expect(stepAfterEditor({ ...teacher, itemUploadType: "duplicate" })).toBe("tag_students");
  expect(stepAfterEditor({ ...student, itemUploadType: "duplicate" })).toBe("post");
});
