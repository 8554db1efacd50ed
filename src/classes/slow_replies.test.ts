/*
 * Checks what the class screens do when a reply is late, refused or lost, or when the user has
 * typed or gone elsewhere in the meantime. Models run without their views against a test console:
 * holdReplies keeps the replies of one path back until the function it returns is called, answers
 * holds what is said to coming questions, and alerts collects what the user was told. The account
 * is opened once, and the tests share the console, the address and the demo class, so their order
 * matters.
 */
import { beforeAll, expect, test, vi } from "vitest";
import { DEMO } from "../../service/people/demo";
import { startTestConsole } from "../console/test_console";
import type { OpenDialog } from "../design/dialogs/open_dialog";

/**
 * The modules below are imported only after the console stands. Static imports would be evaluated
 * before this line, and so before there is anything to talk to.
 */
const { kivora, holdReplies, address, alerts, answers } = await startTestConsole();
const { openAccount } = await import("../core/account/open_account");
const { classDataManager } = await import("../console/data/class_data_manager");
const { blogDataManager } = await import("../console/data/blog_data_manager");
const { ClassList } = await import("./students/class_list/class_list");
const { SettingsModel } = await import("./settings/settings_model");
const { archiveOrRestoreClass } = await import("./settings/archive_class");
const { inviteFamilies } = await import("./families/open_invite_screen");
const { InviteFamiliesController } = await import("./families/invite_screen/invite_families_controller");
const { router } = await import("../console/router/console_router");

/**
 * Its promise never settles, so the models take the dialog for one that stays open.
 */
const dialog = { closed: new Promise(() => {}) } as unknown as OpenDialog<unknown>;

beforeAll(() => openAccount({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token }));

test("the next student's name stays when the one before has arrived", async () => {
  const list = new ClassList(dialog, DEMO.room12);
  await list.load();
  // Each pair says what stands in the field when the reply comes and what has to be left. "Ben"
  // was typed over "Cara" and stays; an unchanged "Cara" is the name just added, and goes.
  for (const [next, left] of [
    ["Ben", "Ben"],
    ["Cara", ""],
  ]) {
    // Has to be held before addStudent sends its request, or the reply could come before the next
    // name is typed.
    const letGo = holdReplies("/api/class/add_student_v2");
    list.type("newName", "Cara");
    const adding = list.addStudent();
    list.type("newName", next!);
    letGo();
    await adding;
    expect(list.newName).toBe(left);
  }
});

test("whoever writes the address of a student whom a colleague removes is told so once, and gets out", async () => {
  // The same teacher, but past the models of this console, so the list doesn't learn what is
  // changed through it.
  const colleague = kivora.as(DEMO.teacher);
  const { response } = await colleague.post("/api/class/create_class_v2", { class_name: "Choir" });
  const { class_id } = response.class;
  await colleague.post("/api/class/add_student_v2", { class_id, student_name: "Ada" });
  const leave = vi.fn<() => void>();
  const list = new ClassList({ closed: dialog.closed, leave } as unknown as OpenDialog<unknown>, class_id);
  await list.load();
  const [student] = list.students;
  list.openStudent(student!);
  const { editor } = list;
  await editor.details.ensure();
  editor.open("editEmail");
  editor.form.change({ text: "ada@school.test" });
  // The list still has Ada and her editor holds a typed address, so only the save below finds out
  // that she is gone.
  await colleague.post("/api/class/remove_student", { class_id, student_id: student!.person_id });
  // Only what the save itself says may be counted.
  alerts.length = 0;
  await editor.save();
  expect(alerts).toHaveLength(1);
  expect(leave).toHaveBeenCalledOnce();
  // With no student left to save for, the typed address must not count as unfinished work any
  // more.
  expect([list.holdsWork, list.students]).toEqual([false, []]);
});

test("what is typed about a blog while its picture leaves stays, and the picture is gone at once", async () => {
  const settings = new SettingsModel(dialog, DEMO.room12);
  await settings.reload();
  const { blog } = settings;
  await blog.open("blog_appearance");
  const { id } = blog.blog!;
  const shown = blogDataManager.dashboard(id);
  // Gives the shared dashboard a picture, so that its disappearance can be seen there and not just
  // in the settings.
  shown.blog = { id, header_image_url: "/beans.png" };
  const letGo = holdReplies("/api/class/blog/edit");
  answers.push("ok");
  const saving = blog.removePicture();
  // The typing has to happen while the removal is under way; without this wait it could come
  // before the request.
  await expect.poll(() => settings.isBusy).toBe(true);
  blog.appearance.change({ description: "What we grow" });
  letGo();
  await saving;
  expect(blog.appearance.changes).toEqual({ description: "What we grow" });
  expect(shown.blog.header_image_url).toBeUndefined();
});

test("the last choice stands, also when the one before it was refused", async () => {
  const settings = new SettingsModel(dialog, DEMO.room12);
  await settings.reload();
  // Neither save is awaited before the next starts, so the refusal of "13" must not put back the
  // grade from before "4". The last save is refused with nothing after it, and there the grade
  // does fall back to "4".
  const refused = settings.save({ grade_level: "13" });
  const saved = settings.save({ grade_level: "4" });
  expect(await refused).toBeUndefined();
  expect((await saved)?.grade_level).toBe("4");
  expect(settings.info.grade_level).toBe("4");
  await settings.save({ grade_level: "13" });
  expect(settings.info.grade_level).toBe("4");
});

test("the last press on a switch counts, also when the answer to the one before it gets lost", async () => {
  const settings = new SettingsModel(dialog, DEMO.room12);
  await settings.reload();
  const { blog } = settings;
  await blog.open("blog_settings");
  const { fetch } = globalThis;
  // Loses just one answer: the real fetch is back before anything is sent, the request still
  // reaches the service, and only then does the caller see a failure. So the service has changed
  // although the switch was told otherwise.
  vi.stubGlobal("fetch", async (address: string, init?: RequestInit) => {
    vi.stubGlobal("fetch", fetch);
    await fetch(address, init);
    throw new TypeError("Failed to fetch");
  });
  // Both presses come in one go. The page is then opened again before the value is checked.
  await Promise.all([blog.change("comments_enabled", true), blog.change("comments_enabled", false)]);
  await blog.open("blog_settings");
  expect(blog.blog?.comments_enabled).toBe(false);
});

test("only who still waits for the class is led to its invitations", async () => {
  for (const goesOn of [true, false]) {
    // Makes the class unknown, so inviteFamilies has to wait for the reply that is held below.
    // That wait is the time in which the user may go on.
    classDataManager.deleteClass(DEMO.room12);
    router.location.setPath("/class/one");
    await expect.poll(address).toBe("/class/one");
    const letGo = holdReplies("/api/class/info_v2");
    const invited = inviteFamilies(DEMO.room12);
    if (goesOn) router.location.setPath("/class/two");
    letGo();
    await invited;
    expect(address()).toBe(goesOn ? "/class/two" : `/invite_families/${DEMO.room12}`);
  }
});

test("settings that didn't come can be asked for once more", async () => {
  const settings = new SettingsModel(dialog, DEMO.room12);
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", () => Promise.reject(new TypeError("Failed to fetch")));
  await settings.reload();
  // The real fetch returns before the retry, so the same Loaded that failed can succeed when it is
  // asked again.
  vi.stubGlobal("fetch", fetch);
  expect([settings.page, settings.awaited?.error?.suggestedAction]).toEqual(["loading_class", "retry"]);
  await settings.awaited!.load();
  expect(settings.page).toBe("class_info");
});

test("who can't see whom they have invited tries again", async () => {
  const controller = new InviteFamiliesController({ pattern: "", params: { classId: DEMO.room12 } });
  const { fetch } = globalThis;
  // Only the list of invitations fails. The other requests go through, so the controller has to
  // notice this one failure by itself.
  vi.stubGlobal("fetch", (address: string, init?: RequestInit) =>
    address.includes("get_invites_for_class") ? Promise.reject(new TypeError()) : fetch(address, init),
  );
  await controller.open();
  expect(controller.isUnreachable).toBe(true);
  vi.stubGlobal("fetch", fetch);
  await controller.open();
  expect([controller.isUnreachable, controller.isLoading]).toEqual([false, false]);
});

test("an invitation that can't be delivered says so after the next try, too", async () => {
  await kivora.as(DEMO.teacher).post("/api/invite/family/create", {
    class_id: DEMO.room12,
    invites_json: JSON.stringify({ "person.dylan": ["gone@mail.invalid"] }),
  });
  const controller = new InviteFamiliesController({ pattern: "", params: { classId: DEMO.room12 } });
  await controller.open();
  const family = controller.families.find(({ student }) => student.person_id === "person.dylan")!;
  // Searched anew at each call, so the last check reads the list as it is after the resend and not
  // an invitation kept from before.
  const invited = () =>
    family.invites.find(({ name_or_contact_info }) => name_or_contact_info === "gone@mail.invalid")!;
  await controller.resend(family, invited());
  expect([controller.wasResent(invited()), invited().status]).toEqual([true, "failed_to_deliver"]);
});

test("who goes on while the menus forget an archived class isn't led home", async () => {
  answers.push("ok");
  // The callback moves to another class in the middle of the archiving, and that address has to
  // stand at the end. Room 12 stays archived, so a test added below would find it so.
  await archiveOrRestoreClass({ class_id: DEMO.room12 }, () => router.location.setPath("/class/two"));
  expect(await classDataManager.load(DEMO.room12)).toMatchObject({ archived: true });
  expect(address()).toBe("/class/two");
});
