import { readFileSync } from "node:fs";
import { join } from "node:path";
import { gzipSync } from "node:zlib";
import { inject } from "vitest";
import { expect, test } from "./kivora";

test("the first script is small enough for a slow connection", () => {
  const read = (file: string) => readFileSync(join(inject("page"), file));
  const scripts = [...String(read("index.html")).matchAll(/"(\/assets\/\S+\.js)"/g)];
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
  await expect.poll(() => [...files.keys()].some((file) => file.startsWith("/assets/editor"))).toBe(true);
  expect(files.size).toBeLessThan(40);
  expect([...files].find(([file]) => file.startsWith("/assets/index"))).toContain("br");
});
