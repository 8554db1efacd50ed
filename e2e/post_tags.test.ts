/*
 * Drives the application in a browser to check what can be attached to a post or changed on it:
 * folders, skills, people, its date, and the translation of a note. Each test signs somebody in
 * with openAs, finds a post by its words and works through its dialogs with the helpers of
 * journal_page. Where the browser can't easily bring about a state, or its display isn't proof
 * enough, the test writes or reads the service's database directly. Such a write has to come at
 * the right moment: before the page loads, before a reload, or while a dialog is open to play a
 * colleague.
 */
import { DEMO } from "../service/people/demo";
import { APPROVAL_STATUS } from "../src/core/records/enums";
import { choose, confirm, findPost, openAs, save, storedPost, tick } from "./journal_page";
import { expect, test } from "./kivora";

/**
 * Starts with a slash and has no hash, because it is handed to openAs as it is, but put behind
 * `/#` for goto.
 */
const ROOM = `/class/${DEMO.room12}`;
const BEAN = "First we put the bean";
const LADYBUG = "The ladybug takes three jumps";

test("a post goes into folders, new ones too, and leaves the folder on show", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", ROOM);
  // Only posts in folder tag.2 are on show here, which is why the post has to vanish at the end,
  // once School garden is unticked and saved.
  await page.goto(`/#${ROOM}/display/approved/folder/tag.2`);
  const post = findPost(page, BEAN);
  await post.getByRole("button", { name: "Tag Folders" }).click();
  await tick(page, "School garden").uncheck();
  await page.getByRole("button", { name: "+ Create a Folder!" }).click();
  // Pressed with the name still empty: the form must refuse with a message and stay open, as it is
  // filled in next.
  await save(page);
  await page.getByText("Please enter a name for your folder.").waitFor();
  await confirm(page);
  await page.getByLabel("Folder Name:").fill("Beans");
  await page.getByLabel("Dark green").check();
  // The browser's Back asks, as the arrow does.
  await page.goBack();
  // Cancel must keep the form with its name and colour, or the save that follows would have
  // nothing to store.
  await page.getByRole("alertdialog").getByRole("button", { name: "Cancel" }).click();
  // This saves the new folder only. The post's own folders change with the second save further
  // down.
  await save(page);
  await expect.poll(() => tick(page, "Beans").isChecked()).toBe(true);
  // Making a folder leaves the other ticks alone.
  await expect.poll(() => tick(page, "School garden").isChecked()).toBe(false);
  await save(page);
  await post.waitFor({ state: "detached" });

  // The locator is looked up anew at each use, so `post` finds the same post again in the
  // unfiltered journal. Science was never touched and must still be there.
  await page.goto(`/#${ROOM}`);
  await post.getByRole("link", { name: "Beans" }).waitFor();
  await post.getByRole("link", { name: "Science" }).waitFor();
  await expect.poll(() => post.getByText("School garden").count()).toBe(0);
});

test("whoever ticks a folder that a colleague has just deleted reads so, and keeps the other ticks", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  const page = await openAs(kivora, "teacher", ROOM);
  // The same case is played for a post in the journal and for an activity in the class's list,
  // whose path becomes `/activities/class/…`.
  const places = { [ROOM]: BEAN, [`/activities${ROOM}`]: "My Weather Diary" };
  for (const [path, words] of Object.entries(places)) {
    const folder = { tag_id: "tag.rain", class_id: DEMO.room12, tag_name: "Rainy days", tag_color: "#000" };
    // Both rounds can use the same tag_id, since each deletes the folder again before it ends.
    db.put("class_tag", { ...folder, create_date: 1 });
    await page.goto(`/#${path}`);
    await choose(findPost(page, words), "Edit Folders");
    await tick(page, "Maths").check();
    await tick(page, "Rainy days").check();
    // The deletion has to fall between the tick and the save: earlier, there would be no folder to
    // tick, and later, the save would succeed.
    db.remove("class_tag", { tag_id: "tag.rain" });
    await save(page);
    await page.getByText("Somebody has deleted “Rainy days” meanwhile.").waitFor();
    await confirm(page);
    await tick(page, "Rainy days").waitFor({ state: "detached" });
    expect(await tick(page, "Maths").isChecked()).toBe(true);
    // Saving again without changing anything must now work, which shows that the deleted folder
    // was all that stood in the way.
    await save(page);
    await page.getByRole("dialog").waitFor({ state: "detached" });
  }
});

test("the teachers' own folder asks first, and hides the post from families", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `${ROOM}/display/approved/folder/tag.1`);
  const post = findPost(page, LADYBUG);
  const { item_id } = storedPost(kivora, LADYBUG);
  // Opens the folders of the post, ticks the private one, answers the question and saves. It saves
  // after "Cancel" too, so that a tick wrongly left behind would reach the database.
  const moveAndAnswer = async (answer: string) => {
    await post.getByRole("button", { name: "Tag Folders" }).click();
    // A plain click, as check() fails when the box isn't ticked right afterwards, and here the
    // tick depends on the answer.
    await tick(page, "Private (Teacher Only)").click();
    await page.getByRole("button", { name: answer }).click();
    await page.getByTestId(":warning-confirmation-btn").waitFor({ state: "detached" });
    await save(page);
    // The dialog closing tells that the save is through. Without this wait, isPrivate() could read
    // the row too early.
    await page.getByRole("heading", { name: "Select Folders" }).waitFor({ state: "detached" });
  };
  // Asks the database and not the page, so a label that is merely drawn can't pass for a stored
  // change.
  const isPrivate = () =>
    kivora.service.db.has("SELECT 1 FROM item WHERE item_id = @item_id AND is_private", { item_id });
  await moveAndAnswer("Cancel");
  expect(isPrivate()).toBe(false);
  await moveAndAnswer("Add to Private Folder");
  await post.getByText("Private (Teachers Only)").waitFor();
  expect(isPrivate()).toBe(true);

  await post.getByRole("button", { name: "Add Post to Blog" }).click();
  await page.getByText("Cannot Publish Private Items to Blog").waitFor();
  await confirm(page);
  // Turns the case round: the post is now on the blog and not private. The page knows nothing of
  // this write, hence the reload.
  kivora.service.db.run("UPDATE item SET is_private = 0, is_on_blog = 1 WHERE item_id = @item_id", {
    item_id,
  });
  await page.reload();
  await post.getByRole("button", { name: "Tag Folders" }).click();
  // No question comes this time but a refusal, so moveAndAnswer, which waits for an answer button,
  // can't be used.
  await tick(page, "Private (Teacher Only)").click();
  await page.getByText("Cannot Add Blog Items to Private Folder").waitFor();

  await confirm(page);
  await page.keyboard.press("Escape");
  await post.getByText("Published to Blog").waitFor();
  await page.getByRole("button", { name: "Class Settings" }).click();
  // With the blog switched off for the class, the label goes and the post no longer counts as
  // published, so the move refused above succeeds below.
  await page.getByLabel("Enable blog").uncheck();
  await page.keyboard.press("Escape");
  await post.getByText("Published to Blog").waitFor({ state: "detached" });
  await moveAndAnswer("Add to Private Folder");
  await post.getByText("Private (Teachers Only)").waitFor();
});

test("skills are found, rated and limited", async ({ kivora }) => {
  const { db, now } = kivora.service;
  // Numbers are padded to two digits, so 7 gives X.07. A search for "X.0" therefore finds nine
  // skills and one for "X.1" finds X.10, X.11 and X.12. Twelve more skills also fill a second
  // page.
  for (let number = 1; number <= 12; number++) {
    const code = `X.${String(number).padStart(2, "0")}`;
    const skill = { skill_id: `skill.${code}`, person_id: DEMO.teacher, name: "Reads aloud", code };
    db.put("skill", { ...skill, subject: "Writing", grade_level: "2", create_date: now() });
  }
  const page = await openAs(kivora, "teacher", ROOM);
  const post = findPost(page, BEAN);
  await post.getByRole("button", { name: "Tag Skills" }).click();
  await tick(page, "Observes living things").uncheck();
  await page.getByRole("button", { name: "Next page", exact: true }).click();
  await tick(page, "X.12 Reads aloud").waitFor();
  await page.getByRole("button", { name: "Previous page", exact: true }).click();
  // The page came anew, but what was unticked stays so.
  await expect.poll(() => tick(page, "Observes living things").isChecked()).toBe(false);

  await page.getByPlaceholder("Search Skills").fill("no such skill");
  await page.keyboard.press("Enter");
  await page.getByText("No Skills Found").waitFor();
  await page.getByPlaceholder("Search Skills").fill("X.0");
  await page.keyboard.press("Enter");
  // Nine ticks join the one skill the post still has, "Explains what a plant needs", which makes
  // ten. They must outlast the next search, which takes them out of sight.
  for (let number = 1; number <= 9; number++) await tick(page, `X.0${number} Reads aloud`).check();
  await page.getByPlaceholder("Search Skills").fill("X.1");
  await page.keyboard.press("Enter");
  // This would be the eleventh skill. It is clicked and not checked, because the box has to stay
  // empty.
  await tick(page, "X.11 Reads aloud").click();
  await page.getByText("An item may have a maximum of 10 skills.").waitFor();
  await confirm(page);
  await expect.poll(() => tick(page, "X.11 Reads aloud").isChecked()).toBe(false);

  await page.getByRole("button", { name: "New Skill" }).click();
  await page.getByLabel("Quick Code*").fill("X.99");
  await page.getByLabel("Subject").fill("Reading");
  await save(page);
  // The new skill is only created and not attached, otherwise the post would go past ten.
  await tick(page, "X.99").waitFor();
  // The plant skill doesn't match "X.1", so it can be rated only after the search is cleared.
  await page.getByRole("button", { name: "Clear Search" }).first().click();
  const plant = page.getByRole("listitem").filter({ hasText: "Explains what a plant needs" });
  await plant.getByRole("button", { name: "Rate 1 out of 4" }).click();
  await save(page);

  const { item_id } = storedPost(kivora, BEAN);
  const scores = () =>
    db.all(
      "SELECT code, score FROM item_skill JOIN skill USING (skill_id) WHERE item_id = @item_id ORDER BY code",
      { item_id },
    );
  // Ten rows are left: X.01 to X.09 and 2.SCI.2. Digits sort before letters, so 2.SCI.2 comes
  // first, with the score just given.
  await expect.poll(scores).toHaveLength(10);
  expect(scores()[0]).toEqual({ code: "2.SCI.2", score: 1 });
  await post.getByRole("button", { name: "Tag Skills" }).getByText("10").waitFor();
});

test("a post changes hands, and leaves the journal of whom it no longer belongs to", async ({ kivora }) => {
  const { db } = kivora.service;
  const { item_id } = storedPost(kivora, "Na segunda-feira");
  // Somebody who has left the class keeps their work.
  db.put("item_person", { item_id, person_id: DEMO.student });
  // The journal is narrowed to Beatriz, so unticking her must take the post off this page.
  const page = await openAs(kivora, "teacher", `${ROOM}/person.beatriz`);
  const post = findPost(page, "Na segunda-feira");
  await choose(post, "Edit People");
  // Ticking a group puts its members on the post as single persons, so the rows read below name
  // people and no group.
  await tick(page, "Weather team").check();
  await tick(page, "Dylan").uncheck();
  await tick(page, "Beatriz").uncheck();
  await save(page);
  await post.waitFor({ state: "detached" });
  const people = db.all<{ person_id: string }>("SELECT person_id FROM item_person WHERE item_id = @item_id", {
    item_id,
  });
  // The query sets no order, so both sides are sorted. Comparing the whole list also catches
  // anybody who was added or kept by mistake.
  expect(people.map(({ person_id }) => person_id).sort()).toEqual(
    ["person.hana", "person.isaac", DEMO.student, "person.noor"].sort(),
  );
});

test("a child shares a post with a friend, and keeps it", async ({ kivora }) => {
  const { db } = kivora.service;
  // json_patch merges this one key and leaves the other settings of the class as they are. It runs
  // before the sign-in, so the page loads with the permission.
  db.run(
    `UPDATE class SET settings = json_patch(settings, '{"student_editing_people_enabled":true}')
     WHERE class_id = @room12`,
    DEMO,
  );
  db.run("UPDATE person SET email = 'dylan@kivora.test' WHERE person_id = 'person.dylan'");
  const page = await openAs(kivora, "dylan", `/student/feed/${DEMO.room12}/person.dylan`);
  const post = findPost(page, "Watch how I draw my kite.");
  await choose(post, "Edit People");
  await tick(page, "Hana").check();
  // The child's own tick is locked, so sharing can't turn into giving the post away.
  expect(await tick(page, "Dylan").isDisabled()).toBe(true);
  await save(page);
  await page.getByRole("heading", { name: "Select Students" }).waitFor({ state: "detached" });
  await post.getByText("Hana").first().waitFor();
});

test("a note shows its translation also when it is opened, and its buttons say whose it is now", async ({
  kivora,
}) => {
  // The note gets foreign words to translate and waits for approval again, which puts it among the
  // unapproved posts opened next and gives it an Approve button.
  kivora.service.db.run(
    `UPDATE item SET text = 'Jutro nie ma szkoły', approval_status = ${APPROVAL_STATUS.TO_BE_REVIEWED}
     WHERE text LIKE 'Today we counted%'`,
  );
  const page = await openAs(kivora, "teacher", `${ROOM}/display/unapproved/person.chloe`);
  const post = findPost(page, "Jutro nie ma");
  await post.getByTestId(":note-preview-clickable").click();
  const opened = page.getByRole("dialog");
  await opened.getByRole("button", { name: "See Translation" }).click();
  // The translation carries a bracketed mark before the words, so "] Jutro" matches only the
  // translated text, while /^Jutro/ below matches only the original.
  await opened.getByText("] Jutro").waitFor();
  await opened.getByRole("button", { name: "See Original" }).click();
  await opened.getByText(/^Jutro/).waitFor();
  await page.keyboard.press("Escape");

  await choose(post, "Edit People");
  await tick(page, "Dylan").check();
  await save(page);
  // The button's name is made from the people on the post, so it must change from Chloe alone to
  // both without a reload.
  await post.getByRole("button", { name: "Approve: Chloe Baker and Dylan Nguyen's Post" }).waitFor();
});

test("the work of a student who has left is still shown under their name, and another post gets its date", async ({
  kivora,
}) => {
  // Any date in the past will do to make her a former member, and 1 is far back.
  kivora.service.db.run("UPDATE class_member SET leave_date = 1 WHERE person_id = 'person.amara'");
  const page = await openAs(kivora, "teacher", `${ROOM}/person.amara`);
  await page.getByRole("button", { name: "Amara Okonkwo-Featherstone All Folders" }).waitFor();
  await page.getByRole("button", { name: "Clear filter" }).click();
  await findPost(page, "First we put the bean").waitFor();

  await page.goto(`/#${ROOM}/person.chloe`);
  const post = findPost(page, "My fish have a song");
  await choose(post, "Edit Date");
  // A day of the previous month is in the past whatever day the test runs, and every month has a
  // 5th.
  await page.getByRole("button", { name: "View Previous Month" }).click();
  await page.getByRole("button", { name: /, .* 5, / }).click();
  await page.getByLabel("Time", { exact: true }).fill("13:37");
  await save(page);
  await post.getByText(/ 5, \d+ 1:37 PM/).waitFor();

  await choose(post, "Edit Date");
  // A colleague has chosen the next day meanwhile.
  const { item_id, create_date } = storedPost(kivora, "My fish have a song");
  // Dates are kept in seconds, so this is one day: the 5th at 13:37 becomes the 6th. The dialog
  // was opened before and still knows the 5th. As only the time is changed in it, saving must keep
  // the colleague's day and give the 6th at 2:45 PM.
  kivora.service.db.change("item", { item_id, create_date: create_date + 24 * 3600 });
  await page.getByLabel("Time", { exact: true }).fill("14:45");
  await save(page);
  await post.getByText(/ 6, \d+ 2:45 PM/).waitFor();
});
