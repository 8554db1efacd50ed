/*
 * Fills a demo class with far more posts or activities than a window holds, then checks in a real
 * browser that lists keep their reader's place and go on loading. The tests write rows straight
 * into the service's database before they open the page, so the list is long from its first load.
 * Positions come from bounding boxes and are polled, because a list may still move while it loads
 * and measures. The service lives as long as the test file, so what one test writes is there for
 * the next unless a retry begins anew.
 */
import type { Page } from "playwright-core";
import { insertActivity } from "../service/activities/activities";
import { DEMO } from "../service/people/demo";
import { choose, findPost, openAs, scrollTo, storedPost } from "./journal_page";
import { expect, PHONE, test, type Kivora } from "./kivora";

const JOURNAL = `/class/${DEMO.room12}`;
/**
 * The tests name entries up to number 25, so there can't be fewer than that.
 */
const STUDENTS = 30;

/** Copies a post for each of many more students. */
function fillClass(kivora: Kivora, approval_status: 0 | 1): void {
  // Several tests call this on the same database with the same ids, so `put` has to accept rows
  // that are there already.
  const { db, now } = kivora.service;
  const { item_id } = storedPost(kivora, "The ladybug takes three jumps");
  const item = db.get<Record<string, string>>("SELECT * FROM item WHERE item_id = @item_id", { item_id })!;
  // The whole item serves as parameters; its item_id fills the placeholder.
  const page = db.get<Record<string, string>>("SELECT * FROM item_page WHERE item_id = @item_id", item)!;
  // One number runs through all rows of a copy: 25 gives person.25, item.25, "Student 125" and
  // "This is page 25."
  for (let index = 1; index <= STUDENTS; index++) {
    const [person_id, copy] = [`person.${index}`, `item.${index}`];
    // Counting from 101 gives every name three digits, so "Student 102" is never the beginning of
    // another name, as "Student 2" would be of "Student 20".
    db.put("person", { person_id, display_name: `Student ${100 + index}`, create_date: now() });
    db.put("class_member", { class_id: DEMO.room12, person_id, role: "student", join_date: now() });
    // Each copy is a second older than the one before, which puts page 25 far behind page 1 by
    // date.
    db.put("item", { ...item, item_id: copy, approval_status, create_date: now() - index });
    db.put("item_page", { ...page, item_id: copy, caption: `This is page ${index}.` });
    db.put("item_person", { item_id: copy, person_id });
  }
}

test("the list of students shows whose name was pressed on a post", async ({ kivora }) => {
  fillClass(kivora, 1);
  const page = await openAs(kivora, "teacher", JOURNAL);
  // The pattern is tied to the beginning, so it finds the row in the list and not a button that
  // starts with "Filter to".
  const row = page.getByTestId(":show-class-list").getByRole("button", { name: /^Student 102/ });
  await row.waitFor();
  await findPost(page, "This is page 2.")
    .getByRole("button", { name: "Filter to Student 102's posts" })
    .click();
  await page.waitForURL(/person\.2$/);
  await expect.poll(async () => (await row.boundingBox())!.y).toBeLessThan(720);
});

test("who narrows the journal to somebody far down in it stands there again after Back", async ({
  kivora,
}) => {
  fillClass(kivora, 1);
  const page = await openAs(kivora, "teacher", JOURNAL);
  const post = findPost(page, "This is page 25.");
  await scrollTo(post);
  const name = post.getByRole("button", { name: "Filter to Student 125's posts" });
  await name.scrollIntoViewIfNeeded();
  // Measured only after the scrolling above, which may itself move the post; an earlier value
  // would be wrong by that much.
  const { y } = (await post.boundingBox())!;
  await name.click();
  await page.waitForURL(/person\.25$/);
  // With one article left the page is short, so the old place can't simply have stayed as it was.
  await expect.poll(() => page.getByRole("article").count()).toBe(1);
  await page.goBack();
  // A few pixels may differ: from 300 to 304 passes, to 305 doesn't.
  await expect.poll(async () => Math.abs((await post.boundingBox())!.y - y)).toBeLessThan(5);
});

test("a journal that somebody comes back to ends with its last post, though one was longer when they left", async ({
  kivora,
}) => {
  const { db, now } = kivora.service;
  const { item_id } = storedPost(kivora, "First we put the bean");
  for (let index = 1; index <= 20; index++) {
    const comment = {
      comment_id: `comment.${index}`,
      item_id,
      class_id: DEMO.room12,
      author_id: DEMO.teacher,
    };
    db.put("item_comment", { ...comment, text: "Well done!", is_approved: true, create_date: now() + index });
  }
  const page = await openAs(kivora, "teacher", `${JOURNAL}/person.felix`);
  const post = findPost(page, "First we put the bean");
  await post.getByRole("button", { name: "View all comments" }).click();
  // All twenty comments have to be drawn before the page is left, or the post wouldn't have its
  // greater height by then.
  await expect.poll(() => post.getByText("Well done!").count()).toBe(20);
  const last = findPost(page, "The diary for your bean.");
  await scrollTo(last);
  await page.evaluate(() => window.scrollTo(0, document.documentElement.scrollHeight));
  await page.goto(`/#${JOURNAL}/person.beatriz`);
  await findPost(page, "Na segunda-feira").waitFor();
  await page.goBack();
  await last.waitFor();
  await page.evaluate(() => window.scrollTo(0, 0));
  await post.waitFor();
  await scrollTo(last);
  // The card's box counts from the top of the window, so the scrolled part is taken off as well:
  // 3000 high, scrolled by 2200, card ending at 750 leaves 50. Room kept for comments that are no
  // longer open would show up here.
  const spaceBelow = () =>
    last.evaluate(
      (card) => document.documentElement.scrollHeight - scrollY - card.getBoundingClientRect().bottom,
    );
  await expect.poll(spaceBelow).toBeLessThan(100);
});

/** As on a slow tablet: the list has to find its reader's place before the browser has measured anything. */
const measureLate = (page: Page) =>
  page.evaluate(() => {
    // The base class is looked up before the assignment, so it is still the browser's own.
    // Observers made earlier keep their speed.
    window.ResizeObserver = class extends ResizeObserver {
      constructor(hear: ResizeObserverCallback) {
        super((...measures) => setTimeout(hear, 200, ...measures));
      }
    };
  });

test("who changes an activity far down in a class's list stands there again", async ({ kivora }) => {
  const { service } = kivora;
  for (let at = 1; at <= 40; at++) {
    // Task 1 is the newest and Task 35 lies 34 seconds behind it. The full stop in the names tells
    // "Task 3." from "Task 35."
    const fields = { class_id: DEMO.room12, state: "published", publish_date: service.now() - at };
    insertActivity(service, { ...fields, author_id: DEMO.teacher, name: `Task ${at}.` });
  }
  const page = await openAs(kivora, "teacher", `/activities/class/${DEMO.room12}`);
  await scrollTo(findPost(page, "Task 35."));
  await choose(findPost(page, "Task 35."), "Edit Activity");
  await page.locator("#kv-activity-name").fill("Count the Birds");
  // Has to come before Save, so that observers made for the list afterwards are slow; a full
  // reload would undo it.
  await measureLate(page);
  await page.getByRole("button", { name: "Save", exact: true }).click();
  const isInSight = async () => (await findPost(page, "Count the Birds").boundingBox())!.y < 720;
  await expect.poll(isInSight).toBe(true);
});

test("the next posts come before the last of a page is approved", async ({ kivora }) => {
  fillClass(kivora, 0);
  const page = await openAs(kivora, "teacher", `${JOURNAL}/display/unapproved`);
  for (let index = 1; index <= 8; index++) {
    const post = findPost(page, `This is page ${index}.`);
    await post.getByRole("button", { name: "Approve" }).click();
    await post.waitFor({ state: "detached" });
  }
  // Pages 9 and 10 still wait for approval here, so the list can't have put off loading until it
  // was empty.
  await findPost(page, "This is page 11.").waitFor();
});

test("long names leave the buttons above the journal free", async ({ kivora }) => {
  const { db } = kivora.service;
  const tag_name = "What we grew, saw, smelled, drew and ate in the garden behind the school";
  db.run("UPDATE class_tag SET tag_name = @tag_name WHERE tag_id = 'tag.1'", { tag_name });
  const page = await openAs(kivora, "teacher", `${JOURNAL}/display/approved/folder/tag.1/person.felix`);
  // Only the size of the phone is taken over, not its touch or mobile mode.
  await page.setViewportSize(PHONE.viewport!);
  const spaceBetween = async () => {
    const folder = (await page.getByText(tag_name, { exact: true }).first().boundingBox())!;
    // Left edge of the button minus right edge of the name: 300 - 20 - 270 leaves 10, and anything
    // below 0 means that they overlap.
    return (
      (await page.getByTestId(":journal-clear-filter-button").boundingBox())!.x - folder.x - folder.width
    );
  };
  await expect.poll(spaceBetween).toBeGreaterThanOrEqual(0);
  // Whose posts they are stands there, too.
  await page.goto(`/#${JOURNAL}/display/approved/folder/tag.1`);
  await page.getByText("Class Journal", { exact: true }).first().waitFor();
});
