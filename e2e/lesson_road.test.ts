/*
 * Plays lessons from the library to the reviewed answer, with the teacher and each student on a
 * device of their own at one service. Most steps wait for something on the page that shows the
 * step before is through, since the next one builds on it. What the pages don't offer is done in
 * the service itself: the tests read and write its database, and one replaces its clock. They
 * share that service and its data, but each assigns or reschedules a different activity, so they
 * don't meet in the lists.
 */
import type { Page } from "playwright-core";
import { demoActivityId, demoClassActivityId } from "../service/activities/demo";
import { DEMO, DEMO_CODES } from "../service/people/demo";
import { expect, test, type Kivora } from "./kivora";
import { draw, pressDone, waitForCanvas, waitForFeed } from "./post_page";
import { openAs } from "./sign_in";

/**
 * Touch has to be on, or Playwright refuses `touchscreen.tap`.
 */
const PHONE = { viewport: { width: 375, height: 667 }, hasTouch: true };

/**
 * The name must be the end of a person_id: "hana" changes person.hana. The email is written first,
 * so that the person has it when openAs signs in. The page opens at the activities that are still
 * to be done.
 */
function openAsStudent(kivora: Kivora, name: string, options = {}): Promise<Page> {
  kivora.service.db.run("UPDATE person SET email = @email WHERE person_id = @personId", {
    email: `${name}@kivora.test`,
    personId: `person.${name}`,
  });
  return openAs(kivora, name, `/activities/class/${DEMO.room12}/display/pending`, options);
}

test("a lesson, from the library to what the class has learned", async ({ kivora }) => {
  // Both students of this lesson are in the group, so that one of them can be chosen twice, by
  // name and by group.
  const pair = "person_group.pair";
  kivora.service.db.put("student_group", {
    person_group_id: pair,
    class_id: DEMO.room12,
    name: "Diary pair",
  });
  for (const person_id of ["person.felix", "person.hana"]) {
    kivora.service.db.put("student_group_member", { person_group_id: pair, person_id });
  }
  // The teacher finds an activity, and gives it to two students.
  const teacher = await openAs(kivora, "teacher", "/activities/library");
  // The library is a frame within the page; the Assign button pressed later is outside it.
  const library = teacher.frameLocator("#js-library-v2-iframe");
  await library.getByRole("searchbox").fill("weather");
  await library.getByRole("searchbox").press("Enter");
  await library.locator(".card", { hasText: "My Weather Diary" }).getByRole("link").click();
  await teacher.getByRole("button", { name: "Assign", exact: true }).click();
  await teacher.getByRole("button", { name: "Edit Students and Groups" }).click();
  const boxes = teacher.getByTestId(":student-checkbox");
  // `all()` below takes the boxes that are there at that moment and doesn't wait, so the first one
  // has to be there.
  await boxes.first().waitFor();
  const [amara, beatriz] = await Promise.all(
    [/^Amara/, /^Beatriz/].map((name) => teacher.getByRole("dialog").getByText(name).boundingBox()),
  );
  // The gap from the lower edge of one name to the upper edge of the next: 240 - 200 - 24 makes
  // 16, which is enough.
  expect(beatriz!.y - amara!.y - amara!.height).toBeGreaterThan(8);
  // Turns each box over, so that the choice made next is all that counts.
  for (const box of await boxes.all()) await box.click();
  // Whoever is ticked already stays so with their group.
  for (const name of ["Felix Marchetti", "Diary pair"]) await teacher.getByText(name).click();
  await teacher.getByTestId(":save-students-and-groups-btn").click();
  // One student by name and a group of two make 2, not 3, because the first is in the group as
  // well.
  await teacher.getByText("2 Students").waitFor();
  // A slip of the finger loses nothing of that.
  await teacher.keyboard.press("Escape");
  await teacher.getByText("Leave without saving?").waitFor();
  await teacher.getByRole("button", { name: "Cancel" }).click();
  // Back from what one chooses with loses nothing, and asks nothing.
  for (const [name, save] of [
    [/^Start Date/, ":activity-schedule-modal-save"],
    ["Choose: Folders", ":save-folders-btn"],
  ] as const) {
    // The button's name goes on with the date chosen, hence a pattern for it and plain text for
    // the folders.
    await teacher.getByRole("button", { name }).click();
    await teacher.getByTestId(save).waitFor();
    await teacher.goBack();
    // Going back has to close the dialog and nothing more; the count of students after the loop
    // shows that the form is still there with its choice.
    await teacher.getByTestId(save).waitFor({ state: "detached" });
  }
  await teacher.getByText("2 Students").waitFor();
  await teacher.getByTestId(":assign-now-btn").click();
  // Leaving before the button is gone could cut the assignment off.
  await teacher.getByTestId(":assign-now-btn").waitFor({ state: "detached" });
  await teacher.goto(`/#/activities/class/${DEMO.room12}`);
  // A locator is looked up anew at each use, so this one still serves after the reload and the
  // dialogs further down.
  const assigned = teacher.getByRole("article", { name: "My Weather Diary" }).first();
  await assigned.getByText(/Assigned to Felix.*Hana/).waitFor();

  // One answers on a phone.
  const phone = await openAsStudent(kivora, "felix", PHONE);
  await phone.getByRole("button", { name: "Add Response" }).first().click();
  await waitForCanvas(phone);
  // The point is counted from the corner of the window and belongs to the 375 by 667 phone. This
  // tap and the click on the tablet later give the one correct and the one incorrect answer that
  // the teacher sees.
  await phone.touchscreen.tap(216, 237);
  await draw(phone, 80, 450);
  await pressDone(phone);
  await waitForFeed(phone);

  // The other leaves in the middle, and goes on later.
  const tablet = await openAsStudent(kivora, "hana");
  await tablet.getByRole("button", { name: "Add Response" }).first().click();
  await draw(tablet);
  await tablet.getByTestId(":explicit-save-drafts-button").click();
  // The draft has to be stored before the student turns to another tab.
  await tablet.getByText("Draft (visible to you and your teacher)").first().waitFor();
  await tablet.getByTestId(":activities-tab").click();
  await tablet.getByTestId(":class_nav_filter_in_progress").click();
  await tablet.getByRole("button", { name: "Finish Response" }).first().click();
  // A click at bare coordinates waits for nothing, unlike one on a locator, so the canvas must be
  // ready first.
  await waitForCanvas(tablet);
  await tablet.mouse.click(640, 198);
  await pressDone(tablet);
  await waitForFeed(tablet);

  // The teacher compares the answers, approves one and sends the other back. An option reworded since is still the right one.
  kivora.service.db.run(
    `UPDATE item SET questions = replace(questions, 'Sunny', 'Sunny and warm') WHERE item_id IN (
       SELECT template_item_id FROM activity WHERE class_id IS NOT NULL)`,
  );
  // The database was changed behind the page's back, so it has to load everything again.
  await teacher.reload();
  await assigned.getByRole("button", { name: "Review" }).click();
  const question = teacher.locator("summary", { hasText: "How is the weather today?" });
  await question.getByText("1 Correct").waitFor();
  await question.getByText("1 Incorrect").waitFor();
  const waiting = teacher.getByRole("button", { name: "Review Felix Marchetti's Response" });
  const state = (await waiting.getByTestId(":prompt-response-preview-status").boundingBox())!;
  const answer = (await waiting.locator("img").boundingBox())!;
  // The picture begins where the status ends or below it: with a status at 300 that is 24 high,
  // from 324 on.
  expect(answer.y).toBeGreaterThanOrEqual(state.y + state.height);
  await waiting.click();
  await teacher.getByRole("button", { name: "Approve", exact: true }).click();
  // The approval has to be through before the next response takes its place.
  await teacher.getByRole("button", { name: "Approve", exact: true }).waitFor({ state: "detached" });
  await teacher.getByRole("button", { name: "Next response" }).click();
  await teacher.getByRole("button", { name: "Send Back", exact: true }).click();
  await teacher.getByText("Draft (visible to you and the tagged student)").waitFor();
  await teacher.keyboard.press("Escape");
  // The two students add up: the approved answer is the response, the one sent back is the draft,
  // and nobody is left for the other two counts.
  const counts = "1 Response, 0 Waiting for Approval, 1 Draft, 0 Not Responded";
  await teacher.getByText(counts).first().waitFor();

  // The link for students leads to the answer of whoever has one.
  await teacher.keyboard.press("Escape");
  await assigned.getByRole("button", { name: "More Options" }).click();
  await teacher.getByText("Get Student Link").click();
  await teacher.getByRole("button", { name: "Copy Student Activity Link" }).waitFor();
  // Read from the database instead of the clipboard. Of several activities with a link the one
  // created last comes first.
  const { link_id } = kivora.service.db.get<{ link_id: string }>(
    "SELECT link_id FROM activity WHERE link_id IS NOT NULL ORDER BY create_date DESC",
  )!;
  await phone.goto(`/#/activity/student_link/${link_id}`);
  await phone.getByRole("dialog").getByText("In response to: My Weather Diary").waitFor();

  // On a device that still waits for a name, small fingers get a second chance.
  const own = await kivora.open("/#/student/login", PHONE);
  await own.getByPlaceholder("Text Code").fill(DEMO_CODES.room12);
  await own.keyboard.press("Enter");
  const names = own.getByRole("dialog", { name: "Click Your Name" });
  await names.waitFor();
  // The next address may differ only after the #, which wouldn't load the page again. Passing
  // through a blank page makes it a fresh start that knows just what the device has kept.
  await own.goto("about:blank");
  await own.goto(`/#/activity/student_link/${link_id}`);
  await names.getByText("Hana Sato").click();
  const doubt = own.getByRole("alertdialog", { name: "Sign in as Hana Sato?" });
  await doubt.getByRole("button", { name: "Cancel" }).click();
  await names.getByText("Felix Marchetti").click();
  await own.getByRole("button", { name: "Sign In" }).click();
  // The link has to outlast the sign-in: the student ends at their answer and not at a start page.
  await own.getByRole("dialog").getByText("In response to: My Weather Diary").waitFor();
});

test("an activity begins and ends when its teacher wants", async ({ kivora }) => {
  const teacher = await openAs(
    kivora,
    "teacher",
    `/activities/library?community&promptId=${demoActivityId("book")}`,
  );
  await teacher.getByRole("button", { name: "Assign", exact: true }).click();
  await teacher.getByRole("button", { name: /^Start Date: Today, Now/ }).click();
  // Saving the dialog as it stands is enough to turn "Now" into a set time, for the card is found
  // under the scheduled ones below.
  await teacher.getByTestId(":activity-schedule-modal-save").click();
  await teacher.getByRole("button", { name: /^Due Date: None/ }).click();
  await teacher.getByRole("switch").click();
  await teacher.getByTestId(":activity-due-date-modal-save").click();
  // The pattern matches once anything but None follows, whichever day was proposed.
  await teacher.getByRole("button", { name: /^Due Date: (?!None)/ }).waitFor();
  await teacher.getByTestId(":assign-now-btn").click();
  await teacher.getByTestId(":assign-now-btn").waitFor({ state: "detached" });
  await teacher.goto(`/#/activities/class/${DEMO.room12}`);
  await teacher.getByTestId(":class_nav_filter_scheduled").click();
  await teacher.getByRole("article", { name: "My Favourite Page" }).getByText("Scheduled for:").waitFor();

  // All of the last day is left.
  const { due_date } = kivora.service.db.get<{ due_date: number }>(
    "SELECT due_date FROM activity WHERE state = 'scheduled' AND due_date IS NOT NULL",
  )!;
  // The service counts in seconds and Date in milliseconds. The time is that of the zone in which
  // the test runs.
  expect(new Date(due_date * 1000).toTimeString()).toMatch(/^23:59:00/);

  const student = await openAsStudent(kivora, "noor");
  const waiting = student.getByRole("article", { name: "My Favourite Page" });
  // Kept so that each shifted clock starts from the real one. Built on one another they would add
  // up: 1 hour and then 2 would make 3.
  const real = kivora.service.now;
  const seesItAfter = async (hours: number) => {
    // The service runs in the test's own process, so its clock can be exchanged here. It stays a
    // function, so time goes on from the shifted point.
    kivora.service.now = () => real() + hours * 3600;
    await student.reload();
    // `count()` doesn't wait. Without this a page that is still loading would look like one
    // without the activity, so the student needs at least one other activity on the list.
    await student.getByRole("article").first().waitFor();
    return (await waiting.count()) > 0;
  };
  try {
    expect(await seesItAfter(0)).toBe(false);
    // The service looks at its clock every few seconds.
    await expect.poll(() => seesItAfter(1)).toBe(true);
    // The hours left until the due date and one more: with 20 left the clock goes 21 ahead.
    await expect.poll(() => seesItAfter((due_date - real()) / 3600 + 1)).toBe(false);
  } finally {
    // Also after a failure, since the tests that follow use the same service.
    kivora.service.now = real;
  }
});

test("a scheduled activity that is given out at once shows where it stands now, due when it was", async ({
  kivora,
}) => {
  const { db, now } = kivora.service;
  // Five and nine days from now, in seconds.
  const [publish_date, due_date] = [5, 9].map((days) => now() + days * 24 * 3600);
  // It may have begun already, when the clock was turned.
  const prompt_id = demoClassActivityId("number-line");
  db.change("activity", { prompt_id, state: "scheduled", publish_date, due_date });
  const page = await openAs(kivora, "teacher", `/activities/class/${DEMO.room12}/display/scheduled`);
  const card = page.getByRole("article", { name: "Jump Along the Number Line" });
  const dueDay = () => card.getByText("Due on").textContent();
  // Read before the change and compared as the card words it, so no date format has to be known
  // here.
  const before = await dueDay();
  await card.getByText("Edit", { exact: true }).click();
  await page.getByText("clear", { exact: true }).click();
  await page.getByRole("button", { name: "Assign Now", exact: true }).click();
  // The end of the pattern matters: the address with /display/scheduled behind it, where the page
  // began, doesn't match.
  await page.waitForURL(new RegExp(`/activities/class/${DEMO.room12}$`));
  expect(await dueDay()).toBe(before);
});

test("classes can also be ticked in a list, after which the activity is in the teacher's library", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  const flags = ["bts-2023-activity-playlists", "share-activity-with-other-teachers"];
  // The flags are set before the page opens, and deleted at the end so that no later test meets
  // them.
  for (const flag of flags) db.put("feature_flag", { flag, value: "false" });
  const page = await openAs(
    kivora,
    "teacher",
    `/activities/library?community&promptId=${demoActivityId("snails")}`,
  );
  await page.getByRole("button", { name: "Assign", exact: true }).click();
  await page.getByRole("button", { name: "Edit Students, Folders, Skills: Room 12" }).click();
  // The first click clears the class as a whole, so that the next leaves one student, as the "1
  // Student" below confirms.
  await page.getByText("All Students in Room 12").click();
  await page.getByText("Felix Marchetti").click();
  await page.getByRole("button", { name: "Folders", exact: true }).click();
  // The word may stand on the page more than once; the last in the document is the one pressed.
  await page.getByText("Science", { exact: true }).last().click();
  await page.getByRole("button", { name: "Save", exact: true }).click();
  await page.getByText("1 Student, 1 Folder, 0 Skills").waitFor();
  await page.getByRole("button", { name: "Assign to 1 Class" }).click();
  await page
    .getByRole("dialog", { name: "Activity Assigned" })
    .getByRole("button", { name: "Room 12" })
    .click();
  const card = page.getByRole("article", { name: "The Snail Race" });
  await card.getByText("Assigned to Felix Marchetti").waitFor();
  await card.getByText("Science").waitFor();
  const own = "SELECT count(*) FROM activity WHERE name = 'The Snail Race' AND is_saved = 1";
  // Exactly one: assigning has to save the activity for the teacher, but not twice.
  expect(db.count(own)).toBe(1);
  db.run("DELETE FROM feature_flag");
});
