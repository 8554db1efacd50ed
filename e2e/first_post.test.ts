/*
 * Follows one post through its whole life, with a browser for each person who meets it: the
 * student on a tablet, the teacher on a desktop, two families on phones. Helpers sign the student
 * in, make the drawing and add pages, and the long test at the end joins them. Its steps build on
 * one another, because they concern the same post. The caption "It grew in a jar." is how that
 * post is found in the different feeds.
 */
import { join } from "node:path";
import type { BrowserContextOptions, Page } from "playwright-core";
import sharp from "sharp";
import { DEMO, DEMO_CODES } from "../service/people/demo";
import type { ItemRecord } from "../src/core/records/item";
import { expect, PHONE, test, type Kivora } from "./kivora";
import { draw, pass, pressDone, pressNext, waitForCanvas, waitForFeed, waitForUploads } from "./post_page";
import { finishRecording, recordASecond } from "./recording";
import { findAccount, openAs } from "./sign_in";

// With all that moves, as most people see it.
const TABLET: BrowserContextOptions = {
  viewport: { width: 820, height: 1180 },
  hasTouch: true,
  reducedMotion: null,
};
const DESKTOP: BrowserContextOptions = { viewport: { width: 1440, height: 900 }, reducedMotion: null };

/** `SCREENSHOTS=folder npm test -- first_post` keeps a picture of each step. */
async function look(page: Page, name: string): Promise<void> {
  // Without the variable this returns at once, so an ordinary run loses no time on the pauses and
  // pictures.
  const folder = process.env.SCREENSHOTS;
  if (!folder) return;
  await pass(page, 400);
  await page.screenshot({ path: join(folder, `${name}.png`) });
}

/** What the service answers about the post to somebody who knows its address. */
async function fetchPost(kivora: Kivora, itemId: string, email: string) {
  const { token } = findAccount(kivora, email);
  const reply = await fetch(`${kivora.url}/api/item_v2?item_id=${itemId}`, {
    headers: { authorization: `Bearer ${token}` },
  });
  // An answer that isn't JSON becomes an empty object, and one without a response gives undefined
  // as well. The test reads undefined as "this person doesn't get the post".
  const { response } = (await reply.json().catch(() => ({}))) as { response?: { item: ItemRecord } };
  return response?.item;
}

async function signInFelix(page: Page): Promise<void> {
  // The class code leads to a list of names, and the student picks one instead of typing a
  // password.
  await page.getByPlaceholder("TEXT CODE").fill(DEMO_CODES.room12);
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "Felix Marchetti" }).click();
  await look(page, "01_student_picks_name");
  await page.getByRole("button", { name: "Sign In" }).click();
  await page.getByTestId(":navSummaryTitle").getByText("Felix Marchetti").waitFor();
}

/** A drawing with a photo, words and a voice, and a second page. */
async function makeWork(page: Page): Promise<void> {
  // A student's day begins with what there is to do.
  await page.waitForURL(/#\/activities\/class\//);
  const tabs = page.getByRole("navigation", { name: "Class" });
  await tabs.getByRole("button", { name: "Journal", exact: true }).click();
  await page.getByTestId(":plus-button").click();
  await page.getByTestId(":choose-type-canvas").waitFor();
  await look(page, "02_student_chooses_kind");
  await page.getByTestId(":choose-type-canvas").click();
  await draw(page, 150, 250);
  // What goes on moving, even unseen behind the editor, keeps a tablet busy for as long as a child draws.
  await expect.poll(() => page.evaluate(() => document.getAnimations().length)).toBe(0);

  // Listening starts before the click that opens the chooser; afterwards the event could already
  // have passed.
  const chooser = page.waitForEvent("filechooser");
  await page.getByTestId(":add-photo-menu").click();
  await page.getByTestId(":add-file").click();
  // Makes a plain 900 by 600 photo in memory, so no picture file has to lie beside the tests.
  const buffer = await sharp({ create: { width: 900, height: 600, channels: 3, background: "#e8a33d" } })
    .jpeg()
    .toBuffer();
  // Begun before the file is handed over, for an upload could otherwise end unnoticed.
  const isUp = waitForUploads(page);
  await (await chooser).setFiles({ name: "bean.jpg", mimeType: "image/jpeg", buffer });
  await isUp;
  await page.getByTestId(":label-button").click();
  // Goes to whatever has the focus, so the new label must have taken it by itself.
  await page.keyboard.type("My bean");

  await page.getByTestId(":add-caption").click();
  await page.getByTestId(":add-voice-caption").click();
  await recordASecond(page);
  await finishRecording(page);
  await page.getByTestId(":add-text-caption").fill("It grew in a jar.");
  await look(page, "03_student_says_what_it_is");
  await page.keyboard.press("Escape");
  // The caption dialog must be gone before the next page is added, or it would still lie over the
  // controls.
  await page.getByTestId(":add-text-caption").waitFor({ state: "hidden" });
  await look(page, "04_student_draws");

  await addPage(page, 2);
  await draw(page, 200, 500);
  await look(page, "05_student_second_page");
}

async function addPage(page: Page, number: number): Promise<void> {
  const drawer = page.getByTestId(":add-page");
  // The button may be on view already. Pressing the navigation then could close it again, so it is
  // pressed only when needed.
  if (!(await drawer.isVisible())) await page.getByTestId(":view-multipage-nav").click();
  // A finger that has just drawn may press it by accident, so at first it does nothing.
  await pass(page, 600);
  await drawer.click();
  await page.getByLabel(`View Page ${number}`).waitFor();
}

// Each part needs the state that the one before has left, so the order can't be changed. The long
// limit, five minutes, covers recording, uploads and several browsers.
test("a student's first post: drawn, approved, liked, seen by the family, changed and deleted", async ({
  kivora,
}) => {
  const student = await kivora.open("/#/student/login", TABLET);
  const teacher = await openAs(kivora, "teacher", "/", DESKTOP);
  const family = await openAs(kivora, "family", "/", PHONE);

  await signInFelix(student);
  await makeWork(student);
  await pressDone(student);
  await student.getByRole("heading", { name: "Select Folders" }).waitFor();
  await look(student, "06_student_chooses_folders");
  // Waits for the reply from before the press. The reply holds the post's id, which the later
  // requests to the service need.
  const sent = student.waitForResponse((reply) => reply.url().includes("/api/item/add_zip"));
  await pressNext(student);
  const { response: post } = (await (await sent).json()) as { response: ItemRecord };
  await waitForFeed(student);
  // A locator looks anew whenever it is used, so this one still finds the post after reloads and
  // changes.
  const own = student.getByRole("article").filter({ hasText: "It grew in a jar." });
  await own.getByText("Waiting for Teacher Approval").waitFor();
  await look(student, "07_student_sees_it_waiting");

  // The service has made what others will see of it.
  const [first, second] = post.pages!.objects;
  expect(first).toMatchObject({
    caption: "It grew in a jar.",
    composite_image_size: { width: expect.any(Number) },
  });
  expect(second?.composite_image_url).toBeDefined();
  // Asks for the picture fitted into 200 by 200. Measuring what comes back shows that the service
  // really resizes it, rather than sending the full size.
  const picture = await fetch(first.composite_image_resizable_url! + "?w=200&h=200&mode=clip");
  expect((await sharp(Buffer.from(await picture.arrayBuffer())).metadata()).width).toBeLessThanOrEqual(200);

  await teacher.goto(`/#/class/${DEMO.room12}/display/unapproved`);
  const waiting = teacher.getByRole("article").filter({ hasText: "It grew in a jar." });
  await look(teacher, "08_teacher_sees_it_waiting");
  // Hidden from the feed isn't enough: before approval, even asking for the post by its id must
  // give the family nothing.
  expect(await fetchPost(kivora, post.item_id, "family@kivora.test")).toBeUndefined();
  await waiting.getByTestId(":approve-item").click();
  // Approving takes the post off the list of those that wait.
  await waiting.waitFor({ state: "detached" });

  await teacher.goto(`/#/class/${DEMO.room12}`);
  const card = teacher.getByRole("article").filter({ hasText: "It grew in a jar." });
  await card.getByRole("button", { name: "Add Like" }).click();
  await card.getByRole("button", { name: "Add Comment" }).click();
  await card.getByRole("textbox").fill("What a tall bean!");
  await teacher.keyboard.press("Enter");
  await card.getByText("What a tall bean!").waitFor();
  await look(teacher, "09_teacher_comments");

  await family.reload();
  const theirs = family.getByRole("article").filter({ hasText: "It grew in a jar." });
  await theirs.getByText("What a tall bean!").waitFor();
  await look(family, "10_family_sees_it");

  const strangers = await openAs(kivora, "family2", "/", PHONE);
  // `count` doesn't wait, so a feed still loading would also contain no such post. The first
  // article shows that it has arrived; the same is done below after the deletion.
  await strangers.getByRole("article").first().waitFor();
  expect(await strangers.getByText("It grew in a jar.").count()).toBe(0);
  await look(strangers, "11_other_family_does_not");
  // The other family is refused by id too, although the post is approved by now.
  expect(await fetchPost(kivora, post.item_id, "family2@kivora.test")).toBeUndefined();

  await student.reload();
  await own.getByText("What a tall bean!").waitFor();
  await own.getByRole("button", { name: "More Options" }).click();
  await student.getByText("Edit Post").click();
  await student.getByRole("dialog", { name: "Comments" }).getByText("What a tall bean!").waitFor();
  await look(student, "12_student_reads_the_comment");
  await student.keyboard.press("Escape");
  // The editor has to show the stored drawing again before a page is added to it.
  await waitForCanvas(student);
  await addPage(student, 3);
  await draw(student, 300, 300);
  await look(student, "13_student_adds_a_page");
  await pressDone(student);
  await waitForFeed(student);
  // A change by the student sends an approved post back to the teacher.
  await own.getByText("Waiting for Teacher Approval").waitFor();
  await look(student, "14_student_sees_the_change");
  // The two pages from before and the new one, as the service has stored them.
  expect(await fetchPost(kivora, post.item_id, "teacher@kivora.test")).toMatchObject({
    num_pages: 3,
  });

  await teacher.goto(`/#/class/${DEMO.room12}/display/unapproved`);
  // `waiting` finds the changed post here once more, because it stands on the approval list again.
  await waiting.getByTestId(":delete-item").click();
  await teacher.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click();
  await waiting.waitFor({ state: "detached" });
  await look(teacher, "15_teacher_has_deleted_it");
  await student.reload();
  await student.getByRole("article").first().waitFor();
  // Gone for the student who made it, and below for the family who had already seen it.
  expect(await own.count()).toBe(0);
  await family.reload();
  await family.getByRole("article").first().waitFor();
  expect(await theirs.count()).toBe(0);
}, 300_000);
