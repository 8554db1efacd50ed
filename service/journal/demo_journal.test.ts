/*
 * Reads the demo journal through the service's own routes and checks that teachers, students,
 * families and school administrators each get what is theirs. The expected numbers come from the
 * list of demo posts and have to change with it. All tests share one service, and some of them
 * change its skills and folders, so a new test can't count on an untouched journal.
 */
import { expect, test } from "vitest";
import type { ItemRecord, JournalFeedPage } from "../../src/core/records/item";
import { DEMO } from "../people/demo";
import { startTestService } from "../test_service";
import { demoItemId } from "./demo";

const kivora = await startTestService();
const teacher = kivora.as(DEMO.teacher);
const mateo = kivora.as(DEMO.student);
const room12 = { class_id: DEMO.room12 };
const bean = { item_id: demoItemId(1) };

/**
 * A feed mixes posts and comments, and each keeps its text in a different place.
 */
const textsOf = ({ items }: JournalFeedPage) =>
  items.objects.map((entry) => (entry.type === "item" ? entry.item.text : entry.comment.text));

test("Room 12 shows every kind of post, with pictures that are there", async () => {
  const { response } = await teacher.get<JournalFeedPage>("/api/class/feed_v2", { ...room12, limit: 50 });
  // The empty list drops entries that aren't posts. The limit of 50 leaves room for all of the
  // class's posts on one page.
  const items = response.items.objects.flatMap((entry) => (entry.type === "item" ? entry.item : []));
  expect([...new Set(items.map((item) => item.primary_item_type))].sort()).toEqual(
    "album collection drawing image link pdf text video".split(" "),
  );
  // The pinned post comes first although it is 20 days old. It is tagged with every student, which
  // is summed up as the name of the class.
  expect([items[0]!.is_pinned, items[0]!.people_tags_summary.objects[0]!.name]).toEqual([true, "Room 12"]);
  const pictures = items.flatMap((item) => item.main_image_url ?? []);
  // A picture that loads adds nothing and one that doesn't adds its URL, so a failure shows which
  // it was.
  const missing = await Promise.all(pictures.map(async (url) => ((await fetch(url)).ok ? [] : url)));
  // One fewer than the posts, because the text post has no page to take a picture from.
  expect([pictures.length, missing.flat()]).toEqual([items.length - 1, []]);
  // Three posts that wait and one draft.
  expect(response.unapproved_item_count).toBe(4);
});

test("a school sees one student's work across its classes, and what they can be narrowed to", async () => {
  const params = { org_id: DEMO.school, student_id: DEMO.student, should_return_filter_data: "true" };
  const ask = (personId: string) => kivora.as(personId).get("/api/org/student_feed", params);
  const { response } = await ask(DEMO.schoolAdmin);
  // One post from the Reading Club and one from the class that has ended.
  expect(textsOf(response as JournalFeedPage)).toHaveLength(2);
  const names = response.filter_data.class_filters.map(
    ({ class_name }: Record<string, string>) => class_name,
  );
  expect(names.sort()).toEqual(["Reading Club", "Room 9"]);
  // Aiko teaches Mateo in the Reading Club; Jonas teaches other children of the school.
  expect(textsOf((await ask(DEMO.twoSchools)).response as JournalFeedPage)).toHaveLength(2);
  // A teacher of the school who doesn't teach this student gets an empty feed, while a family is
  // refused.
  expect((await ask(DEMO.coteacher)).response.items.objects).toEqual([]);
  expect((await ask(DEMO.family)).outcome).toBe(403);
  const { response: calendar } = await kivora.as(DEMO.schoolAdmin).get("/api/org/calendar/count", params);
  // The two posts lie on different days, so the counts of the days are added up.
  expect(calendar.counts.objects.reduce((sum: number, day: { count: number }) => sum + day.count, 0)).toBe(2);
});

test("students keep what they made in classes that have ended, to look at", async () => {
  const { response } = await mateo.get("/api/person/student/get_archived_items", {
    should_return_filter_data: "1",
  });
  // The student's post in the Reading Club stays out, since that class still runs.
  expect(
    response.objects.objects.map(({ item }: { item: ItemRecord }) => [item.text, item.permissions.can_like]),
  ).toEqual([["The day we flew our kites.", false]]);
  expect(response.filter_data.class_filters).toMatchObject([{ class_name: "Room 9" }]);
});

test("skills are found, rated and read back", async () => {
  const { response } = await teacher.get("/api/skills/skills_info", {
    ...room12,
    ...bean,
    count: 10,
    use_class_grade_level: "true",
  });
  expect(
    response.sections.map(({ name, objects }: { name: string; objects: object[] }) => [name, objects.length]),
  ).toEqual([
    ["YOUR SKILLS", 3],
    ["SCHOOL SKILLS", 1],
  ]);
  // Each request also asks to delete the rating for the second skill, which is why the bean post
  // comes back with one of its two. The 9 is answered with a 4.
  const rate = (score: number, skill_id = "skill.2.SCI.1") =>
    teacher.post("/api/skills/update_item_assessments", {
      ...room12,
      ...bean,
      update_dict: { updates: [{ skill_id, score }], deletes: [{ skill_id: "skill.2.SCI.2" }] },
    });
  expect((await rate(9)).response.item.assessments).toMatchObject([
    { name: "Observes living things", score: 4 },
  ]);
  expect((await rate(1, "skill.none")).outcome).toBe(404);
  const feed = await teacher.get("/api/class/skills_feed", {
    ...room12,
    skill_id: "skill.2.SCI.1",
    load_skill: "true",
  });
  // The bean post is the one that was rated with this skill.
  expect([textsOf(feed.response as JournalFeedPage).length, feed.response.skill.code]).toEqual([
    1,
    "2.SCI.1",
  ]);
  // The school's skills are for its administrators to change.
  expect((await teacher.post("/api/skills/archive_skill", { skill_id: "skill.WB.1" })).outcome).toBe(403);
});

test("teachers pick from all folders, students from those that are theirs, families from those with posts", async () => {
  // Writes each folder as its name and count, "Maths 2", so that one comparison covers names,
  // numbers and order.
  const names = async (caller: typeof teacher, path: string, params = {}) => {
    const { response } = await caller.get(path, { ...room12, ...params });
    return response.tag_lists.flatMap(
      ({ tags }: { tags: { objects: { tag_name: string; count: number }[] } }) =>
        tags.objects.map(({ tag_name, count }) => `${tag_name} ${count}`),
    );
  };
  const path = "/api/class/tags_v2";
  expect(await names(teacher, path)).toEqual([
    "Private (Teacher Only) 1",
    "Maths 2",
    "School garden 3",
    "Science 3",
  ]);
  // The same folders without the teacher's private one.
  expect(await names(kivora.asClass(DEMO.room12), path)).toEqual(["Maths 2", "School garden 3", "Science 3"]);
  const child = { child_id: "person.felix" };
  // The garden has three for this child as well: two that he made, and the PDF that is tagged with
  // the whole class. Of the Science posts only the bean is his.
  expect(await names(kivora.as(DEMO.family), "/api/person/parent/child_class_folders", child)).toEqual([
    "School garden 3",
    "Science 1",
  ]);
  const edit = async (changes: object) =>
    (await teacher.post("/api/class/tags/edit", { ...room12, tag_id: "tag.1", ...changes })).response.tag;
  expect(await edit({ tag_name: "Numbers" })).toMatchObject({ tag_name: "Numbers", count: 2 });
  // Sends the colour alone, so the name from the edit before has to survive.
  expect(await edit({ tag_color_value: "#000000" })).toMatchObject({ tag_name: "Numbers" });
  // The folder is real but was asked for through another class, and that is answered as not found.
  const other = { class_id: DEMO.readingClub, tag_id: "tag.1" };
  expect((await teacher.post("/api/class/tags/remove", other)).outcome).toBe(404);
});

test("translations say that they are made up", async () => {
  const moon = { item_id: demoItemId(2), target_lang: "en" };
  const { response } = await kivora
    .as(DEMO.family2)
    .get("/api/translate/item_and_comments", { ...bean, target_lang: "it" });
  expect(response.item_translated_data.text).toMatch(/^\[it\] First we put the bean/);
  const { item } = (await teacher.get<{ item: ItemRecord }>("/api/item_v2", moon)).response;
  expect(item.text_lang).toBe("pt");
  // One entry for each of the three moon pages.
  expect(
    Object.keys((await teacher.get("/api/translate/item_and_comments", moon)).response.pages_translated_data),
  ).toHaveLength(3);
});
