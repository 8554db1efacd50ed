/*
 * Runs the making and changing of districts, schools and directory entries through the HTTP routes
 * of a test service, and checks both the replies and the rows beneath them. All tests share one
 * service and one database, so what a test makes is still there for the next. The helpers at the
 * top build the form parameters, read the administrators of a scope and make a new directory entry
 * for a test that needs one.
 */
import { expect, test } from "vitest";
import type { NewAdmin } from "../../../src/core/records/staff_creation";
import { DEMO } from "../../people/demo";
import { startTestService } from "../../test_service";

/**
 * Started once for the whole file. Each test therefore looks at ids that it has just made, or
 * compares counts before and after, and doesn't expect empty tables.
 */
const kivora = await startTestService();
const { db, secrets, outbox, now } = kivora.service;
const staff = kivora.as(DEMO.staff);

/**
 * The form sends its administrators as JSON text within a parameter, in the shape that readAdmins
 * unpacks.
 */
const admins = (...rows: Partial<NewAdmin>[]) => ({ admin_list_json: JSON.stringify({ admins: rows }) });
/**
 * The query has no order, so a test with more than one administrator has to compare without regard
 * to it.
 */
const adminOf = (scopeId: string) =>
  db.column("SELECT email FROM person_role JOIN person USING (person_id) WHERE scope_id = @id", {
    id: scopeId,
  });

const RECORD = { school_name: "Elm School", city: "Austin", state: "TX", country: "US", street: "1 Elm St" };
/**
 * A directory entry can belong to one school only, so tests that make a school take a new entry
 * each time and don't collide.
 */
const newRecord = async (params = {}) =>
  (await staff.post("/api/school/create_school_record", { ...RECORD, ...params })).response.school_record
    .school_record_id as string;

test("a new district has its administrators and its sealed token, which nobody gets back", async () => {
  const { response } = await staff.post("/api/district/create_district", {
    name: "Elm District",
    is_test: true,
    clever_auth_token: "open-sesame",
    ...admins({ admin_email: "teacher@kivora.test" }, { admin_email: "ada@elm.test" }),
  });
  const { district } = response;
  expect(district).toMatchObject({ name: "Elm District", is_test: true, has_token: true });
  expect(adminOf(district.district_id)).toEqual(
    expect.arrayContaining(["teacher@kivora.test", "ada@elm.test"]),
  );
  // The pattern is an array of one, so exactly one mail must have gone to the new address, with a
  // link that names the role.
  expect(outbox.mails.filter(({ to }) => to === "ada@elm.test")).toMatchObject([
    { link: expect.stringMatching(/activate_account\/\w+\/district_admin$/) },
  ]);

  // Read from the table and not from a reply, because the point is how the token is stored.
  const { settings } = db.get<{ settings: string }>("SELECT settings FROM district WHERE district_id = @id", {
    id: district.district_id,
  })!;
  const { clever_auth_token } = JSON.parse(settings);
  expect(settings).not.toContain("open-sesame");
  expect(secrets.unseal(clever_auth_token)).toBe("open-sesame");
  const { response: info } = await staff.get("/api/district/info", { district_id: district.district_id });
  expect(info).not.toHaveProperty("clever_auth_token");

  // The token stays until it is taken away.
  const edit = (params: object) =>
    staff.post("/api/district/edit_district", {
      district_id: district.district_id,
      name: "Elm",
      ...params,
    });
  // No token is sent here, and has_token must still be true: a field left out isn't a field
  // emptied.
  expect((await edit({ is_test: false })).response.district).toMatchObject({
    name: "Elm",
    is_test: false,
    has_token: true,
  });
  // The stored token and the new tenant would stand side by side, which is refused. The next edit
  // sends the same tenant with an empty token, which removes the one and lets the other in.
  expect((await edit({ classlink_tenant_id: "7" })).outcome).toBe(400);
  expect((await edit({ classlink_tenant_id: "7", clever_auth_token: "" })).response.district).toMatchObject({
    has_token: false,
    classlink_tenant_id: "7",
  });
  // The search ignores case, and finds the name that the last edit gave.
  const { response: found } = await staff.get("/api/district/search_districts", { search_term: "ELM" });
  expect(found).toEqual([{ id: district.district_id, name: "Elm" }]);
});

test("a new school has its people, its domains and its place in the directory, and joins its district's sync", async () => {
  const school_record_id = await newRecord();
  const { response } = await staff.post("/api/org/create_org", {
    org_name: "Elm School",
    domains: "Elm.test, @mail.elm.test",
    school_record_id,
    district_id: DEMO.district,
    clever_id: "orchard-street",
    lesson_restriction_enabled: true,
    ...admins({ admin_email: "bo@elm.test", admin_first_name: "Bo", admin_last_name: "Ek" }),
  });
  const { org } = response;
  expect(org).toMatchObject({
    name: "Elm School",
    valid_domains: ["elm.test", "mail.elm.test"],
    clever_ids: ["orchard-street"],
    district_name: "Willowbrook District",
    lesson_restriction_controls_enabled: true,
    school_record: { school_record_id, street: "1 Elm St" },
  });
  // The list has one name, so the staff member who made the school hasn't become its
  // administrator.
  expect(adminOf(org.org_id)).toEqual(["bo@elm.test"]);
  expect(
    db.get("SELECT status FROM roster_sync WHERE scope_id = @id AND roster_id = 'orchard-street'", {
      id: org.org_id,
    }),
  ).toEqual({ status: "connected" });

  const edit = (params: object) =>
    staff.post("/api/org/edit_org", {
      org_id: org.org_id,
      org_name: "Elm",
      school_record_id,
      domains: '["elm.test"]',
      ...params,
    });
  // An empty clever_id removes the id, while the district, which isn't sent, stays as it was.
  expect((await edit({ clever_id: "" })).response.org).toMatchObject({
    name: "Elm",
    clever_ids: [],
    valid_domains: ["elm.test"],
    district_id: DEMO.district,
  });
  // Here the JSON holds one text with two domains in it, where the edits before sent a JSON list.
  expect((await edit({ domains: '"elm.test b.elm.test"' })).response.org.valid_domains).toHaveLength(2);
  // Willowbrook Primary has it.
  expect((await edit({ school_record_id: "school.1" })).outcome).toBe(400);
  // The edits emptied the roster id, and the connection made along with the school has to be gone
  // too.
  expect(db.has("SELECT 1 FROM roster_sync WHERE scope_id = @id", { id: org.org_id })).toBe(false);
});

// The third value is the expected outcome. The last two cases bring an administrator and so get as
// far as the transaction, where the org row is written before addAdmins runs; the count at the end
// shows that this row is taken back.
test.each([
  ["without an administrator", {}, 400],
  ["without a domain", { domains: " , " }, 400],
  ["with an address that isn't confirmed", admins({ admin_email: "stranger@elm.test" }), 400],
  ["with a half-filled administrator", admins({ admin_first_name: "Bo" }), 400],
])("no school is made %s, nor half of one", async (_, params, outcome) => {
  // An account with a password but no confirmed address, which findAccount refuses. The row is put
  // again with the same id for each case.
  db.put("person", {
    person_id: "person.stranger",
    email: "stranger@elm.test",
    display_name: "?",
    create_date: now(),
    password_hash: "somebody's",
  });
  const school_record_id = await newRecord();
  const count = () => db.count("SELECT count(*) FROM org");
  const before = count();
  const school = { org_name: "Half", domains: "half.test", school_record_id, ...params };
  expect((await staff.post("/api/org/create_org", school)).outcome).toBe(outcome);
  expect(count()).toBe(before);
});

// The empty street in the edit must vanish from the entry and not come back as an empty text.
test("the directory is changed by staff; teachers only add the school at which they are", async () => {
  const school_record_id = await newRecord({ is_test_record: true });
  const edited = { ...RECORD, school_record_id, city: "Dallas", street: "" };
  const { response } = await staff.post("/api/school/edit_school_record", edited);
  expect(response.school_record).toMatchObject({ city: "Dallas" });
  expect(response.school_record).not.toHaveProperty("street");
  const teacher = kivora.as(DEMO.teacher);
  expect((await teacher.post("/api/school/create_school_record", RECORD)).outcome).toBe(403);
});
