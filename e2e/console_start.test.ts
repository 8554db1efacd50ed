import type { Page } from "playwright-core";
import { DEMO, DEMO_CODES } from "../service/people/demo";
import { endSessionsOf } from "../service/sessions";
import { expect, test, type Kivora } from "./kivora";
import { findAccount, openAs, signIn, waitForSignInPage } from "./sign_in";

test("the console waits for a connection, and keeps going without one", async ({ kivora }) => {
  const page = await kivora.open("/debugConversations");
  await page.waitForLoadState("networkidle");
  await page.context().setOffline(true);
  await page.evaluate(() => {
    history.pushState(null, "", "/#/thirdpartymobilesignin");
    dispatchEvent(new PopStateEvent("popstate"));
  });
  await page.getByRole("heading", { name: "No Internet Connection" }).waitFor();
  await page.getByTestId(":refresh-offline-page-btn").waitFor();

  await page.context().setOffline(false);
  await page.getByRole("button", { name: "Cancel" }).waitFor();
  await page.context().setOffline(true);
  await page.evaluate(() => (location.hash = "#/org/download_app"));
  await page.getByRole("heading", { name: "Your account has been activated" }).waitFor();
});

/** A family member at home. */
async function openAsFamily(kivora: Kivora): Promise<Page> {
  const page = await kivora.open("about:blank");
  // Whoever turns back before the support screen has come finds the console only hidden.
  await page.route("**/debug_conversations_screen*", () => {});
  await page.goto("/");
  await signIn(page, findAccount(kivora, "family@kivora.test"));
  await page.evaluate(() => (location.hash = "#/"));
  await page.waitForFunction(() => document.title.endsWith("Home - Kivora"));
  return page;
}

test("an address nobody knows leads home, and back goes through the screens", async ({ kivora }) => {
  const page = await openAsFamily(kivora);
  await page.evaluate(() => (location.hash = "#/family/journals"));
  await page.waitForFunction(() => document.title.endsWith("Journals - Kivora"));
  await page.evaluate(() => (location.hash = "#/nowhere"));
  await page.waitForURL("**/#/family/feed");
  await page.goBack();
  await page.waitForFunction(() => document.title.endsWith("Journals - Kivora"));
});

test("the console ends when the page shows something else, and starts anew", async ({ kivora }) => {
  const page = await openAsFamily(kivora);
  const post = page.getByText("First we put the bean in a jar");
  await post.waitFor();
  await page.evaluate(() => {
    history.pushState(null, "", "/debugConversations");
    dispatchEvent(new PopStateEvent("popstate"));
  });
  await post.waitFor({ state: "hidden" });
  await page.goBack();
  await post.waitFor();
  await expect.poll(() => page.title()).toMatch("Home - Kivora");
});

const ACCOUNT = ["/api/auth/auth_or_class_user_info", "/api/app/features"];
const HOMES: Record<string, string[]> = {
  teacher: ["/api/person/teacher/get_dashboard_info_v3", "/api/class/info_v2", "/api/class/feed_v2"],
  family: ["/api/person/parent/dashboard_v3", "/api/person/parent/feed"],
  student: ["/api/person/student/get_dashboard_info_v3", "/api/class/info_v2", "/api/prompt/feed"],
  "a class": ["/api/class/get_dashboard_info", "/api/class/info_v2", "/api/class/feed_v2"],
};

async function waitForHome(page: Page): Promise<void> {
  await page.locator("section[aria-label]").first().waitFor();
  await page.waitForLoadState("networkidle");
}

/** Starts the page anew, and answers the service only when it has heard of all these, each once. */
async function reloadWithOneWait(page: Page, expected: string[]): Promise<void> {
  const asked: string[] = [];
  let answer = () => {};
  const mayAnswer = new Promise<void>((resolve) => (answer = resolve));
  await page.route("**/api/**", async (route) => {
    const { pathname, searchParams } = new URL(route.request().url());
    // Later pages of a list stand at the same address.
    if (expected.includes(pathname) && !searchParams.has("start_key")) asked.push(pathname);
    await mayAnswer;
    await route.continue();
  });
  await page.reload();
  await expect.poll(() => asked.toSorted()).toEqual(expected.toSorted());
  answer();
  await waitForHome(page);
  expect(asked).toHaveLength(expected.length);
  await page.unrouteAll({ behavior: "ignoreErrors" });
}

test("however slow the line is, people wait for one reply until they see their home", async ({ kivora }) => {
  for (const [name, questions] of Object.entries(HOMES)) {
    const isClass = name === "a class";
    const page = isClass ? await kivora.open("/#/student/login") : await openAs(kivora, name, "/");
    if (isClass) {
      await page.getByPlaceholder("TEXT CODE").fill(DEMO_CODES.room3);
      await page.keyboard.press("Enter");
    }
    await waitForHome(page);
    // Where the address names no screen yet.
    await page.evaluate(() => history.replaceState(null, "", "/"));
    await reloadWithOneWait(page, [...ACCOUNT, ...questions]);
  }
});

test("a session that has ended is told once, however much the start has asked in its name", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  await page.getByRole("article").first().waitFor();
  endSessionsOf(kivora.service, DEMO.teacher);
  await page.reload();
  await waitForSignInPage(page);
  await page.waitForLoadState("networkidle");
  expect(await page.getByRole("alertdialog").count()).toBe(0);
});
