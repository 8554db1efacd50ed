/*
 * Runs the staff tools for classes, skills, imports and roster syncs through their routes, against
 * one test service with the demo data. The tests share its database and build on each other, so
 * their order matters: a class that the first one moves is removed from its new school by the
 * second. Tools that work as jobs are called through hearOf, which waits for the job and hands
 * back the text of its mail. The others are judged by their direct answer, and many checks read
 * the database itself.
 */
import { join } from "node:path";
import { expect, test } from "vitest";
import type {
  RosterObjects,
  SkillsDeletion,
  StuckSchool,
  SyncingDistrict,
  SyncingSchool,
  SyncLists,
} from "../../../src/core/records/support_tools";
import { Database } from "../../database/database";
import { DEMO } from "../../people/demo";
import { isHomeClass } from "../../people/rights";
import { classRow, personRow } from "../../people/rows";
import { setImportStatus } from "../../schools/import_status";
import { schemas } from "../../subsystems";
import { startTestService } from "../../test_service";

const kivora = await startTestService();
const { service } = kivora;
const { db } = service;
const staff = kivora.as(DEMO.staff);
const DISTRICT = { district_id: DEMO.district };

/** Starts a job, and answers what the mail about it says. */
async function hearOf(path: string, params: Record<string, string | boolean>): Promise<string> {
  // This outcome only says that the job was accepted. What came of it stands in the mail, which is
  // there once the running jobs are through.
  expect((await staff.post(path, params)).outcome).toBe("OK");
  await Promise.all(service.running);
  return service.outbox.to("staff@kivora.test")!.text;
}

/** What the school has of the student: a place in its list or its archive, or nothing once another school has them. */
const placeAt = (org_id: string, person_id: string) =>
  db.column(
    `SELECT CASE WHEN archive_date IS NULL THEN 'listed' ELSE 'archived' END FROM home_school
     WHERE org_id = @org_id AND person_id = @person_id`,
    { org_id, person_id },
  )[0];

test("classes move to another school with their students, unless they are somebody else's", async () => {
  // The untidy text is on purpose: the space before the second id is trimmed and the empty entry
  // after the last line break dropped, which leaves three ids.
  const class_ids = `${DEMO.room12}\n ${DEMO.harbour}\nclass.nowhere\n`;
  // Last year's class holds nobody back.
  db.put("class_member", {
    class_id: DEMO.archived,
    person_id: "person.felix",
    role: "student",
    join_date: 0,
  });
  // Felix and a student of the target school get the same number before the move, so that
  // moveClass finds a clash to clear.
  db.run("UPDATE person SET org_person_id = '7' WHERE person_id IN ('person.felix', @other)", {
    other: db.get<{ id: string }>("SELECT person_id AS id FROM org_student WHERE org_id = @id", {
      id: DEMO.school2,
    })!.id,
  });
  const transfer = { class_ids, to_org_id: DEMO.school2, from_org_id: DEMO.school };
  const text = await hearOf("/api/admin/tool/transfer_class_and_related_data_to_org", transfer);
  // The report has one line for each id, in the order typed: two classes that moved and the one
  // that doesn't exist.
  expect(text).toMatch(
    /^Room 12 is at Harbour Lane School now\.\n.* is at Harbour .*\nNot .* class.nowhere$/,
  );
  expect([DEMO.school, DEMO.school2].map((school) => placeAt(school, "person.felix"))).toEqual([
    undefined,
    "listed",
  ]);
  // Somebody there has the same number.
  expect(personRow(db, "person.felix")!.org_person_id).toBeNull();
  // It belongs to the first school no longer.
  expect(
    await hearOf("/api/admin/tool/transfer_class_and_related_data_to_org", {
      ...transfer,
      to_org_id: "org.alder-creek",
    }),
  ).toMatch(/^Not transferred/);
  // The second transfer still names the first school as the source, while the class is at the
  // second by now. So it has to stay where it is.
  expect(classRow(db, DEMO.room12)!.org_id).toBe(DEMO.school2);

  // The school lists none of its teachers, whom nobody has invited all the same. Older databases had only noted the move.
  const hasInvited = () => db.has("SELECT 1 FROM invited_teacher WHERE class_id = @room12", DEMO);
  expect(hasInvited()).toBe(false);
  // Without its move_date the class looks as it would in an older database, and its teacher counts
  // as invited again.
  db.change("class", { class_id: DEMO.room12, move_date: null });
  expect(hasInvited()).toBe(true);
  // Opening the same file with the schemas is the step under test: it has to make up for the
  // missing date. The service's own connection sees the result, as both use one file.
  new Database(join(service.settings.dataFolder, "kivora.sqlite"), schemas).close();
  expect(hasInvited()).toBe(false);
});

test("a class leaves its school, and its students with it where that is wanted", async () => {
  const remove = { class_id: DEMO.room3, org_id: DEMO.school, remove_students: false };
  const path = "/api/admin/tool/remove_class_and_related_data_from_org";
  // The class exists, but at the other school, so this is a conflict and no job starts.
  expect((await staff.post(path, { ...remove, org_id: DEMO.school2 })).outcome).toBe(409);
  await hearOf(path, remove);
  expect(classRow(db, DEMO.room3)!.org_id).toBeNull();
  // The class was removed without its students, so their places at the school stay open.
  expect(placeAt(DEMO.school, "person.obi")).toBe("listed");
  // Room 12 is at the second school only because the first test moved it there.
  await hearOf(path, { class_id: DEMO.room12, org_id: DEMO.school2, remove_students: true });
  // Should the student come back, the school finds them.
  expect(placeAt(DEMO.school2, "person.felix")).toBe("archived");
  // Archiving ends the place at the school and leaves the membership in the class as it was.
  expect(isHomeClass(db, DEMO.room12, "person.felix")).toBe(true);
});

test("a school's skills go, the archived ones alone or all of them", async () => {
  db.put("skill", {
    skill_id: "skill.old",
    org_id: DEMO.school,
    name: "Old",
    is_archived: 1,
    create_date: 1,
    code: "",
    subject: "",
    category: "",
    grade_level: "",
    description: "",
  });
  const count = async (only_delete_archived: boolean) => {
    const params = { org_id: DEMO.school, only_delete_archived };
    return (await staff.get<SkillsDeletion>("/api/admin/tool/get_delete_all_skills_info", params)).response;
  };
  // Exactly one means that the skill put in above is the only archived one of this school.
  expect((await count(true)).num_skills_to_delete).toBe(1);
  // This is taken before the deletion, as the last check compares with it.
  const all = await count(false);
  expect(all.num_skills_to_delete).toBeGreaterThan(1);
  await hearOf("/api/admin/tool/delete_all_skills", { org_id: DEMO.school, only_delete_archived: true });
  // One less than before: the archived skill went, and those in use are all still there.
  expect((await count(false)).num_skills_to_delete).toBe(all.num_skills_to_delete - 1);
});

test("an import that has hung for a day can be ended, no other", async () => {
  const org_id = DEMO.school;
  const reset = () => staff.post<StuckSchool[]>("/api/admin/tool/fix_org_import_status", { org_id });
  // This status is not one of a running import, so there is nothing to end.
  setImportStatus(service, org_id, "import_status_code", "activated");
  expect((await reset()).outcome).toBe(409);
  // Now an import does run, but its status was set just now, and the day it is given isn't over.
  // The list shows it all the same.
  setImportStatus(service, org_id, "import_status_code", "csv_updating_students");
  expect((await reset()).outcome).toBe(409);
  const { response } = await staff.get<StuckSchool[]>("/api/admin/tool/get_orgs_stuck_in_import");
  expect(response).toMatchObject([{ org_id, import_status_code: "csv_updating_students" }]);
  db.run(
    "UPDATE org SET settings = json_set(settings, '$.import_status_timestamp', 1) WHERE org_id = @org_id",
    { org_id },
  );
  // The timestamp of 1 lies far more than a day back, so the reset goes through. The answer is the
  // list read afterwards, where the import no longer appears.
  expect((await reset()).response).toEqual([]);
});

test("a sync that failed can be reset at once, one that runs only after a day", async () => {
  const { response: schools } = await staff.get<SyncingSchool[]>("/api/admin/tool/get_orgs_in_sync");
  // The list is sorted by the start of the run, so Birch Hill began before Maple Grove.
  expect(schools.map((school) => school.org_id)).toEqual(["org.birch-hill", "org.maple-grove"]);
  const reset = (object_id: string, reload_data?: boolean) =>
    staff.post<SyncLists>("/api/admin/tool/reset_roster_sync_status", { object_id, reload_data });
  // This one is still running and began less than a day ago, whereas Maple Grove has failed and
  // needn't wait.
  expect((await reset("org.birch-hill")).outcome).toBe(409);
  const { response } = await reset("org.maple-grove");
  // Without reload_data the list is sent along. As a school was reset, only the schools come, and
  // the one still running is left among them.
  expect(response).toMatchObject({ districts: null, orgs: [{ org_id: "org.birch-hill" }] });
  // So slow that it hasn't ended since.
  db.run("UPDATE roster_sync SET run_start = 1, pace = 1e12 WHERE scope_id = 'org.birch-hill'");
  expect((await reset("org.birch-hill", false)).response).toEqual({ districts: null, orgs: null });
});

test("objects of the roster that failed are synced anew, and nobody else is touched", async () => {
  const { response } = await staff.get<RosterObjects>(
    "/api/district/get_failed_clever_event_objects",
    DISTRICT,
  );
  expect(response).toMatchObject({
    students: ["alder-creek-student-4", "alder-creek-student-6"],
    teachers: ["alder-creek-teacher-2"],
    schooladmins: [],
    families: [],
  });
  const nameOf = (id: string) =>
    db.get<{ display_name: string }>(
      "SELECT display_name FROM person JOIN outside_id ON owner_id = person_id WHERE outside_id = @id",
      { id },
    )?.display_name;
  // The name is kept before all rostered people are renamed below. Whoever gets the old name back
  // was synced, and whoever is still called Renamed was not.
  const former = nameOf("alder-creek-student-1");
  db.run("UPDATE person SET display_name = 'Renamed' WHERE account_type = 'clever'");
  // Whoever had the address has given it up.
  db.run("UPDATE person SET email = 'other@school.test' WHERE person_id = @coteacher", {
    coteacher: DEMO.coteacher,
  });
  const text = await hearOf("/api/admin/tool/sync_roster_object", {
    ...DISTRICT,
    students: "alder-creek-student-1, alder-creek-student-4",
    teachers: `${response.teachers.join(",")},nobody`,
    // Held back: it stays so until it is let through.
    schools: "fern-valley",
  });
  // Five objects were named: two students, a teacher, nobody and a school. The first student and
  // the teacher succeed, the other student and the school on hold are listed as not done, and
  // nobody is unknown.
  expect(text).toMatch(/^2 of 5 objects .*\n.*: alder-creek-student-4, fern-valley\n.*: nobody$/);
  expect(nameOf("alder-creek-student-1")).toBe(former);
  expect(nameOf("alder-creek-student-2")).toBe("Renamed");
  expect(nameOf("alder-creek-teacher-2")).toBeDefined();
  const active = "SELECT count(*) FROM org_student WHERE org_id = 'org.alder-creek' AND archive_date IS NULL";
  // Syncing a few objects mustn't archive the students who weren't named, so the school's list is
  // counted as a whole.
  expect(db.count(active)).toBe(22);
});

test("a district is synced anew as a whole, and an update that was held back goes through", async () => {
  const allow = (failed_event_id: string) =>
    staff.post("/api/admin/tool/clever/allow_too_many_students_update", { ...DISTRICT, failed_event_id });
  // This school has no update on hold under such an event, so there is nothing to let through.
  expect((await allow("alder-creek")).outcome).toBe(404);
  expect((await allow("fern-valley")).response.info).toContain("Fern Valley School");
  const resync = (district_ids: string) =>
    staff.post("/api/admin/tool/reset_resync_rostering", { district_ids });
  expect((await resync(`${DEMO.district},district.nowhere`)).outcome).toBe(404);
  // The first id was a real district. The empty list shows that the unknown one beside it kept
  // that from starting too.
  expect((await staff.get("/api/admin/tool/get_districts_in_sync")).response).toEqual([]);
  expect((await resync(DEMO.district)).outcome).toBe("OK");
  const { response } = await staff.get<SyncingDistrict[]>("/api/admin/tool/get_districts_in_sync");
  expect(response).toMatchObject([{ ...DISTRICT, clever_sync_status_code: "pending" }]);
});
