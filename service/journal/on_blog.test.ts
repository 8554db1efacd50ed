/*
 * Follows one student's post between the journal and the class blog. All tests use the same post
 * and class settings, so they depend on their order: the first leaves the post public, each row of
 * the table starts from there and brings it back, and the last turns automatic approval off. The
 * student marks or changes the post, the teacher reads the approval queue and approves by what it
 * listed, and isPublic looks at the result as a visitor does.
 */
import { expect, test } from "vitest";
import type { ItemRecord, JournalFeedPage } from "../../src/core/records/item";
import { DEMO } from "../people/demo";
import { startTestService } from "../test_service";
import { packPost, post, sendPost } from "./test_posts";

const kivora = await startTestService();
const teacher = kivora.as(DEMO.teacher);
const family = kivora.as(DEMO.family);
const felix = kivora.asClass(DEMO.room12, "person.felix");
const asFelix = { user_id: "person.felix" };
const room12 = { class_id: DEMO.room12 };

// With no other posts about, the queue can be compared with exact counts of 1 and 0.
kivora.service.db.run("DELETE FROM item");
const set = (settings: object) => teacher.post("/api/class/edit", { ...room12, ...settings });
// Automatic approval gives the post status 1 at once, so in the first tests it can only be the
// blog that it waits for. It must be set before the post is made.
await set({ blog_enabled: "1", can_student_blog: "1", auto_approval: "1" });
await set({ student_editing_enabled: "1", student_editing_people_enabled: "1" });

const { item_id } = await post(felix, DEMO.room12, { a: {} }, {}, asFelix);

const press = (path: string) => felix.post<{ item: ItemRecord }>(path, { item_id, ...asFelix });
const isPublic = async () => {
  const query = { _bundle: "webblog", item_id };
  return (await kivora.visitor.get("/api/class/blog/public/get_item", query)).outcome === "OK";
};
const queue = async () =>
  (await teacher.get<JournalFeedPage>("/api/class/approval_queue_v2", room12)).response;
const approve = ({ unapproved_item_info }: JournalFeedPage) =>
  teacher.post("/api/class/bulk_approve_items_v3", {
    ...room12,
    item_approval_info: { item_approval_info: unapproved_item_info },
  });

test("what a student wants on the blog waits for a teacher there, and nowhere else", async () => {
  const { response } = await press("/api/item/add_blog");
  expect(response.item).toMatchObject({ approval_status: 1, published_to_blog: true, waits_for_blog: true });
  expect(await isPublic()).toBe(false);
  expect((await family.get("/api/item_v2", { item_id })).outcome).toBe("OK");
  const waiting = await queue();
  expect(waiting).toMatchObject({
    items: { objects: [{ item: { item_id } }] },
    unapproved_item_info: [{ obj_id: item_id, is_for_blog: true }],
    unapproved_item_count: 1,
  });

  const { error } = await teacher.post("/api/class/send_back_as_draft_item", { item_id });
  expect(error?.error_message).toBe("Families won't see this post until it is finished.");

  // Without a blog there is nothing to decide.
  await set({ blog_enabled: "0" });
  // The list read before the blog was turned off is still good for approving after it is back, so
  // the switch alone must not change the post's version.
  expect((await queue()).unapproved_item_count).toBe(0);
  await set({ blog_enabled: "1" });

  await approve(waiting);
  expect([await isPublic(), (await queue()).unapproved_item_count]).toEqual([true, 0]);
  // A page that doesn't know yet that it is there takes it from nobody.
  await press("/api/item/add_blog");
  expect(await isPublic()).toBe(true);
});

const everybody = kivora.service.db.column(
  "SELECT person_id FROM class_student WHERE class_id = @class_id",
  room12,
);
/**
 * The number makes each caption a new one, so that each call really changes the page.
 */
let edits = 0;
const edit = () =>
  sendPost(felix, packPost(DEMO.room12, { a: { caption: `Look ${++edits}` } }, { item_id }).entries, {
    type: "update_item",
    ...asFelix,
  });
/**
 * The rows build on each other's tags: Hana has to be tagged by the second row for the third to
 * change nothing and the fourth to take her away.
 */
const tag = (names: object) => felix.post("/api/item/update_person_tags", { item_id, ...asFelix, ...names });

test.each([
  ["other pages", edit, false],
  ["a name", () => tag({ tagged_person_id_list: "person.hana" }), false],
  ["the same name", () => tag({ tagged_person_id_list: "person.hana" }), true],
  ["a name less", () => tag({ remove_tagged_person_id_list: "person.hana" }), true],
  ["the names of the whole class", () => tag({ tagged_person_id_list: everybody.join() }), false],
  // Now it shows the others by their names.
  ["one name less than that", () => tag({ remove_tagged_person_id_list: "person.hana" }), false],
])("a student gives a post on the blog %s", async (_, change, staysPublic) => {
  expect(await isPublic()).toBe(true);
  const seen = await queue();
  await change();
  expect(await isPublic()).toBe(staysPublic);
  if (staysPublic) return;
  // What a teacher approves is what they have looked at.
  const waiting = await queue();
  // The student changes the post between the teacher's look at the queue and the approval. The
  // older list must fail and leave the post off the blog; a fresh one puts it back.
  await edit();
  expect((await approve(waiting)).outcome).not.toBe("OK");
  expect(await isPublic()).toBe(false);
  await approve(await queue());
  expect(await queue()).toEqual(seen);
});

test("a post that waits itself is approved for both at once, or for the journal alone", async () => {
  await set({ auto_approval: "0" });
  await edit();
  expect((await queue()).unapproved_item_info).toMatchObject([{ obj_id: item_id, is_for_blog: true }]);
  // Taking the post off the blog doesn't approve it. It still waits for the journal, and the
  // approval then empties the queue without making it public.
  await teacher.post("/api/item/remove_blog", { item_id });
  await approve(await queue());
  expect([await isPublic(), (await queue()).unapproved_item_count]).toEqual([false, 0]);
});
