/*
 * Walks through the journals as teachers, students, families and a school see them: filters, the
 * way back, comments, approval, drafts, pins and pages. State is arranged or checked directly in
 * the service's database, while pages are driven through the names and roles that people meet.
 * Several tests hold back a request with a route to fix which of two things comes first. The
 * filters live in the address, so many checks compare addresses, and a count of 0 is mostly taken
 * after something else has shown that the list is there.
 */
import type { Locator, Page, Route } from "playwright-core";
import { DEMO, DEMO_CODES } from "../service/people/demo";
import { BADGE_POLL_INTERVAL_MS } from "../src/console/constants/limits";
import { APPROVAL_STATUS } from "../src/core/records/enums";
import { Deferred } from "../src/core/utils/deferred";
import { expectAccessible } from "./accessibility";
import { clickTwice } from "./fast_presses";
import { choose, findPost, openAs, save, scrollTo, storedPost } from "./journal_page";
import { expect, PHONE, test, type Kivora } from "./kivora";
import { pass, readUnfinishedWork, waitForCanvas } from "./post_page";
import { recordASecond } from "./recording";

/**
 * Names the view outright. Some tests add a folder or student behind it, and the order is folder
 * first, then student.
 */
const JOURNAL = `/class/${DEMO.room12}/display/approved`;

/**
 * Matches the start of the button's name only, so whatever follows the student's name doesn't
 * matter.
 */
const row = (page: Page, name: string): Locator =>
  page.getByRole("navigation", { name: "Class" }).getByRole("button", { name: new RegExp(`^${name}`) });

const confirm = (page: Page) => page.getByTestId(":warning-confirmation-btn").click();

/** To the post about the moon. */
const letAnswerWait = ({ service }: Kivora) =>
  service.db.run("UPDATE item_comment SET is_approved = 0 WHERE text = 'I saw it too!'");

/** A student of Room 12 at the tablet of the class. */
async function openAsFelix(kivora: Kivora): Promise<Page> {
  const page = await kivora.open("/#/student/login", PHONE);
  await page.getByPlaceholder("TEXT CODE").fill(DEMO_CODES.room12);
  await page.keyboard.press("Enter");
  await page.getByText("Felix Marchetti").click();
  await confirm(page);
  // The sign-in must be complete before a caller goes to another address.
  await page.waitForURL(/pending/);
  return page;
}

test("a teacher narrows the journal to a student and a folder, goes back, and on to the oldest post", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", JOURNAL);
  await findPost(page, "First we put the bean").waitFor();
  await expectAccessible(page);
  // A handle stays with this one element, where a locator would look it up anew. Had the list been
  // drawn again, the handle would point to a button that is no longer in the document.
  const panel = await row(page, "Amara").elementHandle();

  await row(page, "Beatriz").click();
  await findPost(page, "Na segunda-feira").waitFor();
  await expect.poll(() => findPost(page, "First we put the bean").count()).toBe(0);
  await row(page, "Felix").click();
  await page.getByRole("listitem").filter({ hasText: "Felix" }).getByLabel("Filter by Folder").click();
  await page.getByRole("dialog").getByText("Science").click();
  await page.waitForURL(/folder\/tag\.\d+\/person\.felix$/);
  await findPost(page, "First we put the bean").waitFor();
  await expect.poll(() => findPost(page, "We listen to each other").count()).toBe(0);
  // The list beside the posts never went away.
  await expect.poll(() => panel!.evaluate((button) => button.isConnected)).toBe(true);

  // The way here was the class, Beatriz, Felix, then Felix with a folder. Two steps back lead to
  // Beatriz, a third to the whole class.
  await page.goBack();
  await page.goBack();
  await findPost(page, "Na segunda-feira").waitFor();
  await page.goBack();
  await findPost(page, "First we put the bean").waitFor();

  // Only the posts around the window are kept.
  const oldest = findPost(page, "For rainy afternoons");
  await scrollTo(oldest);
  await oldest.getByRole("link", { name: "How a bean grows" }).locator("svg").waitFor();
  // The journal holds more posts than this, and those that are scrolled far away are taken out of
  // the document, the first one among them.
  await expect.poll(() => page.getByRole("article").count()).toBeLessThan(10);
  await expect.poll(() => findPost(page, "First we put the bean").count()).toBe(0);
});

test("the panel of a class is as wide on long pages as on short ones, and nothing moves behind a menu or dialog", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/progress-dashboard/activities`);
  const width = async () => (await page.getByRole("navigation").first().boundingBox())!.width;
  await page.getByRole("button", { name: "Skills View" }).waitFor();
  // Measured on a page other than the journal, to be compared with the width beside a long list of
  // posts.
  const before = await width();
  await page.goto(`/#${JOURNAL}`);
  const post = findPost(page, "First we put the bean");
  const place = async () => (await post.boundingBox())!.x;
  await post.waitFor();
  const left = await place();
  for (const button of [post.getByLabel(/^More Options/), page.getByLabel("Class Settings").first()]) {
    await button.click();
    await page.locator("[role=menu], dialog").last().waitFor();
    // Compared exactly: a scrollbar that comes or goes with the menu or dialog would shift one of
    // the two.
    expect([await width(), await place()]).toEqual([before, left]);
    // Closes what is open, or it would catch the click on the next button.
    await page.keyboard.press("Escape");
  }
});

test("a folder on a post, pressed once more in its own journal, leads nowhere", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", JOURNAL);
  const folder = findPost(page, "First we put the bean").getByRole("link", { name: "Science" });
  await folder.click();
  await page.waitForURL(/folder\/tag\.\d+$/);
  // If this press took the folder away, the step back from Felix at the end would not arrive at
  // the folder's address.
  await folder.click();
  await row(page, "Felix").click();
  await page.waitForURL(/person\.felix$/);
  await page.goBack();
  await page.waitForURL(/folder\/tag\.\d+$/);
});

test("whoever goes back finds their place in the journal, and in a folder what they have just put into it", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", JOURNAL);
  // Science is visited before the post is put into it, so its list is already loaded when it
  // changes. The last step back returns to this visit and must show the new post.
  await findPost(page, "First we put the bean").getByRole("link", { name: "Science" }).click();
  await page.waitForURL(/folder\/tag\.\d+$/);
  await findPost(page, "What we found under the big tree.").waitFor();
  await page.getByTestId(":journal-tab").click();
  const oldest = findPost(page, "For rainy afternoons");
  const diary = findPost(page, "The diary for your bean.");
  await scrollTo(diary);
  await diary.getByRole("link", { name: "School garden" }).click();
  await page.waitForURL(/folder\/tag\.\d+$/);
  await findPost(page, "First we put the bean").waitFor();
  // Moves down the list before leaving, so that there is a place to come back to.
  await diary.scrollIntoViewIfNeeded();
  await row(page, "Hana").click();
  await page.waitForURL(/person\.hana$/);
  await scrollTo(oldest);
  await choose(oldest, "Edit Folders");
  // The oldest post gets a second folder here, in Hana's journal, while the lists visited earlier
  // stay behind in the history.
  await page.getByRole("dialog").getByText("Science").click();
  await save(page);
  await page.getByRole("dialog").waitFor({ state: "detached" });
  // Another folder is as it was.
  await page.goBack();
  await page.waitForURL(/folder\/tag\.\d+$/);
  // The School garden list must be scrolled down again as it was left, and not start at the top.
  await expect.poll(() => page.evaluate(() => scrollY)).toBeGreaterThan(500);
  await page.goBack();
  await page.waitForURL(/display\/journal$/);
  // Back in the whole journal the oldest post is drawn without scrolling, which only happens near
  // the place that was left.
  await oldest.waitFor();
  await page.goBack();
  await page.waitForURL(/folder\/tag\.\d+$/);
  await oldest.waitFor();
});

test("a group of students stays chosen behind the folders on its posts, and on paper before its name has come", async ({
  kivora,
}) => {
  const path = `${JOURNAL}/folder/tag.3/person_group.sprout`;
  const page = await openAs(kivora, "teacher", path);
  // A handler that does nothing leaves the request open, so the name of the group never arrives.
  // The reload makes the page start from its address alone.
  await page.route("**/api/class/student_groups*", () => {});
  await page.reload();
  const printing = page.waitForRequest("**/api/export/items");
  await page.getByRole("button", { name: "Print PDF" }).click();
  const { class_id, tag_id, student_group_id } = (await printing).postDataJSON() as Record<string, string>;
  // The ids that were sent for printing, put together again, have to give the very address that
  // was opened.
  expect(`/class/${class_id}/display/approved/folder/${tag_id}/${student_group_id}`).toBe(path);
  await page.getByRole("button", { name: "Exit" }).click();
  await findPost(page, "First we put the bean").getByRole("link", { name: "School garden" }).click();
  // The folder changes from tag.3 to tag.2, while the group stays behind it.
  await page.waitForURL(/folder\/tag\.2\/person_group\.sprout$/);
});

test("once a folder is deleted, the journal shows all posts again", async ({ kivora }) => {
  const { tag_id } = kivora.service.db.get<{ tag_id: string }>(
    "SELECT tag_id FROM class_tag WHERE tag_name = 'Maths' AND class_id = @class_id",
    { class_id: DEMO.room12 },
  )!;
  const page = await openAs(kivora, "teacher", `${JOURNAL}/folder/${tag_id}/person.felix`);
  await page.getByText("Maths").first().waitFor();
  await page.getByRole("button", { name: "Class Settings" }).first().click();
  const dialog = page.getByRole("dialog");
  await dialog.getByRole("button", { name: "Manage folders" }).click();
  // The name also stands outside the list of folders, so the last match is taken.
  await dialog.getByText("Maths").last().click();
  await page.getByRole("button", { name: "Remove Folder from Class" }).click();
  // Exact, since "Remove Folder from Class" would match as well.
  await page.getByRole("button", { name: "Remove Folder", exact: true }).click();
  // Somebody may have more to do there.
  await dialog.getByText("Create a Folder").waitFor();
  // The address keeps the deleted folder as long as the dialog is open. Only after two steps back,
  // through the settings and out of them, does it go, and the student stays chosen.
  expect(page.url()).toContain(tag_id);
  await page.goBack();
  await dialog.getByRole("button", { name: "Manage folders" }).waitFor();
  await page.goBack();
  await page.waitForURL(/approved\/person\.felix$/);
  await findPost(page, "First we put the bean").waitFor();
});

test("a teacher and a family talk below a post", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `${JOURNAL}/person.felix`);
  const post = findPost(page, "First we put the bean");
  await post.getByRole("button", { name: "Remove Like" }).click();
  // With the teacher's like taken back, the line must name the two others and nobody else.
  await post.getByText("Hana Sato, Rosa Marchetti", { exact: true }).waitFor();
  await post.getByRole("button", { name: "Comment" }).click();
  await page.keyboard.type("What will you plant next?");
  await page.keyboard.press("Enter");
  // Found by the first words, so it still matches once the comment has been changed.
  const comment = post.getByRole("listitem").filter({ hasText: "What will you plant next?" });
  await comment.getByRole("button", { name: "Edit" }).click();
  // Moves to the end of the text, so that what is typed next is added and not put in between.
  await page.keyboard.press("End");
  await page.keyboard.type(" Peas?");
  await page.keyboard.press("Enter");
  await post.getByText("What will you plant next? Peas?").waitFor();

  const family = await openAs(kivora, "family", "/family/feed", PHONE);
  const same = findPost(family, "First we put the bean");
  await same.getByText("What will you plant next? Peas?").waitFor();
  await expectAccessible(family);
  await same.getByRole("button", { name: "Comment" }).click();
  await family.keyboard.type("Pumpkins!");
  await same.getByRole("button", { name: "Post", exact: true }).click();
  await same.getByText("Pumpkins!").waitFor();
  await expect.poll(() => same.getByRole("button", { name: "Delete" }).count()).toBe(2);

  // Loads the post again, so that the teacher's page has the family's comment.
  await page.reload();
  await post.getByText("Pumpkins!").waitFor();
  await post
    .getByRole("listitem")
    .filter({ hasText: "Pumpkins!" })
    .getByRole("button", { name: "Delete" })
    .click();
  await confirm(page);
  await post.getByText("Pumpkins!").waitFor({ state: "detached" });
});

test("a teacher lets waiting posts in, sends one back, and approves the rest at once", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`, PHONE);
  await page.getByText("4 unapproved posts").waitFor();
  await page.getByRole("button", { name: "Review" }).last().click();
  const snails = findPost(page, "The snail race.");
  await snails.getByRole("button", { name: "Approve" }).click();
  await snails.waitFor({ state: "detached" });
  const leaf = findPost(page, "It was still warm.");
  await leaf.getByRole("button", { name: "Send Back" }).click();
  await leaf.waitFor({ state: "detached" });
  // Of four waiting posts one was approved and one sent back, which leaves two.
  await page.getByText("Approve 2 posts?").waitFor();
  await page.getByRole("button", { name: "Approve All" }).click();
  await confirm(page);
  // When the first article is gone, none is left, as another would take its place as the first.
  await page.getByRole("article").first().waitFor({ state: "detached" });

  // The journal behind it had been loaded without them.
  await page.goBack();
  // This list was loaded before the approval, so the snail post shows only if the list is brought
  // up to date.
  await snails.waitFor();
  await page.goto(`/#${JOURNAL}`);
  await snails.waitFor();
  // Matches "unapproved posts" too, so no number of waiting posts may be shown.
  await expect.poll(() => page.getByText("unapproved post").count()).toBe(0);
  const { db } = kivora.service;
  // Counts the whole class. The post that was sent back is no longer waiting either, as it has
  // become a draft.
  expect(
    db.count("SELECT count(*) FROM item WHERE class_id = @id AND approval_status = 0", { id: DEMO.room12 }),
  ).toBe(0);
  expect(storedPost(kivora, "It was still warm.")).toMatchObject({
    approval_status: APPROVAL_STATUS.DRAFT,
  });
});

test("nobody reads that all is approved while a post waits that has come since", async ({ kivora }) => {
  // Makes a post wait again behind the page's back, as if it had just come in.
  const send = (caption: string) =>
    kivora.service.db.run(
      `UPDATE item SET approval_status = ${APPROVAL_STATUS.TO_BE_REVIEWED} WHERE item_id = @item_id`,
      { item_id: storedPost(kivora, caption).item_id },
    );
  send("The snail race.");
  const path = `/class/${DEMO.room12}/display/unapproved`;
  const { tag_id } = kivora.service.db.get<{ tag_id: string }>(
    "SELECT tag_id FROM class_tag WHERE tag_name = 'School garden' AND class_id = @room12",
    DEMO,
  )!;
  // The page gets a clock that the test can move, which the run to the next poll of the badge
  // needs. No student in the address matches, and the waiting post must show all the same.
  const page = await openAs(kivora, "teacher", `${path}/person.who_has_left`, { hasOwnClock: true });
  await findPost(page, "The snail race.").waitFor();
  await page.goto(`/#${path}/folder/${tag_id}`);
  await page.getByText("All posts in the School garden folder have been approved!").waitFor();
  await page.getByRole("link", { name: "View all unapproved posts" }).click();
  await findPost(page, "The snail race.").waitFor();
  // The badge hears of it much later.
  await page.route("**/notifications_count*", () => {});
  send("My fish have a song.");
  await page.getByRole("button", { name: "Approve All" }).click();
  await confirm(page);
  // The waiting press also proves that the new post has appeared, although Approve All was given
  // before the page knew of it.
  const approve = (caption: string) =>
    findPost(page, caption).getByRole("button", { name: "Approve" }).click();
  await approve("My fish have a song.");
  await page.getByText("Everything in your class has been approved!").waitFor();
  // Must come before the clock moves on, or the next poll would be held back too.
  await page.unroute("**/notifications_count*");
  send("Watch how I draw my kite.");
  // Moves the clock by one whole interval, so the badge asks once more and the post that came in
  // meanwhile shows.
  await page.clock.runFor(BADGE_POLL_INTERVAL_MS);
  await approve("Watch how I draw my kite.");
  await page.getByText("Everything in your class has been approved!").waitFor();
});

test("whoever comes back to what waits isn't asked about nothing before the service has told what it is", async ({
  kivora,
}) => {
  const { item_id } = storedPost(kivora, "The snail race.");
  kivora.service.db.run(
    `UPDATE item SET approval_status = ${APPROVAL_STATUS.TO_BE_REVIEWED} WHERE item_id = @item_id`,
    { item_id },
  );
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/display/unapproved`);
  const question = page.getByText(/^Approve \d+ posts?\?$/);
  await question.waitFor();
  await row(page, "Felix").click();
  await page.waitForURL(/person\.felix$/);
  const asked = new Deferred<Route>();
  // Keeps the one request of the way back and passes its route to the test, which lets it go when
  // it is ready. Later ones are not touched.
  await page.route("**/api/class/approval_queue_v2*", (route) => asked.resolve(route), { times: 1 });
  await page.goBack();
  await findPost(page, "The snail race.").waitFor();
  // The post is shown from what was loaded before, but the question depends on the answer still
  // held back, so it must not be there yet.
  expect(await question.count()).toBe(0);
  await (await asked.promise).continue();
  await question.waitFor();
});

test("what a teacher has begun to say to a post goes out with its approval, where they want that", async ({
  kivora,
}) => {
  const { service } = kivora;
  const captions = ["The snail race.", "It was still warm.", "My fish have a song."] as const;
  const waiting = captions.map((caption) => storedPost(kivora, caption).item_id);
  // The ids go in as one JSON parameter, which json_each turns into rows, so the query needn't
  // have a placeholder for each.
  service.db.run(
    `UPDATE item SET approval_status = ${APPROVAL_STATUS.TO_BE_REVIEWED}
     WHERE item_id IN (SELECT value FROM json_each(@waiting))`,
    { waiting: JSON.stringify(waiting) },
  );
  // Gives the teacher's comments of this test in the order they were made. A voice has no text and
  // comes out as "a voice". It uses "start", declared below it, which works because nobody calls
  // it earlier.
  const comments = () =>
    service.db.column(
      `SELECT coalesce(text, 'a voice') FROM item_comment
       WHERE item_id IN (SELECT value FROM json_each(@waiting)) AND author_id = @teacher AND create_date > @start
       ORDER BY create_date`,
      { waiting: JSON.stringify(waiting), teacher: DEMO.teacher, start },
    );
  // The query takes only later dates, so a second less lets in a comment made within the same
  // second as the start.
  const start = service.now() - 1;
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/display/unapproved`);
  page.on("dialog", (dialog) => void dialog.accept());
  const [snails, leaf, fish] = captions.map((caption) => findPost(page, caption)) as [
    Locator,
    Locator,
    Locator,
  ];
  // Presses the key on the button instead of clicking, so the focus stands there before the
  // question comes up and its return can be checked.
  const approve = (post: Locator) => post.getByRole("button", { name: "Approve" }).press("Enter");
  const begin = (post: Locator) => post.getByRole("button", { name: "Add Comment" }).click();
  const answer = (name: string) => page.getByRole("button", { name, exact: true }).click();

  await begin(snails);
  await snails.getByRole("textbox").fill("What a finish!");
  await approve(snails);
  await page.getByRole("alertdialog").getByText("What a finish!").waitFor();
  await page.keyboard.press("Escape");
  // Whoever turns back stands at the button again.
  await snails.locator("button:focus", { hasText: "Approve" }).waitFor();
  await approve(snails);
  await answer("Post and Approve");
  await snails.waitFor({ state: "detached" });
  expect(comments()).toEqual(["What a finish!"]);

  await begin(leaf);
  await leaf.getByRole("textbox").fill("Which tree");
  await approve(leaf);
  // Approves the post but keeps back the words, so they are missing from the comments and must
  // still be in the field at the end.
  await answer("Only Approve");
  await leaf.waitFor({ state: "detached" });

  await begin(fish);
  await fish.getByRole("button", { name: "Add Voice Comment" }).click();
  await page.getByRole("button", { name: "Record voice" }).click();
  await recordASecond(page);
  await page.getByTestId(":done-recording").click();
  // The reload below would lose a recording that hasn't been stored yet.
  await expect.poll(() => page.evaluate(readUnfinishedWork, "voices" as const)).toContain("mp3");
  await page.reload();
  await answer("Approve All");
  await confirm(page);
  await answer("Post and Approve");
  await fish.waitFor({ state: "detached" });
  // The voice survived the reload and went out with Approve All. "Which tree" is not in the list,
  // since it was never posted.
  expect(comments()).toEqual(["What a finish!", "a voice"]);

  await page.goto(`/#${JOURNAL}`);
  await expect.poll(() => leaf.getByRole("textbox").inputValue()).toBe("Which tree");
});

test("a pinned post comes first until it is sent back, and a deleted one is gone for everybody", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `${JOURNAL}/person.dylan`);
  const kite = findPost(page, "Watch how I draw my kite.");
  await choose(kite, "Pin to Top");
  // Polled, because the post moves up only when the pin has been taken in.
  await expect.poll(() => page.getByRole("article").first().textContent()).toContain("Watch how I draw");
  await choose(kite, "Send Back as Draft");
  // Its card is drawn anew then, and would take an open menu with it.
  await kite.getByText("(visible to").waitFor();
  await kite.getByTestId(":item-is-pinned").waitFor({ state: "detached" });
  // Nobody outside could open its link.
  await kite.getByRole("button", { name: "More options" }).click();
  // The menu has to be open first: counting doesn't wait, and a menu that isn't there yet has no
  // Share Item either.
  await page.getByRole("menuitem", { name: "Print" }).waitFor();
  expect(await page.getByRole("menuitem", { name: "Share Item" }).count()).toBe(0);
  await page.getByRole("menuitem", { name: "Delete Post" }).click();
  await confirm(page);
  await kite.waitFor({ state: "detached" });
  // After loading anew the post must be missing from what the service sends, and not just from the
  // page.
  await page.reload();
  await page.getByRole("article").first().waitFor();
  expect(await kite.count()).toBe(0);
});

test("what people write runs in its own direction, in fields and below the work", async ({ kivora }) => {
  const { item_id } = storedPost(kivora, "My fish have a song");
  kivora.service.db.run("UPDATE item_page SET caption = 'הדגים שרים!' WHERE item_id = @item_id", {
    item_id,
  });
  const page = await openAs(kivora, "teacher", `${JOURNAL}/person.chloe`);
  /** Its "!" stands on the left. */
  const isFromTheRight = (text: Locator) =>
    text.evaluate((element) => {
      // Takes the first text node inside the element and measures single characters. In
      // right-to-left text the last one, "!", lies left of the first; in a left-to-right paragraph
      // it would stand at the right end, and the answer would be false.
      const words = document.createTreeWalker(element, NodeFilter.SHOW_TEXT).nextNode() as globalThis.Text;
      const leftOf = (place: number) => {
        const range = document.createRange();
        range.setStart(words, place);
        range.setEnd(words, place + 1);
        return range.getBoundingClientRect().left;
      };
      return leftOf(words.length - 1) < leftOf(0);
    });
  const post = findPost(page, "הדגים שרים!");
  await expect.poll(() => isFromTheRight(post.getByText("הדגים שרים!"))).toBe(true);
  await post.getByRole("button", { name: "Add Comment" }).click();
  const field = post.getByRole("textbox");
  await field.fill("איזה יופי!");
  // What is typed into a field is no text node that could be measured, so its computed direction
  // is asked for instead.
  await expect.poll(() => field.evaluate((element) => getComputedStyle(element).direction)).toBe("rtl");
  await post.getByRole("button", { name: "Post", exact: true }).click();
  await expect.poll(() => isFromTheRight(post.getByTestId(":comment-text"))).toBe(true);
});

test("students see the journal of their class, but no drafts and nothing for teachers", async ({
  kivora,
}) => {
  // A folder made here has no posts, which gives the student the empty message and not someone
  // else's work.
  const folder = { tag_id: "tag.poems", tag_name: "Poems", tag_color: "#336699", create_date: 1 };
  kivora.service.db.put("class_tag", { ...folder, class_id: DEMO.room12 });
  const page = await openAsFelix(kivora);
  await page.goto(`/#/student/feed/${DEMO.room12}/display/approved/folder/${folder.tag_id}`);
  await page.getByText("Nothing has been added to Poems folder.").waitFor();
  await page.goto(`/#/student/feed/${DEMO.room12}`);
  const bean = findPost(page, "First we put the bean");
  await bean.waitFor();
  await expectAccessible(page);
  await bean.getByRole("button", { name: "Like" }).click();
  await bean.getByRole("button", { name: "Remove Like" }).waitFor();
  await page.getByTestId(":journal-filter-button").click();
  await page.getByRole("dialog").getByText("Isaac").click();
  await page.waitForURL(/person\.isaac$/);
  await page.getByRole("dialog").waitFor({ state: "detached" });
  await findPost(page, "What we found under the big tree.").waitFor();
  // Isaac's other post has arrived by now, so the list is loaded, and a draft in it would be
  // counted.
  expect(await findPost(page, "Read a whole page alone today.").count()).toBe(0);
});

test("a student looks at the draft of a class that has ended, but can't go on with it", async ({
  kivora,
}) => {
  // The names in the query are filled from the two objects: DRAFT from the statuses, archived from
  // the demo ids.
  kivora.service.db.run("UPDATE item SET approval_status = @DRAFT WHERE class_id = @archived", {
    ...APPROVAL_STATUS,
    ...DEMO,
  });
  const page = await openAs(kivora, "student", `/org/student/archived_work/${DEMO.student}`);
  await page.getByText("Draft (visible to you and your teacher)").waitFor();
  // Safe to count at once, as the draft it would belong to is already shown.
  expect(await page.getByTestId("draft-edit-button").count()).toBe(0);
});

test("families find the journals of their children, and no others", async ({ kivora }) => {
  const page = await openAs(kivora, "family", "/family/journals");
  await page.getByRole("button", { name: /^Felix Marchetti/ }).click();
  await page.getByRole("button", { name: /^Room 12/ }).click();
  await findPost(page, "First we put the bean").waitFor();
  await expectAccessible(page);
  await page.getByTestId(":journal-filter-button").click();
  await page.getByRole("dialog").getByText("School garden").click();
  await findPost(page, "The first green leaves!").waitFor();

  // The address is typed by hand for a child that isn't this family's. A second goes by so that a
  // post would have had time to show.
  await page.goto(`/#/family/journals/person.amara/${DEMO.room12}`);
  await pass(page, 1000);
  expect(await findPost(page, "The ladybug takes three jumps").count()).toBe(0);
});

test("two taps turn to the second of two pages, and not back again", async ({ kivora }) => {
  const [item_id] = kivora.service.db.column("SELECT item_id FROM item WHERE num_pages = 2");
  const page = await openAs(kivora, "teacher", `/item/${item_id}`);
  // The journal below it may be there first.
  const post = page.getByRole("dialog");
  // After the last page comes the first, so with two pages a second press that counted would end
  // at 1 / 2.
  await clickTwice(post.getByRole("button", { name: "next page" }));
  await post.getByText("2 / 2").waitFor();
});

test("pages turn by button and by key, and a translation turns with them", async ({ kivora }) => {
  // One answer below the moon post has to wait, so that its Approve button is there in the dialog
  // later on.
  letAnswerWait(kivora);
  const page = await openAs(kivora, "teacher", `${JOURNAL}/person.beatriz`);
  // Found by its page count and not by its words, which change with the page and the translation.
  const moon = findPost(page, "/ 3");
  await moon.getByRole("button", { name: "See Translation" }).click();
  await moon.getByRole("button", { name: "See Original" }).waitFor();
  await moon.getByRole("button", { name: "next page" }).click();
  await moon.getByText("2 / 3").waitFor();
  // The translation has a part in brackets before the text, and the second page must come with it.
  // The pattern with ^ below matches the plain original again.
  await moon.getByText("] Na sexta-feira").waitFor();
  await moon.getByRole("button", { name: "See Original" }).click();
  await moon.getByText(/^Na sexta-feira/).waitFor();
  await page.keyboard.press("ArrowRight");
  await moon.getByText("E na quarta-feira").waitFor();

  // A key belongs to the dialog in front, even when what had the focus there has gone.
  await moon.getByTestId(":open-item-modal").click();
  const dialog = page.getByRole("dialog", { name: "Beatriz" });
  // The button had the focus and disappears once the answer is approved. The arrow key after it
  // must still reach the dialog.
  await dialog.getByRole("button", { name: "Approve" }).click();
  await dialog.getByText("(Pending Approval)").waitFor({ state: "detached" });
  await page.keyboard.press("ArrowRight");
  // The dialog goes round from the third page to the first, while the post behind it stays at 3 /
  // 3.
  await dialog.getByText("1 / 3").waitFor();
  await moon.getByText("3 / 3").waitFor();
});

test("a school sees a student's work out of all classes", async ({ kivora }) => {
  const felix = `/org/${DEMO.school}/student/person.felix`;
  const page = await openAs(kivora, "schooladmin", felix);
  await findPost(page, "First we put the bean").waitFor();
  await expectAccessible(page);
  // The list beside the posts follows the folders on them.
  await page.getByRole("button", { name: "Room 12 - " }).click();
  await page.getByRole("article").getByRole("button", { name: "School garden" }).first().click();
  await findPost(page, "The first green leaves!").waitFor();
  await page.getByRole("button", { name: "Reset Folder Filter" }).waitFor();
  // Kept for the comparison below: the plain address of Felix must lead back to the folder chosen
  // before.
  const narrowed = page.url();
  await page.goto(`/#/org/${DEMO.school}/studentList`);
  await page.getByRole("table").waitFor();
  await page.goto(`/#${felix}`);
  await page.waitForURL(narrowed);
  // The last of its posts may have left it since somebody kept the address.
  await page.goto(`/#${felix}/display/studentFeed/folder/tag.empty`);
  await page.getByText("Nothing has been added to Felix Marchetti’s journal in this folder.").waitFor();
  await page.getByRole("button", { name: "Reset All Filters" }).click();
  await findPost(page, "First we put the bean").waitFor();

  await page.goto(`/#/class/${DEMO.room12}/person.hana`);
  const draft = findPost(page, "(visible to");
  // Hiding leaves the post in its place, with a button that shows it again.
  await choose(draft, "Hide Draft");
  await draft.getByRole("button", { name: "Show Draft" }).click();
});

test("who leaves the journal to change a post comes back to it, also when it is a draft by then", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", JOURNAL);
  const jumps = findPost(page, "The ladybug takes three jumps");
  await scrollTo(jumps);
  await choose(jumps, "Edit Post");
  await waitForCanvas(page);
  // What people have said about the post lies over the page.
  await page.goBack();
  await page.getByRole("dialog", { name: "Comments" }).waitFor({ state: "detached" });
  await page.goBack();
  // Where exactly depends on what the posts above it have shown by then.
  const isInSight = async () => {
    const { y, height } = (await jumps.boundingBox()) ?? { y: 0, height: 0 };
    return y < page.viewportSize()!.height && y + height > 0;
  };
  await expect.poll(isInSight).toBe(true);

  await choose(jumps, "Edit Post");
  await waitForCanvas(page);
  // Again just the comments are closed, because the draft is saved from within the editor this
  // time.
  await page.goBack();
  await page.getByRole("dialog", { name: "Comments" }).waitFor({ state: "detached" });
  await page.getByText("Draft", { exact: true }).click();
  await page.getByText("Families won't see this post until it is finished.").waitFor();
  await page.getByRole("button", { name: "Save Draft" }).click();
  await jumps.getByRole("button", { name: "Show Draft" }).waitFor();
});

test("an activity that comes late opens over no other screen", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", JOURNAL);
  const activity = page.getByRole("button", { name: "In response to" }).first();
  await scrollTo(activity);
  const answer = new Deferred();
  // Holds the activity back until the screen has changed, so that its answer is certain to come
  // too late.
  await page.route("**/api/prompt?*", async (route) => {
    await answer.promise;
    await route.continue();
  });
  await activity.click();
  await page.evaluate(() => (window.location.hash = "/activities/library"));
  await page.getByRole("heading", { name: "Resource Library" }).waitFor();
  // Listening starts before the request is let go, or the reply could pass unnoticed.
  const reply = page.waitForResponse("**/api/prompt?*");
  answer.resolve();
  await (await reply).finished();
  // The body has arrived, but the page needs a turn of its event loop to act on it. Without it,
  // the count could be 0 just because the page hadn't got that far.
  await page.evaluate(() => new Promise((done) => setTimeout(done)));
  expect(await page.getByRole("dialog").count()).toBe(0);
});

test("an answer leaves the queue when it is decided about below its post, or goes with it", async ({
  kivora,
}) => {
  letAnswerWait(kivora);
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/display/unapproved/person.beatriz`);
  const answer = page.getByTestId(":pending-feed-comment");
  const dialog = page.getByRole("dialog", { name: "Beatriz" });
  const openPost = () => answer.getByRole("button", { name: "Open post" }).click();
  await openPost();
  await dialog.getByRole("button", { name: "Approve" }).click();
  // The answer was approved inside the dialog, and the queue behind it has to drop it without a
  // reload.
  await answer.waitFor({ state: "detached" });

  // Puts the same answer back in the queue for the second half, where it goes because its post is
  // deleted.
  letAnswerWait(kivora);
  await page.reload();
  await openPost();
  await choose(dialog, "Delete Post");
  await confirm(page);
  await answer.waitFor({ state: "detached" });
});

test("a post that stays in sight when it is approved can be pinned and sent back at once", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  const { item_id } = storedPost(kivora, "First we put the bean");
  // The post is made to wait, but keeps its skill, by which it is found below.
  db.run("UPDATE item SET approval_status = @waiting WHERE item_id = @item_id", {
    waiting: APPROVAL_STATUS.TO_BE_REVIEWED,
    item_id,
  });
  const skill = db.get<{ skill_id: string }>("SELECT skill_id FROM item_skill WHERE item_id = @item_id", {
    item_id,
  })!;
  // This feed shows approved posts as well, so the card stays after the approval, unlike in the
  // queue.
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/skills_feed/${skill.skill_id}`);
  const post = findPost(page, "First we put the bean");
  await post.getByRole("button", { name: "Approve" }).click();
  await post.getByRole("button", { name: "Approve" }).waitFor({ state: "detached" });
  // The menu of the same card is used without a reload, so it has to know of the approval already.
  await choose(post, "Pin to Top");
  await post.getByText("Pinned").waitFor();
});
