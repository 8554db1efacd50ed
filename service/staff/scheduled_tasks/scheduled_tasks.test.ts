/*
 * Runs the jobs through their address as demo staff and checks three things each time: the
 * outcome, how many messages came back and who got mail. The first test covers the jobs that
 * exist, the second an unknown job and unreadable parameters.
 */
import { expect, test } from "vitest";
import { DEMO } from "../../people/demo";
import { startTestService } from "../../test_service";

const kivora = await startTestService();
const { db, outbox } = kivora.service;

const run = async (test_type: string, param: object | string) => {
  // Emptied before each run, so that only the mails of this one are compared.
  outbox.mails.length = 0;
  const { outcome, response } = await kivora.as(DEMO.staff).post("/api/admin/tests/scheduled_tasks", {
    test_type,
    param: typeof param === "string" ? param : JSON.stringify(param),
  });
  return [outcome, response?.debug_messages?.length, outbox.mails.map(({ to }) => to).toSorted()];
};

test("what this service does by the clock runs at once, and only for those who are named", async () => {
  db.run("UPDATE person SET email_verified = 0 WHERE person_id = @id", { id: DEMO.newTeacher });
  const staff = ["staff@kivora.test"];
  // The space after the first class id must be trimmed, or its teachers would not be found.
  expect(await run("unapproved_parents", { class_id: [`${DEMO.room12} `, DEMO.room3] })).toEqual([
    ...["OK", 1, ["coteacher@kivora.test", "teacher@kivora.test"]],
  ]);
  // Three ids give three messages but one mail: the second address is confirmed already and the
  // third id has no person.
  expect(
    await run("account_verification_emails", { teacher_ids: [DEMO.newTeacher, DEMO.teacher, "nobody"] }),
  ).toEqual(["OK", 3, ["newteacher@kivora.test"]]);
  for (const district_or_org_id of [DEMO.district, DEMO.school]) {
    expect(await run("student_activity_report", { district_or_org_id })).toEqual(["OK", 2, staff]);
  }
});

test("the rest is told, and so are faults in what was typed", async () => {
  expect(await run("teacher_tips", { teacher_ids: [DEMO.teacher] })).toEqual(["OK", 1, []]);
  expect(await run("unapproved_parents", "{ class_id: }")).toEqual([400, undefined, []]);
  // This is valid JSON, yet it has no entries to read, so it is refused like broken JSON.
  expect(await run("unapproved_parents", "null")).toEqual([400, undefined, []]);
});
