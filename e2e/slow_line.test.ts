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
  expect(firstAsked.size).toBeGreaterThan(2);
});

test("a tab left open over a new build says what to do, and the next screen brings it", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", "/is_ok");
  // It has fetched nothing ahead.
  await page.addInitScript(() => (window.requestIdleCallback = () => 0));
  await page.goto(`/#/class/${DEMO.room12}`);
  await page.getByRole("article").first().waitFor();
  let isOld = true;
  await page.route("**/assets/*.js", (route) => (isOld ? route.fulfill({ status: 404 }) : route.continue()));
  await page.route(`${kivora.url}/`, async (route) => {
    if (route.request().isNavigationRequest()) isOld = false;
    const response = await route.fetch();
    const markup = await response.text();
    // Another name for the same script.
    await route.fulfill({ response, body: markup.replaceAll('src="/assets/', 'src="/./assets/') });
  });
  await page.getByRole("button", { name: "Class Settings" }).click();
  await page.getByText("Kivora has been updated.").waitFor();
  await page.getByRole("button", { name: "Cancel" }).click();
  await page.goto(`/#/class/${DEMO.room12}/progress-dashboard/skills`);
  await page.getByRole("heading", { name: "Skills" }).first().waitFor();
  expect(isOld).toBe(false);
});
