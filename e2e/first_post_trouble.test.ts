/*
 * Puts the first post of a student through broken connections, closed tabs, a killed browser and a
 * lost session, and checks that the work arrives once and complete. Tests that count begin by
 * emptying the student's posts; then a page draws, something is cut off by a route, by going
 * offline or by closing, and the work is sent or offered again. What reached the service is read
 * straight from its database as the number of objects on each page. Routes have to be in place
 * before the press that sends, and autosave has to be done before a tab or browser goes.
 */
import { deflateSync } from "node:zlib";
import type { Page, Route } from "playwright-core";
import sharp from "sharp";
import { DEMO } from "../service/people/demo";
import { DONE_LONG_AGO } from "../src/core/records/errors";
import { expect, keptDevice, killBrowser, loseLargeRecords, test, type Kivora } from "./begun_work";
import { openAs, storedPost } from "./journal_page";
import {
  answerOffer,
  beginPost,
  deleteOffered,
  draw,
  pass,
  pressDone,
  scribble,
  unfinishedWork,
  waitForAutosave,
  waitForCanvas,
  waitForFeed,
  waitForUploads,
} from "./post_page";
import { comeAs, findAccount, signIn } from "./sign_in";

/**
 * The star at the end lets the pattern match whatever query follows the name.
 */
const ADD_ZIP = "**/api/item/add_zip*";
const STUDENT = "student@kivora.test";

/**
 * Returns a page with one drawn object on it that has not been sent. The dialog handler must be
 * there before the page is left, or the question about leaving would be dismissed and the page
 * would stay.
 */
async function beginDrawing(kivora: Kivora): Promise<Page> {
  const page = await comeAs(kivora, "student");
  // Leaving with unfinished work is what these tests are about.
  page.on("dialog", (dialog) => void dialog.accept());
  await beginPost(page, DEMO.readingClub, "canvas");
  await draw(page);
  return page;
}

async function addPhoto(page: Page): Promise<void> {
  // The wait begins before the clicks, since a chooser that opened earlier would be missed. It is
  // awaited only once both clicks are done.
  const chooser = page.waitForEvent("filechooser");
  await page.getByTestId(":add-photo-menu").click();
  await page.getByTestId(":add-file").click();
  const buffer = await sharp({ create: { width: 900, height: 600, channels: 3, background: "#e8a33d" } })
    .jpeg()
    .toBuffer();
  await (await chooser).setFiles({ name: "bean.jpg", mimeType: "image/jpeg", buffer });
  // The hand tool stands for a photo that has landed on the canvas, so callers can go on without a
  // wait of their own.
  await page.getByTestId(":hand-tool").waitFor();
}

/** How much is on the pages of each post that the student has made. */
function newPosts({ service }: Kivora): number[] {
  // The join gives one row for each page, so a post of one page yields one number. A stroke and a
  // photo on a single page come out as [2], two posts with a stroke each as [1, 1]. Nothing sets
  // the order of the rows.
  const posts = service.db.all<{ canvas: string }>(
    "SELECT canvas FROM item JOIN item_page USING (item_id) WHERE author_id = @student",
    { student: DEMO.student },
  );
  return posts.map(({ canvas }) => {
    const { objects } = JSON.parse(canvas) as { objects: { kivoraImplicitBounds?: boolean }[] };
    return objects.filter(({ kivoraImplicitBounds }) => !kivoraImplicitBounds).length;
  });
}

/** What is larger than that when it is compressed, Chromium keeps in a file of its own. */
const waitForLargeRecord = (page: Page) =>
  expect.poll(async () => deflateSync(await unfinishedWork(page, "posts")).length).toBeGreaterThan(65_536);

/**
 * Takes away every post by the student, those of the demo data too, so that newPosts counts from
 * nothing.
 */
const deleteNewPosts = ({ service }: Kivora) =>
  service.db.run("DELETE FROM item WHERE author_id = @student", { student: DEMO.student });

const tellsOfConnection = (page: Page) => page.getByText("Please make sure you are connected").waitFor();
const pressOk = (page: Page) => page.getByRole("button", { name: "OK", exact: true }).click();

test("a post survives an editor that doesn't come, a lost connection, and a service that dies while it comes in", async ({
  kivora,
}) => {
  deleteNewPosts(kivora);
  const page = await comeAs(kivora, "student");
  await page.route("**/editor-*.js*", (route) => route.abort());
  await beginPost(page, DEMO.readingClub, "canvas");
  await page.getByText("Sorry, something went wrong.").waitFor();
  await pressOk(page);
  // The route has to go before the type is chosen again, or the second attempt to load the editor
  // would fail like the first.
  await page.unroute("**/editor-*.js*");
  await page.getByTestId(":choose-type-canvas").click();
  await draw(page);

  // Offline before the photo is added, so that it can't have been uploaded when Done is pressed.
  await page.context().setOffline(true);
  await addPhoto(page);
  await pressDone(page);
  await tellsOfConnection(page);
  await pressOk(page);
  await page.context().setOffline(false);

  // The photo goes up by itself as soon as it can.
  await page.waitForResponse((reply) => reply.url().includes("/upload") && reply.ok());
  // The service stops before the request is cut off, so this sending stores nothing. The post can
  // only arrive by a later one.
  await page.route(ADD_ZIP, async (route) => {
    await kivora.stopService();
    await route.abort("connectionreset");
  });
  await pressDone(page);
  await page.getByText("No connection at the moment").waitFor();
  // With the service down, the route can go without anything slipping through. Once the service is
  // back, the page has to send again by itself: nobody presses Done a second time.
  await page.unroute(ADD_ZIP);
  await kivora.startService();
  await waitForFeed(page);
  // One post with two objects, the drawing and the photo.
  expect(newPosts(kivora)).toEqual([2]);

  // The service has the post, but nobody hears of it.
  deleteNewPosts(kivora);
  await beginPost(page, DEMO.readingClub, "canvas");
  await draw(page);
  let times = 0;
  await page.route(ADD_ZIP, async (route) => {
    times++;
    // The fetch hands the request to the service and waits for its reply; the abort then keeps
    // that reply from the page. The post is stored, but the page sees a failed connection.
    await route.fetch();
    await route.abort("connectionreset");
  });
  await pressDone(page);
  await waitForFeed(page);
  // A single request in "times" shows that the page reached the feed without sending the zip once
  // more, and [1] that there is no second post.
  expect([newPosts(kivora), times]).toEqual([[1], 1]);
});

test("a closed tab loses nothing, and sends nothing twice", async ({ kivora }) => {
  deleteNewPosts(kivora);
  const first = await beginDrawing(kivora);
  await addPhoto(first);
  await waitForAutosave(first, '"type":"image"');

  // Whoever has another tab open is asked there, but not before the first has gone.
  const second = await first.context().newPage();
  await second.goto("/");
  await second.getByTestId(":navSummaryTitle").waitFor();
  // Gives an offer time to turn up. A count of 0 straight after loading would prove little.
  await pass(second, 1000);
  expect(await second.getByText("You have an unsaved drawing!").count()).toBe(0);
  await first.close();
  // A change of the hash moves the tab within the app without loading it anew, so the offer has to
  // come up in a tab that was open all along.
  await second.evaluate(() => (location.hash = "/"));
  await second.getByText("You have an unsaved drawing!").waitFor();
  await second.getByRole("button", { name: "Edit" }).click();
  await waitForCanvas(second);
  // It opens with the hand, for the photo that can be moved.
  await second.getByTestId(":pen-tool").click();
  await draw(second, 150, 450);
  // The service gets the request, but the route is never answered, so the tab is closed while it
  // still waits for a reply.
  await second.route(ADD_ZIP, (route) => void route.fetch());
  const sent = second.waitForRequest(ADD_ZIP);
  await pressDone(second);
  await sent;
  // The first stroke, the photo and the second stroke make three. It is polled because seeing the
  // request leave doesn't mean that the service has stored it.
  await expect.poll(() => newPosts(kivora)).toEqual([3]);
  await second.close();

  // The context outlives its pages, and with it the storage that the closed tabs shared.
  const third = await second.context().newPage();
  await third.goto(`/#/student/feed/${DEMO.readingClub}`);
  await third.getByText("Waiting for Teacher Approval").waitFor();
  await pass(third, 1000);
  expect(await third.getByText("You have an unsaved drawing!").count()).toBe(0);
});

test("a lively drawing and a photo come back on a tablet whose battery went", async ({ kivora }) => {
  deleteNewPosts(kivora);
  // The same device is given to both sign-ins, so the second browser starts with what the first
  // one left on it.
  const tablet = await keptDevice();
  const first = await comeAs(kivora, "student", tablet);
  await beginPost(first, DEMO.readingClub, "canvas");
  await scribble(first);
  // The photo is added offline, so after the kill it can only come from what the device has kept.
  await first.context().setOffline(true);
  await addPhoto(first);
  await waitForAutosave(first, '"type":"image"');
  // Autosave alone is not enough here: the record must also be big enough to be kept in a separate
  // file, which is the case under test.
  await waitForLargeRecord(first);
  await killBrowser(first);

  const page = await comeAs(kivora, "student", tablet);
  await page.goto("/");
  // Both are started together, so uploads that follow the answer at once aren't missed.
  await Promise.all([waitForUploads(page), answerOffer(page, "Edit")]);
  await pressDone(page);
  await waitForFeed(page);
  expect(newPosts(kivora)).toEqual([2]);
});

test("a drawing that was damaged when the power went hides nothing else", async ({ kivora }) => {
  const tablet = await keptDevice();
  const first = await comeAs(kivora, "student", tablet);
  await beginPost(first, DEMO.readingClub, "note");
  const note = "My fish can sing.";
  await first.getByRole("textbox").fill(note);
  await waitForAutosave(first, note);
  const second = await first.context().newPage();
  await beginPost(second, DEMO.readingClub, "canvas");
  await scribble(second);
  // The note stays small while the drawing grows past the limit, so the loss below hits the
  // drawing and leaves the note.
  await waitForLargeRecord(second);
  await killBrowser(second);
  await loseLargeRecords(tablet);

  const page = await comeAs(kivora, "student", tablet);
  await page.goto("/");
  await page.getByText(note).waitFor();
});

test("what was added after a lost reply outlives its tab, whatever another tab has posted meanwhile", async ({
  kivora,
}) => {
  deleteNewPosts(kivora);
  const first = await beginDrawing(kivora);
  await first.route(ADD_ZIP, async (route) => {
    await route.fetch();
    await route.abort("connectionreset");
  });
  // The zip was stored but its reply is lost, and this request fails as well. The page is left
  // without an answer, and Cancel leads back to the drawing.
  await first.route("**/api/deed/fate", (route) => route.abort());
  await pressDone(first);
  await first.getByRole("button", { name: "Cancel" }).click();
  await addPhoto(first);
  await waitForAutosave(first, '"type":"image"');

  const second = await first.context().newPage();
  await beginPost(second, DEMO.readingClub, "canvas");
  await draw(second);
  await pressDone(second);
  await waitForFeed(second);
  await first.close();
  await second.reload();
  await second.getByText("You have an unsaved drawing!").waitFor();
  await second.getByRole("button", { name: "Edit" }).click();
  await pressDone(second);
  await waitForFeed(second);
  // Sorted as numbers, since the rows have no fixed order. The 2 is the first tab's post, stored
  // with one object and later changed to hold the photo too; the 1 is the second tab's. A first
  // post sent twice would give [1, 1, 2].
  expect(newPosts(kivora).sort((one, other) => one - other)).toEqual([1, 2]);
});

test("a post leads on although nobody knows the answer to it any more", async ({ kivora }) => {
  deleteNewPosts(kivora);
  const page = await beginDrawing(kivora);
  // Lets the service store the post, then puts an error in place of its answer. With "times: 1"
  // below, a further request would go through untouched.
  const forget = async (route: Route) => {
    await route.fetch();
    const error_dict = { error_code: DONE_LONG_AGO, error_title: "This has been done." };
    await route.fulfill({ json: { status: "ERROR", error_dict } });
  };
  await page.route(ADD_ZIP, forget, { times: 1 });
  await pressDone(page);
  await waitForFeed(page);
  expect(newPosts(kivora)).toEqual([1]);
});

test("who was signed out by the service goes on after the next sign-in", async ({ kivora }) => {
  const page = await beginDrawing(kivora);
  await waitForAutosave(page);
  const other = await page.context().newPage();
  await other.goto("/");
  await other.getByTestId(":navSummaryTitle").waitFor();
  // Only the rows in the service go. The tabs learn of it when a request is refused.
  kivora.service.db.run("DELETE FROM session WHERE person_id = @student", { student: DEMO.student });
  // The tab that hears of it first takes the other one along, but not its work.
  await other.goto(`/#/student/feed/${DEMO.readingClub}`);
  await other.waitForURL("**/#/login/**");
  // A single star doesn't match a slash, so this tab is expected at a login address with nothing
  // below it, unlike the other tab's.
  await page.waitForURL("**/#/login*");
  await signIn(page, findAccount(kivora, STUDENT));
  await page.getByText("You have an unsaved drawing!").waitFor();
  await deleteOffered(page);
  // The page may be gone before the drawing is.
  const isOffered = async () => {
    await page.reload();
    await page.getByTestId(":navSummaryTitle").waitFor();
    await pass(page, 1000);
    const isThere = await page.getByText("You have an unsaved drawing!").isVisible();
    if (isThere) await deleteOffered(page);
    return isThere;
  };
  await expect.poll(isOffered).toBe(false);
});

test("changes of a stored post outlive their tab, and hold up no other post", async ({ kivora }) => {
  const { item_id } = storedPost(kivora, "My fish have a song");
  const editor = `/item/${item_id}/edit/class/${DEMO.room12}/user/${DEMO.teacher}`;
  const first = await openAs(kivora, "teacher", editor);
  first.on("dialog", (dialog) => void dialog.accept());
  await draw(first);
  await waitForAutosave(first);
  await first.close();

  const second = await first.context().newPage();
  second.on("dialog", (dialog) => void dialog.accept());
  await second.goto("/");
  await second.getByText("You have an unsaved drawing!").waitFor();
  // Without this request the stored post can't be opened, so Edit fails, and the changes have to
  // stay on offer while another post is begun.
  await second.route("**/api/item_v2*", (route) => route.abort());
  await second.getByRole("button", { name: "Edit" }).click();
  await tellsOfConnection(second);
  await pressOk(second);
  await beginPost(second, DEMO.room12, "note");
  await second.unroute("**/api/item_v2*");
  // Leaves the app altogether, so that the next address loads it from the start and the offer is
  // made again.
  await second.goto("about:blank");
  await second.goto("/");
  await second.getByRole("button", { name: "Edit" }).click();
  await pressDone(second);
  await waitForFeed(second);
  await second.goto(`/#${editor}`);
  await waitForCanvas(second);

  // A copy that was left in the middle still asks whose it is.
  await second.goto("about:blank");
  await second.goto(`/#/item/${item_id}/duplicate/class/${DEMO.room12}/user/${DEMO.teacher}`);
  await draw(second);
  await waitForAutosave(second);
  await second.goto("about:blank");
  await second.goto("/");
  await second.getByRole("button", { name: "Edit" }).click();
  await pressDone(second);
  // Done on a resumed copy leads to the choice of students, where the changes of a stored post
  // went straight to the feed.
  await second.getByRole("heading", { name: "Select Students" }).waitFor();
});
