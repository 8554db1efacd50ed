import type { Page } from "playwright-core";

/** Refuses the next query with these words. After other failures the page would try again by itself. */
export async function refuseOnce(page: Page, words: string): Promise<void> {
  let isOver = false;
  await page.route("**/kv2_gql", (route) => {
    if (isOver || !route.request().postData()?.includes(words)) return route.fallback();
    isOver = true;
    return route.fulfill({ status: 400, body: "{}" });
  });
}
