import type { Page } from "playwright-core";
import { expect, test, type Kivora } from "./kivora";
import { findAccount, signIn } from "./sign_in";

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
