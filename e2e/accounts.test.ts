/*
 * Follows people through signing in, switching, activating, confirming and recovering accounts, in
 * one or several tabs and on one or several devices. Most tests prepare a state on the service or
 * take a link from its outbox, act in the page as a person would, then check the address reached,
 * the words shown or the rows stored. Many sign-ins go through the form with the enter helper,
 * others through the imported signIn and openAs. Aborted requests stand for a lost connection, and
 * must be let through again before the test can go on.
 */
import type { Page } from "playwright-core";
import { DEMO_ACCOUNTS } from "../service/accounts/demo";
import { newMailedToken } from "../service/accounts/mailed_tokens";
import { mailActivationLink } from "../service/accounts/passwords";
import { setFeatureFlag } from "../service/core/feature_flags";
import { DEMO, DEMO_PASSWORD } from "../service/people/demo";
import { personRow } from "../service/people/rows";
import { hashToken } from "../service/secrets";
import { endSessionsOf } from "../service/sessions";
import { expectAccessible } from "./accessibility";
import { findPost } from "./journal_page";
import { expect, PHONE, test, type Kivora } from "./kivora";
import {
  deviceOf,
  findAccount,
  goBackMeanwhile,
  openAs,
  signIn,
  waitForSignInPage,
  whoIsSignedIn,
} from "./sign_in";

/**
 * By its key: two presses in the same place within half a second count as one. A form takes nothing more before the words
 * about the last try have gone.
 */
async function closeAlert(page: Page): Promise<void> {
  await page.getByTestId(":alert-confirm-button").press("Enter");
  await page.getByRole("alertdialog").waitFor({ state: "detached" });
}
/**
 * Searches the whole page, dialogs included. A string fits any name that contains it, so patterns
 * such as /^Sign Up$/ keep out buttons with longer names.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole("button", { name }).click();

/**
 * Counts on the service's side, which tells whether a sign-out has really arrived there and not
 * only in the page.
 */
const sessionsOf = ({ service }: Kivora, personId: string) =>
  service.db.count("SELECT count(*) FROM session WHERE person_id = @personId", { personId });

/**
 * Expects the form of a role to be open already. It doesn't wait for the outcome, as that differs:
 * callers wait for an address or for words.
 */
async function enter(page: Page, email: string, password = DEMO_PASSWORD): Promise<void> {
  await page.getByRole("alertdialog").waitFor({ state: "detached" });
  await page.getByLabel("Email").fill(email);
  await page.getByLabel("Password", { exact: true }).fill(password);
  await page.keyboard.press("Enter");
}

/** Takes an account off the list. */
async function remove(page: Page, name: string): Promise<void> {
  const row = page.getByRole("listitem").filter({ hasText: name });
  await row.getByRole("button", { name: "More options" }).click();
  await page.getByRole("menuitem", { name: /Remove Account/ }).click();
  // Tells only that the list has let go of the account. Whether the service knows is for the
  // caller to check.
  await row.waitFor({ state: "detached" });
}

test("several people share a device, and go on where they wanted to", async ({ kivora }) => {
  const page = await kivora.open();
  await signIn(page, findAccount(kivora, "teacher@kivora.test"));
  await page.goto("/#/switch_account");
  await page.getByTestId(":add-account").click();
  await page.getByTestId(":login-family-role").click();
  await enter(page, "family@kivora.test");
  await page.waitForURL("**/#/family/feed");
  // Nothing is left to add where the way back leads.
  await page.goBack();
  await page.waitForURL("**/#/family/feed");
  await signIn(page, findAccount(kivora, "coteacher@kivora.test"));
  // Families have no such page, so the address leads to the accounts.
  await page.goto("/#/family/journals");
  await page.getByText("You don't have access to that information.").waitFor();
  await page.getByText("Rosa Marchetti").waitFor();
  await expectAccessible(page);
  // Choosing an account that may see the page leads on to the address that was refused before, not
  // to that account's start page.
  await press(page, /^Rosa Marchetti/);
  await page.waitForURL("**/#/family/journals**");
  await expect.poll(() => whoIsSignedIn(page)).toBe("Rosa Marchetti");

  await page.goto("/#/switch_account");
  // Compared with later counts, so the test needn't know how many sessions the account had at the
  // start.
  const before = sessionsOf(kivora, DEMO.coteacher);
  // The device forgets it at once, whenever the service hears of that.
  await page.route("**/api/**", (route) => route.abort());
  await remove(page, "Jonas Lindqvist");
  // Read once, without polling: while requests are aborted, the number can't have gone down.
  expect(sessionsOf(kivora, DEMO.coteacher)).toBe(before);
  await page.unrouteAll();
  // Nobody asks again in the page. The sign-out that failed is sent later by itself, hence the
  // polling.
  await expect.poll(() => sessionsOf(kivora, DEMO.coteacher)).toBe(before - 1);
  await remove(page, "Rosa Marchetti");
  // With the other two removed, the first account is still signed in and opens its class without a
  // password.
  await press(page, /^Priya Raghunathan/);
  await page.waitForURL(`**/#/class/${DEMO.room12}`);
});

test("whoever signs out in one tab has left the others, and finds their words again", async ({ kivora }) => {
  const first = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  const post = (page: Page) => findPost(page, "Our first rule");
  // Tabs of one context share cookies and storage, as in one browser. Two tabs belong to the
  // teacher, the third goes to a family member.
  const [second, familys] = [await first.context().newPage(), await first.context().newPage()];
  await second.goto(`/#/class/${DEMO.room12}`);
  await post(second).getByRole("button", { name: "Add Comment" }).click();
  // Typed but never sent, so only the browser can bring these words back at the end.
  await post(second).getByRole("textbox").fill("Who drew the sun?");
  await signIn(familys, findAccount(kivora, "family@kivora.test"));
  // Signing in somebody else in the third tab must leave the teacher's tab as it was.
  await post(second).waitFor();

  await first.goto("/#/logout");
  // Nothing is pressed or reloaded in the second tab: it hears of the sign-out from the first one
  // and clears the screen.
  await post(second).waitFor({ state: "detached" });
  await waitForSignInPage(second);
  expect(await whoIsSignedIn(familys)).toBe("Rosa Marchetti");

  await signIn(second, findAccount(kivora, "teacher@kivora.test"));
  await second.goto(`/#/class/${DEMO.room12}`);
  await expect.poll(() => post(second).getByRole("textbox").inputValue()).toBe("Who drew the sun?");
});

test("an account with several roles asks for one of them", async ({ kivora }) => {
  const { db } = kivora.service;
  // Makes the co-teacher a parent as well, before signing in, so that one account has two roles.
  db.put("family", { parent_id: DEMO.coteacher, child_id: "person.felix", approved: true, create_date: 0 });
  const page = await kivora.open("/", PHONE);
  await page.goto("/#/login?role=teacher");
  await enter(page, "coteacher@kivora.test");
  // The role in the address decides where the first sign-in leads, though the account could also
  // go to the family's pages.
  await page.waitForURL("**/#/class/**");
  await page.goto("/#/switch_account");
  await press(page, /^Jonas Lindqvist/);
  await press(page, "Switch to Family");
  await page.waitForURL("**/#/family/feed");
  // Takes the second role away again, which leaves the account as the test found it.
  db.run("DELETE FROM family WHERE parent_id = @id", { id: DEMO.coteacher });
});

test("a session that is ended on one device ends on the other", async ({ kivora }) => {
  const [here, there] = [await kivora.open(), await kivora.open()];
  // The device called here signs in last, so the other one is the newer of the sessions that
  // aren't its own.
  for (const page of [there, here]) await signIn(page, findAccount(kivora, "newteacher@kivora.test"));
  await here.goto("/#/account_settings/account_activity");
  const dialog = here.getByRole("dialog").first();
  await dialog.getByRole("button", { name: "Show More Details" }).click();
  await dialog.getByText("This Device").waitFor();
  await expectAccessible(here, "dialog");
  // The newest that isn't this one.
  await dialog.getByRole("button", { name: "More options" }).first().click();
  // Read before the press that ends one session, so exactly one fewer is expected after it.
  const before = sessionsOf(kivora, DEMO.newTeacher);
  await here.getByTestId(":delete-acct-session").click();
  await expect.poll(() => sessionsOf(kivora, DEMO.newTeacher)).toBe(before - 1);

  // The first attempt fails on purpose. The dialog must stay as it was, so that the second one can
  // be made from the same place.
  await here.route("**/api/sessions/delete_others*", (route) => route.abort());
  await dialog.getByTestId(":delete-other-sessions").click();
  await here.getByText("No Internet Connection").waitFor();
  await closeAlert(here);
  await dialog.getByText("This Device").waitFor();
  await here.unroute("**/api/sessions/delete_others*");
  await dialog.getByTestId(":delete-other-sessions").click();
  await here.getByText("Signed Out of All Other Devices").waitFor();
  await dialog.getByText("Account Settings").waitFor();
  // Only the session of this device is left, however many there were before.
  expect(sessionsOf(kivora, DEMO.newTeacher)).toBe(1);

  // The other device learns of its end at the latest when it loads the page again.
  await there.reload();
  await waitForSignInPage(there);
});

test("who goes on after the end of their session hears of it once, and comes back", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", "/");
  // Lets the first screen load in full view before the sessions end, so that the refusal comes
  // with the next step and not with this one.
  await page.getByRole("article").first().waitFor();
  // Ends them on the service alone; the page still believes that it is signed in.
  endSessionsOf(kivora.service, DEMO.teacher);
  await page.goto(`/#/class/${DEMO.readingClub}`);
  await page.getByText("Your settings have changed and require you to sign back in.").waitFor();
  // Everything that the screen asked for has failed, and none of it says so as well.
  await page.waitForLoadState("networkidle");
  expect(await page.getByRole("alertdialog").count()).toBe(0);
  await page.getByTestId(":login-teacher-role").click();
  await enter(page, "teacher@kivora.test");
  // The class that was asked for after the end of the session opens now, without being asked for
  // again.
  await page.waitForURL(`**/#/class/${DEMO.readingClub}**`);
});

test("who forgot their password types their address once, and gets a link, which works once", async ({
  kivora,
}) => {
  const page = await kivora.open("/#/login?role=teacher", PHONE);
  await page.getByTestId(":forgot-password-button").click();
  // Pressed with an empty field first, as no address has been typed on the sign-in form yet.
  await press(page, "Send Password Reset Email");
  await page.getByText("An email address is required to reset your password.").waitFor();
  await expectAccessible(page);
  await page.goBack();
  await page.getByLabel("Email").fill("twoschools@kivora.test");
  // Takes the typed address along, so the next press sends the mail without another entry.
  await page.getByTestId(":forgot-password-button").click();
  await press(page, "Send Password Reset Email");
  await page.getByText("Password reset email sent.").waitFor();
  await closeAlert(page);
  await page.getByTestId(":login-teacher-role").click();
  // The address has also come back to the sign-in form.
  await expect.poll(() => page.getByLabel("Email").inputValue()).toBe("twoschools@kivora.test");

  const { link } = kivora.service.outbox.to("twoschools@kivora.test")!;
  const opened = await page.context().newPage();
  await opened.goto(link!);
  // Five characters are too few; the alert must go before the next try.
  await opened.getByLabel("New password").fill("short");
  await opened.keyboard.press("Enter");
  await closeAlert(opened);
  await opened.getByLabel("New password").fill("beans-on-toast");
  await opened.keyboard.press("Enter");
  await opened.getByText("Password changed. Please sign in.").waitFor();
  await opened.getByTestId(":login-teacher-role").click();
  // The form may know the address, but it mustn't stand in the page's own address.
  expect(opened.url()).not.toContain("twoschools");
  // Only the password is typed, so the sign-in works only if the form has kept the email.
  await opened.getByLabel("Password", { exact: true }).fill("beans-on-toast");
  await opened.keyboard.press("Enter");
  await opened.waitForURL("**/#/class/**");

  // The link has done its work and now leads to a page that says so.
  await opened.goto(link!);
  await opened.getByText("Password link expired").waitFor();
  await opened.getByRole("link", { name: "Request new password" }).click();
  await opened.getByText("Password reset", { exact: true }).waitFor();
  // An ended link gives away no address: the field for a new request starts empty.
  expect(await opened.getByLabel("Email").inputValue()).toBe("");
});

test("people whom a school has added activate their accounts", async ({ kivora }) => {
  const { service } = kivora;
  // Stays set while the consents below are counted, and is put back to IP at the end.
  setFeatureFlag(service, "spoof_country_of_origin", "DE");
  // Without a password hash both accounts are as if nobody had ever chosen a password for them.
  service.db.run("UPDATE person SET password_hash = NULL WHERE person_id IN (@teacher, @admin)", {
    teacher: DEMO.newTeacher,
    admin: DEMO.schoolAdmin,
  });
  const page = await kivora.open(mailActivationLink(service, DEMO.newTeacher));
  // Seven characters, one fewer than the message below asks for.
  await page.getByPlaceholder("Enter new password").fill("1234567");
  await press(page, "Activate account");
  await page.getByText("Please enter a new password of at least 8 characters.").waitFor();
  await page.getByPlaceholder("Enter new password").fill("beans-on-toast");
  await press(page, "Activate account");
  const consents = page.getByRole("dialog").getByRole("checkbox");
  await consents.first().waitFor();
  // The teacher is asked for one consent, the administrator further down for two.
  await expect.poll(() => consents.count()).toBe(1);
  await consents.check();
  await page.getByRole("dialog").getByRole("button").last().click();
  await page.getByText("Your account has been activated").waitFor();
  await page.getByRole("link", { name: "Go to Classes" }).click();
  await page.waitForURL("**/#/empty_user");

  await page.goto(`${mailActivationLink(service, DEMO.schoolAdmin)}/org_admin`);
  await page.getByPlaceholder("Enter new password").fill("beans-on-toast");
  await press(page, "Activate account");
  await consents.first().waitFor();
  await expect.poll(() => consents.count()).toBe(2);
  // Listing the boxes doesn't wait for any to appear, so their number has to be settled by the
  // line before.
  for (const consent of await consents.all()) await consent.check();
  await page.getByRole("dialog").getByRole("button").last().click();
  await page.waitForURL(`**/#/org/${DEMO.school}`);
  setFeatureFlag(service, "spoof_country_of_origin", "IP");
});

test("a teacher confirms their address and adds their school", async ({ kivora }) => {
  const { service } = kivora;
  // Made directly on the service, so the test needs no mail to get at the link.
  const token = newMailedToken(service, "verification", DEMO.newTeacher);
  const page = await kivora.open(`/#/verify_email?verification_token=${token}`, PHONE);
  // An empty search is answered with an alert instead of a list.
  await press(page, "Search");
  await closeAlert(page);
  await page.getByPlaceholder("Full School Name").fill("Beanstalk Academy");
  await page.keyboard.press("Enter");
  await page.getByText("-- No Results Found --").waitFor();
  await press(page, "Add a New School");
  await page.getByLabel("Full School Name").fill("Beanstalk Academy");
  await press(page, "Add School");
  await page.getByText("Country must be selected from dropdown.").waitFor();
  await closeAlert(page);
  await page.getByLabel("City").fill("Portland");
  // The message before asked for a country, but picking a state is enough: the form goes through
  // without the test ever choosing a country.
  await page.getByPlaceholder("State").click();
  await page.getByRole("option", { name: "Oregon" }).click();
  await press(page, "Add School");
  await press(page, "YES");
  await page.getByText("Thank you! Your account is now verified.").waitFor();
  await expectAccessible(page);
  // The way back shows the finished step again, not the form, so the school can't be added twice
  // this way.
  await page.goBack();
  await page.getByText("Thank you! Your account is now verified.").waitFor();
  await press(page, "Go to Kivora");
  // Confirming an address signs nobody in: the way on leads to the sign-in page.
  await waitForSignInPage(page);
  expect(personRow(service.db, DEMO.newTeacher)!.email_verified).toBe(1);

  // Links that have ended say so on their page, and lead on.
  for (const ended of [`verify_email?verification_token=${token}`, "delete_account/ended"]) {
    await page.goto(`/#/${ended}`);
    await page.getByRole("link", { name: "Go to Kivora" }).click();
    await waitForSignInPage(page);
  }
});

test("where nobody is signed in, the link of a mail confirms an address with the next sign-in", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  // Undoes the confirmation of the demo account, so that the change from 0 to 1 can be seen below.
  db.change("person", { person_id: DEMO.family, email_verified: false });
  const token = newMailedToken(kivora.service, "verification", DEMO.family);
  // Somebody else uses this device.
  const page = await openAs(kivora, "student", `/verify_email?verification_token=${token}`, PHONE);
  await page.getByText("Please sign in to verify your account").waitFor();
  await expectAccessible(page);
  // Opening the link while somebody else is signed in changes nothing yet.
  expect(personRow(db, DEMO.family)!.email_verified).toBe(0);
  await press(page, "Sign In");
  await page.getByTestId(":login-family-role").click();
  await enter(page, "family@kivora.test");
  await page.getByText("Thank you! Your account is now verified.").waitFor();
  // The link wasn't opened a second time: its token was kept through the sign-in and used after
  // it.
  expect(personRow(db, DEMO.family)!.email_verified).toBe(1);
  await press(page, "Go to Kivora");
  await page.waitForURL("**/#/family/**");
});

test("a teacher follows the invitation of another one", async ({ kivora }) => {
  const { inviteId, externalId } = DEMO_ACCOUNTS.invite;
  const page = await kivora.open();
  // The visitor is signed in as a family member, and still gets the form for a new teacher.
  await signIn(page, findAccount(kivora, "family@kivora.test"));
  const address = `/#/try_kivora/${inviteId}/${externalId}`;
  await page.goto(address);
  await page.getByText("Jonas invited you to try Kivora!").waitFor();
  await expectAccessible(page);
  // The address comes from the invitation; the test never types it.
  await expect.poll(() => page.getByLabel("Email").inputValue()).toBe("nadia@school.test");
  await page.getByRole("link", { name: "Sign In" }).click();
  await page.waitForURL("**/#/login?role=teacher");
  await page.goBack();
  const [password, confirmation] = [page.getByLabel("Choose Password"), page.getByLabel("Confirm Password")];
  await password.fill("beans-on");
  // Differs from the password above it, which the page says without waiting for the form to be
  // sent.
  await confirmation.fill("beans");
  await page.getByText("The passwords you entered don't match.").waitFor();
  await password.fill("beans-on-toast");
  // A changed password empties its confirmation, so an old one can't match by chance and has to be
  // typed again.
  await expect.poll(() => confirmation.inputValue()).toBe("");
  await confirmation.fill("beans-on-toast");
  await goBackMeanwhile(page, "/api/person/teacher/create", () => press(page, /^Sign Up$/));
  await waitForSignInPage(page);
  await page.goto(address);
  await password.fill("beans-on-toast");
  await confirmation.fill("beans-on-toast");
  // The invitation still works after the attempt that was left halfway, and this time the sign-up
  // is seen through to the end.
  await press(page, /^Sign Up$/);
  await page.waitForURL("**/#/empty_user");
  await expect.poll(() => whoIsSignedIn(page)).toBe("Nadia Petrova");
});

test("whoever takes up an administrator's invitation with another address reads that it isn't theirs", async ({
  kivora,
}) => {
  const { db, now } = kivora.service;
  // The table keeps only the hash of the token. The link further down carries the token itself,
  // the word invited, which the service has to hash to find this row.
  db.put("admin_invite", {
    token_hash: hashToken("invited"),
    org_id: DEMO.school,
    inviter_id: DEMO.schoolAdmin,
    email: "family2@kivora.test",
    expire_date: now() + 3600,
  });
  const page = await openAs(kivora, "teacher", `/org/${DEMO.school}/accept_coadmin_invitation/invited`);
  await page.getByRole("heading", { name: "This invitation is for another address" }).waitFor();
  await page.getByRole("link", { name: "Go to login" }).click();
  // The address that the invitation was written for. After this sign-in the invitation shows by
  // itself, without its link being opened again.
  await enter(page, "family2@kivora.test");
  await page.getByText("has invited you to become an admin").waitFor();
  // Counted rather than waited for, since the name may stand in several places and waiting for a
  // single element would then fail.
  await expect.poll(() => page.getByText("Willowbrook Primary").count()).toBeGreaterThan(0);
});

test("a television is connected, and a mail sends no more", async ({ kivora }) => {
  const page = await kivora.open("/outside/television", deviceOf(kivora, "family"));
  // Found by its size, as the code has no label. Reading the text waits until the element is
  // there.
  const code = (await page.locator("[style*='48px']").textContent())!;
  // The same tab leaves the page with the code, so the code has to outlive that page.
  await page.goto("/#/link_account_code");
  await page.getByPlaceholder("Code").fill("NOCODE");
  await page.keyboard.press("Enter");
  await page.getByText("Sorry the code is invalid.").waitFor();
  await closeAlert(page);
  // Typed in small letters, so the case of the code mustn't matter.
  await page.getByPlaceholder("Code").fill(code.toLowerCase());
  await page.keyboard.press("Enter");
  await page.getByText("Please return to your Apple TV to continue.").waitFor();

  // No mail has ever carried this token, and the page has to say that it failed instead of
  // claiming success.
  await page.goto("/#/unsubscribe/nobody");
  await page.getByText("Unsubscribe: failed").waitFor();
});

test("a teacher applies to become an ambassador, and finds the training", async ({ kivora }) => {
  const page = await kivora.open("/#/ambassadors/apply", PHONE);
  await press(page, "Apply");
  await page.getByText("Please sign in to your Kivora account to apply").waitFor();
  // After signing in, the application goes on where it stopped; the form is not opened anew.
  await enter(page, "teacher@kivora.test");
  await page.getByText("Your school: Willowbrook Primary").waitFor();
  // Pressed without a role, so the page has to hold the applicant back here.
  await press(page, "Continue");
  await page.getByText("Please select a role from the dropdown menu.").waitFor();
  await closeAlert(page);
  await page.getByLabel("Your role").selectOption("Librarian");
  await press(page, "Continue");

  await page.getByLabel("Grade level").selectOption("K-12");
  await page.getByLabel("Subject area").selectOption("Library");
  // Grade and subject are chosen, but the boxes and the reason are still missing.
  await press(page, "Submit Application");
  await page.getByText("Missing Required Information").waitFor();
  await closeAlert(page);
  // Only what was missing is added. The choices made before the refusal must have stayed, or the
  // next attempt would fail as well.
  for (const answer of ["Chromebooks", "Device Cart", "Literacy"]) await page.getByLabel(answer).check();
  await page.getByLabel("Why do you want to become an Ambassador?").fill("I like beans.");
  await expectAccessible(page);
  await press(page, "Submit Application");
  await page.getByText("We have received your application!").waitFor();
  await page.getByRole("link", { name: "Start your training" }).click();
  await page.getByText("Ambassador training for teachers").waitFor();
});
