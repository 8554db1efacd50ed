import type { Page, Route } from "playwright-core";

/** What is sent there next arrives, but its answer doesn't, and nothing gets through from then on. Answers what mends that. */
export async function breakLine(page: Page, address: string): Promise<() => Promise<void>> {
  const drop = (route: Route) => route.abort();
  const answer = async (route: Route) => {
    await route.fetch();
    await page.route("**/*", drop);
    await route.abort();
  };
  await page.route(`**/api/${address}`, answer, { times: 1 });
  return () => page.unroute("**/*", drop);
}
