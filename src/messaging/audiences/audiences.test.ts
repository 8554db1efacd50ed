/*
 * Tests the class directory against the test console, and the class chooser against two made-up
 * classes. The chooser tests overwrite `classDirectory.all.value`, which the directory test has
 * loaded from the service, so they set it themselves before they make a `ClassChoice`.
 */
import { beforeAll, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";
import type { DirectoryClass } from "./class_role_key";

const { kivora } = await startTestConsole();
const { openAccount } = await import("../../core/account/open_account");
const { flagStore } = await import("../../core/flags/flag_store");
const { classDirectory } = await import("./class_directory");
const { ClassChoice } = await import("./class_choice");

const { db } = kivora.service;

// So many classes make the directory ask more than once, which the failing second request below
// relies on. The account is a school admin's, so a new `ClassChoice` begins with all classes and
// may announce to each.
beforeAll(async () => {
  const classes = Array.from({ length: 120 }, (_, number) => `class.many-${number}`);
  for (const class_id of classes) {
    db.put("class", { class_id, class_name: class_id, org_id: DEMO.school, create_date: 0 });
  }
  const personId = DEMO.schoolAdmin;
  await openAccount({ personId, authToken: kivora.as(personId).token });
  // `ClassChoice` looks up a flag before it applies the settings of the classes. Were it off, both
  // lists of roles that are off would be empty.
  await flagStore.refresh();
});

test("the directory holds the classes of all pages, or none", async () => {
  const { fetch } = globalThis;
  // The first request goes through and the second fails. What the first one brought must not show
  // up as if it were the whole directory.
  const sent = vi.spyOn(globalThis, "fetch").mockImplementationOnce(fetch);
  sent.mockResolvedValueOnce(new Response("", { status: 400 }));
  await classDirectory.all.ensure();
  expect(classDirectory.all.value).toBeUndefined();
  expect(classDirectory.all.error?.code).toBe(400);

  sent.mockRestore();
  // The failure isn't final: `ensure` loads again. Two calls at once must not list a class twice,
  // hence the comparison of distinct ids with the length.
  await Promise.all([classDirectory.all.ensure(), classDirectory.all.ensure()]);
  const ids = new Set(classDirectory.all.value?.map(({ id }) => id));
  expect(ids.size).toBe(classDirectory.all.value?.length);
  expect(ids.size).toBeGreaterThan(120);
  expect(ids).toContain(DEMO.room12);
  expect(await classDirectory.suggested.ensure()).toHaveLength(10);
});

test("knows with whom in a class one may start a conversation", async () => {
  expect(await classDirectory.canMessageRoles(DEMO.room12).ensure()).toContain("FAMILY");
});

const record = (id: string, roles: DirectoryClass["canInitiateConversation"]): DirectoryClass => ({
  id,
  className: id,
  gradeLevel: "3",
  canInitiateConversation: roles,
  teachers: [{ id: `teacher of ${id}`, displayName: "" }],
});
/**
 * Teachers may be written to in both classes, families in one of two, students in none: one case
 * each for allowed, off somewhere and off everywhere.
 */
const [ART, CHOIR] = [record("Art", ["TEACHER", "FAMILY"]), record("Choir", ["TEACHER"])];

test("settings of the classes hold for conversations, not for announcements", () => {
  classDirectory.all.value = [ART, CHOIR];
  const choose = (isAnnouncement: boolean) => {
    const choice = new ClassChoice(isAnnouncement);
    choice.toggleAll();
    choice.toggleRole("FAMILY");
    return choice;
  };
  const conversation = choose(false);
  expect(conversation.rolesOffEverywhere).toEqual(["STUDENT"]);
  expect(conversation.rolesOffSomewhere).toEqual(["FAMILY"]);
  expect(conversation.count).toBe(2);
  // One role times two classes gives two pairs. Art allows families and lands in `keys`, Choir
  // doesn't and lands in `blocked`.
  const { keys, blocked } = conversation.outcome;
  expect([keys, blocked].map((list) => list.map(({ classFilter }) => classFilter.id))).toEqual([
    ["Art"],
    ["Choir"],
  ]);

  const announcement = choose(true);
  expect(announcement.rolesOffEverywhere).toEqual([]);
  expect(announcement.outcome.keys).toHaveLength(2);
  // Two different teacher ids, less one.
  expect(announcement.coteacherCount).toBe(1);
});

test("what the filter hides stays chosen", () => {
  classDirectory.all.value = [ART, { ...CHOIR, gradeLevel: "K" }];
  const choice = new ClassChoice(false);
  choice.toggleAll();
  expect(choice.isAllChosen).toBe(true);
  choice.filter = "K";
  // Choir is the one visible class and is chosen already, so this unticks it, while Art stays.
  choice.toggleAll();
  expect(choice.classes).toEqual([ART]);
  // No class has this grade. An empty list must not count as all chosen, though `every` alone
  // would say so.
  choice.filter = "12";
  expect(choice.isAllChosen).toBe(false);
});
