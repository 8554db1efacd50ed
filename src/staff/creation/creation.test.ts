/*
 * Drives the forms for districts and schools through their controllers, without drawing them,
 * against the service of a test console. Questions of the browser are mocked and gathered in told;
 * messages of the console's own dialogs arrive in alerts, and answers holds the replies to them.
 * The tests share one database that isn't reset between them, so what one of them saves is there
 * for those below.
 */
import { when } from "mobx";
import { beforeAll, beforeEach, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";
import type { OpenRoute } from "../../console/screen";

const told: string[] = [];
/** Those of the browser; whoever isn't asked for agrees. */
const declined = new Set<string>();
// Vitest moves this call above the imports. That works because told and declined are touched only
// when the functions run, not when they are defined.
vi.mock("../../console/alerts/browser_dialogs", () => ({
  alertThat: (text: string) => told.push(text),
  // push returns the new length, which is at least 1, so the question is noted and declined alone
  // decides the answer.
  confirmThat: (question: string) => told.push(question) > 0 && !declined.has(question),
}));

const { kivora, alerts, answers } = await startTestConsole(["/"]);
/**
 * Loaded with await so that these modules run only after the test console has started; plain
 * imports would run before it.
 */
const { openAccount } = await import("../../core/account/open_account");
const { buildSettings } = await import("../../core/build_settings");
const { orgDataManager } = await import("../../console/data/org_data_manager");
const { schoolDirectory } = await import("../../console/data/school_directory");
const { DistrictForm } = await import("./district_form");
const { SchoolForm } = await import("./school_form");
const { db } = kivora.service;

beforeAll(async () => {
  // The tests below use administrators at this domain to bring up the questions about a test
  // school.
  buildSettings.staffEmailDomains = "kivora.test";
  await openAccount({ personId: DEMO.staff, authToken: kivora.as(DEMO.staff).token });
});
beforeEach(() => {
  // Emptied in place, because the mock keeps writing into this same array.
  told.length = 0;
  alerts.length = 0;
  declined.clear();
});

const route = (params: Record<string, string>): OpenRoute => ({ pattern: "", params });

function openDistrict(params: Record<string, string> = {}) {
  // No screen is there to call start, so the helper does. It fills the fields from the params.
  const form = new DistrictForm(route(params));
  form.start();
  return form;
}

async function openSchool(params: Record<string, string> = {}) {
  const form = new SchoolForm(route(params));
  form.start();
  // The form is handed out only when its first loading is over, so that tests can read and change
  // it at once.
  await when(() => form.loaded.value !== undefined);
  return form;
}

const SCHOOL = { org_id: DEMO.school };
const ADMIN = { admin_email: "ada@elm.test", admin_first_name: "Ada", admin_last_name: "Elm" };
const ELM = { school_name: "Elm School", city: "Austin", state: "Texas", stateCode: "TX" };

test("a link fills the form of a new district, and only the word true ticks a box", () => {
  const form = openDistrict({ name: "Elm", high_value: "true", is_test: "1" });
  expect(form.fields).toMatchObject({ name: "Elm", high_value: true, is_test: false });
});

test("another administrator is asked for below complete rows only", () => {
  const { admins } = openDistrict();
  // The single blank row of a new form is dropped. As the list wasn't empty before, no row takes
  // its place; the next call finds it empty and adds one.
  admins.appendToComplete();
  expect(admins.rows).toHaveLength(0);
  admins.appendToComplete();
  admins.rows[0]!.admin_email = ADMIN.admin_email;
  admins.appendToComplete();
  expect([admins.rows.length, told]).toEqual([1, ["Admin 1 first name required"]]);
  admins.reset([ADMIN]);
  admins.appendToComplete();
  expect(admins.rows).toHaveLength(2);
});

test("a district keeps the token that nobody sees, until another roster takes its place", async () => {
  const form = openDistrict({ districtId: DEMO.district });
  await when(() => form.district !== undefined);
  // The field for the token is empty here; has_token of the loaded district alone makes this true.
  expect(form.hasToken).toBe(true);
  // With the stored token this makes two rosters, so the save stops at the check before any
  // request.
  form.change({ classlink_tenant_id: "7" });
  await form.save();
  expect(alerts).toEqual(["A District can only be rostered through Clever or ClassLink."]);
  form.removeToken();
  // The second save finds the first one still running and returns without a request of its own.
  void form.save();
  await form.save();
  // The save awaited above was the one that returned early, so the result of the first has to be
  // waited for.
  await when(() => form.saved !== undefined);
  expect(form.saved).toMatchObject({ has_token: false, classlink_tenant_id: "7" });
});

test("a new school needs its place in the directory first, which the next try finds again", async () => {
  const form = await openSchool({ clever_id: "c-1", name: "Elm School" });
  // Each pair holds the message that the next save must give and the change that gets past it. The
  // pairs follow the order of the form's checks, so they can't be moved around.
  const tries: [string, () => void][] = [
    ["Please associate this org with a school.", () => form.school.clear()],
    [
      "Please ensure that the school record has a name, city, state/province, and country!",
      () => {
        form.school.enter({ ...ELM, country: "United States", countryCode: "US" });
        form.school.chooseEntered();
      },
    ],
    ["No District Selected: Please select a district.", () => void form.district.type("Willow")],
    [
      "Entered District Not Valid: Please select a district or clear out the input box to create the org with no district.",
      () => {
        form.change({ cleverId: "" });
        // Choosing nothing cancels the search for "Willow" and empties the box.
        form.district.choose();
      },
    ],
    ["Please add at least 1 admin", () => form.admins.reset([{ ...ADMIN, admin_email: "ada@kivora.test" }])],
    [
      "Missing Domain: You must provide at least one valid domain when creating a new school",
      () => form.change({ domains: "elm.test" }),
    ],
  ];
  for (const [message, mend] of tries) {
    await form.save();
    // The messages of earlier tries are still in alerts, so only the last one counts.
    expect(alerts.at(-1)).toBe(message);
    mend();
  }
  expect(form.saved).toBeUndefined();
  const records = () => db.count("SELECT count(*) FROM school_record WHERE name = 'Elm School'");
  // The tries that failed at later checks had already written the record. One record, not several,
  // shows that each later try took it up again.
  expect(records()).toBe(1);
  // Forgets the questions of the failed tries, so that only those of the last save are compared.
  told.length = 0;
  await form.save();
  expect(told).toEqual(["Are you sure you want to create this as a test school?"]);
  expect(form.saved).toMatchObject({ name: "Elm School", valid_domains: ["elm.test"] });

  // The next school must not write over the record of this one.
  form.createAnother();
  expect(form.school.record).toMatchObject({ school_record_id: null, school_name: "" });
  // The domains are kept for the next school, while the name is emptied although the link had
  // brought one.
  expect(form.fields).toMatchObject({ name: "", domains: "elm.test" });
});

test("a staff address asks twice, and a refusal stops the school", async () => {
  const form = await openSchool({ name: "Try", valid_domains: "try.test", admin_email_1: "a@kivora.test" });
  // The capitals make sure that the domain is compared without regard to case.
  form.admins.reset([{ ...ADMIN, admin_email: "try@KIVORA.test" }]);
  form.school.enter({ ...ELM, school_name: "Try", country: "US" });
  form.school.chooseEntered();
  // Only the second question is refused; the first, about the record, is still agreed to.
  declined.add("Are you sure you want to create this as a test school?");
  await form.save();
  expect(told).toEqual([
    "Create as a test school record",
    "Are you sure you want to create this as a test school?",
  ]);
  expect(form.saved).toBeUndefined();
  // The record is written before the second question, so it stays in the directory even though no
  // school was made.
  expect(db.has("SELECT 1 FROM school_record WHERE name = 'Try' AND is_test")).toBe(true);
});

test("a known school shows its record, and asks before it loses it", async () => {
  const form = await openSchool({ orgId: DEMO.school });
  const shown = orgDataManager.get(DEMO.school);
  const { school, district } = form;
  expect(school.record).toMatchObject({
    school_record_id: "school.1",
    country: "United States",
    countryCode: "US",
    state: "Oregon",
    stateCode: "OR",
  });
  expect(district).toMatchObject({ typed: "Willowbrook District", isLocked: true });
  // No answer is waiting, so the question counts as refused and the view stays.
  await school.open("schoolSearch");
  expect([school.view, alerts.length]).toEqual(["selectedSchool", 1]);
  // The answer has to be there before the question comes up.
  answers.push("ok");
  await school.open("schoolSearch");
  expect(school.view).toBe("schoolSearch");

  form.change({ name: "Willowbrook School" });
  // What is typed must not reach the object that the rest of the console shares until it is saved.
  expect(shown.name).toBe("Willowbrook Primary");
  await form.save();
  expect(told).toEqual([]);
  expect(shown.name).toBe("Willowbrook School");
});

test("what a colleague has changed meanwhile stays, also where the form shows it", async () => {
  const school = await openSchool({ orgId: DEMO.school });
  const district = openDistrict({ districtId: DEMO.district });
  await when(() => district.district !== undefined);
  // Both forms have read their records by now. These changes go straight into the database, so the
  // forms still show the old values when they save.
  db.put("org_note", { org_id: DEMO.school, is_high_value: true });
  db.change("org", { org_id: DEMO.school, settings: { valid_domains: ["new.test"] } });
  db.change("district", { district_id: DEMO.district, settings: { high_value: true } });
  db.change("school_record", { school_record_id: "school.1", street: "2 New Street" });

  school.change({ name: "Willowbrook", domains: `${school.fields.domains}, own.test` });
  school.school.change({ zip: "97035" });
  await school.save();
  // The domains are merged: own.test was added in the form, new.test comes from the colleague, and
  // the ones the colleague took out don't return with the old text of the field.
  expect(school.saved).toMatchObject({
    name: "Willowbrook",
    high_value: true,
    valid_domains: ["new.test", "own.test"],
  });
  expect(school.saved!.school_record).toMatchObject({ street: "2 New Street", zip: "97035" });
  district.change({ name: "Willow" });
  await district.save();
  expect(district.saved).toMatchObject({ name: "Willow", high_value: true });
});

test("a school keeps its place in the directory as a colleague has chosen it meanwhile", async () => {
  // A record that belongs to no school yet, so it is free to be chosen.
  const [other] = db.column("SELECT school_record_id FROM school_record WHERE org_id IS NULL");
  const place = () => db.column("SELECT school_record_id FROM school_record WHERE org_id = @org_id", SCHOOL);
  const form = await openSchool({ orgId: DEMO.school });
  // Opened before the first form saves, so it still holds the old place. It changes only the name,
  // and its save must not write that old place back.
  const later = await openSchool({ orgId: DEMO.school });
  form.school.choose(await schoolDirectory.loadSchool(other!));
  await form.save();
  later.change({ name: "Willowbrook" });
  await later.save();
  expect(place()).toEqual([other]);
});

test("a chosen school leaves nothing of the one before", async () => {
  const { school } = await openSchool();
  school.search("Oak Elementary");
  await when(() => school.found?.value !== undefined);
  school.choose(school.found!.value![0]!);
  expect(school.record).toMatchObject({ state: "Texas" });
  school.search("Tilleuls");
  await when(() => school.found?.value !== undefined);
  school.choose(school.found!.value![0]!);
  // The first school had a state and this one has none, so an empty state shows that Texas was
  // cleared and not merely left unmentioned.
  expect(school.record).toMatchObject({ state: "", country: "France" });
  school.chooseEntered();
  // Details that are entered by hand make a new record, so the id of the chosen one must be gone.
  expect(school.record!.school_record_id).toBeNull();
});
