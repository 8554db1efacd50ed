/*
 * Plays journeys around class activities in real browser pages, while the test itself also reads
 * and alters the service's database. SQL or a row change prepares the state, a teacher, a student
 * or a visitor then acts through the page, and locators or stored values show the outcome. A
 * change made in the database reaches an open page only when something makes it ask again: a poll,
 * a visibility event, a press on a filter or a way back. So the order counts: wait until the page
 * shows the former state, change the row, then set off that request.
 */
import type { Route } from "playwright-core";
import { activityRow } from "../service/access/activities";
import type { ItemRow } from "../service/access/posts";
import { demoActivityId, demoClassActivityId } from "../service/activities/demo";
import { DEMO, DEMO_CODES } from "../service/people/demo";
import { addStudents } from "../service/people/membership";
import { copyItem, copyRows } from "../service/journal/copy_item";
import { demoItemId } from "../service/journal/demo";
import { canvasOfPicture, PICTURE_PIXELS } from "../service/journal/demo/pages";
import { JPEG } from "../service/journal/test_posts";
import { BADGE_POLL_INTERVAL_MS } from "../src/console/constants/limits";
import { Deferred } from "../src/core/utils/deferred";
import { LAPTOP } from "./chromium";
import { choose } from "./journal_page";
import { draw, pressDone, waitForCanvas, waitForFeed } from "./post_page";
import { comeAs, openAs } from "./sign_in";
import { expect, test, type Kivora } from "./kivora";

/**
 * The first test narrows its window to 320 and takes the width back from here, so its later steps
 * run at 375 again.
 */
const PHONE = { viewport: { width: 375, height: 667 }, hasTouch: true };

/** The page of a student may still know the former one. */
function drawTemplateAnew({ service: { db } }: Kivora, promptId: string): void {
  // The join yields the columns of the item alone, which lets the row serve below as the values of
  // its own copy.
  const template = db.get<ItemRow>(
    "SELECT item.* FROM activity JOIN item ON item_id = template_item_id WHERE prompt_id = @promptId",
    { promptId },
  )!;
  // The copy comes first, then the activity is pointed at it, and the former row goes last. In
  // this order the activity names an existing template at every step.
  copyItem(db, template, "item.another", template);
  db.run("UPDATE activity SET template_item_id = 'item.another' WHERE prompt_id = @promptId", { promptId });
  // From here on, the id that an open page still holds matches no row.
  db.run("DELETE FROM item WHERE item_id = @id", { id: template.item_id });
}

test("a student answers an activity on its template, and the teacher approves it", async ({ kivora }) => {
  kivora.service.db.run("UPDATE person SET email = 'felix@kivora.test' WHERE person_id = 'person.felix'");
  const phone = await openAs(kivora, "felix", `/activities/class/${DEMO.room12}/display/pending`, PHONE);
  const asked = phone.getByRole("article", { name: "My Weather Diary" });
  await asked.waitFor();
  // This has to follow the wait above: the phone must have its list, with the former template in
  // it, before the template changes. Otherwise it would simply load the new one.
  drawTemplateAnew(kivora, demoClassActivityId("weather"));
  await asked.getByRole("button", { name: "Add Response" }).click();
  await waitForCanvas(phone);
  // With a clock of its own, this page can be moved on by a whole poll interval further down,
  // without the test waiting that long.
  const teacher = await openAs(kivora, "teacher", `/activities/class/${DEMO.room12}`, { hasOwnClock: true });
  const card = teacher.getByRole("article", { name: "My Weather Diary" });
  // Seeing 1 before the student sends anything makes the later 2 a proof that the new answer was
  // counted.
  await card.getByText("1 Waiting for Approval").waitFor();
  // Measures the gap from the right edge of the redo button to the left edge of the next one. With
  // redo at x 200 and 40 wide, and the other at 250, it is 10. Below 0 they would overlap.
  const spaceBetween = async () => {
    const redo = (await phone.getByTestId(":redo-button").boundingBox())!;
    return (
      (await phone.getByTestId(":view-instructions-modal-button").boundingBox())!.x - redo.x - redo.width
    );
  };
  await expect.poll(spaceBetween).toBeGreaterThanOrEqual(0);
  // On the smallest ones, too, the way on is in reach.
  await phone.setViewportSize({ width: 320, height: 667 });
  // The right edge is counted from the left of the window, so a value up to 320 means that the
  // whole button fits the narrowed width.
  const rightEdge = () =>
    phone.getByTestId(":green-check").evaluate((button) => button.getBoundingClientRect().right);
  await expect.poll(rightEdge).toBeLessThanOrEqual(320);
  await phone.setViewportSize(PHONE.viewport);
  await phone.getByTestId(":view-instructions-modal-button").click();
  await phone.getByRole("dialog").getByRole("button", { name: "Exit" }).click();
  await draw(phone, 80, 300);
  await pressDone(phone);
  await waitForFeed(phone);
  const answered = phone.getByRole("button", { name: "In response to: My Weather Diary" });
  await answered.first().waitFor();

  // Moves the teacher's clock by one interval, so the poll is due at once and the card can go from
  // 1 to 2 without a reload.
  await teacher.clock.runFor(BADGE_POLL_INTERVAL_MS);
  await card.getByText("2 Waiting for Approval").waitFor();
  await card.getByRole("button", { name: "Review" }).click();
  // The tile may carry either word at this point. After the approval, the last line of the test
  // accepts only "View".
  const tile = teacher.getByRole("button", { name: /^(Review|View) Felix/ });
  await tile.waitFor();
  await tile.click();
  await teacher.getByRole("button", { name: "Approve", exact: true }).click();
  // Both signs are awaited: the button has gone, and the new state is written there. Only then
  // does the arrow key leave the answer, so the decision isn't cut short.
  await teacher.getByRole("button", { name: "Approve", exact: true }).waitFor({ state: "detached" });
  await teacher.getByText("Approved", { exact: true }).waitFor();
  await teacher.keyboard.press("ArrowRight");
  // The heading must vanish, which shows that the key led on to something other than this
  // student's post.
  await expect.poll(() => teacher.getByRole("heading", { name: "Felix Marchetti's Post" }).count()).toBe(0);
  await teacher.keyboard.press("Escape");
  await teacher.getByRole("button", { name: /^View Felix/ }).waitFor();
});

test("each answer begins at its top, however far down the last one was read", async ({ kivora }) => {
  // Sixty lines are more than the window holds, so there is something to scroll in both answers.
  const text = "We looked at the clouds.\n".repeat(60);
  for (const place of [9, 10]) {
    kivora.service.db.change("item", { item_id: demoItemId(place), primary_item_type: "text", text });
  }
  // Templates of activities that belong to a class. The text is put into the next statement as a
  // subquery, and since it is constant it needs no parameter.
  const templates = "SELECT template_item_id FROM activity WHERE class_id IS NOT NULL";
  kivora.service.db.run(`UPDATE item SET questions = '{}' WHERE item_id IN (${templates})`);
  const page = await openAs(kivora, "teacher", `/activities/class/${DEMO.room12}`);
  const card = page.getByRole("article", { name: "My Weather Diary" });
  await card.getByRole("button", { name: "Review" }).click();
  await page.getByRole("button", { name: /Hana/ }).click();
  // Nothing was asked: no summary of that takes the answers' room.
  expect(await page.getByText("Question Response").count()).toBe(0);
  const reveal = page.getByRole("button", { name: "Show Draft" });
  // A locator is looked up anew at each use. The same one therefore measures the first answer and,
  // after the step to the next, the second.
  const note = page.getByRole("dialog").last().getByTestId(":note-preview-notClickable");
  // Counted from the top of the window: it falls below 0 as soon as the beginning of the note has
  // been scrolled out above.
  const top = async () => (await note.boundingBox())!.y;
  // Hana hasn't finished hers. What shows it is in sight.
  expect((await reveal.boundingBox())!.y).toBeLessThan(LAPTOP.height);
  await reveal.click();
  // Wheel events go to whatever lies under the pointer, so it has to be over the note before the
  // wheel turns.
  await page.mouse.move(LAPTOP.width / 2, LAPTOP.height / 2);
  await page.mouse.wheel(0, 600);
  await expect.poll(top).toBeLessThan(0);
  await page.getByRole("button", { name: "Next response" }).click();
  await page.getByRole("heading", { name: /Isaac/ }).waitFor();
  // Read once and not polled: when the heading of the next answer is there, its beginning must be
  // in place already.
  expect(await top()).toBeGreaterThan(0);
});

test("each of two answers of one child is decided on by itself, and the child hears why it comes back", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  const [older, newer] = [demoItemId(8), "item.newer"];
  const answer = db.get<ItemRow>("SELECT * FROM item WHERE item_id = @older", { older })!;
  // The copy differs in its id and in a creation date 60 later, which settles which of the two is
  // the newer.
  copyItem(db, answer, newer, { ...answer, create_date: answer.create_date + 60 });
  // The rows that tie people to the older answer are copied as well, so that both answers count as
  // those of the same child.
  copyRows(db, "item_person", older, newer);
  const page = await openAs(kivora, "teacher", `/activities/class/${DEMO.room12}`);
  await page.getByRole("article", { name: "Find a Leaf" }).getByRole("button", { name: "Review" }).click();
  await page.getByRole("button", { name: "Review Noor" }).click();
  const sendBack = page.getByRole("button", { name: "Send Back", exact: true });
  await page.getByRole("dialog").last().getByRole("button", { name: "Add Comment" }).click();
  const comment = page.getByRole("dialog").last().getByRole("textbox");
  // The words are only typed here, not posted. The steps below depend on that: they must outlast
  // the decision, and then hold up whoever leaves.
  await comment.fill("Which tree is it from?");
  await sendBack.click();
  await sendBack.waitFor({ state: "detached" });
  expect(await comment.inputValue()).toBe("Which tree is it from?");
  const next = page.getByRole("button", { name: "Next response" });
  // Unsent words stop the way on with a question. Posting them from there is what gives the child
  // the reason.
  await next.click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Post", exact: true }).click();

  // The other one waits, and is there again after a look into the editor.
  await sendBack.waitFor();
  // Back at the answer that was sent back, the button must go away again: it belongs to the
  // undecided one alone.
  await page.getByRole("button", { name: "Previous response" }).click();
  await sendBack.waitFor({ state: "detached" });
  await choose(page.getByRole("dialog").last(), "Edit Post");
  await waitForCanvas(page);
  await page.goBack();
  // Two steps back are taken, and this wait keeps the second from coming while the comments are
  // still open.
  await page.getByRole("dialog", { name: "Comments" }).waitFor({ state: "detached" });
  await page.goBack();
  await page.getByText("Draft (visible to you and the tagged student)").waitFor();
  await next.click();
  await page.getByRole("button", { name: "Approve", exact: true }).click();
  await page.getByText("Approved", { exact: true }).waitFor();
  // The count helper hands back the number in the selected column, not a number of rows, which is
  // how -2 can come out of it.
  const statusOf = (item_id: string) =>
    db.count("SELECT approval_status FROM item WHERE item_id = @item_id", { item_id });
  // The newer answer was shown first and sent back, which stores -2. The older came next and was
  // approved, which stores 1. Had one decision touched both, the two numbers would be equal.
  expect([statusOf(older), statusOf(newer)]).toEqual([1, -2]);
});

test("whoever comes back to the activities finds at once what was there, and then what has come since", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  db.run("UPDATE person SET email = 'felix@kivora.test' WHERE person_id = 'person.felix'");
  const promptId = demoClassActivityId("number-line");
  const setState = (state: string) =>
    db.run("UPDATE activity SET state = @state WHERE prompt_id = @promptId", { state, promptId });
  // Set before any page opens, so that neither of them has seen this activity when it is published
  // below.
  setState("draft");
  const places = [
    await openAs(kivora, "teacher", `/activities/class/${DEMO.room12}`),
    await openAs(kivora, "felix", `/activities/class/${DEMO.room12}/display/pending`, PHONE),
  ];
  // Both lists must have loaded while it was a draft. Were it published sooner, they would have it
  // from the start and nothing would be left to arrive.
  for (const page of places) await page.getByRole("article", { name: "Find a Leaf" }).waitFor();
  setState("published");
  for (const page of places) {
    // Catches the request without answering it. As long as the route is neither continued nor
    // aborted, the page has no fresh list.
    const isAsked = new Deferred<Route>();
    // Only the next request is caught. Later ones pass, so the page isn't cut off for the rest of
    // the test.
    await page.route("**/api/prompt/feed*", (route) => isAsked.resolve(route), { times: 1 });
    await page.getByRole("button", { name: "Journal", exact: true }).filter({ visible: true }).click();
    await page.getByRole("region", { name: "Activity Feed" }).waitFor({ state: "detached" });
    await page.goBack();
    // The fresh answer is still held back here, so this article can only come from what the page
    // had kept.
    await page.getByRole("article", { name: "Find a Leaf" }).waitFor();
    const asked = await isAsked.promise;
    // Now the answer may arrive, and with it the activity published in the meantime.
    await asked.continue();
    await page.getByRole("article", { name: "Jump Along the Number Line" }).waitFor();
  }

  // Also when a tablet wakes up.
  setState("archived");
  for (const page of places) {
    // The event is sent by hand, since the page is never really hidden here. The archived activity
    // has to go without a press or a reload.
    await page.evaluate(() => document.dispatchEvent(new Event("visibilitychange")));
    await page.getByRole("article", { name: "Jump Along the Number Line" }).waitFor({ state: "detached" });
  }
});

test("students who look at their activities get what is assigned meanwhile, at once if they ask for it", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  db.run("UPDATE person SET email = 'felix@kivora.test' WHERE person_id = 'person.felix'");
  const setState = (state: string) =>
    db.run("UPDATE activity SET state = @state WHERE prompt_id = @promptId", {
      state,
      promptId: demoClassActivityId("number-line"),
    });
  setState("draft");
  const older = activityRow(kivora.service, demoClassActivityId("weather"))!;
  // Twenty copies with publish dates 0 to 19, far older than real ones. They make the list long
  // enough that it is fetched in more than one part.
  for (let at = 0; at < 20; at++)
    db.put("activity", { ...older, prompt_id: `prompt.${at}`, publish_date: at });
  // Signs in without opening the activities yet, because the route below must be in place before
  // their first request.
  const page = await comeAs(kivora, "felix", { hasOwnClock: true });
  const asked: Route[] = [];
  // A request with a start key asks for a further part of the list. The first of them is kept here
  // unanswered until the test lets it go.
  await page.route(/feed.*start_key=/, (route) => void asked.push(route), { times: 1 });
  await page.goto(`/#/activities/class/${DEMO.room12}/display/pending`);
  await page.getByRole("article", { name: "Find a Leaf" }).waitFor();
  const assigned = page.getByRole("article", { name: "Jump Along the Number Line" });

  // Also while older ones are on their way. The list may still be growing.
  const scrollDown = async () => {
    await page.evaluate(() => scrollTo(0, document.body.scrollHeight));
    return asked.length;
  };
  // Each try scrolls to the bottom again, since the page may have grown since the last one. It
  // ends when the request for older entries has been caught.
  await expect.poll(scrollDown).toBe(1);
  await page.evaluate(() => scrollTo(0, 0));
  setState("published");
  // The poll comes due while the older entries are still held, so the new activity must not have
  // to wait for them.
  await page.clock.runFor(BADGE_POLL_INTERVAL_MS);
  await assigned.waitFor();
  // These tell first how many there are.
  setState("archived");
  // Listening starts before the request is let go. Afterwards, the response might already have
  // passed unseen.
  const haveCome = page.waitForResponse(/feed.*start_key=/);
  await asked[0]!.continue();
  await haveCome;
  await page.clock.runFor(BADGE_POLL_INTERVAL_MS);
  await assigned.waitFor({ state: "detached" });

  // These requests get no answer from here on. The poll can therefore bring no news, and what
  // appears next is owed to the press on the filter.
  await page.route("**/notifications_count*", () => {});
  setState("published");
  const toDo = page.getByTestId(":class_nav_filter_pending");
  await toDo.click();
  await assigned.waitFor();

  // Where no line is, all stays as it was.
  await page.evaluate(() => scrollTo(0, 700));
  await page.route("**/api/prompt/feed*", (route) => route.abort("internetdisconnected"));
  // The failure is awaited from before the press, so that it can't slip by. The scroll position is
  // read only after the request has really failed.
  const hasFailed = page.waitForEvent("requestfailed");
  await toDo.click();
  await hasFailed;
  // A failed refresh must leave the reader at 700. A list that was emptied or taken back to its
  // top would give another number.
  expect(await page.evaluate(() => scrollY)).toBe(700);

  // Some links lead to all activities.
  await page.goto(`/#/activities/class/${DEMO.room12}`);
  await page.getByTestId(":class_nav_filter_completed").waitFor();
  // Sooner, it would be a second press on what was there before.
  await page.clock.runFor(500);
  await toDo.click();
  await page.waitForURL(/display\/pending$/);
});

test("what a colleague pins moves nobody who reads on, and what one pins comes into sight", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/activities/class/${DEMO.room12}`, { hasOwnClock: true });
  const leaf = page.getByRole("article", { name: "Find a Leaf" });
  await leaf.waitFor();
  // Answers the position actually reached, which is less than 500 while the page is still too
  // short. Polling it waits for the list to grow.
  const scrollDown = () => page.evaluate(() => (scrollTo(0, 500), scrollY));
  await expect.poll(scrollDown).toBe(500);
  const pin = { prompt_id: demoClassActivityId("moon"), is_pinned: 1 };
  // Written straight to the table, as a change from elsewhere that this page learns of only when
  // it asks again.
  kivora.service.db.change("activity", pin);
  await page.evaluate(() => document.dispatchEvent(new Event("visibilitychange")));
  await page.getByRole("article", { name: "Watch the Moon" }).getByText("Pinned").waitFor();
  // The pinned article has arrived by now, and still the position must be the same 500.
  expect(await page.evaluate(() => scrollY)).toBe(500);
  await choose(leaf, "Pin to Top");
  // Here the teacher has pinned something on this very page, so it does scroll to the top, unlike
  // after the change from elsewhere.
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(0);
  // The latest pin stands before the one that was pinned a moment ago.
  await expect.poll(() => page.getByRole("article").first().getAttribute("aria-label")).toBe("Find a Leaf");
});

test("a teacher finds in the calendar what they have planned for next month", async ({ kivora }) => {
  const now = new Date();
  // A month past the last one rolls over: in December, 11 + 1 gives January of the next year. Noon
  // on the 15th keeps well away from both ends of the month, and the division turns milliseconds
  // into the seconds that are stored.
  const planned = new Date(now.getFullYear(), now.getMonth() + 1, 15, 12).getTime() / 1000;
  const page = await openAs(kivora, "teacher", `/activities/class/${DEMO.room12}/display/calendar`);
  await page.getByRole("button", { name: "View Next Month" }).click();
  const nextMonth = new Intl.DateTimeFormat("en", { month: "long", year: "numeric" }).format(planned * 1000);
  await page.getByRole("heading", { name: nextMonth }).waitFor();
  // The month must have loaded without the planned activity. Otherwise the press on the calendar
  // filter below would prove nothing.
  await page.getByRole("progressbar").waitFor({ state: "detached" });
  kivora.service.db.run("UPDATE activity SET publish_date = @planned WHERE prompt_id = @promptId", {
    planned,
    promptId: demoClassActivityId("number-line"),
  });
  // Whoever asks for it gets what a colleague has planned meanwhile.
  await page.getByTestId(":class_nav_filter_calendar_prompts").click();
  // The name has to end in exactly one activity on the 15th, so a day with none or with several
  // doesn't match.
  const day = page.getByRole("button", { name: / 15, 1 activity$/ });
  await day.waitFor();
  await day.click();
  await page.getByRole("article", { name: "Jump Along the Number Line" }).waitFor();
});

test("a visitor tries an activity, signs up, and finds their answer in the new class", async ({ kivora }) => {
  const trial = `/#/try/prompt/${demoActivityId("weather")}`;
  const page = await kivora.open(trial);
  await draw(page);
  await page.getByRole("button", { name: "Exit", exact: true }).click();
  await page.getByRole("button", { name: "Delete and Start Over" }).click();
  // There are others to try.
  await page.waitForURL("**/pages/activity_library/community");
  // The first drawing was thrown away, so the trial starts over with a new one, and it is this
  // second answer that must reach the class.
  await page.goto(trial);
  await draw(page);
  // The chooser is awaited before the presses that open it, or its event could be missed.
  const chooser = page.waitForEvent("filechooser");
  await page.getByTestId(":add-photo-menu").click();
  await page.getByTestId(":add-file").click();
  await (await chooser).setFiles({ name: "sky.jpg", mimeType: "image/jpeg", buffer: JPEG });
  await page.getByTestId(":hand-tool").waitFor();
  await pressDone(page);
  await page.getByRole("button", { name: "Sign Up Free!" }).click();
  await page.getByLabel("First name").fill("Ada");
  await page.getByLabel("Last name").fill("Byron");
  await page.getByLabel("Email").fill("ada@school.test");
  await page.getByLabel("Password", { exact: true }).fill("long enough");
  await page.getByLabel("Confirm password").fill("long enough");
  // The first attempt to hand over the answer is refused, and only that one. The press on Done
  // further down goes through to the service.
  await page.route("**/add_zip_try_prompt?*", (route) => route.fulfill({ status: 400, body: "{}" }), {
    times: 1,
  });
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "OK", exact: true }).click();
  // They have signed up already.
  await pressDone(page);
  await waitForFeed(page);
  await page.getByRole("button", { name: "In response to: My Weather Diary" }).waitFor();
});

test("where a class shares a device, one picks a name and answers on the template", async ({ kivora }) => {
  // Only the way of signing in is replaced; the other settings in the JSON stay as they are.
  kivora.service.db.run(
    `UPDATE class SET settings = json_set(settings, '$.student_sign_in_mode_v2', 'class_code')
     WHERE class_id = @classId`,
    { classId: DEMO.room12 },
  );
  // A photo with which a teacher has made a worksheet isn't the class's.
  kivora.service.db.run(
    `UPDATE item_page SET canvas = json_set(@photo, '$.objects[0].src_S3id', image)
     WHERE item_id IN (SELECT template_item_id FROM activity)`,
    { photo: JSON.stringify(canvasOfPicture("", PICTURE_PIXELS)) },
  );
  const page = await kivora.open("/#/student/login");
  await page.getByPlaceholder("Text Code").fill(DEMO_CODES.room12);
  await page.keyboard.press("Enter");
  await page.getByText("Activities", { exact: true }).click();
  const asked = page.getByRole("article", { name: "My Weather Diary" }).first();
  const respond = asked.getByRole("button", { name: "Add Response" });
  // The list must be on the screen before the next student is added, so that she joins a class
  // whose activities were already loaded.
  await respond.waitFor();
  // Whoever has joined the class since then has the activity, too.
  addStudents(kivora.service, DEMO.room12, ["person.lotte"]);
  await respond.click();
  // She can be picked although she joined after the page had loaded its list.
  await page.getByRole("dialog").getByText("Lotte Lindqvist").click();
  await draw(page);
  await pressDone(page);
  await waitForFeed(page);
});
