/*
 * Breaks the connection between a page and the service at a chosen moment, then checks in the
 * service's database that what was sent has arrived once. A test prepares its words or its voice,
 * sets a trap with a route or a relay, sends, and mends the line after the page has noticed. The
 * trap has to be in force before the key that sends is pressed. Other checks look at what a later
 * page, a second tab or a reopened dialog offers again, since what is unfinished outlives the page
 * it was begun on.
 */
import type { Page, Route } from "playwright-core";
import { onTestFinished } from "vitest";
import { addClass } from "../service/classes/settings/new_class";
import { DEMO } from "../service/people/demo";
import { Deferred } from "../src/core/utils/deferred";
import { expect, test } from "./begun_work";
import { confirm, findPost, openAs, save, storedPost, tick } from "./journal_page";
import { readUnfinishedWork } from "./post_page";
import { recordASecond } from "./recording";
import { startRelay } from "./relay";
import { comeAs, waitForSignInPage } from "./sign_in";

/** As `page.route`, but in force when it ends: a busy browser lets through what the page sends in the next moment. */
async function catchNext(page: Page, ...route: Parameters<Page["route"]>): Promise<void> {
  await page.route(...route);
  await page.route("**/caught", (question) => question.fulfill({ status: 204 }));
  // Asks until the answer is the 204 of the route above. The caller's route was added before it,
  // so it is in force by then as well.
  await expect.poll(() => page.evaluate(async () => (await fetch("/caught")).status)).toBe(204);
}

/** What is sent there next arrives, but its answer doesn't, and nothing gets through from then on. Answers what mends that. */
async function breakLine(page: Page, address: string): Promise<() => Promise<void>> {
  // Kept under a name because `unroute` needs the same function again to take it away.
  const drop = (route: Route) => route.abort();
  const answer = async (route: Route) => {
    // Sends the request on and waits for the reply, so the service has done its work before the
    // page hears of a failure.
    await route.fetch();
    // This has to come before the abort. A page that tries again as soon as its request fails
    // would otherwise still get through.
    await page.route("**/*", drop);
    await route.abort();
  };
  // With `times: 1` the handler is gone after the first request, so what the page sends after the
  // mending reaches the service as usual.
  await catchNext(page, `**/api/${address}`, answer, { times: 1 });
  return () => page.unroute("**/*", drop);
}

test("a comment whose reply is lost stands once, and one that was begun outlives its page until it is sent", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  const post = findPost(page, "Our first rule");
  const comments = () =>
    kivora.service.db.count("SELECT count(*) FROM item_comment WHERE text = 'Well said!'");
  await post.getByRole("button", { name: "Comment" }).click();
  await post.getByRole("textbox").fill("Well said!");
  const mend = await breakLine(page, "item/add_comment");
  await post.getByRole("textbox").press("Enter");
  await page.getByText("No connection at the moment").waitFor();
  // The service has the comment although the page reports no connection: the request went through,
  // only its reply was lost.
  expect(comments()).toBe(1);
  await mend();
  await post.getByRole("listitem").filter({ hasText: "Well said!" }).waitFor();
  // Whatever the page has sent since the line was mended, no second row may come of it.
  expect(comments()).toBe(1);

  const field = post.getByRole("textbox");
  await post.getByRole("button", { name: "Comment" }).click();
  await field.pressSequentially("It holds for gr");
  await page.reload();
  // The field is back with its words without a press on "Comment", which the last check of this
  // test builds on.
  await expect.poll(() => field.inputValue()).toBe("It holds for gr");
  // Puts the cursor behind the restored words, so that "It holds for gr" and "own-ups, too" join
  // to "It holds for grown-ups, too".
  await field.press("End");
  await field.pressSequentially("own-ups, too");
  await page.keyboard.press("Enter");
  await post.getByRole("listitem").filter({ hasText: "It holds for grown-ups, too" }).waitFor();
  await page.reload();
  await post.getByRole("button", { name: "Comment" }).click();
  await field.pressSequentially("And");
  // The field holds just the new word. Had the comment sent before been kept as a draft, its words
  // would stand here, too.
  await expect.poll(() => field.inputValue()).toBe("And");

  // A page that ends before it hears that the words have arrived doesn't offer them again.
  await page.route("**/api/item/add_comment", (route) => void route.fetch(), { times: 1 });
  // The route above passes the request to the service but neither fulfils nor aborts it, so the
  // page goes on waiting.
  await field.press("Enter");
  const hasArrived = () => kivora.service.db.has("SELECT 1 FROM item_comment WHERE text = 'And'");
  // A reload before the row is there could end the page before its request has left.
  await expect.poll(hasArrived).toBe(true);
  await page.reload();
  await post.getByRole("listitem").filter({ hasText: "And" }).waitFor();
  // Begun words would bring their field back by themselves, as after the first reload. No field
  // means that nothing is offered.
  await expect.poll(() => field.count()).toBe(0);
});

test("a comment that was sent in the last minute before the browser died isn't offered again", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  const post = findPost(page, "Our first rule");
  const field = post.getByRole("textbox");
  const { db } = kivora.service;
  const comments = (text = "We all agree") =>
    db.count("SELECT count(*) FROM item_comment WHERE text = @text", { text });
  // Registered before anything is sent, so the rows also go if a check fails. The pattern takes in
  // "We all agree now" as well.
  onTestFinished(() => void db.run("DELETE FROM item_comment WHERE text LIKE 'We all agree%'"));
  await post.getByRole("button", { name: "Comment" }).click();
  // The storage is copied at this point, two letters before the words that are sent. The copy
  // therefore knows nothing of the sending.
  await field.fill("We all agr");
  // All that Chromium has stored by then.
  const stored = await page.evaluate(() => Object.entries<string>(localStorage));
  await field.fill("We all agree");
  await field.press("Enter");
  await expect.poll(comments).toBe(1);
  await field.waitFor({ state: "detached" });
  const comeBack = async () => {
    // Writes the old entries over those of the same name; the reload then makes the page start
    // from them, as after a crash that lost the last writes.
    await page.evaluate((entries) => entries.forEach((entry) => localStorage.setItem(...entry)), stored);
    await page.reload();
  };
  await comeBack();
  await post.getByRole("listitem").filter({ hasText: "We all agree" }).waitFor();
  // The old storage speaks of an unsent comment, the service has it already. The page has to
  // believe the service and drop the draft.
  await expect.poll(() => field.count()).toBe(0);

  // Who says the same again means it.
  await post.getByRole("button", { name: "Comment" }).click();
  await field.fill("We all agree");
  // The words now come from a draft that the new page has found. Though they equal the sent ones,
  // Enter has to add a row, so the count goes from 1 to 2.
  await page.reload();
  await field.press("Enter");
  await expect.poll(comments).toBe(2);
  await field.waitFor({ state: "detached" });

  // Who says something else instead is heard, also before the service has told what became of the former words.
  await page.route("**/api/deed/fate", () => {});
  // The question about the former words hangs from here on, since the handler above does nothing
  // with it. The page has to take new words without waiting for the answer.
  await comeBack();
  await field.fill("We all agree now");
  await field.press("Enter");
  await expect.poll(() => comments("We all agree now")).toBe(1);
});

test("another tab leaves a comment to the one that still sends it", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  const field = (tab: Page) => findPost(tab, "Our first rule").getByRole("textbox");
  await findPost(page, "Our first rule").getByRole("button", { name: "Comment" }).click();
  await field(page).fill("Two of us");
  // That of a hotel, which wants a sign-in first.
  const greet = (route: Route) => route.fulfill({ contentType: "text/html", body: "Welcome!" });
  // Here the service gets nothing, and the page gets a reply with status 200 that is HTML. It has
  // to treat that like a broken connection and not like a success.
  await catchNext(page, "**/*", greet);
  await field(page).press("Enter");
  await page.getByText("No connection at the moment").waitFor();
  // A route set on a page holds for that page alone. The new tab shares the storage of the first
  // one but reaches the service.
  const other = await page.context().newPage();
  await other.goto(`/#/class/${DEMO.room12}`);
  await expect.poll(() => field(other).inputValue()).toBe("Two of us");
  const mayWrite = () => field(other).isEditable();
  // The second tab shows the words but keeps them locked. If it could send them, too, the comment
  // might arrive twice.
  expect(await mayWrite()).toBe(false);
  await page.unroute("**/*", greet);
  await findPost(page, "Our first rule").getByRole("listitem").filter({ hasText: "Two of us" }).waitFor();
  // Once the first tab has got its comment through, the second one has to give up its copy without
  // a reload.
  await expect.poll(() => field(other).count()).toBe(0);
  const comments = kivora.service.db.count("SELECT count(*) FROM item_comment WHERE text = 'Two of us'");
  expect(comments).toBe(1);
});

test("a voice comment outlives its page while somebody still speaks, until they throw it away", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  // With a listener in place, a question of the browser stays open until it is answered, and the
  // page stands still meanwhile. So each is accepted, such as one that comes before a page is
  // left.
  page.on("dialog", (dialog) => void dialog.accept());
  const post = findPost(page, "Our first rule");
  const speak = post.getByRole("button", { name: "Add Voice Comment" });
  const record = page.getByRole("button", { name: "Record voice" });
  await post.getByRole("button", { name: "Comment" }).click();
  await speak.click();
  await record.click();
  // Waits until a part of the voice is stored. The recording is never ended here, so a reload
  // before that would leave nothing to find again.
  await expect.poll(() => page.evaluate(readUnfinishedWork, "voices" as const)).toContain("wav");
  await page.reload();
  await post.getByRole("button", { name: "Comment" }).click();
  await speak.click();
  // This button shows that the recorder has opened with the rescued voice and not empty.
  await page.getByRole("button", { name: "Remove recording" }).waitFor();

  // One that has arrived while its page ended isn't offered again.
  await catchNext(page, "**/api/item/add_comment*", (route) => void route.fetch(), { times: 1 });
  await page.getByRole("dialog").getByRole("button", { name: "Save" }).click();
  // A voice comment is told by its missing text, so this looks for such a row at the post in
  // question.
  const hasArrived = () =>
    kivora.service.db.has("SELECT 1 FROM item_comment WHERE text IS NULL AND item_id = @item_id", {
      item_id: storedPost(kivora, "Our first rule").item_id,
    });
  await expect.poll(hasArrived).toBe(true);
  await page.reload();
  await post.getByRole("button", { name: "Comment" }).click();
  await speak.click();
  // This click also checks something: the button to record is there only if the voice that has
  // arrived isn't offered again.
  await record.click();
  await page.getByRole("button", { name: "Exit" }).click();
  await page.getByRole("button", { name: "Delete", exact: true }).last().click();
  // Opens the recorder once more, since what was thrown away must not come back from the storage
  // either.
  await speak.click();
  await record.waitFor();
});

test("a voice comment that was sent on a lost line goes out from the next page", async ({ kivora }) => {
  const page = await openAs(kivora, "coteacher", `/class/${DEMO.room12}`);
  const post = findPost(page, "First we put the bean");
  await post.getByRole("button", { name: "Comment" }).click();
  await post.getByRole("button", { name: "Add Voice Comment" }).click();
  await page.getByRole("button", { name: "Record voice" }).click();
  await recordASecond(page);
  await page.getByTestId(":done-recording").click();
  await page.getByRole("button", { name: "Remove recording" }).waitFor();
  // Unlike `breakLine`, this lets not even the first request through. The row counted at the end
  // can therefore only come from a page opened later.
  await catchNext(page, /\/(api|is_ok)\b/, (route) => route.abort());
  await save(page);
  await page.getByText("No connection at the moment").waitFor();
  await page.close();
  // The context outlives its page, and with it the storage in which the next pages find the voice.
  const context = page.context();
  // As long as nobody knows whether it has arrived, a look into the recorder doesn't throw it away.
  const look = await context.newPage();
  await look.route("**/api/deed/fate", () => {});
  await look.goto(`/#/class/${DEMO.room12}`);
  const seen = findPost(look, "First we put the bean");
  await seen.getByRole("button", { name: "Comment" }).click();
  await seen.getByRole("button", { name: "Add Voice Comment" }).click();
  const recorder = look.getByRole("dialog").filter({ hasText: "Voice Comment" });
  // As the question about the voice's fate is never answered, the recorder has to stay at
  // "Loading" and may neither offer the voice nor start afresh.
  await recorder.getByLabel("Loading").waitFor();
  await recorder.getByRole("button", { name: "Exit" }).click();
  await recorder.waitFor({ state: "hidden" });
  // Closed before the two tabs open, so that this page can't be the one that sends the voice.
  await look.close();

  const tabs = await Promise.all([context.newPage(), context.newPage()]);
  // As when a browser brings them back: both have found it before one of them sends it.
  const asking = new Set<Page>();
  const haveAsked = new Deferred();
  // Set on the context, so it holds for both tabs. Each request waits until both have asked; once
  // the promise is resolved, later ones pass at once.
  await context.route(/\/api\/item_v2/, async (route) => {
    asking.add(route.request().frame().page());
    if (asking.size === tabs.length) haveAsked.resolve();
    await haveAsked.promise;
    await route.continue();
  });
  await Promise.all(tabs.map((tab) => tab.goto("/")));
  const countVoices = () =>
    kivora.service.db.count(
      "SELECT count(*) FROM item_comment WHERE text IS NULL AND author_id = @coteacher",
      DEMO,
    );
  // This only waits for the first row. A poll for exactly 1 would end there as well and miss a
  // second one that comes a moment later, so the exact count follows below.
  await expect.poll(countVoices).toBeGreaterThan(0);
  // Locks belong to the origin, so one tab also sees those that the other one holds. When none
  // that begins with "session:" is left, neither tab is sending any more and the count is final.
  const isSending = async () =>
    (await navigator.locks.query()).held!.some(({ name }) => name!.startsWith("session:"));
  await expect.poll(() => tabs[0].evaluate(isSending)).toBe(false);
  expect(countVoices()).toBe(1);
});

test("a recorder that is opened again shows the voice that is on its way, which disturbs nobody when it arrives", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  const post = findPost(page, "Our first rule");
  const recorder = page.getByRole("dialog").filter({ hasText: "Voice Comment" });
  const speak = post.getByRole("button", { name: "Add Voice Comment" });
  await post.getByRole("button", { name: "Comment" }).click();
  await speak.click();
  await page.getByRole("button", { name: "Record voice" }).click();
  await recordASecond(page);
  await page.getByTestId(":done-recording").click();
  await page.getByRole("button", { name: "Remove recording" }).waitFor();
  // The star takes in whatever follows the name, such as a query. Without it the pattern would fit
  // only an address that ends there.
  const mend = await breakLine(page, "item/add_comment*");
  await recorder.getByRole("button", { name: "Save" }).click();
  await page.getByText("No connection at the moment").waitFor();
  const exit = recorder.getByRole("button", { name: "Exit" });
  await exit.click();
  await speak.click();
  // The recorder shows the voice that was left behind and not an empty start, which would look as
  // if it had been lost.
  await recorder.getByText("Uploading").waitFor();
  // Nothing is lost by that, so nobody is asked.
  await page.goBack();
  await recorder.waitFor({ state: "hidden" });
  // Words are begun here while the voice is still stuck. They have to be the same after it has
  // arrived.
  await post.getByRole("textbox").fill("Listen");
  const voices = post.getByRole("listitem").filter({ has: page.locator("audio") });
  // The post may hold other voices already, so the arrival is measured against this number: one
  // more, and not two.
  const before = await voices.count();
  await mend();
  await expect.poll(() => voices.count()).toBe(before + 1);
  expect(await post.getByRole("textbox").inputValue()).toBe("Listen");
  await post.getByRole("textbox").fill("");
  await speak.click();
  // The voice has arrived, so the recorder has to be empty again.
  await page.getByRole("button", { name: "Record voice" }).waitFor();
});

test("a post is approved at once while what its teacher has said to it is still on its way", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  const { item_id } = storedPost(kivora, "The snail race.");
  // Done before the page opens, so that its list of unapproved posts holds this one.
  db.run("UPDATE item SET approval_status = 0 WHERE item_id = @item_id", { item_id });
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/display/unapproved`);
  const post = findPost(page, "The snail race.");
  await post.getByRole("button", { name: "Add Comment" }).click();
  await post.getByRole("button", { name: "Add Voice Comment" }).click();
  await page.getByRole("button", { name: "Record voice" }).click();
  await recordASecond(page);
  await page.getByTestId(":done-recording").click();
  await page.getByRole("button", { name: "Remove recording" }).waitFor();
  const isApproved = new Deferred();
  // The request is held back, not broken: it goes on only when the post has been approved. Had the
  // approval to wait for the comment, each would wait for the other and the test would run out of
  // time.
  await catchNext(page, "**/api/item/add_comment*", async (route) => {
    await isApproved.promise;
    await route.continue();
  });
  await save(page);
  await page.getByRole("button", { name: "Exit" }).click();
  await post.getByTestId(":approve-item").click();
  // The post leaves the list while its comment is still held. Only then may the comment go.
  await post.waitFor({ state: "detached" });
  isApproved.resolve();
  const hasArrived = () =>
    db.has("SELECT 1 FROM item_comment WHERE text IS NULL AND item_id = @item_id", { item_id });
  await expect.poll(hasArrived).toBe(true);
});

test("what was sent before the line broke ends by itself, also for those who have gone on", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  const name = () => db.column("SELECT class_name FROM class WHERE class_id = @id", { id: DEMO.room12 });
  await page.getByRole("button", { name: "Class Settings" }).first().click();
  await page.getByText("Class Name").click();
  const field = page.getByRole("dialog").getByRole("textbox");
  await field.fill("Rivers");
  const mend = await breakLine(page, "class/edit");
  await field.press("Enter");
  await page.getByText("No connection at the moment").waitFor();
  // What is on its way can't be changed unnoticed.
  const isLocked = () => field.evaluate((input: HTMLInputElement) => input.readOnly);
  // While the new name is on its way the field can be read but not changed. Otherwise someone
  // could type a name that the request under way doesn't carry.
  await expect.poll(isLocked).toBe(true);
  await mend();
  await page.getByRole("dialog").getByText("Rivers").waitFor();
  expect(name()).toEqual(["Rivers"]);

  // Whoever goes back from a form meanwhile finds it done.
  await page.reload();
  // Takes in all folders that begin alike, so a second one would show up in the list, also under a
  // slightly different name.
  const names = () => db.column("SELECT tag_name FROM class_tag WHERE tag_name LIKE 'Rive%'");
  const stuck = page.getByTestId(":stuck-notice");
  await findPost(page, "Our first rule").getByRole("button", { name: "Tag Folders" }).click();
  await page.getByText("+ Create a Folder!").click();
  await page.getByRole("dialog").last().getByRole("textbox").first().fill("Rivers");
  const mendAgain = await breakLine(page, "class/tags/add");
  await save(page);
  await stuck.getByText("No connection").waitFor();
  // Leaves the form while its request is stuck. The list of folders behind it has to show the new
  // one, ticked, after the mending.
  await page.getByRole("dialog").getByRole("button", { name: "Back" }).click();
  await page.getByText("Select Folders").waitFor();
  await mendAgain();
  await tick(page, "Rivers").waitFor();
  expect(names()).toEqual(["Rivers"]);

  const ownClass = addClass(kivora.service, DEMO.newTeacher, { name: "Owls", settings: {} });
  const newTeacher = await openAs(kivora, "newteacher", `/teacher_settings/manage_students/${ownClass}`);
  const students = () => db.column("SELECT display_name FROM person WHERE display_name LIKE '% Marlowe'");
  const paste = async (...all: string[]) => {
    await newTeacher.getByText("Paste list of student names").click();
    await newTeacher.getByRole("textbox").fill(all.join("\n"));
    await save(newTeacher);
    await confirm(newTeacher);
  };
  const repair = await breakLine(newTeacher, "class/bulk_add_students");
  await paste("Ada Marlowe", "Ben Marlowe");
  await newTeacher.getByText("No connection at the moment").waitFor();
  await repair();
  // The name may stand in more than one place of the screen, so any number above 0 will do.
  await expect.poll(() => newTeacher.getByText("Ben Marlowe").count()).toBeGreaterThan(0);
  await paste("Cleo Marlowe");
  // The second paste follows on the mended line. If the first one had been carried out twice, Ada
  // and Ben would stand here twice.
  await expect.poll(students).toEqual(["Ada Marlowe", "Ben Marlowe", "Cleo Marlowe"]);

  // Who is asked about it on the way to another screen is let go by its arrival.
  const admin = await openAs(kivora, "schooladmin", `/org/${DEMO.school}/unknown_students`);
  await admin.getByLabel("Student ID of Mia Kowalski").fill("W-3001");
  const restore = await breakLine(admin, "org/bulk_update_student_ids");
  await save(admin);
  await confirm(admin);
  await admin.getByText("No connection at the moment").waitFor();
  await admin.evaluate(() => (location.hash = "#/account_settings"));
  // Nobody presses a button of this question. The arrival of the change has to close it and open
  // the screen that was asked for.
  await admin.getByText("Leave without saving?").waitFor();
  await restore();
  await admin.getByText("Profile", { exact: true }).waitFor();
});

test("nobody has to wait in a dialog for what is stuck: it comes back only where it is needed again", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "schooladmin", `/org/${DEMO.school}/teachers`);
  const dialog = page.getByRole("dialog");
  // `meanwhile` runs right after the mending, while the answer may still be on its way. Without it
  // nothing is done in that time.
  const addTeacher = async (email: string, meanwhile = async () => {}) => {
    await page.getByRole("button", { name: "Add Individual Teacher" }).click();
    await page.getByLabel("Teacher First Name:").fill("Wanda");
    await page.getByLabel("Teacher Last Name:").fill("Osei");
    await page.getByLabel("Teacher Email:").fill(email);
    const mend = await breakLine(page, "org/create_org_teacher");
    await page.keyboard.press("Enter");
    await dialog.getByRole("button", { name: "Exit" }).click();
    // The dialog has to be gone before the line is mended. Only then does a dialog seen later
    // prove that it came back by itself.
    await dialog.waitFor({ state: "detached" });
    await mend();
    await meanwhile();
  };
  await addTeacher("wanda@willowbrook.test");
  await page.getByRole("row", { name: "Wanda Osei" }).waitFor();
  // The row stands in the table, so all is done and no dialog has a reason to return.
  expect(await dialog.count()).toBe(0);
  // Nobody has been added as long as this isn't answered.
  await addTeacher("newteacher@kivora.test");
  await dialog.getByText("Move Teacher Into Your School").waitFor();
  // The service has answered with a question, so a notice of success would be wrong here.
  expect(await page.getByText("all has arrived").count()).toBe(0);
  // Refused, with all that was typed.
  await dialog.getByRole("button", { name: "Back" }).click();
  await dialog.getByRole("button", { name: "Exit" }).click();
  await page.getByRole("button", { name: "Leave", exact: true }).click();
  const search = page.getByLabel("Name or Email");
  const words = "whoever writes elsewhere by then loses no letter of it";
  // The 54 letters take about five seconds at 100 milliseconds each, so the refusal comes in the
  // midst of them. A dialog that took the focus then would swallow the rest.
  await addTeacher("student@kivora.test", () => search.pressSequentially(words, { delay: 100 }));
  expect(await search.inputValue()).toBe(words);
  await page.getByRole("alertdialog").getByRole("button", { name: "OK" }).click();
  // After the message the form is back with the address typed into it, so it can be put right
  // without starting over.
  await expect.poll(() => page.getByLabel("Teacher Email:").inputValue()).toBe("student@kivora.test");

  // Also where the arrow saves.
  const teacher = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  await teacher.getByRole("button", { name: "Class Settings" }).click();
  await teacher.getByText("Class name").click();
  await teacher.getByRole("textbox", { name: "Class name" }).fill("Room 12b");
  const repair = await breakLine(teacher, "class/edit");
  // This press sends the new name over the broken line, and the next one leaves the dialog before
  // any answer has come.
  await teacher.getByRole("dialog").getByRole("button", { name: "Back" }).click();
  await teacher.getByRole("dialog").getByRole("button", { name: "Exit" }).click();
  await teacher.getByRole("dialog").waitFor({ state: "detached" });
  await repair();
  await teacher.getByRole("navigation", { name: "Class" }).getByText("Room 12b").waitFor();

  // Whoever has left a new class's first students isn't told how they sign in, once they have arrived.
  const ownClass = addClass(kivora.service, DEMO.newTeacher, { name: "Owls", settings: {} });
  const newTeacher = await openAs(kivora, "newteacher", `/class/${ownClass}`);
  await newTeacher.getByTestId(":add-students-button").click();
  await newTeacher.getByRole("button", { name: "No", exact: true }).click();
  await newTeacher.getByRole("button", { name: "Shared Devices" }).click();
  const child = newTeacher.getByLabel("Student name").first();
  await child.fill("Ada Marlowe");
  const restore = await breakLine(newTeacher, "class/bulk_add_students");
  await save(newTeacher);
  await newTeacher.getByRole("button", { name: "Continue" }).click();
  await newTeacher.getByRole("button", { name: "Exit" }).click();
  await newTeacher.getByRole("dialog").waitFor({ state: "detached" });
  await restore();
  await child.waitFor({ state: "detached" });
  expect(await newTeacher.getByRole("dialog").count()).toBe(0);
});

test("what was pressed on a dead line arrives in that order, though its sender has gone on and signed out", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  // The page is opened through the relay's own address, so one cut stops its traffic as a whole,
  // also after it has gone on to another screen.
  const relay = await startRelay(kivora);
  onTestFinished(relay.stop);
  const page = await comeAs(kivora, "teacher", { baseURL: relay.url });
  await page.goto(`/#/class/${DEMO.room12}`);
  const sessions = () => db.count("SELECT count(*) FROM session WHERE person_id = @teacher", DEMO);
  // Counted after the sign-in, so the session of this page is among them and its end shows as one
  // fewer.
  const before = sessions();
  const say = async (post: string, words: string) => {
    await findPost(page, post).getByRole("button", { name: "Add Comment" }).click();
    await findPost(page, post).getByRole("textbox").fill(words);
  };
  // Both comments are written while the line still works. They are sent in the other order, first
  // "Two" and then "One", so the order of writing can't pass for that of sending.
  await say("Our first rule", "One");
  await say("First we put the bean", "Two");
  relay.cut();
  await findPost(page, "First we put the bean").getByRole("textbox").press("Enter");
  await findPost(page, "Our first rule").getByRole("textbox").press("Enter");
  await page.getByText("No connection at the moment").waitFor();
  await page.evaluate(() => (location.hash = "/logout"));
  // The sign-in page has to come although the line is dead and the service can't have heard of the
  // sign-out yet.
  await waitForSignInPage(page);
  relay.mend();
  await page.getByText("all has arrived").waitFor();
  // Two comments may bear the same time; `rowid` then tells which was stored first.
  const words = () =>
    db.column("SELECT text FROM item_comment WHERE text IN ('One', 'Two') ORDER BY create_date, rowid");
  // Read once and without a poll, since the notice above says that all has arrived, the sign-out
  // included. The comments have to go before it, as they are sent in the name of the session it
  // ends.
  expect([words(), sessions()]).toEqual([["Two", "One"], before - 1]);
});

test("what is stuck in one tab arrives before a sign-out in another one ends the session", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  const relay = await startRelay(kivora);
  onTestFinished(relay.stop);
  const page = await comeAs(kivora, "coteacher", { baseURL: relay.url });
  await page.goto(`/#/class/${DEMO.room12}`);
  await findPost(page, "Our first rule").getByRole("button", { name: "Add Comment" }).click();
  await findPost(page, "Our first rule").getByRole("textbox").fill("Before I go");
  const other = await page.context().newPage();
  await other.goto(`/#/class/${DEMO.room12}`);
  // The second tab has to be loaded before the cut, or it could show nothing from which to sign
  // out.
  await findPost(other, "Our first rule").waitFor();
  const sessions = () => db.count("SELECT count(*) FROM session WHERE person_id = @coteacher", DEMO);
  const before = sessions();
  relay.cut();
  await findPost(page, "Our first rule").getByRole("textbox").press("Enter");
  await page.getByText("No connection at the moment").waitFor();
  await other.evaluate(() => (location.hash = "/logout"));
  // Nobody reads on meanwhile.
  await findPost(page, "Our first rule").waitFor({ state: "hidden" });
  // The posts are hidden, but the notice stays, so one can see why the sign-out takes its time.
  expect(await page.getByText("No connection at the moment").isVisible()).toBe(true);
  relay.mend();
  await waitForSignInPage(page);
  // The sign-out came from the other tab, so this row shows that it waited for the comment of the
  // first one.
  expect(db.count("SELECT count(*) FROM item_comment WHERE text = 'Before I go'")).toBe(1);
  // Polled, because the sign-in page may show a moment before the service has ended the session.
  await expect.poll(sessions).toBe(before - 1);
});
