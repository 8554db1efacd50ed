/*
 * Checks who is found among the staff's accounts, who can hand out rights and when that is
 * refused. All tests use one service, so roles and settings that a later test relies on are put
 * back by the test that changed them.
 */
import { expect, test } from "vitest";
import type { StaffAccount, StaffAccountPage } from "../../../src/core/records/staff_accounts";
import { DEMO, DEMO_PASSWORD } from "../../people/demo";
import { startTestService } from "../../test_service";

const kivora = await startTestService();
const { service } = kivora;
const [manager, staff] = [kivora.as(DEMO.staffManager), kivora.as(DEMO.staff)];
const path = "/api/admin/admins_config/user";

const find = async (search_term?: string) => {
  const { response } = await staff.get<StaffAccountPage>("/api/admin/admins_config", { search_term });
  return response.users.list.map(({ email }) => email);
};
const look = async (email: string) =>
  (await staff.get<{ user: StaffAccount }>(path, { email })).response.user;
/**
 * Sends the account whole, as the page does, and as the admin manager unless another caller is
 * given.
 */
const save = (user: Partial<StaffAccount>, caller = manager) => caller.post(path, { user });

test("staff are found by how their address begins, others by the whole of it", async () => {
  // An empty search fits the beginning of any address and so lists everybody with the role admin.
  expect(await find()).toEqual(["staff@kivora.test", "staffmanager@kivora.test"]);
  expect(await find("STAFFM")).toEqual(["staffmanager@kivora.test"]);
  // The word is in an address, but not at its beginning.
  expect(await find("manager")).toEqual([]);
  // The teacher isn't an admin yet, so only the full address finds them.
  expect(await find("teach")).toEqual([]);
  expect(await find("teacher@kivora.test")).toEqual(["teacher@kivora.test"]);
});

test("only an admin manager grants rights, and only those", async () => {
  const teacher = await look("teacher@kivora.test");
  expect((await save({ ...teacher, admin: true }, staff)).outcome).toBe(403);
  // Three fields differ from what is stored, but the single message and the comparison below show
  // that only admin was taken over.
  const granted = await save({ ...teacher, admin: true, admin_manager: true, twofactor_enabled: true });
  expect(granted.response.debug_messages).toEqual(["teacher@kivora.test is admin"]);
  expect(await look("teacher@kivora.test")).toEqual({ ...teacher, admin: true });
  // The right counts from the next request on, and so does its loss further down.
  expect((await kivora.as(DEMO.teacher).get(path, { email: "staff@kivora.test" })).outcome).toBe("OK");
  await save({ ...teacher, admin: false });
  expect((await kivora.as(DEMO.teacher).get(path, { email: "staff@kivora.test" })).outcome).toBe(403);
});

test("the last admin manager can't give up the rights with which others get theirs", async () => {
  const last = await look("staffmanager@kivora.test");
  expect((await save({ ...last, admin: false })).outcome).toBe(409);
  // Written straight to the table because editing an account can't grant this role.
  service.db.put("person_role", { person_id: DEMO.staff, role: "admin_manager" });
  // Now that there is a second manager, the first may give up the right.
  expect((await save({ ...last, admin: false })).outcome).toBe("OK");
  await save({ ...last, admin: true }, staff);
  service.db.run("DELETE FROM person_role WHERE role = 'admin_manager' AND person_id = @id", {
    id: DEMO.staff,
  });
});

test("nor can their account be deleted, by support or by themselves", async () => {
  // The passcode is set and sent correctly, so that the conflict is about the account and not
  // about a wrong passcode.
  service.settings.staffPasscode = "open sesame";
  const deletion = { person_id: DEMO.staffManager, delete_confirm: "open sesame" };
  expect((await staff.post("/api/person/delete", deletion)).outcome).toBe(409);
  expect((await manager.post("/api/person/request_delete_account", {})).outcome).toBe(409);
});

test("nobody gets rights by an address that isn't theirs or the staff's", async () => {
  const family = await look("family@kivora.test");
  // Takes back the proof that the address is theirs, which alone must stop the grant.
  service.db.run("UPDATE person SET email_verified = 0 WHERE person_id = @id", { id: DEMO.family });
  expect((await save({ ...family, admin: true })).outcome).toBe(409);
  // The demo addresses end in another domain, so from here on none of them counts as the staff's,
  // verified or not.
  service.settings.staffDomain = "staff.kivora.test";
  expect((await save({ ...(await look("teacher@kivora.test")), superuser: true })).outcome).toBe(409);
  expect((await look("family@kivora.test")).valid_admin_email_domain).toBe(false);
  service.settings.staffDomain = undefined;
});

test("where the settings ask for it, staff need more than a password", async () => {
  const signIn = async (email: string) =>
    (await kivora.visitor.post("/api/auth/login", { email, password: DEMO_PASSWORD })).outcome;
  service.settings.staffNeedSecondFactor = true;
  // Both passwords are right; only the member of staff is held up.
  expect([await signIn("staff@kivora.test"), await signIn("teacher@kivora.test")]).toEqual([900, "OK"]);
  service.settings.staffNeedSecondFactor = false;
  expect(await signIn("staff@kivora.test")).toBe("OK");
});
