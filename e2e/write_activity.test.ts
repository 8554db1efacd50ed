import { DEMO } from "../service/school/demo";
import { expect, test, type Kivora } from "./kivora";
import { draw, pressDone, unfinishedWork } from "./post_page";
import { openAs } from "./sign_in";

const storedActivity = ({ service }: Kivora, name: string) =>
  service.db.get<Record<string, unknown>>("SELECT * FROM activity WHERE name = @name", { name });

test("a teacher writes an activity with a template, and finds it in the library", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  await page.goto("/#/activities/library/create/class");
  await page.getByLabel("Activity Name").fill("How does a bean grow?");
  await page.getByLabel("Student Instructions").fill("Draw it on day 1, day 5 and day 12.");
  await page.getByRole("button", { name: "Add template for student responses" }).dblclick({ delay: 40 });
  await page.getByTestId(":choose-type-canvas").click();
  await page.getByRole("dialog").getByRole("button", { name: "Exit" }).click();
  await draw(page);
  await page.goBack();
  await page.getByRole("alertdialog").getByRole("button", { name: "Cancel" }).click();
  await pressDone(page);
  await page.getByText("Template Attached").waitFor();
  // Nothing that was typed is lost on a way back by mistake.
  await page.goBack();
  await page.getByText("Delete New Activity?").waitFor();
  await page.getByRole("button", { name: "Cancel" }).click();

  // Nor when the tab is closed.
  await expect.poll(() => unfinishedWork(page, "activities")).toMatch(/"template_item_id":"/);
  await page.close();
  const next = await page.context().newPage();
  await next.goto("/#/activities/library/create/class");
  await next.getByRole("alertdialog").getByRole("button", { name: "Edit" }).click();
  await next.getByText("Template Attached").waitFor();
  await next.getByRole("button", { name: "Save", exact: true }).click();
  await next.waitForURL(/activities\/library\?.*my_library/);
  await expect.poll(() => unfinishedWork(next, "activities")).toBe("[]");
  expect(storedActivity(kivora, "How does a bean grow?")).toMatchObject({
    text: "Draw it on day 1, day 5 and day 12.",
    template_item_id: expect.any(String),
    class_id: null,
    state: "library",
  });
});
