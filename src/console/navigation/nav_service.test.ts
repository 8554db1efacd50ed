import { afterEach, beforeEach, expect, test } from "vitest";
import { DEMO } from "../../../service/people/demo";
import type { Role } from "../../core/records/account";
import type { LoginResponse } from "../account/sign_in";
import { startTestConsole } from "../test_console";

const { kivora, address, alerts } = await startTestConsole([
  "/",
  "/activities/library",
  "/class/:classId/:studentId?",
  "/family/journals/:childId/:classId",
  "/logout/:continueUrl?",
  "/student/feed/:classId/:studentId?",
]);
const { changeAccount } = await import("../../core/account/open_account");
const { changeSession } = await import("../account/account_session");
const { completeSignIn, setCurrentStudentId } = await import("../account/sign_in");
const { signOut } = await import("../account/sign_out");
const { getAccountHomePath } = await import("./account_home");
const { classService } = await import("./class_service");
const { navService } = await import("./nav_service");
const { router } = await import("../router/console_router");
await import("./class_service");
const { getMenuEntries } = await import("./menu_entries");

const signInPerson = (person_id: string, role: Role) =>
  signIn({ person: { person_id }, user_token: kivora.as(person_id).token } as LoginResponse, role);
const signInClass = (class_id: string) =>
  signIn({ class: { class_id }, class_token: kivora.asClass(class_id).token } as LoginResponse, "student");
const signIn = (reply: LoginResponse, role: Role) =>
  new Promise<void>((done, fail) => void completeSignIn(reply, role, done).catch(fail));

const moved = () => new Promise((done) => setTimeout(done));

beforeEach(() => {
  router.location.setPath("/class/class.reading-club").setSearch({});
});
afterEach(async () => {
  await signOut();
  localStorage.clear();
});

test("everybody has a home in their role", async () => {
  const homes: string[] = [];
  for (const [person, role] of [
    [DEMO.teacher, "teacher"],
    [DEMO.newTeacher, "teacher"],
    [DEMO.student, "student"],
    [DEMO.family, "parent"],
    [DEMO.schoolAdmin, "org_admin"],
    [DEMO.districtAdmin, "org_admin"],
  ] as const) {
    await signInPerson(person, role);
    homes.push(getAccountHomePath());
  }
  await signInClass(DEMO.room3);
  homes.push(getAccountHomePath());
  await setCurrentStudentId("person.obi");
  homes.push(getAccountHomePath());
  expect(homes).toEqual([
    "/class/class.room-12",
    "/empty_user",
    "/activities/class/class.reading-club/display/pending",
    "/family/feed",
    "/org/org.willowbrook-primary",
    "/district/district.willowbrook",
    "/student/feed/class.room-3",
    "/activities/class/class.room-3/display/pending",
  ]);
});

test.each([
  ["%2Fclass%2F7%3Fview%3Dlist", "/class/7?view=list&used_continue_url=1"],
  // Neither damaged addresses nor those of others, nor a way out again.
  ["%E0%A4%A", "/class/class.room-12"],
  ["%2F%2Fevil.test", "/class/class.room-12"],
  ["%2Flogout", "/class/class.room-12"],
])("a sign-in continues at %s", async (continueUrl, place) => {
  await signInPerson(DEMO.teacher, "teacher");
  navService.goToContinueUrlOrAccountHome(continueUrl);
  await moved();
  expect(address()).toBe(place);
});

test("somebody without access signs in again, once, and comes back with what a link proves", async () => {
  router.location.setSearch({ token: "5", nc_email: "ada@kivora.test" });
  await moved();
  navService.logoutUserWithoutAccess();
  await moved();
  expect(window.location.hash).toBe("#/logout/%2Fclass%2Fclass.reading-club%3Ftoken%3D5");
  navService.logoutUserWithoutAccess();
  await moved();
  expect(window.location.hash).toBe("#/logout/%2Fclass%2Fclass.reading-club%3Ftoken%3D5");
});

test("the page and the service refuse a screen together, and it is told once", async () => {
  await signInPerson(DEMO.teacher, "teacher");
  router.location.setPath("/activities/library");
  await Promise.all([navService.goToAccountHomeWithoutAccess(), navService.goToAccountHomeWithoutAccess()]);
  expect(alerts.splice(0)).toHaveLength(1);
});

test("whoever was last in a class that a colleague has deleted since isn't told to clear anything", async () => {
  await signInPerson(DEMO.teacher, "teacher");
  await changeAccount({ lastAccessedClassId: "class.deleted" });
  for (const classId of ["class.deleted", "class.of-strangers"]) {
    await navService.goToAccountHomeWithoutAccess(classId);
  }
  const blamesCache = alerts.splice(0).map((alert) => JSON.stringify(alert).includes("clear your cache"));
  expect(blamesCache).toEqual([false, true]);
});

test("whom a colleague's mail has led to a page reads why it is refused, also before all texts are there", async () => {
  await signInPerson(DEMO.teacher, "teacher");
  navService.mailedToAnother = router.location.path;
  await navService.goToAccountHomeWithoutAccess("class.of-strangers");
  expect(alerts.splice(0)).toEqual([expect.stringContaining("select a different account")]);
});

test("a post is found in the feed of whom it shows", async () => {
  const post = { class_id: "class.1", people_tags: { objects: [{ person_id: "person.felix" }] } };
  const places: string[] = [];
  const note = async (go: () => void) => {
    go();
    await moved();
    places.push(address());
  };
  await signInPerson(DEMO.teacher, "teacher");
  await note(() => navService.goToClassFeedForItem(post));
  await note(() => navService.goToClassFeedForItem({ ...post, is_tagged_with_everyone: true }));
  await signInPerson(DEMO.student, "student");
  await note(() => navService.goToClassFeedForItem(post));
  await signInPerson(DEMO.family, "parent");
  await note(() => navService.goToChildFeedForItem(post));
  await note(() => navService.goToChildFeedForItem({ ...post, people_tags: { objects: [] } }));
  expect(places).toEqual([
    "/class/class.1/person.felix",
    "/class/class.1",
    `/student/feed/class.1/${DEMO.student}`,
    "/family/journals/person.felix/class.1",
    "/",
  ]);
});

test("the menu adds the class that staff look into, as long as they do and it isn't one of theirs", async () => {
  kivora.service.db.put("person_role", { person_id: DEMO.teacher, role: "admin", scope_id: "" });
  await signInPerson(DEMO.teacher, "teacher");
  router.location.setPath("/");
  await moved();
  const own = getMenuEntries().map(({ class_id }) => class_id);
  const withClass = async (class_id: string) => {
    changeSession({ currentMenuItem: { class_id, name: "Shown" } });
    router.location.setPath(`/class/${class_id}`);
    await moved();
    return getMenuEntries().map((entry) => entry.class_id);
  };
  expect(await withClass(DEMO.room12)).toEqual(own);
  expect(await withClass(DEMO.room3)).toEqual([...own, DEMO.room3]);
  router.location.setPath("/");
  await moved();
  expect(getMenuEntries()).toHaveLength(own.length);
});

test("a new class gets activities for its grade", async () => {
  const pages: string[] = [];
  for (const grade of ["Pre-K", "5", "6", "12", "other"]) {
    classService.openActivityLibraryGetStartedPage(grade);
    await moved();
    pages.push(address().replace("/activities/library?", ""));
  }
  expect(pages).toEqual([
    "product=getting-started-kivora&grade_level=Pre-K",
    "product=getting-started-kivora&grade_level=5",
    "community&grade_level=6",
    "community&grade_level=12",
    "product=getting-started-kivora",
  ]);
});

test("nothing opens on a device that can't make posts", async () => {
  classService.openEditItemPage("item.1", "class.1", "person.1");
  await moved();
  expect(address()).toBe("/class/class.reading-club");
  expect(alerts).toEqual([
    "Editing posts is not supported on this browser. Please use the latest versions of Chrome or Firefox instead.",
  ]);
});
