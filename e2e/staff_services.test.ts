import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

test("staff look at blogs, and at how many confirm their address", async ({ kivora }) => {
  const page = await openAs(kivora, "staff", "/admin/blogs_dashboard");
  await page.getByRole("row").nth(1).getByText("Room 12’s Garden Blog").click();
  const info = page.getByRole("dialog", { name: "Blog Info" });
  await info.getByText("None").waitFor();
  await expectAccessible(page);
  await info.getByRole("button", { name: "Exit" }).click();

  await page.getByRole("link", { name: "Acct. Verify Stats" }).click();
  await page
    .getByRole("figure", { name: "Account Verification Data" })
    .getByText("100%", { exact: true })
    .waitFor();
  await expectAccessible(page);
});

test("an admin manager makes a teacher one of the staff", async ({ kivora }) => {
  const page = await openAs(kivora, "staffmanager", "/admin/admins_config");
  const box = page.getByRole("textbox", { name: "name@kivora.test" });
  await box.fill("nobody");
  await page.keyboard.press("Enter");
  await page.getByText("No results were found for prefix nobody").waitFor();
  await page.getByRole("textbox", { name: "name@kivora.test" }).fill("teacher@kivora.test");
  await page.keyboard.press("Enter");
  await expectAccessible(page);
  await page.getByRole("link", { name: "teacher@kivora.test" }).click();
  await page.getByText("You should not enable admin for users").waitFor();
  await page.getByRole("checkbox", { name: "Admin", exact: true }).check();
  await page.getByRole("button", { name: "Save" }).click();
  await page.getByText("teacher@kivora.test is admin").waitFor();
  await expectAccessible(page);

  // Who doesn't decide about it only looks.
  const colleague = await openAs(kivora, "teacher", "/admin/admins_config/staff%40kivora.test");
  await colleague.getByText("You cannot edit users as you are not an admin manager").waitFor();
  await expect(colleague.getByRole("button", { name: "Save" }).isDisabled()).resolves.toBe(true);
});
