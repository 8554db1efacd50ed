/*
 * Runs the real settings model against the test service to check that a school's later choice
 * leaves alone what a class has set for itself. Only the typed confirmation is replaced, by a mock
 * that answers at once and records the messages it was asked with.
 */
import { beforeAll, expect, test, vi } from "vitest";
import { classSettings } from "../../../service/people/class_settings";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { SCHOOL_CHOICES } from "./class_choices";

const askForText = vi.fn<(question: { message: string }) => Promise<string>>(
  async () => "UPDATE ALL CLASSES",
);
vi.mock("../../design/dialogs/ask_for_text", () => ({
  // Wrapped in a function because `vi.mock` is hoisted above the constant: `askForText` is read
  // only when somebody calls it.
  askForText: (question: never) => askForText(question),
}));

const { kivora } = await startTestConsole(["/"]);
const { openAccount } = await import("../../core/account/open_account");
const { SchoolSettings } = await import("./school_settings");
const { db } = kivora.service;

beforeAll(() => openAccount({ personId: DEMO.schoolAdmin, authToken: kivora.as(DEMO.schoolAdmin).token }));

test("teachers keep what they have chosen when their school makes another choice", async () => {
  const settings = new SchoolSettings({} as OpenDialog<unknown>, DEMO.school);
  const save = async (key: string) => {
    settings.open("schoolwide_settings");
    settings.choose(
      SCHOOL_CHOICES.find((choice) => choice.key === key)!,
      "false",
    );
    await settings.saveChoices();
    expect(settings.page).toBe("org_info");
  };
  const ofClass = () =>
    classSettings(db.column("SELECT settings FROM class WHERE class_id = @id", { id: DEMO.room12 })[0]!);
  await save("student_likes_enabled");
  // Stands for a teacher who turns likes on again after the school has turned them off.
  db.change("class", { class_id: DEMO.room12, settings: { student_likes_enabled: true } });
  await save("student_comments_enabled");
  expect(ofClass()).toMatchObject({ student_likes_enabled: true, student_comments_enabled: false });
  await save("approved_items_visible_to_class");
  const warnings = askForText.mock.calls.map(([{ message }]) =>
    message.includes("sign out all student devices"),
  );
  // Of the three saves, only the last changes a choice that signs devices out, so only its message
  // says so.
  expect(warnings).toEqual([false, false, true]);
});
