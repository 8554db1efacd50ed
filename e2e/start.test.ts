import { expect, test } from "./kivora";

test("the page opens", async ({ kivora }) => {
  const page = await kivora.open();
  expect(await page.title()).toBe("Kivora");
});
