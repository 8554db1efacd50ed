import { expect, test } from "vitest";
import { demoActivityId } from "../../../service/activities/demo";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";

const { kivora, alerts, answers } = await startTestConsole();
const { getActivityById } = await import("../../console/data/activities");
const { openAccount } = await import("../../core/account/open_account");
const { editOwnCopy } = await import("./edit_own_copy");

test("what a teacher has published leaves the Community Library only after a question", async () => {
  const { db } = kivora.service;
  const author_id = DEMO.teacher;
  const prompt_id = demoActivityId("book");
  db.change("activity", { prompt_id, author_id, submission_status: "approved" });
  await openAccount({ personId: author_id, authToken: kivora.as(author_id).token });
  answers.push("cancel");
  expect(await editOwnCopy(await getActivityById(prompt_id))).toBeUndefined();
  expect(alerts.at(-1)).toContain("Edit Community Library Activity?");
});
