/*
 * Creates and archives two classes, then deletes them one by one through the list and checks the
 * account's flag before each deletion and after the last.
 */
import { expect, test } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";

/**
 * Static imports would be evaluated before this call, so the modules under test are imported
 * dynamically after it.
 */
const { kivora, answers } = await startTestConsole();
const { openAccount } = await import("../../core/account/open_account");
const { accountStore } = await import("../../core/account/account_store");
const { ArchivedClassList } = await import("./archived_classes");

test("nobody is offered to restore a class after the last archived one is deleted", async () => {
  const teacher = kivora.as(DEMO.newTeacher);
  for (const class_name of ["Choir", "Band"]) {
    const { response } = await teacher.post("/api/class/create_class_v2", { class_name });
    await teacher.post("/api/class/archive", { class_id: response.class.class_id });
  }
  await openAccount({ personId: DEMO.newTeacher, authToken: teacher.token });
  const list = new ArchivedClassList();
  await list.sections.load();
  // flatMap makes its own array up front, so deleting doesn't disturb the loop.
  for (const archived of list.sections.value!.flatMap(({ classes }) => classes)) {
    expect(accountStore.teacherHasArchivedClasses()).toBe(true);
    answers.push("ok");
    await list.delete(archived);
  }
  // The list doesn't wait for the dashboard refresh, hence the polling.
  await expect.poll(() => accountStore.teacherHasArchivedClasses()).toBe(false);
});
