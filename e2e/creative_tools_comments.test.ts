import { DEMO } from "../service/people/demo";
import { choose, confirm, findPost, openAs, storedPost } from "./journal_page";
import { expect, test } from "./kivora";
import { waitForCanvas } from "./post_page";
import { recordASecond } from "./recording";

test("a post is discussed beside its pages, and its journal knows of it", async ({ kivora }) => {
  const { item_id } = storedPost(kivora, "First we put the bean");
  kivora.service.db.run(
    "UPDATE item_comment SET is_approved = 0 WHERE item_id = @item_id AND is_blog_comment = 0",
    { item_id },
  );
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  const post = findPost(page, "First we put the bean");
  const waiting = page.getByText(/\d+ unapproved posts/);
  const count = parseInt(await waiting.innerText(), 10);
  await choose(post, "Edit Post");
  await waitForCanvas(page);
  const panel = page.getByRole("dialog", { name: "Comments" });
  const cards = panel.getByRole("article");
  const change = async (card: number, action: string) => {
    await cards.nth(card).getByTestId(":openMoreOptionsMenu").click();
    await page.getByRole("menuitem", { name: action }).click();
  };
  await cards.getByText("(Pending Approval)").waitFor();
  await change(0, "Approve");
  await cards.getByText("(Pending Approval)").waitFor({ state: "detached" });

  // What doesn't arrive stands there again after the page was closed, for who wrote it.
  const field = panel.getByPlaceholder("Enter your comment");
  const long = `${"So many roots! ".repeat(12)}!`;
  await page.route("**/api/item/add_comment*", (route) => route.abort());
  await field.fill(long);
  await field.press("Enter");
  await confirm(page);
  await page.reload();
  await expect.poll(() => field.inputValue()).toBe(long);
  await page.unroute("**/api/item/add_comment*");
  await panel.getByTestId(":post-comment-btn").click();
  await cards.getByText(`${long.slice(0, 180)}…`).waitFor();
  await panel.getByTestId(":show-expand-btn").click();
  await cards.getByText(long).waitFor();

  await panel.getByTestId(":add-voice-comment").click();
  await recordASecond(page);
  await page.keyboard.press("Escape");
  await panel.getByTestId(":done-recording").click();
  await cards.nth(3).locator("audio").waitFor();

  await change(2, "Edit");
  await panel.getByRole("textbox").first().fill("Well drawn");
  await page.keyboard.press("Enter");
  await cards.getByText("Well drawn").waitFor();
  await change(3, "Delete");
  await page.getByTestId(":warning-confirmation-btn").click();
  await expect.poll(() => cards.count()).toBe(3);

  await page.keyboard.press("Escape");
  await page.getByTestId(":exit-button").click();
  await post.getByText("Well drawn").waitFor();
  expect(parseInt(await waiting.innerText(), 10)).toBe(count - 1);
});
