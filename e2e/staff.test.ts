import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

test("staff see how Kivora fares, and mark a district", async ({ kivora }) => {
  const page = await openAs(kivora, "staff", "/admin/dashboard/stats2");
  await page.getByRole("article").filter({ hasText: "28d Active Users" }).waitFor();
  await expectAccessible(page);
  await page.getByRole("link", { name: "Districts", exact: true }).click();
  await page.getByRole("checkbox", { name: "High value: Willowbrook District" }).check();
  await page.getByRole("checkbox", { name: "High Value Only" }).check();
  await page.waitForURL(/highValue=true/);
  await page.getByRole("link", { name: "Willowbrook District" }).waitFor();
  await expectAccessible(page);
  await page.goBack();
  await expect.poll(() => page.getByRole("checkbox", { name: "High Value Only" }).isChecked()).toBe(false);
});
