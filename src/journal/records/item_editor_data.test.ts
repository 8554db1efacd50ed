/*
 * Checks how a stored post is turned into the editor's data: which drawn objects a new answer
 * marks as the template's, and who counts as a reader of the post.
 */
import { expect, test } from "vitest";
import { APPROVAL_STATUS } from "../../core/records/enums";
import type { ItemRecord } from "../../core/records/item";
import { formatItemResponse, newItemFromTemplate } from "./item_editor_data";

test("an answer knows what its teacher has drawn, and the template stays as it is", () => {
  const [drawing, shape] = ["drawing", "shape"].map((kivoraGroupType) => ({
    type: "group",
    kivoraGroupType,
  }));
  // The null entry has to pass through unharmed, and the second page has no canvas at all.
  const canvas_json = { objects: [null, drawing, shape] };
  const pages = { objects: [{ item_page_id: "item_page.1", canvas_json }, { item_page_id: "item_page.2" }] };
  const template = { item_id: "item.1", people_tags: { objects: [] }, pages } as unknown as ItemRecord;
  const [answered, old] = newItemFromTemplate(template).pages!.objects;
  expect(answered.canvas_json).toEqual({ objects: [null, { ...drawing, isOfWorksheet: true }, shape] });
  expect(old.canvas_json).toBeUndefined();
  // Marking must copy the object: the template's own one would otherwise carry the mark into
  // whatever uses it next.
  expect(drawing).not.toHaveProperty("isOfWorksheet");
});

test.each([
  ["families", {}],
  ["everybody", { published_to_blog: true }],
  ["families", { published_to_blog: true, is_class_blog_off: true }],
  ["families", { published_to_blog: true, waits_for_blog: true }],
  [undefined, { is_teacher_private: true }],
  [undefined, { approval_status: APPROVAL_STATUS.TO_BE_REVIEWED }],
])("%s would lose a post as a draft: %o", (readers, fields) => {
  // The row's fields are spread last, so that a row can replace the approved status. Only an
  // approved post that isn't private to teachers has readers.
  const post = { people_tags: { objects: [] }, approval_status: APPROVAL_STATUS.APPROVED, ...fields };
  expect(formatItemResponse(post as unknown as ItemRecord).readers).toBe(readers);
});
