/*
 * Plays through what happens in a class journal when two people act on it at once, when the
 * connection fails, or when the data changes under an open page. A test signs in one or two users,
 * brings their pages to a known state and then changes the database directly or through the other
 * page. It then checks what the page that is behind the times shows. Order matters throughout: a
 * page must have loaded the old state before the change, and a wait for a request or answer is set
 * up before the step that causes it.
 */
import { DEMO } from "../service/people/demo";
import { BADGE_POLL_INTERVAL_MS } from "../src/console/constants/limits";
import { APPROVAL_STATUS } from "../src/core/records/enums";
import { Deferred } from "../src/core/utils/deferred";
import { choose, confirm, findPost, holdBack, openAs, scrollTo, storedPost } from "./journal_page";
import { expect, test } from "./kivora";
import { pass, pressNext, waitForCanvas, waitForFeed } from "./post_page";
import { comeAs } from "./sign_in";

/** The answer to a question in colour. */
const AGREE = ":warning-confirmation-btn";
/**
 * Stands on the child's and the teacher's page alike while a wish for the blog is undecided.
 */
const PENDING = "Publish to Blog - Pending Approval";

test("what a student changes while the teacher approves everything goes on waiting", async ({ kivora }) => {
  const { db } = kivora.service;
  // Reads the database afresh at each call. It selects nothing but the id, so its rows still
  // compare equal after a caption or version has changed.
  const waiting = () =>
    db.all<{ item_id: string }>(
      "SELECT item_id FROM item WHERE class_id = @classId AND approval_status = 0 AND is_listed = 1",
      { classId: DEMO.room12 },
    );
  // Any two waiting posts will do, but they must be different ones: the first is changed again
  // later, the second is approved by the colleague.
  const [changed, approved] = waiting();
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/display/unapproved`);
  // Sends what the page has loaded so far, so whatever changed in the database since then is out
  // of date in this request.
  const approveAll = async () => {
    await page.getByRole("button", { name: "Approve All" }).click();
    await page.getByTestId(AGREE).click();
  };
  // The list must be loaded before the database changes. Otherwise the page would start with the
  // new versions and have nothing to be told about.
  await page.getByRole("article").first().waitFor();
  // A colleague has approved one of them, and the students have changed the others.
  db.run(
    `UPDATE item SET version = version + 1, approval_status = iif(item_id = @approved, 1, 0)
     WHERE class_id = @classId AND approval_status = 0 AND is_listed = 1`,
    { classId: DEMO.room12, approved: approved!.item_id },
  );
  // Comments that wait for approval carry a version of their own, so they are made out of date as
  // well.
  db.run("UPDATE item_comment SET version = version + 1 WHERE is_approved = 0");
  await approveAll();
  // At the first attempt every waiting post has a newer version than the page knows, so none of
  // them goes through.
  await page.getByText("These posts have changed.").waitFor();
  await confirm(page);
  // The page has caught up by now: the colleague's post is gone and three are left. The next
  // change must come after this, or the page would already know of it.
  await page.getByText("Approve 3 posts?").waitFor();
  // Just one of the three becomes out of date this time. The other two go through, which leaves
  // the "Approve 1 post?" below.
  db.run("UPDATE item_page SET caption = 'Now it rains.' WHERE item_id = @item_id", changed!);
  db.run("UPDATE item SET version = version + 1 WHERE item_id = @item_id", changed!);
  await approveAll();
  await page.getByText("Approve 1 post?").waitFor();
  // The new caption must be on the page before the last attempt, so that the teacher approves what
  // the student wrote last.
  await page.getByText("Now it rains.").first().waitFor();
  // The post is the same one as at the start, although its caption and version have changed twice.
  expect(waiting()).toEqual([changed]);
  await approveAll();
  await page.getByText("Everything in your class has been approved!").waitFor();
  expect(waiting()).toEqual([]);
});

test("two teachers at the same post, which one of them deletes", async ({ kivora }) => {
  const open = (name: string) => openAs(kivora, name, `/class/${DEMO.room12}`);
  // Both pages open the journal before either teacher acts, so both begin with the same post.
  const [first, second] = await Promise.all([open("teacher"), open("coteacher")]);
  const [here, there] = [first, second].map((page) => findPost(page, "Our first rule"));
  // Presses the button on both pages at the same time, so that neither like has a settled place
  // before the other.
  const press = (name: string) =>
    Promise.all([here!, there!].map((post) => post.getByRole("button", { name }).click()));
  await press("Add Like");
  await Promise.all(
    [here!, there!].map((post) => post.getByRole("button", { name: "Remove Like" }).waitFor()),
  );
  // The comment is written but not sent. It has to be under way when the post is deleted on the
  // other page.
  await there!.getByRole("button", { name: "Comment" }).click();
  await there!.getByRole("textbox").fill("We had so much fun with it!");
  await choose(here!, "Delete Post");
  await first.getByTestId(AGREE).click();
  await here!.waitFor({ state: "detached" });
  // The second page still shows the post, and learns of the deletion from the answer to this
  // comment.
  await there!.getByRole("textbox").press("Enter");
  await second.getByText("This post no longer exists.").waitFor();
  // What was written for it can be taken elsewhere.
  await there!.waitFor({ state: "detached" });
  // The alert holds the text, because the post with its text box has already left the page.
  await second.getByRole("alertdialog").getByText("We had so much fun with it!").waitFor();
  await confirm(second);
});

test("the later one of two who decide about a post sees what the other one has decided", async ({
  kivora,
}) => {
  kivora.service.db.run("UPDATE item SET approval_status = 0 WHERE item_id = @item_id", {
    item_id: storedPost(kivora, "It was still warm.").item_id,
  });
  const open = (name: string) => openAs(kivora, name, `/class/${DEMO.room12}/display/unapproved`);
  const [first, second] = await Promise.all([open("teacher"), open("coteacher")]);
  const [here, there] = [first, second].map((page) => findPost(page, "It was still warm."));
  // The second teacher must have the post on the page before the first one decides, or there would
  // be nothing left to press.
  await there!.waitFor();
  const listed = second.getByTestId(":show-class-list").getByRole("button", { name: /^Unapproved Posts/ });
  // Gives NaN while the button shows no number. NaN is not greater than 0, so the poll below goes
  // on until a number is there.
  const countThere = async () => Number(/\d+/.exec(await listed.innerText())?.[0]);
  await expect.poll(countThere).toBeGreaterThan(0);
  // Taken before either decision, as the figure that the end of the test compares with.
  const count = await countThere();
  await here!.getByRole("button", { name: "Send Back" }).click();
  await here!.waitFor({ state: "detached" });
  await there!.getByRole("button", { name: "Approve" }).click();
  // By then another child's post may stand behind the dialog.
  await second.getByRole("alertdialog", { name: /^Noor/ }).getByText("This is a draft now.").waitFor();
  await confirm(second);
  await there!.waitFor({ state: "detached" });
  // Two decisions about one post lower the number by one, not by two: from 5 it would go to 4.
  await expect.poll(countThere).toBe(count - 1);
});

/** There a whole post has room, and whoever writes below it still sees the top. */
const TABLET = { viewport: { width: 820, height: 1180 }, hasOwnClock: true };

test("a new post neither moves nor takes what a family writes below another one, and comes right after", async ({
  kivora,
}) => {
  // Must come before the page opens, so that the family's first look at the feed is without this
  // post.
  const approve = holdBack(kivora, "The first green leaves!");
  const page = await openAs(kivora, "family", "/family/feed", TABLET);
  const newPost = findPost(page, "The first green leaves!");
  // A locator is looked up anew at each use. This one means the old post until the new one arrives
  // above it, which is why the lines at the end ask for the second article.
  const post = page.getByRole("article").first();
  await page.getByText("You’re caught up on the latest!").waitFor();
  await post.getByRole("button", { name: "Add Comment" }).click();
  await page.keyboard.type("How tall");
  approve();
  // Set up before the clock moves, since an answer that came earlier than the wait would be
  // missed.
  const isRenewed = page.waitForResponse(/parent\/feed/);
  await page.clock.runFor(BADGE_POLL_INTERVAL_MS);
  await isRenewed;
  // The new feed has arrived by now. One more interval gives the page another chance to show the
  // post too early.
  await page.clock.runFor(BADGE_POLL_INTERVAL_MS);
  await page.keyboard.type(" it is!");
  // Counting doesn't wait, so this tells how things are at this moment, with the comment still
  // unsent.
  expect(await newPost.count()).toBe(0);
  await page.keyboard.press("Enter");
  await newPost.waitFor();
  // The new post is now at index 0, and the commented one has moved from 0 to 1 with both halves
  // of its text.
  await page.getByRole("article").nth(1).getByText("How tall it is!").waitFor();
  // The next key belongs to the same post.
  await page.keyboard.press("Enter");
  await page.getByRole("article").nth(1).getByRole("textbox").waitFor();
});

test("two teachers change a post at the same time: the later one hears of it and keeps both", async ({
  kivora,
}) => {
  const { item_id } = kivora.service.db.get<{ item_id: string }>(
    "SELECT item_id FROM item WHERE primary_item_type = 'text' AND class_id = @classId",
    { classId: DEMO.room12 },
  )!;
  // Stops one step short of saving and hands back the page. Both teachers have thus begun from the
  // same state of the post before either of them saves.
  const rewrite = async (name: string, text: string) => {
    const page = await openAs(
      kivora,
      name,
      `/item/${item_id}/edit/class/${DEMO.room12}/user/${DEMO.teacher}`,
    );
    await page.getByRole("button", { name: "Edit note" }).click();
    await page.getByRole("textbox").fill(text);
    await pressNext(page);
    return page;
  };
  const [first, second] = await Promise.all([
    rewrite("teacher", "We counted 73 beans."),
    rewrite("coteacher", "We counted 74 beans."),
  ]);
  // The first save has to be finished before the second begins, so that it is certain who comes
  // later.
  await pressNext(first);
  await waitForFeed(first);
  await pressNext(second);
  await second.getByText("This Post Has Changed Since You Opened It").waitFor();
  // Cancelling saves nothing and keeps the editor open, so the next attempt meets the same
  // question again.
  await second.getByRole("button", { name: "Cancel" }).click();
  await pressNext(second);
  await second.getByRole("button", { name: "Keep Both" }).click();
  await waitForFeed(second);
  const texts = kivora.service.db.all<{ text: string }>(
    "SELECT text FROM item WHERE text LIKE 'We counted%' ORDER BY text",
  );
  // The earlier text is still there beside the later one. The query sorts by text, so the order
  // doesn't depend on who saved first.
  expect(texts.map(({ text }) => text)).toEqual(["We counted 73 beans.", "We counted 74 beans."]);
});

test("a journal that doesn't come can be asked for again", async ({ kivora }) => {
  const page = await comeAs(kivora, "teacher");
  // In place before the class is opened, so that the very first request for the journal fails.
  await page.route("**/api/class/feed_v2*", (route) => route.abort());
  await page.goto(`/#/class/${DEMO.room12}/person.chloe`);
  await page.getByText("Could not connect to Kivora").waitFor();
  await page.unroute("**/api/class/feed_v2*");
  await page.getByRole("button", { name: "Try Again" }).click();
  await page.getByRole("article").first().waitFor();
});

test("a list of students that didn't come is there after the next move within the class", async ({
  kivora,
}) => {
  const page = await comeAs(kivora, "teacher");
  await page.route("**/api/class/feed/students_filter*", (route) => route.abort());
  await page.goto(`/#/class/${DEMO.room12}`);
  // The failed list raises an alert, which has to be closed before anything behind it can be
  // pressed.
  await confirm(page);
  await page.unroute("**/api/class/feed/students_filter*");
  // Moves to one child's posts within the same class, without loading the page again. The wait
  // below is for another child, so it is the list itself that has come.
  await page.getByRole("button", { name: "Filter to Felix Marchetti's posts" }).first().click();
  await page
    .getByTestId(":show-class-list")
    .getByRole("button", { name: /^Amara/ })
    .waitFor();
});

test("who wants to change a post can ask for the editor again when it doesn't come", async ({ kivora }) => {
  const page = await comeAs(kivora, "teacher");
  // The star at the end also catches an address with something after ".js", such as a query.
  await page.route("**/editor-*.js*", (route) => route.abort());
  await page.goto(`/#/class/${DEMO.room12}/person.felix`);
  await choose(findPost(page, "First we put the bean"), "Edit Post");
  await page.getByText("Sorry, something went wrong.").waitFor();
  await page.unroute("**/editor-*.js*");
  await confirm(page);
  await choose(findPost(page, "First we put the bean"), "Edit Post");
  await waitForCanvas(page);
});

test("a page that one turns to without a connection comes with it", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/person.beatriz`);
  const turn = findPost(page, "Na segunda-feira").getByRole("button", { name: "next page" });
  // The post must have loaded before the connection is cut.
  await turn.waitFor();
  await page.context().setOffline(true);
  await turn.click();
  // The page number moves on at once even without a connection; the content follows when the
  // connection is back.
  await page.getByText("2 / 3").waitFor();
  await page.context().setOffline(false);
  await page.getByText("Na sexta-feira").waitFor();
});

test("a post stays on its page while it is pinned, and shows it in every view", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/person.beatriz`);
  await findPost(page, "Na segunda-feira").getByTestId(":open-item-modal").click();
  const dialog = page.getByRole("dialog", { name: "Beatriz" });
  await dialog.getByRole("button", { name: "next page" }).click();
  await dialog.getByText("Na sexta-feira").waitFor();
  await choose(dialog, "Pin to Top");
  await dialog.getByTestId(":item-is-pinned").waitFor();
  // Looks a second time, now that the pin is set: the dialog must not have fallen back to the
  // first page.
  await dialog.getByText("Na sexta-feira").waitFor();

  // The post comes anew with each view of the journal.
  await page.keyboard.press("Escape");
  for (const name of [/^Class Journal/, /^Beatriz/]) {
    await page.getByRole("navigation", { name: "Class" }).getByRole("button", { name }).click();
    // The badge of the view being left could satisfy the wait below at once, so the new view is
    // given time to come.
    await pass(page, 500);
    await page.getByTestId(":item-is-pinned").first().waitFor();
  }
  await choose(findPost(page, "Na segunda-feira"), "Unpin Post");
  await findPost(page, "Na segunda-feira").getByTestId(":item-is-pinned").waitFor({ state: "detached" });
});

test("a family that a colleague has let in no longer waits", async ({ kivora }) => {
  const open = async (name: string) => {
    const page = await openAs(kivora, name, `/class/${DEMO.room12}`);
    await page.getByRole("button", { name: "Review" }).first().click();
    return { page, approve: page.getByRole("button", { name: "Approve: Ben Baker, Chloe Baker" }) };
  };
  const [first, second] = await Promise.all([open("teacher"), open("coteacher")]);
  // Both teachers must see the request before one of them answers it.
  await second.approve.waitFor();
  await first.approve.click();
  await first.page.getByRole("button", { name: "Approved" }).waitFor();
  await second.approve.click();
  await second.page.getByText("Ben Baker can see Chloe Baker's journal already.").waitFor();
  await confirm(second.page);
  await second.page.getByText("There are no pending parent approvals").waitFor();
});

test("children see in their journal what becomes of their posts, once they have written what they were at", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  const person_id = "person.beatriz";
  const [sentBack = "", approved = "", deleted = ""] = db.column(
    "SELECT item_id FROM item JOIN item_person USING (item_id) WHERE person_id = @person_id AND NOT is_pinned",
    { person_id },
  );
  // The ids travel as one JSON array, which json_each turns back into rows, so one statement
  // serves one post or three. The higher version marks the posts as changed.
  const decide = (status: APPROVAL_STATUS, ...ids: string[]) =>
    db.run(
      `UPDATE item SET approval_status = @status, version = version + 1
       WHERE item_id IN (SELECT value FROM json_each(@ids))`,
      { status, ids: JSON.stringify(ids) },
    );
  decide(APPROVAL_STATUS.TO_BE_REVIEWED, sentBack, approved, deleted);
  db.change("person", { person_id, email: "beatriz@kivora.test" });
  const page = await openAs(kivora, "beatriz", `/student/feed/${DEMO.room12}/${person_id}`, TABLET);
  const waiting = page.getByText("Waiting for Teacher Approval");
  await expect.poll(() => waiting.count()).toBe(3);
  // Lets one interval go by on the page's clock and returns when the server has answered with the
  // count.
  const count = async () => {
    const hasCounted = page.waitForResponse(/notifications_count/);
    await page.clock.runFor(BADGE_POLL_INTERVAL_MS);
    await hasCounted;
  };

  // On a slow line they have begun to write by the time the answer comes.
  const writes = new Deferred();
  // Holds back the first such request until the promise is resolved. Later ones pass freely.
  await page.route(/item_v2/, (route) => writes.promise.then(() => route.continue()), { times: 1 });
  const isAsked = page.waitForRequest(/item_v2/);
  await count();
  await isAsked;
  await page.getByRole("button", { name: "Add Comment" }).first().click();
  await page.keyboard.type("I saw it");
  // The held request hasn't reached the server yet, so its answer will already tell of these three
  // decisions.
  decide(APPROVAL_STATUS.DRAFT, sentBack);
  decide(APPROVAL_STATUS.APPROVED, approved);
  db.remove("item", { item_id: deleted });
  const isAnswered = page.waitForResponse(/item_v2/);
  writes.resolve();
  await isAnswered;
  await count();
  // Even after further rounds the page must keep to its old state while the comment is being
  // written.
  await count();
  await page.keyboard.type(" every night!");
  expect(await waiting.count()).toBe(3);
  await page.keyboard.press("Enter");
  // The text box closes once the comment is sent, and from then on the page may take in the
  // changes.
  await page.getByRole("textbox").waitFor({ state: "detached" });
  await count();
  await expect.poll(() => waiting.count()).toBe(0);
  // Written as an attribute, an id with a dot or colon in it needs no escaping. The check doesn't
  // wait, so it relies on the poll above.
  const isListed = (id: string) => page.locator(`[id="${id}"]`).isVisible();
  expect(await Promise.all([approved, deleted].map(isListed))).toEqual([true, false]);
  // Belongs to the post that was sent back, which the child can now go on editing.
  await page.getByTestId("draft-edit-button").click();
  await waitForCanvas(page);
});

test("what a child wants on the blog is approved there, and stays in the journal without it", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  const moon = storedPost(kivora, "Na segunda-feira");
  db.run("UPDATE item_comment SET is_approved = 1");
  // Clears away everything that waits, so that the numbers in the questions below count just the
  // two posts set up here.
  db.run("UPDATE item SET approval_status = 1 WHERE approval_status = 0");
  // One waits for the journal alone.
  const kite = storedPost(kivora, "Watch how I draw my kite.");
  db.change("item", { item_id: kite.item_id, approval_status: 0, is_on_blog: 0 });
  db.change("item", { item_id: moon.item_id, approval_status: 1, is_on_blog: 0 });
  // json_patch adds this one setting and leaves the others as they are.
  db.run(`UPDATE class SET settings = json_patch(settings, '{"can_student_blog":true}')`);
  db.change("person", { person_id: "person.beatriz", email: "beatriz@kivora.test" });
  const child = await openAs(kivora, "beatriz", `/student/feed/${DEMO.room12}/person.beatriz`);
  // Used twice: once before the teacher refuses and once after, when the button must be there
  // again.
  const wish = async () => {
    await findPost(child, "Na segunda-feira").getByRole("button", { name: "Add Post to Blog" }).click();
    await child.getByText("Publish this item to the blog once it is approved?").waitFor();
    await child.getByTestId(AGREE).click();
    await findPost(child, "Na segunda-feira").getByText(PENDING).waitFor();
  };
  await wish();
  // The post was approved for the journal before, and the wish for the blog doesn't undo that.
  expect(await child.getByText("Waiting for Teacher Approval").count()).toBe(0);

  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/person.beatriz`);
  const post = findPost(page, "Na segunda-feira");
  await post.getByText(PENDING).waitFor();
  // In the journal itself the post offers no approval, as it is decided in the list of unapproved
  // posts.
  expect(await post.getByTestId(":approve-item").count()).toBe(0);
  await page.goto(`/#/class/${DEMO.room12}/display/unapproved`);
  // One post waits for the journal and one for the blog, which makes two.
  await page.getByText("Approve 2 posts?").waitFor();
  await scrollTo(post);
  await page.getByRole("button", { name: "Approve All" }).click();
  await page.getByText("1 post will also appear on the class blog.").waitFor();
  // Leaves the question unanswered, so both posts go on waiting.
  await page.keyboard.press("Escape");
  // For a post that waits for the blog alone, this button leads to "Remove from Blog" instead of
  // deleting it.
  await post.getByTestId(":delete-item").click();
  await page.getByRole("button", { name: "Remove from Blog", exact: true }).click();
  await post.waitFor({ state: "detached" });
  await page.getByText("Approve 1 post?").waitFor();

  // The child can make the wish again only if the refusal has left the post in the journal.
  await child.reload();
  await wish();
  await page.reload();
  await scrollTo(post);
  await post.getByTestId(":approve-item").click();
  await post.waitFor({ state: "detached" });
  await page.goto(`/#/class/${DEMO.room12}/person.beatriz`);
  await post.getByText("Published to Blog").waitFor();
});
