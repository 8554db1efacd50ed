/*
 * Checks that the journal calendar shows posts under the right month and day, and that the filters
 * in its address carry over to the day that is opened. The tests first move posts in time by
 * setting create_date in the database, then open the calendar as a teacher or student and press
 * the day buttons in its table. A day has a button only if it has posts, so counting buttons tells
 * what the calendar holds.
 */
import type { Page } from "playwright-core";
import { DEMO } from "../service/people/demo";
import { findPost, openAs, storedPost } from "./journal_page";
import { expect, test } from "./kivora";

const CALENDAR = `/class/${DEMO.room12}/display/calendar`;

/** The list of the class, beside the calendar, has the same names. */
const postOfDay = (page: Page, name: string | RegExp) =>
  page.getByRole("region", { name: "Class Journal Calendar" }).getByRole("button", { name });

test("one goes from month to month and opens a day", async ({ kivora }) => {
  const { db, now } = kivora.service;
  const months = new Date(now() * 1000);
  // Last year's July is over in whatever month the test runs, so going back always reaches it.
  const year = months.getUTCFullYear() - 1;
  // Half an hour before midnight in Auckland, by its winter time: it is another day almost everywhere else.
  const { item_id } = storedPost(kivora, "The ladybug takes three jumps");
  // The date is kept in seconds, while Date.parse gives milliseconds. 23:30 at +12:00 is 11:30
  // UTC, so the page gets the time zone of Auckland below to show the late hour.
  const create_date = Date.parse(`${year}-07-09T23:30:00+12:00`) / 1000;
  db.run("UPDATE item SET create_date = @create_date WHERE item_id = @item_id", { create_date, item_id });
  const page = await openAs(kivora, "teacher", CALENDAR, { timezoneId: "Pacific/Auckland" });
  const day = page.getByRole("button", { name: "July 9, 1 post" });
  const july = page.getByRole("heading", { name: `July ${year}` });
  const previous = page.getByRole("button", { name: "View Previous Month" });
  // The calendar opens with the current month, and there is nothing after it to go to.
  await expect.poll(() => page.getByRole("button", { name: "View Next Month" }).isDisabled()).toBe(true);
  // The count only keeps a missing July from looping without end. In March, getUTCMonth() is 2:
  // July of last year is 8 months back, and the loop allows 15 presses.
  for (let month = months.getUTCMonth() + 12; month >= 0 && !(await july.isVisible()); month--) {
    await previous.click();
  }
  await page.setViewportSize({ width: 911, height: 433 });
  await day.click();
  await page.getByRole("heading", { name: `July 9, ${year}` }).waitFor();
  // In a window this low the page may have been scrolled to reach the day; what opens has to start
  // at the top.
  await expect.poll(() => page.evaluate(() => window.scrollY)).toBe(0);
  await postOfDay(page, /Amara Okonkwo/).click();
  await findPost(page, "The ladybug takes three jumps").waitFor();

  // What is deleted there is gone from the day, and from the month.
  await findPost(page, "The ladybug").getByTestId(":openMoreOptionsMenu").click();
  await page.getByRole("menuitem", { name: "Delete Post" }).click();
  await page.getByTestId(":warning-confirmation-btn").click();
  await page.getByText("There is nothing on this day.").waitFor();
  // The name of this button holds "1 post", so it goes when the day's only post does.
  await day.waitFor({ state: "detached" });
  await page.getByRole("button", { name: "July", exact: true }).click();
  await july.waitFor();
  await expect.poll(() => page.getByRole("table").getByRole("button").count()).toBe(0);
});

test("the calendar keeps to the student and the folder of the journal", async ({ kivora }) => {
  const { db, now } = kivora.service;
  // It begins with this month, which may be only a few hours old.
  for (const words of ["First we put the bean", "In my book a plant can talk"]) {
    const { item_id } = storedPost(kivora, words);
    db.run("UPDATE item SET create_date = @now WHERE item_id = @item_id", { item_id, now: now() });
  }
  const page = await openAs(kivora, "teacher", `${CALENDAR}/folder/tag.3/person.felix`);
  const days = page.getByRole("table").getByRole("button");
  await days.last().waitFor();
  // Other days of the month would have buttons of their own. One is left for this student and
  // folder, and the click below needs exactly one match.
  await expect.poll(() => days.count()).toBe(1);
  await days.click();
  // The day adds a timestamp to the address, and the folder and student must still follow it.
  await page.waitForURL(/display\/calendar\/timestamp\/\d+\/folder\/tag\.3\/person\.felix$/);
  // The post belongs to two students. It shows in Felix's journal although Amara's name comes
  // first.
  await page.getByRole("button", { name: /^Amara Okonkwo-Featherstone, Felix/ }).waitFor();

  const student = await openAs(kivora, "student", `/student/feed/${DEMO.readingClub}/display/calendar`);
  await student.getByRole("table").getByRole("button").click();
  await postOfDay(student, "Mateo Herrera").click();
  await findPost(student, "In my book a plant can talk").waitFor();
});

test("work of a class that is over shows in the month in which it ended", async ({ kivora }) => {
  // No date is set here and no month is turned, so the calendar has to open by itself with a month
  // that has work in it.
  const page = await openAs(kivora, "student", "/org/student/archived_work/person.mateo/display/calendar");
  await page.getByRole("table").getByRole("button").click();
  await page.getByRole("button", { name: "Mateo Herrera", exact: true }).waitFor();
});
