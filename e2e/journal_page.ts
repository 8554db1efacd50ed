import type { Locator, Page } from "playwright-core";
import type { Kivora } from "./kivora";
import { pass } from "./post_page";

export { openAs } from "./sign_in";

export const findPost = (page: Page, words: string): Locator =>
  page.getByRole("article").filter({ hasText: words });

/** Only the posts around the window are kept: scrolls down until this is among them. */
export async function scrollTo(target: Locator): Promise<void> {
  const page = target.page();
  await page.getByRole("article").first().waitFor();
  await page.mouse.move(800, 500);
  while (!(await target.isVisible())) {
    await page.mouse.wheel(0, 400);
    await pass(page, 50);
  }
}

export async function choose(post: Locator, option: string): Promise<void> {
  await post.getByRole("button", { name: "More options" }).click();
  const entry = post.page().getByRole("menuitem", { name: option, exact: true });
  // Playwright scrolls the page where an entry lies over the header, and the menu moves with it. It is pressed after that.
  await entry.scrollIntoViewIfNeeded();
  await entry.click();
}

/** Of the dialog in front. */
export const save = (page: Page) => page.getByRole("button", { name: "Save", exact: true }).last().click();

/** Presses "OK" in an alert. */
export const confirm = (page: Page) => page.getByTestId(":alert-confirm-button").click();

export const tick = (page: Page, name: string): Locator => page.getByRole("checkbox", { name });

interface StoredPost {
  item_id: string;
  share_token: string;
  create_date: number;
}

/** By the beginning of its caption. */
export function storedPost({ service }: Kivora, caption: string): StoredPost {
  return service.db.get<StoredPost>(
    "SELECT item.* FROM item JOIN item_page USING (item_id) WHERE caption LIKE @caption || '%'",
    { caption },
  )!;
}

/** Nobody has heard of the post yet. Answers what approves it. */
export function holdBack(kivora: Kivora, caption: string): () => void {
  const { db, now } = kivora.service;
  const { item_id } = storedPost(kivora, caption);
  const approve = (approval_status: 0 | 1) =>
    db.change("item", { item_id, approval_status, create_date: now() });
  approve(0);
  for (const table of ["news", "item_seen"])
    db.run(`DELETE FROM ${table} WHERE item_id = @item_id`, { item_id });
  return () => approve(1);
}
