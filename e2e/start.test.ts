/*
 * Checks how a browser comes to be signed in and stays so: first visits, several tabs, several
 * accounts, lost connections, refusals by the service, and ways back to the page that was asked
 * for. Trouble is staged with Playwright routes that hold, refuse or abort chosen requests. A
 * route has to be in place before the step that sends the request, and sign-ins that run into
 * trouble are started without await, so that the test can meanwhile press what the page offers.
 */
import type { Page } from "playwright-core";
import { DEMO } from "../service/people/demo";
import { expect, test } from "./kivora";
import { comeAs, findAccount, openAs, signIn, waitForSignInPage, whoIsSignedIn } from "./sign_in";

/** Of the first try, the second one, and the start page, whenever they come: a later one may join that on show. */
async function closeAlerts(page: Page): Promise<void> {
  const ok = page.getByRole("alertdialog").getByRole("button", { name: "OK" });
  // The handler runs when the button is on show while Playwright is about to act on something
  // else. By default it would then wait for the button to go, which may not happen when another
  // alert follows; noWaitAfter drops that wait.
  await page.addLocatorHandler(ok, () => ok.press("Enter"), { noWaitAfter: true });
}

test("a device without accounts starts at the sign-in, wherever its address led, and keeps the way back to itself", async ({
  kivora,
}) => {
  const page = await kivora.open("/somewhere?class=5&x=1");
  await waitForSignInPage(page);
  expect(page.url()).toBe(`${kivora.url}/#/login`);
  await expect.poll(() => page.title()).toBe("Select Sign In Role - Kivora");

  // The address has an escape of its own, so it must be decoded exactly once: %2F travels as %252F
  // and has to come out as %2F again. Decoding twice would give next=/item/1 and fail the
  // comparison below.
  const referrer = `${kivora.url}/#/home?next=%2Fitem%2F1`;
  await page.goto(`/?webappref=${encodeURIComponent(referrer)}&class=5`);
  await waitForSignInPage(page);
  expect(page.url()).not.toContain("webappref");
  await expect.poll(() => page.evaluate(() => sessionStorage.getItem("webappReferrer"))).toBe(referrer);
});

test("each tab keeps its own account, over reloads and the other tab's sign-out", async ({ kivora }) => {
  const teacher = findAccount(kivora, "teacher@kivora.test");
  const family = findAccount(kivora, "family@kivora.test");
  const first = await kivora.open();
  await signIn(first, teacher);
  // A page of the same context shares cookies and localStorage with the first, but has its own
  // sessionStorage. So it starts out as the teacher, and can still go its own way afterwards.
  const second = await first.context().newPage();
  await second.goto("/");
  await expect.poll(() => whoIsSignedIn(second)).toBe(teacher.name);

  await signIn(second, family);
  // Both tabs load again after the second sign-in: had that replaced the account for the whole
  // browser, the first tab would now show the family.
  await Promise.all([first.reload(), second.reload()]);
  await expect.poll(() => whoIsSignedIn(first)).toBe(teacher.name);
  await expect.poll(() => whoIsSignedIn(second)).toBe(family.name);

  await second.goto("/#/logout");
  await waitForSignInPage(second);
  await second.reload();
  await waitForSignInPage(second);
  await first.reload();
  await expect.poll(() => whoIsSignedIn(first)).toBe(teacher.name);
});

test("who goes on before the page knows their home isn't called back to it", async ({ kivora }) => {
  const page = await comeAs(kivora, "teacher");
  let goOn = () => {};
  // The function given to a Promise runs at once, so goOn is already the real resolve when the
  // route or the test comes to use it.
  const hasGoneOn = new Promise<void>((resolve) => (goOn = resolve));
  await page.route("**/get_dashboard_info*", async (route) => {
    await hasGoneOn;
    await route.continue();
  });
  // Listening starts before the page is opened, or the request could be missed. The order is then:
  // request sent and held, person moves on, answer let through. The late answer must leave the
  // sign-in form where it is.
  const dashboard = page.waitForRequest("**/get_dashboard_info*");
  await page.goto("/");
  await dashboard;
  await page.goto("/#/login?role=parent&addAccount");
  goOn();
  await page.getByLabel("Email").waitFor();
});

test("a teacher whom a class has let go goes on in the next one", async ({ kivora }) => {
  const teacher = findAccount(kivora, "twoschools@kivora.test");
  const page = await openAs(kivora, "twoschools", "/");
  await page.waitForURL(`**/#/class/${DEMO.readingClub}`);
  // Their device had kept the sign-in of an older version, which has been taken over.
  const cookies = (await page.context().cookies()).map(({ name }) => name);
  expect(cookies).not.toContain("currentRole");
  // A leave_date ends the membership, while the row itself stays.
  kivora.service.db.run(
    "UPDATE class_member SET leave_date = 1 WHERE person_id = @personId AND class_id = @classId",
    { personId: teacher.id, classId: DEMO.readingClub },
  );
  await page.goto(`/#/class/${DEMO.readingClub}/display/calendar`);
  await page.getByRole("button", { name: "OK", exact: true }).click();
  // Which class comes next is left open; it just mustn't be the one that was left.
  await page.waitForURL((url) => url.hash.startsWith("#/class/") && !url.hash.includes(DEMO.readingClub));
  await expect.poll(() => whoIsSignedIn(page)).toBe(teacher.name);
});

test("a sign-in goes on as soon as the service can make the account ready", async ({ kivora }) => {
  const page = await kivora.open();
  // The first two requests get a 500, and from the third on they reach the service.
  await page.route("**/get_dashboard_info*", (route) => route.fulfill({ status: 500 }), { times: 2 });
  // Not awaited yet: the alerts about the two refusals come up during the sign-in and need closing
  // first.
  const signedIn = signIn(page, findAccount(kivora, "teacher@kivora.test"));
  await page.getByRole("button", { name: "OK" }).click();
  await closeAlerts(page);
  await signedIn;
});

test("whose account can't be made ready may sign out instead of trying for ever", async ({ kivora }) => {
  const page = await kivora.open();
  // Without a limit on times, this refuses for the rest of the test, so the account never gets
  // ready.
  await page.route("**/get_dashboard_info*", (route) => route.fulfill({ status: 500 }));
  await closeAlerts(page);
  await signIn(page, findAccount(kivora, "schooladmin@kivora.test"));
  // Until then each refusal still moves them on, which takes their menu along.
  await page.getByRole("button", { name: "Retry" }).waitFor();
  await page.getByTestId(":navSummaryTitle").click();
  await page.getByTestId(":left-nav-summary").click();
  await page.getByTestId(":sign-out-btn").click();
  await page.getByTestId(":confirm-sign-out").click();
  await waitForSignInPage(page);
});

test("a sign-in that loses the connection goes on with the next try, and one that is given up changes nothing", async ({
  kivora,
}) => {
  const teacher = findAccount(kivora, "teacher@kivora.test");
  const page = await kivora.open();
  // Kept in a constant because unroute has to be given the same pattern as route.
  const account = "**/auth_or_class_user_info*";
  await page.route(account, (route) => route.abort());
  const signedIn = signIn(page, teacher);
  await page.getByRole("button", { name: "Retry" }).waitFor();
  // The connection has to be back before Retry is pressed, or that try would fail too.
  await page.unroute(account);
  await page.getByRole("button", { name: "Retry" }).click();
  await signedIn;

  await page.route(account, (route) => route.abort());
  // This sign-in is given up below and may never succeed. The empty catch keeps its failure from
  // counting as an unhandled rejection, which would fail the run.
  signIn(page, findAccount(kivora, "family@kivora.test")).catch(() => {});
  const back = page.getByRole("button", { name: "Go Back" });
  await back.waitFor();
  await page.unroute(account);
  await back.click();
  await expect.poll(() => whoIsSignedIn(page)).toBe(teacher.name);
});

test("a screen for others leads to sign-in, or to the device's other accounts, and back", async ({
  kivora,
}) => {
  const page = await kivora.open("/district/district.1/settings");
  const back = encodeURIComponent(`${kivora.url}/district/district.1/settings`);
  await page.waitForURL(`**/#/login/?brevolinref=${back}`);

  await page.goto("/");
  const admin = findAccount(kivora, "districtadmin@kivora.test");
  // Both accounts stay on the device, and the one signed in last is current. The teacher may not
  // see the district's settings, so the page offers the administrator's account instead of a plain
  // sign-in.
  await signIn(page, admin);
  await signIn(page, findAccount(kivora, "teacher@kivora.test"));
  await page.goto("/district/district.1/settings");
  await page.waitForURL(
    `**/#/switch_account/?brevolinref=${back}&force_login=signin&logout_reason=You%20don*`,
  );
  await page.getByRole("button", { name: `${admin.name} Administrator` }).click();
  await page.getByText("District Wide Settings", { exact: true }).waitFor();
});

test("support sees the conversations of the signed-in person, though the script comes late", async ({
  kivora,
}) => {
  const page = await comeAs(kivora, "teacher");
  // Shared with the route, so the test changes what happens by setting a number. From 2, the
  // comparisons are 2 > 0, 1 > 0 and 0 > 0: two aborts, then the script comes. Infinity stays
  // Infinity when counted down, so the script never comes; 0 lets it through again.
  let failures = 2;
  await page.route("**/assets/frame-*.js*", (route) => (failures-- > 0 ? route.abort() : route.continue()));
  await page.goto("/debugConversations");
  const text = await page.locator("pre").textContent();
  expect(JSON.parse(text!)).toHaveProperty("person.person.conversationsConnection.edges");

  failures = Infinity;
  await page.reload();
  await page.getByRole("alert").getByText("please force quit the app or refresh your browser").waitFor();

  failures = 0;
  await page.goto("/#/logout");
  await waitForSignInPage(page);
  await page.goto("/debugConversations");
  await page.getByRole("button", { name: "Sign In" }).click();
  await waitForSignInPage(page);
});

test("a page whose script never comes says what to do", async ({ kivora }) => {
  // Starts on an empty page so that the route is there before the app asks for its first script.
  const page = await kivora.open("about:blank");
  await page.route("**/assets/*.js", (route) => route.abort());
  await page.goto("/");
  const advice = page.getByText("Check your internet connection, then reload the page.");
  await expect.poll(() => advice.isVisible()).toBe(false);
  // The advice is in the page from the start and shown by an animation. Finishing that by hand
  // spares the test the wait; the element must have an animation, or this throws.
  await advice.evaluate((element) => element.getAnimations()[0]!.finish());
  await expect.poll(() => advice.isVisible()).toBe(true);
});
