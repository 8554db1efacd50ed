import { DEMO } from "../service/school/demo";
import { finish, openEditor, press, show, storePost } from "./creative_tools_page";
import { expect, test } from "./served_piece";

test("a post is discussed beside its pages, and nothing that was written is lost", async ({ pieces }) => {
  const page = await openEditor(pieces, {}, {}, { person: DEMO.teacher, role: "teacher" });
  const item = await storePost(pieces, await finish(page));
  await show(page, { editedItem: { ...item, comments: [] } }, "teacher");
  await press(page, ":toggle-comments-modal");
  await page.getByText("There are no comments on this post.").waitFor();

  // The connection fails once.
  await page.route("**/api/item/add_comment*", (route) => route.abort());
  const field = page.getByPlaceholder("Enter your comment");
  const long = `${"So many roots! ".repeat(12)}!`;
  await field.fill(long);
  await field.press("Enter");
  await page.getByTestId(":error-alert-ok-button").click();
  await page.keyboard.press("Escape");
  await press(page, ":toggle-comments-modal");
  expect(await field.inputValue()).toBe(long);
  // A closed tab keeps the words for who wrote them, and for nobody else.
  await show(page, { editedItem: { ...item, comments: [] } }, "teacher");
  await press(page, ":toggle-comments-modal");
  expect(await field.inputValue()).toBe(long);
  await page.unroute("**/api/item/add_comment*");
  await press(page, ":post-comment-btn");
  const cards = page.getByRole("article");
  await cards.getByText(`${long.slice(0, 180)}…`).waitFor();
  await press(page, ":show-expand-btn");
  await cards.getByText(long).waitFor();

  await press(page, ":add-voice-comment");
  await page.getByText(/0:0[1-9]/).waitFor();
  await page.keyboard.press("Escape");
  await press(page, ":done-recording");
  await cards.nth(1).locator("audio").waitFor();

  const choose = async (card: number, action: string) => {
    await cards.nth(card).getByTestId(":openMoreOptionsMenu").click();
    await page.getByRole("menuitem", { name: action }).click();
  };
  await choose(0, "Edit");
  await page.getByRole("textbox").first().fill("Well drawn");
  await page.keyboard.press("Enter");
  await cards.getByText("Well drawn").waitFor();
  await choose(1, "Delete");
  await expect.poll(() => cards.count()).toBe(1);
});
