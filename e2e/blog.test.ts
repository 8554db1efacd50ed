import { DEMO_BLOGS } from "../service/blog/demo";
import { demoItemId } from "../service/journal/demo";
import { expectAccessible } from "./accessibility";
import { expect, PHONE, test } from "./kivora";

const OPEN = `/blog/${DEMO_BLOGS.open}/`;

test("a visitor reads the blog of a class on a phone, and a post by itself", async ({ kivora }) => {
  const page = await kivora.open(OPEN, PHONE);
  const first = page.getByRole("article").first();
  await first.getByText("First we put the bean in a jar").waitFor();
  expect(await page.title()).toBe("Room 12’s Garden Blog");
  expect(await page.getByRole("main").textContent()).not.toMatch(/Marchetti|Featherstone/);
  await expectAccessible(page);

  await first.getByRole("button", { name: /Amara/ }).click();
  const large = page.getByRole("dialog");
  await large.getByText("Kivora Item").waitFor();
  await large.getByText("I will save the beans").waitFor();
  await large.getByRole("button", { name: "Exit" }).click();
  await large.waitFor({ state: "detached" });

  // As shared links write it, and as those of the app do.
  for (const sign of ["#!", "#"]) {
    const link = await kivora.open(`${OPEN}${sign}/item/${demoItemId(2)}`, PHONE);
    await link.getByText("a lua era muito fina").waitFor();
    expect(await link.getByRole("article").count()).toBe(1);
  }
});
