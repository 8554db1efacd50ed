/*
 * Works through the account settings in a real browser, and checks the outcome on the page as well
 * as in the service's database and outbox. A test opens the settings as one demo account and acts
 * inside their dialog, while alerts and password prompts are looked up on the whole page. Where
 * the page shows that a change has arrived, the database is read once; where nothing on the page
 * tells, it is polled.
 */
import type { Page } from "playwright-core";
import { appCode, currentStep } from "../service/accounts/totp";
import { DEMO, DEMO_PASSWORD } from "../service/people/demo";
import { personRow } from "../service/people/rows";
import { expectAccessible } from "./accessibility";
import { expect, test, type Kivora } from "./kivora";
import { openAs, waitForSignInPage } from "./sign_in";

/**
 * The first dialog counts as the settings even when another one is open as well. A locator looks
 * its element up at each use, so it also holds after a reload.
 */
const settings = (page: Page) => page.getByRole("dialog").first();
/**
 * A string fits any button whose name contains it, in either case, and two that fit make the click
 * fail. A pattern such as /^Email/ narrows it down.
 */
const press = (page: Page, name: string | RegExp) => settings(page).getByRole("button", { name }).click();
const back = (page: Page) => press(page, "Back");
const closeAlert = (page: Page) => page.getByTestId(":alert-confirm-button").click();

async function openSettings(kivora: Kivora, email: string): Promise<Page> {
  const page = await openAs(kivora, email, "/account_settings");
  // Callers may act at once, because the dialog has its content by now.
  await settings(page).getByText("Profile", { exact: true }).waitFor();
  return page;
}

/**
 * The default fits as long as a test hasn't changed the password; after that the new one must be
 * passed.
 */
async function enterPassword(page: Page, password = DEMO_PASSWORD): Promise<void> {
  await page.getByPlaceholder("Your Password").fill(password);
  await page.getByRole("button", { name: "Enter", exact: true }).click();
}

test("a teacher changes their settings, which arrive once the line is back", async ({ kivora }) => {
  const page = await openSettings(kivora, "newteacher");
  await expectAccessible(page, "dialog");
  const name = settings(page).getByLabel("First Name:");
  await name.fill("");
  // With an empty first name the exit is refused, and the dialog stays open for the next steps.
  await press(page, "Exit");
  await page.getByText("Must enter a first name!").waitFor();
  await closeAlert(page);

  await name.fill("Sofie");
  await settings(page).getByLabel("Phone:").fill("555 0100");
  await settings(page).getByLabel("SMS notifications").check();
  await press(page, "School Directory");
  await settings(page).getByLabel("Include my display name in the directory").uncheck();
  await back(page);
  // Offline before the exit, so that the first attempt to save is bound to fail.
  await page.context().setOffline(true);
  await press(page, "Exit");
  await page.getByText("No connection at the moment").waitFor();
  await page.context().setOffline(false);
  // Nobody presses the exit again: the settings save by themselves once the line is back, and
  // close only then. So the row can be read below without polling.
  await settings(page).waitFor({ state: "detached" });

  const person = personRow(kivora.service.db, DEMO.newTeacher)!;
  expect(person).toMatchObject({ first_name: "Sofie", mobile_number: "555 0100" });
  // The column holds JSON as text, so it is parsed before single settings can be compared.
  expect(JSON.parse(person.settings)).toMatchObject({
    sms_notification_enabled: true,
    include_in_school_directory: false,
  });
});

test("the browser's way back leaves the settings and saves them, as their exit does", async ({ kivora }) => {
  const page = await openAs(kivora, "twoschools", `/class/${DEMO.readingClub}`);
  await page.getByTestId(":navSummaryTitle").waitFor();
  // A new hash adds a step to the history without loading the page again, so the way back stays
  // inside the app.
  await page.evaluate((classId) => (location.hash = `/class_notifications/${classId}`), DEMO.readingClub);
  await page.waitForURL("**/class_notifications/**");
  await page.getByTestId(":webapp-nav-summary").click();
  await page.getByTestId(":left-nav-summary").click();
  await page.getByRole("button", { name: "Account Settings", exact: true }).last().click();
  await settings(page).getByLabel("First Name:").fill("Aika");
  await settings(page).getByLabel("Last Name:").fill("");
  // With an empty last name, leaving this way fails as the exit would.
  await page.goBack();
  await page.getByText("The last name is empty.").waitFor();
  await closeAlert(page);
  // What could not be saved still stands there.
  await expect.poll(() => settings(page).getByLabel("First Name:").inputValue()).toBe("Aika");
  await settings(page).getByLabel("Last Name:").fill("Tanaka-Reyes");
  // Now both names are filled, so the same step back saves them and closes every dialog.
  await page.goBack();
  const { db } = kivora.service;
  await expect.poll(() => personRow(db, DEMO.twoSchools)!.last_name).toBe("Tanaka-Reyes");
  await expect.poll(() => page.getByRole("dialog").count()).toBe(0);

  // So does a closed tab.
  await page.goto("/#/account_settings");
  await settings(page).getByLabel("Last Name:").fill("Tanaka");
  // The reload tears the page down while the change is still unsaved. Nothing on the new page
  // tells when it arrives, hence the polling.
  await page.reload();
  await expect.poll(() => personRow(db, DEMO.twoSchools)!.last_name).toBe("Tanaka");
});

test("a photo from the camera becomes the picture of the account, which only the school can delete", async ({
  kivora,
}) => {
  const page = await openSettings(kivora, "coteacher");
  await press(page, "Delete Account");
  await page.getByText("This account needs to be removed from a school dashboard").waitFor();
  await closeAlert(page);

  // Reads the row anew at each call, so that polling sees the change against the value kept in
  // before.
  const photo = () => personRow(kivora.service.db, DEMO.coteacher)!.photo;
  const before = photo();
  await press(page, "Edit profile icon");
  await page.getByRole("menuitem", { name: "Camera" }).click();
  // Nothing can be saved before a photo has been taken.
  await expect.poll(() => page.getByRole("button", { name: "Save Photo" }).isDisabled()).toBe(true);
  await press(page, "Take photo");
  await press(page, "Save Photo");
  await settings(page).getByText("Profile", { exact: true }).waitFor();
  await expect.poll(photo).not.toBe(before);

  await press(page, "Edit profile icon");
  await page.getByRole("menuitem", { name: "Upload" }).click();
  // Waited for before the click and awaited after it; the event could otherwise pass unheard.
  const chooser = page.waitForEvent("filechooser");
  await press(page, "Select from Computer");
  // Name and type both claim a PNG, so only the content gives it away.
  const broken = { name: "me.png", mimeType: "image/png", buffer: Buffer.from("no picture") };
  await (await chooser).setFiles(broken);
  await page.getByText("Please choose another one").waitFor();
});

test("an authenticator app becomes the second step of the sign-in, and no longer is", async ({ kivora }) => {
  const page = await openSettings(kivora, "newteacher");
  await press(page, "Multi-Factor Authentication");
  await expectAccessible(page, "dialog");
  // Listened for before the click that causes the request. The reply carries the secret from which
  // the test works out codes as an app would.
  const reply = page.waitForResponse("**/get_two_factor_qr_code*");
  await settings(page).getByLabel("Authenticator App").click();
  const { secret } = (await (await reply).json()).response as { secret: string };
  await page.getByRole("img", { name: "QR code" }).waitFor();
  // Works by the service's clock, not the test's. With ahead at 1 it gives the code of the next
  // time step.
  const code = (ahead = 0) => appCode(secret, currentStep(kivora.service.now()) + ahead);
  const field = page.getByLabel("Enter your code");
  // Should the right code happen to be 000000, 111111 is sent, so the wrong one never equals the
  // current one.
  await field.fill(code() === "000000" ? "111111" : "000000");
  await page.getByText("The code you entered was invalid.").waitFor();
  await closeAlert(page);
  // As an Arabic keyboard writes it.
  await field.fill(code().replaceAll(/\d/g, (digit) => "٠١٢٣٤٥٦٧٨٩"[Number(digit)]!));
  await page.getByText("Success!").waitFor();
  await back(page);
  await press(page, "Exit");

  await page.goto("/#/login?role=teacher&addAccount");
  await page.getByLabel("Email").fill("newteacher@kivora.test");
  await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
  await page.keyboard.press("Enter");
  // The last one has served already.
  await field.fill(code(1));
  await page.waitForURL("**/#/empty_user");

  await page.goto("/#/account_settings");
  await press(page, "Multi-Factor Authentication");
  // The same choice that switched the app on switches it off again.
  await settings(page).getByLabel("Authenticator App").click();
  // Looks at the whole table, so it turns false only when no account has an app secret left.
  const isOn = () => kivora.service.db.has("SELECT 1 FROM two_factor WHERE app_secret IS NOT NULL");
  await expect.poll(isOn).toBe(false);
});

test("a new password and a new address need the current password", async ({ kivora }) => {
  const page = await openSettings(kivora, "twoschools");
  await press(page, "Password");
  const update = settings(page).getByRole("button", { name: "Update Password" });
  await page.getByLabel("New Password", { exact: true }).fill("beans-on-toast");
  // One letter short of the password above, which keeps the button disabled.
  await page.getByLabel("Confirm New Password").fill("beans-on-toas");
  await expect.poll(() => update.isDisabled()).toBe(true);
  await page.getByLabel("Confirm New Password").fill("beans-on-toast");
  await update.click();
  await enterPassword(page, "wrong");
  await page.getByText("Please enter your current password.").waitFor();
  await closeAlert(page);
  await update.click();
  // The old password still counts here: the wrong entry before has changed nothing.
  await enterPassword(page);

  await press(page, /^Email/);
  await page.getByPlaceholder("Enter New Email").fill("aiko");
  await press(page, "Update Email");
  // From here on the new password is the current one, which also proves that the change took hold.
  await enterPassword(page, "beans-on-toast");
  await page.getByText("Please enter a valid email address.").waitFor();
  await closeAlert(page);
  await page.getByPlaceholder("Enter New Email").fill("aiko@kivora.test");
  await press(page, "Update Email");
  await enterPassword(page, "beans-on-toast");
  await expect.poll(() => personRow(kivora.service.db, DEMO.twoSchools)!.email).toBe("aiko@kivora.test");
  // The notice is looked for under the address that the account has just given up, not under the
  // new one.
  expect(kivora.service.outbox.to("twoschools@kivora.test")!.subject).toContain("was changed");
});

test("a family member confirms their address by a mailed code, and deletes their account by a mailed link", async ({
  kivora,
}) => {
  const page = await openSettings(kivora, "pending");
  await press(page, "Multi-Factor Authentication");
  await settings(page).getByLabel("Email (pending@kivora.test)").click();
  await page.getByText("enter the code we've sent to pe…@kivora.test").waitFor();
  // A new one can only come later.
  expect(await page.getByText("Resend email.").count()).toBe(0);
  // Takes the first six digits in a row from the mail. A mail without them stops the test here, as
  // null can't be taken apart.
  const [code] = /\d{6}/.exec(kivora.service.outbox.to("pending@kivora.test")!.text)!;
  await page.getByLabel("Enter your code").fill(code);
  await page.getByText("Success!").waitFor();
  await back(page);

  await press(page, "Delete Account");
  await page.getByRole("button", { name: "Permanently delete my account" }).click();
  await page.getByText("We've received your request to delete your account.").waitFor();

  // Read only after the page has confirmed the request, since the mail with the code went to the
  // same address.
  const { link } = kivora.service.outbox.to("pending@kivora.test")!;
  await page.goto(link!);
  await page.getByText("pending@kivora.test").waitFor();
  await expectAccessible(page);
  const deletion = page.getByRole("button", { name: "Permanently Delete Account" });
  await deletion.click();
  // The button in the page only opens this dialog, whose button has the same name; hence the
  // search inside it.
  await page.getByRole("alertdialog").getByRole("button", { name: "Permanently Delete Account" }).click();
  await waitForSignInPage(page);
  expect(personRow(kivora.service.db, DEMO.pendingFamily)).toBeUndefined();
  // The same link a second time, now that its account is gone.
  await page.goto(link!);
  await page.getByText("This link has ended.").waitFor();
});

test("support gets to know a teacher's device, on Android too, and the teacher takes a journal home", async ({
  kivora,
}) => {
  const userAgent =
    "Mozilla/5.0 (Linux; Android 14) AppleWebKit/537.36 Chrome/140.0.0.0 Mobile Safari/537.36";
  // Without this permission the page couldn't read the clipboard back further down.
  const page = await openAs(kivora, "teacher", "/", { userAgent, permissions: ["clipboard-read"] });
  await page.getByTestId(":webapp-nav-summary").click();
  await page.getByTestId(":left-nav-summary").click();
  await page.getByRole("button", { name: "Device Information" }).click();
  await page.getByRole("button", { name: "Copy to Clipboard" }).click();
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toContain(userAgent);

  await page.goto("/#/account_settings");
  await press(page, "Download Journal Archives");
  const download = page.waitForEvent("download");
  await settings(page).getByRole("button", { name: "Download Journal" }).first().click();
  expect((await download).suggestedFilename()).toMatch(/\.zip$/);

  // A handler that neither answers nor passes the request on leaves it hanging, so the page never
  // learns that the archive is ready.
  await page.route("**/api/task_info/poll*", () => {});
  await settings(page).getByRole("button", { name: "Download Journal" }).first().click();
  await page.getByRole("button", { name: "Close window" }).and(page.locator(":enabled")).waitFor();
  // Lets the page's own handlers for leaving run, as when somebody closes the tab. The service
  // then has to send the news by mail.
  await page.close({ runBeforeUnload: true });
  const mail = () => kivora.service.outbox.to("teacher@kivora.test")?.text;
  await expect.poll(mail).toContain("The download that you asked for is ready.");

  const beginner = await openAs(kivora, "newteacher", "/account_settings/download_student_data");
  await settings(beginner).getByText("There are no journals to download.").waitFor();
});
