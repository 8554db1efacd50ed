/*
 * Tries out devices on which a class signs in with a text code, and its children pick their names
 * for what they do. The steps are taken in the browser, while the service's database serves to
 * prepare classes and to check what has arrived. Work that wasn't sent stays on the device, so
 * several tests close a page and look in the next one for what is offered there. One test moves
 * the page's clock forward by a minute or a day instead of waiting.
 */
import type { Page } from "playwright-core";
import { DEMO, DEMO_CODES } from "../service/people/demo";
import { SILENCE_MS } from "../src/core/api/transfer";
import { expect, test } from "./begun_work";
import { findPost } from "./journal_page";
import { openAs } from "./sign_in";
import {
  beginPost,
  answerOffer,
  closeOver,
  draw,
  isOffered,
  pressDone,
  pressNext,
  waitForFeed,
} from "./post_page";

test("on a device that a class shares, children pick their names for all they do", async ({ kivora }) => {
  const { db } = kivora.service;
  // json_patch merges these two settings into those of the class and leaves its others alone. It
  // has to happen before the page opens and reads them.
  db.run(
    `UPDATE class SET settings = json_patch(settings,
       '{"student_sign_in_mode_v2":"class_code","approved_items_visible_to_class":true}') WHERE class_id = @id`,
    { id: DEMO.room12 },
  );
  const page = await kivora.open("/#/student/login");
  await page.getByPlaceholder("TEXT CODE").fill(DEMO_CODES.room12);
  await page.keyboard.press("Enter");
  // The name is asked for again with each like and each comment, so a choice holds for one act
  // only.
  const pick = (name: string) => page.getByRole("dialog").getByRole("button", { name }).click();

  const rule = findPost(page, "Our first rule");
  await rule.getByRole("button", { name: "Add Like" }).click();
  await pick("Hana Sato");
  await rule.getByText("Hana Sato").waitFor();
  // The same child on the same button takes the like back, so her name has to disappear again.
  await rule.getByRole("button", { name: "Add Like" }).click();
  await pick("Hana Sato");
  await rule.getByText("Hana Sato").waitFor({ state: "detached" });
  await rule.getByRole("button", { name: "Add Comment" }).click();
  await pick("Felix Marchetti");
  await rule.getByRole("textbox").fill("I drew the green one.");
  await page.keyboard.press("Enter");
  await rule.getByText("(Pending Approval)").waitFor();
  // The second comment comes from another child while the first still waits for approval.
  // Afterwards the first must be there exactly once, neither lost nor doubled.
  await rule.getByRole("button", { name: "Add Comment" }).click();
  await pick("Hana Sato");
  await rule.getByRole("textbox").fill("And I the red one.");
  await page.keyboard.press("Enter");
  await rule.getByText("And I the red one.").waitFor();
  await expect.poll(() => rule.getByText("I drew the green one.").count()).toBe(1);

  await page.getByTestId(":plus-button").click();
  await page.getByTestId(":choose-type-canvas").click();
  await draw(page);
  await pressDone(page);
  await page.getByLabel("Hana").check();
  await pressNext(page);
  await page.getByRole("heading", { name: "Select Folders" }).waitFor();
  // Going back from the folders must not lose the tick at Hana. The two steps forward that follow
  // then pass the names and the folders.
  await page.getByRole("button", { name: "Back" }).click();
  await expect.poll(() => page.getByLabel("Hana").isChecked()).toBe(true);
  await pressNext(page);
  await pressNext(page);
  await waitForFeed(page);
  // The newest post of the class is the one just made. Comparing the whole list also fails if a
  // second child was put on it.
  const people = db.all(
    `SELECT person_id FROM item_person WHERE item_id =
       (SELECT item_id FROM item WHERE class_id = @id ORDER BY create_date DESC LIMIT 1)`,
    { id: DEMO.room12 },
  );
  expect(people).toEqual([{ person_id: "person.hana" }]);
});

test("a child who was added today finds their name in a tab that stays open, and on a dead line the others do", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  const page = await kivora.open("/#/student/login");
  await page.getByPlaceholder("TEXT CODE").fill(DEMO_CODES.room3);
  await page.keyboard.press("Enter");
  const drawAs = async (name: string) => {
    await page.getByTestId(":plus-button").click();
    await page.getByTestId(":choose-type-canvas").click();
    await draw(page);
    await pressDone(page);
    await page.getByLabel(name).check();
    await pressNext(page);
    await waitForFeed(page);
  };
  // The tab is in use before the child exists, so whatever names it has loaded by now can't
  // include hers.
  await page.getByTestId(":plus-button").waitFor();
  const names = { first_name: "Ilse", display_name: "Ilse Brandt" };
  db.put("person", { person_id: "person.ilse", ...names, create_date: 1 });
  db.put("class_member", { class_id: DEMO.room3, person_id: "person.ilse", role: "student", join_date: 1 });
  await drawAs("Ilse Brandt");
  // Nobody has looked at it yet, and her own journal would be empty.
  expect(page.url()).toMatch(new RegExp(`/student/feed/${DEMO.room3}$`));

  // With class info out of reach, the names have to come from what the page already knows. The
  // count of 2 below is one post from each drawing.
  await page.route("**/api/class/info_v2*", (route) => route.abort());
  await drawAs("Ilse Brandt");
  expect(db.count("SELECT count(*) FROM item_person WHERE person_id = 'person.ilse'")).toBe(2);
});

test("what was put away over night is offered to each child who begins, until its author comes", async ({
  kivora,
}) => {
  // With a clock of its own the page can be taken a minute or a day ahead at once.
  const first = await kivora.open("/#/student/login", { hasOwnClock: true });
  await first.getByPlaceholder("TEXT CODE").fill(DEMO_CODES.room3);
  await first.keyboard.press("Enter");
  const begin = (page: Page) => page.getByTestId(":plus-button").click();
  const note = "My fish can sing.";
  await begin(first);
  await first.getByTestId(":choose-type-note").click();
  await first.getByRole("textbox").fill(note);
  let page = await closeOver(first, note);
  await page.goto("/");
  await answerOffer(page, "Not Mine");
  // Waits for the choice of types before it counts, since an offer would also be missing while
  // nothing is shown yet. Going back lets the next begin start from the same place.
  const beginUnasked = async () => {
    await begin(page);
    await page.getByTestId(":choose-type-note").waitFor();
    expect(await isOffered(page).count()).toBe(0);
    await page.goBack();
  };
  // Whoever has just said so.
  await beginUnasked();

  // A line that doesn't answer keeps nobody waiting for long.
  await page.route("**/api/item/has_arrived*", () => {});
  // A minute later the refusal no longer holds. The request above gets no answer, and still the
  // offer has to appear within half of SILENCE_MS.
  await page.clock.fastForward("01:00");
  await begin(page);
  await isOffered(page).waitFor({ timeout: SILENCE_MS / 2 });
  await page.unroute("**/api/item/has_arrived*");
  // The child who is asked may not be the author, so the offer must not let them delete the note.
  expect(await page.getByRole("button", { name: "Delete" }).count()).toBe(0);
  await answerOffer(page, "Not Mine");
  await page.getByTestId(":choose-type-note").waitFor();
  await page.goBack();
  // No time has passed since this refusal, yet the note is offered again: that answer only let the
  // begin it interrupted go on to the choice of types.
  await begin(page);
  await answerOffer(page, "Edit");
  await expect.poll(() => page.getByRole("textbox").inputValue()).toBe(note);

  // Nobody knows it on the day on which it was left, nor on a whole one after it.
  page = await closeOver(page, note);
  await page.goto("/");
  await answerOffer(page, "Not Mine");
  // One day after the note was left, whoever begins is still asked.
  await page.clock.fastForward("24:00:00");
  await begin(page);
  await answerOffer(page, "Not Mine");
  await page.getByTestId(":choose-type-note").waitFor();
  await page.goBack();
  // Now it is 48 hours, and beginning no longer brings the offer. The note is still kept, though:
  // after a reload it is offered again, with its full text.
  await page.clock.fastForward("24:00:00");
  await beginUnasked();
  await page.reload();
  await answerOffer(page, "Edit");
  await expect.poll(() => page.getByRole("textbox").inputValue()).toBe(note);
});

test("a child who saves a draft at home reads where it goes on", async ({ kivora }) => {
  kivora.service.db.run(
    `UPDATE class SET settings = json_patch(settings, '{"student_sign_in_mode_v2":"class_code"}')
     WHERE class_id = @id`,
    { id: DEMO.readingClub },
  );
  const page = await openAs(kivora, "student", "/");
  await beginPost(page, DEMO.readingClub, "canvas");
  await draw(page);
  await page.getByRole("button", { name: "Draft" }).click();
  await page.getByText("where you are signed in as yourself").waitFor();
  await page.getByRole("button", { name: "Save Draft" }).last().click();
  await waitForFeed(page);
  await page.getByText("(visible to you and your teacher)").waitFor();

  // Not each time.
  const { item_id } = kivora.service.db.get<{ item_id: string }>(
    "SELECT item_id FROM item ORDER BY create_date DESC LIMIT 1",
  )!;
  await page.goto(`/#/item/${item_id}/edit/class/${DEMO.readingClub}/user/${DEMO.student}`);
  await draw(page, 300, 150);
  // This time the feed has to follow directly. If the notice came again, nobody would press its
  // button and the wait would run out.
  await page.getByRole("button", { name: "Draft" }).click();
  await waitForFeed(page);
});

test("on such a device no drawing is lost, and none goes to the next child", async ({ kivora }) => {
  const { db } = kivora.service;
  const signIn = async (page: Page) => {
    await page.getByPlaceholder("TEXT CODE").fill(DEMO_CODES.room3);
    await page.keyboard.press("Enter");
    await page.getByTestId(":plus-button").waitFor();
  };
  const countPosts = () => db.count("SELECT count(*) FROM item WHERE class_id = @id", { id: DEMO.room3 });
  const before = countPosts();
  const first = await kivora.open("/#/student/login");
  // An open browser dialog, such as a question before leaving, would hold up the page, so each one
  // is accepted.
  first.on("dialog", (dialog) => void dialog.accept());
  await signIn(first);
  await first.getByTestId(":plus-button").click();
  await first.getByTestId(":choose-type-canvas").click();
  await draw(first);
  // Ends the session behind the page's back: the drawing can't be sent, and the page goes to the
  // sign-in instead of the feed.
  db.run("DELETE FROM session WHERE class_id = @id", { id: DEMO.room3 });
  const finish = async () => {
    await pressDone(first);
    await first.getByRole("checkbox").first().check();
    await pressNext(first);
  };
  await finish();
  await first.waitForURL(/login/);
  await first.goto("/#/student/login");
  await signIn(first);
  await first.getByText("You have an unsaved drawing!").waitFor();
  await first.getByRole("button", { name: "Edit" }).click();

  // It arrives, and nobody hears of it.
  await first.route("**/api/item/add_zip*", (route) => void route.fetch());
  // The route passes the post on to the service but never hands the reply to the page. So the post
  // is stored, while the page can't know it when it closes.
  await finish();
  // Just one more than at the start: the attempt without a session has stored nothing.
  await expect.poll(countPosts).toBe(before + 1);
  await first.close();
  // A page of the same context shares its storage, as the next child on this device would.
  const second = await first.context().newPage();
  // Listens before the page loads, or the reply could be missed. Only after it can the page know
  // that the drawing has arrived and needn't be offered.
  const isLookedFor = second.waitForResponse("**/api/item/has_arrived*");
  await second.goto("/");
  await isLookedFor;
  await second.getByTestId(":plus-button").click();
  await second.getByTestId(":choose-type-canvas").click();
  await draw(second);
  expect(await second.getByText("You have an unsaved drawing!").count()).toBe(0);
});

test("who signs a class out takes along what its children have begun there", async ({ kivora }) => {
  const first = await kivora.open("/#/student/login");
  const signIn = async (page: Page) => {
    await page.getByPlaceholder("TEXT CODE").fill(DEMO_CODES.room3);
    await page.keyboard.press("Enter");
    await page.getByTestId(":plus-button").click();
  };
  await signIn(first);
  await first.getByTestId(":choose-type-note").click();
  const note = "My sister is ill.";
  await first.getByRole("textbox").fill(note);
  const page = await closeOver(first, note);
  await page.goto("/");
  // Refusing the note leaves it on the device, so there is still something that signing out has to
  // delete.
  await answerOffer(page, "Not Mine");
  await page.getByTestId(":navSummaryTitle").click();
  await page.getByTestId(":left-nav-summary").click();
  await page.getByTestId(":sign-out-btn").click();
  await page.getByText("What students have begun on this device and not sent yet will be deleted.").waitFor();
  await page.getByTestId(":confirm-sign-out").click();
  await page.waitForURL(/login/);
  await page.goto("/#/student/login");
  // The same class on the same device: if the note had outlasted the sign-out, it would be offered
  // here.
  await signIn(page);
  await page.getByTestId(":choose-type-note").waitFor();
  expect(await isOffered(page).count()).toBe(0);
});
