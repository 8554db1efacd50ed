/*
 * Checks the settings and administrators of a school through its HTTP routes, against one running
 * test service with demo data. All tests share its database, so what one of them leaves behind is
 * there for the next, and many end by putting settings back. Most requests go through callers that
 * are signed in as one demo person each. Where no route brings about the needed state, a test
 * writes to the database directly.
 */
import { expect, test } from "vitest";
import { DEMO, DEMO_PASSWORD } from "../../people/demo";
import { startTestService, type Caller } from "../../test_service";

const kivora = await startTestService();
const { db, outbox } = kivora.service;
const admin = kivora.as(DEMO.schoolAdmin);
const district = kivora.as(DEMO.districtAdmin);
const staff = kivora.as(DEMO.staff);
const teacher = kivora.as(DEMO.teacher);
const SCHOOL = { org_id: DEMO.school };
const STARS_FLAG = "show-rating-scale-class-setting";

// Each row names a route, its parameters beside the school, and the callers who should get
// through. A teacher and a family are tried as well and stand in no row, so they have to be
// refused everywhere.
test.each<[name: string, params: Record<string, string>, admitted: string]>([
  ["default_class_settings", {}, "admin district staff"],
  ["set_trusted_ips", { trusted_ips: "" }, "admin district staff"],
  ["edit_org_settings", { teacher_hist_data_access_enabled: "true" }, "admin district staff"],
  ["update_org_messaging_permissions", {}, "admin district staff"],
  ["generate_invite_coadmin_link", { admin_email: "new@kivora.test" }, "admin district staff"],
  ["remove_admin", { admin_id: "nobody" }, "admin district staff"],
  ["add_domain", { domain: "willowbrook.test" }, "staff"],
])("%s is for those who may", async (name, params, admitted) => {
  // The order of these keys is the order of the names in the expected text, as in "admin district
  // staff".
  const callers = { admin, district, staff, teacher, family: kivora.as(DEMO.family) };
  const found = [];
  for (const [who, caller] of Object.entries(callers)) {
    const { outcome } = await caller.post(`/api/org/${name}`, { ...SCHOOL, ...params });
    if (outcome === "OK") found.push(who);
  }
  // One comparison catches both mistakes: somebody let in who shouldn't be, and somebody kept out
  // who should get in.
  expect(found.join(" ")).toBe(admitted);
});

test("staff are told that a school has gone, and others that it's none of theirs", async () => {
  const ask = async (caller: Caller) =>
    (await caller.get("/api/org/overview", { org_id: "org.gone" })).outcome;
  // An administrator gets 403 and not 404, so the answer doesn't tell them whether such a school
  // exists.
  expect([await ask(staff), await ask(admin)]).toEqual([404, 403]);
});

/**
 * Each call replaces the school's defaults whole. An empty one hands the choices back to teachers,
 * but doesn't rewrite what existing classes have. The cast lets booleans, numbers and undefined
 * through.
 */
const set = (params: Record<string, unknown>) =>
  admin.post("/api/org/default_class_settings", { ...SCHOOL, ...(params as Record<string, string>) });

test("what a school decides holds in its classes and in no other", async () => {
  const { response } = await set({
    student_likes_enabled: false,
    parent_sharing_enabled: true,
    rating_scale: 5,
  });
  expect(response.org.default_class_settings).toEqual({
    student_likes_enabled: false,
    parent_sharing_enabled: true,
    rating_scale: 5,
  });
  const read = async (caller: Caller, class_id: string) =>
    (await caller.get("/api/class/info_v2", { class_id })).response.class ??
    (await caller.get("/api/class/info_v2", { class_id })).response;
  // The same three choices under the names that classes use: parent_sharing_enabled becomes
  // parent_item_sharing_enabled, and rating_scale becomes skills_rating_scale.
  const changed = { student_likes_enabled: false, parent_item_sharing_enabled: true, skills_rating_scale: 5 };
  expect(await read(teacher, DEMO.room12)).toMatchObject(changed);
  expect(await read(kivora.as(DEMO.twoSchools), DEMO.harbour)).not.toMatchObject(changed);
  // A class that is made later has them, too, as far as nothing else was chosen for it.
  const { response: made } = await admin.post("/api/org/create_org_class", {
    ...SCHOOL,
    class_name: "Room 20",
    grade_level: "3",
    student_sign_in_mode: "google",
    teacher_ids: DEMO.teacher,
  });
  // The grade chosen at creation stands beside what the school has decided.
  expect(await read(teacher, made.class.class_id)).toMatchObject({ ...changed, grade_level: "3" });
  // Where their row is hidden, the page can't send the stars.
  const showStars = (value: boolean) =>
    db.put("feature_flag", { flag: STARS_FLAG, scope_id: "", value: JSON.stringify(value) });
  showStars(false);
  // The request names no stars, yet the 5 from the first call stays, because the flag hides them.
  // The two other choices are gone.
  expect((await set({})).response.org.default_class_settings).toEqual({ rating_scale: 5 });
  showStars(true);
  // The same empty request now clears the 5 too, as a page that shows the stars would have sent
  // them.
  expect((await set({})).response.org.default_class_settings).toEqual({});
});

test("family access that is chosen once more leaves teachers what they have chosen in their classes", async () => {
  const choice = {
    student_likes_enabled: false,
    parent_access_enabled: true,
    changed_setting: "parent_access_enabled",
  };
  await set(choice);
  // Room 12 got false from the school just before; its teacher now turns likes on again.
  await teacher.post("/api/class/edit", { class_id: DEMO.room12, student_likes_enabled: "1" });
  // Nothing differs from what is stored, and changed_setting is present, so no choice is passed on
  // to the classes.
  await set(choice);
  const likes = async () =>
    (await teacher.get("/api/class/info_v2", { class_id: DEMO.room12 })).response.student_likes_enabled;
  expect(await likes()).toBe(true);
  // The school's own page confirms them all.
  await set({ ...choice, changed_setting: undefined });
  // Without changed_setting an unchanged request confirms everything, and the school's false
  // replaces the teacher's choice.
  expect(await likes()).toBe(false);
  await set({});
});

test("what is set for all classes at once also holds in those that come, until somebody decides anew", async () => {
  const newClass = async () => {
    const { response } = await admin.post("/api/org/create_org_class", {
      ...SCHOOL,
      class_name: "Room 21",
      teacher_ids: DEMO.teacher,
    });
    const { class_id } = response.class;
    return (await teacher.get("/api/class/info_v2", { class_id })).response;
  };
  const edit = (changes: Record<string, string>) =>
    admin.post("/api/org/edit_class_settings", { ...SCHOOL, ...changes });
  await edit({ student_comments_enabled: "0", parent_access_enabled: "0" });
  // A second edit has to add to the first: the new class below must have both comments and likes
  // turned off.
  await edit({ student_likes_enabled: "0" });
  const decided = { student_comments_enabled: false, student_likes_enabled: false, parent_access: false };
  expect(await newClass()).toMatchObject(decided);
  await edit({ parent_access_enabled: "1" });
  // No defaults were stored, so this confirms that all is left to teachers. That drops what was
  // kept for coming classes. Family access isn't among those choices and needed its own edit
  // above.
  await set({});
  const usual = { student_comments_enabled: true, student_likes_enabled: true, parent_access: true };
  expect(await newClass()).toMatchObject(usual);
  // The empty request didn't touch the classes that exist, so they get comments and likes back
  // here.
  await edit({ student_comments_enabled: "1", student_likes_enabled: "1" });
});

test("another scale keeps the ratings of all classes, and what students may see signs their devices out", async () => {
  await set({ rating_scale: 4 });
  // Gives all ratings in the room the full 4 of 4. DEMO is passed whole, as it has the key room12
  // that the statement names.
  db.run(
    "UPDATE item_skill SET score = 4, share = NULL WHERE item_id IN (SELECT item_id FROM item WHERE class_id = @room12)",
    DEMO,
  );
  const device = kivora.asClass(DEMO.room12);
  const look = async () => (await device.get("/api/class/info_v2", { class_id: DEMO.room12 })).outcome;
  await set({ rating_scale: 6 });
  const scores = db.all<{ score: number }>(
    "SELECT DISTINCT score FROM item_skill JOIN item USING (item_id) WHERE class_id = @room12",
    DEMO,
  );
  // Full marks stay full marks: 4 of 4 has become 6 of 6.
  expect(scores).toEqual([{ score: 6 }]);
  // The new scale alone leaves the device signed in. It's the changed way of signing in, next,
  // that ends its session.
  expect(await look()).toBe("OK");
  await admin.post("/api/org/edit_class_settings", { ...SCHOOL, student_sign_in_mode: "google" });
  expect(await look()).not.toBe("OK");
  await admin.post("/api/org/edit_class_settings", {
    ...SCHOOL,
    student_sign_in_mode: "class_code_single_student",
  });
  await set({});
});

test("what teachers have chosen since stays until their school decides it anew", async () => {
  const likes = async () =>
    (await teacher.get("/api/class/info_v2", { class_id: DEMO.room12 })).response.student_likes_enabled;
  const decided = { student_likes_enabled: true };
  await set(decided);
  await teacher.post("/api/class/edit", { class_id: DEMO.room12, student_likes_enabled: "0" });
  // Only family access is new here. Likes are sent again with their old value, so the teacher's
  // choice stays.
  await set({ ...decided, parent_access_enabled: true });
  expect(await likes()).toBe(false);
  // Now nothing is new and changed_setting is missing, which counts as confirming all: likes go
  // back to true.
  await set({ ...decided, parent_access_enabled: true });
  expect(await likes()).toBe(true);
  await set({});
});

async function signIn(email: string) {
  return kivora.visitor.post("/api/auth/login", { email, password: DEMO_PASSWORD });
}

test("a school may ask for a code, or for another sign-in than a password", async () => {
  await set({ sso_required_roles: "org_admin,teacher" });
  const refused = await signIn("teacher@kivora.test");
  expect(refused.error?.error_title).toBe("Your school signs in another way");
  await set({ sso_required_roles: "", auth_email_2fa_required_roles: "org_admin,teacher" });
  // The password is right, but without the code there is no user_token yet. Students aren't in the
  // list of roles and get theirs at once.
  expect((await signIn("teacher@kivora.test")).response).not.toHaveProperty("user_token");
  expect((await signIn("student@kivora.test")).response).toHaveProperty("user_token");
  await set({});
  expect((await signIn("teacher@kivora.test")).response).toHaveProperty("user_token");
});

test("with trusted networks, students elsewhere see only their own work", async () => {
  const felix = kivora.asClass(DEMO.room12, "person.felix");
  const countPosts = async () => {
    const { response } = await felix.get("/api/class/feed_v2", { class_id: DEMO.room12 });
    return response.items?.objects.length as number;
  };
  // Counted while no network is set, as the measure for what follows.
  const all = await countPosts();
  const trust = (trusted_ips: string, former_trusted_ips?: string) =>
    admin.post("/api/org/set_trusted_ips", { ...SCHOOL, trusted_ips, former_trusted_ips });
  // The comma at the end must not count as an empty, invalid network.
  await trust("10.20.0.0/16,");
  expect(await countPosts()).toBeLessThan(all);
  await trust("10.20.0.0/16,127.0.0.0/8");
  expect(await countPosts()).toBe(all);
  // In turn: no prefix length, three parts instead of four, a part above 255, a length above 32,
  // and a length that is no number.
  for (const wrong of ["10.0.0.0", "10.0.0/8", "10.0.0.256/8", "10.0.0.0/33", "10.0.0.0/x"]) {
    expect((await trust(wrong)).outcome).toBe(400);
  }
  // Two administrators began with the same list: one has removed 127.0.0.0/8 since, the other adds a network.
  await trust("10.20.0.0/16");
  const both = "10.20.0.0/16,127.0.0.0/8";
  const { response } = await trust(`${both},10.30.0.0/16`, both);
  expect(response.org.trusted_ips).toEqual(["10.20.0.0/16", "10.30.0.0/16"]);
  await trust("");
});

test("what the district has fixed, the school can't change", async () => {
  db.run("UPDATE district SET settings = json_set(settings, '$.students_can_msg_enum', 'NONE')");
  // The fixed choice is passed over without an error, and the other one in the same request still
  // takes effect.
  const { response } = await admin.post("/api/org/update_org_messaging_permissions", {
    ...SCHOOL,
    students_can_msg_enum: "ALL_TEACHERS_ADMINS",
    families_can_msg_enum: "NONE",
  });
  expect(response.school).toMatchObject({
    students_can_msg_enum: "NONE",
    families_can_msg_enum: "NONE",
    locked_settings: ["students_can_msg_enum"],
  });
});

test("the school's administrators read which classes one of them has taken over", async () => {
  // Last year's ended with the teacher for whom they stand in.
  for (const archive_date of [null, 1]) {
    const class_id = `class.choir-${archive_date}`;
    db.put("class", { class_id, org_id: DEMO.school, class_name: "Choir", archive_date, create_date: 0 });
    const place = { class_id, person_id: DEMO.schoolAdmin, role: "teacher", join_date: 0 } as const;
    db.put("class_member", { ...place, is_guest: true });
  }
  const read = async (caller: Caller) =>
    (await caller.get("/api/org/overview", SCHOOL)).response.org_obj.admins.objects[0].classes_taken_over;
  expect(await read(admin)).toEqual(["Choir"]);
  db.remove("class", { class_name: "Choir" });
});

test("an invitation makes one administrator: the one with the invited address, and once", async () => {
  // The capital letter is meant: the mail is looked up, and the invitation accepted, under the
  // address in small letters.
  await admin.post("/api/org/send_invite_coadmin_email", { ...SCHOOL, to_address: "Teacher@kivora.test" });
  const token = /checkCoadminToken\/[^/]+\/(\w+)/.exec(outbox.to("teacher@kivora.test")!.link!)![1]!;
  const place = { token, invite_to_org_id: DEMO.school };
  const check = async (caller: Caller) =>
    (await caller.get("/api/org/validate_coadmin_invitation", place)).response.result as string;
  // Nobody is signed in, so there is no address to compare and the link alone decides.
  expect(await check(kivora.visitor)).toBe("valid");
  const other = kivora.as(DEMO.coteacher);
  expect(await check(other)).toBe("email_mismatch");
  const answer = (caller: Caller) =>
    caller.post("/api/org/process_coadmin_invitation", { ...place, is_accepted: "true" });
  // The refusal must not use the invitation up, as the invited teacher accepts it right after.
  expect((await answer(other)).outcome).toBe(400);
  expect((await answer(teacher)).outcome).toBe("OK");
  expect(await check(teacher)).toBe("added");
  const again = { ...SCHOOL, to_address: "teacher@kivora.test" };
  expect((await admin.post("/api/org/send_invite_coadmin_email", again)).outcome).toBe(400);
  // The accepted invitation has been deleted. The teacher read "added" only because of their role.
  expect(await check(kivora.visitor)).toBe("invalid");
  // Nobody who was removed comes back by a link of their own.
  const self = { ...SCHOOL, admin_email: "teacher@kivora.test" };
  // The teacher is an administrator at this point and may invite their own address. Being removed
  // by somebody else ends that invitation.
  const { invite_url } = (await teacher.post("/api/org/generate_invite_coadmin_link", self)).response;
  await admin.post("/api/org/remove_admin", { ...SCHOOL, admin_id: DEMO.teacher });
  // check reads place anew on each call, so it asks about the new token from here on.
  place.token = invite_url.split("/").at(-1);
  expect(await check(teacher)).toBe("invalid");
  // Nor does the last one lock everybody out.
  const last = { ...SCHOOL, admin_id: DEMO.schoolAdmin };
  // With the teacher gone, the caller is the only administrator left and can't remove themselves.
  expect((await admin.post("/api/org/remove_admin", last)).outcome).toBe(400);
});
