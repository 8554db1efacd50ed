/*
 * Drives the activity endpoints of one running test service the way pages do, and checks the
 * answers and some of the rows behind them. The tests share this service, its database and the
 * callers below, and nothing is reset between them, so their order matters: the first compares the
 * whole demo feed and has to run before others add copies to it. assign makes copies in classes
 * and feed reads them back, while packPost and sendPost carry the students' answers.
 */
import { expect, test, vi } from "vitest";
import type { RecordList } from "../../src/core/records/account";
import type { Activity } from "../../src/core/records/activity";
import { removeUnusedFiles } from "../files/unused_files";
import { demoItemId } from "../journal/demo";
import { packPost, post, sendPost, upload } from "../journal/test_posts";
import { DEMO } from "../people/demo";
import { startTestService } from "../test_service";
import { insertActivity } from "./activities";
import { startClock } from "./clock";
import { demoActivityId, demoClassActivityId } from "./demo";

const kivora = await startTestService();
const { db } = kivora.service;
const teacher = kivora.as(DEMO.teacher);
const coteacher = kivora.as(DEMO.coteacher);
const felix = kivora.asClass(DEMO.room12, "person.felix");
const hana = kivora.asClass(DEMO.room12, "person.hana");
const room12 = { class_id: DEMO.room12 };
const community = demoActivityId("weather");

type Prompts = { prompts: { objects: Activity[] }; last_key?: string };

/**
 * Reads the feed of Room 12 as the caller. states is a list with commas, and params can replace
 * any of the other fields.
 */
async function feed(caller: typeof teacher, states = "published", params = {}) {
  const { response } = await caller.get<Prompts>("/api/prompt/feed", {
    ...room12,
    prompt_states: states,
    ...params,
  });
  return response.prompts.objects;
}
const namesIn = (activities: Activity[]) => activities.map(({ name }) => name);

/**
 * Has the teacher give an activity to classes: true stands for the whole class, a list for single
 * students. A refusal becomes an Error with its title, or with the bare outcome such as 403 where
 * it has no title, which is what the toThrow checks below look for.
 */
async function assign(classes: object, params = {}, promptId = community): Promise<Activity[]> {
  const { outcome, response, error } = await teacher.post<Prompts>("/api/prompt/create_class_copies", {
    prompt_id: promptId,
    assignee_ids_map: classes,
    check_warnings: true,
    ...params,
  });
  if (outcome !== "OK") throw new Error(error?.error_title ?? String(outcome));
  return response.prompts.objects;
}

test("Room 12 finds what it has to do, and its teacher what has been done", async () => {
  expect(namesIn(await feed(teacher))).toEqual([
    "My Weather Diary",
    "Find a Leaf",
    "Watch the Moon",
    "A Bean Grows",
  ]);
  expect(namesIn(await feed(teacher, "draft,scheduled"))).toEqual([
    "Jump Along the Number Line",
    "Build a Kite",
  ]);
  const [weather] = await feed(teacher);
  // One answer waiting for approval, one draft and six students without either make the eight
  // assignees that the teacher sees in a later test.
  expect(weather).toMatchObject({
    unapproved_response_count: 1,
    draft_response_count: 1,
    assignees_without_response_count: 6,
  });
  expect(weather!.preview_item!.versioned_asset_base_url).toMatch(/^http/);

  // A student sees nobody else's name, and nothing before its time.
  expect(namesIn(await feed(felix, "published,scheduled,draft"))).toHaveLength(4);
  expect(namesIn(await feed(kivora.asClass(DEMO.room12, "person.chloe")))).not.toContain("Find a Leaf");
  expect((await feed(felix))[1]!.assignee_ids!.objects).toEqual(["person.felix"]);
  // Hana's feed is narrowed in two ways: to what still needs an answer from her, and to what she
  // has begun. A begun activity carries the id of her draft.
  const toDo = await feed(hana, "published", { filter_to_needs_response: true });
  const begun = await feed(hana, "published", { filter_to_drafts: true });
  expect([toDo.length, namesIn(begun)]).toEqual([3, ["My Weather Diary"]]);
  expect(begun[0]!.draft_response_item_ids).toHaveLength(1);
});

test("an activity reaches classes, groups and single students with dates of their own", async () => {
  // A whole second. The lesson's dates below go through Math.floor before they are compared, and a
  // fraction in soon would make that comparison fail.
  const soon = Math.ceil(kivora.service.now()) + 3600;
  // Room 3 has a tag in the map but no assignment, and that entry must have no effect. Room 12 has
  // no date and is published at once, while the Reading Club waits until soon.
  const [whole, some] = await assign(
    { [DEMO.room12]: true, [DEMO.readingClub]: [DEMO.student] },
    {
      tag_ids_map: { [DEMO.room12]: ["tag.1"], [DEMO.room3]: ["tag.2"] },
      schedule_date_map: { [DEMO.readingClub]: soon },
    },
  );
  expect(whole).toMatchObject({
    state: "published",
    assigned_to_entire_class: true,
    author_id: DEMO.teacher,
  });
  expect(whole!.tags!.objects.map(({ tag_name }) => tag_name)).toEqual(["Maths"]);
  expect(some).toMatchObject({ state: "scheduled", class_id: DEMO.readingClub, publish_date: soon });
  // Each class's copy has a template of its own, so a change to one can't show up in the other.
  expect(whole!.template_item_id).not.toBe(some!.template_item_id);

  // Room 12 alone would be allowed, so the count shows that a refusal for one class leaves no copy
  // behind in another.
  const all = db.count("SELECT count(*) FROM activity");
  await expect(assign({ [DEMO.room12]: true, [DEMO.room3]: true })).rejects.toThrow("403");
  await expect(assign({ [DEMO.room12]: ["person.obi"] })).rejects.toThrow("left the class");
  expect(db.count("SELECT count(*) FROM activity")).toBe(all);

  const lesson = await assign({ [DEMO.room12]: true }, {}, demoActivityId("garden"));
  const inOrder = ["What Does a Seed Need?", "Plant Your Seed", "The First Leaves"];
  expect(namesIn(lesson)).toEqual(inOrder);
  expect(namesIn(await feed(teacher)).filter((name) => inOrder.includes(name!))).toEqual(inOrder);
  const tomorrow = { schedule_date_map: { [DEMO.room12]: soon } };
  const later = await assign({ [DEMO.room12]: true }, tomorrow, demoActivityId("garden"));
  // None stands on the day before.
  expect(later.map(({ publish_date }) => Math.floor(publish_date!))).toEqual([soon, soon, soon]);
  const scheduled = namesIn(await feed(teacher, "scheduled"));
  expect(scheduled.filter((name) => inOrder.includes(name!))).toEqual(inOrder);
});

test("activities appear and end when their time has come", async () => {
  const { service } = kivora;
  const real = service.now;
  // The activity starts after 3600 seconds and is due 7200 later, at 10800. The clock is moved to
  // 3601, where it has to be published, and then to 10801, where it has to be archived.
  const start = real() + 3600;
  const id = (
    await assign(
      { [DEMO.room12]: true },
      {
        schedule_date_map: { [DEMO.room12]: start },
        due_date_map: { [DEMO.room12]: start + 7200 },
        auto_archive_map: { [DEMO.room12]: true },
      },
      demoActivityId("book"),
    )
  )[0]!.prompt_id;
  const stateFor = async (caller: typeof teacher) =>
    (await caller.get("/api/prompt", { ...room12, prompt_id: id })).response?.prompt?.state;
  try {
    // The student gets no activity at all before it starts, hence undefined; the teacher already
    // sees it as scheduled.
    expect([await stateFor(teacher), await stateFor(felix)]).toEqual(["scheduled", undefined]);
    service.now = () => real() + 3601;
    await expect.poll(() => stateFor(felix)).toBe("published");
    service.now = () => real() + 3 * 3600 + 1;
    await expect.poll(() => stateFor(felix)).toBe("archived");

    // Where Kivora was off from its start to its end, nobody has seen it.
    service.db.change("activity", { prompt_id: id, state: "scheduled" });
    // The clock is still at 10801 seconds, past start and due date alike, yet the activity has to
    // come out published and not go straight to the archive. Starting the clock once more mustn't
    // archive it either.
    await expect.poll(() => stateFor(felix)).toBe("published");
    startClock(service)();
    expect(await stateFor(felix)).toBe("published");
  } finally {
    // The service is shared, so a clock left three hours ahead would upset the dates of the tests
    // that follow.
    service.now = real;
  }
});

test("a post answers an activity of its own class, whatever class its change names", async () => {
  const [elsewhere] = await assign({ [DEMO.readingClub]: [] });
  // The change is packed for the Reading Club, where the activity is, but updates a demo post from
  // elsewhere; the post's own class has to decide.
  const fields = { item_id: demoItemId(1), in_response_to_prompt_id: elsewhere!.prompt_id };
  const { entries } = packPost(DEMO.readingClub, { a: {} }, fields);
  expect((await sendPost(teacher, entries, { type: "update_item" })).outcome).toBe(403);
});

test("students answer on top of the template, while the activity is open to them", async () => {
  const [activity] = await assign({ [DEMO.room12]: ["person.felix"] }, { wish: "answers" });
  const { prompt_id, template_item_id } = activity!;
  const begin = { item_id: template_item_id, prompt_id };
  expect((await hana.post("/api/item/duplicate_v2", begin)).outcome).not.toBe("OK");
  const { response } = await felix.post("/api/item/duplicate_v2", begin);
  // Drafts, answers waiting for approval, and assignees without an answer, in this order. Felix
  // has only opened his copy when it is first called, and still counts as having no answer.
  const countAnswers = async () => {
    const [first] = (await feed(teacher)).filter((one) => one.prompt_id === prompt_id);
    return [
      first!.draft_response_count,
      first!.unapproved_response_count,
      first!.assignees_without_response_count,
    ];
  };
  expect(await countAnswers()).toEqual([0, 0, 1]);
  const { item_id } = response.new_obj;
  const { entries } = packPost(DEMO.room12, { a: {} }, { item_id, in_response_to_prompt_id: prompt_id });
  const ofHana = packPost(DEMO.room12, { a: {} }, { in_response_to_prompt_id: prompt_id });
  const asHana = { type: "new_item", user_id: "person.hana" };
  expect((await sendPost(hana, ofHana.entries, asHana)).error).toMatchObject({
    error_title: "This activity isn't open to you any more",
    is_warning: true,
  });
  // Felix began before the archiving, so his update is taken and keeps its activity. The new post
  // that he sends afterwards under late was not begun on the server and is refused, with a way to
  // go on.
  await teacher.post("/api/prompt/archive", { ...room12, prompt_id });
  const answer = await sendPost(felix, entries, { type: "update_item", user_id: "person.felix" });
  expect([answer.outcome, answer.response.in_response_to_prompt?.name]).toEqual(["OK", "My Weather Diary"]);

  const late = packPost(DEMO.room12, { a: {} }, { in_response_to_prompt_id: prompt_id });
  const refusal = await sendPost(felix, late.entries, { type: "new_item", user_id: "person.felix" });
  expect(refusal.error).toMatchObject({
    error_title: "This activity is archived",
    error_alert_button: { action: "continue" },
  });
  const { response: seen } = await teacher.get("/api/prompt/responses", { prompt_id });
  expect(seen.assignees).toMatchObject([{ person_id: "person.felix", response_status: "awaiting_approval" }]);
  expect((await hana.get("/api/prompt/responses", { prompt_id })).outcome).toBe(404);

  // Deleting the activity takes its template along but not the answer that a student has handed
  // in.
  await teacher.post("/api/prompt/delete", { ...room12, prompt_id });
  expect((await teacher.get("/api/item_v2", { item_id })).outcome).toBe("OK");
  expect((await teacher.get("/api/item_v2", { item_id: template_item_id })).outcome).toBe(404);
  // Whoever had begun before can hand it in all the same, and the teacher sees what for.
  const params = { type: "new_item", user_id: "person.felix", keep_both: "1" };
  // The same entries as late, refused before, now go through with keep_both, and the answer still
  // names the activity although that has been deleted.
  const { response: kept } = await sendPost(felix, late.entries, params);
  expect(kept.in_response_to_prompt?.name).toBe("My Weather Diary");
});

test.each([
  ["deleted", (activity: Record<string, string>) => coteacher.post("/api/prompt/delete", activity)],
  [
    "given another template",
    async (activity: Record<string, string>, item_id: string) => {
      // The template has to be let go first: a post that belongs to an activity can't be deleted.
      await coteacher.post("/api/prompt/edit", { ...activity, template_item_id: "" });
      await coteacher.post("/api/item/delete", { item_id });
    },
  ],
])(
  "an answer from a shared device shows its template's photo, also if the activity was %s meanwhile",
  async (_, change) => {
    const photo = { objects: [{ type: "image", src_S3id: await upload(coteacher) }] };
    const { item_id: template_item_id } = await post(
      coteacher,
      DEMO.room3,
      { a: photo },
      { attachment_target_type: "prompt" },
    );
    const room3 = { class_id: DEMO.room3 };
    const added = await coteacher.post("/api/prompt/add", { ...room3, name: "Leaves", template_item_id });
    const { prompt_id } = added.response.prompt;
    const fields = { in_response_to_prompt_id: prompt_id, tagged_person_id_list: ["person.obi"] };
    const answer = async () => {
      const { entries } = packPost(DEMO.room3, { a: photo }, fields);
      return sendPost(kivora.asClass(DEMO.room3), entries, { type: "new_item", keep_both: "1" });
    };
    const first = await answer();
    expect(first.outcome).toBe("OK");
    // With the first answer gone and the activity changed, nothing on view uses the photo any
    // longer. It still has to survive the clearing, since a device may hold an answer that was
    // begun before.
    await coteacher.post("/api/item/delete", { item_id: first.response.item_id });
    await change({ ...room3, prompt_id }, template_item_id);
    removeUnusedFiles(kivora.service);
    // Clearing goes on in the background among service.running; without waiting, the next answer
    // might arrive before any file was gone.
    await Promise.all(kivora.service.running);
    expect((await answer()).outcome).toBe("OK");

    // It may be cleared away while an answer is on its way.
    const keepInOneGo = db.transaction.bind(db);
    // keepInOneGo was bound before the spy takes its place, so it calls the real transaction and
    // not the mock. The mock works once: it drops the file's row between the arrival of the answer
    // and its storing.
    vi.spyOn(db, "transaction").mockImplementationOnce((work) => {
      db.remove("stored_file", { name: photo.objects[0]!.src_S3id });
      return keepInOneGo(work);
    });
    expect((await answer()).error?.error_title).toBe("A picture or recording of this post is missing.");
  },
);

test("a student who is moved to another class takes along what they have begun", async () => {
  const mateo = kivora.as(DEMO.student);
  const [activity] = await assign({ [DEMO.readingClub]: [] });
  const { prompt_id, template_item_id } = activity!;
  const begun = await mateo.post("/api/item/duplicate_v2", { item_id: template_item_id, prompt_id });
  const { item_id } = begun.response.new_obj;
  // Two ways to hand in: a post made on the device alone, and the copy of the template begun on
  // the server.
  const works = [
    [{}, { type: "new_item" }],
    [{ item_id }, { type: "update_item" }],
  ] as const;
  db.run("UPDATE class_member SET leave_date = 1 WHERE person_id = @id", { id: DEMO.student });
  const handIn = ([fields, params]: (typeof works)[number], more = {}) => {
    const answer = { ...fields, in_response_to_prompt_id: prompt_id };
    const { entries } = packPost(DEMO.readingClub, { a: {} }, answer);
    return sendPost(mateo, entries, { ...params, ...more });
  };
  // With no class left, the work has nowhere to go. Once the student is in Room 3, the same work
  // brings a warning, and with keep_both it lands there as a post without an activity.
  expect((await handIn(works[0])).error?.error_message).toContain("Your work stays on this device.");
  db.put("class_member", { class_id: DEMO.room3, person_id: DEMO.student, role: "student", join_date: 2 });
  for (const work of works) {
    expect((await handIn(work)).error).toMatchObject({
      error_message: "Your work can still go into your journal in Room 3.",
      is_warning: true,
    });
    const { response } = await handIn(work, { keep_both: "1" });
    expect([response.class_id, response.in_response_to_prompt_id]).toEqual([DEMO.room3, undefined]);
    expect(response.people_tags.objects).toMatchObject([{ person_id: DEMO.student }]);
  }
});

test("answers are filed where the activity is, with the skills that it was written for", async () => {
  const skills = db.column("SELECT skill_id FROM skill WHERE person_id = @id LIMIT 2", {
    id: DEMO.teacher,
  });
  // Two skills of the teacher and one of the school, so both kinds have to come through to the
  // copies and the answer.
  skills.push(db.column("SELECT skill_id FROM skill WHERE org_id = @id LIMIT 1", { id: DEMO.school })[0]!);
  const own = { name: "Sort the Shells", skill_ids: skills.join(",") };
  const { response } = await teacher.post("/api/prompt/add", own);
  const { prompt_id } = response.prompt;
  const skillsIn = (activity?: Activity) => activity!.skills!.objects.map(({ id }) => id);
  const filed = { tag_ids_map: { [DEMO.room12]: ["tag.1"] } };
  const [asWritten] = await assign({ [DEMO.room12]: true }, filed, prompt_id);
  const [chosen] = await assign(
    { [DEMO.room12]: true },
    { skill_ids_map: { [DEMO.room12]: [skills[0]] } },
    prompt_id,
  );
  // An empty list means no skills, while a class missing from the map, as for asWritten, gets
  // those of the activity.
  const [none] = await assign({ [DEMO.room12]: true }, { skill_ids_map: { [DEMO.room12]: [] } }, prompt_id);
  expect([asWritten, chosen, none].map(skillsIn)).toEqual([skills, [skills[0]], []]);

  const { prompt_id: in_response_to_prompt_id } = asWritten!;
  const { entries } = packPost(
    DEMO.room12,
    { a: {} },
    { in_response_to_prompt_id, tagged_person_id_list: ["person.felix"] },
  );
  const { response: answer } = await sendPost(felix, entries, { type: "new_item" });
  const rows = (table: string, columns: string) =>
    db.all(`SELECT ${columns} FROM ${table} WHERE item_id = @id`, { id: answer.item_id });
  expect(rows("item_tag", "tag_id")).toEqual([{ tag_id: "tag.1" }]);
  expect(rows("item_skill", "skill_id, score")).toHaveLength(3);
});

test("classmates' work is told only once a teacher has approved it, and nothing that is for teachers", async () => {
  const prompt_id = demoClassActivityId("weather");
  const namesFor = async (caller: typeof teacher) =>
    (await caller.get("/api/prompt/responses", { prompt_id })).response.assignees.map(
      ({ person_id, responses }: any) => [person_id, responses.objects.length],
    );
  expect(await namesFor(felix)).toEqual([["person.felix", 0]]);
  expect(await namesFor(hana)).toEqual([["person.hana", 1]]);
  expect(await namesFor(teacher)).toHaveLength(8);
  // Once approved, Isaac's post joins Felix's own entry and makes two; made private, it goes again
  // although it stays approved.
  const ofIsaac = { item_id: demoItemId(9), approval_status: 1 };
  db.change("item", ofIsaac);
  expect(await namesFor(felix)).toHaveLength(2);
  db.change("item", { ...ofIsaac, is_private: 1 });
  expect(await namesFor(felix)).toEqual([["person.felix", 0]]);
  // Neither do they read it themselves, nor that they have done nothing.
  const isaac = kivora.asClass(DEMO.room12, "person.isaac");
  expect(await namesFor(isaac)).toEqual([]);
  expect(namesIn(await feed(isaac, "published", { filter_to_has_response: true }))).toContain(
    "My Weather Diary",
  );
  // What a child can't go on with hasn't been begun.
  const drafts = async () => {
    const begun = await feed(hana, "published", { filter_to_drafts: true });
    const weather = (await feed(hana)).find((activity) => activity.prompt_id === prompt_id);
    return [begun.length, weather!.draft_response_item_ids!.length];
  };
  expect(await drafts()).toEqual([1, 1]);
  // Nor has what came back to a child ended because they made another answer, here one with Isaac.
  const also = { item_id: ofIsaac.item_id, person_id: "person.hana" };
  db.put("item_person", also);
  expect(await drafts()).toEqual([1, 1]);
  db.remove("item_person", also);
  db.run("UPDATE item SET is_private = 1 WHERE in_response_to_prompt_id = @prompt_id", { prompt_id });
  expect(await drafts()).toEqual([0, 0]);
  expect(await namesFor(hana)).toEqual([["person.hana", 0]]);
  db.run("UPDATE item SET is_private = 0 WHERE in_response_to_prompt_id = @prompt_id", { prompt_id });
});

test("writing, changing and emptying an activity", async () => {
  const fields = {
    name: "Count the Birds",
    text: "How many?",
    teacher_notes: "Bring bread.",
    grade_levels: "2,99",
  };
  const { response } = await teacher.post("/api/prompt/add", fields);
  const { prompt_id } = response.prompt;
  // Grade "99" isn't kept, while "2" is: such a grade is dropped without refusing the whole
  // activity.
  expect(response.prompt).toMatchObject({ state: "library", grade_levels: ["2"], author_id: DEMO.teacher });
  const edit = (changes: object, caller = teacher) =>
    caller.post<Record<string, any>>("/api/prompt/edit", { prompt_id, ...changes });
  // An empty text is a change like others and is saved; an empty name is refused. Fields that
  // aren't sent, here the notes, stay as they were.
  expect((await edit({ text: "" })).response.prompt).toMatchObject({
    text: "",
    teacher_notes: "Bring bread.",
  });
  expect((await edit({ name: "" })).error?.error_title).toBe("Activity Name Missing");
  expect((await edit({ text: "x".repeat(2001) })).outcome).toBe(400);
  expect((await edit({ name: "Mine" }, coteacher)).outcome).toBe(403);

  // What a colleague has written meanwhile isn't lost without a word.
  const late = await edit({ text: "Count twice.", former_text: "How many?" });
  // The text was emptied above, so a former_text of "How many?" no longer fits and the edit is
  // held back.
  expect(late.error).toMatchObject({ error_title: "This has changed.", is_overwriting: true });
  // former_text fits the empty text now. former_name doesn't fit, but as no name is sent, nothing
  // of it is overwritten. Sent a second time, former_text is out of date as well, yet the text is
  // already the wanted one, so that passes too.
  const seen = { text: "Count twice.", former_text: "", former_name: "Something else" };
  expect((await edit(seen)).response.prompt).toMatchObject({ name: "Count the Birds", text: "Count twice." });
  expect((await edit(seen)).outcome).toBe("OK");

  // An example is shown to many, so nobody can make one of somebody's post.
  const own = await post(teacher, DEMO.room12, { a: {} }, { tagged_person_id_list: ["person.felix"] });
  expect((await edit({ example_item_id: own.item_id })).outcome).toBe(403);
  const example = await post(
    teacher,
    undefined!,
    { a: {} },
    { is_attachment: true, attachment_target_type: "prompt" },
  );
  expect((await edit({ example_item_id: example.item_id })).response.prompt.preview_item.item_id).toBe(
    example.item_id,
  );

  const deletion = await teacher.post("/api/item/delete", { item_id: example.item_id });
  expect(deletion.error?.error_title).toBe("This post is part of an activity.");

  const ending = {
    due_date_map: { [DEMO.room12]: kivora.service.now() + 1800 },
    auto_archive_map: { [DEMO.room12]: true },
  };
  const [copy] = await assign({ [DEMO.room12]: true }, ending, prompt_id);
  const inClass = { ...room12, prompt_id: copy!.prompt_id };
  // A co-teacher manages the copy, which stays when the teacher deletes the activity.
  const later = { ...inClass, scheduled_publish_date: kivora.service.now() + 3600 };
  await coteacher.post("/api/prompt/archive", inClass);
  // The copy was due in 1800 seconds and now starts only after 3600, so its due date has to move
  // past the new start.
  const { prompt: moved } = (await coteacher.post("/api/prompt/edit", later)).response;
  expect([moved.state, moved.due_date > later.scheduled_publish_date]).toEqual(["scheduled", true]);
  const now = { ...inClass, scheduled_publish_date: "" };
  expect((await coteacher.post("/api/prompt/edit", now)).response.prompt.state).toBe("published");
  expect((await teacher.post("/api/prompt/delete", { prompt_id })).outcome).toBe("OK");
  expect((await felix.get("/api/prompt", inClass)).response.prompt.name).toBe("Count the Birds");
});

// The first row crosses the start of summer time. From 17:00 to 17:00 three days later are 71
// hours there, so adding 72 would give 18:00. In the second the start moves past the due time of
// the same day, so a whole day is added. In the third the start comes earlier and the due date
// stays.
test.each([
  ["by three days, over a night in which clocks change", "03-26T08:00+02:00", "03-26T17:00+02:00"],
  ["to a later hour than it was due", "03-23T18:00+01:00", "03-24T17:00+01:00"],
  ["to an earlier day, which leaves more time", "03-21T08:00+01:00", "03-23T17:00+01:00"],
  ["nowhere", "03-23T08:00+01:00", "03-23T17:00+01:00"],
])("an activity that is put off has its due date put off, too: %s", async (_, start, due) => {
  const dateOf = (text: string) => Date.parse(`2040-${text}`) / 1000;
  const on = (text: string) => ({ [DEMO.room12]: dateOf(text) });
  const [copy] = await assign(
    { [DEMO.room12]: true },
    {
      schedule_date_map: on("03-23T08:00+01:00"),
      due_date_map: on("03-23T17:00+01:00"),
      auto_archive_map: { [DEMO.room12]: true },
    },
  );
  const { prompt_id } = copy!;
  // The time zone goes along because days and hours, not seconds, are moved, and these depend on
  // where the teacher is.
  const change = { ...room12, prompt_id, scheduled_publish_date: dateOf(start), _time_zone: "Europe/Berlin" };
  const { response } = await teacher.post<{ prompt: Activity }>("/api/prompt/edit", change);
  expect(new Date(1000 * response.prompt.due_date!)).toEqual(new Date(1000 * dateOf(due)));
  // Putting off must not cost the activity its ending in the archive.
  const stored = db.get("SELECT archives_when_due FROM activity WHERE prompt_id = @prompt_id", { prompt_id });
  expect(stored).toEqual({ archives_when_due: 1 });
});

test("past three pins the oldest goes, once the teacher agrees", async () => {
  const ids = ["weather", "leaf", "moon", "bean"].map(demoClassActivityId);
  const pin = (prompt_id: string, check_warnings = true) =>
    teacher.post("/api/prompt/pin", { ...room12, prompt_id, check_warnings });
  for (const id of ids.slice(0, 3)) expect((await pin(id)).outcome).toBe("OK");
  expect((await pin(ids[3]!)).error?.is_warning).toBe(true);
  // The page hears which one, also when the first answer got lost.
  const headers = { "idempotency-key": "pin" };
  const body = new URLSearchParams({ ...room12, prompt_id: ids[3]!, check_warnings: "false" });
  // Sent with fetch for the sake of the header. Both requests carry the same key, so the second
  // has to repeat the first answer; worked through again, it would find the activity pinned
  // already and have nothing to unpin.
  for (let count = 0; count < 2; count++) {
    const reply = await teacher.fetch("/api/prompt/pin", { method: "POST", headers, body });
    const { response } = (await reply.json()) as { response: { unpinned_prompts: RecordList<Activity> } };
    expect(response.unpinned_prompts.objects.map(({ prompt_id }) => prompt_id)).toEqual([ids[0]]);
  }
  expect((await feed(teacher)).slice(0, 3).every(({ is_pinned }) => is_pinned)).toBe(true);
  // What stands in a learning platform alone goes on there.
  const { db } = kivora.service;
  // Published long before the end date below, so only its hidden entry in lms_assignment keeps the
  // bulk archive from taking it.
  const prompt_id = insertActivity(kivora.service, {
    ...{ class_id: DEMO.room12, state: "published", publish_date: 1 },
  });
  db.put("lms_assignment", { prompt_id, launch_id: "launch.1", source_id: prompt_id, is_hidden: 1 });
  const { response: archived } = await teacher.post("/api/prompt/bulk_archive", {
    ...room12,
    end_date: kivora.service.now() - 10 * 24 * 3600 + 0.5,
  });
  expect(archived).toEqual({ prompt_ids: [ids[3]], over_limit: false });
});

test("saving an activity twice keeps one copy, and a lesson brings its activities along", async () => {
  const save = async (id: string) =>
    (await teacher.post("/api/prompt/library_v2/bookmark_prompt", { prompt_id: id })).response
      .duplicated_prompt;
  const [first, second] = [await save(demoActivityId("book")), await save(demoActivityId("book"))];
  expect([first.prompt_id, first.author_id]).toEqual([second.prompt_id, DEMO.teacher]);
  expect([first.public_display_name, first.received_from_person.display_name]).toEqual(
    Array(2).fill("Aiko Tanaka"),
  );
  expect(first.permissions).toMatchObject({ can_remove_from_personal_library: true, can_delete: false });
  expect((await save(demoActivityId("garden"))).contained_prompt_ids).toHaveLength(3);
  // Asks with the id of the original, and gets the copy that the teacher saved from it.
  const copy = await teacher.get("/api/prompt/share/get", {
    prompt_id: demoActivityId("book"),
    query_for_user_copy: true,
  });
  expect(copy.response.prompt.prompt_id).toBe(first.prompt_id);
  await teacher.post("/api/prompt/library_v2/unbookmark_prompt", { prompt_id: first.prompt_id });
  expect((await teacher.get("/api/prompt", { prompt_id: first.prompt_id })).outcome).toBe(404);
});

test("who may read what", async () => {
  const own = (await teacher.post("/api/prompt/add", { name: "Private plans" })).response.prompt.prompt_id;
  const scheduled = demoClassActivityId("number-line");
  const published = demoClassActivityId("bean");
  const readers = {
    teacher,
    coteacher,
    schoolAdmin: kivora.as(DEMO.schoolAdmin),
    otherSchool: kivora.as(DEMO.newTeacher),
    student: felix,
    family: kivora.as(DEMO.family),
    stranger: kivora.as(DEMO.student),
  };
  const outcomes: Record<string, unknown[]> = {};
  for (const [name, reader] of Object.entries(readers)) {
    outcomes[name] = [];
    // The order of these ids is that of the columns in the table below; own is in the teacher's
    // library, in no class.
    for (const prompt_id of [own, scheduled, published, community, demoActivityId("rules")]) {
      outcomes[name]!.push((await reader.get("/api/prompt", { prompt_id })).outcome);
    }
  }
  // 403 refuses outright. Felix gets 404 for the scheduled activity of his own class, the same as
  // for one that has been deleted, so he doesn't hear that something is coming.
  expect(outcomes).toEqual({
    //           own   scheduled  published  community  school
    teacher: ["OK", "OK", "OK", "OK", "OK"],
    coteacher: [403, "OK", "OK", "OK", "OK"],
    schoolAdmin: [403, "OK", "OK", "OK", "OK"],
    otherSchool: [403, 403, 403, "OK", 403],
    student: [403, 404, "OK", "OK", 403],
    family: [403, 403, "OK", "OK", 403],
    stranger: [403, 403, 403, "OK", 403],
  });
  const changes = ["edit", "delete", "archive", "pin", "update_tags", "add_to_school_library"];
  for (const path of changes) {
    const answer = await felix.post(`/api/prompt/${path}`, { ...room12, prompt_id: published });
    expect([path, answer.outcome]).not.toEqual([path, "OK"]);
  }

  // The notes of a class's teacher aren't for its families, also where these teach at another school.
  const parent = kivora.as(DEMO.family);
  // Makes the family a teacher as well, with a role that has nothing to do with this class, so a
  // rule that goes by the role alone would show them the notes.
  db.put("person_role", { person_id: DEMO.family, role: "teacher" });
  for (const path of ["", "/remove_from_school_library"]) {
    const ask = path ? parent.post.bind(parent) : parent.get.bind(parent);
    const { response } = await ask(`/api/prompt${path}`, { prompt_id: published });
    expect([path, response.prompt.teacher_notes]).toEqual([path, undefined]);
  }
});

test("what two teachers change of one activity at the same time stays", async () => {
  const [copy] = await assign({ [DEMO.room12]: ["person.felix"] });
  const { prompt_id } = copy!;
  const edit = (caller: typeof teacher, fields: object) =>
    caller.post<{ prompt: Activity }>("/api/prompt/edit", { prompt_id, class_id: DEMO.room12, ...fields });
  // Both edits start from this same state. From "" the folders gain tag.1 and then tag.2, and both
  // stay. From Felix, the first edit adds Amara and the second swaps him for Chloe; applied as
  // differences, that leaves Amara and Chloe. Taken as whole lists, the second would have wiped
  // out the first.
  const [former_folder_ids, former_assignee_ids] = ["", "person.felix"];
  await edit(kivora.as(DEMO.coteacher), {
    folder_ids: "tag.1",
    former_folder_ids,
    assignee_ids: "person.felix,person.amara",
    former_assignee_ids,
  });
  const { response } = await edit(teacher, {
    folder_ids: "tag.2",
    former_folder_ids,
    assignee_ids: "person.chloe",
    former_assignee_ids,
  });
  const { tags, assignee_ids } = response.prompt;
  expect(tags!.objects.map(({ tag_id }) => tag_id).toSorted()).toEqual(["tag.1", "tag.2"]);
  expect(assignee_ids!.objects.toSorted()).toEqual(["person.amara", "person.chloe"]);
  // A recording can't be merged as a list can. The former URL isn't that of the activity, so the
  // deletion is held back as overwriting.
  const refused = await edit(teacher, {
    delete_audio_instructions: true,
    former_audio_instructions_url: "https://kivora.test/files/0123456789abcdef0123456789abcdef.mp3",
  });
  expect(refused.error).toMatchObject({ is_overwriting: true });
});
