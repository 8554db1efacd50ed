/*
 * Calls the staff route for test mails on a running test service and checks who gets mail, what is
 * refused and which deed is noted. The helper send joins a shared set of parameters with those of
 * the case and returns the outcome, followed by the receivers. The tests share one database, so
 * what the first one changes is still there for the later ones.
 */
import { expect, test } from "vitest";
import type { EmailTest } from "../../../src/core/records/email_tests";
import { DEMO } from "../../people/demo";
import { startTestService } from "../../test_service";
import { TEST_MAILS } from "./test_mails";

const kivora = await startTestService();
const { db, outbox } = kivora.service;
const [teacher, family, staff] = ["teacher@kivora.test", "family@kivora.test", "staff@kivora.test"];

/**
 * Enough for the mails of the first loop, each of which reads only what it needs. The spaces
 * around the address check that it is trimmed before the lookup.
 */
const GIVEN = {
  verification_email_type: 1,
  email: teacher,
  person_id: DEMO.teacher,
  person_id_or_email: ` ${teacher} `,
  class_id: DEMO.room12,
  org_id: DEMO.school,
  removed_user_id: DEMO.schoolAdmin,
  auth_user_id: DEMO.districtAdmin,
  child_id: "person.felix",
  student_id_or_email: "person.felix",
  parent_id_or_email: DEMO.family,
  teacher_id_or_email: DEMO.coteacher,
  new_login_ip_address: "192.0.2.1",
  new_login_timestamp: "Noon",
};

/**
 * Empties the outbox first, so that only mails of this call count. Later spreads win, so params
 * can replace what is given. A mail to two teachers returns "OK" and both addresses in sorted
 * order; a refusal returns the status alone, such as [404].
 */
const send = async (test_type: string, params: object = {}) => {
  outbox.mails.length = 0;
  const { outcome } = await kivora
    .as(DEMO.staff)
    .get("/api/admin/tests/email_tests", { ...GIVEN, test_type, ...params });
  return [outcome, ...outbox.mails.map(({ to }) => to).toSorted()];
};

/** Whom a mail goes to, unless it is the person that it names. */
const RECEIVERS: Partial<Record<EmailTest, string[]>> = {
  remove_coadmin: ["schooladmin@kivora.test"],
  school_import_complete: ["schooladmin@kivora.test"],
  class_year_end_summary_infographic_teachers: ["coteacher@kivora.test", teacher],
  child_year_end_infographic_parents: ["family2@kivora.test", family],
  archived_class_parent: [staff],
  add_parent_to_class: ["family2@kivora.test"],
  parent_connection_approved: [family],
  org_archived: [staff],
  parent_access_enabled: [family],
  student_password_changed: ["coteacher@kivora.test", teacher],
};

test("each mail reaches those whom it is for", async () => {
  // The child's yearly mail needs at least 15 listed posts, so Felix takes over those of another
  // student.
  db.run("UPDATE item_person SET person_id = 'person.felix' WHERE person_id = 'person.harbour-11'");
  // Felix needs a second parent: add_parent_to_class leaves out the parent it names and would
  // otherwise have nobody to write to.
  db.put("family", { parent_id: DEMO.family2, child_id: "person.felix", approved: 1, create_date: 0 });
  // This one needs a parent who still waits, which the shared parameters don't name, so it is
  // tried separately below.
  const types = (Object.keys(TEST_MAILS) as EmailTest[]).filter((type) => type !== "parent_needs_approval");
  for (const type of types) {
    expect([type, ...(await send(type))]).toEqual([type, "OK", ...(RECEIVERS[type] ?? [teacher])]);
  }
  const waiting = { person_id_or_email: DEMO.pendingFamily };
  expect(await send("parent_needs_approval", waiting)).toEqual(["OK", "coteacher@kivora.test", teacher]);
  expect(db.get("SELECT subject_id, deed FROM staff_deed ORDER BY deed_id DESC")).toEqual({
    subject_id: DEMO.pendingFamily,
    deed: 'was sent the mail "parent_needs_approval"',
  });
});

test("a test of a mail to many goes to whoever tries it", async () => {
  const params = { send_test_only: "true" };
  for (const type of ["class_year_end_summary_infographic_teachers", "child_year_end_infographic_parents"]) {
    expect(await send(type, params)).toEqual(["OK", staff]);
  }
});

test("what reaches nobody is refused", async () => {
  // 404 means that nothing was found, 409 that no mail can come of what was found: Felix exists
  // but has no address.
  expect(await send("nps_survey", { person_id_or_email: "nobody@kivora.test" })).toEqual([404]);
  expect(await send("nps_survey", { person_id_or_email: "person.felix" })).toEqual([409]);
  expect(await send("activate_org_account", { person_id: "person.felix" })).toEqual([409]);
  expect(await send("child_year_end_infographic_parents", { child_id: "person.amara" })).toEqual([409]);
  // Every object inherits toString, so this passes only if the type is looked up among the table's
  // own keys.
  expect(await send("toString")).toEqual([404]);
});
