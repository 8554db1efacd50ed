/*
 * Drives Kivora in a browser by key presses and checks where the focus lands after each step. A
 * test opens a page signed in through `openAs`, or without an account through `kivora.open`, then
 * presses keys on a control or on the page as a whole. The focus may move some time after the key,
 * so its place is mostly polled rather than read once. `focused` gives the name of the element
 * that has it, while the long test of the note has a reader of its own that also knows form
 * labels. One test presses no keys and instead checks the names on several screens at phone size.
 */
import type { Page } from "playwright-core";
import { DEMO, DEMO_PASSWORD } from "../service/people/demo";
import { expectScreenAccessible } from "./accessibility";
import { expect, PHONE, test } from "./kivora";
import { findAccount, openAs } from "./sign_in";

/**
 * The label wins over the text, and an element without `aria-label` falls back to its whole text,
 * children included. That is why some tests compare with `toContain` instead of `toBe`.
 */
const focused = (page: Page) =>
  page.evaluate(() => document.activeElement?.ariaLabel ?? document.activeElement?.textContent);

test("a teacher opens an activity of the library with the keyboard, and comes back to its place", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", "/activities/library?my_library");
  const activity = page.frameLocator("#js-library-v2-iframe").getByRole("link", { name: "Watch the Moon" });
  // `press` on a locator focuses the element first, so the link inside the frame has the focus
  // when Enter arrives.
  await activity.press("Enter");
  // `focused` looks at the top document. While the focus is inside the frame it would see only the
  // iframe element, so this name must come from the opened activity outside it.
  await expect.poll(() => focused(page)).toBe("Watch the Moon");
  await page.goBack();
  // This runs in the document of the frame, which remembers its active element even while the
  // focus is elsewhere. Only together with `hasFocus()` does it prove that the next key reaches
  // the link.
  await expect
    .poll(() => activity.evaluate((link) => document.activeElement === link && document.hasFocus()))
    .toBe(true);
});

test("who opens Kivora at its plain address begins before the menu", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", "/");
  // Tab is pressed only once the feed has content, as its arrival could otherwise still move the
  // focus.
  await page.getByRole("article").first().waitFor();
  await page.keyboard.press("Tab");
  await expect.poll(() => focused(page)).toBe("Skip to main content");
});

test("who opens a dialog with the keyboard hears each of its pages, and goes on where they were", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  const activity = page.getByRole("button", { name: "In response to: A Bean Grows" });
  await activity.press("Enter");
  await page.getByRole("dialog", { name: "A Bean Grows" }).waitFor();
  await page.keyboard.press("Escape");
  await expect.poll(() => focused(page)).toContain("In response to: A Bean Grows");

  await page.goto("/#/account_settings");
  await page.getByRole("button", { name: /^Theme/ }).press("Enter");
  await expect.poll(() => focused(page)).toBe("Edit Theme");
});

/** Those that have much of what others are made of. */
const SCREENS: [path: string, ready: string][] = [
  [`/class/${DEMO.room12}`, "article"],
  [`/class/${DEMO.room12}/display/calendar`, "button[aria-pressed], [aria-label*=' post']"],
  [`/activities/class/${DEMO.room12}`, "article"],
  [`/blog/${DEMO.room12}`, "article"],
];

test("the busiest screens name all that stands on them", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", "/", PHONE);
  for (const [path, ready] of SCREENS) {
    await page.goto(`/#${path}`);
    // A screen that is still loading has little on it that could lack a name, so the check waits
    // for the first element that shows the content has come.
    await page.locator(ready).first().waitFor();
    await expectScreenAccessible(page);
  }
});

test("a note comes to its student by keys alone, from the sign-in until one hears that it is posted", async ({
  kivora,
}) => {
  const page = await kivora.open("/#/login?role=teacher");
  const { keyboard } = page;
  // Names the focused control by its `aria-label`, then by its first form label, then by its own
  // text. An input has no text of its own, so "Email" can come only from a label. Elements that
  // take no label have no `labels`, which the empty list covers.
  const stop = () =>
    page.evaluate(() => {
      const { activeElement: control } = document;
      const [label] = (control as HTMLInputElement).labels ?? [];
      return (control!.ariaLabel ?? label?.textContent ?? control!.textContent).trim();
    });
  /** Nobody should need more stops than these. */
  const tabTo = async (name: string, key = "Tab") => {
    // The name is read before each press, so a control that already has the focus costs no key,
    // and one three stops away costs three. After twelve presses the loop gives up, and the poll
    // below fails with the name that was reached instead.
    for (let stops = 0; stops < 12 && (await stop()) !== name; stops++) await keyboard.press(key);
    await expect.poll(stop).toBe(name);
  };
  // Without a key, `undefined` is handed on and `tabTo` uses its default, Tab. "Shift+Tab"
  // searches backwards from the current control.
  const tabToSave = async (key?: string) => {
    const name = "Save and go to next page";
    // A new page has its heading first.
    await page.getByRole("button", { name }).waitFor();
    await tabTo(name, key);
  };
  // Saves one page of the posting dialog and expects the focus on the heading of the next. Since
  // the focus rests on a heading and not on a button, the second Enter has nothing to press.
  const goOn = async (heading: string) => {
    await tabToSave();
    await keyboard.press("Enter");
    await expect.poll(stop).toBe(heading);
    // Whoever presses once more than needed skips nothing.
    await keyboard.press("Enter");
    await expect.poll(stop).toBe(heading);
  };

  await page.getByLabel("Email").waitFor();
  await tabTo("Email");
  await keyboard.type(findAccount(kivora, "teacher@kivora.test").email);
  await tabTo("Password");
  await keyboard.type(DEMO_PASSWORD);
  // Enter in the password field sends the form, so no stop at a button is needed.
  await keyboard.press("Enter");
  await expect.poll(stop).toBe("Class Journal Feed");
  await page.getByTestId(":plus-button").waitFor();
  const plus = "Add Post, Assign Activity, or Create Announcement";
  await page.getByRole("heading", { name: plus }).waitFor();
  // Sign-in leaves the focus on the heading of the feed, and the plus button comes before it in
  // the order of the page, so the way there is backwards.
  await tabTo(plus, "Shift+Tab");
  await keyboard.press("Enter");
  await expect.poll(stop).toBe("Post Student Work");
  await keyboard.press("Enter");
  await page.getByTestId(":choose-type-note").waitFor();
  await tabTo("Note");
  await keyboard.press("Enter");
  await expect.poll(stop).toBe("Type a Note");
  await keyboard.type("Seven beans came up.");
  // Leaves the text field before `goOn` looks for the save button with Tab.
  await keyboard.press("Shift+Tab");
  await goOn("Explain and Reflect");
  await goOn("Select Students");
  await page.getByText("Felix Marchetti").first().waitFor();
  await tabTo("Felix Marchetti");
  await keyboard.press("Space");
  // Save is reached backwards from the chosen student. The `goOn` that follows then finds it
  // focused already and presses no Tab at all.
  await tabToSave("Shift+Tab");
  await goOn("Select Folders");
  // The last page is saved without `goOn`, because no further heading follows: the dialog gives
  // way to the notice and the feed.
  await tabToSave();
  await keyboard.press("Enter");
  const notice = page.getByRole("status").getByText("Posted");
  // Waits only for the notice to be in the document, as the default would also demand that it be
  // visible.
  await notice.waitFor({ state: "attached" });
  expect((await notice.boundingBox())!.y, "where it makes no page longer").toBe(0);
  await expect.poll(stop).toBe("Class Journal Feed");
  // Reads what the service stored. The join gives one row for each person on the note, so the
  // exact comparison below fails if nobody or a second student was tagged.
  const students = kivora.service.db.all(
    "SELECT display_name FROM item JOIN item_person USING (item_id) JOIN person USING (person_id) WHERE text = 'Seven beans came up.'",
  );
  expect(students).toEqual([{ display_name: "Felix Marchetti" }]);
});

test("who searches or filters their messages stays at the list, whatever opens beside it", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", "/");
  await page.getByTestId(":brevolin-messaging-button").press("Enter");
  // True while the focus is anywhere inside the `<search>` element, whichever control has it.
  const isInList = () => page.evaluate(() => document.activeElement!.closest("search") !== null);
  const conversation = (name: string) => page.getByRole("textbox", { name }).waitFor();
  await page.getByRole("textbox", { name: "Search by name" }).focus();
  await page.keyboard.type("Rosa");
  await page.keyboard.press("Enter");
  // The conversation must have opened before the focus is checked, or the check would pass before
  // anything could have taken it away.
  await conversation("Send a message to Rosa Marchetti...");
  await expect.poll(isInList).toBe(true);
  await page.getByTestId(":message-filter-toggle").press("Enter");
  await page.getByTestId(":message-filter-announcements").press("Enter");
  await conversation("Send an announcement to");
  await expect.poll(isInList).toBe(true);
});

test("what is taken away hands the focus to its neighbour, or to the button that led there", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  const { keyboard } = page;
  const post = page.getByRole("article").first();
  const comment = post.getByRole("button", { name: "Add Comment" });
  await comment.press("Enter");
  await post.getByRole("textbox").waitFor();
  await keyboard.press("Escape");
  await expect.poll(() => focused(page)).toBe("Add Comment");
  // Each round opens the comment box with a bare Enter, so it relies on the focus being back on
  // "Add Comment" at the end of the step before.
  for (const words of ["One bean", "Two beans"]) {
    await keyboard.press("Enter");
    await post.getByRole("textbox").waitFor();
    await keyboard.type(words);
    await keyboard.press("Enter");
    await post.getByRole("listitem").filter({ hasText: words }).waitFor();
    await expect.poll(() => focused(page)).toBe("Add Comment");
  }
  const first = post.getByRole("listitem").filter({ hasText: "One bean" });
  await first.getByRole("button", { name: /^Delete/ }).press("Enter");
  await page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).press("Enter");
  // The focus is checked once the deleted comment has left the document, as only then must it have
  // found a new place.
  await first.waitFor({ state: "detached" });
  // Any control within the remaining comment will do, as will the comment itself.
  const isAtNeighbour = () =>
    post
      .getByRole("listitem")
      .filter({ hasText: "Two beans" })
      .evaluate((item) => item.contains(document.activeElement));
  await expect.poll(isAtNeighbour).toBe(true);

  await page.getByRole("button", { name: "Review" }).last().press("Enter");
  await expect.poll(() => focused(page)).toContain("Unapproved Posts");
});

test("one key too many neither deletes a post nor leads away from the journal", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  const post = page.getByRole("article").filter({ hasText: "First we put the bean" });
  const blog = post.getByRole("button", { name: /Blog$/ });
  // The post may or may not be on the blog at the start, so the expectation is the opposite of
  // what was found: "true" becomes "false", and anything else becomes "true".
  const before = await blog.getAttribute("aria-pressed");
  await blog.press("Enter");
  await page.getByRole("alertdialog").getByRole("button", { name: /Blog$/ }).press("Enter");
  await expect.poll(() => blog.getAttribute("aria-pressed")).toBe(before === "true" ? "false" : "true");
  await expect.poll(() => focused(page)).toContain("Tag Folders");
  await post
    .getByRole("button", { name: /^Filter to/ })
    .first()
    .press("Enter");
  // The address names a person once the filter holds. Only then does the place of the focus say
  // anything about the filtered feed.
  await page.waitForURL(/person\./);
  const isAtFeed = () => page.evaluate(() => document.activeElement!.closest("#class-feed") !== null);
  await expect.poll(isAtFeed).toBe(true);
});

test("a question on a page is answered by keys, and its options are heard", async ({ kivora }) => {
  const page = await kivora.open("/#/try/prompt/prompt.demo-weather");
  const card = page.getByRole("group", { name: "How is the weather today?" });
  const cloudy = card.getByRole("button", { name: "Cloudy" });
  await cloudy.waitFor();
  // Gives Tab a known starting point on the page.
  await page.getByTestId(":drawing-canvas").focus();
  // The card itself comes first, as it stands highest on the page.
  await page.keyboard.press("Tab");
  for (const option of ["Sunny", "Cloudy", "Rainy"]) {
    await page.keyboard.press("Tab");
    await expect.poll(() => focused(page)).toBe(option);
  }
  // The loop ended on "Rainy", so one step back is "Cloudy". After Space the button must be
  // pressed and still have the focus.
  await page.keyboard.press("Shift+Tab");
  await page.keyboard.press("Space");
  await expect.poll(() => cloudy.getAttribute("aria-pressed")).toBe("true");
  await expect.poll(() => focused(page)).toBe("Cloudy");
});

test("who hears an opened post is told what was typed on its page", async ({ kivora }) => {
  const page = await openAs(kivora, "family", "/");
  await page.getByTestId(":open-item-modal").first().press("Enter");
  // The accessible name of the picture has to carry the typed words in this order. `\s+` lets them
  // be parted by spaces or line breaks.
  await page
    .getByRole("dialog")
    .getByRole("img", { name: /Post; .*\s+Day 12\s+Day 5\s+Day 1/ })
    .waitFor();
});

test("Tab leads on from a label that one has typed into, and out of the page", async ({ kivora }) => {
  const page = await kivora.open("/#/try/prompt/prompt.demo-weather");
  const tool = page.getByTestId(":label-button");
  await tool.press("Enter");
  await page.getByRole("textbox", { name: "Text of the label" }).waitFor({ state: "attached" });
  // The text goes to whatever has the focus, so this also needs the new label to be ready for
  // typing without a further key.
  await page.keyboard.type("Sun");
  const isAtTool = () => tool.evaluate((button) => button === document.activeElement);
  // The limit of twelve ends the loop even if the label keeps the focus, and the check below then
  // fails.
  for (let stops = 0; stops < 12 && !(await isAtTool()); stops++) await page.keyboard.press("Tab");
  expect(await isAtTool()).toBe(true);
});
