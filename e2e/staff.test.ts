/*
 * Drives the admin pages in a browser, three times as staff and once as support, to mark
 * districts, rescue a locked-out teacher, look up accounts and keep notes on a school. Each test
 * takes the kivora fixture, opens a page with openAs and finds elements by role and visible name,
 * so a changed label breaks a step. The pages update some time after a click, so steps are tied
 * together by waitFor, waitForURL and expect.poll. The accessibility checks mostly follow such a
 * wait, so that they look at a page that has settled.
 */
import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { findAccount, openAs, signIn } from "./sign_in";

test("staff see how Kivora fares, and mark a district", async ({ kivora }) => {
  const page = await openAs(kivora, "staff", "/admin/dashboard/stats2");
  await page.getByRole("article").filter({ hasText: "28d Active Users" }).waitFor();
  await expectAccessible(page);
  await page.getByRole("link", { name: "Districts", exact: true }).click();
  // Marked before the filter goes on, because the filtered list is then expected to hold this
  // district.
  await page.getByRole("checkbox", { name: "High value: Willowbrook District" }).check();
  await page.getByRole("checkbox", { name: "High Value Only" }).check();
  await page.waitForURL(/highValue=true/);
  await page.getByRole("link", { name: "Willowbrook District" }).waitFor();
  await expectAccessible(page);
  // The filter lives in the address as highValue=true, so one step back has to clear the box.
  // isChecked reads once without waiting, hence the poll.
  await page.goBack();
  await expect.poll(() => page.getByRole("checkbox", { name: "High Value Only" }).isChecked()).toBe(false);
});

test("support finds a locked-out teacher and lets them in again", async ({ kivora }) => {
  const page = await openAs(kivora, "support", "/admin/home");
  await page.getByRole("textbox", { name: "Person ID, Email, or Name" }).fill("lindqvist");
  await expectAccessible(page);
  await page.keyboard.press("Enter");
  await page.getByRole("link", { name: "coteacher@kivora.test" }).click();
  await page.getByTestId(":user-record").getByText("_dy_email_undeliverable").waitFor();
  await expectAccessible(page);

  await page.getByRole("button", { name: "Email Utils" }).click();
  await page.getByRole("button", { name: "Change Email" }).click();
  await page.getByRole("textbox", { name: "Your answer" }).fill("jonas@school.test");
  await page.keyboard.press("Enter");
  // The way back to the names stays.
  await page.waitForURL(/user\/jonas%40school\.test\?from=lindqvist/);
  await page.getByTestId(":user-record").getByText("jonas@school.test").waitFor();

  // Looked up by the new address, and not before the record has shown it, so the change is stored
  // by then. The sign-in gets a page of its own from kivora.open(), while `page` still belongs to
  // support.
  const account = findAccount(kivora, "jonas@school.test");
  await signIn(await kivora.open(), account);

  await page.getByRole("link", { name: "class.room-12" }).click();
  await page.getByRole("heading", { name: "CONVERSATION LIST" }).waitFor();
  await expectAccessible(page);
});

test("staff look up whatever was typed, and put an account right", async ({ kivora }) => {
  const page = await openAs(kivora, "staff", "/admin/dashboard/stats2");
  // Needs a page that shows this box, which is why the failed lookup is followed by goBack.
  const lookUp = async (typed: string) => {
    await page.getByRole("textbox", { name: "email or userid" }).fill(typed);
    await page.keyboard.press("Enter");
  };
  // Percent sign, space and slash have a meaning in a URL or need escaping there. The message has
  // to quote them just as they were typed.
  await lookUp("50% a/b");
  await page.getByText('Kivora knows no account by "50% a/b".').waitFor();
  await page.goBack();
  await lookUp("teacher@kivora.test");
  const record = page.getByTestId(":user-record");
  await record.getByRole("link", { name: "org.willowbrook-primary" }).waitFor();
  await expectAccessible(page);

  const told: string[] = [];
  // Registered before the click, since Playwright dismisses dialogs nobody listens for. The "7"
  // answers a prompt and has no effect on a plain alert, so one handler serves both kinds.
  page.on("dialog", async (dialog) => {
    await dialog.accept("7");
    told.push(dialog.message());
  });
  await page.getByRole("button", { name: "Set max active classes" }).click();
  await expect.poll(() => told).toContain("max_active_classes updated");
  // After a reload the value can't come from what the page still remembered.
  await page.reload();
  await record.getByText("_dy_max_active_classes").waitFor();
  await page.getByRole("button", { name: "Get Password Reset Link" }).click();
  await page.getByRole("alertdialog").getByText("/#/change_password/").waitFor();
});

test("staff keep a note about a school, and filter what people answered", async ({ kivora }) => {
  const page = await openAs(kivora, "staff", "/admin/schools_dashboard?searchTerm=willowbrook");
  const row = page.getByRole("row", { name: "Willowbrook Primary" });
  await row.getByRole("button", { name: "Notes" }).click();
  await page.getByRole("textbox", { name: "Internal Notes" }).fill("Moves to a new building in May");
  await page.getByRole("button", { name: "Save" }).click();
  await row.getByText("Moves to a new building in May").waitFor();
  // Waits for the message to go, so the check below sees the page without it.
  await page.getByText("Notes Saved!").waitFor({ state: "detached" });
  await expectAccessible(page);

  await row.getByRole("link", { name: "Willowbrook Primary" }).click();
  await page.getByRole("button", { name: "Internal Notes" }).click();
  await page.getByRole("textbox", { name: "Internal Notes" }).getByText("May").waitFor();
  await page.getByRole("button", { name: "Exit" }).click();
  await page.goBack();

  await page.getByRole("link", { name: "Surveys", exact: true }).click();
  await page.getByRole("combobox", { name: "Filter" }).selectOption("28d All P");
  // The filter's name contains "++parent". Each plus has to travel as %2B, because a bare one in a
  // query is read as a space.
  await page.waitForURL(/filterName=%2B%2Bparent/);
  await expect.poll(() => page.locator("tbody tr").count()).toBe(2);
  await expectAccessible(page);
});
