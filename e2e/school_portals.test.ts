/*
 * Drives a browser through signing in by way of Clever and ClassLink, and checks where people end
 * up and as whom. A typical test opens the sign-in page, presses a portal's button, picks an
 * account by name on the portal's page and waits for the address that follows. Others enter
 * further along, with an address that already carries a code, to see how answers are handled that
 * are foreign, used up or impossible to match. What has to be in place before a page loads, such
 * as altered browser properties or a listener, is set up before the navigation or click that needs
 * it.
 */
import type { Page } from "playwright-core";
import { setFeatureFlag } from "../service/core/feature_flags";
import { DEMO } from "../service/people/demo";
import { LOCAL_OUTSIDE_SERVICES } from "../src/core/records/outside_services";
import { expect, test } from "./kivora";
import { pressToClose } from "./press_to_close";
import { comeAs, waitForSignInPage, whoIsSignedIn } from "./sign_in";

/**
 * The pattern has to fit the whole address, so nothing may follow the class id, not even a query.
 * `**` covers the origin.
 */
const home = `**/#/class/${DEMO.readingClub}`;
const choose = (page: Page, name: string) => page.getByRole("button", { name }).click();

const IPHONE = {
  userAgent: "Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) Version/17.0 Mobile/15E148 Safari/604.1",
};
/**
 * Works only for documents loaded afterwards, so call it before going to the page under test.
 */
const beAnIPhone = (page: Page) =>
  page.addInitScript(() => Object.defineProperty(navigator, "platform", { get: () => "iPhone" }));

test("teachers and students come in through their school's portals", async ({ kivora }) => {
  const page = await kivora.open("/#/login?role=teacher");
  await page.getByTestId(":sign-in-with-clever").click();
  await choose(page, "Lena");
  await page.waitForURL(home);
  await expect.poll(() => whoIsSignedIn(page)).toBe("Lena Hoffmann");
  // The sign-in page warns the next person of the portal's own sign-in.
  await page.goto("/#/logout");
  await page.getByTestId(":logout-of-clever").waitFor();

  await page.getByTestId(":login-student-role").click();
  await page.getByTestId(":student-sign-in-classlink").click();
  await choose(page, "Mia");
  await page.waitForURL(`**/#/activities/class/${DEMO.readingClub}/display/pending`);
  await expect.poll(() => whoIsSignedIn(page)).toBe("Mia Kowalski");
});

test("a launch from a learning platform goes on after the sign-in with Clever", async ({ kivora }) => {
  // Encoded, the slashes become `%2F`, and the whole path fits into a single segment of the login
  // address.
  const path = encodeURIComponent(`/class/${DEMO.readingClub}`);
  const page = await kivora.open(`/#/login/${path}?role=teacher&lti_launch_id=launch.1`);
  await page.getByTestId(":sign-in-with-clever").click();
  await choose(page, "Lena");
  // The extra `*` lets the query follow the class id: the launch has to survive the way to the
  // portal and back.
  await page.waitForURL(`${home}*lti_launch_id=launch.1*`);
});

test("what a closed tab has left of a launch is nothing to the next person", async ({ kivora }) => {
  const left = await kivora.open("/#/login?role=teacher&lti_launch_id=launch.1");
  await left.getByTestId(":sign-in-with-clever").waitFor();
  // A tab of the same context shares cookies and localStorage with the first, but not its
  // sessionStorage.
  const page = await left.context().newPage();
  await left.close();
  await page.goto("/#/login?role=teacher");
  await page.getByTestId(":sign-in-with-clever").click();
  await choose(page, "Lena");
  await page.waitForURL(home);
  expect(page.url()).not.toContain("launch.1");
});

test("somebody whom the school hasn't added hears of it", async ({ kivora }) => {
  const page = await kivora.open("/#/login?role=teacher");
  await page.getByTestId(":sign-in-with-clever").click();
  await choose(page, "Sam");
  await page.getByText("Your school hasn't added you yet").waitFor();
  await page.getByRole("button", { name: "OK" }).click();
  await waitForSignInPage(page);
});

test("nobody is signed in with the answer to somebody else's sign-in", async ({ kivora }) => {
  const { authorizeUrl, clientId } = LOCAL_OUTSIDE_SERVICES.clever;
  const query = new URLSearchParams({
    client_id: clientId,
    redirect_uri: `${kivora.url}/auth/clever`,
    state: "theirs",
  });
  // Posting the account does what choosing a name does in the other tests. With `manual`, the
  // redirect isn't followed, so the code in its address is still unused when the browser gets it.
  const reply = await fetch(`${kivora.url}${authorizeUrl}?${query}`, {
    method: "POST",
    body: new URLSearchParams({ account: "clever-lena" }),
    redirect: "manual",
  });
  const link = reply.headers.get("location")!;
  expect(link).toContain("code=");

  // A link with it begins an own sign-in at first, and then tells.
  const page = await comeAs(kivora, "teacher");
  await page.goto(link);
  await page.getByRole("heading", { name: "Sign in with Clever" }).waitFor();
  await page.goto("/");
  await expect.poll(() => whoIsSignedIn(page)).toBe("Priya Raghunathan");
  await page.goto(link);
  await page.getByText("The login does not seem to originate from this session.").waitFor();
  expect(await page.evaluate(() => document.cookie)).not.toContain("MissedState");
});

test("an answer counts once: used again, it begins a sign-in of its own", async ({ kivora }) => {
  const page = await kivora.open("/#/login?role=teacher");
  // Listens before the click, as the request could otherwise be over before anybody waits for it.
  const returned = page.waitForRequest("**/?code=*");
  await page.getByTestId(":sign-in-with-classlink").click();
  await choose(page, "Omar");
  await page.waitForURL(home);
  // Browsers don't send the hash with a request, so it is added here again.
  await page.goto(`${(await returned).url()}#/auth/classlink`);
  await page.getByRole("heading", { name: "Sign in with ClassLink" }).waitFor();
});

test("without cookies the page says so instead of going round in circles", async ({ kivora }) => {
  const page = await kivora.open("about:blank");
  // The empty setter matters: with a getter alone, assigning to `document.cookie` would throw in
  // strict code instead of being ignored.
  await page.addInitScript(() => Object.defineProperty(document, "cookie", { get: () => "", set: () => {} }));
  await page.goto("/?code=1&state=2#/auth/clever");
  await page.getByText("Please turn on cookies and try again.").waitFor();
});

test("on an iPhone the app may take over, or isn't there", async ({ kivora }) => {
  setFeatureFlag(kivora.service, "clever-ios-sso-redirect", true);
  const page = await kivora.open("about:blank", IPHONE);
  await beAnIPhone(page);
  await page.goto("/#/login?role=teacher");
  await page.getByTestId(":sign-in-with-clever").click();
  await choose(page, "Lena");
  const open = page.getByRole("link", { name: "Open Kivora Learner App" });
  // `new URL` without a base throws on a relative address, so this also demands a complete link.
  const appLink = new URL((await open.getAttribute("href"))!);
  expect(appLink.pathname).toBe("/auth/clever");

  // Without the app, its link leads back here.
  await page.goto(`${appLink.pathname}${appLink.search}`);
  await page.getByText("Use the mobile website instead").click();
  await page.waitForURL(home);
  setFeatureFlag(kivora.service, "clever-ios-sso-redirect", false);

  // ClassLink's leads to where one gets it.
  await page.goto("/#/auth/classlink_redirect");
  await choose(page, "Omar");
  await page.getByRole("link", { name: "Sign in to Kivora" }).click();
  await page.getByText("app is not installed in this device").waitFor();
});

test("ClassLink gets a window of its own where a learning platform frames the page", async ({ kivora }) => {
  // Any page of the service will do: it shares its origin, and thus localStorage, with the frame
  // added below.
  const page = await kivora.open("/is_ok");
  const opened = page.context().waitForEvent("page");
  // The function runs in the browser, where `DEMO` doesn't exist, so the id is handed over as an
  // argument.
  await page.evaluate((classId) => {
    localStorage.setItem("ltiLaunchId", "launch.1");
    localStorage.setItem("ltiContinueUrl", encodeURIComponent(`/class/${classId}`));
    const frame = document.createElement("iframe");
    frame.src = "/#/auth/classlink_redirect?lti_launch_id=launch.1";
    Object.assign(frame, { width: 800, height: 600 });
    document.body.append(frame);
  }, DEMO.readingClub);
  const frame = page.frameLocator("iframe");
  const goOn = frame.getByTestId(":lti-classlink-login-continue-btn");
  await goOn.waitFor();

  const window = await opened;
  await choose(window, "Omar");
  await window.getByRole("heading", { name: "Sign In Successful" }).waitFor();
  await pressToClose(window.getByTestId(":lti-return-to-canvas-btn"));
  await page.bringToFront();
  await goOn.click();
  // The frame moves on while the outer page keeps its address, so `waitForURL` wouldn't notice.
  // Reading the frame's location is allowed because both have the same origin.
  await page.waitForFunction(() =>
    document.querySelector("iframe")!.contentWindow!.location.hash.startsWith("#/class/"),
  );
});
