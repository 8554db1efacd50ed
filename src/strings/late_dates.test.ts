import { expect, test } from "vitest";
import { dateLanguage } from "./date_language";

test("dates follow a language that was known before they came", async () => {
  dateLanguage.set("en-GB");
  const { dayjs } = await import("./dates");
  await expect.poll(() => dayjs("2024-03-05").format("L")).toBe("05/03/2024");
});
