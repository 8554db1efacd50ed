/*
 * Checks that dates take the form of the current language. `./dates` is imported inside the tests,
 * so that the first can set en-GB before that module's autorun first runs.
 */
import { autorun } from "mobx";
import { expect, test } from "vitest";
import { dateLanguage } from "./date_language";

test("dates follow a language that was known before they came", async () => {
  dateLanguage.set("en-GB");
  const { dayjs } = await import("./dates");
  await expect.poll(() => dayjs("2024-03-05").format("L")).toBe("05/03/2024");
});

test("what shows a date is drawn again when its form changes", async () => {
  const { dayjs } = await import("./dates");
  let shown = "";
  const stop = autorun(() => (shown = dayjs("2024-03-05").format("L")));
  dateLanguage.set("en-US");
  await expect.poll(() => shown).toBe("03/05/2024");
  stop();
});
