/*
 * Ends browser tabs in the middle of a post and checks that the unfinished work is offered again,
 * whole, to the right person and in the right place. Most tests begin a post in one tab, close or
 * reload it, and answer the offer in a tab of the same browser context, because tabs of one
 * context share the IndexedDB database that holds the work. Helpers such as beginToStore,
 * holdFirstAnswer and holdStore run inside the page and change or occupy its IndexedDB, to bring
 * about slow disks and stores that don't answer. They must be in place before the save or the
 * request that they are to hold up.
 */
import { randomBytes } from "node:crypto";
import { PDFDocument } from "pdf-lib";
import type { Page } from "playwright-core";
import { demoClassActivityId } from "../service/activities/demo";
import { DEMO } from "../service/people/demo";
import { APPROVAL_STATUS } from "../src/core/records/enums";
import { expect, test } from "./begun_work";
import {
  answerOffer,
  beginPost,
  chooseFiles,
  closeOver,
  deleteOffered,
  draw,
  isOffered,
  pressDone,
  pressNext,
  unfinishedWork,
  waitForAutosave,
  waitForCanvas,
  waitForFeed,
  waitForUploads,
} from "./post_page";
import { recordASecond } from "./recording";
import { comeAs, openAs } from "./sign_in";

test("whoever goes on in one tab loses nothing to the question that another still asks", async ({
  kivora,
}) => {
  const first = await comeAs(kivora, "student");
  await beginPost(first, DEMO.readingClub, "canvas");
  await waitForCanvas(first);
  // Not awaited yet: the promise resolves with the first record that the page stores, and only the
  // drawing below leads to that. Awaiting it here would wait for good.
  const isStoring = first.evaluate(beginToStore);
  await draw(first);
  await isStoring;
  await first.getByTestId(":label-button").click();
  // Typed after the first save has begun, whose end the page never hears of. The word can be kept
  // only if leaving the page stores it without waiting for that end.
  await first.keyboard.type("Bean");
  // A tablet ends pages as soon as nobody looks at them.
  await first.evaluate(leavePage);
  await first.close();
  const [page, other] = [await first.context().newPage(), await first.context().newPage()];
  for (const tab of [page, other]) {
    await tab.goto("/");
    await isOffered(tab).waitFor();
  }
  await expect.poll(() => unfinishedWork(page, "posts")).toContain("Bean");
  await answerOffer(page, "Edit");
  await waitForCanvas(page);
  // This tab still asks about the work that the other one has taken up. Its Delete must not take
  // that work away, which the offer after the reload proves.
  await deleteOffered(other);
  await page.close();
  await other.reload();
  await isOffered(other).waitFor();
  await deleteOffered(other);

  // A note comes back up to the last word before its page was loaded anew.
  other.on("dialog", (dialog) => void dialog.accept());
  await beginPost(other, DEMO.readingClub, "note");
  await other.getByRole("textbox").fill("My fish can sing.");
  // Follows the typing at once, with no wait for an autosave, so the words have to be stored while
  // the page is being left.
  await other.reload();
  await isOffered(other).waitFor();
  await other.getByText("My fish can sing.").waitFor();
  // And they go on behind it.
  await answerOffer(other, "Edit");
  const note = other.getByRole("textbox");
  await note.waitFor();
  // Goes to whatever has the focus, without a click on the note first. The words land at the end
  // of the text only if the editor has put the caret there itself.
  await other.keyboard.type(" I heard it.");
  expect(await note.inputValue()).toBe("My fish can sing. I heard it.");
});

/** Runs in the page. */
function leavePage(): void {
  // A property on the document itself hides the one that it inherits. It has to be set before the
  // event, or listeners that look at the state would still find the page visible.
  Object.defineProperty(document, "visibilityState", { value: "hidden" });
  document.dispatchEvent(new Event("visibilitychange"));
}

/** On a slow disk, where the save that has begun is still under way when the page ends. Runs in the page. */
function beginToStore(): Promise<void> {
  const { put } = IDBObjectStore.prototype;
  return new Promise((resolve) => {
    // A function and not an arrow, because the object store arrives as this. From the first record
    // on, listeners added to transactions are dropped, so the page can't hear that one is
    // complete, though the data is still written. Further calls of resolve change nothing.
    IDBObjectStore.prototype.put = function (...record) {
      IDBTransaction.prototype.addEventListener = () => {};
      resolve();
      return put.apply(this, record);
    };
  });
}

test("on a slow disk no earlier state comes over what was kept last as the page was left", async ({
  kivora,
}) => {
  const page = await comeAs(kivora, "student", { hasOwnClock: true });
  await beginPost(page, DEMO.readingClub, "note");
  const note = page.getByRole("textbox");
  await note.waitFor();
  const isKept = (text: string) => expect.poll(() => unfinishedWork(page, "posts")).toContain(text);
  // Has to come before the first words, since it holds back the answer to the very next record.
  // "My" is then stored without the page knowing it, and "My fish" has to wait.
  await page.evaluate(holdFirstAnswer);
  await note.fill("My");
  await page.clock.runFor(1000);
  await isKept("My");
  // It waits for the first.
  await note.fill("My fish");
  await page.clock.runFor(1000);
  await note.fill("My fish sings");
  await page.evaluate(leavePage);
  await isKept("My fish sings");
  // Lets the late answer to "My" through and waits for the one record that follows it. If the page
  // then stored the waiting "My fish", it would replace "My fish sings", and the check below would
  // fail.
  await page.evaluate(() => storeOnceMore());
  await isKept("My fish sings");
});

declare global {
  // Declared with var, because let and const don't become properties of globalThis, and the helper
  // below sets the function there.
  var storeOnceMore: () => Promise<void>;
}

/** The device has stored the next record, but doesn't say so yet. Then it stores one more before the page ends. Runs in the page. */
function holdFirstAnswer(): void {
  const { addEventListener } = IDBTransaction.prototype;
  const { put } = IDBObjectStore.prototype;
  const held: (() => void)[] = [];
  let isHeld = false;
  IDBObjectStore.prototype.put = function (...record) {
    if (!isHeld) {
      isHeld = true;
      // Set on this one transaction, so later ones answer as usual. Listeners for "complete" are
      // kept for later, those for other events are dropped.
      this.transaction.addEventListener = ((name: string, listener: () => void) => {
        if (name === "complete") held.push(listener);
      }) as typeof addEventListener;
    }
    return put.apply(this, record);
  };
  globalThis.storeOnceMore = () =>
    new Promise((resolve) => {
      // Stands ready before the held answers are given, as these may lead to a record at once. The
      // first record goes through and replaces the function again, so that a second one throws, as
      // if the page had ended in between. If no record comes, the promise stays open.
      IDBObjectStore.prototype.put = function (...record) {
        IDBObjectStore.prototype.put = () => {
          throw new Error("The page has ended.");
        };
        // Calls the method kept from the prototype, so the listener is added even if the
        // transaction has been given a replacement of its own.
        addEventListener.call(this.transaction, "complete", () => resolve());
        return put.apply(this, record);
      };
      for (const answer of held) answer();
    });
}

test("a drawing is kept also while a child draws without a pause", async ({ kivora }) => {
  const page = await comeAs(kivora, "student", { hasOwnClock: true });
  await beginPost(page, DEMO.readingClub, "canvas");
  await waitForCanvas(page);
  // From here the clock stands still unless the test moves it. The real time that drawing takes
  // thus doesn't count as a pause.
  await page.clock.pauseAt(Date.now() + 60_000);
  // Each round of the poll draws again and lets just half a second pass. A save that waited for a
  // longer rest would never come, and the poll would run out.
  const drawOn = async () => {
    await draw(page);
    await page.clock.runFor(500);
    return unfinishedWork(page, "posts");
  };
  await expect.poll(drawOn).toContain('"kivoraGroupType":"drawing"');
});

test("a browser whose store never answers holds up nobody who begins a post", async ({ kivora }) => {
  const first = await openAs(kivora, "student", `/item/new/class/${DEMO.readingClub}`, { hasOwnClock: true });
  const kinds = (page: Page) => page.getByTestId(":choose-type-canvas");
  await kinds(first).waitFor();
  await first.evaluate(holdStore);
  const page = await first.context().newPage();
  await page.goto(`/#/item/new/class/${DEMO.readingClub}`);
  // Moves the clock five seconds on with each round and looks at once, without waiting. The page
  // has to give up on the store by its own timer, for the first tab never lets go of it.
  const isOpen = async () => {
    await page.clock.fastForward("00:05");
    return kinds(page).isVisible();
  };
  await expect.poll(isOpen).toBe(true);
});

test("who throws away what is offered gets to a new post also before the device has deleted the old one", async ({
  kivora,
}) => {
  const first = await comeAs(kivora, "student");
  await beginPost(first, DEMO.readingClub, "canvas");
  await draw(first);
  const page = await closeOver(first);
  await page.goto("/");
  await isOffered(page).waitFor();
  const other = await page.context().newPage();
  // This tab needs only the same origin to reach the same database.
  await other.goto("/is_ok");
  await other.evaluate(holdStore);
  await deleteOffered(page);
  await page.goto(`/#/item/new/class/${DEMO.readingClub}`);
  // The deletion waits behind the other tab's transaction, and meanwhile the page shows progress.
  // Closing that tab ends the transaction, and the choice of kinds can appear.
  await page.getByRole("main").getByRole("progressbar").waitFor();
  await other.close();
  await page.getByTestId(":choose-type-canvas").click();
  await waitForCanvas(page);
});

/** Whoever else asks for posts waits until this tab has gone. Runs in the page. */
async function holdStore(): Promise<void> {
  // Opened without a version, so it takes the database as it is. The app must have created it and
  // its store "posts" before, or the transaction below would throw.
  const opening = indexedDB.open("kivora-unfinished-posts");
  await new Promise((resolve) => opening.addEventListener("success", resolve));
  const posts = opening.result.transaction("posts", "readwrite").objectStore("posts");
  // A transaction ends as soon as no request is left in it, so each answer asks the next question.
  // Being "readwrite", it makes every other transaction on the store wait, readers too. The
  // function itself returns while this goes on.
  const ask = () => posts.count().addEventListener("success", ask);
  ask();
}

test("a drawing for a message waits in its conversation alone", async ({ kivora }) => {
  const attach = async (page: Page, name: string) => {
    await page.goto("/c");
    await page.getByTestId(":conversation-list-item").filter({ hasText: name }).first().click();
    await page.getByTestId(":add-messaging-attachment").click();
  };
  const first = await comeAs(kivora, "teacher");
  await attach(first, "Rosa Marchetti");
  await first.getByTestId(":choose-type-canvas").click();
  await draw(first);
  const page = await closeOver(first);
  await beginPost(page, DEMO.room12, "canvas");
  await waitForCanvas(page);
  // Looked at once the canvas is there: the drawing from the conversation must not be offered for
  // a post in the class.
  expect(await isOffered(page).count()).toBe(0);
  await attach(page, "Rosa Marchetti");
  await answerOffer(page, "Edit");
  await pressDone(page);
  await page.getByTestId(":message-attachment-thumbnail").locator("img").waitFor();
});

test("a post that its teacher deletes while a child changes it becomes one of the child's own", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  // In seconds, to compare with create_date below, which leaves older posts out of the look at the
  // voices.
  const begin = Date.now() / 1000;
  const countPosts = () => db.count("SELECT count(*) FROM item WHERE author_id = @student", DEMO);
  const student = await comeAs(kivora, "student");
  await beginPost(student, DEMO.readingClub, "canvas");
  await draw(student);
  await student.getByTestId(":add-caption").click();
  await student.getByTestId(":add-voice-caption").click();
  await recordASecond(student);
  // Begins to listen before the press that sends the recording off, and is awaited after it, so a
  // quick upload isn't missed.
  const isUp = waitForUploads(student);
  await student.getByTestId(":done-recording").click();
  await isUp;
  await student.mouse.click(400, 150);
  await pressDone(student);
  await waitForFeed(student);
  const { item_id } = db.get<{ item_id: string }>(
    "SELECT item_id FROM item WHERE author_id = @student ORDER BY create_date DESC",
    DEMO,
  )!;
  // What is handed in, they can't change any more.
  db.run("UPDATE item SET approval_status = @DRAFT WHERE item_id = @item_id", {
    ...APPROVAL_STATUS,
    item_id,
  });
  const before = countPosts();
  await student.goto(`/#/item/${item_id}/edit/class/${DEMO.readingClub}/user/${DEMO.student}`);
  await draw(student, 150, 450);
  await waitForAutosave(student);
  // Deleted while the editor is open and holds a newer drawing. The first Done can therefore only
  // bring the message, and the second one saves the work as a new post.
  db.run("DELETE FROM item WHERE item_id = @item_id", { item_id });
  await pressDone(student);
  await student.getByText("This Post Can't Be Changed Any More").waitFor();
  await student.getByRole("button", { name: "OK", exact: true }).click();
  await pressDone(student);
  await waitForFeed(student);
  // One post was deleted and one was added. With 5 before, the deletion leaves 4 and the second
  // Done makes it 5 again.
  expect(countPosts()).toBe(before);
  const voices = db.column(
    "SELECT audio_caption FROM item JOIN item_page USING (item_id) WHERE author_id = @student AND create_date >= @begin",
    { ...DEMO, begin },
  );
  // Exactly one row, and not null: the new post has one page, and its voice has come along
  // although the old post is gone.
  expect(voices).toEqual([expect.any(String)]);

  // Nobody else has what they had only opened.
  const [kept] = db.column<string>(
    "SELECT item_id FROM item WHERE author_id = @student ORDER BY create_date DESC LIMIT 1",
    DEMO,
  );
  const answered = demoClassActivityId("bean");
  db.run(
    "UPDATE item SET approval_status = @DRAFT, in_response_to_prompt_id = @answered WHERE item_id = @kept",
    { ...APPROVAL_STATUS, answered, kept },
  );
  // Ends before the person, so that student and teacher each add their own id and have the same
  // post open when it is deleted.
  const path = `/item/${kept}/edit/class/${DEMO.readingClub}/user/`;
  await student.goto(`/#${path}${DEMO.student}`);
  const teacher = await openAs(kivora, "teacher", `${path}${DEMO.teacher}`);
  await Promise.all([waitForCanvas(student), waitForCanvas(teacher)]);
  db.run("DELETE FROM item WHERE item_id = @kept", { kept });
  for (const page of [student, teacher]) {
    await pressDone(page);
    await page.getByText("This Post Can't Be Changed Any More").waitFor();
    await page.getByRole("button", { name: "OK", exact: true }).click();
  }
  // Nobody knows any more whose answer it was. The editor opens once more for whoever comes back from that question.
  await pressDone(teacher);
  await teacher.getByLabel("Mateo").waitFor();
  await teacher.goBack();
  // The exit asks before it deletes, so both editors hold the page as work that isn't saved yet.
  for (const page of [student, teacher]) {
    await page.getByTestId(":exit-button").click();
    await page.getByText("Delete 1 Page?").waitFor();
  }
});

test("what somebody films or speaks for a page comes back as far as it had come", async ({ kivora }) => {
  const first = await comeAs(kivora, "student");
  await beginPost(first, DEMO.readingClub, "video");
  for (const name of ["Start Video Recording", "Start Recording"]) {
    await first.getByRole("button", { name, exact: true }).first().click();
  }
  // Closed while the recordings still run, as nobody has pressed Stop. What was taken so far has
  // to be enough for a video on the page.
  const second = await closeOver(first, '"recording":');
  await second.goto("/");
  await answerOffer(second, "Edit");
  await waitForAutosave(second, '"type":"kivoraVideo"');
  await second.getByTestId(":more-options-menu").click();
  await second.getByTestId(":add-voice").click();
  await second.getByTestId(":add-voice-caption").click();
  // It stands within the post: apart, it would be gone when the page ends before the last one is stored.
  const third = await closeOver(second, '"recording":{}');
  await third.goto("/");
  await answerOffer(third, "Edit");
  // It goes up as all voices do.
  await waitForAutosave(third, '.mp3"');
  // The voice came last, yet the video from the first tab must still be there after two closed
  // tabs.
  await expect.poll(() => unfinishedWork(third, "posts")).toContain('"type":"kivoraVideo"');
});

test("a document of any size outlives its tab, and whom the post is for", async ({ kivora }) => {
  const first = await comeAs(kivora, "teacher");
  await beginPost(first, DEMO.room12, "upload");
  const pdf = await PDFDocument.create();
  pdf.addPage([200, 150]);
  // Random bytes don't shrink when compressed, so the file stays above 12 MB. They are an
  // attachment and no page, which is why the post has one page in the end.
  await pdf.attach(randomBytes(12_000_000), "film");
  const buffer = Buffer.from(await pdf.save());
  await chooseFiles(first, [{ name: "beans.pdf", mimeType: "application/pdf", buffer }]);
  await waitForCanvas(first);
  await pressDone(first);
  await first.getByLabel("Amara").check();
  await pressNext(first);
  await first.getByLabel("Science").check();
  await first.getByRole("button", { name: "Skills", exact: true }).click();
  await first.getByRole("button", { name: "Rate 3 out of 4" }).first().click();
  const second = await closeOver(first, '"score":3');
  await second.goto("/");
  await answerOffer(second, "Edit");
  await waitForCanvas(second);
  await pressDone(second);
  await second.getByRole("button", { name: "Back" }).waitFor();
  expect(await second.getByLabel("Amara").isChecked()).toBe(true);
  await pressNext(second);
  // Polled, unlike the child above, since the folder's tick may come a moment after the step has
  // opened.
  await expect.poll(() => second.getByLabel("Science").isChecked()).toBe(true);
  await pressNext(second);
  await waitForFeed(second);
  const post = kivora.service.db.get(
    "SELECT num_pages, attachment, score FROM item JOIN item_skill USING (item_id) ORDER BY create_date DESC",
  );
  expect(post).toEqual({ num_pages: 1, attachment: expect.stringContaining(".pdf"), score: 3 });
});
