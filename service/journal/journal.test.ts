/*
 * Sends requests to a running test service and checks what teachers, families and students get
 * back. Service, database and callers are shared by all the tests, and much of what one test posts
 * or sets is still there in the next, so their order matters. Situations that are slow or
 * impossible to reach by requests are written straight into the database. A reply has the outcome
 * "OK" or an error code, and an error carries the words that the person reads.
 */
import { expect, test, vi } from "vitest";
import type { ItemComment, ItemRecord, JournalFeedPage } from "../../src/core/records/item";
import type { SkillsInfo } from "../../src/core/records/skill";
import { removeUnusedFiles } from "../files/unused_files";
import { DEMO } from "../people/demo";
import { startTestService, type Caller, type Reply } from "../test_service";
import { JPEG, packPost, post, sendPost } from "./test_posts";

/**
 * Started once for the whole run. `teacher` and `family` are sessions of persons, while `felix` is
 * the session of a class with a student chosen on it, which is why his posts also name him through
 * `asFelix`.
 */
const kivora = await startTestService();
const { service } = kivora;
const { db } = service;
const teacher = kivora.as(DEMO.teacher);
const family = kivora.as(DEMO.family);
const felix = kivora.asClass(DEMO.room12, "person.felix");
const asFelix = { user_id: "person.felix" };
const room12 = { class_id: DEMO.room12 };
const ofFelix = { tagged_person_id_list: ["person.felix"] };

// The demo posts would upset the exact numbers below, such as five posts in the first test.
db.run("DELETE FROM item");

/** The ids of a whole feed, read in pages. */
async function idsOf(caller: Caller, path: string, params: object, limit = 2): Promise<string[]> {
  const ids: string[] = [];
  let start_key: string | undefined;
  do {
    const { response } = await caller.get<JournalFeedPage>(path, { ...params, limit, start_key });
    ids.push(...response.items.objects.map((entry) => (entry.type === "item" ? entry.item.item_id : "")));
    start_key = response.items.last_key;
  } while (start_key);
  return ids;
}

test("feeds page without gaps or repeats, pinned posts first, and narrow to people and folders", async () => {
  const items: ItemRecord[] = [];
  // The position in this list is what the expectations use: 0, 2 and 4 are Felix's and lie in
  // tag.1, 1 is Amara's and 3 is Hana's.
  for (const tagged of ["felix", "amara", "felix", "hana", "felix"]) {
    items.push(
      await post(
        teacher,
        DEMO.room12,
        { a: {} },
        {
          tagged_person_id_list: [`person.${tagged}`],
          tag_id_list: tagged === "felix" ? ["tag.1"] : [],
        },
      ),
    );
  }
  const ids = items.map(({ item_id }) => item_id);
  await teacher.post("/api/item/pin", { item_id: ids[1]! });
  const path = "/api/class/feed_v2";
  // Post 1 moves to the front and is missing from its place between 2 and 0; the others run from
  // the newest to the oldest.
  expect(await idsOf(teacher, path, room12)).toEqual([ids[1], ids[4], ids[3], ids[2], ids[0]]);
  // Of the students with posts, just Hana is in the cloud group, hence post 3. The last case has
  // two filters that must both hold: Felix has posts, but none of them in tag.2.
  const cases: [filter: object, found: number[]][] = [
    [{ student_id: "person.felix" }, [4, 2, 0]],
    [{ folder_id: "tag.1" }, [4, 2, 0]],
    [{ student_group_id: "person_group.cloud" }, [3]],
    [{ student_id: "person.felix", folder_id: "tag.2" }, []],
  ];
  for (const [filter, found] of cases) {
    expect(await idsOf(teacher, path, { ...room12, ...filter })).toEqual(found.map((index) => ids[index]));
  }
  expect(await idsOf(family, "/api/person/parent/feed", {})).toEqual([ids[4], ids[2], ids[0]]);
  const child = { child_id: "person.felix", class_id: DEMO.room12 };
  expect(await idsOf(family, "/api/person/parent/class_feed", child)).toHaveLength(3);
  // Amara is in the same class but isn't a child of this family, so the right class_id alone
  // doesn't open the feed.
  expect(
    (await family.get("/api/person/parent/class_feed", { ...child, child_id: "person.amara" })).outcome,
  ).toBe(403);

  const { response: filter } = await teacher.get("/api/class/feed/students_filter", room12);
  // The reply also lists students without posts, who are dropped here. The remaining counts, 1, 3
  // and 1, add up to the item_count of 5, as each post has one student.
  const counted = filter.students.objects.filter(({ count }: { count: number }) => count);
  expect(counted.map(({ name, count }: Record<string, unknown>) => [name, count])).toEqual([
    ["Amara Okonkwo-Featherstone", 1],
    ["Felix Marchetti", 3],
    ["Hana Sato", 1],
  ]);
  expect([filter.item_count, filter.group_item_count.objects.length]).toEqual([5, 2]);
});

test("students of a new class have no date beside their posts before they are seen there", async () => {
  const place = { class_id: "class.next-year" };
  db.put("class", { ...place, class_name: "Next Year", create_date: service.now() });
  // Written directly with a join_date of 0, so that joining the class can't be taken for a sign
  // that the student was seen there.
  const join = (person_id: string, role: "teacher" | "student") =>
    db.put("class_member", { ...place, person_id, role, join_date: 0 });
  join(DEMO.teacher, "teacher");
  join("person.felix", "student");
  const lastSeen = async (class_id: string) => {
    const { response } = await teacher.get("/api/class/feed/students_filter", { class_id });
    const students = response.students.objects as { person_id: string; last_seen_time?: number }[];
    return students.find(({ person_id }) => person_id === "person.felix")!.last_seen_time;
  };
  // Asked for the same student in both classes: his time in room 12 must not carry over to the new
  // one.
  expect([await lastSeen(place.class_id), await lastSeen(DEMO.room12)]).toEqual([
    undefined,
    expect.any(Number),
  ]);
  // The teacher makes this post, so being tagged in it is enough to be seen, and the time is that
  // of the post.
  const { create_date } = await post(teacher, place.class_id, { a: {} }, ofFelix);
  expect(await lastSeen(place.class_id)).toBe(create_date);
  db.remove("class", place);
});

test("a group shows the posts of those who are in the class now", async () => {
  const hana = { ...room12, student_id: "person.hana" };
  // Compares two ways to the same number, the length of the filtered feed and the count beside the
  // group. A group without posts may be missing from the counts, which then stands for 0.
  const ofGroup = async () => {
    const filter = await teacher.get("/api/class/feed/students_filter", room12);
    const counts = filter.response.group_item_count.objects as { person_group_id: string; count: number }[];
    const ids = await idsOf(teacher, "/api/class/feed_v2", {
      ...room12,
      student_group_id: "person_group.cloud",
    });
    const counted = counts.find(({ person_group_id }) => person_group_id === "person_group.cloud");
    return [ids.length, counted?.count ?? 0];
  };
  // Taking Hana out of the class doesn't delete her post: once she is back, it counts again, and
  // she is still in her group.
  await teacher.post("/api/class/remove_student", hana);
  const without = await ofGroup();
  await teacher.post("/api/class/add_student_v2", hana);
  expect([without, await ofGroup()]).toEqual([
    [0, 0],
    [1, 1],
  ]);
});

test("nobody but teachers finds out who is in a group: it may say who needs help", async () => {
  for (const caller of [felix, family]) {
    const { response } = await caller.get("/api/class/feed/students_filter", room12);
    // The item_count shows that the request as such works for them, so the empty list of groups is
    // a decision and not a failure.
    expect([response.item_count > 0, response.group_item_count.objects]).toEqual([true, []]);
    const ofGroup = { ...room12, student_group_id: "person_group.sprout" };
    // The filter must give an empty feed and not be ignored. Posts in the reply would hint at who
    // is in the group.
    expect(await idsOf(caller, "/api/class/feed_v2", ofGroup)).toEqual([]);
  }
});

test("the fourth pin asks first, then takes the place of the oldest", async () => {
  // The first of these ids is still pinned from the first test. With the next two there are three
  // pins, so ids[3] is the fourth, and ids[0], pinned longest, has to make room for it.
  const ids = await idsOf(teacher, "/api/class/feed_v2", room12);
  const pin = (item_id: string, params = {}) => teacher.post("/api/item/pin", { item_id, ...params });
  await pin(ids[1]!);
  await pin(ids[2]!);
  const { error } = await pin(ids[3]!);
  expect(error).toMatchObject({ is_warning: true, error_alert_button: { action: "continue" } });
  // A warning stops the request before anything is changed. The same request with check_warnings
  // off is how a person says to go on.
  const { response } = await pin(ids[3]!, { check_warnings: "false" });
  expect(response.pinned_item.is_pinned).toBe(true);
  expect(response.unpinned_items.objects.map((item: ItemRecord) => [item.item_id, item.is_pinned])).toEqual([
    [ids[0], false],
  ]);
  // Two teachers may press the same button, each on a page that doesn't know of the other.
  const again = [pin(ids[3]!), teacher.post("/api/item/unpin", { item_id: ids[0]! })];
  // Both repeat what is already so: ids[3] is pinned and ids[0] is not. That has to count as
  // success.
  expect((await Promise.all(again)).map(({ outcome }) => outcome)).toEqual(["OK", "OK"]);
});

test("a teacher hears first that students won't find what comes back: on a device that they share, and of private posts", async () => {
  const { item_id } = await post(kivora.as(DEMO.coteacher), DEMO.room3, { a: {} });
  const sendBack = (params = {}) =>
    kivora.as(DEMO.coteacher).post("/api/class/send_back_as_draft_item", { item_id, ...params });
  expect((await sendBack()).error).toMatchObject({ is_warning: true });
  // The flag goes out as a boolean here and as the text "false" in the test of pins; either has to
  // be understood.
  expect((await sendBack({ check_warnings: false })).outcome).toBe("OK");
  const hidden = await post(teacher, DEMO.room12, { a: {} }, ofFelix);
  // Set in the database, so that the post is private whatever the rules for moving it into that
  // folder are. The message must name this reason and not the shared device.
  db.change("item", { item_id: hidden.item_id, is_private: 1 });
  const { error } = await teacher.post("/api/class/send_back_as_draft_item", { item_id: hidden.item_id });
  expect(error).toMatchObject({
    is_warning: true,
    error_message: "This post is in the Private (Teacher Only) folder, so no student will find it.",
  });
});

test("what a teacher has made for the whole class goes back to nobody, what a child has made with all to them", async () => {
  // Read from the database and not written out, because "everyone" has to match the students of
  // the class exactly.
  const everyone = db.column<string>(
    "SELECT person_id FROM class_student WHERE class_id = @class_id",
    room12,
  );
  const forAll = await post(teacher, DEMO.room12, { a: {} }, { tagged_person_id_list: everyone });
  const byFelix = await post(felix, DEMO.room12, { a: {} }, {}, asFelix);
  // Posts take a list of ids, this address a single text with commas, which join() gives.
  const fields = { item_id: byFelix.item_id, tagged_person_id_list: everyone.join() };
  const withAll = (await teacher.post<{ item: ItemRecord }>("/api/item/update_person_tags", fields)).response;
  // Checks the permission that the page goes by together with what the service does, as a button
  // that is shown must also work. Both posts end up tagged with everyone, so who made them is the
  // one thing that decides.
  const outcomes = [forAll, withAll.item].map(async ({ item_id, is_tagged_with_everyone, permissions }) => {
    const { outcome } = await teacher.post("/api/class/send_back_as_draft_item", { item_id });
    return [is_tagged_with_everyone, permissions.can_send_back, outcome];
  });
  expect(await Promise.all(outcomes)).toEqual([
    [true, false, 409],
    [true, true, "OK"],
  ]);
});

test("a child may take others from a post, but not let go of it", async () => {
  const together = { tagged_person_id_list: ["person.felix", "person.amara"] };
  const { item_id } = await post(teacher, DEMO.room12, { a: {} }, together);
  // The setting stays on for the tests that follow.
  await teacher.post("/api/class/edit", { ...room12, student_editing_people_enabled: "1" });
  // Asks to add Hana and to remove both others. Amara goes and Hana comes, while the removal of
  // Felix himself is passed over without refusing the rest.
  const fields = {
    item_id,
    tagged_person_id_list: "person.hana",
    remove_tagged_person_id_list: "person.felix,person.amara",
  };
  const { item } = (await felix.post<{ item: ItemRecord }>("/api/item/update_person_tags", fields)).response;
  expect(item.people_tags.objects.map(({ person_id }) => person_id)).toEqual(["person.felix", "person.hana"]);
});

test("who adds students below what a family has written there hears first that others will read it", async () => {
  const { item_id } = await post(teacher, DEMO.room12, { a: {} }, ofFelix);
  const add = async (tagged_person_id_list: string, fields: object = {}) => {
    const request = { item_id, tagged_person_id_list, ...fields };
    return (await teacher.post("/api/item/update_person_tags", request)).outcome;
  };
  // The teacher's own comment is no reason to ask, so Hana is added at once. After the family's
  // comment she passes again because she is already on the post; Amara would be a new reader,
  // hence 409.
  await teacher.post("/api/item/add_comment", { item_id, comment_text: "Well done!" });
  expect(await add("person.hana")).toBe("OK");
  await family.post("/api/item/add_comment", { item_id, comment_text: "You were ill all week." });
  expect(await add("person.hana")).toBe("OK");
  expect(await add("person.amara")).toBe(409);
  expect(await add("person.amara", { check_warnings: false })).toBe("OK");
  expect(await add("", { remove_tagged_person_id_list: "person.amara" })).toBe("OK");
  // To a brother or sister it is the same family.
  db.put("family", { parent_id: DEMO.family, child_id: "person.amara", create_date: 0 });
  expect(await add("person.amara")).toBe("OK");
  // Felix has to be the family's one child again, since the test of unseen posts expects numbers
  // for him and his class alone.
  db.remove("family", { parent_id: DEMO.family, child_id: "person.amara" });
  await teacher.post("/api/item/delete", { item_id });
});

test("comments wait for the teacher where the class says so", async () => {
  const { item_id } = await post(teacher, DEMO.room12, { a: {} }, ofFelix);
  const comment = async (caller: Caller, comment_text: string) =>
    (await caller.post("/api/item/add_comment", { item_id, comment_text })).response;
  // The family's comment shows at once, the student's has to wait. Felix gets both back with their
  // state, while the family counts 1 until the teacher has approved the other.
  await comment(family, "Bravo!");
  const { comments } = await comment(felix, "Thank you");
  expect(comments.objects.map((one: ItemComment) => [one.text, one.is_approved])).toEqual([
    ["Bravo!", true],
    ["Thank you", false],
  ]);
  const seen = async () =>
    (await family.get<{ item: ItemRecord }>("/api/item_v2", { item_id })).response.item.num_comments;
  expect(await seen()).toBe(1);

  const { response: queue } = await teacher.get<JournalFeedPage>("/api/class/approval_queue_v2", room12);
  // Posts and comments wait in one queue, so an entry has to tell its type, and a comment brings
  // along the post that it belongs to.
  const [entry] = queue.items.objects;
  expect(entry).toMatchObject({ type: "comment", comment: { item: { item_id } } });
  // The list of students beside the queue counts the same.
  const waiting = { ...room12, is_approval_feed: "true" };
  const { response: counted } = await teacher.get("/api/class/feed/students_filter", waiting);
  const { count } = counted.students.objects.find(({ name }: { name: string }) => name.startsWith("Felix"));
  expect([counted.item_count, count]).toEqual([queue.unapproved_item_count, 1]);
  // The list from the queue goes back unchanged. The outer name is the parameter and the inner one
  // the list in it, and the service expects both.
  await teacher.post("/api/class/bulk_approve_items_v3", {
    ...room12,
    item_approval_info: { item_approval_info: queue.unapproved_item_info },
  });
  expect(await seen()).toBe(2);

  // This is the family's "Bravo!". Its text can be changed by who wrote it and not by another
  // commenter, though a teacher may delete it, which leaves 1 of the 2 comments.
  const { comment_id } = comments.objects[0];
  const edit = (caller: Caller) =>
    caller.post("/api/item/edit_comment", { comment_id, comment_text: "Bravissimo!" });
  expect((await edit(felix)).outcome).toBe(403);
  expect((await edit(family)).response).toMatchObject({ text: "Bravissimo!", version: 2 });
  expect(
    (await teacher.post("/api/item/delete_comment", { item_id, comment_id })).response.num_comments,
  ).toBe(1);
});

test("a feed shows the latest comments of a post, and counts all that one sees", async () => {
  const { item_id } = await post(teacher, DEMO.room12, { a: {} }, ofFelix);
  // Number 6 is the student's and isn't approved. The family therefore counts 6 of the 7, and the
  // latest five that it sees are 2, 3, 4, 5 and 7: the limit has to apply after the hidden one is
  // left out.
  for (const comment_text of ["1", "2", "3", "4", "5", "6", "7"]) {
    await (comment_text === "6" ? felix : teacher).post("/api/item/add_comment", { item_id, comment_text });
  }
  const { response } = await family.get<JournalFeedPage>("/api/person/parent/feed");
  const posts = response.items.objects.flatMap((entry) => (entry.type === "item" ? entry.item : []));
  const { comments, num_comments } = posts.find((item) => item.item_id === item_id)!;
  expect([num_comments, ...comments.objects.map(({ text }) => text)]).toEqual([6, "2", "3", "4", "5", "7"]);
  await teacher.post("/api/item/delete", { item_id });
});

test("a voice comment goes up as a file, and goes with its comment", async () => {
  const { item_id } = await post(teacher, DEMO.room12, { a: {} }, ofFelix);
  const body = new FormData();
  // Any bytes will do, as nothing here plays the recording. The format in the address makes the
  // difference: "html" is refused, "mpeg" is stored.
  body.set("audio_file", new Blob([JPEG]), "voice");
  const send = (format: string) =>
    family.fetch(`/api/item/add_comment?type=audio&item_id=${item_id}&format=${format}`, {
      method: "POST",
      body,
    });
  expect((await (await send("html")).json()).error_dict.error_code).toBe(400);
  const { comments } = (await (await send("mpeg")).json()).response;
  const { audio_url, comment_id } = comments.objects[0];
  expect((await fetch(audio_url)).status).toBe(200);
  await family.post("/api/item/delete_comment", { item_id, comment_id });
  // Deleting the comment lets go of the file, and this clearing removes it. Part of the work goes
  // on in the background, so the test waits for `running` before it asks for the file again.
  removeUnusedFiles(service);
  await Promise.all(service.running);
  expect((await fetch(audio_url)).status).toBe(404);
});

test.each(["add_comment", "private_notes/add"])(
  "a post that goes while a voice comes in: %s",
  async (path) => {
    const { item_id } = await post(teacher, DEMO.room12, { a: {} }, ofFelix);
    const keepInOneGo = db.transaction.bind(db);
    // Deletes the post at the last moment, when the request has passed its first checks and is
    // about to store the voice. This acts on one transaction only; later ones run as usual.
    vi.spyOn(db, "transaction").mockImplementationOnce((work) => {
      db.remove("item", { item_id });
      return keepInOneGo(work);
    });
    const body = new FormData();
    body.set("audio_file", new Blob([JPEG]), "voice");
    const address = `/api/item/${path}?type=audio&item_id=${item_id}`;
    const reply = await teacher.fetch(address, { method: "POST", body });
    expect((await reply.json()).error_dict).toMatchObject({ error_title: "This post no longer exists." });
    vi.restoreAllMocks();
  },
);

test("what changed since the teacher looked at it is not approved with the rest", async () => {
  const [one, two] = [
    await post(felix, DEMO.room12, { a: {} }, {}, asFelix),
    await post(felix, DEMO.room12, { a: {} }, {}, asFelix),
  ];
  const { response } = await teacher.get<JournalFeedPage>("/api/class/approval_queue_v2", {
    ...room12,
    limit: 1,
  });
  const { item_id } = two;
  // Changed after the queue was read, so the version that the teacher has in hand is no longer
  // that of the post.
  await sendPost(felix, packPost(DEMO.room12, { a: {} }, { item_id }).entries, {
    type: "update_item",
    ...asFelix,
  });
  const reply = await teacher.post("/api/class/bulk_approve_items_v3", {
    ...room12,
    item_approval_info: { item_approval_info: response.unapproved_item_info },
  });
  // The reply names what was really approved. The other post is then the one thing waiting in room
  // 12, which also means that the tests before this one must leave nothing in the queue.
  expect(Object.keys(reply.response.updated_item_versions)).toEqual([one.item_id]);
  const { response: counts } = await teacher.get("/api/poll/notifications_count", { role: "teacher" });
  expect(counts.teacher_notification_count[DEMO.room12].unapproved_item_count).toBe(1);
});

test("a family's unseen posts, until they have passed before its eyes", async () => {
  const unseen = async () => {
    const { response } = await family.get("/api/poll/notifications_count", { role: "parent" });
    return response.parent_notification_count.unseen_item_count;
  };
  const ids = await idsOf(family, "/api/person/parent/feed", {});
  const count = ids.length;
  // The same posts count once for the child and once for the class. When all are seen, the child
  // stays with 0, while the class drops out of the reply.
  expect(await unseen()).toEqual({ "person.felix": count, [DEMO.room12]: count });
  await family.post("/api/item/update_seen_state_v2", { item_ids: ids.join(",") });
  expect(await unseen()).toEqual({ "person.felix": 0 });
  const { response } = await teacher.get("/api/item_v2", { item_id: ids[0]! });
  expect(response.item.seen_by.objects[0].display_name).toBe("Rosa Marchetti");
});

test("the calendar counts the viewer's own days, whole months and empty days included", async () => {
  db.run("DELETE FROM item");
  // Half past eleven at night in UTC is still the 15th five hours to the west, at 18:30, and
  // already the 16th two hours to the east, at 01:30.
  const evening = Date.UTC(2026, 0, 15, 23, 30) / 1000;
  const { item_id } = await post(teacher, DEMO.room12, { a: {} }, ofFelix);
  await teacher.post("/api/item/update_create_date", { item_id, create_date: evening });
  const dayOf = async (hours: number) => {
    const params = { ...room12, _tz_offset: hours * 3600 };
    const { response } = await teacher.get("/api/class/calendar/count", params);
    const { objects } = response.counts;
    const day = objects.find(({ count }: { count: number }) => count);
    // A day's timestamp is midnight UTC of the date that the viewer has, not a real moment. The
    // list wants a real one, so this makes it one o'clock in the morning there: for +2 hours, the
    // 16th at 00:00 plus 1 minus 2 hours is 23:00 UTC on the 15th, which is 01:00 on the 16th for
    // the viewer.
    const listed = await teacher.get("/api/class/calendar/items", {
      ...params,
      timestamp: day.timestamp + 3600 - hours * 3600,
    });
    return [objects[0].timestamp, day.timestamp, listed.response.items.objects.length];
  };
  const january = (day: number) => Date.UTC(2026, 0, day) / 1000;
  // The first entry is the 1st of January, though the only post lies in the middle of the month,
  // so days without posts are listed as well.
  expect(await dayOf(-5)).toEqual([january(1), january(15), 1]);
  expect(await dayOf(2)).toEqual([january(1), january(16), 1]);
});

test("a copy stays out of all feeds until it is posted where the original is, with files of its own", async () => {
  const original = await post(teacher, DEMO.room12, { a: { caption: "Try it" }, b: {} }, ofFelix);
  const params = { item_id: original.item_id, user_id: DEMO.teacher, load_content: "1" };
  // The device of a class with no student chosen gets a code of its own, apart from the 409 for a
  // student who has no right to copy.
  expect(
    (await kivora.asClass(DEMO.room12).post("/api/item/duplicate_v2", { item_id: original.item_id })).outcome,
  ).toBe(612);
  expect((await felix.post("/api/item/duplicate_v2", { item_id: original.item_id })).outcome).toBe(409);
  // What only teachers see shows to nobody else as a copy.
  db.change("item", { item_id: original.item_id, is_private: 1 });
  const { item_id } = (await teacher.post("/api/item/duplicate_v2", params)).response.new_obj;
  const ids = () => idsOf(teacher, "/api/class/feed_v2", room12);
  expect(await ids()).not.toContain(item_id);
  // The original goes before the copy is posted. The picture checked at the end can then not come
  // from files that just the original holds.
  await teacher.post("/api/item/delete", { item_id: original.item_id });
  const fields = { item_id, tagged_person_id_list: ["person.hana"] };
  // The fields name the reading club, yet the post turns up in room 12, as the class of a copy is
  // that of its original. The pages are kept as they are, the student tag is new, and the private
  // mark comes along from the original.
  const { entries } = packPost(DEMO.readingClub, { a: "keep", b: "keep" }, fields);
  const posted = await sendPost(teacher, entries, { type: "update_item" });
  expect(posted.response.people_tags.objects.map(({ person_id }) => person_id)).toEqual(["person.hana"]);
  expect(posted.response.is_teacher_private).toBe(true);
  await Promise.all(service.running);
  expect((await fetch(posted.response.main_image_url!)).status).toBe(200);
  expect(await ids()).toContain(item_id);
});

test("a student who answers an activity keeps the pages and drawings of its teacher, and gives the answers", async () => {
  const ofActivity = { is_attachment: true, attachment_target_type: "prompt" } as const;
  // An answer that the teacher has left on the template. It must be gone from the student's copy,
  // which is checked below.
  const answered = { question_responses_json: { q: { questionId: "q", response: ["A"] } } };
  const drawing = { type: "group", kivoraGroupType: "drawing", objects: [] };
  // The text of this box looks like the mark of a drawing. It has to stay as it is, so drawings
  // must be recognised by their own property and not by a search through the page as text.
  const title = { type: "textbox", text: '"kivoraGroupType":"drawing"' };
  const drawn = { a: { objects: [drawing, title] }, b: {} };
  const template = await post(teacher, DEMO.room12, drawn, { ...ofActivity, ...answered });
  // Page b gets the setting that lets students delete it; page a has none.
  db.run(
    `UPDATE item_page SET canvas = '{"objects":[],"kivoraPageSettings":{"canDelete":true}}' WHERE item_page_id = 'b'`,
  );
  const { prompt_id } = (
    await teacher.post("/api/prompt/add", {
      ...room12,
      name: "Our Garden",
      template_item_id: template.item_id,
    })
  ).response.prompt;
  const { response } = await felix.post("/api/item/duplicate_v2", { item_id: template.item_id, prompt_id });
  const { item_id, question_responses, pages: begun } = response.new_obj;
  expect(question_responses).toBeUndefined();
  // The teacher's drawing is marked as part of the worksheet, so it can be told from what the
  // student draws later.
  expect(begun!.objects[0].canvas_json).toMatchObject({
    objects: [{ ...drawing, isOfWorksheet: true }, title],
  });
  // The student adds c and tries to delete both others. Page b goes, as its setting allows it, and
  // a stays without an error. The order is that of the request, so c comes first.
  const pages = { c: {}, a: "delete", b: "delete" } as const;
  const { response: answer } = await sendPost(felix, packPost(DEMO.room12, pages, { item_id }).entries, {
    type: "update_item",
    ...asFelix,
  });
  expect(answer.pages!.objects.map((page) => page.item_page_id)).toEqual(["c", "a"]);
  expect(answer).toMatchObject({ in_response_to_prompt_id: prompt_id, approval_status: 0 });
  // Who changes it is asked before all that a child has drawn goes.
  const forEditor = { item_id, load_content: "1" };
  expect((await teacher.get("/api/item_v2", forEditor)).response.item.is_by_others).toBe(true);
  expect((await felix.get("/api/item_v2", { ...forEditor, ...asFelix })).response.item.is_by_others).toBe(
    false,
  );
  const ofStudent = { item_id, prompt_id };
  // A prompt_id opens the way to the template of the activity, not to copies of an answer that was
  // made from it.
  expect((await felix.post("/api/item/duplicate_v2", ofStudent)).outcome).toBe(403);
});

test("private posts and the class blog exclude each other", async () => {
  await teacher.post("/api/class/edit", { ...room12, blog_enabled: "1" });
  const { item_id } = await post(teacher, DEMO.room12, { a: {} }, ofFelix);
  // Adds the folder for teachers only, by the id of its tag. The same fields are used three times,
  // and the state of the blog decides how each attempt ends.
  const own = { item_id, added_tag_id_list: "tag.teacher_private" };
  expect((await teacher.post("/api/item/add_blog", { item_id })).response.item.tag_ids).toEqual(["tag.blog"]);
  expect((await teacher.post("/api/item/update_item_tags", own)).error?.error_title).toContain("Blog Items");
  await teacher.post("/api/item/remove_blog", { item_id });
  // Off the blog, the same request passes. The check also works the other way round, so the
  // private post is then refused by the blog.
  expect((await teacher.post("/api/item/update_item_tags", own)).response.item.is_teacher_private).toBe(true);
  expect((await teacher.post("/api/item/add_blog", { item_id })).error?.error_title).toContain(
    "Private Items",
  );
  // While the blog is off nobody can take a post from it first.
  await teacher.post("/api/item/update_item_tags", { item_id, removed_tag_id_list: "tag.teacher_private" });
  await teacher.post("/api/item/add_blog", { item_id });
  await teacher.post("/api/class/edit", { ...room12, blog_enabled: "0" });
  // With the blog turned off the request isn't refused: it takes the post off the blog itself, so
  // turning the blog on again can't show a private post.
  expect((await teacher.post("/api/item/update_item_tags", own)).response.item).toMatchObject({
    is_teacher_private: true,
    published_to_blog: false,
  });
  await teacher.post("/api/class/edit", { ...room12, blog_enabled: "1" });
});

test("a class that is removed takes the files of its posts along", async () => {
  const other = kivora.as(DEMO.coteacher);
  const { main_image_url, item_id } = await post(other, DEMO.room3, { a: {} });
  // Removes the row of the class alone. The post has to go with it through the database, and its
  // files have to be free for the next clearing, though no request has deleted the post.
  db.remove("class", { class_id: DEMO.room3 });
  expect(db.has("SELECT 1 FROM item WHERE item_id = @item_id", { item_id })).toBe(false);
  removeUnusedFiles(service);
  await Promise.all(service.running);
  expect((await fetch(main_image_url!)).status).toBe(404);
});

test("skills are found by their words, not by what only the database knows of them", async () => {
  const find = async (search_term: string) => {
    const { response } = await teacher.get<SkillsInfo>("/api/skills/skills_info", { ...room12, search_term });
    return response.total_count;
  };
  // Part of the search is a quick code and part a word from the skill, in other case than stored,
  // so each word may match in another field. "person." is how ids such as person.felix begin, and
  // must find nothing.
  expect(await find("2.sci.1 OBSERVES")).toBe(1);
  expect([await find("skill."), await find("person.")]).toEqual([0, 0]);
});

test("nobody reads the skills of a school that isn't theirs, nor those of others who teach elsewhere", async () => {
  const infoOf = async (org_id: string) => (await teacher.get("/api/skills/skills_info", { org_id })).outcome;
  expect([await infoOf(DEMO.school), await infoOf(DEMO.school2)]).toEqual(["OK", 403]);

  const coteacher = kivora.as(DEMO.coteacher);
  // A skill of the coteacher alone. The teacher may open the feed for it, but the reply leaves the
  // skill out.
  const { skill_id } = (await coteacher.post("/api/skills/create_skill_v2", { name: "Juggling" })).response;
  const readSkill = async () => {
    const params = { ...room12, skill_id, load_skill: "1" };
    return (await teacher.get("/api/class/skills_feed", params)).response.skill?.name;
  };
  expect(await readSkill()).toBeUndefined();
  const { item_id } = await post(teacher, DEMO.room12, { a: {} }, ofFelix);
  const update_dict = { updates: [{ skill_id, score: 2 }] };
  // Once the skill is on a post of a class that both teach, the teacher needs to read it: it is
  // offered for that post, and its name appears in the feed.
  await coteacher.post("/api/skills/update_item_assessments", { item_id, update_dict });
  const offered = await teacher.get<SkillsInfo>("/api/skills/skills_info", { ...room12, item_id });
  expect(offered.response.sections[0]).toMatchObject({ objects: [{ name: "Juggling" }] });
  expect(await readSkill()).toBe("Juggling");
});

test("what is on a post can be rated and taken off, also once it can't be put on others", async () => {
  const { db } = kivora.service;
  const create = async (name: string) =>
    (await teacher.post("/api/skills/create_skill_v2", { name })).response.skill_id as string;
  const skills = [await create("Humming"), await create("Whistling"), await create("Yodelling")];
  // Three ways in which a skill stops being on offer, applied below: archived and of another
  // grade, moved to another school, and left without an owner.
  const [archived, formerSchools, leftBehind] = skills as [string, string, string];
  const { item_id } = await post(teacher, DEMO.room12, { a: {} }, ofFelix);
  const change = async (update_dict: object) =>
    (await teacher.post("/api/skills/update_item_assessments", { item_id, update_dict })).response.item
      .assessments;
  // They go on the post while all three are still the teacher's own. The changes after this must
  // not take them off it.
  await change({ updates: skills.map((skill_id) => ({ skill_id, score: 2 })) });
  db.change("skill", { skill_id: archived, is_archived: 1, grade_level: "12" });
  db.change("skill", { skill_id: formerSchools, person_id: null, org_id: DEMO.school2 });
  db.change("skill", { skill_id: leftBehind, person_id: null });
  const listed = async (place: object) => {
    const params = { ...room12, ...place, use_class_grade_level: true };
    const { sections } = (await teacher.get<SkillsInfo>("/api/skills/skills_info", params)).response;
    return sections.flatMap(({ objects }) => objects).filter(({ id }) => skills.includes(id));
  };
  // With the post named, all three are listed despite the filter by grade. Without it none is, so
  // the post is what makes the difference.
  expect((await listed({ item_id })).map(({ name }) => name).sort()).toEqual([
    "Humming",
    "Whistling",
    "Yodelling",
  ]);
  expect(await listed({})).toEqual([]);
  const [first, ...rest] = skills;
  const updates = [{ skill_id: first, score: 3 }];
  // One request gives a new score to the first skill and takes off the other two, so exactly one
  // is left.
  expect(await change({ updates, deletes: rest.map((skill_id) => ({ skill_id })) })).toMatchObject([
    { skill_id: first, score: 3 },
  ]);

  // Nobody else could mend a mistake in the words of who has left.
  const rename = async (caller: typeof teacher) =>
    (await caller.post("/api/skills/update_skill", { skill_id: leftBehind, name: "Singing" })).outcome;
  // The skill has no owner and was just taken off the post, so nothing connects this teacher with
  // it.
  expect(await rename(teacher)).toBe(403);
  await change({ updates: [] });
  // Back on the post, by way of the database. Now the teacher may correct the name, while the new
  // teacher is still refused.
  db.put("item_skill", { item_id, skill_id: leftBehind, score_date: 0 });
  expect([await rename(teacher), await rename(kivora.as(DEMO.newTeacher))]).toEqual(["OK", 403]);
});

test("stars given on a page that knows the former number of them mean the same", async () => {
  const { item_id } = await post(teacher, DEMO.room12, { a: {} }, ofFelix);
  const skill_id = (await teacher.post("/api/skills/create_skill_v2", { name: "Jumping" })).response.skill_id;
  const scoreOf = async (score: number, scale?: number) => {
    const update_dict = { updates: [{ skill_id, score, scale }] };
    const { response } = await teacher.post("/api/skills/update_item_assessments", { item_id, update_dict });
    return response.item.assessments[0].score;
  };
  // With a scale of 6, full marks become 4. A score of 1 stays 1, though 4/6 of it is less than
  // one, so a given star doesn't vanish, and 0 stays 0. Without a scale the 3 is taken as it is.
  // The calls run one after another, since each overwrites the score of the same skill.
  expect([await scoreOf(6, 6), await scoreOf(1, 6), await scoreOf(0, 6), await scoreOf(3)]).toEqual([
    4, 1, 0, 3,
  ]);
});

test("a school has each quick code once, as its files know skills by them", async () => {
  const admin = kivora.as(DEMO.schoolAdmin);
  const org_id = DEMO.school;
  const create = (code: string) => admin.post("/api/skills/create_skill", { org_id, code, name: "Juggles" });
  // Upper and lower case count as the same code, so "j.1" is taken.
  expect([(await create("J.1")).outcome, (await create("j.1")).outcome]).toEqual(["OK", 400]);
  const { skill_id } = (await create("J.2")).response;
  const rename = (code: string) => admin.post("/api/skills/update_skill", { skill_id, org_id, code });
  // Changing J.2 to J.1 meets another skill and fails. Changing it to "j.2" meets just the skill
  // itself, which must not count as taken.
  expect((await rename("J.1")).outcome).toBe(400);
  // What the page doesn't send, a colleague may have changed.
  expect((await rename("j.2")).response).toMatchObject({ code: "j.2", name: "Juggles" });
  // Created out of order on purpose. Sorted as plain text J.12 would come before J.4; the list has
  // to compare the numbers. The skill "j.2" is missing from the expectation because the filter
  // looks for a capital J.
  for (const code of ["J.12", "J.4"]) await create(code);
  const { sections } = (await admin.get<SkillsInfo>("/api/skills/skills_info", { org_id })).response;
  const codes = sections.flatMap(({ objects }) => objects).map(({ code }) => code);
  expect(codes.filter((code) => code?.startsWith("J."))).toEqual(["J.1", "J.4", "J.12"]);
});

test("of two teachers who decide about a post at the same moment, the later one hears of it", async () => {
  // Each takes the post as it was when first read, so the second decision works with a version
  // from before the first.
  const decide: Record<string, (item: ItemRecord) => Promise<Reply>> = {
    approve: ({ item_id: obj_id, version }) =>
      teacher.post("/api/class/bulk_approve_items_v3", {
        ...room12,
        item_approval_info: { item_approval_info: [{ obj_id, version }] },
      }),
    sendBack: ({ item_id, version }) =>
      kivora
        .as(DEMO.schoolAdmin)
        .post("/api/class/send_back_as_draft_item", { item_id, version, has_waited: true }),
    delete: ({ item_id }) => teacher.post("/api/item/delete", { item_id }),
  };
  for (const [first, second, words] of [
    ["approve", "sendBack", "This has already been approved."],
    ["sendBack", "approve", "This is a draft now."],
    ["delete", "approve", "This no longer exists."],
    // It is as they want it.
    ["approve", "approve", undefined],
  ] as const) {
    // A new post for every pair, made by a student so that it waits for approval.
    const item = await post(felix, DEMO.room12, { a: {} }, {}, asFelix);
    expect((await decide[first]!(item)).outcome).toBe("OK");
    const { error } = await decide[second]!(item);
    // The names of both decisions are part of the comparison, so a failure shows which pair it
    // was.
    expect([first, second, error?.error_title]).toEqual([first, second, words]);
  }
  // It was on show already when somebody changed it.
  const shown = await post(teacher, DEMO.room12);
  // Raises the version as an edit would. The reply must then speak of a change: the post was on
  // show from the start, so "already been approved" would be wrong.
  service.db.run("UPDATE item SET version = version + 1 WHERE item_id = @item_id", {
    item_id: shown.item_id,
  });
  const { item_id, version } = shown;
  const late = await teacher.post("/api/class/send_back_as_draft_item", { item_id, version });
  expect(late.error?.error_title).toBe("This has changed.");
});

test("careless lists and numbers never make the service fail", async () => {
  // A limit that isn't whole, and null where an object belongs. Each request has to end as "OK"
  // and not in an error of the service.
  const replies = [
    teacher.get("/api/class/feed_v2", { ...room12, limit: 1.5 }),
    teacher.post("/api/class/bulk_approve_items_v3", {
      ...room12,
      item_approval_info: { item_approval_info: [null] },
    }),
    teacher.post("/api/skills/update_item_assessments", {
      item_id: (await post(teacher, DEMO.room12)).item_id,
      update_dict: { updates: [null], deletes: [null] },
    }),
  ];
  expect((await Promise.all(replies)).map(({ outcome }) => outcome)).toEqual(["OK", "OK", "OK"]);
});

test("the queue speaks of new posts only when one waits, the journal when one is to be seen", async () => {
  // Taken once, so every question below is about what has come since the test began.
  const timestamp = service.now();
  const hasNews = async (path: string) =>
    (await teacher.get(path, { ...room12, timestamp })).response.should_refresh as boolean;
  const news = async () => [
    await hasNews("/api/class/feed/should_refresh_v2"),
    await hasNews("/api/class/approval_queue_v2/should_refresh"),
  ];
  expect(await news()).toEqual([false, false]);
  const waiting = await post(felix, DEMO.room12, { a: {} }, {}, asFelix);
  expect(await news()).toEqual([false, true]);
  // Without this the student's post would still wait, and the last expectation for the queue could
  // not be false.
  await teacher.post("/api/item/delete", { item_id: waiting.item_id });
  await post(teacher, DEMO.room12);
  expect(await news()).toEqual([true, false]);
});
