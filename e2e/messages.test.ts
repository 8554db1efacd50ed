/*
 * Drives the messages pages in a browser, often with two people side by side, and checks that what
 * one does reaches the other. The helpers at the top open a page as somebody, find rows and
 * bubbles by their text, and write or schedule a message; the tests build on them. Many steps go
 * past the page, by the service or the database, to stand for another device, a change of rights
 * or a refusal by the server. Checks that something is absent mostly come after a wait for
 * something that appears with it, since a count of zero also holds on a page that is still
 * loading.
 */
import type { BrowserContextOptions, Page } from "playwright-core";
import { DEMO_CONVERSATIONS } from "../service/messaging/demo";
import { addMessage, removeMessage } from "../service/messaging/messages";
import { Viewer } from "../service/messaging/viewer";
import { DEMO } from "../service/people/demo";
import { changePersonSettings } from "../service/people/person_settings";
import { endSessionsOf } from "../service/sessions";
import { expectAccessible } from "./accessibility";
import { expect, PHONE, test, type Kivora } from "./begun_work";
import { draw, pressDone } from "./post_page";
import { deviceOf, findAccount, signIn, waitForSignInPage } from "./sign_in";

/**
 * The viewport comes after the spread, so it replaces the one of PHONE. The test of the long text
 * measures against these two numbers.
 */
const SMALL_PHONE = { ...PHONE, viewport: { width: 375, height: 667 } };

/** The messages stand beside the console, at addresses of their own. */
const openAs = (kivora: Kivora, name: string, path: string, options?: BrowserContextOptions) =>
  kivora.open(path, { ...options, ...deviceOf(kivora, name) });

/**
 * The text may stand anywhere in the row, in the names or in the last message. So "the pond" finds
 * a conversation by its words, and a name can match several rows, which is why some callers add
 * first() or last().
 */
const row = (page: Page, name: string) =>
  page.getByTestId(":conversation-list-item").filter({ hasText: name });
/**
 * The locator is looked up anew at each use. One kept in a variable follows its bubble through an
 * edit as long as the new words still contain the text, and loses it otherwise.
 */
const bubble = (page: Page, text: string) =>
  page.getByTestId(":msg-bubble-container").filter({ hasText: text });

/**
 * Works only while the page has a single text field and a single send button. With an edit open
 * inside a bubble as well, both lookups would be ambiguous and fail, so such edits are filled
 * through the bubble.
 */
async function write(page: Page, text: string): Promise<void> {
  await page.getByTestId(":msg-input-text").fill(text);
  await page.getByTestId(":msg-send-message").click();
}

/**
 * Schedules what already stands in the composer. The 15th of the next month lies at least 15 days
 * ahead even on the 31st, so the chosen time is in the future on whatever day the test runs.
 */
async function scheduleForNextMonth(page: Page): Promise<void> {
  await page.getByTestId(":msg-schedule-message").click();
  await page.getByTestId(":msg-schedule-modal-date").click();
  await page.getByRole("button", { name: "View Next Month" }).click();
  // The exact match keeps out cells in which 15 is only a part of the text.
  await page.getByRole("cell").getByText("15", { exact: true }).click();
  await page.getByTestId(":msg-schedule-modal-time").fill("10:00 AM");
  await page.getByTestId(":msg-schedule-modal-time").press("Tab");
  await page.getByTestId(":msg-schedule-modal-schedule-message").click();
}

/** The teacher leaves her classes, or comes back. */
const leave = ({ service }: Kivora, leave_date: number | null) =>
  service.db.run("UPDATE class_member SET leave_date = @leave_date WHERE person_id = @person_id", {
    person_id: DEMO.teacher,
    leave_date,
  });

test("a teacher and a parent write to each other, and what is changed or taken back follows", async ({
  kivora,
}) => {
  const teacher = await openAs(kivora, "teacher", "/c");
  await row(teacher, "Rosa Marchetti").click();
  const family = await openAs(kivora, "family", "/c", SMALL_PHONE);
  await row(family, "Priya Raghunathan").first().click();
  // The texts of dates come later than the messages.
  await family
    .getByTestId(":msg-bubble-timestamp")
    .last()
    .getByText(/ at \d/)
    .waitFor();

  // The bubble is then looked for by the second line, so the wait also shows that the words after
  // the line break have arrived.
  await write(family, "Felix has a cold.\nHe stays at home.");
  await bubble(teacher, "He stays at home.").waitFor();
  // The teacher has this conversation open, so the arrival there is enough for it to count as
  // seen.
  await family.getByText("Seen by 1 person").last().waitFor();
  await expectAccessible(teacher);
  await expectAccessible(family);

  // The address has no scheme, and the bubble must still make a link of it.
  await write(teacher, "Get well soon, Felix! See kivora.org/tea");
  const answer = bubble(teacher, "Get well soon");
  await answer.getByTestId(":msg-bubble").getByRole("link", { name: "kivora.org/tea" }).waitFor();
  await bubble(family, "Get well soon").waitFor();
  await answer.getByTestId(":msg-bubble-options").click();
  await teacher.getByTestId(":msg-edit-message").click();
  await teacher.getByTestId(":msg-confirm-edit-btn").click();
  // The field is sought inside the bubble, because this edit takes place there. "Get well soon" is
  // in the old and the new words, so `answer` still finds the bubble afterwards.
  await answer.getByTestId(":msg-input-text").fill("Get well soon, dear Felix!");
  await answer.getByTestId(":msg-send-message").click();
  // The first version read "soon, Felix", without "dear", so only the edited text can end this
  // wait.
  await bubble(family, "dear Felix").waitFor();

  await bubble(teacher, "dear Felix").getByTestId(":msg-bubble-options").click();
  await teacher.getByTestId(":msg-remove-message").click();
  await teacher.getByTestId(":msg-remove-confirm").click();
  await family.getByText("Message removed by Priya Raghunathan").waitFor();

  // Both go on while the parent's line is cut.
  await family.context().setOffline(true);
  // With the line cut this message can't leave the page yet. It goes out once the line is back,
  // without another click.
  await write(family, "He sleeps now.");
  await write(teacher, "There is no school on Friday.");
  // "Sent" shows that the server took the message while the parent was offline. The parent's page
  // must therefore catch up on it after the line returns.
  await bubble(teacher, "no school").getByText("Sent").waitFor();
  await family.context().setOffline(false);
  await bubble(family, "no school").waitFor();
  // The live region is for screen readers. Its text has to be in the document but needn't be
  // visible, which waitFor would ask for by default.
  await family.locator("[aria-live=polite]").getByText("There is no school").waitFor({ state: "attached" });
  await bubble(teacher, "He sleeps now.").waitFor();
  // The copy that waited on the page and the one the server has confirmed must become one bubble,
  // not two.
  await expect.poll(() => bubble(family, "He sleeps now.").count()).toBe(1);

  // She changes her mind on her phone, while new words for the same message stand here.
  await bubble(teacher, "no school").getByTestId(":msg-bubble-options").click();
  await teacher.getByTestId(":msg-edit-message").click();
  // These words are not sent, so the stored message still says Friday and the query below finds it
  // by that.
  await teacher.getByTestId(":msg-input-text").fill("There is no school on Monday.");
  const { db } = kivora.service;
  const [id = ""] = db.column<string>(
    "SELECT message_id FROM message WHERE content LIKE '%no school on Friday%'",
  );
  // Removes the message through the service with the teacher's own rights, as her phone would, and
  // the open page learns of it from outside.
  removeMessage(new Viewer(kivora.service, DEMO.teacher), id);
  // One removed message is from the step with the confirm button further up, the other is this
  // one.
  await expect.poll(() => teacher.getByTestId(":msg-removed-message").count()).toBe(2);
  await expect
    .poll(() => teacher.getByTestId(":msg-input-text").inputValue())
    .toBe("There is no school on Monday.");
});

// Three rounds with different edits: words that differ by no more than a space, a drawing added to
// unchanged words, and a drawing that belonged to the message and was changed. The first leaves
// nothing in the composer, the others keep the drawing.
test("of an edit whose message is removed elsewhere only what is new waits in the composer", async ({
  kivora,
}) => {
  const { service } = kivora;
  const { direct: conversationId } = DEMO_CONVERSATIONS;
  const teacher = new Viewer(service, DEMO.teacher);
  const page = await openAs(kivora, "teacher", `/c/${conversationId}`);
  const text = page.getByTestId(":msg-input-text");
  const post = page.getByTestId(":message-attachment-bar").locator("img");
  const removed = page.getByTestId(":msg-removed-message");
  /** Opens the edit of a new message. Answers what removes it. */
  const edit = async (content: string, itemId?: string) => {
    const message = { conversationId, authorId: DEMO.teacher, content, itemId };
    // The message is added by the service and shows up on the open page by itself. The caller gets
    // a function back, so that each round chooses the moment of the removal.
    const { message_id } = addMessage(service, message);
    await bubble(page, content).getByTestId(":msg-bubble-options").click();
    await page.getByTestId(":msg-edit-message").click();
    return () => removeMessage(teacher, message_id);
  };
  await text.waitFor();
  // The conversation may hold removed messages from the start, so the rounds expect this number
  // plus 1, 2 and 3.
  const count = await removed.count();

  const removePlan = await edit("The plan for May");
  await page.getByTestId(":msg-confirm-edit-btn").click();
  await expect.poll(() => text.inputValue()).toBe("The plan for May");
  await text.fill("The plan for June");
  // After the detour over June the text equals the original but for the space at its end. That
  // must not count as something new once the message is gone.
  await text.fill("The plan for May ");
  await page.reload();
  // The edit outlives the reload. So the empty field further down is the effect of the removal,
  // not of a lost draft.
  await expect.poll(() => text.inputValue()).toBe("The plan for May ");
  removePlan();
  await expect.poll(() => removed.count()).toBe(count + 1);
  // The usual placeholder tells that the edit is over. Only then can the field be read once,
  // without polling.
  await page.getByPlaceholder("Send a message to").waitFor();
  expect(await text.inputValue()).toBe("");

  // Another tab hears first that the message has gone for which a drawing is made.
  const removeDrawing = await edit("The plan as a drawing");
  // A page of the same context shares cookies and storage with the first one, as a second tab
  // does.
  const other = await page.context().newPage();
  await other.goto(page.url());
  await bubble(other, "The plan as a drawing").waitFor();
  await page.bringToFront();
  await expect.poll(() => text.inputValue()).toBe("The plan as a drawing");
  await page.getByTestId(":add-messaging-attachment").click();
  await page.getByTestId(":choose-type-canvas").click();
  await draw(page);
  removeDrawing();
  // The first page shows the drawing now, so the other tab is used to tell that the removal has
  // reached this browser before Done is pressed.
  await expect.poll(() => other.getByTestId(":msg-removed-message").count()).toBe(count + 2);
  await other.close();
  await pressDone(page);
  await post.waitFor();
  await page.getByTestId(":msg-send-message").click();
  // The drawing leaves the attachment bar once it is sent, which frees the bar for the next round.
  await post.waitFor({ state: "detached" });

  // The post itself may have been changed, too.
  const itemId = () =>
    service.db.column<string>("SELECT item_id FROM message ORDER BY number DESC LIMIT 1")[0];
  // The bar can be empty before the server has stored the message. Until then the newest row is
  // the removed one, which was added without a post, so the poll goes on.
  await expect.poll(itemId).toBeTruthy();
  // The new message carries the post that was just sent, so this edit starts with a drawing
  // already in the bar.
  const removeChanged = await edit("The drawing of the plan", itemId());
  await post.click();
  await draw(page, 500, 350);
  removeChanged();
  await pressDone(page);
  await expect.poll(() => removed.count()).toBe(count + 3);
  await post.waitFor();
  // The words were not touched, yet they stay, because the changed post keeps the whole edit worth
  // keeping.
  expect(await text.inputValue()).toBe("The drawing of the plan");
});

test("words wait for their conversation, over a change of it, a reload and a lost line, and an archived one calls nobody back", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", "/c");
  const text = page.getByTestId(":msg-input-text");
  await row(page, "Rosa Marchetti").click();
  await text.fill("Dear Rosa,");
  await row(page, "Jonas Lindqvist").click();
  // The name in the placeholder makes the step wait for Jonas's conversation. With the bare field,
  // the words could land in Rosa's while the page still changes over.
  await page.getByPlaceholder("Send a message to Jonas Lindqvist...").fill("Dear Jonas,");
  await row(page, "Rosa Marchetti").click();
  await page.getByPlaceholder("Send a message to Rosa Marchetti...").waitFor();
  await expect.poll(() => text.inputValue()).toBe("Dear Rosa,");
  // After the reload nothing is left in the page's memory, so the words must have been stored.
  await page.reload();
  await expect.poll(() => text.inputValue()).toBe("Dear Rosa,");

  // Schedules the draft "Dear Rosa," that is still in the field. The field must be empty
  // afterwards, and the message is cancelled again before the same words are sent below.
  await scheduleForNextMonth(page);
  await page.getByTestId(":view-scheduled-message-btn").click();
  await expect.poll(() => text.inputValue()).toBe("");
  await page.getByTestId(":msg-cancel-scheduled-msg").click();
  await page.getByTestId(":msg-cancel-scheduled-msg-confirm").click();
  await page.getByTestId(":view-scheduled-message-btn").waitFor({ state: "detached" });

  await text.fill("Dear Rosa,");
  await page.context().setOffline(true);
  await page.getByTestId(":msg-send-message").click();
  await page.getByTestId(":retry-pending-state-btn").waitFor();
  // Nobody presses the retry button: the message has to go out by itself when the line is back,
  // and once only.
  await page.context().setOffline(false);
  await bubble(page, "Dear Rosa,").getByText("Sent").waitFor();
  await expect.poll(() => bubble(page, "Dear Rosa,").count()).toBe(1);

  // Whoever archives a conversation and goes on to another one stays there.
  let answer = () => {};
  // The function given to a promise runs at once, so `answer` is already the one that resolves it
  // when the route below is set up. Calling it lets the held request go.
  const isAnswered = new Promise<void>((done) => (answer = done));
  await page.route("**/kv2_gql", async (route) => {
    // Only the request that archives is held back. The others pass at once, so the next
    // conversation can open while the archiving is still under way.
    if (route.request().postData()?.includes("updateConversationReplies")) await isAnswered;
    await route.continue();
  });
  await row(page, "News from Room 12").click();
  await page.getByTestId(":msg_open_convo_info_drawer").click();
  await page.getByTestId(":message-archive-button").click();
  await page.getByTestId(":message-archive-confirm").click();
  await page.keyboard.press("Escape");
  await row(page, "Spring fair helpers").click();
  // Taken before the held request is let go. The row's disappearance and the toast then show that
  // the late answer was dealt with, and the address must be the same.
  const address = page.url();
  answer();
  await row(page, "News from Room 12").waitFor({ state: "detached" });
  await page.getByTestId(":msg-hide-toast").waitFor();
  expect(page.url()).toBe(address);
});

test("a parent answers with a drawing, and finds the words again after a change of mind", async ({
  kivora,
}) => {
  const family = await openAs(kivora, "family", "/c", SMALL_PHONE);
  await row(family, "Priya Raghunathan").first().click();
  const text = family.getByTestId(":msg-input-text");
  // However long a text grows, and however large its letters are, its buttons stay in sight.
  await text.fill("Our garden\n".repeat(40));
  // Ends with 1, so that the rest of the test runs at the normal size.
  for (const zoom of [1.5, 1]) {
    await family.evaluate(
      (settings) => {
        // This runs inside the page, where the test's variables don't exist; the zoom is therefore
        // handed over as an argument. The call stands for the message the phone app would send.
        nativeBridgeMessageHandler.broadcast("updateAccessibilitySettings", settings);
      },
      { zoom },
    );
    const { x, y, width, height } = (await family.getByTestId(":msg-send-message").boundingBox())!;
    // The right edge of the button must lie within 375 pixels and its lower edge within 667, even
    // with 40 lines in the field.
    expect(x + width).toBeLessThan(SMALL_PHONE.viewport.width);
    expect(y + height).toBeLessThan(SMALL_PHONE.viewport.height);
  }
  await text.fill("This is our garden.");
  await family.getByTestId(":add-messaging-attachment").click();
  await family.getByTestId(":choose-type-canvas").waitFor();
  // Leaves the choice of attachments without taking one. Opening it must not cost the words
  // already written.
  await family.getByRole("button", { name: "Exit" }).click();
  await expect.poll(() => text.inputValue()).toBe("This is our garden.");

  await family.getByTestId(":add-messaging-attachment").click();
  await family.getByTestId(":choose-type-canvas").click();
  await draw(family, 80, 250);
  await pressDone(family);
  await family.getByTestId(":message-attachment-thumbnail").locator("img").waitFor();
  await family.getByTestId(":msg-send-message").click();
  await bubble(family, "our garden").getByText("Sent").waitFor();
  await family.goBack();
  // Back on the list, the row is found by the words of the new message, which it shows as the last
  // one.
  await row(family, "our garden").waitFor();

  const teacher = await openAs(kivora, "teacher", "/c", { locale: "es" });
  await row(teacher, "our garden").click();
  const answer = bubble(teacher, "our garden");
  await answer.locator("img").last().waitFor();
  await answer.getByRole("button", { name: "Translate with Google" }).click();
  // The translation used here puts the target language in brackets before the unchanged text. It
  // is "es" because the page was opened with that locale.
  await answer.getByText("[es] This is our garden.").waitFor();
  expect(await answer.getByText("View Original").count()).toBe(1);

  // What somebody blocked has written stays hidden, and so does what one could do with its words.
  await row(teacher, "Playground").click();
  const hidden = bubble(teacher, "User Blocked");
  // The bubble reads "User Blocked" at first and "Look at this" once it is shown. Joining both
  // lets one locator serve before and after the change.
  const translate = hidden.or(bubble(teacher, "Look at this")).getByTestId(":msg-bubble-translate");
  await hidden.waitFor();
  expect(await translate.count()).toBe(0);
  await hidden.getByTestId(":msg-bubble-options").click();
  await teacher.getByTestId(":msg-toggle-message-visibility").click();
  await translate.waitFor();
});

test("a scheduled message that can't be sent comes back to its author, and a refused one can be changed", async ({
  kivora,
}) => {
  const { db, now } = kivora.service;
  // The row is written as the server would leave it after a failed attempt: its time is past and
  // the refusal is set. The page finds it on opening.
  db.put("scheduled_message", {
    scheduled_message_id: "smsg.late",
    conversation_id: DEMO_CONVERSATIONS.teachers,
    author_id: DEMO.teacher,
    content: "The fair begins at 3.",
    scheduled_time: now() - 60,
    refusal: "ARCHIVED",
  });
  const page = await openAs(kivora, "teacher", "/c");
  await page.getByText("The fair begins at 3.").waitFor();
  await expectAccessible(page);
  await page.getByTestId(":msg-lost-words-write").click();
  await expect.poll(() => page.getByTestId(":msg-input-text").inputValue()).toBe("The fair begins at 3.");
  // Taking the words over into the composer also deletes the row. It is checked once, without
  // polling, so it must be gone by the time the words are in the field.
  expect(db.has("SELECT 1 FROM scheduled_message WHERE scheduled_message_id = 'smsg.late'")).toBe(false);

  await row(page, "Rosa Marchetti").click();
  // These words make the page ask back. The edit button opens them for change inside the bubble;
  // the cancel button, used in the second half, puts them back in the composer.
  await write(page, "Dear Rosa, you are not stupid");
  await page.getByTestId(":alert-edit-button").click();
  const edited = page.getByTestId(":msg-bubble-container").getByTestId(":msg-input-text");
  await expect.poll(() => edited.inputValue()).toContain("Dear Rosa");
  await edited.fill("Dear Rosa, thank you");
  await page.getByTestId(":msg-bubble-container").getByTestId(":msg-send-message").click();
  await bubble(page, "Dear Rosa, thank you").getByText("Sent").waitFor();

  await write(page, "You are not stupid at all");
  await page.getByTestId(":cancel-alert-btn").click();
  await expect.poll(() => page.getByTestId(":msg-input-text").inputValue()).toBe("You are not stupid at all");
  // The first message no longer contains "not stupid", so any match would be the cancelled one
  // left behind.
  expect(await bubble(page, "not stupid").count()).toBe(0);
});

test("a parent to whom a teacher can't answer any more finds the next one, and the words that didn't arrive", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "family", `/c/${DEMO_CONVERSATIONS.direct}`, SMALL_PHONE);
  await page.route("**/kv2_gql", (route) => {
    // The teacher leaves after the page has let the message go and before the server gets it. The
    // page could not know in advance, so the refusal comes from the server.
    if (route.request().postData()?.includes("sendMessage")) leave(kivora, 2);
    return route.continue();
  });
  await write(page, "Felix is ill today.");
  await page.getByTestId(":cancel-alert-btn").tap();
  await page.getByTestId(":msg-kept-words").getByText("Felix is ill today.").waitFor();
  await expectAccessible(page);
  await page.getByRole("button", { name: "Write to Another Teacher" }).tap();
  await page.getByRole("checkbox", { name: "Jonas Lindqvist" }).waitFor();
  // Jonas in the list shows that it has loaded, so the missing name of the teacher who left is a
  // real result.
  expect(await page.getByRole("checkbox", { name: "Priya Raghunathan" }).count()).toBe(0);
  const teacher = await openAs(kivora, "teacher", `/c/${DEMO_CONVERSATIONS.direct}`);
  // The apostrophe is the curved one, as on the page; a straight one would not match.
  await teacher.getByText("You and Rosa Marchetti can’t write to each other any more.").waitFor();
  expect(await teacher.getByRole("button", { name: "Write to Another Teacher" }).count()).toBe(0);
  leave(kivora, null);
  await page.goBack();
  // With the teacher back the conversation can be written in again, and the kept words return to
  // its field.
  await expect.poll(() => page.getByTestId(":msg-input-text").inputValue()).toBe("Felix is ill today.");
});

test("what somebody was writing waits for them when their sign-in ends, and for nobody else", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", "/c");
  const text = page.getByTestId(":msg-input-text");
  // Each call loads the page afresh and waits for a bubble, so what the field then holds comes
  // from storage.
  const open = async () => {
    await page.goto(`/c/${DEMO_CONVERSATIONS.direct}`);
    await page.getByTestId(":msg-bubble").first().waitFor();
  };
  await open();
  await text.fill("Dear Rosa, Felix");
  // The dialog is left open on purpose, to see that it does not outlive the sign-in.
  await page.getByTestId(":msg-schedule-message").click();
  // As with a new password: the open page says so, as nothing would arrive there any more.
  endSessionsOf(kivora.service, DEMO.teacher);
  await page.getByTestId(":logout-alert-btn").waitFor();
  // The next person at the device reads nothing behind that.
  expect(await page.getByTestId(":msg-bubble").first().isVisible()).toBe(false);
  await page.getByTestId(":logout-alert-btn").click();
  await waitForSignInPage(page);
  expect(await page.getByTestId(":msg-schedule-modal-date").count()).toBe(0);
  // Another person signs in on the same page, with the same browser storage. Drafts must therefore
  // be kept per person and not per device alone.
  await signIn(page, findAccount(kivora, "family@kivora.test"));
  await open();
  await expect.poll(() => text.inputValue()).toBe("");
  await signIn(page, findAccount(kivora, "teacher@kivora.test"));
  await open();
  await expect.poll(() => text.inputValue()).toBe("Dear Rosa, Felix");

  // Meanwhile nobody may write there any more.
  const { db } = kivora.service;
  // A conversation counts as archived here when replies are off. The draft is then shown as kept
  // words instead of in the field.
  const archive = (isArchived: boolean) =>
    db.change("conversation", { conversation_id: DEMO_CONVERSATIONS.direct, replies_enabled: !isArchived });
  archive(true);
  await open();
  await page.getByTestId(":msg-kept-words").getByText("Dear Rosa, Felix").waitFor();
  archive(false);
});

// The last check asks for the name of the list's button to be cut: 100 to 200 characters after the
// greeting, then an ellipsis.
test("whoever has no messages yet is greeted", async ({ kivora }) => {
  const page = await openAs(kivora, "newteacher", "/c");
  await page.getByTestId(":msg-bubble").getByText("Welcome to Messages").waitFor();
  await page.getByText("All your messages will appear here").waitFor();
  // Those who hear the list needn't hear the whole message.
  await page.getByRole("button", { name: /^Welcome to Messages! .{100,200}…$/ }).waitFor();
});

test("the list follows whoever writes to the open conversation, but not others, nor when somebody has scrolled on", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", "/c");
  const list = page.locator("[data-virtuoso-scroller]");
  const place = () => list.evaluate(({ scrollTop }) => scrollTop);
  const scrollTo = (top: number) => list.evaluate((element, pixels) => element.scrollTo(0, pixels), top);
  // From "noor" come both the conversation `conv.with-noor` and the author `person.noor`. With a
  // third argument somebody else writes there, such as the teacher from another device.
  const hear = (name: string, content: string, authorId = `person.${name}`) =>
    addMessage(kivora.service, { conversationId: `conv.with-${name}`, authorId, content });
  await row(page, "Rosa Marchetti").waitFor();
  await scrollTo(700);
  await row(page, "Noor van der Velde").click();
  // Read after the click, because clicking may itself scroll the row into view.
  let lower = await place();
  hear("noor", "I have a question.");
  await bubble(page, "I have a question.").waitFor();
  expect(await place()).toBe(lower);

  // On a slow line it arrives when its author points at the list again.
  await row(page, "Mateo Herrera").last().click();
  lower = await place();
  hear("mateo", "See you tomorrow!", DEMO.teacher);
  await bubble(page, "See you tomorrow!").waitFor();
  expect(await place()).toBe(lower);

  await row(page, "Isaac").click();
  await write(page, "Well done, Isaac!");
  // Writing on this page moves the conversation to the top and the list goes with it. The
  // scrolling may take a moment, hence the poll.
  await expect.poll(place).toBe(0);
  hear("hana", "Good morning!");
  await page.getByRole("button", { name: / 1 unread message Hana Sato: Good morning!$/ }).waitFor();

  await scrollTo(700);
  await row(page, "Dylan").click();
  await scrollTo(1800);
  // The browser stops at the end of a shorter list, so the place actually reached is compared, not
  // 1800.
  const end = await place();
  await write(page, "Well done, Dylan!");
  await bubble(page, "Well done, Dylan!").getByText("Sent").waitFor();
  expect(await place()).toBe(end);
});

test("on a phone Back closes what is open, one thing after the other", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", "/c", SMALL_PHONE);
  await row(page, "Spring fair helpers").click();
  await page.getByTestId(":msg_open_convo_info_drawer").click();
  await page.getByTestId(":msg-person-recipient-menu-btn").first().click();
  await page.getByTestId(":msg-remove-audience-btn").waitFor();
  await page.goBack();
  // "hidden" is also met by a menu that stays in the document unseen; the dialog and the drawer
  // below must be removed from it.
  await page.getByTestId(":msg-remove-audience-btn").waitFor({ state: "hidden" });
  await page.getByTestId(":edit-conversation-type").click();
  const dialog = page.getByTestId(":change-conversation-type-btn");
  await dialog.waitFor();
  await page.goBack();
  await dialog.waitFor({ state: "detached" });
  const drawer = page.getByLabel("Close Conversation Info");
  // One Back has closed the dialog alone. The drawer under it must still be there for the next
  // one.
  await expect.poll(() => drawer.isVisible()).toBe(true);
  await page.goBack();
  await drawer.waitFor({ state: "detached" });
  await page.getByTestId(":msg-input-text").waitFor();
  await page.goBack();
  await row(page, "Rosa Marchetti").waitFor();
  expect(new URL(page.url()).pathname).toMatch(/^\/c\/?$/);

  // Whoever takes out the third of three hears that this is for good.
  await row(page, "Muy bien").click();
  await page.getByTestId(":msg_open_convo_info_drawer").click();
  await page.getByTestId(":msg-person-recipient-menu-btn").first().click();
  await page.getByTestId(":msg-remove-audience-btn").click();
  await page.getByText("nobody can be added to this conversation any more").waitFor();
});

test("a parent adds people to their conversation, but no classes, and silences nobody", async ({
  kivora,
}) => {
  kivora.service.db.run("UPDATE conversation_person SET is_owner = 1 WHERE person_id = @family", DEMO);
  const page = await openAs(kivora, "family", "/c", SMALL_PHONE);
  await row(page, "Class photo").click();
  await page.getByTestId(":msg_open_convo_info_drawer").click();
  await page.getByTestId(":msg-type-header").waitFor();
  expect(await page.getByTestId(":edit-conversation-type").count()).toBe(0);
  await page.getByTestId(":msg-person-recipient-menu-btn").first().click();
  const block = page.getByText("Block Priya Raghunathan");
  await block.waitFor();
  // The entry for blocking shows that the menu is open, so the missing entry for removal counts.
  expect(await page.getByTestId(":msg-remove-audience-btn").count()).toBe(0);
  await page.goBack();
  await block.waitFor({ state: "hidden" });

  await page.getByTestId(":add-conversation-recipients-btn").click();
  await page.getByTestId(":msg-recipient-input").waitFor();
  expect(await page.getByRole("button", { name: "Add Classes" }).count()).toBe(0);
});

test("an announcement goes out to a class, and a parent answers in private", async ({ kivora }) => {
  const teacher = await openAs(kivora, "teacher", "/c");
  await teacher.getByTestId(":msg-new-message-button").click();
  await teacher.getByTestId(":msg-new-announcement-button").click();
  await teacher.getByTestId(":show-directory-button").click();
  await teacher.getByTestId(":select-audience-family").check();
  await teacher.getByText("Room 12").last().click();
  await teacher.getByTestId(":class-select-button").click();
  await teacher.getByTestId(":msg-confirm-suggested-recipients-btn").click();
  await write(teacher, "Tomorrow we visit the pond.");
  await bubble(teacher, "the pond").waitFor();

  const family = await openAs(kivora, "family", "/c");
  await row(family, "the pond").click();
  await bubble(family, "the pond").getByTestId(":private-reply-button").click();
  // The link to the announcement must be in place before writing, as the answer is to carry it.
  await family.getByTestId(":linked-conversation-container").last().waitFor();
  await write(family, "May I come along?");
  await row(teacher, "May I come along?").click();
  const answer = bubble(teacher, "May I come along?");
  await answer.getByText("Tomorrow we visit the pond.").waitFor();

  // Empties the words as well as marking the message removed. The database tells no open page of
  // this, so the teacher's page is reloaded.
  kivora.service.db.run(
    "UPDATE message SET content = '', is_removed = 1 WHERE content = 'Tomorrow we visit the pond.'",
  );
  await teacher.reload();
  await answer.getByText("Originally sent in an announcement").waitFor();
  await answer.getByText("Message removed").waitFor();
});

test("an administrator reads the messages of a class, and nobody notices", async ({ kivora }) => {
  const today = new Date().toISOString().slice(0, 10);
  // 20 times 86,400,000 milliseconds are 20 days. The first ten characters of the ISO form are
  // year, month and day in UTC, the form the address takes.
  const start = new Date(Date.now() - 20 * 86_400_000).toISOString().slice(0, 10);
  const path = `/v/audit/class/class.room-12?start_date=${start}&end_date=${today}`;
  const page = await openAs(kivora, "schooladmin", path);
  await page.getByText("You are viewing Messages for Room 12").waitFor();
  await page.getByTestId(":msg-bubble").first().waitFor();
  expect(await page.getByTestId(":msg-input-text").count()).toBe(0);
  await expectAccessible(page);
  const teacher = await openAs(kivora, "teacher", path);
  await teacher.waitForURL((url) => !url.pathname.startsWith("/v/audit"));
});

test("parents who still can write to each other read that their teacher has left, until she is back", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  // With no active day the teacher is out of office at any hour, so the banner doesn't depend on
  // when the test runs.
  const office_hours = { start_time: "00:00", end_time: "24:00", timezone: "UTC", active_days: [] };
  changePersonSettings(db, DEMO.teacher, { office_hours });
  const page = await openAs(kivora, "family", "/c", { viewport: { width: 911, height: 433 } });
  await row(page, "Bake sale").click();
  const notice = page.getByText("This conversation doesn’t reach your teachers any more.");
  const isOff = page.getByTestId(":office-hours-recipient-banner");
  await isOff.waitFor();
  expect(await notice.count()).toBe(0);
  leave(kivora, 2);
  await write(page, "Felix is ill today.");
  await notice.waitFor();
  // The notice takes the banner's place: office hours mean nothing for a teacher who is no longer
  // reached.
  expect(await isOff.count()).toBe(0);
  changePersonSettings(db, DEMO.teacher, { office_hours: undefined });
  await expectAccessible(page);
  // She reads on, and looks for no teacher.
  const teacher = await openAs(kivora, "teacher", new URL(page.url()).pathname);
  await teacher.getByText("Replies are turned off for this conversation.").waitFor();
  // Above the phone app's keyboard all of the field stays in sight.
  const phone = await openAs(kivora, "family", new URL(page.url()).pathname, {
    ...PHONE,
    viewport: { width: 320, height: 568 },
  });
  await phone.getByText("This conversation doesn’t reach your teachers any more.").waitFor();
  await phone.evaluate(() => {
    const keyboard = { type: "keyboardHeightChanged", keyboardHeight: 260, keyboardAnimationDuration: 0 };
    nativeBridgeMessageHandler.broadcast("keyboard", keyboard);
  });
  await expect
    .poll(async () => {
      const { y, height } = (await phone.getByTestId(":msg-send-message").boundingBox())!;
      // The keyboard covers the lower 260 of 568 pixels, so the lower edge of the button must lie
      // above 308.
      return y + height;
    })
    .toBeLessThan(568 - 260);
  // By keys it stands right before the field.
  await page.keyboard.press("Shift+Tab");
  await page.keyboard.press("Enter");
  await page.getByRole("checkbox", { name: "Jonas Lindqvist" }).waitFor();
  leave(kivora, null);
  await row(page, "Bake sale").click();
  await notice.waitFor({ state: "detached" });
  await page.getByTestId(":msg-input-text").waitFor();
});

test("whoever has scheduled the first message of a conversation can write on in it", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", "/c/conv.draft");
  const recipients = page.getByTestId(":msg-recipient-input");
  for (const name of ["Rosa Marchetti", "Jonas Lindqvist"]) {
    await recipients.fill(name);
    await page.getByRole("option", { name }).first().click();
  }
  await recipients.press("Escape");
  await page.getByTestId(":msg-input-text").fill("The fair is next week.");
  await scheduleForNextMonth(page);
  await page.getByTestId(":view-scheduled-message-btn").waitFor();
  // The field has the focus again after scheduling, so the author can type on without a click.
  await page.locator("textarea:focus").waitFor();
});
