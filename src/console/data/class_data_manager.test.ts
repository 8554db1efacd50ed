/*
 * Runs the class cache against a test console and checks what its screens rely on: how often the
 * service is asked, which object they hold, and what survives edits, failures, late replies and a
 * change of account. Each test signs in afresh as the demo teacher and counts requests through a
 * spy on `fetch`. One test leaves the manager aside and drives a `RecordCache` with promises that
 * it settles by hand, to fix the order in which replies arrive.
 */
import { reaction, when } from "mobx";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../test_console";

/**
 * Static imports would be evaluated before this line, so the modules under test are imported
 * dynamically, once the test console has started.
 */
const { kivora, holdReplies } = await startTestConsole();
const { classDataManager } = await import("./class_data_manager");
const { flagStore } = await import("../../core/flags/flag_store");
const { orgDataManager } = await import("./org_data_manager");
const { RecordCache } = await import("./record_cache");
const { Deferred } = await import("../../core/utils/deferred");
const { closeAccount, openAccount } = await import("../../core/account/open_account");
await import("./class_data_manager");
await import("./org_data_manager");
const { clearPageNotices, pageNotices } = await import("../alerts/page_notices");

const ROOM = DEMO.room12;
const signIn = (personId: string) => openAccount({ personId, authToken: kivora.as(personId).token });
/**
 * Matches the beginning of the address, so requests count whatever query follows the path.
 */
const asked = (path: string) =>
  vi.mocked(fetch).mock.calls.filter(([address]) => (address as string).startsWith(path)).length;

// The spy comes after signing in, so that requests made by the sign-in itself aren't counted.
beforeEach(async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  await signIn(DEMO.teacher);
  vi.spyOn(globalThis, "fetch");
});
afterEach(async () => {
  vi.restoreAllMocks();
  await closeAccount();
  clearPageNotices();
});

test("a class is asked for once, and never by who only looks at it", async () => {
  // Without a `class_id` the answer is false, although a missing sign-in mode is neither of the
  // two class code modes.
  expect([classDataManager.get(ROOM), classDataManager.isClassEmailSignIn(ROOM)]).toEqual([{}, false]);
  expect(asked("/api/class/info_v2")).toBe(0);
  classDataManager.bring(ROOM);
  classDataManager.bring(ROOM);
  const info = await classDataManager.load(ROOM);
  // The very same object, not an equal copy: screens that hold the record see later changes to it.
  expect(classDataManager.get(ROOM)).toBe(info);
  expect(info.name).toBe("Room 12");
  expect(asked("/api/class/info_v2")).toBe(1);

  await classDataManager.edit(ROOM, { class_name: "Room 12b" });
  await classDataManager.load(ROOM, { fresh: true });
  // `info` was taken before the edit and the reload, and must still be the record that both write
  // to.
  expect(info.name).toBe("Room 12b");
});

test("a class that doesn't come is asked for by the next screen, and with the connection", async () => {
  const isTold = () => when(() => pageNotices.siteError !== null);
  classDataManager.bring("class.gone");
  await isTold();
  expect(pageNotices.siteError).toBe("This class no longer exists.");
  clearPageNotices();
  classDataManager.bring("class.gone");
  await isTold();
  pageNotices.tryAgain!();
  expect(pageNotices.siteError).toBeNull();
  await isTold();
  // One request for each `bring` and one for `tryAgain`; a failure that was kept as an answer
  // would leave the count at 1.
  expect(asked("/api/class/info_v2")).toBe(3);

  clearPageNotices();
  const line = vi.spyOn(window.navigator, "onLine", "get").mockReturnValue(false);
  vi.mocked(fetch).mockRejectedValueOnce(new TypeError("offline"));
  classDataManager.bring(ROOM);
  await isTold();
  line.mockReturnValue(true);
  // Nobody calls `bring` again: the event alone has to make the cache repeat the failed request.
  window.dispatchEvent(new window.Event("online"));
  await when(() => classDataManager.get(ROOM).name !== undefined);
  expect(pageNotices.siteError).toBeNull();
});

test("nothing of one account is left for the next, not even late replies", async () => {
  await classDataManager.getStudentGroups(ROOM);
  // Holds back the school's reply until the next account is signed in, so that it arrives late for
  // certain.
  const letGo = holdReplies("/api/org/info");
  orgDataManager.bring(DEMO.school);
  classDataManager.bring(ROOM);
  const school = orgDataManager.get(DEMO.school);
  const update = vi.spyOn(flagStore, "take");
  await signIn(DEMO.newTeacher);
  letGo();
  // What is asked now is answered later.
  await orgDataManager.load(DEMO.school, { fresh: true }).catch(() => {});
  // The record of the former account stays unfilled, its flags aren't taken over, and the new
  // account gets a record of its own.
  expect(school.name).toBeUndefined();
  expect(update).not.toHaveBeenCalled();
  expect(orgDataManager.get(DEMO.school)).not.toBe(school);
  expect(classDataManager.get(ROOM)).toEqual({});
});

test("a late reply overwrites neither a newer one nor what has been edited since it was asked for", async () => {
  const cache = new RecordCache<{ name?: string; people?: string[]; picture?: string }>();
  const replies = Array.from({ length: 4 }, () => new Deferred<{ name: string; people?: string[] }>());
  // `fresh` makes each call ask even though the record is known, so several requests can be under
  // way at once.
  const ask = (number: number) => cache.load("1", () => replies[number]!.promise, { fresh: true });
  const asked = [ask(0), ask(1)];
  replies[1]!.resolve({ name: "new", people: ["Ana"] });
  await asked[1];
  // The first question is answered last. Its "old" is dropped, and its promise still resolves with
  // the record as the second reply left it.
  replies[0]!.resolve({ name: "old" });
  const record = await asked[0]!;
  expect(record).toEqual({ name: "new", people: ["Ana"] });

  asked.push(ask(2), ask(3));
  // Edited while requests 2 and 3 are both under way. Reply 2 then brings a new name, which is
  // taken, and a list without Ben, which is not: protection goes by field, not by record. Reply 3
  // has no list at all, and that doesn't remove the known one.
  record.people!.push("Ben");
  replies[2]!.resolve({ name: "newer", people: ["Ana"] });
  await asked[2];
  expect(record).toEqual({ name: "newer", people: ["Ana", "Ben"] });
  replies[3]!.resolve({ name: "newest" });
  await asked[3];
  expect(record).toEqual({ name: "newest", people: ["Ana", "Ben"] });
});

test("edits show in the cached class, and lists that ask anew find them there", async () => {
  const { students } = await classDataManager.load(ROOM);
  const counts: number[] = [];
  // Only the version is tracked; the length is read in the effect. This shows that the list has
  // already changed by the time the version grows.
  const stop = reaction(
    () => classDataManager.versions.students,
    () => counts.push(students.objects.length),
  );
  const student = { person_id: "person.new", display_name: "New", is_sample_student: false };
  classDataManager.addStudent(ROOM, student);
  classDataManager.removeStudent(ROOM, student.person_id);
  stop();
  // Eight students are loaded, so adding one gives 9 and removing it gives 8. Were the version
  // raised before the list changed, this would read 8, 9.
  expect(counts).toEqual([9, 8]);

  await classDataManager.createFolder(ROOM, { tag_name: "Art", tag_color_value: "#B0285A" });
  expect(classDataManager.get(ROOM).class_tag_list!.objects[0]!.tag_name).toBe("Art");
  classDataManager.editLocalStudent(ROOM, "person.felix", { display_name: "Lix" });
  expect(classDataManager.getStudent(ROOM, "person.felix")!.display_name).toBe("Lix");
});

test("lists of one class stay until another one is asked for, or their numbers have changed", async () => {
  const path = "/api/class/feed/students_filter";
  await classDataManager.getStudentsFilterInfo(ROOM, false);
  await classDataManager.getStudentsFilterInfo(ROOM, false);
  expect(asked(path)).toBe(1);
  await classDataManager.getStudentsFilterInfo(ROOM, true);
  await classDataManager.getStudentsFilterInfo(ROOM, false);
  // Only the last list is kept, under its class and kind of feed. The approval feed displaces the
  // first list (request 2), so going back asks again (request 3).
  expect(asked(path)).toBe(3);
  expect(await classDataManager.getStudentFilter(ROOM, "person.felix")).toMatchObject({ id: "person.felix" });
  // Without a class id there is nothing to ask for, and the list is empty.
  expect(await classDataManager.getStudentGroups("")).toEqual([]);

  const { itemCount } = await classDataManager.loadWithItemCount(ROOM);
  expect(await classDataManager.getStudentsFilterInfo(ROOM)).toHaveProperty("item_count", itemCount);
  const before = asked(path);
  await classDataManager.loadWithItemCount(ROOM);
  // The first call has noted the total on the class record, so the second finds it there and needs
  // no list.
  expect(asked(path)).toBe(before);
  // Posts have been approved where no list stands beside them.
  classDataManager.noteStudentsChange();
  await classDataManager.getStudentsFilterInfo(ROOM);
  expect(asked(path)).toBe(before + 1);
});
