/*
 * Calls the public blog's routes on a running test service and checks what visitors, families,
 * students and teachers can read and write there. `ask` plays a visitor on the blog's own page
 * unless it gets another caller, while signed-in callers stand for demo people. The tests share
 * one service and its database, so their order matters: some put back what they changed, others
 * leave it for the next. Demo posts are addressed by their place in `POSTS`, counted from one.
 */
import { expect, test } from "vitest";
import { newRecaptchaToken } from "../accounts/recaptcha";
import { demoItemId } from "../journal/demo";
import { POSTS } from "../journal/demo/posts";
import { post } from "../journal/test_posts";
import { DEMO } from "../people/demo";
import { startTestService, type Caller } from "../test_service";
import { DEMO_BLOGS } from "./demo";

const kivora = await startTestService();
const { service, visitor } = kivora;
const teacher = kivora.as(DEMO.teacher);

/**
 * Without `_bundle` the request counts as one from inside the app, where a visitor isn't let in.
 * `params` are spread last, so a test can override both defaults, and an undefined `blog` falls
 * back to the open one.
 */
const ask = (path: string, params: object = {}, blog = DEMO_BLOGS.open, caller: Caller = visitor) =>
  caller.get(`/api/class/blog/public/${path}`, { _bundle: "webblog", blog_subdomain: blog, ...params });

const idsOf = ({ response }: Awaited<ReturnType<typeof ask>>): string[] =>
  response.items.objects.map(({ item }: any) => item.item_id);

/**
 * `findIndex` counts from zero and places count from one. Only the first post in that state is
 * found; if there were none, -1 + 1 would give place 0.
 */
const placeOf = (state?: string) => POSTS.findIndex((post) => post.state === state) + 1;

test("everybody reads what is published and approved, by first names, and nothing else", async () => {
  const first = await ask("feed", { limit: 6 });
  expect(idsOf(first)).toHaveLength(6);
  // The second page has no limit of its own and has to hold everything after the first six, or the
  // two lengths don't add up to `item_count`.
  const rest = await ask("feed", { start_key: first.response.items.last_key });
  const { item_count, blog, class_students } = (await ask("get_dashboard_info")).response;
  expect(idsOf(first).length + idsOf(rest).length).toBe(item_count);
  expect(blog).toMatchObject({ name: "Room 12’s Garden Blog", show_student_names: true });
  expect(class_students.objects[0]).toMatchObject({ name: "Amara" });
  for (const { response } of [first, rest]) {
    // Searching the whole reply as text also catches a surname in a nested field. The closing
    // quote after `private_notes` makes it match only where the name ends there.
    expect(JSON.stringify(response)).not.toMatch(/Marchetti|Featherstone|Raghunathan|seen_by|private_notes"/);
  }
  const { permissions } = first.response.items.objects[0].item;
  // `toEqual` compares the order too, so the permissions have to come in the order in which the
  // reply lists them.
  expect(Object.keys(permissions).filter((name) => permissions[name])).toEqual(["can_comment", "can_share"]);
});

test("who knows the id of a post that isn't on the blog gets nothing", async () => {
  const outcomeOf = async (place: number, caller?: Caller) =>
    (await ask("get_item", { item_id: demoItemId(place) }, undefined, caller)).outcome;
  const closed = [placeOf("waiting"), placeOf("draft"), placeOf("private"), placeOf("pinned")];
  // The place stands beside the outcome so that a failing comparison tells which post was
  // readable.
  for (const place of closed) expect([place, await outcomeOf(place)]).toEqual([place, 404]);
  // The class's own teacher reads the same blog as everybody there.
  expect([await outcomeOf(placeOf("draft"), teacher), await outcomeOf(1, teacher)]).toEqual([404, "OK"]);
  // The same published post as a visitor reads on the blog, but asked for without `_bundle`: being
  // public there doesn't open it in the app.
  const inApp = await visitor.get("/api/class/blog/public/get_item", { item_id: demoItemId(1) });
  expect(inApp.outcome).toBe(610);
});

test("a post that is taken back is gone at once, from the links that readers have shared, too", async () => {
  const item_id = demoItemId(1);
  // The token has to be read before the post is taken back, because `get_item` answers 404
  // afterwards.
  const { share_token } = (await ask("get_item", { item_id })).response.item;
  const openLink = async () => (await visitor.get("/api/item_v2", { item_id, share_token })).outcome;
  expect(await openLink()).toBe("OK");
  // It leads to no other link, which would outlive it.
  const stranger = kivora.as(DEMO.newTeacher);
  expect((await stranger.get("/api/item/qr_code", { item_id, share_token })).outcome).not.toBe("OK");
  await teacher.post("/api/item/remove_blog", { item_id });
  expect([(await ask("get_item", { item_id })).outcome, await openLink()]).toEqual([404, 610]);
  expect(idsOf(await ask("feed"))).not.toContain(item_id);
  // Puts the post back on the blog, since later tests read post 1 again.
  await teacher.post("/api/item/add_blog", { item_id });
});

test("a post is listed under the reader's day, its student and its folder", async () => {
  // Fourteen hours are 50400 seconds, far enough from UTC to move posts to another day. The same
  // offset has to go to the calendar and to the feed, or their days would differ.
  const reader = { _tz_offset: 14 * 3600 };
  const days = (await ask("calendar_count", reader)).response.counts.objects;
  const sum = days.reduce((total: number, { count }: any) => total + count, 0);
  expect(sum).toBe((await ask("get_dashboard_info")).response.item_count);
  // Each day's count has to match what the feed returns for that day's timestamp, so the two can't
  // draw the line between days differently.
  for (const { timestamp, count } of days) {
    expect(idsOf(await ask("feed", { ...reader, day_timestamp: timestamp }))).toHaveLength(count);
  }
  const folders = (await ask("tags_filter", { person_id: "person.beatriz" })).response.tags.objects;
  // The count belongs to this student's posts in the folder, so the feed needs both filters to
  // arrive at the same number.
  const [{ id: folder_id, count }] = folders;
  expect(idsOf(await ask("feed", { student_id: "person.beatriz", folder_id }))).toHaveLength(count);
});

test("a blog that shows no folders doesn't name them on its posts either", async () => {
  const { id: blog_id } = (await ask("get_dashboard_info")).response.blog;
  const foldersOn = async (show_folders: "0" | "1") => {
    await teacher.post("/api/class/blog/edit", { blog_id, show_folders });
    const { item } = (await ask("get_item", { item_id: demoItemId(1) })).response;
    return [item.tags.objects.length, item.tag_ids.length];
  };
  // The array is filled in order, so the blog is read with folders hidden first and is left
  // showing them. Hiding takes two entries from both lists: 2 to 0 named tags, and 3 to 1 ids. The
  // ids have to go as well, or they would still tell that folders exist.
  expect([await foldersOn("0"), await foldersOn("1")]).toEqual([
    [0, 1],
    [2, 3],
  ]);
});

test("a protected blog opens with its password, until that changes", async () => {
  const blog_subdomain = DEMO_BLOGS.protected;
  const item_id = demoItemId(POSTS.findIndex(({ classId }) => classId === DEMO.readingClub) + 1);
  const { blog_id } = service.db.get<{ blog_id: string }>("SELECT blog_id FROM blog WHERE subdomain = @s", {
    s: blog_subdomain,
  })!;
  const enter = async (password: string) =>
    (await visitor.post("/api/class/blog/public/check_password", { blog_subdomain, password })).response;
  // Uses a plain `fetch` because the token travels in a header, and names the blog by its id
  // instead of its subdomain.
  const read = async (path: string, token = "") => {
    const query = new URLSearchParams({ _bundle: "webblog", blog_id, item_id });
    const reply = await visitor.fetch(`/api/class/blog/public/${path}?${query}`, {
      headers: { BlogAuthorization: `Bearer ${token}` },
    });
    const { status, error_dict, response } = (await reply.json()) as any;
    return { outcome: status === "OK" ? "OK" : error_dict.error_code, response };
  };
  const READS = [
    "get_dashboard_info",
    "feed",
    "get_item",
    "students_filter",
    "tags_filter",
    "calendar_count",
  ];
  // The code of the blog is closed as well. `ping` isn't in this list because it answers "OK" even
  // without a token, as checked below.
  for (const path of [...READS, "qr_code"]) expect([path, (await read(path)).outcome]).toEqual([path, 705]);

  expect(await enter("butterfly")).toMatchObject({ is_valid: false });
  const { blog_token } = await enter(DEMO_BLOGS.password);
  for (const path of READS) expect([path, (await read(path, blog_token)).outcome]).toEqual([path, "OK"]);
  const { item } = (await read("get_item", blog_token)).response;
  // A share link opens a post without the blog's password, so a protected blog gives none, not
  // even to a reader who has entered it.
  expect([item.share_token, item.permissions.can_share]).toEqual([undefined, false]);

  const visits = () => service.db.count("SELECT num_visits FROM blog WHERE blog_id = @blog_id", { blog_id });
  // Both pings succeed, but only the one with a token counts: visits stay at 0 and then go to 1.
  expect([(await read("ping")).outcome, visits()]).toEqual(["OK", 0]);
  expect([(await read("ping", blog_token)).outcome, visits()]).toEqual(["OK", 1]);

  await teacher.post("/api/class/blog/edit", { blog_id, password: "damselfly" });
  // The token's signature covers the password's version, so the new password ends tokens that were
  // given for the old one.
  expect((await read("feed", blog_token)).outcome).toBe(705);
  // Twelve wrong guesses are more than the ten that `givePass` leaves free. After them even the
  // right password gets no response, which is why the result is undefined and not `is_valid:
  // false`.
  for (let guess = 0; guess < 12; guess++) await enter("butterfly");
  expect(await enter("damselfly")).toBeUndefined();
});

test("a post takes no more comments of visitors than a teacher can read", async () => {
  const item_id = demoItemId(1);
  const write = () =>
    visitor.post("/api/class/blog/public/add_anonymous_comment", {
      _bundle: "webblog",
      item_id,
      comment_text: "Bravo!",
      anonymous_author_name: "Nonno Carlo",
      g_recaptcha_response: newRecaptchaToken(service),
    });
  // Writes the comments straight into the database, past the checks of the route. The second call
  // uses the same 200 ids, so the waiting comments turn into approved ones and no longer count
  // against the limit.
  const flood = (is_approved: boolean) => {
    for (let index = 0; index < 200; index++) {
      const comment_id = `comment.flood-${index}`;
      service.db.put("item_comment", { comment_id, item_id, text: "!", is_approved, create_date: 0 });
    }
  };
  flood(false);
  expect((await write()).error?.error_title).toBe("Many comments wait here already.");
  flood(true);
  expect((await write()).outcome).toBe("OK");
  // Only the flood is removed. The "Bravo!" that got through stays on the post and waits for a
  // teacher.
  service.db.run("DELETE FROM item_comment WHERE comment_id LIKE 'comment.flood-%'");
});

test("comments of visitors wait for a teacher, and only who wrote one sees it meanwhile", async () => {
  const item_id = demoItemId(1);
  const write = (params: object = {}) =>
    visitor.post("/api/class/blog/public/add_anonymous_comment", {
      _bundle: "webblog",
      item_id,
      comment_text: "Bravo!",
      anonymous_author_name: "Nonno Carlo",
      g_recaptcha_response: newRecaptchaToken(service),
      ...params,
    });
  // Each attempt fails for one reason only: a made-up token, a name of nothing but a space, and a
  // post that is still a draft.
  expect((await write({ g_recaptcha_response: "made up" })).outcome).toBe(400);
  expect((await write({ anonymous_author_name: " " })).outcome).toBe(400);
  expect((await write({ item_id: demoItemId(placeOf("draft")) })).outcome).toBe(404);
  const { comments, num_comments } = (await write()).response;
  expect(comments.objects.at(-1)).toMatchObject({
    text: "Bravo!",
    is_approved: false,
    is_blog_comment: true,
    author: { display_name: "Nonno Carlo" },
  });
  const shown = async () => (await ask("get_item", { item_id })).response.item.num_comments;
  // The reply to the writer counts their waiting comment, the post as others read it doesn't,
  // hence one less. After the approval below both numbers agree.
  expect(await shown()).toBe(num_comments - 1);

  const queue = await teacher.get("/api/class/approval_queue_v2", { class_id: DEMO.room12 });
  const entry = queue.response.items.objects.find(({ comment }: any) => comment?.text === "Bravo!");
  expect(entry.comment.author.display_name).toBe("Nonno Carlo");
  // Approving takes the comment's version along with its id, both as the queue has just shown
  // them.
  const { comment_id: obj_id, version } = entry.comment;
  await teacher.post("/api/class/bulk_approve_items_v3", {
    class_id: DEMO.room12,
    item_approval_info: { item_approval_info: [{ obj_id, version }] },
  });
  expect(await shown()).toBe(num_comments);

  const family = kivora.as(DEMO.family2);
  const reply = await family.post("/api/class/blog/public/add_comment", {
    _bundle: "webblog",
    item_id,
    comment_text: "From Accra, too!",
  });
  // Having an account doesn't spare a family the wait, and the blog shows the first name only.
  expect(reply.response.comments.objects.at(-1)).toMatchObject({
    is_approved: false,
    author: { display_name: "Kwame" },
  });

  const { blog } = (await ask("get_dashboard_info")).response;
  // Comments stay switched off after this test. The tests below that write on this blog switch
  // them on first.
  await teacher.post("/api/class/blog/edit", { blog_id: blog.id, comments_enabled: "0" });
  expect((await write()).outcome).toBe(409);
});

test("what the class says to a post and likes in its journal stays there", async () => {
  const item_id = demoItemId(1);
  const family = kivora.as(DEMO.family);
  await family.post("/api/item/add_comment", { item_id, comment_text: "His reading helps him, too" });
  await family.post("/api/item/add_like", { item_id });
  const { item } = (await ask("get_item", { item_id })).response;
  const shared = await visitor.get("/api/item_v2", { item_id, share_token: item.share_token });
  const [entry] = (await ask("feed")).response.items.objects.filter(
    ({ item }: any) => item.item_id === item_id,
  );
  // The same post reaches a reader in three ways, by `get_item`, by its share link and in the
  // feed, and each has to leave out the class's own likes and comments.
  for (const post of [item, shared.response.item, entry.item]) {
    expect(post.liked_by.objects).toEqual([]);
    expect(post.comments.objects.filter(({ is_blog_comment }: any) => !is_blog_comment)).toEqual([]);
    // The number has to match the comments shown, or it would give away that hidden ones exist.
    expect(post.comments.objects.length).toBe(post.num_comments);
  }
});

test("what a student writes on the blog from inside the app waits for a teacher, also once it is corrected", async () => {
  const item_id = demoItemId(1);
  const student = kivora.asClass(DEMO.room12, "person.amara");
  const write = async (caller: Caller, comment_text: string) =>
    (await caller.post("/api/class/blog/public/add_comment", { item_id, comment_text })).response;
  const isShown = async (text: string) => {
    const { comments } = (await ask("get_item", { item_id })).response.item;
    return comments.objects.some((comment: any) => comment.text === text);
  };
  const { blog } = (await ask("get_dashboard_info")).response;
  const setComments = (comments_enabled: "0" | "1") =>
    teacher.post("/api/class/blog/edit", { blog_id: blog.id, comments_enabled });
  await setComments("1");
  const { comment_id } = await write(student, "Hello world");
  // The correction replaces the text of a comment that still waits. Neither wording may appear,
  // while the teacher's own comment is there at once.
  await student.post("/api/item/edit_comment", { comment_id, comment_text: "Hello, world!" });
  await write(teacher, "Welcome!");
  expect([await isShown("Hello world"), await isShown("Hello, world!"), await isShown("Welcome!")]).toEqual([
    ...[false, false, true],
  ]);

  await setComments("0");
  // With comments off even the teacher is refused; a refusal has no `response`, so `write` gives
  // undefined.
  for (const caller of [student, teacher]) expect(await write(caller, "Too late")).toBeUndefined();
});

test("a post of the whole class doesn't tell who is in it", async () => {
  const coteacher = kivora.as(DEMO.coteacher);
  const everybody = service.db.column("SELECT person_id FROM class_student WHERE class_id = @room3", DEMO);
  const { item_id } = await post(coteacher, DEMO.room3, { a: {} }, { tagged_person_id_list: everybody });
  await coteacher.post("/api/item/add_blog", { item_id });
  const listed = async () => {
    const { item_count, class_students } = (await ask("get_dashboard_info", {}, DEMO_BLOGS.empty)).response;
    return [item_count, class_students.objects.map(({ id, count }: any) => [id, count])];
  };
  // A post tagged with everybody counts as a post but lists no student, because the tags would
  // otherwise spell out the class list.
  expect(await listed()).toEqual([1, []]);
  const own = await post(coteacher, DEMO.room3, { a: {} }, { tagged_person_id_list: [everybody[0]!] });
  await coteacher.post("/api/item/add_blog", { item_id: own.item_id });
  // Once a student has a post of their own they are listed, and the post of the whole class counts
  // for them too: 1 + 1 = 2.
  expect(await listed()).toEqual([2, [[everybody[0], 2]]]);
});

test("a child who leaves the class leaves its blog with their name and their own posts, until they come back", async () => {
  const { db } = service;
  const own = await post(teacher, DEMO.room12, { a: {} }, { tagged_person_id_list: ["person.felix"] });
  await teacher.post("/api/item/add_blog", { item_id: own.item_id });
  // An earlier test has left the comments off, and the one by Felix below needs them on.
  db.run("UPDATE blog SET comments_enabled = 1");
  const felix = kivora.asClass(DEMO.room12, "person.felix");
  const shared = { item_id: demoItemId(1) };
  await felix.post("/api/class/blog/public/add_comment", { ...shared, comment_text: "I drew the root" });
  // Approves whatever waits, so that the comment by Felix is visible and his id can turn up as an
  // author.
  db.run("UPDATE item_comment SET is_approved = 1");

  const look = async () => {
    // The limit of 100 keeps the feed on one page; a shorter page could miss the post and look as
    // if it were gone.
    const [feed, list] = [await ask("feed", { limit: 100 }), await ask("students_filter")];
    const { item } = (await ask("get_item", shared)).response;
    return {
      isOwnThere: idsOf(feed).includes(own.item_id),
      named: item.people_tags.objects.map(({ name }: any) => name),
      isNamed: [feed, list, item].map((reply) => JSON.stringify(reply).includes("person.felix")),
    };
  };
  const there = { isOwnThere: true, named: ["Amara", "Felix"], isNamed: [true, true, true] };
  expect(await look()).toEqual(there);
  await teacher.post("/api/class/remove_student", { class_id: DEMO.room12, student_id: "person.felix" });
  expect(await look()).toEqual({ isOwnThere: false, named: ["Amara"], isNamed: [false, false, false] });
  // Leaving only dates the membership. Clearing that date brings back the post, the tag and the
  // comment without publishing anything anew.
  db.run("UPDATE class_member SET leave_date = NULL WHERE person_id = 'person.felix'");
  expect(await look()).toEqual(there);
});

test("who doesn't see classmates' work in the journal reads it on the blog as everybody does", async () => {
  const [own, classmates] = [demoItemId(1), demoItemId(2)];
  const words = "What we say among us";
  for (const item_id of [own, classmates]) {
    await teacher.post("/api/item/add_comment", { item_id, comment_text: words });
  }
  const [atSchool, atHome] = [kivora.as("person.amara"), kivora.as("person.amara", "home_learning")];
  const reads = async (caller: Caller, item_id: string) => {
    const { item } = (await caller.get("/api/class/blog/public/get_item", { item_id })).response;
    return [
      JSON.stringify(item.comments).includes(words),
      item.permissions.can_like,
      item.permissions.can_comment,
    ];
  };
  expect(await reads(atSchool, classmates)).toEqual([true, true, true]);
  expect(await reads(atHome, own)).toEqual([true, true, true]);
  // At home a student doesn't see what the class said about a classmate's post and can't like it,
  // but can still comment, as any reader of the blog can. Their own post keeps all three.
  expect(await reads(atHome, classmates)).toEqual([false, false, true]);
  const comment = { item_id: classmates, comment_text: "I saw it, too" };
  expect((await atHome.post("/api/class/blog/public/add_comment", comment)).outcome).toBe("OK");

  const { blog_id } = service.db.get<{ blog_id: string }>(
    "SELECT blog_id FROM blog WHERE subdomain = @protected",
    DEMO_BLOGS,
  )!;
  const open = async (caller: Caller) =>
    (await caller.get("/api/class/blog/public/feed", { blog_id })).outcome;
  const student = service.db.column(
    "SELECT person_id FROM class_student WHERE class_id = @readingClub",
    DEMO,
  )[0]!;
  // In the app a class's student reads the protected blog without a password, but not from home,
  // where it answers 404 as if it weren't there.
  expect([await open(kivora.as(student)), await open(kivora.as(student, "home_learning"))]).toEqual([
    "OK",
    404,
  ]);
});

test("a blog that is off or unknown says so", async () => {
  expect((await ask("get_dashboard_info", {}, "nobody")).error?.error_message).toMatch(/no blog/);
  await teacher.post("/api/class/edit", { class_id: DEMO.readingClub, blog_enabled: "false" });
  // A blog that is off answers 404 even though it has a password, and not the 705 that would ask
  // for one.
  expect((await ask("get_dashboard_info", {}, DEMO_BLOGS.protected)).outcome).toBe(404);
});

test("the code of a blog leads to it, and connects a class that scans it in the app", async () => {
  const { qr_code_url } = (await ask("qr_code")).response;
  expect((await fetch(qr_code_url)).headers.get("content-type")).toBe("image/png");
  // Scanning hands over the plain address of the blog's page. This blog has no password, so none
  // is required to connect.
  const { response } = await teacher.get("/api/qr_code/scan", {
    qr_code: `${service.pageOrigin}/blog/${DEMO_BLOGS.open}`,
  });
  expect(response).toMatchObject({ type: "CONNECTED_BLOG", require_password: false });
});
