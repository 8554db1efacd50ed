/*
 * Runs ClassNotifications against the test console and follows it from one class to the next, to
 * see that nobody from before is left in a slot. Lookups and fills go on in the background, so the
 * test waits with settle until the expected people are there with their lists.
 */
import { when } from "mobx";
import { expect, test } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";

const { kivora, alerts } = await startTestConsole();
/**
 * Loaded with import() because static imports would be evaluated before the test console has
 * started.
 */
const { openAccount } = await import("../../core/account/open_account");
const { ClassNotifications } = await import("./class_notifications");
await openAccount({ personId: DEMO.staff, authToken: kivora.as(DEMO.staff).token });

const tab = new ClassNotifications();
/**
 * Gives teacher, student and family of row A, then of row B; the expected lists below follow this
 * order.
 */
const slots = () => tab.rows.flatMap(({ teacher, student, family }) => [teacher, student, family]);
const people = () => slots().map(({ person }) => person?.person_id);
/** Everybody who is chosen has their list, and nobody else. */
const settle = (expected: (string | undefined)[]) =>
  when(() => {
    // A chosen person needs a loaded list and an empty slot must have none, so a list left over
    // from before keeps this from settling.
    const isThere = slots().every(
      ({ person, notifications }) => Boolean(person) === Boolean(notifications?.value),
    );
    return isThere && JSON.stringify(people()) === JSON.stringify(expected);
  });

test("nobody of an earlier class or student stays", async () => {
  // Leaves one teacher and one student in the class, so row B has to become empty after a class
  // that filled it.
  const { db } = kivora.service;
  db.run(
    "DELETE FROM class_member WHERE class_id = @room3 AND person_id NOT IN ('person.obi', 'person.jonas')",
    {
      room3: DEMO.room3,
    },
  );
  await tab.lookUp(DEMO.room12);
  const [first, second] = tab.rows;
  await settle([DEMO.teacher, "person.amara", DEMO.family2, DEMO.coteacher, "person.beatriz", undefined]);

  // A student without a family.
  void first!.student.fill(second!.student.person);
  await settle([DEMO.teacher, "person.beatriz", undefined, DEMO.coteacher, "person.beatriz", undefined]);

  await tab.lookUp(DEMO.room3);
  const small = [DEMO.coteacher, "person.obi", DEMO.family2, undefined, undefined, undefined];
  await settle(small);
  // Loading again must keep the same people in their slots.
  tab.refresh();
  await settle(small);

  await tab.lookUp("class.nowhere");
  // No settling is needed here, because the slots are already emptied when the lookup returns.
  expect(people().filter(Boolean)).toEqual([]);
  expect(alerts).toEqual(["This class no longer exists."]);
});
