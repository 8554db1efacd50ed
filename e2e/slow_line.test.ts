import { DEMO } from "../service/people/demo";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

const BREAK_MS = 4000;

test("a line that breaks while the journal loads takes no part of the page with it", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", "/is_ok");
  const begin = await (await page.request.get("/")).text();
  const firstAsked = new Map<string, number>();
  await page.route(/\/assets\/.*\.(js|css)$/, (route) => {
    const { pathname } = new URL(route.request().url());
    // Without those that the page itself names there is none.
    if (begin.includes(`="${pathname}"`)) return route.continue();
    if (!firstAsked.has(pathname)) firstAsked.set(pathname, Date.now());
    const isBroken = Date.now() - firstAsked.get(pathname)! < BREAK_MS;
    return isBroken ? route.abort("internetdisconnected") : route.continue();
  });
  await page.goto(`/#/class/${DEMO.room12}`);
  await page.getByRole("article").first().waitFor();
  await page.getByRole("button", { name: /^Messages/ }).waitFor();
  await page.getByTestId(":plus-button").waitFor();
  expect(firstAsked.size).toBeGreaterThan(5);
});
