/*
 * Tests the progress grids, the exports and the report links through HTTP requests to a service
 * filled with demo data. One service and one database serve the whole file, so what a test changes
 * stays for those after it, and their order matters. The grid helper asks for the activity grid,
 * while exported starts an export, waits for its task and fetches the file.
 */
import { expect, test } from "vitest";
import { APPROVAL_STATUS } from "../../src/core/records/enums";
import type { ActivityGridReply, SkillGridReply } from "../../src/core/records/progress";
import { insertActivity } from "../activities/activities";
import { demoClassActivityId } from "../activities/demo";
import { DAY } from "../days";
import { DEMO } from "../people/demo";
import { startTestService } from "../test_service";

const kivora = await startTestService();
const { service } = kivora;
const { db } = service;
const teacher = kivora.as(DEMO.teacher);
/**
 * Reaches into the future as well, so that scheduled activities are included.
 */
const month = { start_date: service.now() - 30 * DAY, end_date: service.now() + 30 * DAY };

/**
 * Later spreads win: params can replace the class or the dates, and caller can be somebody other
 * than the teacher.
 */
const grid = (params = {}, caller = teacher) =>
  caller.get<ActivityGridReply>("/api/prompt/progress_grid", { class_id: DEMO.room12, ...month, ...params });

test("a teacher sees what the class was given, and how far each student is", async () => {
  const { response } = await grid();
  expect(response.prompts!.objects.map(({ name, state }) => `${name}: ${state}`)).toEqual([
    "Jump Along the Number Line: scheduled",
    "My Weather Diary: published",
    "Find a Leaf: published",
    "Watch the Moon: published",
    "A Bean Grows: published",
  ]);
  // Picks by position, so it depends on the exact order checked above: the second and the third
  // activity.
  const [, weather, leaf] = response.prompts!.objects;
  expect(leaf!.assignee_ids!.objects).toHaveLength(3);
  expect(weather!.preview_item!.versioned_asset_base_url).toMatch(/^http/);
  const rows = response.data!.filter(({ prompt_id }) => prompt_id === weather!.prompt_id);
  expect(rows).toHaveLength(8);
  const begun = rows.filter(({ item_id }) => item_id).map(({ approval_status }) => approval_status);
  expect(new Set(begun)).toEqual(new Set([APPROVAL_STATUS.DRAFT, APPROVAL_STATUS.TO_BE_REVIEWED]));
  // Eight cells with six empty ones leave two answers. As both statuses were found among them, one
  // is a draft and the other waits for approval.
  expect(rows.filter(({ approval_status }) => approval_status === null)).toHaveLength(6);
  expect(response.students!.objects.find(({ person_id }) => person_id === "person.felix")).toMatchObject({
    parent_ids: [DEMO.family],
  });
  expect(response.student_groups!.objects).toHaveLength(2);
});

test("pages follow each other without a gap, also where many have the same date", async () => {
  // A whole second, so that the half second added below falls between two of them. The tasks stay
  // in the database and lie within month, so the exact list of the first test holds only before
  // this one has run.
  const publish_date = Math.floor(service.now()) + 20 * DAY;
  for (let index = 0; index < 5; index++) {
    insertActivity(service, {
      name: `Task ${index}`,
      class_id: DEMO.room12,
      author_id: DEMO.teacher,
      state: "published",
      // Within the last second of the range.
      publish_date: publish_date + 0.5,
    });
  }
  // The end names the second in which the tasks are published. rangeOf adds one to it, so a task
  // half a second later still belongs. Five tasks at two a page need three pages, and the key has
  // to tell apart tasks of the same moment.
  const range = { start_date: publish_date - 60, end_date: publish_date, limit: 2 };
  const names: string[] = [];
  let start_key: string | undefined;
  do {
    const { response } = await grid({ ...range, start_key });
    names.push(...response.prompts!.objects.map(({ name }) => name));
    start_key = response.last_key;
  } while (start_key);
  // Sorted because the order among equal dates doesn't matter here. A task that was skipped or
  // sent twice would still show.
  expect(names.sort()).toEqual(["Task 0", "Task 1", "Task 2", "Task 3", "Task 4"]);
});

test("the score of an answer is the mean of its rated skills", async () => {
  const prompt_id = demoClassActivityId("bean");
  const { item_id, person_id } = db.get<{ item_id: string; person_id: string }>(
    "SELECT item_id, person_id FROM item JOIN item_person USING (item_id) WHERE in_response_to_prompt_id = @prompt_id",
    { prompt_id },
  )!;
  // Replaces the ratings of the one answer, giving each score a skill of its own. Three skills are
  // read, so it takes three scores at the utmost.
  const scoreWith = async (...scores: number[]) => {
    db.remove("item_skill", { item_id });
    const skills = db.all<{ skill_id: string }>("SELECT skill_id FROM skill LIMIT 3");
    for (const [index, score] of scores.entries()) {
      db.put("item_skill", { item_id, skill_id: skills[index]!.skill_id, score, score_date: index });
    }
    const { response } = await grid();
    return response.data!.find((row) => row.prompt_id === prompt_id && row.student_id === person_id)!.score;
  };
  // A 0 stands for a skill that isn't rated: 4, 0 and 1 give the mean of 4 and 1, which is 2.5,
  // and 3 once rounded. Counting the 0 would give 5 / 3 and so 2. Without skills there is no
  // score, and with unrated ones it is 0.
  expect([await scoreWith(), await scoreWith(0, 0), await scoreWith(4, 0, 1)]).toEqual([undefined, 0, 3]);
});

test("an answer counts also of who isn't asked for one any more, and a private one isn't for families", async () => {
  const prompt_id = demoClassActivityId("bean");
  const answer = db.get<{ item_id: string; person_id: string }>(
    "SELECT item_id, person_id FROM item JOIN item_person USING (item_id) WHERE in_response_to_prompt_id = @prompt_id",
    { prompt_id },
  )!;
  // From here nobody is asked for this activity, so a cell can only come from the answer itself.
  db.change("activity", { prompt_id, is_for_everyone: 0 });
  db.remove("activity_assignee", { prompt_id });
  db.run("UPDATE item SET is_private = 1 WHERE item_id = @item_id", answer);
  const cells = (await grid()).response.data!.filter((row) => row.prompt_id === prompt_id);
  expect(cells.find((cell) => cell.item_id === answer.item_id)).toMatchObject({
    student_id: answer.person_id,
    is_for_teachers: true,
  });
  // Later tests use the same database, and expect the activity to be for the whole class again.
  db.change("activity", { prompt_id, is_for_everyone: 1 });
});

test("only those who manage the class see its progress", async () => {
  // Managing the class doesn't take being its teacher: the school's administrator may look as
  // well. Having a child in it isn't enough.
  expect((await grid({}, kivora.as(DEMO.schoolAdmin))).outcome).toBe("OK");
  for (const stranger of [DEMO.newTeacher, DEMO.family, DEMO.student]) {
    expect((await grid({}, kivora.as(stranger))).outcome).toBe(403);
  }
});

test("a skill's cell and its feed hold the same posts, also those without any skill", async () => {
  const { response } = await teacher.get<SkillGridReply>("/api/skills/progress_dashboard", {
    class_id: DEMO.room12,
    ...month,
  });
  const [observes] = response.skills!.objects;
  expect(response.skills!.objects.at(-1)!.name).toBe("Untagged");
  expect(observes!.display_name).toMatch(/^2\./);
  for (const { skill_id, student_id, count, item_summaries } of response.data!) {
    // Summaries are sorted from newest to oldest, so the two ends give the span of the cell's
    // posts.
    const [latest, oldest] = [item_summaries![0]!, item_summaries!.at(-1)!];
    const read = async (more = {}) => {
      const place = { class_id: DEMO.room12, skill_id, student_id, limit: 50, load_skill: true, ...more };
      // Exactly from the oldest post to the latest: the feed reaches the same count only if it
      // includes both ends.
      const range = { start_timestamp: oldest.create_date, end_timestamp: latest.create_date };
      const { skill, items } = (await teacher.get("/api/class/skills_feed", { ...place, ...range })).response;
      return [skill.id, items.objects.length];
    };
    expect(await read()).toEqual([skill_id, count]);
    const folders = ["tag.2", "tag.3"];
    // A post in both folders counts once, as it should in the feed when folders are given as a
    // list.
    const within = item_summaries!.filter(({ tag_ids }) => tag_ids.some((id) => folders.includes(id)));
    expect(await read({ folders: folders.join(",") })).toEqual([skill_id, within.length]);
  }
});

async function exported(path: string, more = {}): Promise<{ name: string; lines: string[] }> {
  const range = { class_id: DEMO.room12, ...month, utc_offset_minutes: 60, ...more };
  let { response: task } = await teacher.get(path, range);
  // The first reply may already hold the finished task, and then nothing is polled.
  while (task.status !== "SUCCEED") {
    ({ response: task } = await teacher.get("/api/task_info/poll", { task_info_id: task.task_info_id }));
  }
  const file = await fetch(task.result.download_url);
  // Reading a response as text drops the byte order mark that the file begins with, which is why
  // the first line can be compared with the plain headings.
  return { name: file.headers.get("content-disposition")!, lines: (await file.text()).split("\r\n") };
}

test("exports open in a spreadsheet without running what people call themselves", async () => {
  // One name needs both treatments: an apostrophe before the "=", so that it isn't taken for a
  // formula, and quotes around the cell with the inner ones doubled, because of its comma.
  db.run("UPDATE person SET display_name = '=1+1, \"Felix\"' WHERE person_id = 'person.felix'");
  db.run("UPDATE activity SET name = '@SUM(A1)' WHERE prompt_id = @id", { id: demoClassActivityId("moon") });
  const { lines } = await exported("/api/prompt/progress_activity_export");
  expect(lines[0]).toBe("Student,Activity,Date,Status,Stars");
  expect(lines).toContainEqual(expect.stringMatching(/^"'=1\+1, ""Felix""",'@SUM\(A1\),\d{4}-\d\d-\d\d,/));
  // Counts from the end, since a name may hold commas of its own: the stars come last and the
  // status just before them.
  const statusOf = (activity: string) =>
    lines
      .find((line) => line.includes(activity))
      ?.split(",")
      .at(-2);
  expect([statusOf("Number Line"), statusOf("Find a Leaf")]).toEqual(["Scheduled", "Not Started"]);

  const skills = await exported("/api/skills/progress_skills_export");
  expect(skills.lines).toContainEqual(expect.stringContaining(",Observes living things,2.SCI.1,"));
  // Numbers no calendar can name. rangeOf brings the dates back to between 0 and LATEST, and the
  // export has to finish with its headings in place.
  const always = { start_date: -1e20, end_date: 1e20, utc_offset_minutes: 1e20 };
  expect((await exported("/api/prompt/progress_activity_export", always)).lines[0]).toBe(lines[0]);
});

test.each([
  { days: 1, called: "2026-03-05" },
  { days: 7, called: "2026-03-05 to 2026-03-11" },
])("a table of $days days is called $called", async ({ days, called }) => {
  // Midnight one hour east of UTC, matching the offset of 60 minutes that exported sends. In UTC
  // it is still 23:00 on March 4, so a name made from UTC days would fail here.
  const start_date = Date.parse("2026-03-05T00:00+01:00") / 1000;
  // Ends with the last whole second of the last day, as the page does: for one day that is 86399
  // seconds after the start.
  const range = { start_date, end_date: start_date + days * DAY - 1 };
  const { name } = await exported("/api/prompt/progress_activity_export", range);
  expect(name).toMatch(/^attachment/);
  expect(decodeURIComponent(name)).toContain(`Room 12 activities ${called}.csv`);
});

test("links in reports lead families to the activity, by way of the sign-in", async () => {
  const { prompts } = (await grid()).response;
  const code = prompts!.objects[1]!.prompt_id.split(".")[1];
  // Left unfollowed, so that the address it leads to can be read from the header.
  const reply = await teacher.fetch(`/a/${code}`, { redirect: "manual" });
  expect(reply.headers.get("location")).toBe(`/#/login/%2Factivity%2Fstudent_link%2F${code}`);
  const { outcome } = await teacher.get("/api/prompt/student_link/info", { link_id: code });
  expect(outcome).toBe("OK");
});
