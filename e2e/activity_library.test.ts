/*
 * Drives the activity library in a browser, where an outer page holds the library's own pages in
 * an iframe. Every test signs somebody in with openAs, then mostly works through two handles: the
 * page, for tabs, dialogs and the address, and a frame locator, for cards and the search box.
 * Where a test speaks for the inner page, it calls window.processPromptLibraryMessage in the outer
 * one with an action, a message id and parameters. Some tests also read or change the service's
 * database directly, to prepare a state or to check what was stored. Frame, address and history
 * change at their own pace, so many checks poll, and the order of steps matters because Back
 * undoes them one by one.
 */
import { insertActivity } from "../service/activities/activities";
import { demoItemId } from "../service/journal/demo";
import { DEMO } from "../service/people/demo";
import type { Page } from "playwright-core";
import { openAs, waitForSignInPage } from "./sign_in";
import { expect, test } from "./kivora";

/**
 * Covers both roles, since a plain dialog and one that asks for confirmation are announced
 * differently. A count of 0 therefore means that neither kind is open.
 */
const dialogsOn = (page: Page) => page.getByRole("dialog").or(page.getByRole("alertdialog"));

test("a teacher searches the library, saves an activity and finds it in their own", async ({ kivora }) => {
  // Starting at a class rather than at the library is deliberate: the assign dialog further down
  // is expected to have this class already chosen.
  const page = await openAs(kivora, "teacher", `/activities/class/${DEMO.readingClub}`);
  await page.getByRole("region", { name: "Activity Feed" }).waitFor();
  await page.goto("/#/activities/library");
  // A frame locator is looked up anew at each use, so this one handle stays good while the iframe
  // moves from page to page.
  const library = page.frameLocator("#js-library-v2-iframe");
  await library.locator(".card").first().waitFor();

  // The address follows the pages, so that it can be shared and gone back to.
  await library.getByRole("searchbox").fill("bean DAY");
  await library.getByRole("searchbox").press("Enter");
  await library.locator(".card").first().waitFor();
  // Cards of the earlier page may still be there when the wait above ends, so the whole list of
  // names is polled until just the one match is left. The mixed case of the search words must not
  // matter.
  await expect
    .poll(() => library.locator(".card .name").allTextContents())
    .toEqual(["How Does a Bean Grow?"]);
  await expect.poll(() => page.url()).toContain("query=bean");

  const heart = library.getByRole("button", { name: "Save Activity" });
  await heart.click();
  await expect.poll(() => heart.getAttribute("aria-pressed")).toBe("true");

  // The tab belongs to the outer page, while the card that proves its effect is in the iframe.
  await page.getByRole("tab", { name: "My Library" }).click();
  await library.locator(".card", { hasText: "How Does a Bean Grow?" }).waitFor();
  // The end anchor matters: the search words must be gone from the address, not merely joined by
  // my_library.
  await expect.poll(() => page.url()).toMatch(/library\?my_library$/);
  await page.evaluate(() => {
    const parameters = { promptId: "prompt.demo-bean", userPromptId: "prompt.demo-bean" };
    window.processPromptLibraryMessage!({ action: "sharePrompt", messageId: "1", parameters });
  });
  await page.getByText("Assign Now").waitFor();
  // One press gives it to the class from which they came.
  expect(await page.getByLabel("Class", { exact: true }).inputValue()).toBe(DEMO.readingClub);
  // Back only closes it.
  await page.goBack();
  // Closing the dialog uses up one step of the history and leaves the address alone. Only the
  // second Back, below, returns to the search with its single card.
  await expect.poll(() => dialogsOn(page).count()).toBe(0);
  expect(page.url()).toMatch(/library\?my_library$/);
  await page.goBack();
  await expect.poll(() => library.locator(".card").count()).toBe(1);
  await expect.poll(() => page.url()).toContain("query=bean");

  // Whoever thinks better of it at once stays, though the other page was asked for.
  const turned = page.waitForEvent("framenavigated", (frame) => frame.parentFrame() !== null);
  // Both assignments run in one script, and browsers report hash changes only afterwards. The
  // listeners therefore run when the address is already back at the search, and the first frame to
  // navigate must end up there too.
  await page.evaluate(() => {
    const { hash } = window.location;
    window.location.hash = "#/activities/library?my_library";
    window.location.hash = hash;
  });
  expect((await turned).url()).toContain("query=bean");

  await page.context().setOffline(true);
  await page.getByRole("tab", { name: "My Library" }).click();
  // The button is only waited for and never pressed: once the connection is back, the card has to
  // appear without anybody's help.
  await page.getByRole("button", { name: "Try Again" }).waitFor();
  await page.context().setOffline(false);
  await library.locator(".card", { hasText: "How Does a Bean Grow?" }).waitFor();
});

test("Back goes through the library page by page, whatever has turned them", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", "/activities/library?kivora");
  const library = page.frameLocator("#js-library-v2-iframe");
  const lesson = library.getByRole("link", { name: "A Garden in Our Room" });
  const community = library.locator(".card", { hasText: "My Weather Diary" });
  const found = library.locator(".card", { hasText: "The Snail Race" });
  // Three different things turn the page in this test: a link inside the iframe, a tab outside it
  // and a search. Each has to leave exactly one step in the history.
  await lesson.click();
  await library.getByRole("heading", { name: "Plant Your Seed" }).waitFor();
  await page.getByRole("tab", { name: "Community" }).click();
  await community.waitFor();
  await library.getByRole("searchbox").fill("snail");
  // The key goes to whatever has the focus, which is the search box in the iframe after fill.
  await page.keyboard.press("Enter");
  // The diary doesn't match the search, so its going away shows that the results have replaced the
  // Community page. Waiting for the snail card alone could succeed too early if that page listed
  // it as well.
  await community.waitFor({ state: "detached" });
  await found.waitFor();
  // The expected views run backwards: the first Back undoes the search, the second the tab and the
  // third the link to the lesson. One step too many or too few in the history would show the wrong
  // view.
  for (const shown of [community, library.getByRole("heading", { name: "Plant Your Seed" }), lesson]) {
    await page.goBack();
    await shown.waitFor();
  }
  await page.goForward();
  await library.getByRole("heading", { name: "Plant Your Seed" }).waitFor();
});

test("what a teacher writes in the library stands in their own, and can be changed there", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", "/activities/library");
  const library = page.frameLocator("#js-library-v2-iframe");
  await library.getByRole("button", { name: "Create Activity" }).click();
  await page.locator("#kv-activity-name").fill("Count the Birds");
  await page.getByRole("button", { name: "Save", exact: true }).click();
  // Saving has to lead to the new activity's own address within My Library, with an id that the
  // service has given it.
  await expect.poll(() => page.url()).toMatch(/my_library&promptId=prompt\./);

  await page.getByRole("tab", { name: "My Library" }).click();
  const card = library.locator(".card", { hasText: "Count the Birds" });
  await card.waitFor();
  // The id is made while the test runs, so it is read from the card in order to name the activity
  // in the message below.
  const promptId = await card.getAttribute("data-prompt-id");
  await page.evaluate((userPromptId) => {
    const message = { action: "editPrompt", messageId: "1", parameters: { userPromptId } };
    // The cast is for the type checker only: getAttribute may give null, and the message is built
    // here by hand.
    window.processPromptLibraryMessage!(message as never);
  }, promptId);
  await page.locator("#kv-activity-name").fill("Count the Birds Again");
  await page.getByRole("button", { name: "Save", exact: true }).click();
  // Finding the card under its new name shows that the open list has taken up the change without a
  // reload by the test.
  await library.locator(".card", { hasText: "Count the Birds Again" }).click();
  await page.getByRole("button", { name: "More Options" }).click();
  await page.getByRole("menuitem", { name: "Copy and Edit Activity" }).click();
  await page.locator("#kv-activity-name").fill("Count the Ducks");
  await page.getByRole("button", { name: "Save", exact: true }).click();
  await page.getByRole("heading", { name: "Count the Ducks" }).waitFor();
  // The list was last seen before the copy existed, so Back must not bring up its old state.
  await page.goBack();
  await library.locator(".card", { hasText: "Count the Ducks" }).waitFor();
});

test("more activities come below those that are there, and a collection says how many it still holds", async ({
  kivora,
}) => {
  const { service } = kivora;
  // Thirty are enough to make the list offer more. The names run from Task 1 to Task 30, and the
  // one at index 1, Task 2, is a lesson, which opens inside the iframe when its link is followed.
  const ids = Array.from({ length: 30 }, (_, at) =>
    insertActivity(service, {
      author_id: DEMO.teacher,
      name: `Task ${at + 1}`,
      lesson_type: at === 1 ? "lesson_container" : null,
    }),
  );
  // The collection with 10 is stored first, and as plain text "Weather 10" also sorts before
  // "Weather 2". The order expected below, 2 before 10, thus comes from neither of these.
  for (const number of ["10", "2"]) {
    const collection = { prompt_collection_id: `prompt_collection.${number}`, person_id: DEMO.teacher };
    service.db.put("activity_collection", { ...collection, name: `Weather ${number}`, create_date: 0 });
  }
  // The last two ids are those of Task 29 and Task 30, which get positions 0 and 1 in the second
  // collection. The other collection stays empty, to show a count of 0.
  for (const [position, prompt_id] of ids.slice(-2).entries()) {
    service.db.put("collected_activity", {
      prompt_collection_id: "prompt_collection.2",
      prompt_id,
      position,
    });
  }
  const page = await openAs(kivora, "teacher", "/activities/library?my_library");
  const library = page.frameLocator("#js-library-v2-iframe");
  // The exact match keeps "Task 1" from finding Task 10 to Task 19 as well. The inner locator is
  // made from the page because Playwright refuses one that itself steps into a frame; it is still
  // looked for within each card.
  const card = (name: string) =>
    library.locator(".card").filter({ has: page.getByText(name, { exact: true }) });
  const collections = library.getByRole("link", { name: /^Weather/ });
  await library.getByRole("link", { name: "Show More Activities" }).click();
  await card("Task 1").waitFor();
  // The tab that is open leads nowhere, so Back has nothing to undo.
  await expect.poll(() => page.url()).toMatch(/my_library&shown=/);
  await page.getByRole("tab", { name: "My Library" }).click();
  expect(await page.evaluate(() => window.location.hash)).toMatch(/my_library&shown=/);
  await card("Task 30").getByRole("link").click();
  // The markup's line breaks and indents are part of the text content, so each run of white space
  // becomes one space. "Weather 2 2 activities" is then the name "Weather 2" followed by its
  // count.
  const texts = async () =>
    (await collections.allTextContents()).map((text) => text.trim().replace(/\s+/g, " "));
  expect(await texts()).toEqual(["Weather 2 2 activities", "Weather 10 0 activities"]);
  await page.getByRole("button", { name: "Remove from My Library" }).click();
  await page.getByTestId(":remove-from-library-btn").click();
  // Removing Task 30 from the library must also take it out of its collection, so the count falls
  // from 2 to 1 and the word turns singular.
  await collections.filter({ hasText: "1 activity" }).waitFor();
  // Task 1 came only with the longer list, so finding it still there shows that the removal hasn't
  // shortened the list again.
  expect([await card("Task 30").count(), await card("Task 1").count()]).toEqual([0, 1]);

  // Whoever looks at one far down stands there again.
  const place = async () => (await card("Task 2").boundingBox())?.y;
  await card("Task 2").scrollIntoViewIfNeeded();
  const before = await place();
  // Task 2 is the lesson, so its link replaces the page in the iframe, and the list's scroll
  // position has to be restored on the way back.
  await card("Task 2").getByRole("link").click();
  await library.getByRole("heading", { name: "Task 2" }).waitFor();
  await page.goBack();
  await expect.poll(place).toBe(before);
});

test("what somebody takes off a shelf is gone from it at once, and so is what was said of it", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "schooladmin", "/activities/library?school");
  const library = page.frameLocator("#js-library-v2-iframe");
  await library.getByRole("link", { name: "Our Class Rules" }).click();
  await page.getByRole("button", { name: "More Options" }).click();
  await page.getByRole("menuitem", { name: "Remove from School/District" }).click();
  await page.getByRole("button", { name: "Remove", exact: true }).click();
  await page.getByRole("button", { name: "OK" }).click();
  const emptyShelf = library.getByText("Nothing here yet.");
  // The one thing removed was all that the shelf held, so the words for an empty shelf prove that
  // it has gone. The same locator serves My Library further down.
  await emptyShelf.waitFor();

  await page.getByRole("tab", { name: "Community" }).click();
  const heart = library.getByRole("button", { name: "Save Activity: The Snail Race" });
  const news = page.getByText("The Snail Race saved to My Library");
  await heart.first().click();
  await news.waitFor();
  await page.getByRole("tab", { name: "My Library" }).click();
  // Unlike on the Community page, no first() is used: Playwright fails if more than one button
  // matches, so this also demands that the activity stands here once. Pressing a heart that is
  // already set asks for confirmation before it removes.
  await heart.click();
  await page.getByTestId(":remove-from-library-btn").click();
  await emptyShelf.waitFor();
  // This is read once, without polling, so the message about saving must already be gone by the
  // time the shelf is seen to be empty.
  expect(await news.count()).toBe(0);

  // Their shelf isn't empty for those whose session has ended elsewhere.
  await page.getByRole("tab", { name: "Community" }).click();
  // Waiting for this page to finish keeps its own loading out of the way; the next click is then
  // the first to meet the missing session.
  await heart.first().waitFor();
  // This ends the session on the service's side only. The browser still holds its cookie and
  // learns of the change from the next answer, which must lead to the sign-in page and not to an
  // empty shelf.
  kivora.service.db.run("DELETE FROM session");
  await page.getByRole("tab", { name: "My Library" }).click();
  await waitForSignInPage(page);
});

test("a page that asks for nonsense breaks nothing, and a newer one is told that the console is older", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", "/activities/library");
  const library = page.frameLocator("#js-library-v2-iframe");
  await library.locator(".card").first().waitFor();
  // Playwright hands a page function just one argument, so action and parameters travel together
  // as a pair. Without parameters the message carries undefined, as in the last call below.
  const send = (action: string, parameters?: object) =>
    page.evaluate(
      ([name, values]) => {
        const message = { action: name!, messageId: "1", parameters: values };
        window.processPromptLibraryMessage!(message as never);
      },
      [action, parameters] as const,
    );
  // These are sent with an empty object, so whatever id they look for is undefined. None may leave
  // a dialog open.
  const needing = [
    ...["bookmarkPrompt", "showCollectionPickerForPrompt", "viewCollectionMenu", "createNewCollection"],
    ...["viewPublicProfileMenu", "viewOtherUserPublicProfileMenu", "goToPublicProfile", "openItemModal"],
    ...["openItemModalWithTitle", "openItemModalForPreview", "editPrompt", "removePromptFromMyLibrary"],
    ...["manageEditorialSettings", "viewLessonContainerRowMenu", "sharePrompt", "shareContainedPrompt"],
  ];
  for (const action of [...needing, "goToTab", "copyAndEditPrompt"]) await send(action, {});
  // Some show for a moment that they look for what was meant.
  await expect.poll(() => dialogsOn(page).count()).toBe(0);

  // The id belongs to no activity, and its apostrophe would also end a quoted string early
  // wherever it was pasted into one.
  await send("bookmarkPrompt", { promptId: "prompt.nobody's" });
  await page.getByText("This activity no longer exists.").waitFor();
  await page.keyboard.press("Enter");
  // Followed as a relative path, this would climb out of the library's folder and reach the
  // address for signing out. The last check of this test sees that the iframe has stayed where it
  // was.
  await send("goToPublicProfile", { publicProfilePath: "../../api/auth/logout" });
  // Every ordinary JavaScript object inherits a member of this name, so a bare lookup in a table
  // of actions would find something. It has to be treated like an action that nobody knows.
  await send("constructor");
  await page.getByText("Please refresh your browser and try again.").waitFor();
  // The main frame comes first in this list, so index 1 is the iframe.
  await expect.poll(() => page.frames()[1]!.url()).toContain(`${kivora.url}/pages/activity_library/`);
});

test("a lesson is saved with its activities, and a link to a colleague's activity saves that", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", "/activities/library?kivora");
  const library = page.frameLocator("#js-library-v2-iframe");
  await library.getByRole("link", { name: "A Garden in Our Room" }).click();
  await library.getByRole("button", { name: "Save Lesson" }).click();
  // Asking for the pressed state waits until the saving shows, where the name alone would match
  // before it too.
  await library.getByRole("button", { name: "Save Lesson", pressed: true }).waitFor();
  await library.getByRole("button", { name: "Preview What Does a Seed Need?" }).click();
  const preview = page.getByRole("dialog", { name: "What Does a Seed Need?" });
  await preview.waitFor();
  await page.goBack();
  await preview.waitFor({ state: "detached" });

  // The editors add one while the page stands open: the whole lesson has it, and who assigns another gets that.
  const { db } = kivora.service;
  // A position of -1 sorts before 0, so the added activity becomes the first of the lesson. The
  // open page was loaded without it, and assigning must go by what is stored now.
  const garden = { container_id: "prompt.demo-garden", position: -1 };
  db.change("activity", { prompt_id: "prompt.demo-snails", ...garden });
  // The filter by text tells the assign dialog from others. As it is looked up anew each time, it
  // serves for the whole lesson and later for a single activity.
  const assigning = page.getByRole("dialog").filter({ hasText: "Assign Now" });
  await library.getByRole("button", { name: "Assign All Activities" }).click();
  await assigning.getByText("A Garden in Our Room").waitFor();
  // What is written about the lesson itself would reach no class.
  expect(await assigning.getByText("Edit Activity", { exact: true }).count()).toBe(0);
  await assigning.getByRole("button", { name: "Assign Now" }).click();
  await assigning.waitFor({ state: "detached" });
  // Dates are stored in seconds while Date.now() counts milliseconds, hence the division. Only
  // what was published from a lesson in the last 60 seconds counts, which leaves out assignments
  // with older dates.
  const assigned = `SELECT name FROM activity WHERE source_lesson_id IS NOT NULL AND publish_date > ${Date.now() / 1000 - 60}
    ORDER BY publish_date DESC`;
  // Newest first has to give the lesson's own order, so its first activity, the added one, must
  // carry the latest date.
  expect(db.column(assigned)).toEqual([
    "The Snail Race",
    ...["What Does a Seed Need?", "Plant Your Seed", "The First Leaves"],
  ]);
  const seedRow = library.getByRole("listitem").filter({ hasText: "Plant Your Seed" });
  await seedRow.getByRole("button", { name: "Assign" }).click();
  await assigning.getByText("Plant Your Seed").waitFor();
  await page.goBack();
  await assigning.waitFor({ state: "detached" });

  // A link to one of them is followed from any page of the library, and from its own.
  await page.getByRole("tab", { name: "Community" }).click();
  await library.locator(".card", { hasText: "My Weather Diary" }).waitFor();
  const lesson = "/#/activities/library?premium_activity=prompt.demo-garden";
  // The address names the lesson and one activity in it, and the preview has to open although the
  // Community page was showing before.
  await page.goto(`${lesson}&preview=prompt.demo-garden-2`);
  await page.getByText("Preview: Plant Your Seed").waitFor();
  await page.goto(`${lesson}&preview=prompt.nobody's`);
  await page.getByText("Activity Not Found").waitFor();

  // The token is read from the database because the link that the colleague follows is made up of
  // it and the activity's id.
  const { share_token } = kivora.service.db.get<{ share_token: string }>(
    "SELECT share_token FROM activity WHERE prompt_id = 'prompt.room-12-bean'",
  )!;
  const colleague = await openAs(
    kivora,
    "newteacher",
    `/activity/prompt.room-12-bean/share_token/${share_token}`,
  );
  const own = colleague.frameLocator("#js-library-v2-iframe");
  // Following the link is all the colleague does: the activity must then be in their own library,
  // with the address turned into that of My Library.
  await own.locator(".card", { hasText: "A Bean Grows" }).waitFor();
  await expect.poll(() => colleague.url()).toMatch(/library\?my_library$/);
});

const bean = { promptId: "prompt.demo-bean", userPromptId: "prompt.demo-bean" };
/**
 * An activity within a lesson is named along with the lesson that holds it. The row about the
 * lesson's menu puts the lesson's id in both places.
 */
const seed = { promptId: "prompt.demo-garden-2", containerId: "prompt.demo-garden" };
const profile = { publicProfileId: "pub.person.priya" };

/** What a page may ask for, and what people see then. */
const ASKED: [action: string, parameters: object, words: string | RegExp][] = [
  ["viewPromptDetails", { promptId: "prompt.demo-kite" }, "Draw a plan for your kite"],
  ["showCollectionPickerForPrompt", bean, "Add to Collection"],
  ["viewCollectionMenu", { promptCollectionId: "prompt_collection.1" }, "Share Collection"],
  ["viewPublicProfileMenu", profile, "Edit My Profile"],
  ["viewOtherUserPublicProfileMenu", profile, "Share Author Profile"],
  ["sharePrompt", bean, "Assign Now"],
  ["sharePrompt", { ...bean, shareToOtherTeachers: true }, "Share this activity with other teachers."],
  ["shareContainedPrompt", seed, "Assign Now"],
  ["viewLessonContainerRowMenu", { ...seed, promptId: seed.containerId }, "Assign All Activities"],
  ["openItemModal", { itemId: demoItemId(1) }, /^Comment$/],
  ["openItemModalWithTitle", { itemId: demoItemId(1), promptTitle: "Our Seeds" }, "Our Seeds"],
  ["openItemModalForPreview", seed, "Preview: Plant Your Seed"],
  ["removePromptFromMyLibrary", bean, "Remove from My Library?"],
  // The last one, as it asks before it is left.
  ["copyAndEditPrompt", { libraryPromptId: "prompt.demo-kite" }, "Edit Activity"],
];

test("a page of the library gets what it asks for", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", "/activities/library");
  const library = page.frameLocator("#js-library-v2-iframe");
  // Each row starts from the same lesson page, and its heading is awaited so that the message
  // isn't sent while the page is still loading. The reload at the end clears away what the row
  // opened.
  for (const [action, parameters, words] of ASKED) {
    await page.goto(`/#/activities/library?premium_activity=${seed.containerId}`);
    await library.getByRole("heading", { name: "Plant Your Seed" }).waitFor();
    await page.evaluate(
      ([name, values]) => {
        const message = { action: name, messageId: "1", parameters: values };
        window.processPromptLibraryMessage!(message as never);
      },
      [action, parameters] as const,
    );
    // The words may stand in several places, of which the first will do. A plain string also
    // matches as part of a longer text, which is why the row for "Comment" uses a pattern with
    // both ends fixed.
    await page.getByText(words).first().waitFor();
    await page.reload();
  }
});

test("notes are shown as their writers mean them: teachers type words, Kivora's editors Markdown", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  // The text has something for each reading: in Markdown the stars in 2*3*4 would vanish and slant
  // the 3, while the pen and the bare address must turn into a picture and a link either way.
  const words = "Take 2*3*4 jars and a :pen:, see www.kivora.example/bean";
  const written = { bean: "<b>Soak</b> " + words, moon: `**Wait** for night. ${words}` };
  for (const [name, teacher_notes] of Object.entries(written)) {
    // The database takes a number for the flag: "moon" gives 1 and its notes are read as Markdown,
    // "bean" gives 0 and its tags and stars must appear just as typed.
    const has_markdown_notes = Number(name === "moon");
    db.change("activity", { prompt_id: `prompt.demo-${name}`, teacher_notes, has_markdown_notes });
  }
  const page = await openAs(kivora, "teacher", "/activities/library?promptId=prompt.demo-bean");
  const notes = page.locator("section", { hasText: "Teacher Notes" });
  await notes.getByText("<b>Soak</b> Take 2*3*4 jars").waitFor();
  const hasPenAndLink = async () => {
    await notes.getByRole("img", { name: "pen" }).waitFor();
    await notes.getByRole("link", { name: "www.kivora.example/bean" }).waitFor();
  };
  await hasPenAndLink();
  await page.goto("/#/activities/library?promptId=prompt.demo-moon");
  await notes.locator("strong", { hasText: "Wait" }).waitFor();
  await hasPenAndLink();

  // However long they are: what can be done with the activity stands above them. What is like it needs no scrollbar.
  const options = page.getByRole("button", { name: "More Options" });
  const heading = page.getByRole("heading", { name: /^Teacher Notes/ });
  // Heights are measured from the top of the window, so the smaller number is the higher place on
  // the page.
  expect((await options.boundingBox())!.y).toBeLessThan((await heading.boundingBox())!.y);
  const related = page.locator("#prompt-details-related-activities-iframe");
  await related
    .contentFrame()
    .getByRole("heading", { name: /^More / })
    .waitFor();
  // The difference in width is what a scrollbar takes up: 600 outside and 585 inside gives 15,
  // which isn't false. With no difference the height decides, so a frame of height 0 gives true,
  // and false means that it is visible and has no vertical scrollbar. Reading the inner document
  // works only because it has the same origin.
  const scrollbar = () =>
    related.evaluate(
      (frame: HTMLIFrameElement) =>
        frame.clientWidth - frame.contentDocument!.documentElement.clientWidth || !frame.clientHeight,
    );
  // Polled because the frame's height may still be settling when its heading appears.
  await expect.poll(scrollbar).toBe(false);
});
