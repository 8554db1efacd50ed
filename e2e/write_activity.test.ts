import { DEMO } from "../service/school/demo";
import { expect, test, type Kivora } from "./kivora";
import { draw, pressDone, pressNext } from "./post_page";
import { openAs } from "./sign_in";

const storedActivity = ({ service }: Kivora, name: string) =>
  service.db.get<Record<string, unknown>>("SELECT * FROM activity WHERE name = @name", { name });

test("a teacher writes an activity with a template, and finds it in the library", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", "/activities/library/create/class");
  await page.getByLabel("Activity Name").fill("How does a bean grow?");
  await page.getByLabel("Student Instructions").fill("Draw it on day 1, day 5 and day 12.");
  await page.getByRole("button", { name: "Add template for student responses" }).click();
  await page.screenshot({ path: "/tmp/activities-c/choose.png" });
  await page.getByTestId(":choose-type-canvas").click();
  await draw(page);
  await pressDone(page);
  await page.waitForTimeout(3000);
  await page.screenshot({ path: "/tmp/activities-c/next.png" });
  await page.getByText("Template Attached").waitFor();
  await page.screenshot({ path: "/tmp/activities-c/create.png", fullPage: true });
  await page.setViewportSize({ width: 375, height: 800 });
  await page.screenshot({ path: "/tmp/activities-c/create_phone.png", fullPage: true });
  await page.getByRole("button", { name: "Save", exact: true }).click();
  await page.waitForURL(/activities\/library\?/);
  await page.waitForTimeout(1000);
  await page.screenshot({ path: "/tmp/activities-c/after.png" });
  expect(storedActivity(kivora, "How does a bean grow?")).toMatchObject({
    text: "Draw it on day 1, day 5 and day 12.",
    template_item_id: expect.any(String),
    class_id: null,
  });
});
