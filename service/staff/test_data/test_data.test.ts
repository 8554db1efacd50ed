/*
 * Tests both ways of filling a class through the staff routes, on one service that the two tests
 * share. Because the demo data is already there, the first test tells its own activities by their
 * `rowid`, and the second clears away the copies it is going to count.
 */
import { expect, test } from "vitest";
import type { AnswerPlan, CheckedAssignment } from "../../../src/core/records/test_data";
import { demoActivityId } from "../../activities/demo";
import { DEMO } from "../../people/demo";
import { startTestService } from "../../test_service";

const kivora = await startTestService();
const { db, now } = kivora.service;
const staff = kivora.as(DEMO.staff);
const class_id = DEMO.room12;
const ASSIGN = "/api/admin/tool/assign_prompts";
const ANSWER = "/api/admin/tool/create_prompt_responses";

/**
 * `prompts` is spliced into the SQL as it stands, so it has to be a subquery or a quoted id.
 */
const answersTo = (prompts: string) =>
  db.all<{ approval_status: number; skills: number; date: number }>(
    `SELECT approval_status, create_date AS date, (SELECT count(*) FROM item_skill WHERE item_id = item.item_id) AS skills
     FROM item WHERE in_response_to_prompt_id IN (${prompts})`,
  );

test("a class gets activities of one day, with answers in the chosen states", async () => {
  // The ids come one to a line. The unknown one is dropped, and the blank before the last one does
  // no harm.
  const { response } = await staff.get<CheckedAssignment>(ASSIGN, {
    class_id,
    skill_ids: "skill.2.SCI.1\nskill.of.nobody\n skill.WB.1",
  });
  expect(response.skills!.map(({ skill_id }) => skill_id)).toEqual(["skill.2.SCI.1", "skill.WB.1"]);
  expect((await staff.get<CheckedAssignment>(ASSIGN, { class_id })).response.skills).toBeUndefined();

  const before = db.count("SELECT max(rowid) FROM activity");
  // Three days back, the whole day is over, so the present moment does not cut it short.
  const day = Math.floor(now() - 3 * 24 * 3600);
  const order = { class_id, start_date: day, end_date: day, num_prompts: 7, skill_ids: "skill.WB.1" };
  // 51 is more than `MOST_ACTIVITIES` allows.
  expect((await staff.post(ASSIGN, { ...order, num_prompts: 51, statuses: "draft" })).outcome).toBe(400);
  expect((await staff.post(ASSIGN, { ...order, statuses: "draft\napproved" })).outcome).toBe("OK");
  const activities = db.all<{ publish_date: number }>(
    "SELECT publish_date FROM activity WHERE rowid > @before",
    {
      before,
    },
  );
  expect(activities).toHaveLength(7);
  const made = answersTo(`SELECT prompt_id FROM activity WHERE rowid > ${before}`);
  // Neither status is `none`, so each of the 8 students answers each of the 7 activities: 56
  // answers.
  expect(made).toHaveLength(7 * 8);
  expect(new Set(made.map(({ skills }) => skills))).toEqual(new Set([1]));
  // An offset of 0 whole days from `day` means that the date lies within the one day asked for,
  // for answers as well as activities.
  for (const date of [...made.map((each) => each.date), ...activities.map((each) => each.publish_date)]) {
    expect(Math.floor((date - day) / (24 * 3600))).toBe(0);
  }
});

test("chosen students answer an activity, which the class gets once", async () => {
  const prompt_id = demoActivityId("sea");
  db.remove("activity", { class_id, source_id: prompt_id });
  const { response } = await staff.get<AnswerPlan>(ANSWER, { class_id, prompt_id, tag_ids: "tag.1" });
  expect(response).toMatchObject({ prompt: { prompt_id }, tags: [{ tag_id: "tag.1" }] });
  expect(response.students).toHaveLength(8);
  const given = { class_id, prompt_id, status: "unapproved", assignment: "selected" };
  const create = (student_ids: string, publish_date?: number) =>
    staff.post(ANSWER, { ...given, student_ids, publish_date });
  // This refused call must leave no answer behind, or the count at the end would be four.
  expect((await create(DEMO.student)).outcome).toBe(400);
  // The empty entry between the two semicolons counts as no student.
  await create("person.felix;;person.amara");
  await create("person.hana", 1_750_000_000);
  const copies = db.all<{ prompt_id: string; is_for_everyone: number }>(
    "SELECT prompt_id, is_for_everyone, publish_date FROM activity WHERE class_id = @class_id AND source_id = @prompt_id",
    { class_id, prompt_id },
  );
  // Two calls, yet one copy: the second call finds the first one's copy and gives it the new
  // `publish_date`.
  expect(copies).toMatchObject([{ is_for_everyone: 0, publish_date: 1_750_000_000 }]);
  // Felix, Amara and Hana have one answer each, and 0 is how `unapproved` is stored.
  expect(answersTo(`'${copies[0]!.prompt_id}'`).map((each) => each.approval_status)).toEqual([0, 0, 0]);
});
