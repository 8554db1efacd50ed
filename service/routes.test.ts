import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { demoClassActivityId } from "./activities/demo";
import { demoItemId } from "./journal/demo";
import { DEMO } from "./people/demo";
import { startTestService } from "./test_service";

const kivora = await startTestService();
const apiPaths = [...kivora.apiPaths];

function* codeIn(folder: string): Generator<[file: string, code: string]> {
  for (const file of readdirSync(folder, { recursive: true, encoding: "utf8" })) {
    if (!/\.tsx?$/.test(file) || /\.test\.tsx?$/.test(file)) continue;
    yield [file, readFileSync(join(folder, file), "utf8").replace(/^\s*(\*|\/[*/]).*$/gm, "")];
  }
}

test("the service answers every address that the page calls", () => {
  const called = new Map<string, string>();
  for (const [file, code] of codeIn("src")) {
    for (const [, path] of code.matchAll(/["'`](\/api\/[\w/]*\w)/g)) {
      called.set(path!, file);
    }
  }
  // Some stand in the code with their beginning only.
  const isKnown = (path: string) => apiPaths.some((known) => known.startsWith(path));
  const missing = [...called].filter(([path]) => !isKnown(path));
  expect(missing).toEqual([]);
});

/** What addresses read of their requests. */
const names = [...codeIn("service")].flatMap(([, code]) =>
  [...code.matchAll(/parameters\.\w+\("(\w+)"/g)].map(([, name]) => name!),
);

test("what is gone is refused in words, also to staff, who may ask for everything", async () => {
  const params = Object.fromEntries(names.map((name) => [name, "gone"]));
  vi.spyOn(console, "error").mockImplementation(() => {});
  const faults: string[] = [];
  for (const path of apiPaths) {
    for (const method of ["get", "post"] as const) {
      // Some end the sign-in.
      const { outcome } = await kivora.as(DEMO.staff)[method](path, params);
      if (outcome === 500) faults.push(`${method} ${path}`);
    }
  }
  expect(faults).toEqual([]);
});

/** What belongs to Room 12, with the names by which addresses ask for it. Those of new addresses join them. */
const ROOM12: Record<string, string> = {
  [DEMO.room12]: "class_id invite_to_class_id parent_signup_class_id",
  [DEMO.school]: "org_id from_org_id invite_to_org_id associated_obj_id",
  [DEMO.district]: "district_id district_or_org_id",
  [DEMO.coteacher]: "teacher_id teacher_ids admin_id",
  [DEMO.family]: "parent_id",
  "person.felix": "student_id student_ids child_id person_id from_student_id assignee_ids viewer_user_id",
  "person.hana": "to_student_id",
  "person_group.sprout": "group_id student_group_id",
  "tag.1": "tag_id folder_id folder_ids",
  "skill.2.SCI.1": "skill_id skill_ids skills_ids",
  [demoItemId(2)]: "item_id item_ids",
  [`comment.${demoItemId(1)}.0`]: "comment_id",
  [`private_note.${demoItemId(1)}`]: "private_note_id",
  [demoClassActivityId("bean")]: "prompt_id",
};

/** They answer something else each time, or that there is nothing. */
const HARMLESS = [
  "/api/item/delete",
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
  db.put("person_role", { person_id, role: "org_admin", scope_id: DEMO.school2 });
  db.put("class_member", { class_id: DEMO.harbour, person_id, role: "teacher", join_date: now() });
  db.put("class_member", { class_id: "class.chess-club", person_id, role: "student", join_date: now() });
  db.put("family", { parent_id: person_id, child_id: "person.ida-falk", create_date: now() });

  const ids = Object.fromEntries(
    Object.entries(ROOM12).flatMap(([id, all]) => all.split(" ").map((name) => [name, id])),
  );
  const words = Object.fromEntries(names.filter((name) => !(name in ids)).map((name) => [name, "1"]));
  const open: string[] = [];
  for (const path of apiPaths) {
    const get = async (params: object) => {
      const { outcome, response } = await kivora.as(person_id).get(path, { ...params });
      return ["OK", 200].includes(outcome) && JSON.stringify(response ?? "a file");
    };
    const post = async (params: object) =>
      (await kivora.as(person_id).post(path, { ...words, ...params })).outcome === "OK";
    const told = await get(ids);
    if ((told && told !== (await get({}))) || ((await post(ids)) && !(await post({})))) open.push(path);
  }
  expect(open.sort()).toEqual(HARMLESS);
});
