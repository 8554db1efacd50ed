/*
 * Keeps one teacher's new message open in two tabs and checks that recipients and words stay
 * together. Both pages come from one browser context and share its storage, so what one tab writes
 * can reach the other. The tests change recipients in one tab and compare placeholder and text in
 * both. They wait for the second tab to catch up before they write there, as otherwise it would
 * start from an older state.
 */
import type { Page } from "playwright-core";
import { expect, test, type Kivora } from "./begun_work";
import { deviceOf } from "./sign_in";

const KWAME = "Kwame Okonkwo";
const ROSA = "Rosa Marchetti";

const text = (page: Page) => page.getByTestId(":msg-input-text");

/** The field names the one to whom the new message goes. */
const expectMessage = (page: Page, name: string | undefined, words: string) =>
  expect
    .poll(async () => [await text(page).getAttribute("placeholder"), await text(page).inputValue()])
    .toEqual([name ? `Send a message to ${name}...` : "Send a message...", words]);

/**
 * The name needs to be only part of an option's label, so several may fit and the first is taken.
 * Escape then closes the list, which could otherwise cover what the test presses next.
 */
async function choose(page: Page, name: string): Promise<void> {
  const recipients = page.getByTestId(":msg-recipient-input");
  await recipients.focus();
  await recipients.fill(name);
  await page.getByRole("option", { name }).first().click();
  await recipients.press("Escape");
}

/**
 * Choosing adds to those already there, so the old recipients are cleared first. Without that the
 * message would go to both families.
 */
async function chooseInstead(page: Page, name: string): Promise<void> {
  await page.getByTestId(":msg-recipient-input").focus();
  await page.getByTestId(":clear-all-recipients-btn").click();
  await choose(page, name);
}

async function openTwice(kivora: Kivora): Promise<[Page, Page]> {
  const first = await kivora.open("/c/conv.draft", deviceOf(kivora, "teacher"));
  // A page from the same context has the sign-in and the storage of the first one.
  const second = await first.context().newPage();
  await second.goto("/c/conv.draft");
  await text(second).waitFor();
  return [first, second];
}

test("whoever writes to two families in two tabs finds below each name what was written for it", async ({
  kivora,
}) => {
  const [first, second] = await openTwice(kivora);
  await choose(first, KWAME);
  await text(first).fill("Dear Kwame, see you tomorrow.");
  await expectMessage(second, KWAME, "Dear Kwame, see you tomorrow.");
  // Rosa's words are typed while Kwame is still the recipient here. The change of recipient has to
  // take them along, and the first tab has to keep Kwame with his own words.
  await text(second).fill("Dear Rosa, Felix has lice.");
  await chooseInstead(second, ROSA);
  await expectMessage(second, ROSA, "Dear Rosa, Felix has lice.");
  await expectMessage(first, KWAME, "Dear Kwame, see you tomorrow.");

  await first.getByTestId(":msg-send-message").click();
  await first.getByTestId(":msg-bubble").getByText("Dear Kwame, see you tomorrow.").waitFor();
  await expectMessage(second, ROSA, "Dear Rosa, Felix has lice.");
  // With the second tab gone, Rosa's message can come only from what was kept outside of it. The
  // focus event is sent by hand, as the first page may not get one from the browser here.
  await second.close();
  await first.evaluate(() => window.dispatchEvent(new Event("focus")));
  await first.getByTestId(":draft-conversation-list-item-conversation").click();
  await expectMessage(first, ROSA, "Dear Rosa, Felix has lice.");
});

test("a new message that is begun in one tab can be finished and sent in another one", async ({ kivora }) => {
  const [first, second] = await openTwice(kivora);
  await choose(first, KWAME);
  await text(first).fill("The garden is open,");
  await expectMessage(second, KWAME, "The garden is open,");
  await text(second).fill("The garden is open, Kwame.");
  await expectMessage(first, KWAME, "The garden is open, Kwame.");
  await second.getByTestId(":msg-send-message").click();
  // The tab that didn't send keeps the recipient but loses the words, so they can't be sent a
  // second time from there.
  await expectMessage(first, KWAME, "");
});

test("a message stays for whom it is while one tab schedules it and the other one writes to somebody else", async ({
  kivora,
}) => {
  const [first, second] = await openTwice(kivora);
  await choose(second, KWAME);
  await text(second).fill("Amara fell, but she is fine.");
  await expectMessage(first, KWAME, "Amara fell, but she is fine.");
  await first.getByTestId(":msg-schedule-message").click();
  await first.getByRole("dialog").waitFor();
  // The dialog in the first tab is still open during this change. After Escape the message must be
  // the one that was about to be scheduled, not the one for Rosa.
  await text(second).fill("Felix has lice.");
  await chooseInstead(second, ROSA);
  await first.keyboard.press("Escape");
  await expectMessage(first, KWAME, "Amara fell, but she is fine.");
});
