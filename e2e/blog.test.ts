/*
 * Plays the journeys of a class blog: visitors read, narrow, comment on and unlock it, and a
 * teacher approves comments and takes posts off. Visitors open it by its own address, and the part
 * after the hash holds the chosen student, folder, day or post, so most checks compare that part
 * with the posts on the screen. Comments by visitors stay pending until the teacher lets them in.
 * The long comment test relies on that order: write, sign out, approve as the teacher, then look
 * again as a new visitor.
 */
import type { Page } from "playwright-core";
import { DEMO_BLOGS } from "../service/blog/demo";
import { demoItemId } from "../service/journal/demo";
import { DEMO, DEMO_PASSWORD } from "../service/people/demo";
import { expectAccessible } from "./accessibility";
import { confirm, findPost, openAs } from "./journal_page";
import { expect, PHONE, test } from "./kivora";
import { recordASecond } from "./recording";

/**
 * Ends in a slash, so that a hash with a path can be put right behind it.
 */
const OPEN = `/blog/${DEMO_BLOGS.open}/`;
/**
 * Words of a post that the whole blog shows. Whether they are there tells if the list is narrowed.
 */
const BEAN = "First we put the bean";

/**
 * Expects the sign-in dialog to be open already and to be the only one. It returns when the dialog
 * has gone, so callers can go on with the page behind it.
 */
async function signIn(page: Page): Promise<void> {
  const dialog = page.getByRole("dialog");
  await dialog.getByLabel("Email").fill("family2@kivora.test");
  await dialog.getByLabel("Password").fill(DEMO_PASSWORD);
  await dialog.getByRole("button", { name: "Sign in" }).click();
  await dialog.waitFor({ state: "detached" });
}

/**
 * The part of the address from the hash on, with escapes resolved: "#!/student/a%20b" becomes
 * "#!/student/a b". Without a hash it is empty.
 */
const pathOf = (page: Page) => decodeURIComponent(new URL(page.url()).hash);

test("a visitor reads the blog of a class on a phone, and a post by itself", async ({ kivora }) => {
  const page = await kivora.open(OPEN, PHONE);
  const first = page.getByRole("article").first();
  await first.getByText(BEAN).waitFor();
  // Polled because reading a title doesn't wait, and the page may set it after the first post is
  // there.
  await expect.poll(() => page.title()).toBe("Room 12’s Garden Blog");
  // Last names mustn't reach a visitor. The check comes after the first post has appeared, as an
  // empty page would pass it too.
  expect(await page.getByRole("main").textContent()).not.toMatch(/Marchetti|Featherstone/);
  await expectAccessible(page);

  await first.getByRole("button", { name: /Amara/ }).click();
  const large = page.getByRole("dialog");
  await large.getByText("Kivora Item").waitFor();
  await large.getByText("I will save the beans").waitFor();
  // Phones have a button for it, which leads out of the post and not out of the blog.
  await page.goBack();
  await large.waitFor({ state: "detached" });
  await first.getByText(BEAN).waitFor();

  // As shared links write it, and as those of the app do.
  for (const sign of ["#!", "#"]) {
    // Each spelling is opened in a page of its own, so the second can't profit from what the first
    // has loaded.
    const link = await kivora.open(`${OPEN}${sign}/item/${demoItemId(2)}`, PHONE);
    await link.getByText("a lua era muito fina").waitFor();
    // Exactly one article: the link shows the post by itself and not the blog around it.
    await expect.poll(() => link.getByRole("article").count()).toBe(1);
  }
});

test("posts are narrowed to a student, a folder and a day, and the way back leads through them", async ({
  kivora,
}) => {
  const page = await kivora.open(OPEN);
  const posts = page.getByRole("article");
  // Looks only in the side panel, since the same names can also stand on buttons in the posts.
  const choose = (name: RegExp) => page.getByRole("complementary").getByRole("button", { name }).click();
  await choose(/^Beatriz/);
  await findPost(page, "a lua era muito fina").waitFor();
  await findPost(page, BEAN).waitFor({ state: "detached" });
  await choose(/^Select Folder/);
  await page
    .getByRole("dialog", { name: "Select Folder" })
    .getByRole("button", { name: /^Science/ })
    .click();
  // The folder is added to the student in the address instead of replacing them.
  await expect.poll(() => pathOf(page)).toBe("#!/student/person.beatriz/tag.3");
  await page.getByText("Filtering by:").waitFor();
  await expectAccessible(page);

  await choose(/^CALENDAR/);
  // A day, on the other hand, takes the place of both student and folder. That is why the bean
  // post, which they had hidden, shows up again.
  await expect.poll(() => pathOf(page)).toMatch(/^#!\/date\/\d+$/);
  await findPost(page, BEAN).waitFor();
  await page.goBack();
  // One step back restores both filters together, and the next line checks that the posts follow
  // the address.
  await expect.poll(() => pathOf(page)).toBe("#!/student/person.beatriz/tag.3");
  await findPost(page, BEAN).waitFor({ state: "detached" });
  // The folder was emptied since somebody kept its address.
  await page.evaluate(() => (window.location.hash = "#!/folder/tag.empty"));
  await page.getByText("No posts here.").waitFor();
  await page.getByRole("button", { name: "Reset" }).click();
  await findPost(page, BEAN).waitFor();
  // More than one post shows that the reset brought back the list and not just the post awaited
  // above.
  await expect.poll(() => posts.count()).toBeGreaterThan(1);

  await page.getByRole("button", { name: "Get Connected Blog QR Code" }).click();
  await page.getByRole("link", { name: "Open the QR code" }).waitFor();
  await expectAccessible(page, "dialog");
});

test("whoever has looked at one child's posts finds their words, and stands where they were", async ({
  kivora,
}) => {
  const page = await kivora.open(OPEN, PHONE);
  const [first, later] = [findPost(page, BEAN), findPost(page, "Three fish and no shark")];
  const words = first.getByLabel("Enter your comment");
  const goToBeatriz = async () => {
    // Setting the hash adds a step to the history, which the later way back needs. The wait for
    // the other post to vanish makes sure that the list has really changed.
    await page.evaluate(() => (window.location.hash = "#!/student/person.beatriz"));
    await later.waitFor({ state: "detached" });
  };
  await first.getByRole("button", { name: "Add comment" }).click();
  await words.fill("How tall it is!");
  await later.evaluate((post) => post.scrollIntoView());
  // Distance of the post from the top of the window, whichever side it lies on: a top of -40
  // counts as 40. The limit of 150 leaves room for small shifts.
  const placeOfLater = () => later.evaluate((post) => Math.abs(post.getBoundingClientRect().top));
  await expect.poll(placeOfLater).toBeLessThan(150);
  await goToBeatriz();
  // The narrowed list begins at its top, though the reader was further down in the other one.
  expect(await page.evaluate(() => window.scrollY)).toBe(0);
  await page.goBack();
  await expect.poll(placeOfLater).toBeLessThan(150);
  expect(await words.inputValue()).toBe("How tall it is!");

  // By whichever button they sign in, they go on with their words. Whoever comes after them begins anew.
  await goToBeatriz();
  await page.getByRole("button", { name: "Sign In" }).click();
  await signIn(page);
  await page.goBack();
  // The name field is only for visitors, so its absence shows that the form knows who has signed
  // in. The words in it must have stayed.
  await first.getByPlaceholder("First Name").waitFor({ state: "detached" });
  await expect.poll(() => words.inputValue()).toBe("How tall it is!");
  await page.getByRole("button", { name: "Kwame" }).click();
  await page.getByText("Sign Out", { exact: true }).click();
  await page.getByRole("button", { name: "Sign out", exact: true }).click();
  // Signing out has to close the begun comment. Only then does opening it anew show whether the
  // words were forgotten.
  await words.waitFor({ state: "detached" });
  await first.getByRole("button", { name: "Add comment" }).click();
  expect(await words.inputValue()).toBe("");
});

test("a grandfather and a parent comment, and the teacher lets them in", async ({ kivora }) => {
  const page = await kivora.open(OPEN, PHONE);
  const post = findPost(page, BEAN);
  // Fills in the words on each call, so it can be repeated after a refusal. The form must be open
  // already.
  const write = async (words: string) => {
    await post.getByLabel("Enter your comment").fill(words);
    await post.getByRole("button", { name: "Post", exact: true }).click();
  };
  await post.getByRole("button", { name: "Add comment" }).click();
  // Sent without a name on purpose: the page must ask for one and send nothing yet.
  await write("Bravo!");
  await page.getByText("Please enter your name.").waitFor();
  await confirm(page);
  await post.getByPlaceholder("First Name").fill("Nonno Carlo");
  await write("Bravo!");
  // Found anew at each use, so it covers the written comment now and the spoken one later, once
  // both are in the list.
  const waiting = post.getByRole("listitem").filter({ hasText: "Nonno Carlo (from blog)" });
  await waiting.getByText("(Pending Approval)").waitFor();

  await post.getByRole("button", { name: "Add comment" }).click();
  await post.getByRole("button", { name: "Add Voice Comment" }).click();
  await page.getByRole("button", { name: "Record voice" }).click();
  await recordASecond(page);
  await page.getByTestId(":done-recording").click();
  await page.getByRole("button", { name: "Save", exact: true }).click();
  await waiting.locator("audio").waitFor();

  // Whoever gives a comment up leaves no name to the next reader.
  await post.getByRole("button", { name: "Add comment" }).click();
  await post.getByPlaceholder("First Name").fill("Nonno Carlo");
  await post.getByRole("button", { name: "Cancel" }).click();

  // The words that somebody has begun stay while they sign in.
  await post.getByRole("button", { name: "Add comment" }).click();
  expect(await post.getByPlaceholder("First Name").inputValue()).toBe("");
  await post.getByLabel("Enter your comment").fill("From Accra, too!");
  await post.getByRole("button", { name: "Sign in to Kivora to like or comment" }).click();
  await signIn(page);
  await post.getByPlaceholder("First Name").waitFor({ state: "detached" });
  await post.getByRole("button", { name: "Post", exact: true }).click();
  await post.getByText("Kwame (from blog)").waitFor();
  // The written and the spoken comment. The parent's own one bears another name and doesn't count
  // here.
  await expect.poll(() => waiting.count()).toBe(2);

  await page.getByRole("button", { name: "Kwame Okonkwo" }).click();
  await page.getByRole("button", { name: "Sign Out" }).click();
  await page.getByTestId(":confirm-sign-out").click();
  await page.getByRole("button", { name: "Sign In" }).waitFor();

  const teacher = await openAs(kivora, "teacher", `/class/${DEMO.room12}/display/unapproved`);
  // Narrowed to the written words, so that only this comment is approved here. The spoken one is
  // left for the blog page below.
  const entry = teacher.getByTestId(":pending-feed-comment").filter({ hasText: "Bravo!" });
  await entry
    .getByText(/Nonno Carlo/)
    .first()
    .waitFor();
  await entry.getByTestId(":approve-comment").click();
  await entry.waitFor({ state: "detached" });

  const blog = await openAs(kivora, "teacher", `/blog/${DEMO.room12}`);
  // The spoken comment has no words to search for, so it is recognised by its player.
  const voice = findPost(blog, BEAN)
    .getByRole("listitem")
    .filter({ has: blog.locator("audio") });
  await voice.getByText("(Pending Approval)").waitFor();
  await voice.getByRole("button", { name: /^Approve/ }).click();
  await voice.getByText("(Pending Approval)").waitFor({ state: "detached" });
  // The panel writes "posts" and the header "Posts". The patterns tell them apart by that one
  // letter.
  const inPanel = blog
    .getByRole("navigation", { name: "Class" })
    .getByText(/^\d+ posts$/)
    .first();
  const inHeader = blog.getByText(/^\d+ Posts$/);
  // Reads the leading number: "12 posts" gives 12. After one removal, both places must then say
  // 11.
  const count = parseInt((await inPanel.textContent())!);
  expect(await inHeader.textContent()).toBe(`${count} Posts`);
  // The last post is taken, because the bean post comes first and is still needed for the new
  // visitor below.
  await blog.getByRole("article").last().getByRole("button", { name: "Remove Post from Blog" }).click();
  await blog.getByRole("button", { name: "Remove from Blog" }).click();
  await expect.poll(() => inPanel.textContent()).toBe(`${count - 1} posts`);
  await expect.poll(() => inHeader.textContent()).toBe(`${count - 1} Posts`);
  // The folder and the student are appended to the address of the blog page, so this opens with
  // both filters set at once.
  await blog.goto(`${blog.url()}/folder/tag.empty/person.felix`);
  await blog.getByText("There are no blog posts by Felix in this folder yet.").waitFor();

  const other = await kivora.open(OPEN, PHONE);
  // A visitor who hasn't signed in sees the two comments that were approved, but not the parent's,
  // which nobody has let in.
  await expect.poll(() => findPost(other, BEAN).getByText("Nonno Carlo (from blog)").count()).toBe(2);
  expect(await findPost(other, BEAN).getByText("Kwame (from blog)").count()).toBe(0);
});

test("a protected blog asks for its password first, and then leads on", async ({ kivora }) => {
  const page = await kivora.open(`/blog/${DEMO_BLOGS.protected}/#!/student/${DEMO.student}`);
  const field = page.getByPlaceholder("Enter password");
  await field.waitFor();
  // The wanted path is kept whole behind the password step, and its own leading slash makes the
  // second of the two. After the right password, only that path remains.
  expect(pathOf(page)).toBe(`#!/password//student/${DEMO.student}`);
  // Before the password is given, the title must not yet tell whose blog it is.
  await expect.poll(() => page.title()).toBe("Kivora Blog");
  await expectAccessible(page);
  await field.fill("butterfly");
  await field.press("Enter");
  await page.getByText("This password is wrong.").waitFor();
  await confirm(page);
  await field.fill(DEMO_BLOGS.password);
  await page.getByRole("button", { name: "Enter" }).click();
  await page.getByText("In my book a plant can talk.").waitFor();
  expect(pathOf(page)).toBe(`#!/student/${DEMO.student}`);
  // The password isn't asked for again after a reload: the post is looked for right away.
  await page.reload();
  const post = findPost(page, "In my book a plant can talk.");

  // What somebody is writing when the password changes waits for them behind it.
  await post.getByRole("button", { name: "Add comment" }).click();
  await post.getByPlaceholder("First Name").fill("Nonno Carlo");
  await post.getByLabel("Enter your comment").fill("So does my cactus!");
  const { db, secrets } = kivora.service;
  // The column holds the sealed form, so the new password has to be sealed before it is written.
  const password = secrets.seal("damselfly");
  // The version changes together with the password. The page that was let in with the former one
  // must then ask again as soon as it sends something.
  db.run("UPDATE blog SET password = @password, password_version = 2 WHERE subdomain = @protected", {
    password,
    protected: DEMO_BLOGS.protected,
  });
  const send = () => post.getByRole("button", { name: "Post", exact: true }).click();
  // This first press leads to the password field instead of posting. The second one, after the new
  // password, sends the same words, which aren't filled in again.
  await send();
  await field.fill("damselfly");
  await field.press("Enter");
  await send();
  await post.getByText("So does my cactus!").waitFor();

  // Neither a blog that isn't there nor a post that isn't shown leaves one waiting.
  const nowhere = await kivora.open("/blog/nobody/");
  await nowhere.getByText("There is no blog at this address").waitFor();
  // This item exists in the journal but isn't on the blog, so the page has to say so and offer a
  // way to the posts that are.
  const unshown = await kivora.open(`${OPEN}#!/item/${demoItemId(7)}`);
  await unshown.getByText("This post isn’t on the blog.").waitFor();
  await unshown.getByRole("button", { name: "See All Posts" }).click();
  await unshown.getByText(BEAN).waitFor();
});
