/*
 * Opens single posts by the links of e-mails and of shares, and checks what whoever follows them
 * gets to see: signed in or not, without access, or within another site. Each post is looked up in
 * the service's database by its caption, which gives the id and token for the address. Some tests
 * also change rows while a browser is open, and then open the link anew. The last test starts from
 * a feed instead and follows a post through approval, deletion and editing.
 */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { DEMO } from "../service/people/demo";
import { choose, findPost, openAs, storedPost } from "./journal_page";
import { expect, test } from "./kivora";
import { pressDone, waitForCanvas } from "./post_page";
import { waitForSignInPage } from "./sign_in";

const BEAN = "First we put the bean";
const BOOK = "In my book a plant can talk";
const modalTitle = ":modal-title-1up-view";

test.for<[name: string, caption: string, feed: RegExp]>([
  ["teacher", BEAN, /#\/class\/class\.room-12\/person\.\w+$/],
  ["family", BEAN, /#\/family\/journals\/person\.felix\/class\.room-12$/],
  ["student", BOOK, /#\/student\/feed\/class\.reading-club\/person\.mateo$/],
])("the link of an e-mail opens the post over its feed: %s", async ([name, caption, feed], { kivora }) => {
  const { item_id } = storedPost(kivora, caption);
  const page = await openAs(kivora, name, `/item/${item_id}`);
  await page.getByTestId(modalTitle).waitFor();
  // The address has turned into that of the feed while the post still lies over it, so closing the
  // post must leave it as it is.
  expect(page.url()).toMatch(feed);
  await page.keyboard.press("Escape");
  await page.getByTestId(modalTitle).waitFor({ state: "detached" });
  expect(page.url()).toMatch(feed);
});

test("whoever isn't signed in comes back to the post, and strangers don't get to it", async ({ kivora }) => {
  const { item_id } = storedPost(kivora, BEAN);
  const { db, now } = kivora.service;
  // Each text has 303 characters, a number and thirty times the same ten, so that nine of them
  // push the eighth below the window. The dates differ by the number, which gives them a definite
  // order.
  for (let number = 1; number <= 9; number++) {
    db.put("item_comment", {
      comment_id: `comment.${number}`,
      item_id,
      class_id: DEMO.room12,
      author_id: DEMO.teacher,
      text: `${number}. ${"And then? ".repeat(30)}`,
      is_approved: 1,
      create_date: now() + number,
    });
  }
  const page = await kivora.open(`/#/item/${item_id}`);
  await page.getByTestId(":login-teacher-role").click();
  await page.getByLabel("Email").fill("teacher@kivora.test");
  await page.getByLabel("Password", { exact: true }).fill("learning-journal");
  await page.keyboard.press("Enter");
  await page.getByTestId(modalTitle).waitFor();
  // The link to a comment leads down to it, below the large post.
  const comment = page.getByRole("dialog").getByText("8. And then?");
  const { height } = page.viewportSize()!;
  // Only if the comment starts below the window does its arrival there prove that the link led to
  // it.
  await expect.poll(async () => (await comment.boundingBox())!.y).toBeGreaterThan(height);
  await page.goto(`/#/item/${item_id}/comment/comment.8`);
  // A comment without a box yields undefined, which fails the comparison, so the poll asks again.
  await expect.poll(async () => (await comment.boundingBox())?.y).toBeLessThan(height);

  const stranger = await openAs(kivora, "student", `/item/${item_id}`);
  await stranger.getByText("does not have access").waitFor();
  // Counting doesn't wait. Before the refusal is on the screen, zero would prove nothing.
  expect(await stranger.getByText(BEAN).count()).toBe(0);
});

test("a family that isn't signed in likes and comments on the post of an e-mail by signing in", async ({
  kivora,
}) => {
  const { item_id, share_token } = storedPost(kivora, BEAN);
  // A like that is already stored could turn the button into Remove Like before anybody presses
  // it.
  kivora.service.db.run("DELETE FROM item_like WHERE item_id = @item_id", { item_id });
  const link = `/#/comments/${item_id}?${new URLSearchParams({ share_token, role: "parent", nc_author: "Felix" })}`;
  const page = await kivora.open();
  const post = page.getByRole("dialog");
  for (const [button, done] of [
    ["Add Like", post.getByRole("button", { name: "Remove Like" })],
    ["Add Comment", post.getByRole("textbox")],
  ] as const) {
    // The first round ends signed in, and the second has to begin signed out again. Without the
    // wait, the link could open while the sign-out is still under way.
    await page.goto("/#/logout");
    await waitForSignInPage(page);
    await page.goto(link);
    await page.getByText("to see all of Felix’s work.").waitFor();
    await page.getByRole("button", { name: button }).click();
    await page.getByLabel("Email").fill("family@kivora.test");
    await page.getByLabel("Password", { exact: true }).fill("learning-journal");
    await page.keyboard.press("Enter");
    await page.getByTestId(modalTitle).waitFor();
    // What was pressed before signing in must now have its effect without another press: the like
    // is given, or the field for a comment is there.
    await done.waitFor();
  }
});

test("a shared post shows the work alone, as long as it may be seen", async ({ kivora }) => {
  const { service, url } = kivora;
  const { item_id, share_token } = storedPost(kivora, "Na segunda-feira");
  const link = (token: string) =>
    `/pages/shared_item?${new URLSearchParams({ item_id, share_token: token, mode: "share" })}`;
  const page = await kivora.open(link(share_token));
  await page.getByText("Na segunda-feira").waitFor();
  await page.getByRole("button", { name: "next page" }).click();
  await page.getByText("Na sexta-feira").waitFor();
  const words = await page.locator("body").innerText();
  expect(words).not.toMatch(/Beatriz|Room 12|I saw it too|moon watcher/);

  // Within a page of another site, where ours may store nothing.
  const frame = `<iframe src="${url}/#/item/${item_id}/share/${share_token}"></iframe>`;
  const site = createServer((_, reply) => reply.setHeader("content-type", "text/html").end(frame));
  // Port 0 lets the system pick a free one, which address() can name only once the server listens.
  await new Promise<void>((done) => site.listen(0, "127.0.0.1", done));
  await page.goto(`http://127.0.0.1:${(site.address() as AddressInfo).port}/`);
  await page.frameLocator("iframe").getByText("Na segunda-feira").waitFor();
  site.close();

  await page.goto(link("guessed"));
  await page.getByText("This post can’t be shown.").waitFor();
  // The token stays the right one here; the status of the post alone must be enough to close the
  // link.
  service.db.run("UPDATE item SET approval_status = -2 WHERE item_id = @item_id", { item_id });
  await page.goto(link(share_token));
  await page.getByText("This post can’t be shown.").waitFor();
  await page.getByText("Go to Kivora").click();
  await page.getByText("I'm a Teacher").waitFor();

  // Only what a connection brings is worth another try.
  service.db.run("UPDATE item SET approval_status = 1 WHERE item_id = @item_id", { item_id });
  // An aborted request fails without any answer from the service, as with a lost connection. The
  // route has to stand before the page asks, and be gone before the second try.
  await page.route("**/api/item_v2?**", (request) => request.abort());
  await page.goto(link(share_token));
  await page.getByText("Could not connect to Kivora").waitFor();
  await page.unrouteAll();
  await page.getByRole("button", { name: "Try Again" }).click();
  await page.getByText("Na segunda-feira").waitFor();
});

test("a teacher decides about a waiting post where it is open large, and comes back there after a change", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/display/unapproved`);
  const open = async (words: string) => {
    await findPost(page, words).getByTestId(":open-item-modal").click();
    await page.getByTestId(modalTitle).waitFor();
  };
  await open("The snail race.");
  await page.getByTestId(":delete-item-1up").click();
  // Cancel must leave the post alone: it can still be approved next, and its row is still there
  // below.
  await page.getByRole("button", { name: "Cancel" }).click();
  await page.getByTestId(":approve-item-1up").click();
  await page.getByTestId(modalTitle).waitFor({ state: "detached" });
  await findPost(page, "The snail race.").waitFor({ state: "detached" });

  await open("It was still warm.");
  await page.getByTestId(":delete-item-1up").click();
  await page.getByTestId(":warning-confirmation-btn").click();
  await page.getByTestId(modalTitle).waitFor({ state: "detached" });
  await findPost(page, "It was still warm.").waitFor({ state: "detached" });
  expect(storedPost(kivora, "It was still warm.")).toBeUndefined();
  expect(storedPost(kivora, "The snail race.")).toMatchObject({ approval_status: 1 });

  const journal = `/class/${DEMO.room12}/person.chloe`;
  await page.goto(`/#${journal}`);
  await findPost(page, "My fish have a song").getByTestId(":open-item-modal").click();
  await choose(page.getByRole("dialog", { name: "Chloe Baker's Post" }), "Edit Post");
  await waitForCanvas(page);
  await pressDone(page);
  await page.getByTestId(modalTitle).getByText("Chloe").waitFor();
  // The whole address counts: the way back leads to the journal, not to the waiting posts where
  // the test began.
  expect(page.url()).toBe(`${kivora.url}/#${journal}`);
});
