/*
 * Visits several staff pages: blogs, verification figures, admin rights, test mails, scheduled
 * tasks and uploads. Results are checked where they surface, be it the page, the outbox or the
 * link to an uploaded file. The second test also compares two roles on the admin page, one that
 * may change rights and one that may only look.
 */
import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

test("staff look at blogs, and at how many confirm their address", async ({ kivora }) => {
  const page = await openAs(kivora, "staff", "/admin/blogs_dashboard");
  // Row 0 is the header, so this blog has to be the first one listed.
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
  // A search without a match keeps the box usable, so a second one follows from the same page.
  await box.fill("nobody");
  await page.keyboard.press("Enter");
  await page.getByText("No results were found for prefix nobody").waitFor();
  await page.getByRole("textbox", { name: "name@kivora.test" }).fill("teacher@kivora.test");
  await page.keyboard.press("Enter");
  await expectAccessible(page);
  await page.getByRole("link", { name: "teacher@kivora.test" }).click();
  await page.getByText("You should not enable admin for users").waitFor();
  await page.getByRole("checkbox", { name: "Admin", exact: true }).check();
  // The page scrolls it to where the box was just pressed: a second click would count as half of a double click.
  await page.getByRole("button", { name: "Save" }).press("Enter");
  await page.getByText("teacher@kivora.test is admin").waitFor();
  await expectAccessible(page);

  // Who doesn't decide about it only looks.
  const colleague = await openAs(kivora, "teacher", "/admin/admins_config/staff%40kivora.test");
  await colleague.getByText("You cannot edit users as you are not an admin manager").waitFor();
  // The button is there but disabled. Reading it once is enough, because the notice above shows
  // that the page has loaded.
  await expect(colleague.getByRole("button", { name: "Save" }).isDisabled()).resolves.toBe(true);
});

test("staff try a mail and a task of the clock, and upload a picture", async ({ kivora }) => {
  const page = await openAs(kivora, "staff", "/admin/email_tests_dashboard");
  await page.getByRole("tab", { name: "Annual Class Infographic Teacher" }).click();
  const testOnly = page.getByRole("checkbox", { name: "Send Test Emails Only (requires test class id)" });
  await testOnly.check();
  // Space unticks the box, which must raise a warning. It is ticked again afterwards, so the mail
  // goes out as a test.
  await testOnly.press("Space");
  await page.getByText("Careful!").waitFor();
  await page.getByRole("button", { name: "OK" }).click();
  await testOnly.check();
  await expectAccessible(page);
  // The class ID already in the box is used as it stands, and Enter sends the mail.
  await page.getByRole("textbox", { name: "class id:" }).press("Enter");
  await expect.poll(() => kivora.service.outbox.to("staff@kivora.test")?.subject).toBe("The year of Room 12");
  const sent = page.getByText("Test Email Successfully Sent");
  await sent.waitFor();
  // Waits for the message to come and go before moving on to the next page.
  await sent.waitFor({ state: "detached" });

  await page.getByRole("link", { name: "Scheduled Tasks" }).click();
  const result = page.getByRole("textbox", { name: "Result" });
  await page.getByRole("combobox", { name: "Select Type" }).selectOption("unapproved_parents");
  await page.getByRole("button", { name: "Start" }).click();
  await expect.poll(() => result.inputValue()).toContain("Asked the teachers of class.room-12");
  // A lone brace is no complete JSON, so the task must not start.
  await page.getByRole("textbox", { name: "Enter the param json" }).fill("{");
  await page.getByRole("button", { name: "Start" }).click();
  await page.getByText("The parameters are no valid JSON.").waitFor();
  await page.getByRole("button", { name: "OK" }).click();
  // The result of the earlier run has to disappear, or it would look like the outcome of the
  // failed one.
  await expect.poll(() => result.inputValue()).toBe("");
  await expectAccessible(page);

  await page.getByRole("link", { name: "Upload File" }).click();
  const url = page.getByRole("region", { name: "Uploaded file" }).getByRole("link");
  // Returns the link shown once there is one. On a second call the old link is still there, so
  // waitFor passes at once and the returned address may be the earlier one.
  const upload = async () => {
    await page.locator("input[type=file]").setInputFiles("public/images/icons/star_outline.svg");
    await url.waitFor();
    return url.getAttribute("href");
  };
  const first = await upload();
  await upload();
  // The same file uploaded twice must get two addresses. The second return value is ignored for
  // the reason given above, and the poll waits for the link to change.
  await expect.poll(() => url.getAttribute("href")).not.toBe(first);
  await expectAccessible(page);
});
