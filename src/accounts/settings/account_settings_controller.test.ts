/*
 * Tests the settings dialog's controller against the service's own code and database. A typical
 * test signs somebody in, opens a controller with a fake dialog, edits, saves, and then reads the
 * rows that the service has written. The console, router and database are set up once for the
 * file, so a change made by one test can be seen by the next.
 */
import { when } from "mobx";
import { afterEach, beforeAll, expect, test, vi } from "vitest";
import { presentManagedFamily, presentManagedTeacher } from "../../../service/accounts/present_settings";
import {
  managedFamilyPermissions,
  managedTeacherPermissions,
} from "../../../service/accounts/settings_permissions";
import { DEMO } from "../../../service/people/demo";
import { changeOutsideIds, outsideIds } from "../../../service/people/roster_ids";
import { personRow } from "../../../service/people/rows";
import { themeOf } from "../../../service/people/themes";
import { startTestConsole } from "../../console/test_console";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { loadi18nNamespaces } from "../../strings";
import type { AccountSettingsInputs } from "./account_settings_controller";

const { kivora, alerts, holdReplies } = await startTestConsole(["/org/:orgId", "/class/:classId", "/"]);
/**
 * These modules are imported after startTestConsole has finished, so that whatever they read while
 * loading meets the test console; static imports would run first.
 */
const { loadDashboard } = await import("../../console/account/dashboard");
const { classDataManager } = await import("../../console/data/class_data_manager");
const { closeAccount, openAccount } = await import("../../core/account/open_account");
const { router } = await import("../../console/router/console_router");
const { AccountSettingsController } = await import("./account_settings_controller");
const { TwoFactorAuthenticationController } = await import("../two_factor/two_factor_set_up_controller");
const { service } = kivora;
// The path is set before the router starts, and the tests wait until the school's page is the
// current one.
router.location.setPath(`/org/${DEMO.school}`);
router.start();
await when(() => router.current?.params.orgId === DEMO.school);

const signIn = (personId: string) =>
  openAccount({ personId, authToken: kivora.as(personId).token }).then(() => loadDashboard());

const open = (inputs: AccountSettingsInputs = {}) => {
  const closed = vi.fn<(hasChanges: boolean) => void>();
  // Of the dialog just close is there, a spy that tells the tests whether the controller reported
  // changes.
  const dialog = { close: closed } as unknown as OpenDialog<boolean>;
  return { settings: new AccountSettingsController(inputs, dialog), closed };
};

/**
 * Taken once, before the tests run; teacherObj is a function instead, since tests change the
 * teacher and need the present state.
 */
const familyObj = {
  family_info: presentManagedFamily(service, DEMO.family),
  account_settings_config: managedFamilyPermissions(service.db, DEMO.family),
};
const teacherObj = () => ({
  teacher_info: presentManagedTeacher(service, DEMO.teacher, DEMO.schoolAdmin),
  account_settings_config: managedTeacherPermissions(service.db, DEMO.teacher),
});
const settingsOf = (personId: string) =>
  JSON.parse(personRow(service.db, personId)!.settings) as Record<string, unknown>;

beforeAll(loadi18nNamespaces);
afterEach(() => closeAccount());

test("an administrator changes a family member's settings, not their own", async () => {
  await signIn(DEMO.schoolAdmin);
  const { settings, closed } = open({ menuType: "adminEditingFamilySettings", familyObj });
  expect(settings.personName).toBe("Rosa Marchetti");
  expect([settings.permission("first_name"), settings.canOpenEmail]).toEqual(["readonly", false]);
  // Both get the same language, so that a save which hit the administrator's own row would show in
  // the result.
  service.db.run("UPDATE person SET language = 'it' WHERE person_id IN (@family, @admin)", {
    family: DEMO.family,
    admin: DEMO.schoolAdmin,
  });
  settings.edit({ language: "en" });
  await settings.saveAndClose();
  expect(closed).toHaveBeenCalledWith(true);
  const languages = [DEMO.family, DEMO.schoolAdmin].map((id) => personRow(service.db, id)!.language);
  expect(languages).toEqual(["en", "it"]);
});

test("what a teacher has changed meanwhile outlives a change by their administrator", async () => {
  await signIn(DEMO.schoolAdmin);
  const { settings } = open({ menuType: "adminEditingTeacherSettings", teacherObj: teacherObj() });
  expect(settings.canOpenEmail).toBe(true);
  // Changed behind the open dialog, whose copy still has the earlier first name; saving the last
  // name must not write that copy back.
  service.db.run("UPDATE person SET first_name = 'Pri' WHERE person_id = @id", { id: DEMO.teacher });
  settings.edit({ last_name: "Ragu" });
  await settings.saveAndClose();
  expect(personRow(service.db, DEMO.teacher)).toMatchObject({ first_name: "Pri", last_name: "Ragu" });
});

test("what was typed is saved, also while a new theme is on its way", async () => {
  await signIn(DEMO.schoolAdmin);
  const { settings, closed } = open({ menuType: "adminEditingTeacherSettings", teacherObj: teacherObj() });
  // A job that never ends stands for the theme on its way; saveAndClose must neither wait for it
  // nor be turned away.
  void settings.once(() => new Promise(() => {}));
  settings.edit({ first_name: "Pria" });
  await settings.saveAndClose();
  expect(closed).toHaveBeenCalledWith(true);
  expect(personRow(service.db, DEMO.teacher)!.first_name).toBe("Pria");
});

test("nobody is led to an address that the service won't let them change", () => {
  const kept = { ...teacherObj(), keeps_address: true };
  const { settings } = open({ menuType: "adminEditingTeacherSettings", teacherObj: kept });
  expect(settings.canOpenEmail).toBe(false);
});

test("what one has typed outlives a new photo", () => {
  const { settings } = open({ menuType: "adminEditingFamilySettings", familyObj });
  settings.edit({ display_name: "Mama Rosa" });
  // The merged record still carries the earlier display name from familyObj, so the typed one must
  // win over it.
  settings.merge({ ...familyObj.family_info, profile_photo_url: "/new.png" });
  expect(settings.userInfo).toMatchObject({ display_name: "Mama Rosa", profile_photo_url: "/new.png" });
});

test("the table behind hears of a new address, though nothing waits to be saved", () => {
  const { settings, closed } = open({ menuType: "adminEditingTeacherSettings", teacherObj: teacherObj() });
  settings.merge({ email: "priya@mail.test" });
  settings.close();
  expect(closed).toHaveBeenCalledWith(true);
});

test("Kivora's staff connect a teacher with a roster, and disconnect them", async () => {
  await signIn(DEMO.staff);
  // The second round begins with the ids saved by the first, so the order of the list matters.
  for (const ids of ["clever-7,clever-8", ""]) {
    const { settings } = open({ menuType: "adminEditingTeacherSettings", teacherObj: teacherObj() });
    settings.editRosterIds({ cleverIds: ids });
    await settings.saveAndClose();
    expect(outsideIds(service.db, DEMO.teacher, "clever").join()).toBe(ids);
  }
  // Who changes a name leaves the ids to a colleague.
  changeOutsideIds(service.db, DEMO.teacher, "clever", "clever-7");
  const { settings } = open({ menuType: "adminEditingTeacherSettings", teacherObj: teacherObj() });
  // The open dialog was given clever-7. Saving the name must leave clever-9 alone, which fails if
  // untouched ids are written too.
  changeOutsideIds(service.db, DEMO.teacher, "clever", "clever-9");
  settings.edit({ last_name: "Rao" });
  await settings.saveAndClose();
  expect(outsideIds(service.db, DEMO.teacher, "clever")).toEqual(["clever-9"]);
  changeOutsideIds(service.db, DEMO.teacher, "clever");
});

test("a student of a class chooses whether they are told, and nothing else", async () => {
  const { token } = kivora.asClass(DEMO.room12);
  await openAccount({ classId: DEMO.room12, personId: "person.felix", authToken: token });
  await loadDashboard();
  const { settings } = open();
  await settings.load();
  const before = personRow(service.db, "person.felix")!.first_name;
  // Two edits go in, but the service takes one: the first name stays as it was, and no alert tells
  // of it.
  settings.edit({ push_notification_enabled: false, first_name: "Zoe" });
  await settings.saveAndClose();
  expect(settingsOf("person.felix").push_notification_enabled).toBe(false);
  expect(personRow(service.db, "person.felix")!.first_name).toBe(before);
  expect(alerts).toEqual([]);
});

test("a reply that comes after its step was left moves nobody", async () => {
  await signIn(DEMO.teacher);
  const { settings } = open({ page: "twoFactorAuthentication" });
  // The reply must be held before the request goes out. Then the step is left and another opened
  // while toggleAppMFA still waits, and letGo lets the late answer in.
  const letGo = holdReplies("/api/person/get_two_factor_qr_code");
  const isReady = new TwoFactorAuthenticationController(settings).toggleAppMFA();
  settings.returnTo("mainMenu");
  settings.open("updatePassword");
  letGo();
  await isReady;
  expect(settings.page).toBe("updatePassword");
});

test("teachers see the colour of the class on show, families their own", async () => {
  await signIn(DEMO.teacher);
  const { settings } = open();
  // The router was last sent to the school, so there is no class whose colour could be used.
  expect(settings.themed).toBeUndefined();
  router.location.setPath(`/class/${DEMO.readingClub}`);
  await classDataManager.load(DEMO.readingClub);
  await when(() => settings.themed !== undefined);
  expect(settings.themed!.theme!.color).toBe(themeOf("theme.berry").color);
  await signIn(DEMO.family);
  // toBe asks for the very same object, not an equal copy, so a family's theme comes straight from
  // the settings being edited.
  expect(settings.themed).toBe(settings.userInfo);
});
