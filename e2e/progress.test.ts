/*
 * Checks the teacher's progress dashboard, with its grids of activities and skills, and the week
 * calendar of a class. The grid tests first give a class activities through assign, then narrow,
 * scroll or approve in the browser. Much of what they prove is that filters and dates live in the
 * address, so that reload and Back bring back the same view. Buttons are found by their accessible
 * names, which hold the student and the activity or skill.
 */
import type { Page } from "playwright-core";
import { insertActivity } from "../service/activities/activities";
import { DEMO } from "../service/people/demo";
import { APPROVAL_STATUS } from "../src/core/records/enums";
import { expectAccessible } from "./accessibility";
import { expect, test, type Kivora } from "./kivora";
import { refuseOnce } from "./refuse_once";
import { openAs } from "./sign_in";

const GRID = `/class/${DEMO.harbour}/progress-dashboard/activities`;
/**
 * The slash, percent sign, ampersand and question mark all have a meaning in an address, so the
 * filter survives the reload only if the title is encoded and decoded properly.
 */
const TITLE = "1/2, 50% & more?";

/** Given today, so that it stands in the week on show. Ada's answer waits. */
function assign({ service }: Kivora, name: string): void {
  const prompt_id = insertActivity(service, {
    name,
    class_id: DEMO.harbour,
    author_id: DEMO.twoSchools,
    state: "published",
  });
  // One post of Ada's is turned into her answer to the new activity. Nobody else gets one, and a
  // further call may take the same post over for the next activity.
  service.db.run(
    `UPDATE item SET in_response_to_prompt_id = @prompt_id, approval_status = @waiting
     WHERE item_id = (SELECT item_id FROM item_person WHERE person_id = 'person.harbour-1' LIMIT 1)`,
    { prompt_id, waiting: APPROVAL_STATUS.TO_BE_REVIEWED },
  );
}

/**
 * Students who haven't answered have such a button too, as Ben does below, so its presence tells
 * who is in the grid and not who has answered.
 */
const answerOf = (page: Page, student: string, activity: string) =>
  page.getByRole("button", { name: `View ${student}'s response to ${activity}` });

test("a teacher narrows the grid, finds it again by its address, and approves an answer in it", async ({
  kivora,
}) => {
  assign(kivora, TITLE);
  const page = await openAs(kivora, "twoschools", GRID);
  await answerOf(page, "Ada Winter", TITLE).waitFor();
  await expectAccessible(page, "#main-content");

  const panel = page.getByRole("navigation", { name: "Class" });
  await panel.getByRole("combobox", { name: "Activities" }).fill(TITLE);
  // Enter takes the option offered, so it has to be on show before the key is pressed.
  await page.getByRole("option", { name: `Activities titled "${TITLE}"` }).waitFor();
  await page.keyboard.press("Enter");
  await panel.getByRole("combobox", { name: "Students" }).fill("win");
  await page.getByRole("option", { name: "Ada Winter" }).click();
  await answerOf(page, "Ben Osei", TITLE).waitFor({ state: "detached" });
  // There is one head for each activity, so a count of one means that the filter by title has
  // worked.
  const heads = page.getByTestId(":open-prompt-response-modal-btn");
  await expect.poll(() => heads.count()).toBe(1);

  await page.reload();
  await answerOf(page, "Ada Winter", TITLE).waitFor();
  await expect.poll(() => heads.count()).toBe(1);
  // Ben can be counted at once, because Ada's answer has been waited for and the grid is drawn.
  expect(await answerOf(page, "Ben Osei", TITLE).count()).toBe(0);
  await expect.poll(() => panel.getByText(`Activities titled "${TITLE}"`).isVisible()).toBe(true);

  const answer = answerOf(page, "Ada Winter", TITLE);
  // `and` wants the same button to match both, so a waiting answer of somebody else wouldn't do.
  await answer.and(page.getByTitle("Waiting for Approval")).waitFor();
  await answer.click();
  await page.getByRole("dialog").getByRole("button", { name: "Approve" }).click();
  await page.getByRole("dialog").getByRole("button", { name: "Approve" }).waitFor({ state: "detached" });
  // It covers the button first, and would take the key.
  await page.getByText("Approving...").waitFor({ state: "detached" });
  await page.keyboard.press("Escape");
  await answer.and(page.getByTitle("Completed")).waitFor();
  // With the grid narrowed to Ada, the head counts her alone: one answer of one student.
  await heads.getByText("1/1").waitFor();

  // Choosing the student was a step in the browser's history, so a single Back takes that filter
  // away and Ben returns.
  await page.goBack();
  await answerOf(page, "Ben Osei", TITLE).waitFor();
});

test("of a thousand answers those are drawn that the page is scrolled to", async ({ kivora }) => {
  // The full stop closes the number, so that a search for "Task 4." doesn't also find "Task 40.".
  for (let at = 1; at <= 40; at++) assign(kivora, `Task ${at}.`);
  const page = await openAs(kivora, "twoschools", GRID);
  await page.getByTestId(":open-prompt-response-modal-btn").filter({ hasText: "Task" }).first().waitFor();
  // Zoe's row is far enough down that it isn't drawn at first. It must come only when the page is
  // scrolled to its end.
  const last = page.getByRole("button", { name: /^View Zoe Laurent's response/ }).first();
  await last.waitFor({ state: "detached" });
  await page.evaluate(() => scrollTo(0, document.body.scrollHeight));
  await last.waitFor();

  // On a phone a thumb would be faster, so all stand there.
  await page.setViewportSize({ width: 932, height: 430 });
  // Back at the top, Ada's and Zoe's buttons must both be there, which shows that on this screen
  // rows out of sight are drawn too.
  await page.evaluate(() => scrollTo(0, 0));
  await answerOf(page, "Ada Winter", "Task 40.").waitFor();
  await last.waitFor();
});

test("a teacher follows a skill to its posts, renames it, writes to a family and exports the grid", async ({
  kivora: { service },
  kivora,
}) => {
  const now = service.now();
  // Moves every post of the class to today, so that they count both in this week and in this
  // month.
  service.db.run("UPDATE item SET create_date = @now WHERE class_id = @room12", { now, room12: DEMO.room12 });
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/progress-dashboard/skills`);
  const dates = page.getByTestId(":select-dates");
  const thisWeek = await dates.getAttribute("aria-description");
  await dates.click();
  await page.getByRole("dialog").getByRole("button", { name: "This Month" }).click();
  // The button's description names the chosen dates. It has to differ from the first one, or the
  // comparison after Back would prove nothing.
  await expect.poll(() => dates.getAttribute("aria-description")).not.toBe(thisWeek);
  const chosen = await dates.getAttribute("aria-description");
  await page.getByRole("button", { name: "Felix Marchetti's skill feed for 2.SCI.1" }).click();
  // The address of the feed holds the skill, the person and then the dates, of which the first
  // digit is enough here.
  await page.waitForURL(/skills_feed\/skill\.2\.SCI\.1\/person\.felix\/\d/);
  await page.getByRole("article").filter({ hasText: "First we put the bean" }).waitFor();
  await page.goBack();
  await expect.poll(() => dates.getAttribute("aria-description")).toBe(chosen);

  // The posts that are no more in sight in the grid aren't here either.
  await page.getByRole("navigation", { name: "Class" }).getByRole("combobox", { name: "Folders" }).click();
  await page.getByRole("option", { name: "School garden" }).click();
  const cell = page.getByRole("button", { name: "Felix Marchetti's skill feed for 2.SCI.1" });
  // The cell shows how many posts it stands for. The number is read before the click, which leaves
  // the grid, and the feed must then list just as many.
  const counted = Number(await cell.textContent());
  await cell.click();
  await page.getByText("Filtering by:").filter({ hasText: "School garden" }).waitFor();
  await expect.poll(() => page.getByRole("article").count()).toBe(counted);
  await page.goBack();
  await cell.waitFor();

  await page.getByTestId(":open-edit-skill-modal").filter({ hasText: "Observes living things" }).click();
  await page.getByRole("dialog").getByRole("textbox", { name: "Name" }).fill("Looks closely");
  await page.getByRole("dialog").getByRole("button", { name: "Save" }).click();
  await page.getByTestId(":open-edit-skill-modal").filter({ hasText: "Looks closely" }).waitFor();

  // Starts to listen before the export is asked for, as a download that begins earlier would be
  // missed.
  const download = page.waitForEvent("download");
  await page.getByTestId(":export-report").click();
  await page.getByRole("dialog").getByRole("button", { name: "This Week" }).click();
  expect((await download).suggestedFilename()).toMatch(/^Room 12 skills .*\.csv$/);

  // The family doesn't come with the report: the button asks for it again.
  await refuseOnce(page, "PeopleInfoQuery");
  await page.getByTestId(":open-skills-student-report").filter({ hasText: "Felix Marchetti" }).click();
  // The report has to carry the new name given in the grid above.
  await page.getByRole("heading", { name: "2.SCI.1 Looks closely" }).waitFor();
  await expectAccessible(page, "dialog");
  await page.getByTestId(":progress-send-to-family").click();
  await page.getByText("Progress Report - Felix Marchetti").waitFor();
  await page.getByText("Rosa Marchetti").first().waitFor();
});

test("the week of a class moves as a whole, with the same weekday chosen", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/activities`);
  await page.waitForURL(/activities\/calendar$/);
  // Matches the buttons of days without activities, such as "Thursday, March 12 0 Activities".
  // Seven of them are expected, so the class must have nothing planned in the weeks shown.
  const days = page.getByRole("button", { name: /^\w+, \w+ \d+ 0 Activities$/ });
  await days.nth(3).click();
  const before = await days.nth(3).innerText();
  // innerText breaks the label into lines while the accessible name has single spaces, so the
  // whitespace is evened out. This locator follows the date, whereas days.nth(3) follows the place
  // in the week.
  const chosen = page.getByRole("button", { name: before.replace(/\s+/g, " ") });
  await page.getByTestId(":go-to-previous-week").click();
  await chosen.waitFor({ state: "detached" });
  await expect.poll(() => days.count()).toBe(7);
  // The fourth day of the other week must be pressed now, though its date is a different one.
  await expect.poll(() => days.nth(3).getAttribute("aria-pressed")).toBe("true");
  await page.getByTestId(":go-to-today").click();
  await chosen.waitFor();
});
