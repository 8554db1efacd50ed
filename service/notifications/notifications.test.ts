import { expect, test } from "vitest";
import type { NotificationPage } from "../../src/core/records/notifications";
import { demoItemId } from "../journal/demo";
import { post } from "../journal/test_posts";
import { DEMO } from "../people/demo";
import { startTestService, type Caller } from "../test_service";

const kivora = await startTestService();
const { db } = kivora.service;
const room12 = { class_id: DEMO.room12 };
const PATHS = {
  teacher: "/api/class/teacher_notifications",
  student: "/api/class/student_notifications",
  parent: "/api/person/parent/notifications",
};
const teacher = kivora.as(DEMO.teacher);
const family = kivora.as(DEMO.family);
const felix = kivora.asClass(DEMO.room12, "person.felix");

async function read(who: Caller, role: keyof typeof PATHS, params = {}) {
  const { response } = await who.get<NotificationPage>(PATHS[role], {
    ...(role !== "parent" && room12),
    clear_unread_count: true,
    ...params,
  });
  return response;
}

const words = ({ sections }: NotificationPage) =>
  sections.flatMap(({ objects }) => objects.map(({ html }) => html.replace(/<\/?b>/g, "")));

const countOf = async (who: Caller, role: string) => {
  const { response } = await who.get("/api/poll/notifications_count", { role });
  const counts = response[`${role}_notification_count`];
  return (role === "parent" ? counts : counts[DEMO.room12]).notification_count;
};

test("whoever looks at the news has read them, until somebody else does something", async () => {
  expect(await countOf(teacher, "teacher")).toBeGreaterThan(0);
  const { counts } = await read(teacher, "teacher");
  await read(felix, "student");
  await read(family, "parent");
  expect([counts.notification_count, await countOf(teacher, "teacher")]).toEqual([0, 0]);

  const post = { item_id: demoItemId(1) };
  await family.post("/api/item/add_comment", {
    ...post,
    comment_text: `<i>Well</i> done ${"🎉".repeat(120)}`,
  });
  const colleague = kivora.as(DEMO.coteacher);
  await colleague.post("/api/item/add_like", post);
  const all = async () => [
    await countOf(teacher, "teacher"),
    await countOf(felix, "student"),
    await countOf(family, "parent"),
  ];
  expect(await all()).toEqual([2, 2, 1]);
  await colleague.post("/api/item/remove_like", post);
  expect(await all()).toEqual([1, 1, 0]);
  const page = await read(felix, "student");
  const quote = `&lt;i&gt;Well&lt;/i&gt; done ${"🎉".repeat(103)}…`;
  expect(words(page)[0]).toBe(`Rosa Marchetti commented on your post: “${quote}”`);
  const { name, objects } = page.sections[0]!;
  expect([name, objects[0]!.action]).toMatchObject([
    "Today",
    { url_content: { url: expect.stringMatching(/\/app_redirect\/item\/item\.0/) } },
  ]);
});

test("what a teacher has written for everybody is the class's, and children's posts are theirs", async () => {
  const everybody = db.column("SELECT person_id FROM class_student WHERE class_id = @class_id", room12);
  const commentedOn = async (author: Caller, tagged_person_id_list: string[]) => {
    const { item_id } = await post(author, DEMO.room12, { a: {} }, { tagged_person_id_list });
    db.change("item", { item_id, approval_status: 1 });
    await kivora.as(DEMO.coteacher).post("/api/item/add_comment", { item_id, comment_text: "Oh" });
    const pages = [
      await read(teacher, "teacher"),
      await read(felix, "student"),
      await read(family, "parent"),
    ];
    return pages.map((page) => /commented on (.*): “Oh”/.exec(words(page).join("\n"))?.[1]);
  };
  const ofClass = "Room 12’s post";
  expect(await commentedOn(teacher, everybody)).toEqual([ofClass, ofClass, ofClass]);
  const ofAll = "the post of Amara Okonkwo-Featherstone and 7 more";
  const ofFelix = "Felix Marchetti’s post";
  expect(await commentedOn(felix, everybody)).toEqual([ofAll, "your post", ofFelix]);
  expect(await commentedOn(teacher, ["person.felix"])).toEqual([ofFelix, "your post", ofFelix]);
});

test("families hear of a post when it is approved, and only of their own child's", async () => {
  await read(family, "parent");
  const waiting = db.all<{ item_id: string; version: number; people: string }>(
    `SELECT item_id, version, group_concat(person_id) AS people FROM item JOIN item_person USING (item_id)
     WHERE class_id = @class_id AND is_listed = 1 AND approval_status = 0 GROUP BY item_id`,
    room12,
  );
  const ofFelix = waiting.filter(({ people }) => people.includes("felix")).length;
  expect([ofFelix > 0, waiting.length > ofFelix]).toEqual([true, true]);
  const entries = waiting.map(({ item_id, version }) => ({ obj_id: item_id, version }));
  await teacher.post("/api/class/bulk_approve_items_v3", {
    ...room12,
    item_approval_info: { item_approval_info: entries },
  });
  expect(await countOf(family, "parent")).toBe(ofFelix);
  db.run("UPDATE class SET settings = json_set(settings, '$.parent_access', json('false'))");
  expect(await countOf(family, "parent")).toBe(0);
});

test("a family member who waits is told so, and hears when a teacher has let them in", async () => {
  const pending = kivora.as(DEMO.pendingFamily);
  expect(await countOf(pending, "parent")).toBe(1);
  expect((await read(pending, "parent")).sections).toMatchObject([
    { objects: [{ action: { action_type: "ALERT_ACTION" } }] },
  ]);
  expect(await countOf(pending, "parent")).toBe(0);
  const { sections } = await read(teacher, "teacher");
  expect(JSON.stringify(sections[0])).toContain(`/app_redirect/unapproved_parents/${DEMO.room12}`);
  db.run("UPDATE family SET approved = 1");
  expect(words(await read(pending, "parent"))).toEqual([
    "Connection approved! Check out what's new in Chloe Baker’s journal.",
  ]);
});

test("long lists come in pages without gaps or repeats", async () => {
  for (let number = 0; number < 60; number++) {
    db.put("item_comment", {
      comment_id: `comment.${number}`,
      item_id: demoItemId(1),
      class_id: DEMO.room12,
      author_id: DEMO.coteacher,
      text: `Number ${number}.`,
      is_approved: 1,
      create_date: 2e9 + (number >> 2),
    });
  }
  const numbers: string[] = [];
  let start_key: string | undefined;
  do {
    const page: NotificationPage = await read(teacher, "teacher", { start_key });
    numbers.push(...words(page).flatMap((text) => /Number (\d+)/.exec(text)?.[1] ?? []));
    start_key = page.last_key;
  } while (start_key);
  expect(numbers).toEqual(Array.from({ length: 60 }, (_, index) => String(59 - index)));
});

test("news are for those whom they concern", async () => {
  const outcomes = async (role: keyof typeof PATHS) => {
    const people = [
      teacher,
      felix,
      family,
      kivora.as(DEMO.newTeacher),
      kivora.as(DEMO.schoolAdmin),
      kivora.visitor,
    ];
    const replies = people.map((who) => who.get(PATHS[role], room12));
    return (await Promise.all(replies)).map(({ outcome }) => outcome === "OK");
  };
  expect(await outcomes("teacher")).toEqual([true, false, false, false, false, false]);
  expect(await outcomes("student")).toEqual([false, true, false, false, false, false]);
  expect(await outcomes("parent")).toEqual([false, false, true, false, false, false]);
});
