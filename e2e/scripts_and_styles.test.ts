import { expect, test } from "./kivora";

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
