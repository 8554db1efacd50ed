/*
 * Walks through signing in and signing up in a real browser: by password, by a second step, by
 * Google's window, by links that carry parameters, and by a scanned code. The tests prepare the
 * service directly, through its database, flags and noted failures, then act in the page and wait
 * for an address or for words to appear. `enter` submits the password form and returns without
 * waiting for the outcome, so its callers wait for what should follow. Where something must be
 * absent, the tests first wait for a sign that the page has got that far.
 */
import type { Page } from "playwright-core";
import { DEMO_ACCOUNTS } from "../service/accounts/demo";
import { appCode, currentStep, newAppSecret } from "../service/accounts/totp";
import { setFeatureFlag } from "../service/core/feature_flags";
import { DEMO, DEMO_PASSWORD } from "../service/people/demo";
import { noteFailure } from "../service/slow_down";
import { expectAccessible } from "./accessibility";
import { holdUp } from "./camera";
import { expect, PHONE, test, type Kivora } from "./kivora";
import { storedPost } from "./journal_page";
import { goBackMeanwhile, whoIsSignedIn } from "./sign_in";

const password = (page: Page) => page.getByLabel("Password", { exact: true });
const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).click();

/** By its key: two presses in the same place within half a second count as one. */
const closeAlert = (page: Page) => page.getByRole("button", { name: "OK", exact: true }).press("Enter");

/** The form takes nothing more before the words about the last try have gone. */
async function enter(page: Page, email: string, typed = DEMO_PASSWORD): Promise<void> {
  // With no alert on the page this wait is over at once, so the first try needs no special case.
  await page.getByRole("alertdialog").waitFor({ state: "detached" });
  await page.getByLabel("Email").fill(email);
  await password(page).fill(typed);
  await page.keyboard.press("Enter");
}

/**
 * Looks at the hash alone: `#/login?role=teacher` keeps it waiting, `#/class/…` lets it go. An
 * address that already fits ends the wait immediately, so it belongs after the form has been sent.
 */
const isHome = (page: Page) => page.waitForURL((url) => !/login|logout/.test(url.hash));

/** Opens Google's window from the sign-in page, and does something in it. */
async function atGoogle(page: Page, work: (google: Page) => Promise<void>): Promise<void> {
  // The wait begins before the click and is awaited after it; begun later, it could miss a window
  // that opens quickly.
  const opened = page.waitForEvent("popup");
  await page.getByTestId(":sign-in-with-google").getByRole("button").click();
  await work(await opened);
}

/**
 * Asks the database rather than the page, so a test can tell that an account has not been made
 * yet.
 */
const hasAccount = ({ service }: Kivora, email: string) =>
  service.db.has("SELECT 1 FROM person WHERE email = @email", { email });

test("a teacher chooses a role, mistypes the password, and comes in", async ({ kivora }) => {
  const page = await kivora.open("/", PHONE);
  await page.getByTestId(":login-teacher-role").waitFor();
  await expectAccessible(page);
  await page.getByTestId(":login-teacher-role").click();
  await page.getByTestId(":sign-in-button").click();
  await page.getByText("A password is required to sign in.").waitFor();
  await expectAccessible(page);
  await enter(page, "teacher@kivora.test", "wrong");
  await page.getByText("Wrong password").waitFor();
  await closeAlert(page);
  // The mistyped password is still in the field after the alert closes; `fill` in `enter` replaces
  // it rather than adding to it.
  await expect.poll(() => password(page).inputValue()).toBe("wrong");
  // The role has to be chosen again after this, so going back during the request leads to the
  // start of the sign-in and the right password sent meanwhile doesn't carry the page off to the
  // class.
  await goBackMeanwhile(page, "/api/auth/login", () => enter(page, "teacher@kivora.test"));
  await page.getByTestId(":login-teacher-role").click();
  await enter(page, "teacher@kivora.test");
  await page.waitForURL(`**/#/class/${DEMO.room12}`);
  // The way back doesn't end the session, nor lead to a form that is done with.
  await page.goBack();
  await page.waitForURL(`**/#/class/${DEMO.room12}`);
  await expect.poll(() => whoIsSignedIn(page)).toBe("Priya Raghunathan");
});

test("a teacher hears of the library, once", async ({ kivora }) => {
  // Forgets which hints this person has seen, so that the first visit brings the library's
  // whatever happened before.
  kivora.service.db.run("DELETE FROM seen_hint WHERE person_id = @id", { id: DEMO.twoSchools });
  const page = await kivora.open("/#/login?role=teacher");
  await enter(page, "twoschools@kivora.test");
  await page.getByRole("dialog").getByText("Activities for your class").waitFor();
  await expectAccessible(page, "dialog");
  await press(page, "Exit");
  await page.goto("/#/logout");
  await page.getByTestId(":login-teacher-role").click();
  await enter(page, "twoschools@kivora.test");
  // The next visit has other news.
  await page.getByRole("dialog").getByText("Office Hours").first().waitFor();
  expect(await page.getByText("Activities for your class").count()).toBe(0);

  const student = await kivora.open("/#/login?role=teacher");
  await enter(student, "student@kivora.test");
  // Waits until the student is signed in before counting; on a page still at the sign-in, a count
  // of zero would prove nothing.
  await expect.poll(() => whoIsSignedIn(student)).toBe("Mateo Herrera");
  expect(await student.getByText("Activities for your class").count()).toBe(0);
});

test("the sign-in leads back to where somebody wanted to go, and never elsewhere", async ({ kivora }) => {
  // Encoding keeps the target's own slashes and question mark from being read as parts of the
  // outer address: `/family/journals?tab=1` travels as `%2Ffamily%2Fjournals%3Ftab%3D1`.
  const page = await kivora.open(`/#/login/${encodeURIComponent("/family/journals?tab=1")}`);
  await page.getByTestId(":login-family-role").click();
  await enter(page, "family@kivora.test");
  await page.waitForURL("**/#/family/journals?tab=1&used_continue_url=1");
  // Behind it lies the sign-in, which must not lead there again.
  await page.goBack();
  await page.waitForURL("**/#/family/feed");

  // Two lead to another host, one is a script, one would sign the person out again, and two are
  // broken percent-encodings. A lone `%` is sent as `%25`, and decoding it a second time would
  // throw. With each of them the sign-in must still end at the family's feed.
  const strange = ["//evil.test", "https://evil.test/x", "javascript:alert(1)", "/logout", "/%E0%A4%A", "%"];
  for (const address of strange) {
    await page.goto("/#/logout");
    // The role choice shows that the sign-out is through; going on sooner could meet the old
    // session.
    await page.getByTestId(":login-family-role").waitFor();
    await page.goto(`/#/login/${encodeURIComponent(address)}?role=parent`);
    await enter(page, "family@kivora.test");
    await page.waitForURL("**/#/family/feed");
  }
  await page.goto("/#/logout");
  await page.getByTestId(":login-family-role").waitFor();
  // Of this address just the path counts: the page ends at `/debugConversations` on the service's
  // own host, not on the one named here.
  const brevolinref = encodeURIComponent("https://evil.test/debugConversations");
  await page.goto(`/#/login?role=parent&brevolinref=${brevolinref}`);
  await enter(page, "family@kivora.test");
  await page.waitForURL(`${kivora.url}/debugConversations`);
});

test("who follows the link of a mail finds their address filled in, and the post open", async ({
  kivora,
}) => {
  const { item_id } = storedPost(kivora, "First we put the bean");
  const page = await kivora.open(
    `/#/item/${item_id}?nc_email=family%40kivora.test&nc_author=Felix&role=parent`,
  );
  await page.getByText("Please sign in to your Kivora account.").waitFor();
  await expect.poll(() => page.getByLabel("Email").inputValue()).toBe("family@kivora.test");
  // `enter` isn't used here, since it would overwrite the address that came with the link.
  await password(page).fill(DEMO_PASSWORD);
  await page.keyboard.press("Enter");
  await isHome(page);
  await page.getByRole("dialog").getByText("First we put the bean").waitFor();
});

test("an address can't put words or links on the sign-in page", async ({ kivora }) => {
  const words = "Call 555 to keep your account";
  const page = await kivora.open(
    `/#/login?force_login=signin&logout_reason=${words}&app_launch_url=javascript:alert(1)`,
  );
  await page.getByTestId(":login-teacher-role").waitFor();
  // The parameter vanishes from the address once the page has dealt with it, so the two counts
  // below look at a page that has already read its parameters.
  await page.waitForURL((url) => !url.hash.includes("force_login"));
  expect(await page.getByText(words).count()).toBe(0);
  expect(await page.getByText("Return to the Kivora app").count()).toBe(0);

  // Nor can it say that the device knows theirs already.
  await page.goto("/#/login?role=teacher&addAccount=true&reLogin=true");
  await enter(page, "teacher@kivora.test");
  await isHome(page);
});

test("who signs in again on a device corrects an address that has changed since", async ({ kivora }) => {
  const page = await kivora.open("/#/login?role=teacher&email=former%40kivora.test&addAccount&reLogin");
  const email = page.getByLabel("Email");
  await password(page).waitFor();
  // The address comes from the link and can't be edited at first. After the service has refused it
  // as unknown, `enter` can fill the field, which it couldn't do were it still locked.
  expect(await email.isDisabled()).toBe(true);
  await password(page).fill(DEMO_PASSWORD);
  await page.keyboard.press("Enter");
  await page.getByText("We don't know this email address").waitFor();
  await page.getByRole("button", { name: "OK" }).click();
  await enter(page, "teacher@kivora.test");
  await isHome(page);
});

test("a mailed code is the second step; an expired one is mailed again", async ({ kivora }) => {
  const { service } = kivora;
  const email = "coteacher@kivora.test";
  service.db.put("two_factor", { person_id: DEMO.coteacher, is_email_enabled: true });
  // Searches the outbox anew at each call, so that the code before and after a resend can be
  // compared. Without a mail to this address it throws, which fails the test.
  const mailedCode = () => /\d{6}/.exec(service.outbox.to(email)!.text)![0];
  // With a clock of its own the page's time moves on when the test says so, and ten minutes
  // needn't be waited out.
  const page = await kivora.open("/#/login?role=teacher", { hasOwnClock: true });
  await enter(page, email);
  const dialog = page.getByRole("dialog", { name: "Verification Required" });
  await dialog.getByText("co…@kivora.test").waitFor();
  await expectAccessible(page, "dialog");

  // Leaving the dialog gives up the whole sign-in, not just the code: the password has to be
  // entered again, and so it is after a wrong code.
  await press(page, "Exit");
  await page.getByText("Multi-Factor Authentication is required for this account.").waitFor();
  await closeAlert(page);
  await enter(page, email);
  await dialog.waitFor();
  // Six digits are enough to send the code, no button is pressed; running the clock for a second
  // lets the page's timers fire.
  await dialog.getByRole("textbox").fill("000000");
  await page.clock.runFor(1000);
  await page.getByText("The code you entered was invalid.").waitFor();
  await closeAlert(page);

  await enter(page, email);
  await dialog.waitFor();
  expect(await dialog.getByText("Resend email").count()).toBe(0);
  // 601 seconds are one more than ten minutes, which takes the page past the life of the code.
  // Until then there is no offer to resend, as the count above shows.
  await page.clock.runFor(601_000);
  // Kept before the click, because `mailedCode` gives the new code afterwards.
  const first = mailedCode();
  await dialog.getByText("Your code has expired. Resend email.").click();
  // The offer disappears when the code has been sent again; reading the outbox before that could
  // still give the old one.
  await dialog.getByText("Resend email").waitFor({ state: "detached" });
  expect(mailedCode()).not.toBe(first);
  await dialog.getByRole("textbox").fill(mailedCode());
  await page.clock.runFor(1000);
  await isHome(page);
});

test("an administrator comes in with a code of an authenticator app, and a teacher not at all", async ({
  kivora,
}) => {
  const { db, secrets, now } = kivora.service;
  const secret = newAppSecret();
  // The database gets the sealed secret, while the test keeps the plain one to compute the code
  // from it, as an authenticator app would.
  db.put("two_factor", { person_id: DEMO.schoolAdmin, app_secret: secrets.seal(secret) });
  const page = await kivora.open("/#/login?role=org_admin");
  // The password is right, but the role isn't: the teacher is told so and, once the alert is
  // closed, stands before the choice of roles again.
  await enter(page, "teacher@kivora.test");
  await page.getByText("This account is not a Kivora Campus admin account.").waitFor();
  await closeAlert(page);
  await page.getByTestId(":login-teacher-role").waitFor();

  await page.goto("/#/login?role=org_admin");
  await enter(page, "schooladmin@kivora.test");
  await page.getByText("the code shown on your authentication app").waitFor();
  // The code depends on the time step, so it is computed from the service's clock; another clock
  // could give the code of a neighbouring step.
  await page.getByPlaceholder("Enter your code").fill(appCode(secret, currentStep(now())));
  await page.waitForURL(`**/#/org/${DEMO.school}`);
});

test("after wrong guesses the page proves that a person sits there, and then they wait", async ({
  kivora,
}) => {
  const email = "family2@kivora.test";
  // Notes failures straight in the service, under this person's key, instead of typing wrong
  // passwords. Three lead to the challenge, ten more to the request to wait.
  const fail = (times: number) => {
    for (let count = 0; count < times; count++) noteFailure(kivora.service, `password ${email}`);
  };
  fail(3);
  const page = await kivora.open("/#/login?role=parent");
  // As long as this entry is in the session's storage, the sign-in brings up a challenge; it is
  // removed below so that the wait can be seen without one.
  await page.evaluate(() => sessionStorage.setItem("outside:recaptcha", "challenge"));
  await enter(page, email);
  const challenge = page.frameLocator("iframe[title='recaptcha challenge']");
  await challenge.getByRole("button").waitFor();
  // A click beside the challenge dismisses it unsolved. The sign-in must then say what is missing
  // rather than hang.
  await page.mouse.click(1200, 400);
  await page.getByText("Please complete the ReCAPTCHA.").waitFor();
  await closeAlert(page);
  fail(10);
  await page.evaluate(() => sessionStorage.removeItem("outside:recaptcha"));
  await enter(page, email);
  await page.getByText("To keep your account safe, please wait").waitFor();
  await closeAlert(page);
  // Sets the count back to three instead of waiting. That is below the point where signing in is
  // held up, and with the challenge switched off the right password is enough.
  kivora.service.db.run("UPDATE failure SET count = 3");
  await enter(page, email);
  await page.waitForURL("**/#/family/feed");
});

test("a closed window of Google leaves the page as it is; the next one signs in", async ({ kivora }) => {
  const page = await kivora.open("/#/login?role=teacher");
  // Typed so that it can be seen to survive: had the page reloaded or moved on after either of the
  // two given-up windows, the field would have lost it.
  await page.getByLabel("Email").fill("typed@school.test");
  await atGoogle(page, (google) => google.close());
  await atGoogle(page, (google) => press(google, "Cancel"));
  await expect.poll(() => page.getByLabel("Email").inputValue()).toBe("typed@school.test");
  expect(await page.getByRole("alert").count()).toBe(0);
  await atGoogle(page, (google) => google.getByRole("button", { name: "Priya" }).click());
  await page.waitForURL(`**/#/class/${DEMO.room12}`);
});

test("without Google's own button ours asks in a corner of the page", async ({ kivora }) => {
  setFeatureFlag(kivora.service, "enable-new-google-sign-in-button", false);
  const page = await kivora.open("/#/login?role=teacher");
  await press(page, "Teacher Sign In with Google");
  // This prompt is a frame within the page and not a window, so `atGoogle`, which waits for a
  // popup, doesn't fit. The flag is set on the service, not in the page, hence it is turned on
  // again at the end.
  await page.frameLocator("iframe").getByRole("button", { name: "Priya" }).click();
  await page.waitForURL(`**/#/class/${DEMO.room12}`);
  setFeatureFlag(kivora.service, "enable-new-google-sign-in-button", true);
});

test("where the law wants it, a new account begins with consents", async ({ kivora }) => {
  // The country decides whether consents are asked for. It is set for the whole service, so the
  // last line of the test changes it again.
  setFeatureFlag(kivora.service, "spoof_country_of_origin", "DE");
  const page = await kivora.open("/#/login?role=teacher", PHONE);
  await press(page, "Create Teacher Account");
  await page.getByLabel("First name").fill("Ada");
  await page.getByLabel("Last name").fill("Byron");
  await page.getByLabel("Email").fill("ada@school.test");
  await password(page).fill("long enough");
  // One letter short, to bring up the mismatch before the form is sent properly.
  await page.getByLabel("Confirm password").fill("long enoug");
  await press(page, "Create Teacher Account");
  await page.getByText("Passwords must match.").waitFor();
  await page.getByLabel("Confirm password").fill("long enough");
  await page.getByText("Passwords match!").waitFor();

  const create = () => press(page, "Create Teacher Account");
  const dialog = page.getByRole("dialog", { name: "Our Privacy Promises" });
  await create();
  await dialog.waitFor();
  await expectAccessible(page, "dialog");
  await dialog.getByRole("button", { name: "Back" }).click();
  await dialog.waitFor({ state: "detached" });
  // Stepping back from the promises must leave nothing behind: the account is made after the
  // consents, not when the form is sent.
  expect(hasAccount(kivora, "ada@school.test")).toBe(false);
  // So does the browser's own way back, and what was typed stays.
  await create();
  await dialog.waitFor();
  await page.goBack();
  await dialog.waitFor({ state: "detached" });
  await expect.poll(() => password(page).inputValue()).toBe("long enough");

  await create();
  const goOn = dialog.getByRole("button", { name: "Continue" });
  await dialog.getByRole("checkbox", { name: "I agree to the" }).check();
  // One consent of the two isn't enough; the button works after the second is ticked.
  await expect.poll(() => goOn.isDisabled()).toBe(true);
  await dialog.getByRole("checkbox", { name: "I agree to obtain" }).check();
  await goOn.click();
  await page.waitForURL("**/#/empty_user");
  expect(hasAccount(kivora, "ada@school.test")).toBe(true);

  // Google's new people are asked once the service wants it.
  const other = await kivora.open("/#/login?role=parent");
  // An address new to the service, so the consents appear in the sign-in page after Google's
  // window has done its part.
  await atGoogle(other, async (google) => {
    await google.getByPlaceholder("Another email address").fill("new@family.test");
    await press(google, "Use this address");
  });
  await other.getByRole("checkbox", { name: "I agree to the" }).check();
  // The second consent was put to the teacher, not to a parent. The first box has been ticked by
  // now, so the dialog is there and the zero means something.
  expect(await other.getByText("I agree to obtain").count()).toBe(0);
  await press(other, "Continue");
  await other.waitForURL("**/#/empty_user");
  setFeatureFlag(kivora.service, "spoof_country_of_origin", "IP");
});

test("who signs up with an account signs in, or hears of it", async ({ kivora }) => {
  const page = await kivora.open("/#/login?role=teacher");
  await page.getByLabel("Email").fill("teacher@kivora.test");
  await press(page, "Create Teacher Account");
  await page.getByLabel("First name").fill("Priya");
  await page.getByLabel("Last name").fill("Raghunathan");
  // The address typed at the sign-in is carried over into the form for new accounts.
  await expect.poll(() => page.getByLabel("Email").inputValue()).toBe("teacher@kivora.test");
  await password(page).fill("another one");
  await page.getByLabel("Confirm password").fill("another one");
  // The address is taken and the password isn't the account's, so a message appears. After Cancel
  // the same form is sent with the account's real password, and that signs the person in instead
  // of making a second account.
  await page.keyboard.press("Enter");
  await page.getByText("An account with this email address already exists").waitFor();
  await page.getByRole("alertdialog").getByRole("button", { name: "Cancel" }).click();
  await password(page).fill(DEMO_PASSWORD);
  await page.getByLabel("Confirm password").fill(DEMO_PASSWORD);
  await page.keyboard.press("Enter");
  await page.waitForURL(`**/#/class/${DEMO.room12}`);
});

test("a family member's code connects the new account to the child", async ({ kivora }) => {
  const { db } = kivora.service;
  // Markup in a child's name has to appear as plain text. The question is looked up below with the
  // tags included, so it wouldn't be found if the browser had turned them into an image.
  const name = "<img src=x onerror=alert(1)>Felix";
  db.run("UPDATE person SET display_name = @name WHERE person_id = 'person.felix'", { name });
  const page = await kivora.open("/#/login?role=parent&signup=true");
  // The code is held up before the scan starts, so that the camera has something to read.
  await holdUp(page, DEMO_ACCOUNTS.familyCode);
  await press(page, "Scan Code");
  await page.getByText(`Connect to ${name}?`).waitFor();
  await press(page, "Create Account");
  await page.getByLabel("First name").fill("Grace");
  await page.getByLabel("Last name").fill("Marchetti");
  await page.getByLabel("Email").fill("grace@family.test");
  await password(page).fill("long enough");
  await page.getByLabel("Confirm password").fill("long enough");
  await page.keyboard.press("Enter");
  await isHome(page);
  // The join ties the child to the new address, which proves the connection and not merely that an
  // account exists.
  expect(
    db.has(
      "SELECT 1 FROM family JOIN person ON person_id = parent_id WHERE child_id = 'person.felix' AND email = @email",
      { email: "grace@family.test" },
    ),
  ).toBe(true);
});
