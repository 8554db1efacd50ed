/*
 * Follows one class's blog through creation, lookup, connection by another class, passwords and
 * edits. The tests share one service and the blog made before the first of them, and they run in
 * order on what the earlier ones leave behind. A test that archives the class or sets a password
 * therefore has to undo it at its end.
 */
import { expect, test } from "vitest";
import { subdomainIn } from "../../../src/core/shared/blog_address";
import { post } from "../../journal/test_posts";
import { DEMO } from "../../people/demo";
import { startTestService, type Caller } from "../../test_service";

const kivora = await startTestService();
const { service } = kivora;
const [teacher, neighbour] = [kivora.as(DEMO.teacher), kivora.as(DEMO.twoSchools)];
const room12 = { class_id: DEMO.room12 };
const harbour = { class_id: DEMO.harbour };

// The classes begin without those of the demo.
service.db.run("DELETE FROM blog");
// Posts still marked as published would show up in the feed and spoil the counts below, which
// expect exactly one.
service.db.run("UPDATE item SET is_on_blog = 0");

/**
 * The extra parameters come last, so a test can replace a default such as the subdomain.
 */
const create = (caller: Caller, classId: string, params: object = {}) =>
  caller.post("/api/class/blog/create", {
    class_id: classId,
    subdomain: "room-12",
    name: "Room 12",
    show_folders: "1",
    ...params,
  });
const { blog } = (await create(teacher, DEMO.room12)).response;
const felixs = { tagged_person_id_list: ["person.felix"], tag_id_list: ["tag.3"] };
const published = await post(teacher, DEMO.room12, { a: {} }, felixs);
/**
 * It has the same student and folder as the published one, so a count of 1 below proves that
 * unpublished posts are left out.
 */
const unpublished = await post(teacher, DEMO.room12, { a: {} }, felixs);
await teacher.post("/api/item/add_blog", { item_id: published.item_id });

/**
 * Reads for the harbour class unless a test passes another class_id, as room12 does.
 */
const feed = (caller: Caller, params: object = {}) =>
  caller.get("/api/class/blog/public/feed", {
    ...harbour,
    blog_id: blog.id,
    include_dashboard: "1",
    ...params,
  });

test("a new blog switches the class's own switches on, and there is one for each class", async () => {
  expect(blog.url).toBe(`${service.pageOrigin}/blog/room-12`);
  const { response } = await teacher.get("/api/class/info_v2", room12);
  expect(response).toMatchObject({ blog_id: blog.id, blog_enabled: true, can_student_blog: true });
  // The address is free, so the refusal comes from the class having a blog already. In the next
  // line the class has none, and the address is refused because capitals don't make it a different
  // one.
  expect((await create(teacher, DEMO.room12, { subdomain: "another" })).outcome).toBe(409);
  expect((await create(neighbour, DEMO.harbour, { subdomain: "ROOM-12" })).outcome).toBe(400);
  const check = async (subdomain: string) =>
    (await neighbour.get("/api/class/blog/subdomain_available", { subdomain })).response.available;
  // In order: taken, though written with a capital; free; not allowed for its space; not allowed
  // for its slash.
  expect([await check("Room-12"), await check("harbour"), await check("a b"), await check("a/b")]).toEqual([
    ...[false, true, false, false],
  ]);
});

test("teachers read which archived class of theirs keeps an address, and nobody else does", async () => {
  service.db.change("class", { ...room12, archive_date: 1 });
  const check = async (caller: Caller) =>
    (await caller.get("/api/class/blog/subdomain_available", { subdomain: "room-12" })).response.message;
  expect([await check(teacher), await check(neighbour)]).toEqual([
    'The blog of your archived class "Room 12" has this address.',
    "Another blog has this address already.",
  ]);
  // The following tests read this class as an active one.
  service.db.change("class", { ...room12, archive_date: null });
});

test("the blog shows what was published, under first names alone", async () => {
  const { response } = await feed(teacher, room12);
  expect(response.items.objects.map(({ item }: any) => item.item_id)).toEqual([published.item_id]);
  expect(response.dashboard_info).toMatchObject({ item_count: 1, blog: { name: "Room 12" } });
  const students = await teacher.get("/api/class/blog/public/students_filter", {
    ...room12,
    blog_id: blog.id,
  });
  expect(students.response.students.objects).toMatchObject([{ name: "Felix", count: 1 }]);
  const folders = await teacher.get("/api/class/blog/public/tags_filter", { ...room12, blog_id: blog.id });
  expect(folders.response.tags.objects).toMatchObject([{ tag_name: "Science" }]);
  // Each reply is searched as text, so a surname would be found in whatever field it hides.
  for (const reply of [response, students.response]) expect(JSON.stringify(reply)).not.toMatch(/Marchetti/);
});

test.each([
  ["as the page of the blog shows it", (url: string) => url],
  ["with a slash, as browsers write it", (url: string) => `${url}/`],
  ["of one of its posts", (url: string) => ` ${url}/?from=mail#!/item/1 `],
  [
    "as a phone types it",
    (url: string) => url.replace(/^http:..(.)/, (_, first: string) => first.toUpperCase()),
  ],
  ["in capitals", (url: string) => url.toUpperCase()],
  ["from its path on", (url: string) => new URL(url).pathname],
  ["by its name alone", () => " Room-12/ "],
])("a blog is found by its address, %s", async (_, write) => {
  const { response } = await neighbour.post("/api/blog/lookup", { blog_subdomain: write(blog.url) });
  expect(response?.blog.id).toBe(blog.id);
});

test("a blog called blog is found, too", () => {
  // The path before a blog's name is the same word, so taking "blog/" away too eagerly would leave
  // nothing of these.
  const addresses = ["blog", "Blog/", "blog/blog", "https://kivora.test/blog/blog/#!/item/1"];
  expect(addresses.map((one) => subdomainIn(one).toLowerCase())).toEqual(addresses.map(() => "blog"));
});

test("a class reads another one's blog while it is connected and knows the password", async () => {
  const student = kivora.asClass(DEMO.harbour);
  const look = (params: object) =>
    neighbour.post("/api/blog/lookup", { blog_subdomain: "room-12", ...params });
  const connect = (params: object = {}) =>
    neighbour.post("/api/class/connected_blogs/connect", { ...harbour, blog_id: blog.id, ...params });
  const edit = (params: object) => teacher.post("/api/class/blog/edit", { blog_id: blog.id, ...params });

  // Nothing is connected yet. Looking the blog up in the next line shows it to the neighbour but
  // connects nothing, which takes a call of its own.
  expect((await feed(student)).outcome).toBe(404);
  expect((await look({})).response.blog).toMatchObject({ id: blog.id, name: "Room 12" });
  await connect();
  const { response } = await feed(student);
  const [{ item }] = response.items.objects;
  expect([item.item_id, item.share_token]).toEqual([published.item_id, undefined]);
  // Readers from another class may look and no more: no permission on the post is true, and the
  // share token is left out.
  expect(Object.values(item.permissions).some(Boolean)).toBe(false);

  // The blog has never had a password, so it can't be switched on without giving one.
  expect((await edit({ password_enabled: "1" })).outcome).toBe(400);
  expect((await edit({ password_enabled: "1", password: "beans" })).response.blog.password).toBe("beans");
  // The connection was made before there was a password, so it no longer opens the blog. 705 says
  // that a connection is out of date, 706 that a password has to be given, and a wrong one gets
  // 400.
  expect((await feed(student)).outcome).toBe(705);
  expect((await look({})).outcome).toBe(706);
  expect((await look({ password: "peas" })).outcome).toBe(400);
  expect((await connect()).outcome).toBe(706);
  expect((await connect({ password: "beans" })).outcome).toBe("OK");
  expect((await feed(student)).outcome).toBe("OK");
  // The blog's own class reads on without a password.
  expect((await feed(kivora.as(DEMO.teacher), room12)).outcome).toBe("OK");

  const open = async (item_id: string) =>
    (await student.get("/api/class/blog/public/get_item", { item_id })).outcome;
  // Knowing the id of an unpublished post doesn't help, even while the blog itself is open to the
  // reader.
  expect([await open(published.item_id), await open(unpublished.item_id)]).toEqual(["OK", 404]);
  await neighbour.post("/api/class/connected_blogs/remove", { ...harbour, blog_id: blog.id });
  // Ending the connection closes the feed and also the post that could be opened by its id a
  // moment ago.
  expect([(await feed(student)).outcome, await open(published.item_id)]).toEqual([404, 404]);

  // Who connects while it is open gives no password, and hasn't known it when it is asked for again.
  await edit({ password_enabled: "0" });
  await connect();
  expect((await feed(student)).outcome).toBe("OK");
  await edit({ password_enabled: "1" });
  expect((await feed(student)).outcome).toBe(705);
  // The blog is left without a password for the tests that follow.
  await edit({ password_enabled: "0" });
});

test("what a colleague has written about a blog is read before it is replaced", async () => {
  // An edit sends the description that its writer started from. The second call still says that it
  // was empty while "Beans" is saved, so it is refused; the third names "Beans" and goes through.
  const write = (description: string, former_description: string) =>
    teacher.post("/api/class/blog/edit", { blog_id: blog.id, description, former_description });
  expect((await write("Beans", "")).outcome).toBe("OK");
  expect((await write("Peas", "")).outcome).toBe(409);
  expect((await write("Peas", "Beans")).response.blog.description).toBe("Peas");
});

test("only the class's own teachers see and change its blog", async () => {
  for (const caller of [neighbour, kivora.as(DEMO.family), kivora.as(DEMO.student)]) {
    expect((await caller.get("/api/class/blog/get_info", { blog_id: blog.id })).outcome).toBe(403);
    expect((await caller.post("/api/class/blog/edit", { blog_id: blog.id, name: "Mine" })).outcome).toBe(403);
  }
  // Two teachers, each with a field of their own.
  const coteacher = kivora.as(DEMO.coteacher);
  // Both edits are sent together, each with just one field. If an edit wrote back the whole blog,
  // one teacher's change could undo the other's.
  await Promise.all([
    teacher.post("/api/class/blog/edit", { blog_id: blog.id, name: "Beans" }),
    coteacher.post("/api/class/blog/edit", { blog_id: blog.id, description: "What we grow" }),
  ]);
  const { response } = await teacher.get("/api/class/blog/get_info", { blog_id: blog.id });
  expect(response.blog).toMatchObject({ name: "Beans", description: "What we grow" });
});
