/*
 * Checks where the app takes somebody who can't see the screen of an address, or can't yet: to the
 * sign-in, to the home of their role, or to a message with another try. The route lives in the
 * hash, so the tests set and read that. Failures are made in the browser by intercepting requests,
 * while the service itself goes on as usual.
 */
import { DEMO } from "../service/people/demo";
import { expect, test } from "./kivora";
import { comeAs, findAccount, openAs, signIn } from "./sign_in";

const NO_ACCESS_REASON = "Sorry, you don't have access to that page.";
/**
 * Runs inside the page, so it can use nothing of this module. Decoding turns each %2F back into a
 * slash, and the expectations can be written plainly.
 */
const address = () => decodeURIComponent(location.hash);

/** A screen of teachers that names itself in the browser's tab. */
const CREATE_ACTIVITY = "/#/activities/library/create/class";
const hasOpened = () => document.title.startsWith("Create New Activity");

test("a visitor is led to the sign-in, wherever the address was to lead", async ({ kivora }) => {
  const page = await kivora.open(`/?ref=x#/class/${DEMO.room12}`);
  await page.waitForURL(/#\/login\//);
  // The way back holds all that the address said.
  await expect.poll(() => page.evaluate(address)).toContain(`#/login//class/${DEMO.room12}?ref=x`);
});

test("the console goes on through a sign-in, which asks for one dashboard", async ({ kivora }) => {
  const page = await kivora.open();
  const dashboards: string[] = [];
  page.on(
    "request",
    (request) => request.url().includes("get_dashboard_info") && dashboards.push(request.url()),
  );
  await signIn(page, findAccount(kivora, "teacher@kivora.test"));
  await page.waitForURL(`**/#/class/${DEMO.room12}`);
  // A second request could still follow the change of address, so the count waits until the
  // network is quiet.
  await page.waitForLoadState("networkidle");
  expect(dashboards).toHaveLength(1);
});

test("who opens another role's screen ends at home, and the sign-out ends at the sign-in", async ({
  kivora,
}) => {
  const page = await kivora.open();
  await signIn(page, findAccount(kivora, "family@kivora.test"));
  await page.evaluate(() => (location.hash = "#/family/journals"));
  await page.waitForFunction(() => document.title.endsWith("Journals - Kivora"));
  await page.evaluate((room) => (location.hash = `#/class/${room}`), DEMO.room12);
  await page.waitForURL("**/#/family/feed");
  // One step back reaches the journals only if the refused address was replaced in the history.
  // Had it stayed there, Back would meet it again and be sent to the feed.
  await page.goBack();
  await page.waitForFunction(() => document.title.endsWith("Journals - Kivora"));

  const search = new URLSearchParams({ force_login: "signin", logout_reason: NO_ACCESS_REASON });
  // The way back is one segment of the path, so its slashes are escaped.
  await page.evaluate((text) => (location.hash = `#/logout/%2Ffamily%2Fjournals?${text}`), String(search));
  await page.getByText(NO_ACCESS_REASON).waitFor();
  await expect.poll(() => page.evaluate(address)).toContain("#/login//family/journals");
  expect(await page.evaluate(() => document.cookie)).not.toContain("authToken");
});

test.for([
  ["that can't be reached", undefined, "No Internet Connection"],
  ["that fails", 500, "Sorry, something went wrong. Please try again."],
] as const)(
  "a service %s says so, and a screen opens at the next try",
  async ([, status, words], { kivora }) => {
    const page = await comeAs(kivora, "teacher");
    const dashboard = "**/get_dashboard_info_v3*";
    // No status means no reply at all: the request is aborted, as without a connection. With 500
    // the service does answer, but badly.
    await page.route(dashboard, (route) => (status ? route.fulfill({ status }) : route.abort()));
    await page.goto(CREATE_ACTIVITY);
    await page.getByText(words).waitFor();
    await page.unroute(dashboard);
    await page.getByRole("button", { name: "OK" }).click();
    await page.waitForFunction(hasOpened);
  },
);

test("an account that comes late still finds the screen of its address", async ({ kivora }) => {
  const page = await kivora.open();
  await signIn(page, findAccount(kivora, "teacher@kivora.test"));
  const account = "**/auth_or_class_user_info*";
  for (const address of [CREATE_ACTIVITY, "/#/"]) {
    await page.goto(address);
    // Going to an address that differs only in its hash loads no new document. It is the reload
    // that asks for the account again, and by then the request is blocked.
    await page.route(account, (route) => route.abort());
    await page.reload();
    await page.getByRole("button", { name: "Retry" }).waitFor();
    await page.unroute(account);
    await page.getByRole("button", { name: "Retry" }).click();
    if (address === CREATE_ACTIVITY) await page.waitForFunction(hasOpened);
    else await page.waitForURL(`**/#/class/${DEMO.room12}`);
  }
});

test("a class that is gone is asked for no more once one leaves it, and its notice stays behind", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", "/activities/class/class.gone");
  const notice = page.getByText("This class no longer exists.");
  await notice.waitFor();
  const asked: string[] = [];
  page.on("request", (request) => asked.push(request.url()));
  // Only the hash changes, so the same page runs on and could still be asking for the class that
  // is gone.
  await page.goto(`/#/activities/class/${DEMO.room12}`);
  // The new class has to be there first, because the two checks below look once and don't wait.
  await page.getByRole("article").first().waitFor();
  expect(asked.filter((address) => address.includes("class.gone"))).toEqual([]);
  expect(await notice.count()).toBe(0);
});
