import type { Page } from "playwright-core";
import { demoActivityId } from "../service/activities/demo";
import { addClass } from "../service/classes/settings/new_class";
import { DEMO } from "../service/people/demo";
import { choose, confirm, findPost, loseReplies, openAs, save, storedPost, tick } from "./journal_page";
import { expect, test } from "./kivora";
import { readUnfinishedWork } from "./post_page";

/** Somebody sends what the dialog says, gets no answer, and closes it: all is as it was. */
async function leaveAtThat(page: Page, path: string, stored: () => unknown, send = () => save(page)) {
  const former = stored();
  await loseReplies(page, `**/api/${path}`, 2);
  await send();
  await confirm(page);
  expect(stored()).not.toEqual(former);
  await page.getByRole("dialog").getByRole("button", { name: "Exit" }).click();
  await expect.poll(stored).toEqual(former);
}

test("a comment whose reply is lost stands once, and one that was begun outlives its page until it is sent", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  const post = findPost(page, "Our first rule");
  const comments = () =>
    kivora.service.db.count("SELECT count(*) FROM item_comment WHERE text = 'Well said!'");
  await post.getByRole("button", { name: "Comment" }).click();
  await post.getByRole("textbox").fill("Well said!");
  await loseReplies(page, "**/api/item/add_comment", 2);
  await post.getByRole("textbox").press("Enter");
  await confirm(page);
  expect(comments()).toBe(1);
  await post.getByRole("button", { name: "Post", exact: true }).click();
  await post.getByRole("listitem").filter({ hasText: "Well said!" }).waitFor();
  expect(comments()).toBe(1);

  const field = post.getByRole("textbox");
  await post.getByRole("button", { name: "Comment" }).click();
  await field.pressSequentially("It holds for gr");
  await page.reload();
  await expect.poll(() => field.inputValue()).toBe("It holds for gr");
  await field.press("End");
  await field.pressSequentially("own-ups, too");
  await page.keyboard.press("Enter");
  await post.getByRole("listitem").filter({ hasText: "It holds for grown-ups, too" }).waitFor();
  await page.reload();
  await post.getByRole("button", { name: "Comment" }).click();
  await field.pressSequentially("And");
  await expect.poll(() => field.inputValue()).toBe("And");

  // A page that ends before it hears that the words have arrived doesn't offer them again.
  await page.route("**/api/item/add_comment", (route) => void route.fetch(), { times: 1 });
  await field.press("Enter");
  const hasArrived = () => kivora.service.db.has("SELECT 1 FROM item_comment WHERE text = 'And'");
  await expect.poll(hasArrived).toBe(true);
  await page.reload();
  await post.getByRole("listitem").filter({ hasText: "And" }).waitFor();
  await expect.poll(() => field.count()).toBe(0);
});

test("a voice comment outlives its page while somebody still speaks, until they throw it away", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  page.on("dialog", (dialog) => void dialog.accept());
  const post = findPost(page, "Our first rule");
  const speak = post.getByRole("button", { name: "Add Voice Comment" });
  const record = page.getByRole("button", { name: "Record voice" });
  await post.getByRole("button", { name: "Comment" }).click();
  await speak.click();
  await record.click();
  await expect.poll(() => page.evaluate(readUnfinishedWork, "voices" as const)).toContain("wav");
  await page.reload();
  await post.getByRole("button", { name: "Comment" }).click();
  await speak.click();
  await page.getByRole("button", { name: "Remove recording" }).waitFor();
  await page.getByRole("button", { name: "Exit" }).click();
  await page.getByRole("button", { name: "Delete", exact: true }).last().click();
  await speak.click();
  await record.waitFor();
});

test("who changes their mind after a lost answer finds what they said last, and nothing twice", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/person.beatriz`);

  // Nobody's family sees the work of another child.
  const post = findPost(page, "Na segunda-feira");
  const { item_id } = storedPost(kivora, "Na segunda-feira");
  const owners = () => db.column("SELECT person_id FROM item_person WHERE item_id = @item_id", { item_id });
  const before = owners();
  await choose(post, "Edit People");
  await tick(page, "Chloe").check();
  await loseReplies(page, "**/api/item/update_person_tags", 2);
  await save(page);
  await confirm(page);
  expect(owners()).toContain("person.chloe");
  await tick(page, "Chloe").uncheck();
  await save(page);
  await page.getByRole("dialog").waitFor({ state: "detached" });
  expect(owners()).toEqual(before);
  // Nor when their teacher leaves it at that, which changes nothing else either.
  const folders = () => db.column("SELECT tag_id FROM item_tag WHERE item_id = @item_id", { item_id });
  await choose(post, "Edit People");
  await tick(page, "Chloe").check();
  await leaveAtThat(page, "item/update_person_tags", owners);
  await post.getByRole("button", { name: "Tag Folders" }).click();
  await tick(page, "Science").click();
  await leaveAtThat(page, "item/update_item_tags", folders);

  // What is gone leaves the journal all the same.
  await choose(post, "Delete Post");
  await loseReplies(page, "**/api/item/delete", 2);
  await page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click();
  await confirm(page);
  await post.waitFor({ state: "detached" });

  const copies = () => db.count("SELECT count(*) FROM activity WHERE class_id = @id", { id: DEMO.room12 });
  await page.goto(`/#/activities/library?community&promptId=${demoActivityId("book")}`);
  await page.getByRole("button", { name: "Assign", exact: true }).click();
  await leaveAtThat(page, "prompt/create_class_copies", copies, () =>
    page.getByTestId(":assign-now-btn").click(),
  );

  await page.goto("/#/activities/library/create/class");
  await page.getByLabel("Activity Name").fill("Why is the see salty?");
  await loseReplies(page, "**/api/prompt/add", 2);
  await save(page);
  await confirm(page);
  await page.getByLabel("Activity Name").fill("Why is the sea salty?");
  await save(page);
  await page.waitForURL(/activities\/library\?.*my_library/);
  expect(db.column("SELECT name FROM activity WHERE name LIKE 'Why is the %'")).toEqual([
    "Why is the sea salty?",
  ]);

  const names = () => db.column("SELECT display_name FROM person WHERE display_name LIKE '% Marlowe'");
  const ownClass = addClass(kivora.service, DEMO.newTeacher, { name: "Owls", settings: {} });
  const newTeacher = await openAs(kivora, "newteacher", `/teacher_settings/manage_students/${ownClass}`);
  await newTeacher.getByText("Paste list of student names").click();
  await newTeacher.getByRole("textbox").fill("Ada Marlowe\nBne Marlowe");
  await loseReplies(newTeacher, "**/api/class/bulk_add_students", 2);
  await save(newTeacher);
  await confirm(newTeacher);
  await confirm(newTeacher);
  expect(names()).toHaveLength(2);
  await newTeacher.getByRole("textbox").fill("Ada Marlowe\nBen Marlowe\nCleo Marlowe");
  await save(newTeacher);
  await confirm(newTeacher);
  await expect.poll(names).toEqual(["Ada Marlowe", "Ben Marlowe", "Cleo Marlowe"]);
});

test("an activity stays in its folders when its teacher gives up a change, and leaves the list once it is archived", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/activities/class/${DEMO.room12}`);
  const activity = page.getByRole("article", { name: "A Bean Grows" });
  await activity.waitFor();
  const folders = () =>
    kivora.service.db.column("SELECT tag_id FROM activity_tag ORDER BY prompt_id, tag_id");
  await activity.getByRole("button", { name: "More Options" }).click();
  await page.getByText("Edit Folders").click();
  await tick(page, "School garden").click();
  await leaveAtThat(page, "prompt/update_tags", folders);

  await loseReplies(page, "**/api/prompt/bulk_archive", 1);
  await page.getByRole("button", { name: "Bulk Archive Activities" }).click();
  await page.getByRole("dialog").getByRole("button", { name: "Archive Activities" }).click();
  await activity.waitFor({ state: "detached" });
});
