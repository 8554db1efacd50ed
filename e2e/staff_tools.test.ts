/*
 * Works three staff tools through the page as somebody signed in as staff: taking a child out of a
 * family's account, changing the settings of a school's classes in bulk, and filling a class with
 * responses. The result is then looked for where it matters: in the page itself, in the service's
 * database, or on a teacher's page. Wrong input comes before right input in all three, so a tool
 * also has to recover from a refusal without being opened again.
 */
import { DEMO } from "../service/people/demo";
import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

test("staff put a family's account right, and lose nothing with a look at another tool", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "staff", "/admin/user_support_tools");
  const tools = page.getByRole("navigation", { name: "Support tools" });
  await page.getByLabel("Parent Email", { exact: true }).fill("family2@kivora.test");
  await page.keyboard.press("Enter");
  const childId = page.getByLabel("Paste ID of child you want to remove here");
  await childId.fill("person.felix");
  await expectAccessible(page);

  // Nothing is filled in again after this detour: remove() below works with the email and the
  // child's ID that were typed before it.
  await tools.getByRole("button", { name: "View/Fix Org Import Status" }).click();
  await page.getByText("No Orgs Stuck!!!").waitFor();
  await tools.getByRole("button", { name: "Remove Child from Parent" }).click();

  // The two buttons differ in their capitals alone: the first asks, the second confirms. Without
  // exact, names match regardless of case, so either locator would find both buttons as soon as
  // both are on show.
  const remove = async () => {
    await page.getByRole("button", { name: "Remove Child", exact: true }).click();
    await page.getByRole("button", { name: "remove child", exact: true }).click();
  };
  await remove();
  await page.getByText("This child isn't in the family's account.").waitFor();
  await page.getByRole("button", { name: "OK", exact: true }).click();
  await childId.fill("person.obi");
  await remove();
  await page.getByText("Class: Room 3").waitFor({ state: "detached" });
});

test("all classes of a school change together, once somebody has typed that they mean it", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "staff", "/admin/districts_dashboard");
  await page.getByRole("link", { name: "Support Tools" }).click();
  await page.getByRole("button", { name: "Bulk Edit Class Settings" }).click();
  const tool = page.getByRole("region", { name: "Bulk Edit Class Settings" });
  await tool.getByLabel("Org Id").fill(DEMO.school);
  await tool.getByLabel("Student Likes").selectOption("Disabled");
  await expectAccessible(page);
  await tool.getByRole("button", { name: "Bulk Edit Settings" }).click();
  const confirm = page.getByRole("textbox", { name: "UPDATE ALL CLASSES" });
  // Small letters must not count, so Enter stays disabled. The next fill replaces this text rather
  // than adding to it.
  await confirm.fill("update all classes");
  await expect.poll(() => page.getByRole("button", { name: "Enter" }).isDisabled()).toBe(true);
  await confirm.fill("UPDATE ALL CLASSES");
  await page.keyboard.press("Enter");
  await page.waitForURL(/districts_dashboard/);
  // json_extract gives 1 for a JSON true, so this counts the school's classes that still allow
  // likes.
  const open = kivora.service.db.count(
    "SELECT count(*) FROM class WHERE org_id = @school AND json_extract(settings, '$.student_likes_enabled') = 1",
    { school: DEMO.school },
  );
  expect(open).toBe(0);
});

test("staff fill a class with work, and its teacher finds it", async ({ kivora }) => {
  const page = await openAs(kivora, "staff", "/admin/qa_tools");
  await page.getByRole("tab", { name: "Create Prompt Responses" }).click();
  const tool = page.getByRole("region", { name: "Create Prompt Responses" });
  const load = tool.getByRole("button", { name: "Get Students" });
  await load.click();
  await page.getByText("Must provide class ID and prompt ID").waitFor();
  await page.getByRole("button", { name: "OK", exact: true }).click();
  await tool.getByLabel("Class ID").fill(DEMO.room12);
  await tool.getByLabel("Prompt ID").fill("prompt.demo-snails");
  await expectAccessible(page);
  await load.click();
  await tool.getByLabel("Choose individual students").check();
  await tool.getByLabel("person.felix").check();
  await expectAccessible(page);
  await tool.getByRole("button", { name: "Create Prompt Responses" }).click();
  await load.waitFor();
  // The teacher gets a page of their own, beside that of staff.
  const teacher = await openAs(kivora, "teacher", `/activities/class/${DEMO.room12}`);
  await teacher.getByText("The Snail Race").first().waitFor();
});
