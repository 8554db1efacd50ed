/*
 * Runs the roster sync against a whole test service, mostly through its web requests, and looks at
 * the replies, the tables and the mails. All tests share one service and its demo data, and each
 * finds what the ones before it have left, so their order matters. Time doesn't really pass:
 * passTime moves the runs' start back and follows them at once. Some tests change the provider's
 * shared objects in place and have to put them back.
 */
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import type {
  SyncDashboardReply,
  SyncedSchool,
  SyncErrorsReply,
  SyncStatusesReply,
} from "../../../src/core/records/roster_sync";
import { Database } from "../../database/database";
import { DEMO } from "../../people/demo";
import { isListed } from "../../people/listed_teachers";
import { administersSchool, isStudentOf } from "../../people/rights";
import { schemas } from "../../subsystems";
import { startTestService, type Caller } from "../../test_service";
import { SHARED_SCHOOLS } from "./provider";
import { connectRosters } from "./connections";
import { followRuns, lastMidnight, startDistrictRun, startNightlyRuns } from "./runs";

const kivora = await startTestService();
const { db, now, outbox } = kivora.service;
const district = kivora.as(DEMO.districtAdmin);
const staff = kivora.as(DEMO.staff);
const DISTRICT = { district_id: DEMO.district };
/**
 * Schools of the demo have their roster id within their org_id. One that a sync adds gets its id
 * from newId instead, so look it up by name.
 */
const school = (id: string) => ({ ...DISTRICT, org_id: `org.${id}` });

// Another district, whose administrator may do nothing in the first one, whichever district they name.
db.put("district", { district_id: "district.other", name: "Other District", create_date: now() });
// This role makes a teacher of the demo the administrator of the other district, which the
// requests of stranger rely on.
db.put("person_role", { person_id: DEMO.newTeacher, role: "district_admin", scope_id: "district.other" });
const stranger = kivora.as(DEMO.newTeacher);

const summary = async () =>
  (await district.get<SyncDashboardReply>("/api/district/sync_district_dashboard", DISTRICT)).response
    .summary;
const stateOf = async (id: string) => {
  const { response } = await district.get<SyncStatusesReply>("/api/district/all_org_sync_statuses", DISTRICT);
  return (response.sync_statuses[`org.${id}`] as SyncedSchool).sync_status;
};

/** As if the two minutes of all runs but the day-long one had passed. */
function passTime(): void {
  // At a pace of 12 seconds, 120 seconds bring a run 10 steps further, which is enough to end it.
  // A run with another pace keeps its start and stays in progress.
  db.run("UPDATE roster_sync SET run_start = run_start - 120 WHERE status = 'in_progress' AND pace = 12");
  followRuns(kivora.service);
}

// Has to come first, since the later tests change these states and counts.
test("the demo district has a school in every state, and counts what its roster has brought", async () => {
  const { orgs, district: own } = await summary();
  // Alder Creek shares 24 students, but three of them have one number: the first is kept and two
  // are left out, which makes 22. Fern Valley still has 40 here while its roster shares 16.
  expect(orgs.map(({ name, sync_status, student_count }) => [name, sync_status, student_count])).toEqual([
    ["Alder Creek Elementary", "connected", 22],
    ["Birch Hill Academy", "in_progress", 0],
    ["Cedar Point School", "paused", 16],
    ["Fern Valley School", "on_hold", 40],
    ["Harbour Lane School", "not_connected", 0],
    ["Maple Grove Elementary", "error", 16],
    // Two who sign in through the roster's provider.
    ["Willowbrook Primary", "not_connected", 2],
  ]);
  // The district's count is the sum of its schools: 22 + 16 + 40 + 16 + 2 = 96. Its one error is
  // the shared school without a name.
  expect(own).toMatchObject({ sync_status: "connected", error_count: 1, student_count: 96 });
});

test.each<[request: string, params: Record<string, string>, admitted: string]>([
  ["get /api/district/sync_district_dashboard", DISTRICT, "district staff"],
  ["get /api/district/all_org_sync_statuses", DISTRICT, "district staff"],
  ["get /api/district/get_roster_sync_errors", { identifier: DEMO.district }, "district staff"],
  ["get /api/district/get_roster_sync_errors", { identifier: "org.alder-creek" }, "district staff"],
  ["get /api/district/download_all_schools_error_csv", DISTRICT, "district staff"],
  ["post /api/district/toggle_sync_pause_state", DISTRICT, "district staff"],
  ["post /api/org/toggle_sync_paused_state", school("cedar-point"), "district staff"],
  ["post /api/district/delta_sync_school", school("cedar-point"), "district staff"],
  ["post /api/district/sync_school", school("alder-creek"), "district staff"],
  // Naming one's own district opens no school of another.
  ["post /api/district/sync_school", { ...school("alder-creek"), district_id: "district.other" }, "staff"],
  ["post /api/district/sync_school", { ...school("fern-valley"), bypass_holds: "true" }, "staff"],
  ["post /api/admin/tool/reset_roster_sync_status", { object_id: "org.alder-creek" }, "staff"],
  ["get /api/org/get_roster_sync_log_file", school("fern-valley"), "staff"],
])("%s %o is for %s", async (request, params, admitted) => {
  // The order of these keys is the order of the names in the admitted column, so "district staff"
  // can't be written the other way round.
  const callers: Record<string, Caller> = { district, stranger, admin: kivora.as(DEMO.schoolAdmin), staff };
  const [method, path] = request.split(" ") as ["get" | "post", string];
  const found = [];
  // Only a 403 counts as turned away. A refusal for another reason, such as a sync that is already
  // running, still shows that the caller was let in.
  for (const [who, caller] of Object.entries(callers)) {
    // What one of them has started may keep the next from it.
    if ((await caller[method](path, params)).outcome !== 403) found.push(who);
  }
  expect(found.join(" ")).toBe(admitted);
});

test("a sync of the district brings a new school, and a mail when all is done", async () => {
  // Ends the runs that the table of requests above has started. Otherwise the first start below
  // would meet a district that is still busy.
  passTime();
  // A request above has let Fern Valley through its hold, so the hold is put back by hand. A
  // district's run takes along only schools that are connected or in error.
  db.run("UPDATE roster_sync SET status = 'on_hold' WHERE scope_id = 'org.fern-valley'");
  const start = () =>
    district.post("/api/district/sync_all_schools", { ...DISTRICT, sync_type: "full_sync", _tz_offset: 0 });
  // Counted before the start, so that the last line can tell that the whole district brought one
  // mail and not one for each school.
  const mailCount = outbox.mails.length;
  // One of its children has looked in with Google before.
  const { email } = SHARED_SCHOOLS.find(({ id }) => id === "orchard-street")!.students[0]!;
  // The count of 8 below includes this child: an address that a person already has through another
  // way in must not keep the student out.
  db.put("person", { person_id: "person.early", display_name: "Early", email, create_date: 0 });
  expect((await start()).outcome).toBe("OK");
  expect((await start()).outcome).toBe(400);
  // The demo has this school paused. A sync by hand takes it along all the same, as
  // startDistrictRun passes over paused schools only when no personId is given.
  expect(await stateOf("cedar-point")).toBe("in_progress");
  // The first call ends the district's run, which adds Orchard Street on its way. followRuns has
  // read its list of runs by then, so the new school is only followed in the second call.
  passTime();
  passTime();
  const { orgs } = await summary();
  // Traced from makeSchool with a size of 8: one class of eight, one teacher for it, and a family
  // member for every other student, which makes 4.
  expect(orgs.find(({ name }) => name === "Orchard Street School")).toMatchObject({
    sync_status: "connected",
    class_count: 1,
    teacher_count: 1,
    student_count: 8,
    family_count: 4,
  });
  // mailEnd puts the held schools on the first line and the incomplete ones on the second. The
  // full stop right after the name shows that no other school is held.
  const [held, incomplete] = outbox.to("districtadmin@kivora.test")!.text.split("\n");
  // It waits for somebody's look, and isn't synced along.
  expect(held).toMatch(/^On hold: Fern Valley School\./);
  // The district itself shares a school without a name.
  const { name } = db.get<{ name: string }>("SELECT name FROM district WHERE district_id = @district", DEMO)!;
  expect(incomplete).toContain(`: Alder Creek Elementary, ${name}. `);
  expect(outbox.mails.length).toBe(mailCount + 1);
});

test("a full sync sets right what was changed here; a nightly one leaves it", async () => {
  const find = () => db.get<{ name: string }>("SELECT name FROM org WHERE org_id = 'org.maple-grove'")!.name;
  db.run("UPDATE org SET name = 'Renamed' WHERE org_id = 'org.maple-grove'");
  // This request starts a run with isFull off, as the nightly clock does, so it stands in for a
  // nightly sync here and in the next test.
  await district.post("/api/district/delta_sync_school", school("maple-grove"));
  passTime();
  expect(find()).toBe("Renamed");
  await district.post("/api/district/sync_school", { ...school("maple-grove"), bypass_holds: false });
  passTime();
  expect(find()).toBe("Maple Grove Elementary");
});

test.each(["", " in a database from before it was noted whom a roster has told"])(
  "a nightly sync leaves archived and removed people where the school has put them%s",
  async (isOlder) => {
    // The offsets 0, 1 and 2 give three different children only as long as each has one class and
    // one family member. A second of either would bring the same child twice.
    const [archived, removed, disconnected] = [0, 1, 2].map((place) =>
      db.get<{ person_id: string; class_id: string }>(
        `SELECT person_id, class_id FROM class_student JOIN class USING (class_id) JOIN family ON child_id = person_id
       WHERE org_id = 'org.maple-grove' ORDER BY person_id LIMIT 1 OFFSET @place`,
        { place },
      )!,
    );
    // Three answers, one for each child: still at the school, still in the class, still with a
    // family. Each is true before the changes below.
    const state = () => [
      db.has("SELECT 1 FROM org_student WHERE person_id = @person_id AND archive_date IS NULL", {
        ...archived,
      }),
      db.has("SELECT 1 FROM class_student WHERE person_id = @person_id AND class_id = @class_id", {
        ...removed,
      }),
      db.has("SELECT 1 FROM family WHERE child_id = @person_id", { person_id: disconnected!.person_id }),
    ];
    db.run("UPDATE org_student SET archive_date = 1 WHERE person_id = @person_id", { ...archived });
    db.run("UPDATE class_member SET leave_date = 1 WHERE person_id = @person_id", { ...removed });
    db.remove("family", { child_id: disconnected!.person_id });
    // Empties the table of links and opens the same file once more with all schemas, so that
    // whatever opening does for an older database is done before the sync. Both cases then expect
    // the same.
    if (isOlder) {
      db.run("DELETE FROM roster_sync_link");
      const file = join(kivora.service.settings.dataFolder, "kivora.sqlite");
      new Database(file, schemas).close();
    }
    await district.post("/api/district/delta_sync_school", school("maple-grove"));
    passTime();
    expect(state()).toEqual([false, false, false]);
    // A full sync undoes all three changes, even the family row that was simply deleted. The next
    // test shows a removal that it respects.
    await district.post("/api/district/sync_school", { ...school("maple-grove"), bypass_holds: false });
    passTime();
    expect(state()).toEqual([true, true, true]);
  },
);

test("a parent who was taken out of the family stays out after a full sync, and others keep their first date", async () => {
  const [former, present] = db.all<{ parent_id: string; child_id: string }>(
    "SELECT parent_id, child_id FROM family JOIN org_student ON person_id = child_id WHERE org_id = 'org.maple-grove' LIMIT 2",
  );
  // The removal has to go through this request. A family row that is only deleted from the table
  // comes back with a full sync, as the test above shows.
  await district.post("/api/org/remove_child_tool", former);
  // The 7 is a date that no sync would write, so finding it afterwards proves that the row wasn't
  // written anew.
  db.change("family", { ...present, create_date: 7 });
  await district.post("/api/district/sync_school", { ...school("maple-grove"), bypass_holds: false });
  passTime();
  const dateOf = (family: object) =>
    db.column("SELECT create_date FROM family WHERE parent_id = @parent_id AND child_id = @child_id", {
      ...family,
    });
  expect([dateOf(former!), dateOf(present!)]).toEqual([[], [7]]);
});

test("whom the roster names no more has left the school after the next full sync, and can come back", async () => {
  // This is the provider's own object and no copy. Each run looks the school up again, so changes
  // to it reach the next sync, and they stay until the end of the test puts them back.
  const shared = SHARED_SCHOOLS.find(({ id }) => id === "cedar-point")!;
  const [org_id, { teachers, students, administrator }] = ["org.cedar-point", shared];
  const idOf = ({ id }: { id: string }) =>
    db.column("SELECT owner_id FROM outside_id WHERE outside_id = @id", { id })[0]!;
  const [teacher, student, chief] = [teachers[0]!, students[0]!, administrator];
  const [teacherId, studentId, chiefId] = [teacher, student, chief].map(idOf) as [string, string, string];
  const deputyId = idOf(teachers[1]!);
  // A role given by hand. The deputy is later dropped from the roster as a teacher but has to keep
  // this.
  db.put("person_role", { person_id: deputyId, role: "org_admin", scope_id: org_id });
  // Nobody but them runs a class that the roster doesn't know.
  db.put("class", { class_id: "class.chess", org_id, class_name: "Chess", create_date: 0 });
  const place = { class_id: "class.chess", join_date: 0 };
  db.put("class_member", { ...place, person_id: teacherId, role: "teacher" });
  db.put("class_member", { ...place, person_id: studentId, role: "student" });
  const sync = async () => {
    await district.post("/api/district/sync_school", { ...school("cedar-point"), bypass_holds: false });
    passTime();
    return [
      isListed(db, org_id, teacherId),
      isStudentOf(db, studentId, "class.chess"),
      administersSchool(db, chiefId, org_id),
    ];
  };
  expect(await sync()).toEqual([true, true, true]);
  shared.administrator = { ...chief, id: "cedar-point-next", email: "next@cedar-point.test" };
  // 15 of 16 students are left, far more than half, so the run isn't held although bypass_holds is
  // off.
  [shared.teachers, shared.students] = [[], students.slice(1)];
  expect(await sync()).toEqual([false, false, false]);
  // Chess had lost its only teacher. The single true says that it has exactly one again, and that
  // this person administers the school.
  const next = db.column("SELECT person_id FROM class_teacher WHERE class_id = 'class.chess'");
  expect(next.map((id) => administersSchool(db, id, org_id))).toEqual([true]);
  // The school has made them an administrator, and not the roster.
  expect([isListed(db, org_id, deputyId), administersSchool(db, deputyId, org_id)]).toEqual([false, true]);
  // Besides putting the provider back for later tests, this shows that a return also restores the
  // student's place in Chess, a class that the roster has never named.
  Object.assign(shared, { administrator: chief, teachers, students });
  expect(await sync()).toEqual([true, true, true]);
});

test("a student whose number the roster has twice stays at the school", async () => {
  // Both are the provider's own objects. The second one's number is therefore kept and put back
  // once the run is over.
  const [first, second] = SHARED_SCHOOLS.find(({ id }) => id === "maple-grove")!.students;
  const number = second!.number;
  second!.number = first!.number;
  await district.post("/api/district/sync_school", { ...school("maple-grove"), bypass_holds: false });
  passTime();
  second!.number = number;
  const name = `${second!.firstName} ${second!.lastName}`;
  // The student was at the school before the number clashed. A record that is left out as faulty
  // must not count as one that has left, or a full sync would archive them.
  expect(
    db.has("SELECT 1 FROM org_student WHERE display_name = @name AND archive_date IS NULL", { name }),
  ).toBe(true);
});

test("the nightly sync keeps its hour after one by hand", async () => {
  const { service } = kivora;
  const run = (start: number) =>
    db.run("UPDATE roster_sync SET status = 'connected', run_start = @start WHERE scope_id = @district", {
      start,
      ...DEMO,
    });
  const isDue = () => {
    startNightlyRuns(service);
    return db.has("SELECT 1 FROM roster_sync WHERE scope_id = @district AND status = 'in_progress'", DEMO);
  };
  // A run that began a second after midnight counts as today's, so nothing is due. One from a
  // second before midnight is yesterday's, and the nightly sync starts.
  const midnight = lastMidnight(service);
  run(midnight + 1);
  expect(isDue()).toBe(false);
  run(midnight - 1);
  expect(isDue()).toBe(true);
  passTime();
});

test("a school that has moved to another district is filled by that one's roster alone", () => {
  const move = (district_id: string | null) =>
    db.run("UPDATE org SET district_id = @district_id WHERE org_id = 'org.cedar-point'", { district_id });
  const rosterOf = () =>
    db.column("SELECT district_id FROM roster_sync WHERE scope_id = 'org.cedar-point'")[0];
  move("district.other");
  // The roster's row has followed the school with the UPDATE alone. Only connectRosters then takes
  // it away.
  expect(rosterOf()).toBe("district.other");
  connectRosters(kivora.service, "district.other");
  expect(rosterOf()).toBe(undefined);
  const count = () => db.count("SELECT count(*) FROM org WHERE name = 'Cedar Point School'");
  // The first district's roster still shares Cedar Point. The run must recognise it by its outside
  // id, though it belongs elsewhere now, and not add a second school of that name.
  startDistrictRun(kivora.service, DEMO.district, { isFull: true });
  passTime();
  expect(count()).toBe(1);
  move(DEMO.district);
  connectRosters(kivora.service, DEMO.district);
  expect(rosterOf()).toBe(DEMO.district);
});

test("a sync that meets a full disk goes on once there is room", async () => {
  await district.post("/api/district/delta_sync_school", school("maple-grove"));
  // Steps are taken in transactions, and so is the note of a failure in followRuns. With both
  // failing, the error leaves followRuns and the row stays in progress.
  const disk = vi.spyOn(db, "transaction").mockImplementation(() => {
    throw new Error("database or disk is full");
  });
  expect(passTime).toThrow("full");
  // The service's own clock would go on with it.
  expect(await stateOf("maple-grove")).toBe("in_progress");
  disk.mockRestore();
  // The run goes on after the last step that was stored, as nothing has marked it as ended.
  passTime();
  expect(await stateOf("maple-grove")).toBe("connected");
});

test("a roster that has lost most students is held until staff let it through", async () => {
  // Brings back those whom an earlier sync has archived. With 40 students here and 16 shared, the
  // roster is below the half of 20 and is held again.
  db.run("UPDATE org_student SET archive_date = NULL WHERE org_id = 'org.fern-valley'");
  await district.post("/api/district/sync_school", school("fern-valley"));
  passTime();
  expect(await stateOf("fern-valley")).toBe("on_hold");
  const { response } = await staff.get("/api/org/get_roster_sync_log_file", school("fern-valley"));
  expect(response.log_file).toMatch(/Processing data .*\n.* On hold: far fewer students/);
  await staff.post("/api/district/sync_school", { ...school("fern-valley"), bypass_holds: true });
  passTime();
  expect(await stateOf("fern-valley")).toBe("connected");
  // The mail goes to whoever started the run. That was staff this time, and it speaks of this
  // school only, so faults elsewhere in the district don't change its subject.
  expect(outbox.to("staff@kivora.test")!.subject).toBe("Your roster sync is complete");
  expect((await summary()).orgs.find(({ name }) => name === "Fern Valley School")!.student_count).toBe(16);
});

test("each kind of error can be read and downloaded", async () => {
  const { response } = await district.get<SyncErrorsReply>("/api/district/get_roster_sync_errors", {
    identifier: "org.alder-creek",
  });
  // Two classes lack a teacher: Choir, which names none, and the class of the teacher whose
  // address is in use and who was therefore not added. Of the three students with one number, the
  // second and third are reported.
  expect(
    response.sync_errors.map((error) => [error.roster_error_type, error.roster_instances_affected_count]),
  ).toEqual([
    ["class_without_teacher", 2],
    ["email_in_use", 1],
    ["student_number_twice", 2],
  ]);
  const kind = { roster_error_type: "email_in_use" };
  const address = `/api/district/download_error_csv?${new URLSearchParams({ ...school("alder-creek"), ...kind })}`;
  // Headings, one record, and what follows the last line break make three pieces.
  expect((await (await district.fetch(address)).text()).split("\r\n")).toHaveLength(3);
  expect((await stranger.fetch(address)).ok).toBe(false);
});

test("with full syncs off only nightly ones run", async () => {
  // Nothing switches full syncs on again, so a test added after this one would have its large
  // syncs refused.
  await staff.post("/api/district/toggle_disable_full_sync", DISTRICT);
  const sync = async (path: string, params = {}) =>
    (await district.post(`/api/district/${path}`, { ...school("alder-creek"), ...params })).outcome;
  expect(await sync("sync_school")).toBe(400);
  expect(await sync("sync_all_schools", { sync_type: "full_sync" })).toBe(400);
  // What rests offers a large sync: nothing else would bring it up to date.
  await district.post("/api/district/toggle_sync_pause_state", DISTRICT);
  expect(await sync("sync_school")).toBe("OK");
  await district.post("/api/district/toggle_sync_pause_state", DISTRICT);
  expect(await sync("sync_all_schools", { sync_type: "delta_sync" })).toBe("OK");
});
