/*
 * Drives the models behind adding teachers, classes and students, and the list of students without
 * an ID, against a test console with a service and database of its own. One administrator's
 * account is opened before the first test and stays shared, as do the database, the recorded
 * alerts and the queue of answers. Each test builds its own model, calls its methods as the
 * screens would, and then looks at the page, the dialog's result, the alerts or the stored rows.
 * Replies are refused or held back where a test depends on what happens while a request is under
 * way.
 */
import { observable, when } from "mobx";
import { beforeAll, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";
import type { UnknownStudent } from "../../core/records/district";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { loadi18nNamespaces } from "../../strings";

/**
 * Static imports would be evaluated before this call, so the modules below are imported
 * dynamically and asked for only once the console has started.
 */
const { kivora, address, alerts, answers, holdReplies } = await startTestConsole();
const { openAccount } = await import("../../core/account/open_account");
const { orgDataManager } = await import("../../console/data/org_data_manager");
const { accountStore } = await import("../../core/account/account_store");
const { router } = await import("../../console/router/console_router");
const { locationService } = await import("../../console/data/location_service");
const { NewTeacher } = await import("./new_teacher/new_teacher");
const { NewSchoolClass } = await import("./new_class/new_school_class");
const { NewStudent } = await import("./students/new_student");
const { UnknownStudents } = await import("../district/unknown_students");
const { db } = kivora.service;

beforeAll(async () => {
  await loadi18nNamespaces();
  await openAccount({
    personId: DEMO.schoolAdmin,
    authToken: kivora.as(DEMO.schoolAdmin).token,
  });
});

/**
 * Dismissing goes through the same spy with undefined, so a test sees each of the two endings in
 * one place.
 */
function openDialog() {
  const close = vi.fn<(result: unknown) => void>();
  return { close, dialog: { close, dismiss: () => close(undefined) } as unknown as OpenDialog<any> };
}

/** The service refuses the next request to the address. */
function refuseNext(path: string): void {
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", async (address: string, init?: RequestInit) => {
    if (!address.startsWith(path)) return fetch(address, init);
    // The former fetch is put back before the refusal is returned, so exactly one matching request
    // fails and a retry gets through. Requests to other addresses pass and leave the stub in
    // place.
    vi.stubGlobal("fetch", fetch);
    // The HTTP status is 200 here; the refusal stands in the body alone.
    return Response.json({ status: "ERROR", error_dict: { error_code: 1, error_title: "Busy" } });
  });
}

test("a teacher is made once, whatever becomes of the list of classes, and handed over by Escape", async () => {
  const { dialog, close } = openDialog();
  const model = new NewTeacher(dialog, DEMO.school, false);
  Object.assign(model.form, { first_name: "Ida", last_name: "Blom", email: "ida@willowbrook.test" });
  refuseNext("/api/org/all_classes_and_teacher_names");
  void model.create();
  // The second call comes while the first is still under way, and must not make a second teacher.
  void model.create();
  await when(() => model.classes?.school.error !== undefined);
  expect(model.page).toBe("addToClasses");
  // A third call, now from the page of classes, must make nobody either. The count at the end
  // covers all three.
  await model.create();
  // The one refusal is used up, so this load reaches the service and fills the list.
  await model.classes!.school.load();
  expect(model.classes!.others.length).toBeGreaterThan(0);
  model.leave();
  expect(close).toHaveBeenCalledWith(expect.objectContaining({ email: "ida@willowbrook.test" }));
  expect(db.count("SELECT count(*) FROM person WHERE display_name = 'Ida Blom'")).toBe(1);
});

test("a list of classes that didn't come isn't asked for once nobody sees it", async () => {
  const model = new NewTeacher(openDialog().dialog, DEMO.school, false);
  Object.assign(model.form, { first_name: "Max", last_name: "Blom", email: "max@willowbrook.test" });
  const { fetch } = globalThis;
  // Unlike refuseNext, this fails every time and counts the requests, so a repeated one would
  // show.
  const lists = vi.fn<() => Promise<Response>>(async () => new Response("", { status: 500 }));
  vi.stubGlobal("fetch", (path: string, init?: RequestInit) =>
    path.startsWith("/api/org/all_classes_and_teacher_names") ? lists() : fetch(path, init),
  );
  void model.create();
  await when(() => model.classes?.school.error !== undefined);
  document.body.click();
  // A repeated request would come without anything to wait for, so the test gives it 50 ms. The
  // stub stays until then, or a late request would go uncounted.
  await new Promise((done) => setTimeout(done, 50));
  vi.stubGlobal("fetch", fetch);
  expect(lists).toHaveBeenCalledTimes(1);
});

test("a known address waits for a confirmation before the account moves", async () => {
  const { dialog, close } = openDialog();
  const model = new NewTeacher(dialog, DEMO.school, false);
  Object.assign(model.form, { first_name: "Sofia", last_name: "Brandt", email: "newteacher@kivora.test" });
  await model.create();
  expect(model.page).toBe("mergeTeacher");
  await model.move();
  // Without the tick the move ends in an alert and the dialog stays open; with it, the dialog
  // closes with the person who already had the address.
  expect(alerts.at(-1)).toContain("Please click the checkbox");
  expect(close).not.toHaveBeenCalled();
  model.hasConfirmedTransfer = true;
  await model.move();
  expect(close).toHaveBeenCalledWith(expect.objectContaining({ person_id: DEMO.newTeacher }));
});

test("an ID that stood there twice is looked up once it is one student's", async () => {
  // Felix holds F-1 from here on, so a lookup of that ID has somebody to find.
  db.change("person", { person_id: "person.felix", org_person_id: "F-1" });
  const screen = new UnknownStudents({ pattern: "", params: { orgId: DEMO.school } });
  const [one, two] = db.column(
    `SELECT person_id FROM org_student JOIN person USING (person_id)
     WHERE org_id = @orgId AND archive_date IS NULL AND org_person_id IS NULL LIMIT 2`,
    { orgId: DEMO.school },
  ) as [string, string];
  const holder = () => screen.idOf(one)!.holder?.person_id;
  // Two ways for the second row to give up its claim: its box is emptied, or its student is
  // archived. The answer is queued before archiving asks for it.
  const endings = [
    () => screen.type(two, ""),
    () => {
      answers.push("ok");
      void screen.archive({ person_id: two, display_name: "Two" } as UnknownStudent);
    },
  ];
  for (const end of endings) {
    // The two spellings differ in case only, and f-1 and F-1 still have to count as the same ID.
    screen.type(one, "f-1");
    screen.type(two, "F-1");
    await expect.poll(() => screen.idOf(one)!.isChecking).toBe(false);
    // While both rows claim the ID no holder is shown, even though Felix has it; he appears only
    // after one claim ends.
    expect([screen.isTwice(one), holder()]).toEqual([true, undefined]);
    end();
    await expect.poll(holder).toBe("person.felix");
    // An emptied box gives and takes nothing.
    expect(screen.typed).toEqual([[one, "f-1"]]);
  }
});

test("an ID typed while another class was on its way stays, until the student has one", async () => {
  const screen = new UnknownStudents({ pattern: "", params: { orgId: DEMO.school } });
  const place = observable.box<{ classId?: string }>({});
  // The table's place is replaced by an observable box, so the test can switch classes without
  // going through the router.
  Object.defineProperty(screen.table, "place", { get: () => place.get() });
  screen.start();
  const ids = () => screen.table.shown?.rows.map(({ person_id }) => person_id) ?? [];
  const show = (classId?: string) => place.set({ classId });
  await expect.poll(ids).toContain("person.hana");
  const letGo = holdReplies("/api/org/unknown_student_list");
  show(DEMO.room3);
  // The ID is typed while the reply for the other class is held, so the row is still shown now and
  // gone once the reply is let through.
  screen.type("person.hana", "H-1");
  letGo();
  await expect.poll(ids).not.toContain("person.hana");
  expect(screen.typed).toEqual([["person.hana", "H-1"]]);
  show();
  await expect.poll(ids).toContain("person.hana");
  // The student gets an ID by another way. The reload then has to drop what was typed, which no
  // longer has a use.
  db.change("person", { person_id: "person.hana", org_person_id: "H-2" });
  await screen.table.reload();
  expect(screen.typed).toEqual([]);
  screen.dispose();
});

test("parents are asked where the law of the school's country wants it, before anything is sent", async () => {
  // The answer about consent rests on the school's record and on the location data, so both are
  // loaded before the model is asked.
  await orgDataManager.load(DEMO.school, { fresh: true });
  await locationService.asyncUpdateLocationData();
  const { dialog } = openDialog();
  const model = new NewStudent(dialog, DEMO.school);
  Object.assign(model.form, { firstName: "Lou", studentId: "W-300", studentEmail: "lou@willowbrook.test" });
  expect(model.needsParentalConsent).toBe(false);
  const school_record = { normalized_country: "FR" } as never;
  // Only the school's country changes. The same model has to answer differently afterwards, as it
  // works the answer out on reading.
  orgDataManager.updateOrgInfo(DEMO.school, { school_record });
  expect(model.needsParentalConsent).toBe(true);
  await model.create();
  expect(alerts.at(-1)).toContain("Obtain Parental Consent Required");
  model.hasParentalConsent = true;
  // Nobody confirms the Google account.
  await model.create();
  // An email without a password raises this question. Unconfirmed, it leaves the model on its
  // first page with nothing sent.
  expect(alerts.at(-1)).toContain("Is this a Google account?");
  expect(model.page).toBe("getStudentInfo");
  answers.push("ok");
  await model.create();
  expect(model.student?.display_name).toBe("Lou");
});

test("whoever has gone elsewhere isn't led to the class that they have just made", async () => {
  const model = new NewSchoolClass(openDialog().dialog, DEMO.school);
  // The model is put straight into the state after a class was made, so that only the finish is
  // tested.
  Object.assign(model, { created: { class_id: DEMO.room12 }, signInMode: "class_code" });
  const teaches = vi.spyOn(accountStore, "isOrgTeacher").mockReturnValue(true);
  answers.push("ok", "ok");
  for (const [goesOn, ends] of [
    [false, `/class/${DEMO.room12}`],
    [true, "/"],
  ] as const) {
    // Holding every reply keeps finish() waiting, so that the change of address surely comes
    // before it goes on. The first pass stays and ends at the class; the second leaves for "/" and
    // has to remain there.
    const letGo = holdReplies("/api/");
    const finished = model.finish();
    await when(() => model.page === "loadingClass");
    if (goesOn) router.location.setPath("/");
    letGo();
    await finished;
    expect(address()).toBe(ends);
  }
  teaches.mockRestore();
});
