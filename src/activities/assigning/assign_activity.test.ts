/*
 * Checks what goes along when a card is switched to another class: its dates do, the students
 * chosen for the old class don't.
 */
import { expect, test } from "vitest";
import { startTestConsole } from "../../console/test_console";
import { dayjs } from "../../strings";

await startTestConsole();
/**
 * Loaded only once the console runs, since a static import would be hoisted above that call.
 */
const { AssignActivity } = await import("./assign_activity");

test("whoever corrects the class keeps the dates, unless that class has its own", () => {
  const classes = ["class.1", "class.2", "class.3"].map((class_id) => ({ class_id, name: class_id }));
  const model = new AssignActivity({} as never, { activity: { prompt_id: "prompt.1" }, classes });
  const [start, later] = [dayjs().add(1, "day"), dayjs().add(2, "day")];
  model.listed[0]!.startAt(start);
  model.listed[0]!.dueAt(start.add(3, "day"), true);
  model.listed[0]!.students = ["person.1"];
  model.replaceClass(model.listed[0]!, "class.2");
  expect(model.listed[0]).toMatchObject({
    ...{ classId: "class.2", start, due: start.add(3, "day"), archivesWhenDue: true, students: true },
  });
  // The third class now has a start but no due date, and the due date of the second must not slip
  // in beside it.
  model.choiceOf("class.3").startAt(later);
  model.replaceClass(model.listed[0]!, "class.3");
  expect([model.listed[0]!.start, model.listed[0]!.due]).toEqual([later, undefined]);
});
