/*
 * Runs the look-ups and repairs over HTTP against one test service, as staff, their manager,
 * support and visitors. The tests share its database and run in order, so what one changes stays
 * for the next: addresses, account types, schools and class members. Results are mostly read back
 * through lookup_user, which shows whether a repair reached the account. Numeric outcomes are
 * refusals, and "OK" is success.
 */
import { describe, expect, test } from "vitest";
import { SIGN_IN_ERRORS } from "../../../src/core/records/sign_in";
import type { SupportClassData, UserRecord } from "../../../src/core/records/staff";
import { guessesAt } from "../../accounts/passwords";
import { setFeatureFlag } from "../../core/feature_flags";
import { DEMO, DEMO_PASSWORD } from "../../people/demo";
import { noteFailure } from "../../slow_down";
import { startTestService } from "../../test_service";

const kivora = await startTestService();
const { service, visitor } = kivora;
/**
 * Two callers from the staff area, since some accounts may be changed by the manager but not by
 * the others.
 */
const [staff, manager] = [DEMO.staff, DEMO.staffManager].map((id) => kivora.as(id));
/**
 * Not a constant, because a later test changes the address of this account, which ends its
 * session.
 */
let support = kivora.as(DEMO.support);
const lookUp = async (user_q: string) =>
  (await staff!.post<UserRecord>("/api/admin/util/lookup_user", { user_q })).response;

test("staff find people by whatever they have at hand", async () => {
  // Two people share one school id, so that a search for it can't settle on a single person.
  service.db.run(
    "UPDATE person SET org_person_id = 'S-7' WHERE person_id IN ('person.felix', 'person.amara')",
  );
  // The full id, the id without "person." and the address in other capitals must lead to the same
  // account.
  for (const typed of [DEMO.teacher, "priya", "Teacher@Kivora.test"]) {
    expect((await lookUp(typed)).person_info._dy_person_id).toBe(DEMO.teacher);
  }
  // Found by a roster id, which findPerson doesn't know: this goes through the second search of
  // lookUpUser.
  expect((await lookUp("clever-lena")).person_info._dy_account_type).toBe("clever");
  // With more than one match the reply holds ids alone, and no record.
  expect((await lookUp("S-7")).multiple_users_found).toEqual(["person.amara", "person.felix"]);
  expect((await staff!.post("/api/admin/util/lookup_user", { user_q: "nobody" })).outcome).toBe(612);
  const names = await staff!.get("/api/admin/util/lookup_persons_name", { display_name: "LINDQVIST" });
  expect(names.response.objects).toHaveLength(2);
  // Signing in comes first, because the country expected below is noted by it.
  await visitor.post("/api/auth/login", { email: "coteacher@kivora.test", password: DEMO_PASSWORD });
  const { response } = await staff!.get("/api/admin/util/lookup_persons_name", { display_name: "Jonas" });
  expect(response.objects[0].last_seen_country).toBe("US");
});

describe("a locked-out teacher", () => {
  const signIn = (email: string, password: string, code?: string) =>
    visitor.post("/api/auth/login", { email, password, two_factor_authentication_code: code });

  test("comes in again at a new address, by the usual mail or a link that staff make", async () => {
    const email = "aiko@school.test";
    const address = { person_id: DEMO.twoSchools, new_email: email };
    expect((await support.post("/api/support/change_email_address", address)).outcome).toBe("OK");
    // Locks the address by failed guesses, sets a new password by the link, and signs in. It runs
    // once for the mailed link and once for the one that staff fetched, so both must lift the
    // lock.
    const comeIn = async (link: string, new_password: string) => {
      for (let guesses = 0; guesses < 11; guesses++) noteFailure(service, guessesAt(email));
      // Even the password about to be set is refused with tooManyAttempts, which proves that the
      // lock is on before the link is used.
      expect((await signIn(email, new_password)).outcome).toBe(SIGN_IN_ERRORS.tooManyAttempts);
      // The token is the last part of the link's path.
      const password_token = link.split("/").at(-1)!;
      await visitor.post("/api/auth/change_password", { password_token, new_password });
      expect((await signIn(email, new_password)).response.person).toBeDefined();
    };
    await visitor.post("/api/auth/reset_password", { email });
    await comeIn(service.outbox.to(email)!.link!, "a-new-beginning");
    const { response } = await staff!.get("/api/admin/util/reset_password_help", { email });
    await comeIn(response.password_reset_url, "another-beginning");
    // Two entries about this person: the new address from support and the link from staff. Asking
    // for the usual mail adds none.
    expect(
      service.db.all("SELECT deed FROM staff_deed WHERE subject_id = @id", { id: DEMO.twoSchools }),
    ).toHaveLength(2);
  });

  test("uses a recovery code in place of the lost factor, once", async () => {
    service.db.put("two_factor", { person_id: DEMO.teacher, is_email_enabled: true });
    // Wrong codes are counted under a key of their own, apart from wrong passwords. Recovery has
    // to work despite these six.
    for (let guesses = 0; guesses < 6; guesses++) noteFailure(service, `code ${DEMO.teacher}`);
    const recover = { person_id_to_recover: DEMO.teacher };
    const { response } = await staff!.post("/api/admin/util/recover_2fa_account", recover);
    expect(response.on_behalf_of_email).toBe("teacher@kivora.test");
    // The code is mailed to the member of staff who asked for it, not to the teacher, who can't be
    // reached by the lost factor.
    const code = /\d{6}/.exec(service.outbox.to("staff@kivora.test")!.text)![0];
    expect((await signIn("teacher@kivora.test", DEMO_PASSWORD, code)).response.person).toBeDefined();
    // The same code a second time must fail, as the first sign-in used it up.
    expect((await signIn("teacher@kivora.test", DEMO_PASSWORD, code)).outcome).not.toBe("OK");
  });
});

test("an account of the staff is handed over only by who manages them, a school's only by staff", async () => {
  const change = (caller: typeof staff, area: string, person_id: string) =>
    caller!.post(`/api/${area}/change_email_address`, { person_id, new_email: `${person_id}@new.test` });
  // Neither staff nor support may give an account of the other a new address, and support may not
  // do so for a school's administrator either.
  expect((await change(staff, "admin/util", DEMO.support)).outcome).toBe(403);
  expect((await change(support, "support", DEMO.staff)).outcome).toBe(403);
  expect((await change(support, "support", DEMO.schoolAdmin)).outcome).toBe(403);
  const email = { email: "staffmanager@kivora.test" };
  // A password link would hand over the account just as a new address does, so it is refused
  // likewise.
  expect((await staff!.get("/api/admin/util/reset_password_help", email)).outcome).toBe(403);
  // Other ways to the same end.
  const person_id = DEMO.support;
  // A roster id is another way to sign in, so staff can't attach one of their choosing to a
  // support account.
  const own = { clever_ids: "clever-mine", student_id: person_id };
  expect((await staff!.post("/api/person/student/edit_clever_ids", own)).outcome).toBe(403);
  // Puts the support account among the school's teachers, so that the edits below are refused for
  // whose account it is and not for a missing place at the school.
  await staff!.post("/api/admin/util/transfer_teacher_to_org", { person_id, org_id: DEMO.school });
  const settings = { org_id: DEMO.school, teacher_id: person_id };
  const edit = (changes: object) =>
    staff!.post("/api/org/update_teacher_settings", { ...settings, ...changes });
  expect((await edit({ email: "mine@kivora.test", admin_password: DEMO_PASSWORD })).outcome).toBe(403);
  expect((await edit({ clever_ids: "clever-mine" })).outcome).toBe(403);
  // The same change that staff were refused above succeeds for the manager.
  expect((await change(manager, "admin/util", DEMO.support)).outcome).toBe("OK");
  // With the former address, they have been signed out.
  expect((await change(support, "support", DEMO.newTeacher)).outcome).toBe(610);
  // A fresh session for the same account, which the tests below go on using.
  support = kivora.as(DEMO.support);
  // Staff may do for a school's administrator what support was refused.
  expect((await change(staff, "admin/util", DEMO.schoolAdmin)).outcome).toBe("OK");
});

test("each deed of support needs its flag", async () => {
  const mark = () =>
    support.post("/api/support/mark_email_address_valid", { person_id_or_email: DEMO.coteacher });
  // The flag is set for this one support account by scope_id, so the service's other accounts keep
  // their own value.
  setFeatureFlag(service, "support-mark-email-valid", false, { scope_id: DEMO.support });
  expect((await mark()).outcome).toBe(403);
  setFeatureFlag(service, "support-mark-email-valid", true, { scope_id: DEMO.support });
  // Still undeliverable, as the demo data left it: the refused attempt changed nothing.
  expect((await lookUp(DEMO.coteacher)).person_info._dy_email_undeliverable).toBe(true);
  expect((await mark()).outcome).toBe("OK");
  expect((await lookUp(DEMO.coteacher)).person_info._dy_email_undeliverable).toBeUndefined();
});

// The type is read back after each move, and the address can't be changed while the account is
// with Google.
test("who moves to Google and back has another type each time", async () => {
  const move = (new_account_type: string, person_id = DEMO.newTeacher) =>
    staff!.post("/api/admin/util/switch_account_type", { person_id, new_account_type });
  await move("google");
  expect((await lookUp(DEMO.newTeacher)).person_info._dy_account_type).toBe("google");
  const address = { person_id: DEMO.newTeacher, new_email: "sofia@school.test" };
  // Refused with 400 for as long as the account has the type "google".
  expect((await staff!.post("/api/admin/util/change_email_address", address)).outcome).toBe(400);
  await move("kivora");
  expect((await lookUp(DEMO.newTeacher)).person_info._dy_account_type).toBe("kivora");
  // Lena's account came from a roster and has the type "clever", as the first test shows. It can't
  // be moved to Google.
  expect((await move("google", "person.lena")).outcome).toBe(409);
  // It takes a password away.
  expect((await move("google", DEMO.staffManager)).outcome).toBe(403);
});

test("what staff arrange for a teacher takes effect", async () => {
  const teacher = kivora.as(DEMO.newTeacher);
  const person_id = DEMO.newTeacher;
  // Zero is a valid limit and means no further class, so the next attempt to create one ends in
  // 409.
  await staff!.post("/api/admin/util/set_max_active_classes", { person_id, max_active_classes: 0 });
  expect((await teacher.post("/api/class/create_class_v2", { class_name: "One more" })).outcome).toBe(409);
  const place = { person_id, org_id: DEMO.school2 };
  await staff!.post("/api/admin/util/transfer_teacher_to_org", place);
  // The list holds the new school alone.
  expect((await lookUp(person_id)).person_info._dy_org_teaches).toEqual([DEMO.school2]);
  await staff!.post("/api/admin/util/remove_teacher_from_org", place);
  // Missing rather than an empty list, because the record leaves empty lists out.
  expect((await lookUp(person_id)).person_info._dy_org_teaches).toBeUndefined();
  const add = (user_id: string, role: string) =>
    staff!.post("/api/admin/util/add_user_to_class", { user_id, class_id: DEMO.room12, role });
  expect((await add(person_id, "teacher")).outcome).toBe("OK");
  // This family waits for a student of the class, so it is let in. The next one waits for nobody
  // there and gets 409.
  expect((await add(DEMO.pendingFamily, "parent")).outcome).toBe("OK");
  expect((await add(DEMO.family2, "parent")).outcome).toBe(409);
  const { response } = await support.get<SupportClassData>("/api/support/get_class_data", {
    class_id: DEMO.room12,
  });
  // Read through support's view of the class, to see that both people really arrived.
  const { teachers, access_to_class } = response.class_data;
  expect(teachers.objects.map((each) => each.person_id)).toContain(person_id);
  expect(access_to_class.objects.map((each) => each.person_id)).toContain(DEMO.pendingFamily);
});

test("nobody becomes a teacher or a student by the wrong account, but whoever is one does", async () => {
  const class_id = DEMO.room3;
  const newPerson = (person_id: string) =>
    service.db.put("person", { person_id, display_name: "Kit", create_date: 0 });
  newPerson("person.without-class");
  newPerson("person.helped-before");
  // A former teacher: the leave date shows that they are no longer in room12, yet the row itself
  // remains.
  const helped = { class_id: DEMO.room12, person_id: "person.helped-before", join_date: 0, leave_date: 1 };
  service.db.put("class_member", { ...helped, role: "teacher" });
  // Sends the requests at once, but the outcomes keep the order of the ids.
  const outcomes = async (role: string, ...ids: string[]) => {
    const replies = ids.map((user_id) =>
      staff!.post("/api/admin/util/add_user_to_class", { user_id, class_id, role }),
    );
    return (await Promise.all(replies)).map(({ outcome }) => outcome);
  };
  // A student, a parent and somebody without any class: none has a role or a past that speaks for
  // teaching.
  expect(await outcomes("teacher", DEMO.student, DEMO.family2, "person.without-class")).toEqual([
    ...[409, 409, 409],
  ]);
  expect(await outcomes("student", DEMO.teacher, DEMO.family2)).toEqual([409, 409]);
  // The first two pass by their roles. The last has only the membership of another class that they
  // left.
  expect(await outcomes("teacher", DEMO.schoolAdmin, DEMO.support, "person.helped-before")).toEqual([
    ...["OK", "OK", "OK"],
  ]);
  // No membership speaks for the account without a class, so it passes by its roles alone:
  // somebody new counts as a student.
  expect(await outcomes("student", DEMO.student, "person.without-class")).toEqual(["OK", "OK"]);
});

test("an account goes only with the passcode", async () => {
  // The passcode belongs to the service's settings and is set here, before the first attempt to
  // delete.
  service.settings.staffPasscode = "open sesame";
  const remove = (delete_confirm: string) =>
    staff!.post("/api/person/delete", { person_id: DEMO.family, delete_confirm });
  expect((await remove("guess")).outcome).toBe(403);
  expect((await remove("open sesame")).outcome).toBe("OK");
  // The account can't be found any more, not even by its id.
  expect((await staff!.post("/api/admin/util/lookup_user", { user_q: DEMO.family })).outcome).toBe(612);
});
