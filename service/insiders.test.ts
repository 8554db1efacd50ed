import { expect, test } from "vitest";
import { demoActivityId, demoClassActivityId } from "./activities/demo";
import { demoItemId } from "./journal/demo";
import { followAllMembership } from "./messaging/test_messages";
import { DEMO } from "./people/demo";
import { takeTeacherOut } from "./schools/people/teacher_accounts";
import { takeAdminOut } from "./schools/settings/administrators";
import { parameterNames, ROOM12_IDS } from "./test_addresses";
import { startTestService, type Caller } from "./test_service";

/** People who have some right, but not this one. */

const kivora = await startTestService();
const { db, now, running } = kivora.service;
// What the demo school still writes by itself is nobody's gain.
await Promise.all(running);

// She teaches next door, administers another school of the district, and helps as support. Once she was in Room 12, too.
const person_id = DEMO.newTeacher;
db.put("person_role", { person_id, role: "teacher", scope_id: DEMO.school });
db.put("person_role", { person_id, role: "org_admin", scope_id: DEMO.school2 });
db.put("person_role", { person_id, role: "support" });
db.put("class_member", { class_id: DEMO.room3, person_id, role: "teacher", join_date: 1 });
db.put("class_member", { class_id: DEMO.room12, person_id, role: "teacher", join_date: 1, leave_date: 2 });
db.put("removed_family", { parent_id: person_id, child_id: "person.felix", remove_date: 2 });

/** Each text says whose it is and what, so that a reply tells what it has let out. */
const TEXTS: [table: string, id: string, columns: string][] = [
  ["person", "person_id", "display_name last_name email"],
  ["item", "item_id", "text share_token"],
  ["item_comment", "comment_id", "text"],
  ["private_note", "private_note_id", "text"],
  ["activity", "prompt_id", "name teacher_notes share_token"],
  ["class_tag", "tag_id", "tag_name"],
  ["student_group", "person_group_id", "name"],
  ["skill", "skill_id", "name"],
  ["family_invite", "student_id", "contact"],
];
for (const [table, id, columns] of TEXTS) {
  for (const column of columns.split(" ")) {
    const text = `'~' || ${id} || ' ${table}.${column} ' || rowid || '~'`;
    db.run(`UPDATE ${table} SET ${column} = ${text} WHERE ${column} != ''`);
  }
}

/** What comes with any request, or by itself. */
const UNIMPORTANT = ["session", "presence", "client_log", "place_change", "unused_file", "family_visit"];
db.run("CREATE TEMP TABLE change (name TEXT, row TEXT)");
for (const table of db.column("SELECT name FROM main.sqlite_master WHERE type = 'table'")) {
  if (UNIMPORTANT.includes(table)) continue;
  const columns = db.column(`SELECT name FROM pragma_table_info('${table}')`);
  for (const [event, row] of Object.entries({ INSERT: "new", UPDATE: "new", DELETE: "old" })) {
    const values = columns.map((column) => `${row}.${column}`).join(", ");
    db.run(`CREATE TEMP TRIGGER ${table}_${event} AFTER ${event} ON main.${table}
      BEGIN INSERT INTO change VALUES ('${table}', json_array(${values})); END`);
  }
}

const PAGE = { limit: "100", count: "100" };
const WORDS = {
  ...Object.fromEntries(parameterNames.map((name) => [name, "1"])),
  ...{ ...PAGE, comment_text: "Hello", create_date: String(now()), photo_id: "leaf", type: "text" },
};
/** Most addresses answer to one of the two only. */
const missing = new Set<string>();

/** What of somebody else's a request tells and changes. All is taken back, so that each finds everything as it was. */
async function gains({ caller, ids, isTheirs }: Insider, method: "GET" | "POST", path: string) {
  if (missing.has(method + path)) return [];
  const isQuestion = method === "GET";
  const body = new URLSearchParams({ ...(isQuestion ? PAGE : WORDS), ...ids });
  db.run("BEGIN");
  const reply = await caller.fetch(isQuestion ? `${path}?${body}` : path, {
    method,
    body: isQuestion ? undefined : body,
  });
  const text = await reply.text();
  const changes = db.all<{ name: string; row: string }>("SELECT * FROM change");
  db.run("ROLLBACK");
  if (text === "404 Not Found") missing.add(method + path);
  const told = [...text.matchAll(/~(\S+ (\S+)) \d+~/g)].filter(([, mark]) => isTheirs.test(mark!));
  const changed = changes.filter(({ row }) => isTheirs.test(row));
  const all = [...told.map(([, , what]) => what!), ...changed.map(({ name }) => `changes ${name}`)];
  return [...new Set(all)];
}

const ofRoom12 = db.column(
  `SELECT item_id FROM item WHERE class_id = @class_id UNION SELECT prompt_id FROM activity WHERE class_id = @class_id
   UNION SELECT person_id FROM class_student WHERE class_id = @class_id AND person_id != 'person.amara'`,
  { class_id: DEMO.room12 },
);
/** The school and all else that has an id: such rows needn't name anything of the class. */
const OWN_ROWS = `^\\["(?:${Object.values(ROOM12_IDS).join("|")})"`;
// New ids may begin with the same digit.
const ROOM12 = new RegExp([OWN_ROWS, DEMO.room12, ...ofRoom12, "tag\\.[123]\\b", DEMO.family].join("|"));
/** A post that waits for the teacher, and an activity that is still to come. */
const HIDDEN = { ...ROOM12_IDS, item_id: demoItemId(7), prompt_id: demoClassActivityId("number-line") };
const FOR_TEACHERS = new RegExp(
  [
    OWN_ROWS,
    ...[HIDDEN.item_id, HIDDEN.prompt_id, "teacher_notes", "share_token", "private_note", "skill"],
    ...["student_group", "family_invite", `(?<!${DEMO.family2} )person.email`],
  ].join("|"),
);

interface Insider {
  caller: Caller;
  /** What they ask for. */
  ids: Record<string, string>;
  isTheirs: RegExp;
  /** What they may know and do all the same. */
  may: Record<string, string>;
}

const colleague = kivora.as(person_id);
const INSIDERS: Record<string, Insider> = {
  "a colleague": {
    caller: colleague,
    ids: ROOM12_IDS,
    isTheirs: ROOM12,
    may: {
      "/api/org/student_list_v2": "person.display_name person.last_name",
      "/api/support/get_class_data": "person.display_name person.email class_tag.tag_name",
    },
  },
  "a colleague in her own class and school": {
    caller: colleague,
    ids: { ...ROOM12_IDS, class_id: DEMO.room3, org_id: DEMO.school2 },
    isTheirs: ROOM12,
    may: {
      // Whom the school has may join.
      "/api/class/bulk_add_students":
        "person.display_name person.last_name changes class_member changes org_student",
      // Nothing of theirs is in it.
      "/api/export/download_journal_zip": "changes task",
    },
  },
  "a classmate": {
    caller: kivora.asClass(DEMO.room12, "person.amara"),
    ids: { ...HIDDEN, user_id: "person.amara" },
    isTheirs: FOR_TEACHERS,
    may: {},
  },
  "a classmate's family": {
    caller: kivora.as(DEMO.family2),
    ids: HIDDEN,
    isTheirs: FOR_TEACHERS,
    may: {},
  },
  "a co-teacher": {
    caller: kivora.as(DEMO.coteacher),
    ids: { ...ROOM12_IDS, prompt_id: demoActivityId("moon") },
    isTheirs: /^\["(?:org|district)\.|prompt.demo-moon|private_note.item|skill\.2\./,
    may: {
      // On posts of the class.
      "/api/class/skills_feed": "skill.name",
      "/api/skills/progress_dashboard": "skill.name",
      // The school's list is sorted by their names.
      "/api/person/student/edit": "changes org_student",
    },
  },
};

async function allGains(insider: Insider) {
  const found: Record<string, string> = {};
  for (const path of kivora.apiPaths) {
    for (const method of ["GET", "POST"] as const) {
      const gained = await gains(insider, method, path);
      if (gained.length) found[path] = gained.join(" ");
    }
  }
  return found;
}

test.each(Object.entries(INSIDERS))("%s gains no more than they may", async (_who, insider) => {
  expect(await allGains(insider)).toEqual(insider.may);
});

test("who has made all that is there, taught it and led the school gains nothing once they have left", async () => {
  const { service } = kivora;
  const scope = { orgId: DEMO.school, teacherId: DEMO.teacher, adminId: DEMO.teacher };
  db.put("person_role", { person_id: DEMO.teacher, role: "org_admin", scope_id: DEMO.school });
  takeAdminOut(service, scope);
  takeTeacherOut(service, scope);
  followAllMembership(service);
  db.run("DELETE FROM change");
  const may = {
    // Her skills are her own.
    "/api/skills/archive_skill": "changes skill",
    "/api/skills/unarchive_skill": "changes skill",
    "/api/skills/update_skill": "changes skill",
  };
  const former = { caller: kivora.as(DEMO.teacher), ids: ROOM12_IDS, isTheirs: ROOM12, may };
  expect(await allGains(former)).toEqual(may);
});
