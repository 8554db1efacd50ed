/*
 * Plays two edits of the same skill against a test service and checks what is stored after each
 * answer to the conflict. The helper saveAfter sets up the same clash each time, so the two
 * answers can be compared from equal beginnings.
 */
import { expect, test } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";
import type { SkillRecord } from "../../core/records/skill";
import type { OpenDialog } from "../../design/dialogs/open_dialog";

const { kivora, answers } = await startTestConsole();
/**
 * Imported here and not at the top, since static imports would be evaluated before
 * startTestConsole has run.
 */
const { openAccount } = await import("../../core/account/open_account");
const { Skills } = await import("./skills");
const { db } = kivora.service;
const dialog = { close() {} } as unknown as OpenDialog<SkillRecord>;

test("of two administrators who describe a skill, the later one reads what the other has written", async () => {
  const admin = kivora.as(DEMO.schoolAdmin);
  await openAccount({ personId: DEMO.schoolAdmin, authToken: admin.token });
  const school = { org_id: DEMO.school };
  const words = { code: "S.1", name: "Sums", description: "Adds." };
  const { response: skill } = await admin.post<SkillRecord>("/api/skills/create_skill", {
    ...school,
    ...words,
  });
  const { skill_id } = skill;
  const stored = () => db.get("SELECT name, description FROM skill WHERE skill_id = @skill_id", { skill_id });
  // The order makes the clash: the row is reset, the model starts from Sums and Adds., and then
  // the other write stores Sum and Takes away. behind its back. The answer is queued before save,
  // which waits for it.
  const saveAfter = async (answer: string) => {
    await admin.post("/api/skills/update_skill", { skill_id, ...words });
    const model = new Skills(dialog, { startPage: "editSkill", skill: { ...skill } });
    await admin.post("/api/skills/update_skill", { skill_id, name: "Sum", description: "Takes away." });
    model.input.change({ description: "Adds up." });
    answers.push(answer);
    await model.save();
    return model;
  };
  await saveAfter("mine");
  // The name was not touched in this dialog, so the colleague's Sum survives while the description
  // is overwritten.
  expect(stored()).toEqual({ name: "Sum", description: "Adds up." });
  // They see it before it is saved, and go on from there.
  const { input, save } = await saveAfter("theirs");
  expect([input.edited.description, stored()]).toEqual([
    "Takes away.",
    { name: "Sum", description: "Takes away." },
  ]);
  input.change({ description: `${input.edited.description} Adds up.` });
  // Works detached from its model because save is an arrow function held in a field.
  await save();
  expect(stored()).toEqual({ name: "Sum", description: "Takes away. Adds up." });
});
