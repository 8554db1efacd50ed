/*
 * Plays teacher, family and student in browser pages and checks what their notifications and
 * counts show. A test puts or deletes rows straight in the service's database, then waits until
 * the page shows the difference. The pages learn of a change by a press on a button, a fresh load,
 * or their own clock being moved one poll interval on, so the row has to be there before that
 * step.
 */
import { demoItemId } from "../service/journal/demo";
import { DEMO, DEMO_CODES } from "../service/people/demo";
import { BADGE_POLL_INTERVAL_MS } from "../src/console/constants/limits";
import { expectAccessible } from "./accessibility";
import { expect, PHONE, test, type Kivora } from "./kivora";
import { holdBack } from "./journal_page";
import { openAs } from "./sign_in";

/**
 * The id is made from the text, so two comments in one test need different texts to be two rows.
 * The row is stored as approved, so no teacher has to act on it first.
 */
function comment({ service }: Kivora, text: string): void {
  service.db.put("item_comment", {
    comment_id: `comment.${text}`,
    item_id: demoItemId(1),
    class_id: DEMO.room12,
    author_id: DEMO.family,
    text,
    is_approved: 1,
    create_date: service.now(),
  });
}

test("a teacher reads what is new in the class, and hears of what comes meanwhile", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  const badge = page.getByTestId(":notifications-tab-unread-count");
  await expect.poll(() => badge.textContent()).toBe("4");
  await page.getByTestId(":notifications-tab").click();
  const lines = page.getByTestId(":notification-list-item");
  await lines.getByText("4 posts wait for your approval").waitFor();
  await expect.poll(() => badge.textContent()).toBe("");
  await expectAccessible(page);

  comment(kivora, "So tall!");
  // Whoever opens the menu wants to know how things stand.
  await page.getByTestId(":webapp-nav-summary").click();
  await page.keyboard.press("Escape");
  await page.getByRole("button", { name: "Refresh" }).click();
  await lines.getByText("So tall!").click();
  await page.getByRole("dialog").getByText("Day 12").first().waitFor();
  await page.keyboard.press("Escape");
  // Somebody has deleted the post since.
  await page.route("**/api/item_v2?*", (route) => route.fulfill({ status: 404, body: "{}" }), { times: 1 });
  // The route answers a single request with 404. This press meets the missing post, and later ones
  // reach the service again.
  await lines.getByText("So tall!").click();
  await page.getByRole("button", { name: "OK", exact: true }).click();

  await lines.getByText("1 family member waits to be let in").click();
  await page.getByRole("dialog").getByText("Ben Baker").waitFor();
  await page.keyboard.press("Escape");
  await lines.getByText("4 posts wait for your approval").click();
  await page.waitForURL(/display\/unapproved/);
});

test("what a badge counts comes to the page with it", async ({ kivora }) => {
  const approve = holdBack(kivora, "The first green leaves!");
  // More posts pass before the family's eyes than come meanwhile.
  kivora.service.db.run("DELETE FROM item_seen");
  const [teacher, family] = [
    await openAs(kivora, "coteacher", `/class/${DEMO.room12}`, { hasOwnClock: true }),
    await openAs(kivora, "family", "/family/feed", { hasOwnClock: true }),
  ];
  const felix = teacher.getByRole("listitem").filter({ hasText: /Felix Marchetti\d+ posts/ });
  const before = await felix.textContent();
  await family.getByText("You’re caught up on the latest!").waitFor();
  const post = family.getByText("The first green leaves!");
  // That a post is missing can be told only once the feed has come to its end, which the wait
  // above makes sure of. The same locator finds the post after the approval.
  expect(await post.count()).toBe(0);
  approve();
  // Both pages run on clocks of their own, so a whole interval passes at once and the poll falls
  // due without a real wait.
  for (const page of [teacher, family]) await page.clock.runFor(BADGE_POLL_INTERVAL_MS);
  await post.waitFor();
  await expect.poll(() => felix.textContent()).not.toBe(before);

  // Nobody has asked for these numbers, and so nobody is told that they don't come.
  let tries = 0;
  // Counts each request and lets it fail. More than one try shows that the page goes on asking
  // after a failure.
  await teacher.route("**/students_filter*", (route) => {
    tries++;
    return route.abort();
  });
  comment(kivora, "So green!");
  await teacher.clock.runFor(BADGE_POLL_INTERVAL_MS);
  await expect.poll(() => tries).toBeGreaterThan(1);
  // A click waits until nothing covers the button, so a message about the failed requests lying
  // over the page would stop the test here.
  await felix.getByRole("button", { name: /^Felix/ }).click();
  await teacher.waitForURL(/person\.felix/);
});

test("a family reads its notifications on a phone", async ({ kivora }) => {
  const page = await openAs(kivora, "family", "/parent/notifications", PHONE);
  const lines = page.getByTestId(":notification-list-item");
  await lines.getByText("Connection approved!").click();
  await page.waitForURL(/family\/feed/);

  kivora.service.db.run("DELETE FROM news");
  await page.getByRole("button", { name: "Notifications" }).click();
  await page.getByText("Notifications about journal updates will appear here").waitFor();
});

test("older links to messages lead to the list of conversations, and back to the class", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/inbox/class/${DEMO.room12}/conversation/conv.1`);
  // Joins keys and values of the session storage into one string, so the check doesn't depend on
  // the key that holds the address.
  const referrer = () => page.evaluate(() => Object.entries(sessionStorage).flat().join(" "));
  await expect.poll(referrer).toContain(`/#/class/${DEMO.room12}`);
  await page.goBack();
  await page.getByTestId(":class-feed").waitFor();
});

test("a student reads on the class's device what others say about their work", async ({ kivora }) => {
  comment(kivora, "Who watered it?");
  const page = await kivora.open("/#/student/login", PHONE);
  await page.getByPlaceholder("TEXT CODE").fill(DEMO_CODES.room12);
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "Felix Marchetti" }).click();
  await page.getByRole("button", { name: "Sign In" }).click();
  await page.getByTestId(":notifications-tab-mobile").click();
  const line = page.getByTestId(":notification-list-item").filter({ hasText: "Who watered it?" });
  await line.getByText("commented on your post").click();
  await page.getByRole("dialog").getByText("Who watered it?").waitFor();
});
