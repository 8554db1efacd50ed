/*
 * Goes through a teacher's daily work in the browser: approving posts, leaving the settings,
 * sharing a device, and finding pictures and dialogs in order after a lost connection or a press
 * of Back. The tests act as a person would, by keyboard, double click or the browser's own
 * buttons, and then check the page, its address or the stored row. Results that come a moment
 * later are polled.
 */
import { DEMO } from "../service/people/demo";
import { personRow } from "../service/people/rows";
import { clickTwice } from "./fast_presses";
import { choose, findPost, openAs } from "./journal_page";
import { expect, test } from "./kivora";
import { comeAs, findAccount, signIn, whoIsSignedIn } from "./sign_in";

test("a teacher with a keyboard goes from one waiting post to the next, and a double click approves one", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/display/unapproved`);
  const queue = page.getByRole("button", { name: "Unapproved Posts" });
  await queue.getByText("4 posts").waitFor();
  // The list of students beside it offers the same.
  await expect.poll(() => page.getByTestId(":journal-filter-button").isVisible()).toBe(false);
  const next = findPost(page, "It was still warm.");
  // Each post is drawn a moment after the one before.
  await next.waitFor();
  await findPost(page, "The snail race.").getByRole("button", { name: "Approve" }).press("Enter");
  // Compares the post with the focused element inside the page. Polled, since the focus moves on
  // after the approved post has been dealt with.
  await expect.poll(() => next.evaluate((post) => post === document.activeElement)).toBe(true);
  await queue.getByText("3 posts").waitFor();

  // The second press mustn't reach the post that moves up. The numbers show it: 4 posts, 3 after
  // Enter, 2 after this, and 1 after Isaac's, as the last line expects. Had the double click
  // approved two, none would be left to ask about.
  await clickTwice(next.getByRole("button", { name: "Approve" }));
  await next.waitFor({ state: "detached" });
  const third = findPost(page, "Isaac");
  await third.getByRole("button", { name: "Approve" }).click();
  await third.waitFor({ state: "detached" });
  await page.getByText("Approve 1 post?").waitFor();
});

test("Escape leaves the account settings as their buttons do", async ({ kivora }) => {
  const page = await openAs(kivora, "coteacher", "/account_settings");
  await page.getByLabel("Phone:").fill("555 0199");
  await page.getByRole("button", { name: "School Directory" }).press("Enter");
  await page.getByText("Include my display name").waitFor();
  // The first Escape goes from the directory back to the settings, the second leaves those. The
  // number must be stored by then, although no button to save it was pressed.
  await page.keyboard.press("Escape");
  await page.getByLabel("Phone:").waitFor();
  await page.keyboard.press("Escape");
  const person = () => personRow(kivora.service.db, DEMO.coteacher);
  await expect.poll(person).toMatchObject({ mobile_number: "555 0199" });
});

test("pictures that the connection kept back come with it", async ({ kivora }) => {
  const page = await comeAs(kivora, "teacher");
  // Must be in place before the class is opened, so that the pictures fail from their first
  // request on.
  await page.route("**/files/**", (route) => route.abort());
  await page.goto(`/#/class/${DEMO.room12}/person.chloe`);
  const work = page
    .getByRole("article")
    .first()
    .getByTestId(/^:item-item_page/);
  // Gives false while the picture is loading, 0 once it has failed, and its width in pixels once
  // it is there. Waiting for 0 therefore waits for the failure itself.
  const width = () => work.evaluate((picture: HTMLImageElement) => picture.complete && picture.naturalWidth);
  await expect.poll(width).toBe(0);
  const face = page.getByRole("button", { name: /^Amara/ }).locator("img");
  await face.waitFor({ state: "hidden" });
  await page.unroute("**/files/**");
  // Browsers say that they are online a moment before anything gets through.
  await page.route((await work.getAttribute("src"))!, (route) => route.abort(), { times: 1 });
  // Going offline and back makes the browser announce that it is online, which is the sign for the
  // page to ask for its pictures again.
  await page.context().setOffline(true);
  await page.context().setOffline(false);
  await expect.poll(width).toBeGreaterThan(0);
  await face.waitFor();
});

test("two teachers of a class share a device, and change places in its menu", async ({ kivora }) => {
  const page = await openAs(kivora, "coteacher", "/");
  // The second sign-in leaves the first account on the device, so the menu can offer it.
  await signIn(page, findAccount(kivora, "teacher@kivora.test"));
  await page.getByRole("article").first().waitFor();
  await page.getByTestId(":webapp-nav-summary").click();
  await page.getByTestId(":left-nav-summary").click();
  await page.getByRole("dialog").getByText("Jonas Lindqvist").click();
  await page.getByRole("article").first().waitFor();
  await expect.poll(() => whoIsSignedIn(page)).toBe("Jonas Lindqvist");
  expect(page.url()).toBe(`${kivora.url}/#/class/${DEMO.room12}`);
});

test("Back closes a dialog, and then leads back", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  await page.getByRole("button", { name: /^Chloe Baker/ }).click();
  await choose(page.getByRole("article").first(), "Edit Date");
  await page.getByRole("dialog").getByText("Edit Date").waitFor();
  // The first Back takes away the dialog and stays with the child; the second one leaves the child
  // for the class.
  await page.goBack();
  await page.getByRole("dialog").waitFor({ state: "detached" });
  expect(page.url()).toContain("person.chloe");
  await page.goBack();
  await page.waitForURL(`${kivora.url}/#/class/${DEMO.room12}`);
});
