import { readFileSync } from "node:fs";
import { join } from "node:path";
import { gzipSync } from "node:zlib";
import { inject } from "vitest";
import { DEMO_BLOGS } from "../service/blog/demo";
import { DEMO } from "../service/people/demo";
import * as allTables from "../src/strings/en";
import * as blogTables from "../src/strings/en/for_blogs";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

test("the first script is small enough for a slow connection", () => {
  const read = (file: string) => readFileSync(join(inject("page"), file));
  const scripts = [...String(read("index.html")).matchAll(/(?<!"later" content=)"(\/assets\/\S+\.js)"/g)];
  const bytes = scripts.reduce((sum, [, file]) => sum + gzipSync(read(file!)).length, 0);
  expect(bytes).toBeGreaterThan(0);
  // What only later screens need has come into it: look at the imports of `accounts`, `console` and `app`.
  expect(bytes / 1024).toBeLessThan(200);
});

test("what later screens need comes in a few compressed files", async ({ kivora }) => {
  const page = await kivora.open("/is_ok");
  const files = new Map<string, string | undefined>();
  page.on("response", (response) => {
    const { pathname } = new URL(response.url());
    if (/\.(js|css)$/.test(pathname)) files.set(pathname, response.headers()["content-encoding"]);
  });
  await page.goto("/");
  // It comes after all others.
  await expect.poll(() => [...files.keys()].some((file) => file.startsWith("/assets/editor"))).toBe(true);
  expect(files.size).toBeLessThan(60);
  expect([...files].find(([file]) => file.startsWith("/assets/index"))).toContain("br");
});

test("a class blog shows its first post with little more than it needs", async ({ kivora }) => {
  const page = await kivora.open("/is_ok");
  await page.addInitScript(() => {
    new MutationObserver((_changes, watch) => {
      if (!document.querySelector("article")) return;
      watch.disconnect();
      const files = performance.getEntriesByType("resource") as PerformanceResourceTiming[];
      const sight = {
        bytes: files
          .filter(({ name }) => /\.(js|css)$/.test(name))
          .reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0),
        askedFor: [...document.querySelectorAll("link")].map(({ href }) => href),
      };
      Object.assign(window, { sight });
    }).observe(document, { childList: true, subtree: true });
  });
  // The posts may be there before what stands around them.
  const posts = page.waitForResponse("**/blog/public/feed?*");
  await page.route("**/blog/public/get_dashboard_info?*", async (route) => {
    await (await posts).finished();
    await route.continue();
  });
  await page.goto(`/blog/${DEMO_BLOGS.open}/`);
  await page.locator("article").first().waitFor();
  const { bytes, askedFor } = await page.evaluate(
    () => (window as unknown as { sight: { bytes: number; askedFor: string[] } }).sight,
  );
  expect(askedFor.filter((file) => file.includes("side_column"))).toEqual([]);
  expect(bytes).toBeGreaterThan(0);
  // Something of the app has come along: look at the imports of `blog_main.tsx`.
  expect(bytes / 1024).toBeLessThan(155);
});

/** Of accounts a visitor meets nothing but the sign-in. */
const NEVER_OPENED = /account_settings_modal|device_printout/;

test("a class blog has the texts that its scripts ask for", () => {
  const read = (file: string) => readFileSync(join(inject("page"), file), "utf8");
  const scripts = new Map<string, string>();
  const follow = (code: string) => {
    for (const [, name = ""] of code.matchAll(/([\w.-]+-[\w-]{8}\.js)["'`]/g)) {
      if (scripts.has(name) || NEVER_OPENED.test(name)) continue;
      const script = read(`assets/${name}`);
      scripts.set(name, script);
      follow(script);
    }
  };
  follow(read("blog.html"));
  const code = [...scripts.values()].join("\n");
  expect(code).toContain("comments:addComment");
  const keysElsewhere = Object.entries(allTables)
    .filter(([table]) => !(table in blogTables))
    .flatMap(([table, texts]) =>
      Object.keys(texts).map((name) => `${table}:${name.replace(/_[a-z]+$/, "")}`),
    );
  // Their tables belong into `for_blogs.ts`.
  expect(keysElsewhere.filter((key) => code.includes(key))).toEqual([]);
});

test("the editor opens from its address with little more than it needs", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", "/");
  await page.goto("/is_ok");
  // What the page fetches for later would come in between on a busy machine.
  await page.addInitScript(() => (window.requestIdleCallback = () => 0));
  // Asked for by the editor's script, the canvas would come after that, and here never.
  const canvas = page.waitForRequest("**/assets/canvas-*.js");
  await page.route("**/assets/editor-*.js", async (route) => {
    await canvas;
    await route.continue();
  });
  const { item_id } = kivora.service.db.get<{ item_id: string }>(
    "SELECT item_id FROM item WHERE primary_item_type = 'collection'",
    {},
  )!;
  await page.goto(`/#/item/${item_id}/edit/class/${DEMO.room12}/user/${DEMO.teacher}`);
  await page.locator('[data-testid=":green-check"]:not([aria-disabled])').waitFor();
  const bytes = await page.evaluate(() =>
    (performance.getEntriesByType("resource") as PerformanceResourceTiming[])
      .filter(({ name }) => /\.(js|css)$/.test(name))
      .reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0),
  );
  // The journal's feeds, menus or a dialog have come along: look at what the editor imports, and at the groups of scripts
  // in vite.config.ts.
  expect(bytes).toBeGreaterThan(0);
  expect(bytes / 1024).toBeLessThan(450);
});
