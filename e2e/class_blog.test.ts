/*
 * Takes two teachers through a class blog in real pages and compares part of the result with the
 * service's database. In the first journey one class begins a blog with a password and publishes a
 * post, and a second class connects and reads it. A new password then shuts the second class out
 * until it connects again. The helpers act on the dialog in front, so each must be called when the
 * dialog it expects is there. The second journey holds back a reply about a class and leaves
 * meanwhile, to see that the late reply changes nothing.
 */
import type { Page } from "playwright-core";
import { DEMO } from "../service/people/demo";
import { Deferred } from "../src/core/utils/deferred";
import { expectAccessible } from "./accessibility";
import { confirm, findPost, openAs } from "./journal_page";
import { expect, test, type Kivora } from "./kivora";

/**
 * A locator looks again at each use, so after a dialog opens over another the same call finds the
 * newer one.
 */
const front = (page: Page) => page.getByRole("dialog").last();
/**
 * Without `exact`, "Connect to Blog" would also match "+ Connect to Blog".
 */
const press = (page: Page, name: string) => front(page).getByRole("button", { name, exact: true }).click();

async function typePassword(page: Page, password: string): Promise<void> {
  await front(page).getByPlaceholder("Password").fill(password);
  await press(page, "Save");
}

/**
 * The teacher's name becomes the blog's address too: "teacher" ends up at /blog/teacher, which
 * `connect` relies on. Without a password that step is passed over.
 */
async function beginBlog(kivora: Kivora, teacher: string, classId: string, password?: string): Promise<Page> {
  const page = await openAs(kivora, teacher, `/blog/${classId}`);
  await page.getByRole("button", { name: "Learn More" }).click();
  await press(page, "Set Up Public Blog");
  await front(page).getByLabel("Blog URL").fill(teacher);
  await press(page, "Next");
  if (password) {
    await front(page).getByLabel("Password protect class blog").click();
    await typePassword(page, password);
  }
  await press(page, "Next");
  await page.getByText("Congratulations -- your blog is set up!").waitFor();
  await press(page, "Done");
  await page.getByText("Tap the globe icon beneath any post").waitFor();
  return page;
}

/**
 * Works only for the blog that "teacher" began for Room 12, and starts from the dialog that lists
 * connected blogs.
 */
async function connect(page: Page, password: string): Promise<void> {
  await press(page, "+ Connect to Blog");
  // As its page shows it.
  const address = `${new URL(page.url()).origin}/blog/teacher`;
  // The slash at the end is typed on purpose: the dialog has to find the blog and show its address
  // without it.
  await front(page).getByLabel("Enter Blog URL").fill(`${address}/`);
  await front(page).getByText(address, { exact: true }).waitFor();
  await press(page, "Save");
  await front(page).getByPlaceholder("Password").fill(password);
  await press(page, "Save");
  await press(page, "Connect to Blog");
  await page.getByText("Your class is now connected to Room 12").waitFor();
}

test("a class begins a blog, and another one reads it while it knows the password", async ({ kivora }) => {
  // The class begins without that of the demo.
  kivora.service.db.run("DELETE FROM blog");
  // The mark is kept on each item, so deleting the blogs alone would leave posts marked.
  kivora.service.db.run("UPDATE item SET is_on_blog = 0");
  const page = await beginBlog(kivora, "teacher", DEMO.room12, "beans");
  await expectAccessible(page);
  const tabs = page.getByRole("navigation", { name: "Class" });
  await tabs.getByRole("button", { name: "Journal", exact: true }).click();
  await findPost(page, "Amara Okonkwo-Featherstone")
    .getByRole("button", { name: "Add Post to Blog" })
    .first()
    .click();
  await page.getByRole("button", { name: "Publish to Blog" }).click();

  const other = await beginBlog(kivora, "twoschools", DEMO.harbour);
  await other.getByRole("button", { name: "View Connected Blogs" }).click();
  await connect(other, "beans");
  await expectAccessible(other, "dialog");
  await press(other, "Done");
  await press(other, "Back");
  await press(other, "Exit");

  await other.getByRole("button", { name: "View Connected Blogs" }).click();
  await press(other, "Room 12");
  const post = other.getByRole("article");
  await post.getByText("Amara", { exact: true }).first().waitFor();
  // The journal has the full name, the blog only "Amara". The text is read once, so the wait above
  // has to come first: an empty post would pass as well.
  expect(await post.textContent()).not.toContain("Featherstone");

  await page.getByRole("button", { name: "Class Settings" }).click();
  await press(page, "Blog settings");
  await press(page, "Change Password");
  await typePassword(page, "more beans");
  // "Back" goes to the dialog in front, so the one for the password must be gone before.
  await page.getByPlaceholder("Password").waitFor({ state: "detached" });
  await press(page, "Back");
  await press(page, "Blog appearance");
  await front(page).getByLabel("Blog Description").fill("Our garden");
  await front(page).getByLabel("Blog Url").fill("our-garden");
  await press(page, "Back");
  // Families have the former one.
  await page.getByRole("button", { name: "Keep Current Url" }).click();
  await front(page).getByRole("button", { name: "Blog appearance" }).waitFor();
  expect(
    kivora.service.db.get("SELECT description, subdomain FROM blog WHERE class_id = @room12", DEMO),
  ).toEqual({
    description: "Our garden",
    subdomain: "teacher",
  });
  await other.reload();
  await confirm(other);
  await other.getByText("The blog's password has changed.").waitFor();

  await other.getByRole("button", { name: "Class Settings" }).click();
  await press(other, "Connected blogs");
  await connect(other, "more beans");
  await press(other, "Done");
  await press(other, "Back");
  await press(other, "Exit");
  await post.getByText("Amara", { exact: true }).first().waitFor();
  // One, not two: connecting again renews the connection instead of adding another.
  await other.getByText("Connected Blogs (1)").waitFor();
});

const LIBRARY = "/activities/library";

test("a blog asks for its class once, and brings nobody back who has gone on meanwhile", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", LIBRARY);
  const library = page.getByRole("heading", { name: "Resource Library" });
  await library.waitFor();
  const asked: string[] = [];
  const answer = new Deferred();
  await page.route("**/api/class/info_v2*", async (route) => {
    asked.push(route.request().url());
    await answer.promise;
    await route.continue();
  });
  // Only the hash changes, so the page is not loaded anew and the held request lives on.
  const go = (path: string) => page.evaluate((hash) => (window.location.hash = hash), path);
  // Listening begins before the move, or the request could be over before anybody waits for it.
  const request = page.waitForRequest("**/api/class/info_v2*");
  await go(`/blog/${DEMO.room12}`);
  await request;
  await go(LIBRARY);
  await library.waitFor();
  const reply = page.waitForResponse("**/api/class/info_v2*");
  answer.resolve();
  await (await reply).finished();
  await library.waitFor();
  expect(page.url()).toContain(LIBRARY);
  // Requests are noted before they are held, so a second one would count even if it never got a
  // reply.
  expect(asked).toHaveLength(1);
});
