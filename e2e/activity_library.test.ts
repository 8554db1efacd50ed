import { openAs } from "./sign_in";
import { expect, test } from "./kivora";

test("a teacher searches the library, saves an activity and finds it in their own", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", "/activities/library");
  const library = page.frameLocator("#js-library-v2-iframe");
  await library.locator(".card").first().waitFor();

  // The address follows the pages, so that it can be shared and gone back to.
  await library.getByRole("searchbox").fill("bean DAY");
  await library.getByRole("searchbox").press("Enter");
  await library.locator(".card").first().waitFor();
  await expect
    .poll(() => library.locator(".card .name").allTextContents())
    .toEqual(["How Does a Bean Grow?"]);
  await expect.poll(() => page.url()).toContain("query=bean");

  const heart = library.getByRole("button", { name: "Save Activity" });
  await heart.click();
  await page.getByText("How Does a Bean Grow? saved to My Library").waitFor();
  expect(await heart.getAttribute("aria-pressed")).toBe("true");

  await page.getByRole("tab", { name: "My Library" }).click();
  await library.locator(".card", { hasText: "How Does a Bean Grow?" }).waitFor();
  await expect.poll(() => page.url()).toMatch(/library\?my_library$/);
  await page.goBack();
  await expect.poll(() => library.locator(".card").count()).toBe(1);
  await expect.poll(() => page.url()).toContain("query=bean");
});
