import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { demoClassActivityId } from "./activities/demo";
import { demoItemId } from "./journal/demo";
import { DEMO } from "./people/demo";

/** The sources in a folder, without comments and tests. */
export function* codeIn(folder: string): Generator<[file: string, code: string]> {
  for (const file of readdirSync(folder, { recursive: true, encoding: "utf8" })) {
    if (!/\.tsx?$/.test(file) || /\.test\.tsx?$/.test(file)) continue;
    // Blanks lines that begin with a comment sign, so a parameter named there doesn't count. A
    // comment behind code on the same line stays.
    yield [file, readFileSync(join(folder, file), "utf8").replace(/^\s*(\*|\/[*/]).*$/gm, "")];
  }
}

/** What addresses read of their requests. */
export const parameterNames = [...codeIn("service")].flatMap(([, code]) =>
  [...code.matchAll(/parameters\.\w+\("(\w+)"/g)].map(([, name]) => name!),
);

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
  "invite.0": "family_invite_id",
};

/**
 * "class_id invite_to_class_id" under one id becomes two entries with that id. Were a name listed
 * twice, the later id would win.
 */
export const ROOM12_IDS = Object.fromEntries(
  Object.entries(ROOM12).flatMap(([id, names]) => names.split(" ").map((name) => [name, id])),
);
