/*
 * Drives the ways into the messages: the header's button with its count, the shortcut on a row of
 * the class list, and the same button in a class that signed in with a text code. The first two
 * tests write straight into the running service, in the part of other people, while the page stays
 * open. What the page shows is then polled, since it has to learn of such a change by itself.
 */
import { addMessage } from "../service/messaging/messages";
import { DEMO, DEMO_CODES } from "../service/people/demo";
import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { refuseOnce } from "./refuse_once";
import { comeAs, openAs } from "./sign_in";

test("the header tells how many messages wait, as they come", async ({ kivora }) => {
  const { db } = kivora.service;
  const page = await openAs(kivora, "family", "/family/feed");
  const button = page.getByTestId(":brevolin-messaging-button");
  // Takes the first run of digits in the button's text. Without digits the result is NaN, which
  // isn't greater than 0, so the poll below goes on until a number has come.
  const count = async () => Number(/\d+/.exec((await button.textContent()) ?? "")?.[0]);
  await expect.poll(count).toBeGreaterThan(0);
  const before = await count();
  const { conversation_id: conversationId } = db.get<{ conversation_id: string }>(
    "SELECT conversation_id FROM conversation_person WHERE person_id = @family",
    { family: DEMO.family },
  )!;
  // The teacher's message goes past the page, and nothing reloads it: from 3 waiting messages the
  // header has to come to 4 by itself.
  addMessage(kivora.service, { conversationId, authorId: DEMO.teacher, content: "One more thing." });
  await expect.poll(count).toBe(before + 1);
  await expect.poll(() => page.title()).toMatch(/^\(\d+\) /);
});

test("a teacher begins a message to a student's family from the class list", async ({ kivora }) => {
  const page = await comeAs(kivora, "teacher");
  // The press asks again with whom one may begin.
  await refuseOnce(page, "canInitiateConversation(");
  await page.goto(`/#/class/${DEMO.room12}`);
  const open = async (student: string) => {
    // The dot in the id is escaped, or CSS would read what follows it as a class name.
    const row = page.locator(`#student-person\\.${student}`);
    await row.hover();
    await row.getByTestId(":messages-shortcut-button").click();
  };
  // Somebody has just let them in.
  await page
    .locator("#student-person\\.hana")
    .getByTestId(":messages-shortcut-button")
    .waitFor({ state: "attached" });
  // The connection is written when the row already stands there, so the menu can offer Hana's
  // family only by what it learns after that.
  kivora.service.db.put("family", { parent_id: DEMO.family, child_id: "person.hana", create_date: 1 });
  await open("hana");
  const family = page.getByTestId(":messages-shortcut-menu-item-family");
  await expect.poll(() => family.isEnabled()).toBe(true);
  // The locator for the family's item fits the menu of any student. Hana's menu is closed first,
  // so that the click below means Felix's family.
  await page.keyboard.press("Escape");
  await open("felix");
  await expectAccessible(page);
  await family.click();
  const draft = () =>
    page.evaluate(
      (key) => localStorage.getItem(key),
      `messaging:draftPersonRecipients:${DEMO.teacher}:conv.draft`,
    );
  // Whom the shortcut chose is looked up in the stored recipients of the new message, under a key
  // that holds the teacher's id.
  await expect.poll(draft).toContain("Rosa Marchetti");
});

test("a class that shares its device is told who can open the messages", async ({ kivora }) => {
  const page = await kivora.open("/#/student/login");
  await page.getByPlaceholder("TEXT CODE").fill(DEMO_CODES.room3);
  await page.keyboard.press("Enter");
  await page.getByTestId(":brevolin-messaging-button").click();
  await page.getByRole("dialog", { name: "Messages is not available for your class" }).waitFor();
  await expectAccessible(page, "dialog");
  await page.keyboard.press("Escape");
  expect(page.url()).not.toContain("/c/");
});
