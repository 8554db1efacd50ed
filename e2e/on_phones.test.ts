/*
 * Measures pages in small or low windows, where something may stick out, lie under something else
 * or be out of reach. Most tests open a page in a given size, bring about the tight case by
 * scrolling, typing or turning, and compare edges of elements in pixels or ask whether an element
 * is whole in sight. Others follow the Back button, fast presses and a browser that translates the
 * page. Layout settles a little after a change, so such checks are mostly polled. Those without a
 * poll rest on a wait just before them.
 */
import type { Locator, Page } from "playwright-core";
import { insertActivity } from "../service/activities/activities";
import { familySignupUrl } from "../service/people/class_codes";
import { DEMO } from "../service/people/demo";
import { LAPTOP } from "./chromium";
import { tapFast } from "./fast_presses";
import { isWhole } from "./is_whole";
import { expect, PHONE, test, type Kivora } from "./kivora";
import { beginPost, draw, pass, waitForAutosave } from "./post_page";
import { comeAs, openAs } from "./sign_in";

const openPhone = (kivora: Kivora, name: string): Promise<Page> => openAs(kivora, name, "/", PHONE);

test("a child who presses everything three times still sees each step, and then the post", async ({
  kivora,
}) => {
  // With null, Playwright doesn't ask for reduced motion, so the steps move in as they would for a
  // child, and fast presses can fall into the movement.
  const page = await openAs(kivora, "student", "/", { ...PHONE, reducedMotion: null });
  const tapThrice = async () => {
    const check = page.getByRole("button", { name: "Save and go to next page" });
    // Measured once, then pressed by position. The second and third tap hit whatever lies there by
    // then, as a finger would. A button at x = 300 that is 40 wide is tapped at 320.
    const { x, y, width, height } = (await check.boundingBox())!;
    await pass(page, 500);
    await tapFast(page, x + width / 2, y + height / 2, 3);
  };
  await beginPost(page, DEMO.readingClub, "note");
  await page.getByRole("textbox", { name: "Type a Note" }).fill("I have a cat.");
  await tapThrice();
  // Would not be seen if the surplus taps had gone through this step as well.
  await page.getByRole("button", { name: "Record" }).waitFor();
  await tapThrice();
  await page.getByRole("article").filter({ hasText: "I have a cat." }).waitFor();
  await pass(page, 300);
  // A tap too many could have opened something from the feed, so the address is looked at after a
  // short while.
  expect(page.url()).toContain("/student/feed/");
});

test("a drawing that was left behind is offered whole", async ({ kivora }) => {
  const page = await comeAs(kivora, "student", PHONE);
  await beginPost(page, DEMO.readingClub, "canvas");
  await draw(page, 60, 600);
  await waitForAutosave(page);
  page.on("dialog", (dialog) => void dialog.accept());
  await page.reload();
  const preview = page.getByRole("dialog").locator("canvas");
  // The preview may be at most 300 pixels high, so that the buttons of the offer keep their place
  // on the phone. The press on Delete then shows that one can be reached.
  await expect.poll(async () => (await preview.boundingBox())!.height).toBeLessThanOrEqual(300);
  await page.getByRole("button", { name: "Delete" }).click();
});

test("a family's page is as wide as the phone, and Back leads from an open post to the journal, and on", async ({
  kivora,
}) => {
  const page = await openPhone(kivora, "family2");
  const tab = page.getByRole("button", { name: "Notifications" });
  await tab.waitFor();
  const lowerEdge = () => tab.evaluate((button) => button.getBoundingClientRect().bottom);
  await expect.poll(lowerEdge).toBeLessThanOrEqual(844);
  // scrollWidth grows beyond the window as soon as something sticks out to the right, so exactly
  // 390 means that the page can't be pushed sideways.
  await expect.poll(() => page.evaluate(() => document.documentElement.scrollWidth)).toBe(390);

  await page.getByRole("button", { name: "Journals", exact: true }).tap();
  await page.getByText("Amara Okonkwo-Featherstone").tap();
  await page.getByRole("button", { name: "Room 12" }).tap();
  // The way through a child's journals takes one line.
  await page.getByTestId(":journal-breadcrumbs__crumb_2").getByText("Room 12").waitFor();
  const boxes = await Promise.all(
    [0, 1, 2].map((index) => page.getByTestId(`:journal-breadcrumbs__crumb_${index}`).boundingBox()),
  );
  // Equal upper edges fall together in the set, so a size of 1 means one line. A crumb that
  // wrapped would add a second value.
  expect(new Set(boxes.map((box) => box!.y)).size).toBe(1);
  expect(boxes[2]!.x + boxes[2]!.width).toBeLessThanOrEqual(390);

  await page.getByTestId(":open-item-modal").first().tap();
  const post = page.getByRole("dialog");
  await post.getByRole("button", { name: "Exit" }).waitFor();
  await page.goBack();
  await post.waitFor({ state: "detached" });
  // The first Back takes away only the post, and the address is still that of the class. The
  // second one leaves the class for the child's journals.
  expect(page.url()).toContain(DEMO.room12);
  await page.goBack();
  await page.waitForURL("**/family/journals/person.amara");
});

test("no child's name is so long that a family can't find the others", async ({ kivora }) => {
  const { service } = kivora;
  // Two hundred letters without a space, which the browser has no place to break by itself.
  service.db.run("UPDATE person SET display_name = @name WHERE person_id = 'person.dylan'", {
    name: "x".repeat(200),
  });
  const page = await kivora.open(familySignupUrl(service, DEMO.room12), PHONE);
  // The name is matched by a part of it, so three letters find the long one.
  await page.getByRole("button", { name: "xxx" }).waitFor();
  await expect.poll(() => page.evaluate(() => document.documentElement.scrollWidth)).toBe(390);
});

test("the sign-in page fits after the phone was turned, and its place for the code on the smallest one", async ({
  kivora,
}) => {
  const { width, height } = PHONE.viewport!;
  const page = await kivora.open("/#/student/login", {
    ...PHONE,
    viewport: { width: height, height: width },
  });
  await page.getByRole("button", { name: "Sign in with Google" }).waitFor();
  // Sideways the browser keeps it clear of the phone's camera. Upright it leaves room itself for the line below.
  const viewport = page.locator("meta[name=viewport]");
  expect(await viewport.getAttribute("content")).toMatch(/viewport-fit=auto$/);
  // Turned without loading the page again, so the page itself has to change the tag.
  await page.setViewportSize({ width, height });
  await expect.poll(() => viewport.getAttribute("content")).toMatch(/viewport-fit=cover$/);
  await expect.poll(() => page.evaluate(() => document.documentElement.scrollWidth)).toBe(width);

  await page.setViewportSize({ width: 320, height: 568 });
  const lowerEdge = () =>
    page
      .getByRole("button", { name: "Scan Code" })
      .evaluate((button) => button.getBoundingClientRect().bottom);
  await expect.poll(lowerEdge).toBeLessThanOrEqual(568);
});

test("a family reads the name of its own child first, and whole, and the tabs hide neither what the keys go to nor what sends a long comment", async ({
  kivora,
}) => {
  const page = await openPhone(kivora, "family");
  const post = page.getByRole("article").filter({ hasText: "First we put the bean" });
  const name = post.getByText("Felix Marchetti", { exact: true }).first();
  const other = post.getByText("Amara Okonkwo-Featherstone", { exact: true }).first();
  // The distance between the left edges: with the own child at 60 and the other at 200 it is 140.
  // Above zero, the own child comes first.
  const stepRight = async () => (await other.boundingBox())!.x - (await name.boundingBox())!.x;
  await expect.poll(stepRight).toBeGreaterThan(0);
  // A name that is cut off would have more to scroll than it shows.
  expect(await name.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0);

  const comment = page.getByRole("button", { name: "Add Comment" }).first();
  // Scrolls until the button ends at the lower edge of the window, where the tabs lie over it, and
  // then gives it the focus. The edge is read right afterwards, so the focus must already have
  // brought the button above the tabs.
  const bottom = await comment.evaluate((button) => {
    scrollBy(0, button.getBoundingClientRect().bottom - innerHeight);
    button.focus();
    return button.getBoundingClientRect().bottom;
  });
  const tabs = await page.getByRole("navigation", { name: "Tabs" }).boundingBox();
  expect(bottom).toBeLessThanOrEqual(tabs!.y);

  await comment.press("Enter");
  const field = post.getByRole("textbox");
  const send = post.getByRole("button", { name: "Post", exact: true });
  // Puts the lower edge of the Post button right on the upper edge of the tabs. Each line by which
  // the field grows would push it under them.
  await send.evaluate((button, edge) => scrollBy(0, button.getBoundingClientRect().bottom - edge), tabs!.y);
  const line = "Our bean at home is as tall as the jar. ";
  await field.fill(line.repeat(3));
  await expect.poll(() => isWhole(send)).toBe(true);
  // Sets the caret, scrolls 100 pixels up as somebody would who looks at the picture, and returns
  // where the page then stands.
  const lookUp = (caret: number) =>
    field.evaluate((input: HTMLTextAreaElement, at) => {
      input.setSelectionRange(at, at);
      scrollBy(0, -100);
      return scrollY;
    }, caret);
  // A caret beyond the text is set to its end. The three lines have 120 characters, so 999 means
  // the end.
  await lookUp(999);
  await page.keyboard.type("!");
  await expect.poll(() => isWhole(send)).toBe(true);
  // Whoever corrects a word while they look at the picture stays there, until the comment grows.
  const place = await lookUp(0);
  await page.keyboard.type("O");
  // The one letter at the beginning adds no line, so the page must not move. The two lines
  // inserted next make the field grow, and the button has to come back into sight.
  expect(await page.evaluate(() => scrollY)).toBe(place);
  await page.keyboard.insertText(line.repeat(2));
  await expect.poll(() => isWhole(send)).toBe(true);
});

test("letters grow with those that somebody has chosen for their browser, and push nothing aside", async ({
  kivora,
}) => {
  const page = await openPhone(kivora, "family");
  const words = page.getByText("First we put the bean").first();
  const size = () => words.evaluate((text) => getComputedStyle(text).fontSize);
  await expect.poll(size).toBe("16px");
  // Stands in for larger letters chosen in the browser, which change the size at the root. Text of
  // 16 pixels at the usual root size becomes 24 only if it is given relative to the root.
  await page.addStyleTag({ content: "html { font-size: 24px }" });
  await expect.poll(size).toBe("24px");
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(390);
});

test("a teacher finds all in sight, and Back closes what lies over it, one thing after the other", async ({
  kivora,
}) => {
  // json_patch merges the one setting into the others, which a plain assignment would have wiped
  // out.
  kivora.service.db.run(
    `UPDATE class SET settings = json_patch(settings, '{"blog_enabled":true}') WHERE class_id = @id`,
    { id: DEMO.room12 },
  );
  const page = await openPhone(kivora, "teacher");
  // What waits for them takes one line, and all that they may do with a post fits on the smallest phone.
  const stepDown = async () => {
    const families = await page.getByText("unapproved family member").boundingBox();
    return (await page.getByText(/\d unapproved posts/).boundingBox())!.y - families!.y;
  };
  // Both texts have the same upper edge and so stand beside each other in one line.
  await expect.poll(stepDown).toBe(0);
  await page.setViewportSize({ width: 320, height: 568 });
  await page.getByRole("button", { name: "Add Post to Blog" }).first().waitFor();
  const footer = page.getByRole("article").first().locator("footer");
  await expect.poll(() => footer.evaluate(({ scrollWidth }) => scrollWidth)).toBe(320);

  const dialogs = page.getByRole("dialog");
  await page.getByTestId(":open-item-modal").first().waitFor();
  const address = page.url();
  // Checks the address too, because Back may close a dialog but must not lead away from the page
  // under it.
  const expectOpen = async (count: number) => {
    await expect.poll(() => dialogs.count()).toBe(count);
    expect(page.url()).toBe(address);
  };
  // The phone app for Android may leave it to the page.
  const pressInApp = () =>
    page.evaluate(() => nativeBridgeMessageHandler.broadcast("androidAction", { type: "backButtonPressed" }));
  // Both ways have to do the same: the browser's own Back, and the message that the app sends to
  // the page.
  for (const goBack of [() => page.goBack(), pressInApp]) {
    await page.getByTestId(":webapp-nav-summary").tap();
    await expectOpen(1);
    await goBack();
    await expectOpen(0);
  }

  await page.getByTestId(":open-item-modal").first().tap();
  await dialogs.getByRole("button", { name: "More options" }).tap();
  // The menu lies over the open post. Each Back takes one of them, the upper one first.
  await expectOpen(2);
  await page.goBack();
  await expectOpen(1);
  await page.goBack();
  await expectOpen(0);

  // What was typed is asked about, and takes nothing else along.
  await page.getByRole("button", { name: "Class Settings" }).first().tap();
  await dialogs.getByRole("button", { name: "Manage folders" }).tap();
  await page.getByText("Create a Folder").tap();
  await page.getByLabel("Folder Name:").fill("Beans");
  await page.goBack();
  await page.getByRole("button", { name: "Leave" }).tap();
  // Leaving gives up the folder's name alone. The dialog under it, from which it was opened,
  // stays.
  await expectOpen(1);
});

test("in Android's own browser a family reads where it can get an account", async ({ kivora }) => {
  const userAgent =
    "Mozilla/5.0 (Linux; Android 14) AppleWebKit/537.36 Chrome/126.0.0.0 Mobile Safari/537.36";
  const page = await kivora.open("/#/login?role=parent", { ...PHONE, userAgent });
  await page.getByRole("button", { name: "Create Family Account" }).tap();
  await page.getByText("Please use the Kivora app for Android instead.").waitFor();
});

/** As Chrome does it: an element with the translation takes the place of each text, also of those that come later. */
function translatePage(): void {
  const translate = (text: Node) => {
    // Text within a font element is a translation already. Without this check the observer below
    // would find each new translation and translate it again without end. Blank text and what
    // stands in a text field or a style is left alone.
    if (text.parentElement?.closest("font, textarea, style") || !text.textContent?.trim()) return;
    const translation = document.createElement("font");
    translation.textContent = `ar(${text.textContent})`;
    // The page loses the text node that it may still hold on to, and later changes to that node
    // are not seen. This is what the test wants the page to cope with.
    text.parentNode?.replaceChild(translation, text);
  };
  const translateIn = (node: Node) => {
    // Also returns the node itself if it is a text, as with one that the page adds on its own.
    const texts = document.createNodeIterator(node, NodeFilter.SHOW_TEXT);
    for (let text = texts.nextNode(); text; text = texts.nextNode()) translate(text);
  };
  translateIn(document.body);
  // Watches for added nodes only. A text that is changed in place is not translated anew.
  new MutationObserver((changes) => {
    for (const { addedNodes } of changes) for (const node of addedNodes) translateIn(node);
  }).observe(document.body, { childList: true, subtree: true });
}

test("a father whose browser translates the page sees what changes on it, and comments", async ({
  kivora,
}) => {
  const page = await openPhone(kivora, "family");
  const post = page.getByRole("article").first();
  await post.getByRole("button", { name: "Remove Like" }).waitFor();
  await page.evaluate(translatePage);
  await post.getByText("ar(Priya Raghunathan, Hana Sato, Rosa Marchetti)").waitFor();
  await post.getByRole("button", { name: "Remove Like" }).click();
  // The family's own name is gone from the list, and what is left is translated again. The page
  // has thus put in a new text instead of writing to the one that was taken out.
  await post.getByText("ar(Priya Raghunathan, Hana Sato)").waitFor();
  await post.getByRole("button", { name: "Add Comment" }).click();
  await post.getByRole("textbox").fill("أحسنت يا فيليكس!");
  await page.keyboard.press("Enter");
  await post.getByRole("listitem").filter({ hasText: "أحسنت" }).waitFor();
});

/** A laptop at 150 % zoom. */
const LOW = { viewport: { width: 911, height: 433 } };

test("a phone shows the last students of the dashboard below its headings", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/progress-dashboard/activities`, {
    ...PHONE,
    viewport: { width: 320, height: 568 },
  });
  const student = page.getByRole("button", { name: /^Noor/ });
  await student.waitFor();
  // Scrolled to the very end, the last student has to be whole while the headings still stand
  // above, so both are checked in the same position.
  await page.evaluate(() => scrollTo(0, document.body.scrollHeight));
  await expect.poll(() => isWhole(student)).toBe(true);
  const heading = page.getByTestId(":open-prompt-response-modal-btn").first();
  await expect.poll(() => isWhole(heading)).toBe(true);
});

test("a small laptop shows the dashboard's students below their headings, and the mouse reaches the last of these", async ({
  kivora: { service },
  kivora,
}) => {
  const fields = { class_id: DEMO.harbour, author_id: DEMO.twoSchools, state: "published" };
  // Twelve activities make the table wider than the window, so that there is something to scroll
  // sideways. The full stop ends each name, which keeps "Task 1." from also finding "Task 12."
  for (let at = 1; at <= 12; at++) insertActivity(service, { ...fields, name: `Task ${at}.` });
  const page = await openAs(kivora, "twoschools", `/class/${DEMO.harbour}/progress-dashboard/activities`);
  const headings = page.getByTestId(":open-prompt-response-modal-btn");
  await headings.filter({ hasText: "Task 12." }).waitFor();
  await page.evaluate(() => scrollTo(0, document.body.scrollHeight / 2));
  await expect.poll(() => isWhole(headings.first())).toBe(true);
  // Beside the grip of its scrollbar, which stays at the lower edge of the window.
  await page.mouse.move(LAPTOP.width - 80, LAPTOP.height - 8);
  // No release follows, so the button is held down while the poll looks, and the scrollbar can go
  // on towards the pointer.
  await page.mouse.down();
  await expect.poll(() => isWhole(headings.last())).toBe(true);
});

test("a low window shows the students of the dashboard, the code of the class in one piece, and each family's menu", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/progress-dashboard/activities`, LOW);
  const student = page.getByRole("button", { name: /^Chloe Baker/ });
  await student.waitFor();
  // The wheel turns what lies under the pointer, so the mouse has to be over the table first.
  await page.mouse.move(450, 380);
  await page.mouse.wheel(0, 2000);
  await expect.poll(() => isWhole(student)).toBe(true);

  await page.goto(`/#/class/${DEMO.room12}`);
  await page.getByRole("button", { name: "Class Settings" }).first().click();
  await page.getByRole("button", { name: "Class code", exact: true }).click();
  const code = page.getByAltText("Class QR Code");
  await code.waitFor();
  await expect.poll(() => isWhole(code)).toBe(true);

  await page.goto(`/#/invite_families/${DEMO.room12}`);
  const actions = page.getByRole("button", { name: "more actions: Kwame Okonkwo" });
  await expect.poll(() => isWhole(actions)).toBe(true);
  const rightEdge = (element: Locator) => element.evaluate((box) => box.getBoundingClientRect().right);
  // The menu's button has to end within its row, and not stick out beyond the right edge.
  expect(await rightEdge(actions)).toBeLessThan(
    await rightEdge(page.getByTestId(":student-invites-row").first()),
  );
});

test("in a low window nothing lies over the filters of activities, nor over whom an announcement is for", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/activities/class/${DEMO.room12}`, {
    viewport: { width: 1093, height: 433 },
  });
  // Looked up within the navigation of the class, as the same word may stand elsewhere on the
  // page.
  const archived = page.getByRole("navigation", { name: "Class" }).getByText("Archived", { exact: true });
  await archived.waitFor();
  await expect.poll(() => isWhole(archived)).toBe(true);

  await page.getByTestId(":plus-button").click();
  await page.getByRole("menuitem", { name: "Send Announcement" }).click();
  await page.getByRole("checkbox", { name: /Families in Room 12/ }).click();
  await page.getByRole("button", { name: "Next" }).click();
  const text = page.getByTestId(":msg-input-text");
  // Nine lines with a break after each, so the caret would stand in a tenth. The field grows, and
  // neither it nor the recipients may then be covered.
  await text.fill("One more line\n".repeat(9));
  await expect.poll(() => isWhole(text)).toBe(true);
  const recipients = page.getByTestId(":truncated-chips");
  await expect.poll(() => isWhole(recipients)).toBe(true);
});

test("a child reaches the last pen also beside open pages", async ({ kivora }) => {
  const viewport = { width: 320, height: 568 };
  const page = await kivora.open("/#/try/prompt/prompt.demo-weather", { ...PHONE, viewport });
  await page.getByTestId(":label-button").tap();
  // What can be moved brings one tool more.
  await page.getByTestId(":hand-tool").waitFor();
  await page.getByTestId(":view-multipage-nav").tap();
  // A tap waits until the tool can be scrolled to and nothing covers it, so it fails if the open
  // pages leave the eraser out of reach.
  await page.getByTestId(":eraser-tool").tap();
});

test("on a lying phone the map of the page covers none of the tools", async ({ kivora }) => {
  const { width, height } = PHONE.viewport!;
  const page = await kivora.open("/#/try/prompt/prompt.demo-weather", {
    ...PHONE,
    viewport: { width: height, height: width },
  });
  await page.getByTestId(":zoom-button").tap();
  await page.getByRole("button", { name: "Zoom In" }).waitFor();
  // Looked at while the zoom controls are open, which is when the map could lie over the tools.
  await expect.poll(() => isWhole(page.getByTestId(":label-button"))).toBe(true);
});
