/*
 * Tries the staff's library tools over HTTP against a test service with demo data, as a teacher
 * who offers activities and as staff who decide. It follows submissions through rejection and
 * approval, then test schools, page configurations and paused invitations. The tests share one
 * service and its database, so what one leaves behind is there for the next, and their order
 * matters.
 */
import { expect, test } from "vitest";
import { PUSH_CONFIRMATION, type SubmissionPage } from "../../../src/core/records/library_approval";
import { demoActivityId } from "../../activities/demo";
import { featureFlags } from "../../core/feature_flags";
import { DEMO } from "../../people/demo";
import { startTestService } from "../../test_service";

const kivora = await startTestService();
const teacher = kivora.as(DEMO.teacher);
const staff = kivora.as(DEMO.staff);
const moon = { prompt_id: demoActivityId("moon") };
const ROOT = "/api/admin/prompt_library";

/**
 * Returns one page of at most 25 submissions. The given parameters come last and so override the
 * defaults.
 */
const find = async (path: string, params = {}) => {
  const { response } = await staff.get<SubmissionPage>(`${ROOT}/${path}`, { start: 0, limit: 25, ...params });
  return response.prompts.objects;
};
const approved = { library_audience: "community_prod_v2" };
/**
 * Offers the moon activity as the teacher. Several tests call it, also to offer the activity again
 * after a rejection.
 */
const submit = () =>
  teacher.post("/api/prompt/library_v2/submission/submit_prompt", {
    ...moon,
    grade_levels: "2",
    subjects: "science",
  });
const communityPage = async (caller = teacher, query = "") =>
  (await caller.fetch(`/pages/activity_library/community?query=moon${query}`)).text();
/**
 * Gives undefined when the activity isn't in the queue, whatever its type says, and some tests
 * check for just that.
 */
const submitted = async () => (await find("approval/queue", { query: moon.prompt_id }))[0]!;

test("what a teacher offers is looked at, rejected with reasons, and approved once it is better", async () => {
  await submit();
  const first = await submitted();
  expect(first).toMatchObject({
    author: { email: "teacher@kivora.test" },
    display_keywords: { objects: ["science"] },
    is_test_prompt: false,
  });
  // Sends the version first seen unless the parameters say otherwise. The two refused attempts
  // below write nothing, so that version still holds for the third.
  const reject = (params: object) =>
    staff.post(`${ROOT}/approval/reject_prompt`, { ...moon, prompt_version: first.version, ...params });
  expect((await reject({ rejection_codes: "" })).error?.error_title).toBe("Please choose a reason.");
  // A single space is trimmed to nothing, so it doesn't count as the author's explanation.
  const wordless = { rejection_codes: "other", submission_rejection_custom_reason: " " };
  expect((await reject(wordless)).error?.error_title).toBe("Please tell the author what to change.");
  const reasons = { rejection_codes: "instructions,other", submission_rejection_custom_reason: "Say when." };
  expect((await reject(reasons)).outcome).toBe("OK");
  // The editor's own words stand in the mail in place of the text for the code "other".
  expect(kivora.service.outbox.to("teacher@kivora.test")!.text).toContain("Say when.");
  // Once rejected, the activity has left the queue.
  expect(await submitted()).toBeUndefined();
  // The capitals show that an author's address is found whatever the case.
  expect((await find("rejected", { ...approved, query: "TEACHER@kivora.test" }))[0]).toMatchObject({
    prompt_id: moon.prompt_id,
    submission_reviewer: { email: "staff@kivora.test" },
    submission_rejection_codes: { objects: ["instructions", "other"] },
  });

  await submit();
  const second = await submitted();
  const approve = (prompt_version: number) =>
    staff.post(`${ROOT}/approval/approve_prompt`, {
      ...moon,
      prompt_version,
      rating: 4,
      search_keywords: "astronomy",
    });
  // The edit raises the version after the editor has looked, so approving what was seen before
  // must fail.
  await teacher.post("/api/prompt/edit", { ...moon, text: "Look at the moon through a window." });
  expect((await approve(second.version)).error?.error_title).toBe("This activity has changed.");
  expect(await communityPage()).not.toContain("Watch the Moon");
  // Reads the queue again for the new version, and this time the approval goes through.
  expect((await approve((await submitted()).version)).outcome).toBe("OK");
  expect(await communityPage()).toContain("Watch the Moon");

  // Each filter matches the approval just made: four stars, this reviewer and grade 2.
  const search = { ...approved, rating: 4, reviewer_person_id: DEMO.staff, grade_level: "2" };
  const stars = async () => (await find("approval/queue", { ...search, query: DEMO.teacher }))[0];
  // The codes of the earlier rejection are gone, because approving empties them.
  expect(await stars()).toMatchObject({
    search_keywords: "astronomy",
    submission_rejection_codes: { objects: [] },
  });
  const edit = (options: object) =>
    staff.post(`${ROOT}/approval/edit_options_for_approved_prompt`, { ...moon, ...options });
  // Quotation marks must survive being stored within JSON.
  await edit({ search_keywords: '"night sky"' });
  expect(await stars()).toMatchObject({ search_keywords: '"night sky"' });
  await edit({ rating: 5 });
  // The search still asks for four stars, so the activity drops out of it. The next search, for
  // five, finds it with the keywords that the rating change left alone.
  expect(await stars()).toBeUndefined();
  expect((await find("approval/queue", { ...search, rating: 5 }))[0]).toMatchObject({
    search_keywords: '"night sky"',
  });

  // What others find is what was approved.
  await teacher.post("/api/prompt/edit", { ...moon, text: "Something else." });
  // An edit by the author takes an approved activity off the community page.
  expect(await communityPage()).not.toContain("Watch the Moon");
});

test("many are approved at once, but none that has changed since", async () => {
  // The demo data offers Snail Sums for math and A Kind Word a Day for sel, so both searches have
  // something to find.
  const waiting = (await find("approval/queue", { subject: "math" })).concat(
    await find("approval/queue", { subject: "sel" }),
  );
  const [fresh, stale] = waiting;
  // One version is right and the other is one too low, as if the author had changed the activity
  // after the page was loaded.
  const item_approval_info = { [fresh!.prompt_id]: fresh!.version, [stale!.prompt_id]: stale!.version - 1 };
  const { response } = await staff.post(`${ROOT}/approval/bulk_approve_prompts`, {
    item_approval_info,
    bulk_rating: 0,
  });
  // The stale one is named with its title, and the call as a whole still succeeds.
  expect(response.errors).toEqual([
    { prompt_info: { prompt_id: stale!.prompt_id, prompt_title: stale!.name } },
  ]);
  // The failure of the other didn't undo this approval.
  expect((await find("approval/queue", { ...approved, subject: "math" })).map(({ name }) => name)).toContain(
    fresh!.name,
  );
});

test("what a school that only tries Kivora out offers never reaches the community", async () => {
  const { db } = kivora.service;
  // Marks the teacher's school as one that only tries things out.
  db.run("UPDATE org SET settings = json_set(settings, '$.is_test', json('true')) WHERE org_id = @school", {
    school: DEMO.school,
  });
  await submit();
  // Submissions of such a school are left out of the queue unless they are asked for.
  expect(await submitted()).toBeUndefined();
  const [test1] = await find("approval/queue", { query: moon.prompt_id, include_test_prompts: true });
  expect(test1!.is_test_prompt).toBe(true);
  // Even an approval with the right version doesn't bring the activity to the community page.
  await staff.post(`${ROOT}/approval/approve_prompt`, {
    ...moon,
    prompt_version: test1!.version,
    rating: 5,
  });
  expect(await communityPage()).not.toContain("Watch the Moon");
  // Takes the mark away again, since the following tests use the same database.
  db.run("UPDATE org SET settings = json_remove(settings, '$.is_test')");
});

test("a page is arranged in Beta, pushed to all teachers, and taken back", async () => {
  const page = { page_id: "community" };
  const set = (environment: string, configuration_json: string) =>
    staff.post(`${ROOT}/set_configuration`, { ...page, environment, configuration_json });
  const read = async (environment: string) =>
    (await staff.get(`${ROOT}/get_configuration`, { ...page, environment })).response.configuration_json;
  // Sends the agreed confirmation by default, and another text to see it refused.
  const push = (confirmation = PUSH_CONFIRMATION) =>
    staff.post(`${ROOT}/push_beta_to_prod`, { confirmation });
  // The space before the id is deliberate: a board must still be accepted and shown when somebody
  // pastes it so.
  const board = (title: string) =>
    JSON.stringify({ boards: [{ title, prompt_ids: [` ${demoActivityId("kite")}`] }] });
  const shown = async (query = "") =>
    (await teacher.fetch(`/pages/activity_library/community${query}`)).text();

  expect((await set("beta", "{")).error?.error_title).toBe("JSON Syntax Error");
  // Prod can't be written directly, even with valid JSON, and changes through a push alone.
  expect((await set("prod", "{}")).outcome).toBe(400);
  await set("beta", board("Windy Days"));
  // A teacher who asks for Beta in the address still doesn't see it.
  expect(await shown("?environment=beta")).not.toContain("Windy Days");
  expect((await push("yes")).outcome).toBe(400);
  expect((await push()).outcome).toBe("OK");
  expect(await shown()).toContain("Windy Days");

  await set("beta", board("Rainy Days"));
  await push();
  // The second push changes nothing and must not overwrite the kept copy. Prod holds Rainy Days,
  // while prod_previous still holds Windy Days and not a second Rainy Days.
  await push();
  expect(await read("prod")).toEqual(JSON.parse(board("Rainy Days")));
  const { db } = kivora.service;
  expect(db.get("SELECT configuration FROM library_page WHERE environment = 'prod_previous'")).toEqual({
    configuration: board("Windy Days"),
  });
  // Whatever somebody writes, teachers find their library.
  await set("beta", '[{"boards": 7}]');
  await push();
  // The boards are no list, so the page falls back on activities that it shows without a
  // configuration.
  expect(await shown()).toContain("My Weather Diary");
});

test("whoever never wants to tell colleagues isn't asked for a while, unless staff say so", async () => {
  // Reads the flag anew at each call, so it shows the state after each step.
  const isAsked = () => featureFlags(kivora.service, DEMO.teacher)["share-activity-with-other-teachers"];
  const close = () => teacher.get("/api/invite/teacher/activity/log_close", { cta: "kva1" });
  const check = async (params = {}) =>
    (await staff.get("/api/admin/check_promo_suppression", { email: "teacher@kivora.test", ...params }))
      .response;
  await close();
  await close();
  // Two refusals are still borne: the teacher goes on being asked.
  expect([isAsked(), (await check()).is_activity_suppressed]).toEqual([true, false]);
  // The third refusal starts the pause, and the count of 3 shows up in the staff's answer.
  await close();
  expect(isAsked()).toBe(false);
  expect(await check()).toMatchObject({ is_activity_suppressed: true, activity_decline_count: 3 });
  // The same call that clears the pause already reports it as gone, and the teacher's flag
  // follows.
  expect((await check({ clear_suppression: true })).is_activity_suppressed).toBe(false);
  expect(isAsked()).toBe(true);
});
