/*
 * Calls the addresses of the API in bulk, to check rules that hold across subsystems: the page's
 * calls have an answer, unknown ids cause no server fault, strangers learn nothing about a class,
 * and overlong text isn't kept. The paths come from the running service, so a new address is
 * covered without being added here. One service and its database serve all the tests.
 */
import { expect, test, vi } from "vitest";
import { DEMO } from "./people/demo";
import { codeIn, parameterNames, ROOM12_IDS } from "./test_addresses";
import { startTestService } from "./test_service";

const kivora = await startTestService();
const apiPaths = [...kivora.apiPaths];

test("the service answers every address that the page calls", () => {
  const called = new Map<string, string>();
  for (const [file, code] of codeIn("src")) {
    // Takes what follows a quote or backtick, up to the last letter, digit or underscore. A path
    // that goes on with a variable is therefore known by its fixed part: `/api/item/${id}` gives
    // "/api/item".
    for (const [, path] of code.matchAll(/["'`](\/api\/[\w/]*\w)/g)) {
      called.set(path!, file);
    }
  }
  // Some stand in the code with their beginning only.
  const isKnown = (path: string) => apiPaths.some((known) => known.startsWith(path));
  const missing = [...called].filter(([path]) => !isKnown(path));
  expect(missing).toEqual([]);
});

test("what is gone is refused in words, also to staff, who may ask for everything", async () => {
  // Each known parameter holds the same word, which is neither an existing id nor a number.
  const params = Object.fromEntries(parameterNames.map((name) => [name, "gone"]));
  vi.spyOn(console, "error").mockImplementation(() => {});
  const faults: string[] = [];
  for (const path of apiPaths) {
    for (const method of ["get", "post"] as const) {
      // Some end the sign-in.
      const { outcome } = await kivora.as(DEMO.staff)[method](path, params);
      // Refusals of other kinds are fine here. Just an outcome of 500 tells that something broke
      // instead of being turned down.
      if (outcome === 500) faults.push(`${method} ${path}`);
    }
  }
  expect(faults).toEqual([]);
});

/** They answer something else each time, or that there is nothing. */
const HARMLESS = [
  "/api/item/delete",
  "/api/item/has_left_class",
  "/api/lti/config",
  "/api/person/get_two_factor_qr_code",
  "/api/person/parent/remove_child_from_parent",
  "/api/person/teacher/student_list",
  "/api/prompt/library_v2/unbookmark_prompt",
  "/api/sessions",
];

test("somebody from elsewhere gets nothing by the ids of a class, whatever they are there", async () => {
  const { db, now } = kivora.service;
  const person_id = DEMO.newTeacher;
  // Gives the same person roles in other places: administrator of a school, teacher of one class,
  // student of another and parent. A check that asks merely for a role, and not where it is held,
  // would let them through.
  db.put("person_role", { person_id, role: "org_admin", scope_id: DEMO.school2 });
  db.put("class_member", { class_id: DEMO.harbour, person_id, role: "teacher", join_date: now() });
  db.put("class_member", { class_id: "class.chess-club", person_id, role: "student", join_date: now() });
  db.put("family", { parent_id: person_id, child_id: "person.ida-falk", create_date: now() });

  // Fills the parameters that aren't ids of the class, so that a post isn't turned down just for
  // lacking one. Both posts below send them, and differ in the ids alone.
  const words = Object.fromEntries(
    parameterNames.filter((name) => !(name in ROOM12_IDS)).map((name) => [name, "1"]),
  );
  const open: string[] = [];
  for (const path of apiPaths) {
    const get = async (params: object) => {
      const { outcome, response } = await kivora.as(person_id).get(path, { ...params });
      // False for a refusal, otherwise the reply as text, so that two replies can be compared.
      return ["OK", 200].includes(outcome) && JSON.stringify(response ?? "a file");
    };
    const post = async (params: object) =>
      (await kivora.as(person_id).post(path, { ...words, ...params })).outcome === "OK";
    const told = await get(ROOM12_IDS);
    // An address counts as open if the ids make a difference: a get that tells something else than
    // it does without them, or a post that succeeds with them and fails without.
    if ((told && told !== (await get({}))) || ((await post(ROOM12_IDS)) && !(await post({}))))
      open.push(path);
  }
  // Compared in sorted order, so HARMLESS has to stay alphabetical.
  expect(open.sort()).toEqual(HARMLESS);
});

const LONG = "a".repeat(900_000);

test.each<[path: string, params: object]>([
  ["/api/class/add_student_v2", { class_id: DEMO.room12, student_name: "Kit", student_org_id: LONG }],
  ["/api/org/create_org_student", { org_id: DEMO.school, first_name: "Kit", student_org_id: `${LONG}2` }],
  ["/api/prompt/add", { name: "Beans", display_keywords: LONG }],
  ["/api/auth/register_gcm_token", { gcm_token: LONG }],
  ["/api/task_info/update_task_info_mode", { task_info_id: "task.done", task_mode: LONG }],
  [
    "/api/ambassador/save_ambassador_application",
    { ambassador_reason: "Why not?", role: "Teacher", grade_level: LONG },
  ],
])("%s keeps no text without end, which others would get again and again", async (path, params) => {
  const { db } = kivora.service;
  const task = { task_info_id: "task.done", person_id: DEMO.teacher, status: "SUCCEED" };
  // For the case that changes a task's mode, which needs a finished task of this teacher.
  db.put("task", { ...task, polling_interval: 1, create_date: 0 });
  // Pages in use. Those on the free list are left out, as they hold no data.
  const size = () =>
    db.count("SELECT page_count - freelist_count FROM pragma_page_count, pragma_freelist_count");
  const before = size();
  await kivora.as(DEMO.teacher).post(path, { ...params });
  // At SQLite's usual page size of 4096 bytes, the long text would take about 220 pages. Refusing
  // it and shortening it both pass, so the outcome of the post isn't looked at.
  expect(size() - before).toBeLessThan(100);
});
