/*
 * Checks that saving editorial settings merges with what another editor saved meanwhile. Two
 * settings objects are loaded from one lesson, changed and saved in turn, and a third shows what
 * was stored.
 */
import { expect, test, vi } from "vitest";
import { demoActivityId } from "../../../service/activities/demo";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";

const { kivora } = await startTestConsole();
const { openAccount } = await import("../../core/account/open_account");
const { getActivityById } = await import("../../console/data/activities");
const { EditorialSettings } = await import("./editorial_settings");

test("two editors who have opened the same lesson keep what each has changed", async () => {
  await openAccount({ personId: DEMO.staff, authToken: kivora.as(DEMO.staff).token });
  const lesson = await getActivityById(demoActivityId("garden"));
  const close = vi.fn<() => void>();
  const open = async () => {
    // The cast lets an object with nothing but close stand in for the dialog.
    const settings = new EditorialSettings({ close } as never, lesson);
    await settings.loaded.ensure();
    return settings;
  };
  // Both must have loaded before either saves, or the second would already begin with the first
  // one's changes.
  const [one, other] = [await open(), await open()];
  const [first, ...others] = one.edited.contained_prompt_ids!;
  const grades = one.edited.grade_levels!;

  one.change({ contained_prompt_ids: [...others, first!], grade_levels: [...grades, "5"] });
  await one.save();
  // This list lacks the "5" just saved, yet both grades must be there in the end.
  other.change({ search_keywords: "roots", grade_levels: [...grades, "7"], teacher_notes: "" });
  await other.save();
  expect(close).toHaveBeenCalledTimes(2);

  expect((await open()).edited).toMatchObject({
    contained_prompt_ids: [...others, first],
    grade_levels: [...grades, "5", "7"],
    search_keywords: "roots",
    teacher_notes: "",
  });
});
