/*
 * Runs the saving of office hours through the API of a test service: a family account gets 403,
 * impossible hours get 400, and a teacher's sound hours come back as they were sent.
 */
import { expect, test } from "vitest";
import { DEMO } from "../people/demo";
import { startTestService } from "../test_service";

const { as } = await startTestService();

test("only a teacher's possible hours are saved", async () => {
  const hours = { start_time: "08:00", end_time: "16:00", active_days: [4, 0], timezone: "Europe/Vienna" };
  const save = (person: string, changes = {}) =>
    as(person).post("/api/person/update_office_hours", { ...hours, ...changes });
  expect((await save(DEMO.family)).outcome).toBe(403);
  // Each entry replaces one field of hours that are sound otherwise; an end of 08:00 equals the
  // start.
  for (const wrong of [
    { end_time: "08:00" },
    { start_time: "24:00" },
    { active_days: [] },
    { active_days: [7] },
    { timezone: "Nowhere" },
  ]) {
    expect((await save(DEMO.teacher, wrong)).outcome).toBe(400);
  }
  expect((await save(DEMO.teacher)).outcome).toBe("OK");
  const { response } = await as(DEMO.teacher).get("/api/person/info_v2");
  expect(response.user.office_hours).toEqual(hours);
});
