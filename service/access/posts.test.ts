/*
 * Starts one service with its database, puts five posts of different states into Room 12, and asks
 * over the service's own routes, as many callers, who sees a post and what each may do to it. Most
 * checks turn the answers into a string or a list and compare it whole, so a right too many fails
 * just as one too few. The tests share the service, the posts and the database and run from top to
 * bottom. A change that a test doesn't take back holds for those below it, so a new test belongs
 * where the state still suits it.
 */
import { expect, test } from "vitest";
import type { ItemRecord } from "../../src/core/records/item";
import { packPost, post, sendPost } from "../journal/test_posts";
import { DEMO } from "../people/demo";
import { startTestService, type Caller } from "../test_service";

/**
 * The service has to run before the tests are declared, because the posts and the callers in SEEN
 * are made while the module loads and `test.each` needs its table by then.
 */
const kivora = await startTestService();
const { service, visitor } = kivora;
const { db } = service;
const teacher = kivora.as(DEMO.teacher);
const room12 = { class_id: DEMO.room12 };

/**
 * A post by the teacher, tagged with one student. `fields` is spread last, so it can replace even
 * the tag list, as the post tagged with the whole class does below.
 */
const by = (student: string, fields = {}) =>
  post(teacher, DEMO.room12, { a: {} }, { tagged_person_id_list: [`person.${student}`], ...fields });
const felix = kivora.asClass(DEMO.room12, "person.felix");
/**
 * The order of the keys counts: `seenBy` joins the names in this order, and the test of links
 * expects its five results in it. A post added here changes ALL and those expectations as well.
 */
const posts: Record<string, ItemRecord> = {
  approved: await by("felix"),
  waiting: await post(felix, DEMO.room12, { a: {} }, {}, { user_id: "person.felix" }),
  draft: await by("felix", { is_draft: true }),
  private: await by("felix", { tag_id_list: ["tag.teacher_private"] }),
  amaras: await by("amara"),
};
/**
 * Read from the table and not from an answer, since an answer leaves the link out for those who
 * may not share, and the tests need it for posts that a visitor can't open.
 */
const share_token = (post: ItemRecord) =>
  db.get<{ share_token: string }>("SELECT share_token FROM item WHERE item_id = @id", { id: post.item_id })!
    .share_token;

// Aiko teaches Felix in another class of the school. Chloe and Jonas have left Room 12.
db.put("class_member", {
  class_id: DEMO.readingClub,
  person_id: "person.felix",
  role: "student",
  join_date: 1,
});
// Lou helps her there, and Kim has come to the school with a club of her own.
const chess = { class_id: "class.chess", org_id: DEMO.school, class_name: "Chess" };
db.put("class", { ...chess, create_date: 0, move_date: 2 });
// Lou and Kim get the same kind of rows, as teachers who joined at 1, and Felix is a student in
// both classes. That Kim sees "approved" and Lou nothing therefore rests on the classes and not on
// how the two are entered here.
for (const [class_id, name] of [
  [DEMO.readingClub, "lou"],
  ["class.chess", "kim"],
] as const) {
  const person_id = `person.${name}`;
  db.put("person", { person_id, display_name: name, create_date: 1 });
  db.put("class_member", { class_id, person_id, role: "teacher", join_date: 1 });
}
db.put("class_member", { class_id: "class.chess", person_id: "person.felix", role: "student", join_date: 1 });
/**
 * Sets only the date, so the row itself stays, and so do the person's memberships of other
 * classes.
 */
const leave = (personId: string) =>
  db.run("UPDATE class_member SET leave_date = 2 WHERE person_id = @personId AND class_id = @classId", {
    personId,
    classId: DEMO.room12,
  });

/**
 * The same child as the classmate on the class's device, but signed in for home. The two differ by
 * one post in SEEN: "approved amaras" in class, "amaras" alone at home.
 */
const amaraAtHome = kivora.as("person.amara", "home_learning");

const ALL = "approved waiting draft private amaras";
/**
 * Each row names a caller and the posts that open for them, in the order of the keys in `posts`.
 * Rows are best read in pairs: Felix loses "amaras" when he moves from the class's device to his
 * home, and a device that names a teacher sees no more than one without a name. Nobody but the
 * teacher and the two administrators gets "private", not even Felix, who is tagged in it.
 */
const SEEN: [who: string, caller: Caller, sees: string, params?: object][] = [
  ["a teacher", teacher, ALL],
  ["a school administrator", kivora.as(DEMO.schoolAdmin), ALL],
  ["the district's administrator", kivora.as(DEMO.districtAdmin), ALL],
  ["Felix", felix, "approved waiting draft amaras"],
  ["a classmate", kivora.asClass(DEMO.room12, "person.amara"), "approved amaras"],
  ["Felix at home", kivora.as("person.felix", "home_learning"), "approved waiting draft"],
  ["a classmate at home", amaraAtHome, "amaras"],
  ["a device without a name", kivora.asClass(DEMO.room12), "approved amaras"],
  ["a device that names a teacher", kivora.asClass(DEMO.room12, DEMO.teacher), "approved amaras"],
  ["Felix's family", kivora.as(DEMO.family), "approved"],
  ["another family", kivora.as(DEMO.family2), "amaras"],
  ["a family that waits to be let in", kivora.as(DEMO.pendingFamily), ""],
  ["a colleague who teaches Felix", kivora.as(DEMO.twoSchools), "approved"],
  ["whom a colleague has let into that class", kivora.as("person.lou"), ""],
  ["a colleague who has come with her class", kivora.as("person.kim"), "approved"],
  ["a teacher without a class", kivora.as(DEMO.newTeacher), ""],
  ["a student of another class", kivora.asClass(DEMO.room3, "person.obi"), ""],
  ["a visitor", visitor, ""],
  ["a visitor with a wrong link", visitor, "", { share_token: "x" }],
];

/**
 * Asks for the posts one by one and keeps the names of those that open. Any other outcome counts
 * as not seen, whatever its code, so an empty string means that none opened.
 */
async function seenBy(caller: Caller, params: object = {}): Promise<string> {
  const names: string[] = [];
  for (const [name, { item_id }] of Object.entries(posts)) {
    const { outcome } = await caller.get("/api/item_v2", { item_id, ...params });
    if (outcome === "OK") names.push(name);
  }
  return names.join(" ");
}

// Rows without a fourth entry pass undefined, for which `seenBy` falls back to no further
// parameters.
test.each(SEEN)("%s sees what is theirs to see", async (_who, caller, sees, params) => {
  expect(await seenBy(caller, params)).toBe(sees);
});

// The same post opens for its family and classmates without `load_content`, as SEEN shows, so a
// 404 here comes from asking for the content and not from the post being out of their sight.
test("what lies on a page, also below a bar, is for those who may change or copy it", async () => {
  const { item_id } = posts.approved!;
  // Needs a post that Felix made himself, for the teacher made the approved one and only tagged
  // him.
  const own = {
    item_id: (await post(felix, DEMO.room12, { a: {} }, {}, { user_id: "person.felix" })).item_id,
  };
  const link = share_token(posts.approved!);
  const outcomeOf = async (caller: Caller, params: object) =>
    (await caller.get("/api/item_v2", { load_content: "1", ...params })).outcome;
  // A template that an activity of this class uses. The nameless device of the class must get its
  // content, or its students couldn't draw on it.
  const { template_item_id } = db.get<{ template_item_id: string }>(
    "SELECT template_item_id FROM activity WHERE class_id = @class_id AND template_item_id IS NOT NULL",
    room12,
  )!;
  const asked: [string, Caller, object, "OK" | 404][] = [
    ["its teacher", teacher, { item_id }, "OK"],
    ["who has its link", visitor, { item_id, share_token: link }, 404],
    ["who has its link and an account", kivora.as(DEMO.newTeacher), { item_id, share_token: link }, 404],
    ["its family", kivora.as(DEMO.family), { item_id }, 404],
    ["a classmate", kivora.asClass(DEMO.room12, "person.amara"), { item_id }, 404],
    ["its maker, who may not change it", kivora.as("person.felix"), own, "OK"],
    ["who draws on a template", kivora.asClass(DEMO.room12), { item_id: template_item_id }, "OK"],
  ];
  for (const [who, caller, params, outcome] of asked) {
    // The name stands on both sides so that a failure tells which row it was.
    expect([who, await outcomeOf(caller, params)]).toEqual([who, outcome]);
  }
});

test("a link opens its post while that is approved and not private, and nothing else", async () => {
  const { item_id } = posts.approved!;
  // The comment and the like are there to be found: without them the check that an answer holds no
  // such words would pass for want of anything to leak.
  await teacher.post("/api/item/add_comment", { item_id, comment_text: "Well done!" });
  await teacher.post("/api/item/add_like", { item_id });
  const opened = await Promise.all(
    Object.values(posts).map(async (item) => {
      const params = { item_id: item.item_id, share_token: share_token(item) };
      const { response } = await visitor.get<{ item: ItemRecord }>("/api/item_v2", params);
      // Whose it is, and what others say to it, stays in the class.
      expect(JSON.stringify(response ?? {})).not.toMatch(/Marchetti|Priya|Well done/);
      // Gives false for a post that opens with no permission at all, true if it grants one, and
      // undefined if it doesn't open.
      return response && Object.values(response.item.permissions).some(Boolean);
    }),
  );
  // So "approved" and "amaras" open and allow nothing, while "waiting", "draft" and "private" stay
  // shut even with their own right link.
  expect(opened).toEqual([false, undefined, undefined, undefined, false]);
  // Whoever may not share a post isn't told its link either.
  for (const caller of [kivora.as(DEMO.family), kivora.asClass(DEMO.room12, "person.amara")]) {
    const { response } = await caller.get("/api/item_v2", { item_id: posts.approved!.item_id });
    expect(response.item.share_token).toBeUndefined();
  }
});

test("who leaves the class leaves its posts behind", async () => {
  // Both callers are made while the two are still members, so what they lose afterwards is lost by
  // leaving and not by a sign-in that failed.
  const [chloe, coteacher] = [kivora.asClass(DEMO.room12, "person.chloe"), kivora.as(DEMO.coteacher)];
  expect(await seenBy(coteacher)).toBe(ALL);
  // Neither is brought back, so the tests below can't count on Chloe or the co-teacher in Room 12.
  leave("person.chloe");
  leave(DEMO.coteacher);
  expect(await seenBy(coteacher)).toBe("");
  // The device stays the class's, but no longer speaks for her.
  const { response } = await chloe.get("/api/auth/auth_or_class_user_info");
  expect(response.auth_user).toBeFalsy();
});

test("at home nobody sees a classmate's work, whichever way they come to it", async () => {
  const { item_id } = posts.approved!;
  // The code carries the post's valid link, which opens it for a visitor. Amara at home is refused
  // all the same, while the class's device gets through with the same code.
  const qr_code = `${service.pageOrigin}/pages/shared_item?item_id=${item_id}&share_token=${share_token(posts.approved!)}`;
  const scan = async (caller: Caller) => (await caller.get("/api/qr_code/scan", { qr_code })).outcome;
  expect([await scan(kivora.asClass(DEMO.room12, "person.amara")), await scan(amaraAtHome)]).toEqual([
    "OK",
    404,
  ]);
  expect((await amaraAtHome.post("/api/item/add_like", { item_id })).outcome).toBe(404);
  expect((await amaraAtHome.post("/api/item/add_comment", { item_id, comment_text: "Oh!" })).outcome).toBe(
    404,
  );

  const feed = await amaraAtHome.get("/api/class/feed_v2", { ...room12, limit: 100 });
  const calendar = await amaraAtHome.get("/api/class/calendar/count", room12);
  const others = ({ people_tags }: ItemRecord) =>
    people_tags.objects.every(({ person_id }) => person_id !== "person.amara");
  const items: ItemRecord[] = feed.response.items.objects.map(({ item }: { item: ItemRecord }) => item);
  // The count is checked too, because an empty feed would also hold no classmate's work.
  expect([items.length > 0, items.filter(others)]).toEqual([true, []]);
  const days: { count: number }[] = calendar.response.counts.objects;
  // The calendar must count just what the feed lists, or its numbers would tell of posts that are
  // kept from her. This holds only while she has no more than the 100 posts that the feed was
  // asked for.
  expect(days.reduce((sum, { count }) => sum + count, 0)).toBe(items.length);
});

test("what the settings of a class open and close", async () => {
  const classmate = kivora.asClass(DEMO.room12, "person.amara");
  // Not by a request: the service would sign the students out as well.
  const set = (settings: object) => db.change("class", { ...room12, settings });
  set({ approved_items_visible_to_class: false });
  expect([await seenBy(classmate), await seenBy(felix)]).toEqual(["amaras", "approved waiting draft"]);
  // Opens the first setting again before it closes the next, so that each check sees the effect of
  // one alone.
  set({ approved_items_visible_to_class: true, parent_access: false });
  expect(await seenBy(kivora.as(DEMO.family))).toBe("");
  // On a device that all share, nobody is known to be Felix.
  set({ parent_access: true, student_sign_in_mode_v2: "class_code" });
  // The same as the device without a name in SEEN: "waiting" and "draft" go, though the caller
  // still names Felix.
  expect(await seenBy(felix)).toBe("approved amaras");
  // Put back because later tests again rely on the class's device speaking for the student it
  // names.
  set({ student_sign_in_mode_v2: "class_code_single_student" });
});

test("families learn of no classmate from the lists of a class", async () => {
  const family = kivora.as(DEMO.family);
  const lists = ["/api/class/info_v2", "/api/class/students", "/api/class/feed/students_filter"];
  // Each list must hold exactly the one child, so a classmate, an empty list or a double entry
  // fails.
  for (const path of lists) {
    const { students } = (await family.get(path, room12)).response;
    expect(students.objects.map(({ display_name }: { display_name: string }) => display_name)).toEqual([
      "Felix Marchetti",
    ]);
  }
});

/**
 * Joins the names of the permissions that hold, in the order in which the answer gives them, so
 * the strings below depend on that order too. "can_like" becomes "like".
 */
const permissions = async (caller: Caller, item: ItemRecord) => {
  const { response } = await caller.get<{ item: ItemRecord }>("/api/item_v2", { item_id: item.item_id });
  const allowed = Object.entries(response.item.permissions).filter(([, holds]) => holds);
  return allowed.map(([name]) => name.replace("can_", "")).join(" ");
};

test("what they may do", async () => {
  const classmate = kivora.asClass(DEMO.room12, "person.amara");
  const family = kivora.as(DEMO.family);
  const { approved, draft } = posts as Record<"approved" | "draft", ItemRecord>;
  const byFelix = await post(felix, DEMO.room12, { a: {} }, {}, { user_id: "person.felix" });
  expect(await permissions(felix, byFelix)).toBe("like comment edit_folder delete edit_item");
  // Whoever didn't make it doesn't delete it, nor goes on with what the whole class has.
  expect(await permissions(felix, approved)).toBe("like comment edit_folder edit_item share");
  const tagged_person_id_list = db.column(
    "SELECT person_id FROM class_student WHERE class_id = @class_id",
    room12,
  );
  // This tag list replaces the one that `by` makes from "felix". It is a draft like `draft`, which
  // he may edit, and differs in that the whole class is tagged.
  const ofAll = await by("felix", { is_draft: true, tagged_person_id_list });
  expect(await permissions(felix, ofAll)).toBe("like comment");
  expect(await permissions(classmate, approved)).toBe("like comment");
  expect(await permissions(family, approved)).toBe("like comment translate_text");
  expect(await permissions(kivora.as(DEMO.twoSchools), approved)).toBe("translate_text");
  // Turning this off takes "edit_folder" and "edit_item" from the approved post, but a draft can
  // still be gone on with. It isn't turned on again below.
  await teacher.post("/api/class/edit", { ...room12, student_editing_enabled: "0" });
  expect(await permissions(felix, approved)).toBe("like comment share");
  expect(await permissions(felix, draft)).toContain("edit_item");
});

test("links that children and families share end with them, and while families may not share", async () => {
  const item = await by("felix");
  // `json()` turns the text "true" or "false" into a JSON boolean. Without it the settings would
  // hold a string.
  const allowSharing = (isAllowed: 0 | 1) =>
    db.run(
      `UPDATE class SET settings = json_set(settings, '$.parent_item_sharing_enabled', json(@isAllowed))
       WHERE class_id = @class_id`,
      { ...room12, isAllowed: isAllowed ? "true" : "false" },
    );
  const linkOf = async (caller: Caller): Promise<string | undefined> =>
    (await caller.get("/api/item_v2", { item_id: item.item_id })).response.item.share_token;
  const people = [teacher, felix, kivora.as(DEMO.family)];
  allowSharing(1);
  // Each of the three asks for the same post and gets a link of their own. The results of
  // `areOpen` come in this order: teacher, Felix, family.
  const links = await Promise.all(people.map(linkOf));
  const areOpen = () =>
    Promise.all(
      links.map(async (share_token) => {
        const { outcome, response } = await visitor.get("/api/item_v2", {
          item_id: item.item_id,
          share_token,
        });
        // Whoever has come by a link can give on no other.
        return outcome === "OK" && response.item.share_token === share_token;
      }),
    );
  expect(await areOpen()).toEqual([true, true, true]);
  allowSharing(0);
  // The teacher's link doesn't depend on the setting. The other two are shut but not lost, for the
  // same links open again once sharing is allowed.
  expect(await areOpen()).toEqual([true, false, false]);
  expect([await linkOf(felix), await linkOf(teacher)]).toEqual([undefined, links[0]]);
  allowSharing(1);
  db.run("UPDATE family SET approved = 0 WHERE parent_id = @family", DEMO);
  expect(await areOpen()).toEqual([true, true, false]);
  // Approved again before the tag is removed, so that the family's link is then shut by the
  // missing tag and not by this.
  db.run("UPDATE family SET approved = 1 WHERE parent_id = @family", DEMO);
  db.run("DELETE FROM item_person WHERE item_id = @item_id", { item_id: item.item_id });
  expect(await areOpen()).toEqual([true, false, false]);
});

/** Every way to change a post, and who gets through: the same three people, whatever the page shows them. */
const CHANGES: [path: string, params: object, admitted: string][] = [
  ["/api/item/add_like", {}, "teacher classmate family"],
  ["/api/item/remove_like", {}, "teacher classmate family"],
  ["/api/item/add_comment", { comment_text: "Well done!" }, "teacher classmate family"],
  ["/api/item/update_item_tags", { added_tag_id_list: "tag.1" }, "teacher"],
  [
    "/api/item/update_person_tags",
    { tagged_person_id_list: "person.hana", check_warnings: false },
    "teacher",
  ],
  ["/api/item/update_create_date", { create_date: 1_700_000_000 }, "teacher"],
  ["/api/skills/update_item_assessments", { update_dict: {} }, "teacher"],
  ["/api/item/private_notes/add", { type: "text", comment_text: "Ask him about it" }, "teacher"],
  ["/api/item/pin", {}, "teacher"],
  ["/api/item/unpin", {}, "teacher"],
  ["/api/class/send_back_as_draft_item", {}, "teacher"],
  ["/api/item/delete", {}, "teacher"],
];

test("what a class has turned off or ended meanwhile is said in words, not as missing access", async () => {
  const classmate = kivora.asClass(DEMO.room12, "person.amara");
  const { item_id } = posts.approved!;
  const say = (comment_text: string) => classmate.post("/api/item/add_comment", { item_id, comment_text });
  // Written while comments are still on, so that there is one to change once they are off.
  const { comment_id } = (await say("Nice")).response;
  expect((await say("e".repeat(5001))).outcome).toBe(400);
  await teacher.post("/api/class/edit", {
    ...room12,
    student_comments_enabled: "0",
    student_likes_enabled: "0",
  });
  const change = () => classmate.post("/api/item/edit_comment", { comment_id, comment_text: "Oh!" });
  const isOff = { outcome: 409, error: { error_title: "Comments are switched off here." } };
  // A change meets the same rule as a new comment: for a student `whyNotComment` looks at
  // `student_comments_enabled`, finds it off and gives this sentence, which the page can show.
  expect([await say("Oh!"), await change()]).toMatchObject([isOff, isOff]);
  expect((await classmate.post("/api/item/add_like", { item_id })).outcome).toBe(409);
  // Turned on again because the last test expects the classmate to like and comment.
  await teacher.post("/api/class/edit", {
    ...room12,
    student_comments_enabled: "1",
    student_likes_enabled: "1",
  });

  const isArchived = { error: { error_title: "This class is archived" } };
  const { entries } = packPost(DEMO.archived, { a: {} });
  expect(await sendPost(teacher, entries)).toMatchObject(isArchived);
  const [last] = kivora.service.db.column<string>(
    "SELECT item_id FROM item WHERE class_id = @archived",
    DEMO,
  );
  const { item } = (await teacher.get<{ item: ItemRecord }>("/api/item_v2", { item_id: last! })).response;
  // An archived class takes no new posts, but its teacher may still edit those it has.
  expect(item.permissions).toMatchObject({ can_edit_item: true, can_duplicate: false });
  const sendBack = teacher.post("/api/class/send_back_as_draft_item", { item_id: last! });
  expect(await sendBack).toMatchObject(isArchived);
  // The edit carries `is_draft`, which comes close to the sending back that was just refused. It
  // goes through, and the post still answers with an approval status of 1.
  const { entries: draft } = packPost(DEMO.archived, { a: {} }, { item_id: last!, is_draft: true });
  expect((await sendPost(teacher, draft, { type: "update_item" })).response.approval_status).toBe(1);
});

test("the service asks for the right at every change, whatever id a request claims", async () => {
  // A post of its own, since the changes end by deleting it. They all use this one, so their order
  // matters: likes and comments come before it is sent back as a draft, which the classmate and
  // the family wouldn't see, and the deletion comes last.
  const { item_id } = await by("felix");
  // The teacher stands last so that the others are refused while the post is still there. Were it
  // deleted first, their failures would prove nothing about their rights.
  const people: Record<string, Caller> = {
    classmate: kivora.asClass(DEMO.room12, "person.amara"),
    family: kivora.as(DEMO.family),
    otherFamily: kivora.as(DEMO.family2),
    visitor,
    teacher,
  };
  for (const [path, params, admitted] of CHANGES) {
    const names: string[] = [];
    for (const [name, caller] of Object.entries(people)) {
      // All but the classmate send the teacher's id along, and it must gain them nothing: who gets
      // through has to follow from their sign-in.
      const claim = name === "classmate" ? {} : { user_id: DEMO.teacher };
      const { outcome } = await caller.post(path, { item_id, class_id: DEMO.room12, ...claim, ...params });
      if (outcome === "OK") names.push(name);
    }
    // Both sides are sorted because the callers are asked in another order than the table names
    // them.
    expect([path, names.sort().join(" ")]).toEqual([path, admitted.split(" ").sort().join(" ")]);
  }
});
