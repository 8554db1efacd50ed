/*
 * Checks that a teacher who edits their own published activity is asked first, and that cancelling
 * gives back nothing.
 */
import { expect, test } from "vitest";
import { demoActivityId } from "../../../service/activities/demo";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";

const { kivora, alerts, answers } = await startTestConsole();
const { getActivityById } = await import("../../console/data/activities");
const { openAccount } = await import("../../core/account/open_account");
const { editOwnCopy } = await import("./edit_own_copy");

// The second column is approved in the library, the third is opened for editing. For the lesson
// they differ: "garden" is approved, "garden-2" is edited, and the question must come all the
// same.
test.each([
  ["an activity", "book", "book"],
  ["a lesson", "garden", "garden-2"],
])(
  "%s that a teacher has published leaves the Community Library only after a question",
  async (_, published, edited) => {
    const { db } = kivora.service;
    const author_id = DEMO.teacher;
    const prompt_id = demoActivityId(edited);
    db.change("activity", { prompt_id, author_id });
    const approved = { prompt_id: demoActivityId(published), submission_status: "approved" };
    db.change("activity", { ...approved, author_id });
    await openAccount({ personId: author_id, authToken: kivora.as(author_id).token });
    alerts.length = 0;
    // The answer is queued beforehand, because editOwnCopy is awaited and nobody could reply in
    // between.
    answers.push("cancel");
    expect(await editOwnCopy(await getActivityById(prompt_id))).toBeUndefined();
    expect(alerts).toEqual([expect.stringContaining("Edit Community Library Activity?")]);
  },
);
