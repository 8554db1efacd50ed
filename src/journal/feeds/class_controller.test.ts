/*
 * Checks what the class journal's controller does when the groups of a class fail to load: silence
 * once the journal has been left, one alert while it is open, and another attempt at the next
 * press. The request for the groups hangs until a test calls fail, so each test chooses the moment
 * of the failure.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";

const { kivora, alerts } = await startTestConsole();
/**
 * Static imports would be evaluated before the test console has started, so these modules are
 * imported afterwards.
 */
const { openAccount } = await import("../../core/account/open_account");
const { classDataManager } = await import("../../console/data/class_data_manager");
const { ClassController } = await import("./class_controller");

beforeAll(() => openAccount({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token }));

const { fetch } = globalThis;
let fail = () => {};

/** The groups of the class will fail. */
beforeEach(() => {
  alerts.length = 0;
  classDataManager.noteGroupsChange();
  // A promise settles once, so each test gets a new one, and fail keeps its resolver.
  const failure = new Promise<Response>((done) => {
    fail = () => done(new Response("", { status: 500 }));
  });
  // Requests for anything but the groups go through to the fetch saved above.
  vi.stubGlobal("fetch", (address: string, init?: RequestInit) =>
    address.startsWith("/api/class/student_groups") ? failure : fetch(address, init),
  );
});
afterEach(() => void vi.stubGlobal("fetch", fetch));

function openJournal() {
  const journal = new ClassController({ pattern: "", params: { classId: DEMO.room12 } });
  journal.start();
  return journal;
}

test("whoever has left a journal isn't told what failed there", async () => {
  openJournal().dispose();
  fail();
  // That nothing happens can't be polled for, so the alert gets 100 ms in which it could appear.
  await new Promise((done) => setTimeout(done, 100));
  expect(alerts).toEqual([]);
});

test("groups that didn't come are told of once, and come with the next press", async () => {
  const journal = openJournal();
  fail();
  await expect.poll(() => alerts).toHaveLength(1);
  // The working fetch must be back before the press, or the new attempt would get the failed
  // answer again.
  vi.stubGlobal("fetch", fetch);
  document.body.click();
  await expect.poll(() => journal.studentGroups.length).toBeGreaterThan(0);
  expect(alerts).toHaveLength(1);
  journal.dispose();
});
