import type { Page } from "playwright-core";
import { DEMO } from "../service/people/demo";
import { confirm, findPost, openAs } from "./journal_page";
import { expect, test } from "./kivora";

/** The service does what it is asked, but its answer gets lost so many times. */
async function loseReplies(page: Page, address: string, times: number): Promise<void> {
  await page.route(
    address,
    async (route) => {
      await route.fetch();
      await route.abort();
    },
    { times },
  );
}

test("a comment whose reply is lost stands once, however often it is sent", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  const post = findPost(page, "Our first rule");
  const comments = () =>
    kivora.service.db.count("SELECT count(*) FROM item_comment WHERE text = 'Well said!'");
  await post.getByRole("button", { name: "Comment" }).click();
  await post.getByRole("textbox").fill("Well said!");
  await loseReplies(page, "**/api/item/add_comment", 2);
  await post.getByRole("textbox").press("Enter");
  await confirm(page);
  expect(comments()).toBe(1);
  await post.getByRole("button", { name: "Post", exact: true }).click();
  await post.getByRole("listitem").filter({ hasText: "Well said!" }).waitFor();
  expect(comments()).toBe(1);
});

test("a comment that one has begun outlives its page, until it is sent", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  const post = findPost(page, "Our first rule");
  const field = post.getByRole("textbox");
  await post.getByRole("button", { name: "Comment" }).click();
  await field.pressSequentially("It holds for gr");
  await page.reload();
  await expect.poll(() => field.inputValue()).toBe("It holds for gr");
  await field.press("End");
  await field.pressSequentially("own-ups, too");
  await page.keyboard.press("Enter");
  await post.getByRole("listitem").filter({ hasText: "It holds for grown-ups, too" }).waitFor();
  await page.reload();
  await post.getByRole("button", { name: "Comment" }).click();
  await field.pressSequentially("And");
  expect(await field.inputValue()).toBe("And");

  // A page that ends before it hears that the words have arrived doesn't offer them again.
  await page.route("**/api/item/add_comment", (route) => void route.fetch(), { times: 1 });
  await field.press("Enter");
  const hasArrived = () => kivora.service.db.has("SELECT 1 FROM item_comment WHERE text = 'And'");
  await expect.poll(hasArrived).toBe(true);
  await page.reload();
  await post.getByRole("listitem").filter({ hasText: "And" }).waitFor();
  expect(await field.count()).toBe(0);
});

test("archived activities leave the list, also when the first reply is lost", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `/activities/class/${DEMO.room12}`);
  const activity = page.getByRole("article", { name: "A Bean Grows" });
  await activity.waitFor();
  await loseReplies(page, "**/api/prompt/bulk_archive", 1);
  await page.getByRole("button", { name: "Bulk Archive Activities" }).click();
  await page.getByRole("dialog").getByRole("button", { name: "Archive Activities" }).click();
  await activity.waitFor({ state: "detached" });
});
