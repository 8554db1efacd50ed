/*
 * Exercises the libraries, collections, share links and author profiles through the same HTTP
 * addresses that pages use, with several demo people as callers. All tests share one running
 * service and its database, so what one test publishes, edits or deletes is still so for the next.
 * The lesson "garden" is changed by several of them in turn, and the demo person of two schools is
 * gone after the test of the profile photo. Where no address produces a needed state, a test
 * writes to the database directly and then reads the outcome as a caller.
 */
import { expect, test } from "vitest";
import type {
  Activity,
  ActivityCollection,
  LibraryInfo,
  PublicProfile,
} from "../../src/core/records/activity";
import { removeUnusedFiles } from "../files/unused_files";
import { JPEG } from "../journal/test_posts";
import { DEMO } from "../people/demo";
import { startTestService, type Caller, type Reply } from "../test_service";
import { changeActivity, insertActivity } from "./activities";
import { demoActivityId, demoClassActivityId } from "./demo";

const kivora = await startTestService();
const teacher = kivora.as(DEMO.teacher);
const coteacher = kivora.as(DEMO.coteacher);
const staff = kivora.as(DEMO.staff);
const newTeacher = kivora.as(DEMO.newTeacher);
/**
 * Sent as it is where only the activity must be named, and spread into larger requests elsewhere.
 * The first test withdraws it again, so later ones find it unpublished.
 */
const moon = { prompt_id: demoActivityId("moon") };

/**
 * Takes the reply still pending, so that a call can be wrapped without an await of its own. The
 * cast checks nothing: after a refusal there may be no prompt, which is why the audiences helper
 * further down uses "?." on the result.
 */
const promptIn = async (reply: Promise<Reply>) => (await reply).response.prompt as Activity;

// Two readers mark the borders: the coteacher belongs to the author's school, the new teacher
// doesn't. After each step both read the same activity, which shows whom that step let in or shut
// out.
test("an activity is published to schools and the community, and withdrawn", async () => {
  const read = async (caller: Caller) => (await caller.get("/api/prompt", moon)).outcome;
  expect([await read(coteacher), await read(newTeacher)]).toEqual([403, 403]);
  const share = (orgs_shared_with: string) =>
    teacher.post("/api/prompt/add_to_school_library", { ...moon, orgs_shared_with, grade_levels: "2,3" });
  // The teacher can't publish to this second school, and a request that names nothing else counts
  // as one without a school.
  expect((await share(DEMO.school2)).error?.error_title).toBe("Please choose a school.");
  // Lists travel as text with commas and come back as arrays: "2,3" becomes ["2", "3"]. The
  // audience "org" joins "author" and doesn't replace it.
  expect(await promptIn(share(DEMO.school))).toMatchObject({
    orgs_shared_with: [DEMO.school],
    shared_org_names: ["Willowbrook Primary"],
    grade_levels: ["2", "3"],
    library_audiences: { objects: ["author", "org"] },
  });
  expect([await read(coteacher), await read(newTeacher)]).toEqual(["OK", 403]);
  // Whom a colleague invites to one class finds nothing else of the school.
  const { db } = kivora.service;
  // The same object later serves as the key for removing the membership. It has to go, because the
  // steps that follow need the new teacher as an outsider again.
  const guest = { class_id: DEMO.room12, person_id: DEMO.newTeacher };
  db.put("class_member", { ...guest, role: "teacher", join_date: 1 });
  const { response: list } = await newTeacher.get("/api/invite/teacher/activity/get_send_list");
  expect([await read(newTeacher), list.invite_list]).toEqual([403, []]);
  db.remove("class_member", guest);

  const submit = { ...moon, grade_levels: "2", subjects: "science" };
  const offered = promptIn(teacher.post("/api/prompt/library_v2/submission/submit_prompt", submit));
  // The author still reaches the dialog that takes it back.
  expect(await offered).toMatchObject({
    community_submission_status: "waiting_for_approval",
    permissions: { can_submit_to_community_library: true },
  });
  // Handing an activity in opens it to nobody. It waits in a queue until an editor approves it.
  expect(await read(newTeacher)).toBe(403);
  // Approval is a move between two audiences within one request: into the community, out of the
  // queue.
  const approve = {
    ...moon,
    add_audiences: "community_prod_v2",
    remove_audiences: "community_submission_queue",
  };
  expect((await coteacher.post("/api/prompt/editorial/settings", approve)).outcome).toBe(403);
  expect((await staff.post("/api/prompt/editorial/settings", approve)).outcome).toBe("OK");
  expect(await read(newTeacher)).toBe("OK");

  // The editors have approved what it was.
  const changed = await promptIn(share(DEMO.school));
  // Sharing sends the grades "2,3", while the activity was approved with "2". The call thus
  // changes something the editors have seen, and the approval falls back to waiting, although the
  // school was already chosen.
  expect(changed.community_submission_status).toBe("waiting_for_approval");
  await teacher.post("/api/prompt/library_v2/submission/remove_prompt", moon);
  // Being of the school is enough to read, but not to take a colleague's activity out of its
  // library. The administrator of the school may do it without being the author.
  expect((await coteacher.post("/api/prompt/remove_from_school_library", moon)).outcome).not.toBe("OK");
  await kivora.as(DEMO.schoolAdmin).post("/api/prompt/remove_from_school_library", moon);
  // Both doors are shut by now, the community by the author and the school by its administrator,
  // so the two readers are back where they began.
  expect([await read(coteacher), await read(newTeacher)]).toEqual([403, 403]);
});

// The part has no approval of its own. It is readable through that of its lesson, so an edit to
// the part must send the whole lesson back to the queue, or unseen text would stay public under an
// old approval.
test("who changes a part of an approved lesson offers the lesson again", async () => {
  // The teacher works on a copy of the lesson, so "garden" itself stays approved for the tests
  // that come later.
  const copied = { prompt_id: demoActivityId("garden"), save_immediately: true };
  const { response } = await teacher.post("/api/prompt/create_user_copy", copied);
  const { prompt_id: lesson, contained_prompt_ids } = response.duplicated_prompt;
  const [prompt_id] = contained_prompt_ids;
  const approved = { prompt_id: lesson, add_audiences: "community_prod_v2" };
  await teacher.post("/api/prompt/library_v2/submission/submit_prompt", { prompt_id: lesson });
  await staff.post("/api/prompt/editorial/settings", approved);
  // Reads the part, not the lesson, and as somebody outside the school, who can reach it only by
  // way of the community.
  const readPart = async () => (await newTeacher.get("/api/prompt", { prompt_id })).outcome;
  expect(await readPart()).toBe("OK");
  expect((await teacher.post("/api/prompt/edit", { prompt_id, text: "Buy seeds here!" })).outcome).toBe("OK");
  expect(await readPart()).toBe(403);
  expect(await promptIn(teacher.get("/api/prompt", { prompt_id: lesson }))).toMatchObject({
    community_submission_status: "waiting_for_approval",
  });
});

test("what its author takes off their own shelf stays with those who have it, too", async () => {
  const written = await promptIn(teacher.post("/api/prompt/add", { name: "Snail Maps" }));
  const { prompt_id } = written;
  const unsave = () => teacher.post("/api/prompt/library_v2/unbookmark_prompt", { prompt_id });
  const audiences = async (caller: Caller) =>
    (await promptIn(caller.get("/api/prompt", { prompt_id })))?.library_audiences?.objects;
  // Gives three different answers: undefined when the shelf doesn't show the activity, "" when it
  // shows it but the teacher has no copy of their own, and otherwise the id of that copy.
  const shelf = async (name: string) => {
    const page = await (await teacher.fetch(`/pages/activity_library/${name}?query=snail+maps`)).text();
    return /data-user-prompt-id="([^"]*)"/.exec(page)?.[1];
  };
  await teacher.post("/api/prompt/add_to_school_library", { prompt_id, orgs_shared_with: DEMO.school });
  // Pressed twice on purpose. The first press takes away "author" and leaves "org"; the second
  // finds nothing of the teacher's to take and must not delete what the school still has.
  for (let press = 0; press < 2; press++) await unsave();
  expect([await audiences(coteacher), await shelf("my_library"), await shelf("school")]).toEqual([
    ["org"],
    undefined,
    "",
  ]);

  const { response } = await teacher.post("/api/prompt/library_v2/bookmark_prompt", { prompt_id });
  // Authors who save their own activity again get the very same one back, not a copy, so its id is
  // equal to the first.
  expect([response.duplicated_prompt.prompt_id, await shelf("my_library")]).toEqual([prompt_id, prompt_id]);

  // Once nobody else has it, it is theirs again, and theirs to lose.
  await unsave();
  // Whoever has saved it has their copy before them.
  const admin = kivora.as(DEMO.schoolAdmin);
  // Each of the two gets a copy. The reply already says whether this person may take the activity
  // from the school library: the administrator may, the coteacher may not.
  const saved = await Promise.all(
    [admin, coteacher].map(async (caller) => {
      const { response: own } = await caller.post("/api/prompt/library_v2/bookmark_prompt", { prompt_id });
      return own.duplicated_prompt as Activity;
    }),
  );
  expect(saved.map(({ permissions }) => permissions!.can_remove_from_org_library)).toEqual([true, false]);
  // The id is that of the administrator's copy, not of the shared original. Removal has to find
  // its way from the copy to the original, and a second press must succeed as well, though nothing
  // is left to remove.
  const remove = { prompt_id: saved[0]!.prompt_id };
  for (let press = 0; press < 2; press++) {
    expect((await admin.post("/api/prompt/remove_from_school_library", remove)).outcome).toBe("OK");
  }
  expect([await audiences(teacher), await shelf("my_library")]).toEqual([["author"], prompt_id]);
  await unsave();
  // 404 and not 403: with no school holding it, taking it off the shelf deletes it.
  expect((await teacher.get("/api/prompt", { prompt_id })).outcome).toBe(404);
});

test("Kivora's editors put a lesson together, from copies of what is a colleague's", async () => {
  const lesson = { prompt_id: demoActivityId("garden") };
  const { response } = await staff.get("/api/prompt/editorial/settings", lesson);
  const [first, second, third] = response.current_settings.contained_prompt_ids as string[];
  expect(response.contained_prompts.objects).toHaveLength(3);
  await staff.post("/api/prompt/editorial/settings", { ...lesson, add_audiences: "kivora_content" });
  const own = await promptIn(teacher.post("/api/prompt/add", { name: "Private plans" }));
  // Builds the new list from the third part, the added activity and the first part, so the second
  // drops out. The search words and the duration go along each time, which shows that one request
  // can change the lesson's list and its other fields together.
  const order = (added: string) =>
    staff.post("/api/prompt/editorial/settings", {
      ...lesson,
      contained_prompt_ids: [third, added, first].join(","),
      search_keywords: "soil",
      editorial_duration_description: "15-30 min",
    });
  // An editor can't pull a teacher's unpublished activity into a lesson by knowing its id.
  expect((await order(own.prompt_id)).outcome).toBe(403);
  await order(demoActivityId("weather"));
  const after = (await staff.get("/api/prompt/editorial/settings", lesson)).response;
  expect(after.current_settings.search_keywords).toBe("soil");
  const inLibrary = (await newTeacher.get("/api/prompt", lesson)).response.prompt;
  expect(inLibrary.editorial_duration_description).toBe("15-30 min");
  const names = after.contained_prompts.objects.map(({ name }: Activity) => name);
  // The names stand in the order that was sent: third, added, first.
  expect(names).toEqual(["The First Leaves", "My Weather Diary", "What Does a Seed Need?"]);
  const places = after.contained_prompts.objects.map((one: Activity) => one.library_audiences!.objects);
  // The parts take on the audience of their lesson, and so does the copy that has just been added.
  // Without it readers could open the lesson but not its parts.
  expect(places.every((audiences: string[]) => audiences.includes("kivora_content"))).toBe(true);
  const { response: weather } = await staff.get("/api/prompt", { prompt_id: demoActivityId("weather") });
  // The original has no container, so what entered the lesson was a copy. Its author's activity is
  // still on its own.
  expect(weather.prompt.container_prompt_id).toBeUndefined();
  // A part that is taken out isn't deleted. It loses its container and the audience it had through
  // the lesson, and is left to its author alone.
  const takenOut = (await staff.get("/api/prompt", { prompt_id: second })).response.prompt as Activity;
  expect([takenOut.container_prompt_id, takenOut.library_audiences]).toEqual([
    undefined,
    { objects: ["author"] },
  ]);

  // What an editor has published stays where it is, too.
  const { prompt_id } = await promptIn(staff.post("/api/prompt/add", { name: "Seed Post" }));
  // Published by a direct write, which spares the round of submission and approval. The activity
  // belongs to the editor, so only its being published gives a reason to copy it instead of moving
  // it into the lesson.
  kivora.service.db.put("activity_audience", { prompt_id, audience: "community_prod_v2" });
  await order(prompt_id);
  const published = await promptIn(newTeacher.get("/api/prompt", { prompt_id }));
  expect(published.container_prompt_id).toBeUndefined();
});

test("only notes by Kivora's editors are Markdown, also in the copies of teachers until these write their own", async () => {
  const lesson = { prompt_id: demoActivityId("garden") };
  await staff.post("/api/prompt/editorial/settings", { ...lesson, teacher_notes: "**Dig** first." });
  const page = async () =>
    (await teacher.fetch(`/pages/activity_library/kivora/activity/${lesson.prompt_id}`)).text();
  expect(await page()).toContain("<strong>Dig</strong> first.");
  // An earlier version didn't note whose they were.
  kivora.service.db.change("activity", { ...lesson, has_markdown_notes: null });
  // With no note of whose they are, the notes of an editors' lesson still count as Markdown. A
  // missing value must not be read as false.
  expect(await page()).toContain("<strong>Dig</strong> first.");
  const { response } = await teacher.post("/api/prompt/duplicate", lesson);
  const own = { prompt_id: response.duplicated_prompt.prompt_id as string };
  // The copy was made while the mark was missing, yet it comes out as true. Changing only the name
  // leaves the notes, and so the mark, alone.
  const renamed = await promptIn(teacher.post("/api/prompt/edit", { ...own, name: "Garden" }));
  // As Markdown, "2*3*4 jars" would lose its stars and show a slanted 3. Once teachers write their
  // own notes, the mark has to turn false so that the text appears as typed.
  const written = await promptIn(teacher.post("/api/prompt/edit", { ...own, teacher_notes: "2*3*4 jars" }));
  expect([renamed, written].map((one) => one.has_markdown_notes)).toEqual([true, false]);
});

test("two editors add to one lesson, and both activities stay", async () => {
  const lesson = { prompt_id: demoActivityId("garden") };
  const path = "/api/prompt/editorial/settings";
  const contained = async () =>
    (await staff.get(path, lesson)).response.current_settings.contained_prompt_ids as string[];
  // Besides the new list it sends the list the editor started from. The difference between the two
  // tells what this editor really added or took out.
  const contain = async (ids: string[], former: string[]) => {
    const lists = { contained_prompt_ids: ids.join(","), former_contained_prompt_ids: former.join(",") };
    expect((await staff.post(path, { ...lesson, ...lists })).outcome).toBe("OK");
  };
  const before = await contained();
  const [theirs, mine] = [demoActivityId("snails"), demoActivityId("book")];
  await contain([...before, theirs], before);
  // This editor still has the old list and doesn't know of the other's addition. Starting from 3
  // parts, the first save makes 4; taking the second list as it stands would leave 4 again, and
  // only joining the changes gives 5.
  await contain([...before, mine], before);
  // Counts instead of comparing ids, since a lesson may hold copies whose ids differ from those
  // sent.
  expect(await contained()).toHaveLength(before.length + 2);
});

test("a saved lesson follows the editors when it is saved again, but for what its teacher has changed", async () => {
  const { db } = kivora.service;
  const lesson = { prompt_id: demoActivityId("garden") };
  const save = async () =>
    (await newTeacher.post("/api/prompt/library_v2/bookmark_prompt", lesson)).response
      .duplicated_prompt as Activity;
  const textsOf = async ({ contained_prompt_ids }: Activity) => {
    const replies = contained_prompt_ids!.map((prompt_id) =>
      promptIn(newTeacher.get("/api/prompt", { prompt_id })),
    );
    return (await Promise.all(replies)).map(({ text }) => text);
  };
  const saved = await save();
  // The two lists run in parallel: the source at a position belongs to the copy at the same
  // position. So "own" is the teacher's copy of "changed", and "left" is the copy of the third
  // part, which the editors are about to drop.
  const [changed, corrected] = saved.contained_source_ids as string[];
  const [own, , left] = saved.contained_prompt_ids!;
  await newTeacher.post("/api/prompt/edit", { prompt_id: own, text: "With our own beans" });

  // Borrows a template from some activity that has one, so the test needs demo data with at least
  // one.
  const template = db.get<{ template_item_id: string }>(
    "SELECT template_item_id FROM activity WHERE template_item_id IS NOT NULL",
  )!;
  // Both sources change, but the teacher has edited only the copy of the first. That one must keep
  // the teacher's text, while the copy of the second must take over the new text and the template.
  changeActivity(db, changed!, { text: "With any beans" });
  changeActivity(db, corrected!, { text: "7 x 8 = 56", ...template });
  const added = demoActivityId("kite");
  await staff.post("/api/prompt/editorial/settings", {
    ...lesson,
    contained_prompt_ids: [added, corrected, changed].join(","),
  });
  const page = await (
    await newTeacher.fetch(`/pages/activity_library/kivora/activity/${lesson.prompt_id}`)
  ).text();
  // What they have changed is shown, and given out, as it is.
  const copies = page.matchAll(
    /-contained-data"\s+data-prompt-id="([^"]*)"\s+data-user-prompt-id="([^"]*)"/g,
  );
  // The first entry is the added activity, which stands in the lesson under an id the test doesn't
  // know, so it is skipped. An empty second value means that the page offers the editors' version;
  // an id means that the teacher's own is used.
  expect([...copies].slice(1).map(([, id, copyId]) => [id, copyId])).toEqual([
    [corrected, ""],
    [changed, own],
  ]);
  expect(page).toContain("With our own beans");

  const again = await save();
  // Saving again renews the lesson the teacher already has, under its old id, and makes no second
  // one beside it.
  expect(again.prompt_id).toBe(saved.prompt_id);
  expect(again.contained_source_ids!.slice(1)).toEqual([corrected, changed]);
  expect((await textsOf(again)).slice(1)).toEqual(["7 x 8 = 56", "With our own beans"]);
  const readFollower = () =>
    promptIn(newTeacher.get("/api/prompt", { prompt_id: again.contained_prompt_ids![1]! }));
  const follower = await readFollower();
  // The copy has a template, but one with an id of its own, so that it doesn't share the source's.
  expect([undefined, template.template_item_id]).not.toContain(follower.template_item?.item_id);
  // Nothing is lost with what has left the lesson.
  const alone = await promptIn(newTeacher.get("/api/prompt", { prompt_id: left }));
  expect([alone.container_prompt_id, alone.author_id]).toEqual([undefined, DEMO.newTeacher]);
  // What has nothing to follow stays as it is, with its posts.
  await save();
  // Compares the entire activity before and after a save with nothing new in it. A save that
  // rebuilt the copies every time would fail here.
  expect(await readFollower()).toEqual(follower);
});

test("a teacher keeps activities in collections", async () => {
  type Kept = { prompt_collection: ActivityCollection };
  const create = await teacher.post<Kept>("/api/prompt/collection/new", { name: "Night Sky" });
  const { prompt_collection_id } = create.response.prompt_collection;
  const own = { prompt_collection_id };
  const ids = [demoActivityId("bean"), moon.prompt_id];
  // One after the other, because the order of arrival becomes the order of the collection, which
  // the next steps turn round.
  for (const prompt_id of ids) await teacher.post("/api/prompt/collection/add_prompt", { ...own, prompt_id });
  const foreign = { ...own, prompt_id: demoActivityId("kite") };
  // The activity is neither the teacher's own nor one they can collect, so it is refused, and the
  // collection keeps its two.
  expect((await teacher.post("/api/prompt/collection/add_prompt", foreign)).outcome).not.toBe("OK");
  await teacher.post("/api/prompt/collection/reorder", {
    ...own,
    ordered_prompt_ids: ids.toReversed().join(","),
  });

  const form = new FormData();
  form.append("web_card_image", new Blob([new Uint8Array(JPEG)]));
  const query = new URLSearchParams({ ...own, name: "Our Night Sky", description: "", theme: "theme.pine" });
  // Short values go in the query, the picture and the list of resources in the body. Using set
  // instead of append replaces the resources of the last try, so the form can be sent twice.
  const edit = async (url: string) => {
    const resource = { title: "Read", description: "", cta: "Open", thumbnail: "", url };
    form.set("implementation_resources", JSON.stringify({ resources: [resource] }));
    return teacher.fetch(`/api/prompt/collection/edit?${query}`, { method: "POST", body: form });
  };
  // A link of this kind would run as a script when a reader presses it, so the edit is refused and
  // no collection comes back.
  expect(await (await edit("javascript:alert(1)")).json()).not.toHaveProperty("response.prompt_collection");
  const reply = await edit("https://kivora.test/stars");
  const { prompt_collection: edited } = ((await reply.json()) as { response: Kept }).response;
  expect(edited).toMatchObject({ name: "Our Night Sky", prompt_ids: { objects: ids.toReversed() } });
  expect(edited.implementation_resources!.resources[0]!.url).toBe("https://kivora.test/stars");
  expect((await fetch(edited.web_card_image_url!)).status).toBe(200);

  // Others find in it only what they could read anyhow.
  const seen = await coteacher.get<Kept>("/api/prompt/collection", { ...own, load_prompts: true });
  // The coteacher may open the collection, but neither activity in it is readable to them, so the
  // list is empty instead of the whole request failing.
  expect(seen.response.prompt_collection.prompts!.objects).toEqual([]);
  expect((await coteacher.post("/api/prompt/collection/delete", own)).outcome).toBe(403);
  expect((await teacher.post("/api/prompt/collection/delete", own)).outcome).toBe("OK");
  // The picture outlives its collection until unused files are cleared away. That work goes on in
  // the background, so the test has to wait for what is running before it asks for the picture
  // again.
  removeUnusedFiles(kivora.service);
  await Promise.all(kivora.service.running);
  expect((await fetch(edited.web_card_image_url!)).status).toBe(404);
});

test("headings of a collection stay with their activities, whatever is taken out or hidden", async () => {
  const create = await coteacher.post("/api/prompt/collection/new", { name: "Outside" });
  const own = { prompt_collection_id: create.response.prompt_collection.prompt_collection_id as string };
  const write = async (name: string) =>
    (await promptIn(coteacher.post("/api/prompt/add", { name }))).prompt_id;
  // The first three are private to the coteacher, the last one is in the community. What a
  // stranger sees of the collection is therefore a single activity.
  const [sun, stars, soil, weather] = [
    ...[await write("Sun"), await write("Stars"), await write("Soil")],
    demoActivityId("weather"),
  ];
  for (const prompt_id of [sun, stars, soil, weather]) {
    await coteacher.post("/api/prompt/collection/add_prompt", { ...own, prompt_id });
  }
  const reorder = (order: object) => coteacher.post("/api/prompt/collection/reorder", { ...own, ...order });
  // The index is the position of the activity that a heading stands above, counted from 0. In the
  // list sun, stars, soil, weather, 1 means stars and 2 means soil.
  const section = (section_name: string, index: number) => ({ section_name, section_description: "", index });
  const sections = [section("Sky", 1), section("Ground", 2)];
  await reorder({ editorial_sections_json: JSON.stringify({ sections }) });
  // Looks up each index in the list that this caller receives. The indexes must therefore be
  // counted anew for a reader from whom some activities are hidden, or they would point past the
  // end.
  const headings = async (caller: Caller) => {
    const { response } = await caller.get("/api/prompt/collection", { ...own, load_prompts: true });
    const { editorial_sections_json, prompts } = response.prompt_collection as ActivityCollection;
    const { sections: seen } = editorial_sections_json!;
    return Object.fromEntries(
      seen.map(({ section_name, index }) => [section_name, prompts!.objects[index]?.prompt_id]),
    );
  };
  expect(await headings(coteacher)).toEqual({ Sky: stars, Ground: soil });
  // All that the community has of it.
  expect(await headings(newTeacher)).toEqual({ Sky: weather, Ground: weather });
  const takeOut = (prompt_id: string) =>
    coteacher.post("/api/prompt/collection/remove_prompt", { ...own, prompt_id });
  await takeOut(sun);
  // Without the sun, stars moves from 1 to 0 and soil from 2 to 1, and the headings move down with
  // them.
  expect(await headings(coteacher)).toEqual({ Sky: stars, Ground: soil });
  await takeOut(soil);
  // Once soil is gone, its heading passes to weather, the next in line, so the headings stand at 0
  // and 1. A new order sent without sections leaves these positions alone, so now Sky is above
  // weather and Ground above stars.
  await reorder({ ordered_prompt_ids: `${weather},${stars}` });
  expect(await headings(coteacher)).toEqual({ Sky: weather, Ground: stars });
});

test("a link lets a colleague save an activity, and leads students to their own answer", async () => {
  const { response } = await teacher.get("/api/prompt/share/links", {
    prompt_id: demoClassActivityId("bean"),
  });
  const { link, student_link } = response.share_body;
  // Takes the id and the token out of the link as a colleague would receive it. A link of another
  // shape gives no match, and the test stops right here.
  const [, prompt_id, share_token] = /activity\/([^/]+)\/share_token\/(.+)$/.exec(link)!;
  // Knowing the id isn't enough; the token has to be the one that belongs to the link.
  expect(
    (await newTeacher.post("/api/prompt/share/add_v2", { prompt_id, share_token: "guess" })).outcome,
  ).toBe(403);
  const saved = (await newTeacher.post("/api/prompt/share/add_v2", { prompt_id, share_token })).response
    .duplicated_prompt;
  expect(saved).toMatchObject({
    author_id: DEMO.newTeacher,
    received_from_person: { display_name: "Priya Raghunathan" },
  });
  const read = await newTeacher.get("/api/prompt", { prompt_id, share_token });
  // The token lets a colleague read the activity, but the reply leaves out which students it was
  // given to.
  expect([read.response.prompt.name, read.response.prompt.assignee_ids]).toEqual(["A Bean Grows", undefined]);

  const again = await newTeacher.post("/api/prompt/duplicate", { prompt_id, share_token });
  expect(again.response.duplicated_prompt).toMatchObject({ author_id: DEMO.newTeacher });
  // The original belongs to a class, and the copy must not, or the new owner would hold an
  // activity in a class that isn't theirs.
  expect(again.response.duplicated_prompt.class_id).toBeUndefined();
  // A teacher elsewhere, whose child has got it here, sees no notes of a colleague without the link.
  kivora.service.db.put("person_role", { person_id: DEMO.family2, role: "teacher" });
  const save = async (params: object) =>
    (await kivora.as(DEMO.family2).post("/api/prompt/create_user_copy", { prompt_id, ...params })).outcome;
  expect([await save({}), await save({ share_token })]).toEqual([403, "OK"]);

  const link_id = student_link.split("/").at(-1);
  const follow = async (caller: Caller) =>
    (await caller.get("/api/prompt/student_link/info", { link_id })).response;
  // Felix has an answer, so the link leads there; Hana has none and gets the activity. Making the
  // answers private a few lines on turns the result for Felix into that for Hana.
  expect(await follow(kivora.asClass(DEMO.room12, "person.felix"))).toMatchObject({
    action: "open_prompt_response",
  });
  expect(await follow(kivora.asClass(DEMO.room12, "person.hana"))).toMatchObject({
    action: "open_prompt_details",
  });
  // What only teachers see can't be opened.
  kivora.service.db.run("UPDATE item SET is_private = 1 WHERE in_response_to_prompt_id = @prompt_id", {
    prompt_id,
  });
  expect(await follow(kivora.asClass(DEMO.room12, "person.felix"))).toMatchObject({
    action: "open_prompt_details",
  });
  const stranger = kivora.as(DEMO.student);
  // Naming a student in the request gives no access to that student's answer. What counts is the
  // session, and this one has no place in the class.
  expect(
    (await stranger.get("/api/prompt/student_link/info", { link_id, user_id: "person.felix" })).outcome,
  ).toBe(403);
});

test("colleagues hear of an activity by mail", async () => {
  const { response } = await teacher.get("/api/invite/teacher/activity/get_send_list", { cta: "kva1" });
  expect(response.invite_list).toContainEqual(
    expect.objectContaining({ name: "Jonas Lindqvist", first_name: "Jonas" }),
  );
  // Three cases in one request: a colleague with an account, a teacher without one, and something
  // that is no address. The last must not keep the other two from getting their mail.
  const selected_teachers = [
    { email: "coteacher@kivora.test" },
    { email: "new@mail.test", name: "Ada Moss" },
    { email: "x" },
  ];
  await teacher.post("/api/invite/teacher/create", { ...moon, selected_teachers });
  const { outbox } = kivora.service;
  expect(outbox.to("coteacher@kivora.test")!.link).toContain("/share_token/");
  // Cut at the slashes, the link begins with the scheme, an empty piece, the host and two parts of
  // the path. These five are skipped, and the four values of the invitation follow in a fixed
  // order.
  const [inviteId, externalId, prompt_id, share_token] = outbox
    .to("new@mail.test")!
    .link!.split("/")
    .slice(5);
  const invite = { invite_id: inviteId, external_id: externalId, prompt_id, share_token };
  // Asked without any session, since whoever is invited has no account yet. The first name is
  // taken from "Ada Moss", as the sender wrote it.
  const info = await kivora.visitor.get("/api/invite/teacher/create_account/get_info", invite);
  expect([info.response.external_first_name, info.response.prompt.name]).toEqual(["Ada", "Watch the Moon"]);
});

test("the library says what it has for whom", async () => {
  const infoFor = async (caller: Caller) =>
    (await caller.get<LibraryInfo>("/api/prompt/library_v2/info")).response?.tabs.objects.map(
      ({ display_name }) => display_name,
    );
  expect(await infoFor(teacher)).toEqual(["Community", "School", "My Library", "Lessons", "My Profile"]);
  expect(await infoFor(newTeacher)).not.toContain("School");
  expect(await infoFor(kivora.as(DEMO.family))).toBeUndefined();
  const { db } = kivora.service;
  // Redirects aren't followed, so that the tests can look at the location itself.
  const open = (path: string) => kivora.visitor.fetch(path, { redirect: "manual" });
  // "%ff" isn't valid UTF-8, and decoding it throws in JavaScript. A visitor should get an
  // ordinary 404 for it and not a failure of the server.
  expect((await open("/pages/activity_library/%ff")).status).toBe(404);
  const shared = await open("/class_app_redirect/activities/library?collection=a%26b");
  // The "%26" is an ampersand within the value and must stay encoded. Decoded on the way, the
  // query would fall apart into collection=a and a second parameter b.
  expect(shared.headers.get("location")).toBe("/#/activities/library?collection=a%26b");
  const browse = (await open("/activities")).headers.get("location")!;
  expect(await (await open(browse)).text()).toContain("My Weather Diary");
  const shelf = async (name: string) => (await teacher.fetch(`/pages/activity_library/${name}`)).text();
  expect(await shelf("my_activities")).toContain("<title>My Library");
  expect(await shelf("district")).toContain("<title>School Library");
  expect(await shelf("kivora?query=stones")).toContain("Try other words");
  const colleague = kivora.as(DEMO.twoSchools);
  // Somebody who belongs to two schools chooses which library to see. Nothing is published to this
  // one, so the page must not fill up with what the other school has.
  const ofSchool = await colleague.fetch(`/pages/activity_library/school?school_or_district=${DEMO.school2}`);
  expect(await ofSchool.text()).toContain("Nothing here yet.");
  db.put("hidden_lesson", { org_id: DEMO.school, prompt_id: demoActivityId("garden") });
  // A search that comes out empty because of hidden lessons gives that as a possible reason,
  // unlike the plain advice to try other words above.
  expect(await shelf("kivora?grade_level=2")).toContain("Your school may have hidden them.");
  const paper = await teacher.post("/api/prompt/to_pdf", moon);
  expect((await fetch(paper.response.url)).headers.get("content-type")).toBe("application/pdf");
});

test("readers find all that an author has published", async () => {
  const names = Array.from({ length: 30 }, (_, at) => `Riddle ${at}`);
  for (const name of names) {
    const prompt_id = insertActivity(kivora.service, { author_id: DEMO.newTeacher, name });
    kivora.service.db.put("activity_audience", { prompt_id, audience: "community_prod_v2" });
  }
  const read = async (path: string) => (await kivora.visitor.fetch(path)).text();
  const page = await read(`/pages/activity_library/profile/pub.${DEMO.newTeacher}`);
  // Thirty activities don't fit on one page, so there must be a link to more; without it the test
  // ends here.
  const [, next] = /data-action="showMore"\s+href="([^"]+)"/.exec(page)!;
  // Counts a name only where a tag follows it directly, as in visible text, and not inside an
  // attribute. The set then drops repeats, so a riddle missing between the two pages shows up as a
  // difference.
  const found = (page + (await read(next!))).match(/Riddle \d+(?=<)/g);
  expect(new Set(found)).toEqual(new Set(names));
});

test("readers know authors by the name that these have chosen, or else by that of their account", async () => {
  const author = kivora.as(DEMO.twoSchools);
  const { db } = kivora.service;
  const call = (name: string) => {
    const query = new URLSearchParams({ public_profile_id: `pub.${DEMO.twoSchools}`, name });
    return author.fetch(`/api/profile/edit?${query}`, { method: "POST", body: new FormData() });
  };
  const namesRead = async () => {
    const read = { prompt_id: demoActivityId("book") };
    const reply = JSON.stringify((await kivora.visitor.get("/api/prompt/public/get", read)).response);
    // Searches the whole reply, not a single field, so that the account's name can't slip out
    // elsewhere once another has been chosen.
    return ["The Owl Classroom", "Aiko", "Tanaka", "Moss"].filter((name) => reply.includes(name));
  };
  await call("The Owl Classroom");
  expect(await namesRead()).toEqual(["The Owl Classroom"]);
  // As when they press the check on what stands there.
  await call("Aiko Tanaka");
  expect(await namesRead()).toEqual(["Aiko", "Tanaka"]);
  db.change("person", { person_id: DEMO.twoSchools, display_name: "Aiko Moss" });
  // Sending the account's own name didn't count as choosing one. Had "Aiko Tanaka" been stored as
  // a choice, it would still be shown after the account was renamed to Aiko Moss.
  expect(await namesRead()).toEqual(["Aiko", "Moss"]);
});

test("the photo that authors have chosen for their readers goes with them", async () => {
  const author = kivora.as(DEMO.twoSchools);
  const form = new FormData();
  form.append("profile_photo", new Blob([new Uint8Array(JPEG)]));
  const query = new URLSearchParams({ public_profile_id: `pub.${DEMO.twoSchools}`, name: "Ms Moss" });
  const reply = await author.fetch(`/api/profile/edit?${query}`, { method: "POST", body: form });
  const { response } = (await reply.json()) as { response: { public_profile: PublicProfile } };
  const photo = response.public_profile.profile_photo_url!;
  expect((await fetch(photo)).status).toBe(200);
  const { service } = kivora;
  // Removes the demo person for good, so a test that acts as them has to stand before this one.
  service.db.remove("person", { person_id: DEMO.twoSchools });
  removeUnusedFiles(service);
  await Promise.all(service.running);
  expect((await fetch(photo)).status).toBe(404);
});

test("what a deleted teacher has published leaves the community, and stays with schools", async () => {
  const { db } = kivora.service;
  // Runs a whole life for one role: the person is created, publishes to the community and a
  // school, and is deleted. The deletion goes straight to the database, so the outcome can't
  // depend on a handler that tidies up first.
  const read = async (role: string) => {
    const person_id = `person.leaving-${role}`;
    db.put("person", { person_id, display_name: "Lee", create_date: 1 });
    db.put("person_role", { person_id, role, scope_id: "" });
    const activity = { prompt_id: insertActivity(kivora.service, { author_id: person_id, name: role }) };
    db.put("activity_audience", { ...activity, audience: "community_prod_v2" });
    db.put("activity_school", { ...activity, scope_id: DEMO.school });
    db.remove("person", { person_id });
    const readers = [newTeacher, coteacher];
    // The order is the new teacher, who has only the community, and then the coteacher, who also
    // has the school. For a teacher that gives 403 and "OK".
    return Promise.all(readers.map(async (caller) => (await caller.get("/api/prompt", activity)).outcome));
  };
  expect(await read("teacher")).toEqual([403, "OK"]);
  // It is Kivora's.
  expect(await read("admin")).toEqual(["OK", "OK"]);
});
