/*
 * Checks that work a child or teacher has begun is kept on the device, offered to its author
 * again, and neither shown as somebody else's nor lost. A typical test signs in, begins a post,
 * waits until it is stored, and then takes the page or the membership away. It signs in again,
 * answers the offer, and looks in the database for who got the post. WORKS, INTERRUPTIONS and
 * DEVICES hold the interchangeable parts of this, and the class's settings in the database decide
 * how signIn goes about it.
 */
import type { Page } from "playwright-core";
import { onTestFinished } from "vitest";
import { mergePeople } from "../service/classes/students/combining";
import { DEMO, DEMO_CODES, DEMO_PASSWORD } from "../service/people/demo";
import { ClassSignInMode } from "../src/core/records/enums";
import { expect, test, type Kivora } from "./begun_work";
import {
  answerOffer,
  beginPost,
  closeOver,
  draw,
  isOffered,
  pressDone,
  pressNext,
  unfinishedWork,
  waitForAutosave,
  waitForCanvas,
  waitForFeed,
} from "./post_page";
import { recordASecond } from "./recording";
import { openAs } from "./sign_in";

/**
 * Used both to find the activity in the page and to look it up in the database, so it has to be
 * its exact name.
 */
const ANSWERED = "A Bean Grows";

/**
 * One kind of post, as the tests handle it. The calls build on each other: open first, then
 * isEmpty or do, and finish from the page on which do has left off.
 */
interface Work {
  /** Leads to its first step. */
  open(page: Page, kivora: Kivora, child: string): Promise<void>;
  /** It stands there, without anything on it. */
  isEmpty(page: Page): Promise<void>;
  /**
   * Puts something on it, so that there is work to be kept.
   */
  do(page: Page): Promise<void>;
  /**
   * Takes it from the editing page through the last press that hands it in. Whether the service
   * accepts it is for the caller to check.
   */
  finish(page: Page): Promise<void>;
}

/**
 * What a drawing and an answer have in common; they differ in how they are opened. The arrow
 * around draw passes on the page alone, as draw also takes further arguments.
 */
const drawing = { isEmpty: waitForCanvas, do: (page: Page) => draw(page), finish: pressDone };
/**
 * Gives back a function that still needs the page: newPost("note") is an open that begins a note
 * in room 12 and ignores the other arguments of Work.open.
 */
const newPost = (kind: string) => (page: Page) => beginPost(page, DEMO.room12, kind);

/**
 * With satisfies, the entries are checked against Work but keep their own types. The three names
 * remain usable as keyof typeof WORKS, and a drawing can be opened with the page alone. Declared
 * as a Record<string, Work>, it would lose both.
 */
const WORKS = {
  "a drawing": { ...drawing, open: newPost("canvas") },
  "a note": {
    open: newPost("note"),
    isEmpty: async (page) => expect(await page.getByRole("textbox").inputValue()).toBe(""),
    do: (page) => page.getByRole("textbox").fill("My fish can sing."),
    // Next is pressed on two pages in a row. Waiting for "Edit note" makes sure that the second
    // has come, or both presses could hit the first.
    async finish(page) {
      await pressNext(page);
      await page.getByRole("button", { name: "Edit note" }).waitFor();
      await pressNext(page);
    },
  },
  "an answer": {
    ...drawing,
    async open(page, kivora, child) {
      await page.goto(`/#/activities/class/${DEMO.room12}`);
      const asked = page.getByRole("article", { name: ANSWERED });
      await asked.getByRole("button", { name: "Add Response" }).click();
      // On a shared device nobody is known by name yet, so the page asks who is answering. On a
      // device of their own the child has been chosen at the sign-in.
      if (isShared(kivora)) await page.getByRole("dialog").getByRole("button", { name: child }).click();
    },
  },
} satisfies Record<string, Work>;

/** What takes the page away from the child who works on it. Answers the page with which the device goes on. */
const INTERRUPTIONS = {
  // The context outlives its tab, so the new one finds the same storage and is still signed in.
  // That is why it signs out before the next child comes.
  async "the tab closes"(page: Page) {
    await page.close();
    const next = await page.context().newPage();
    await signOut(next);
    return next;
  },
  // The open page isn't told that its session has gone. It finds out when it next turns to the
  // service, hence the attempt to finish.
  async "the sign-in ends"(page: Page, kivora: Kivora, work: Work) {
    kivora.service.db.run("DELETE FROM session WHERE class_id = @id", { id: DEMO.room12 });
    return finishInVain(page, work);
  },
  // The sign-out happens in a second tab, but the test goes on in the first, which has to reach
  // the sign-in by itself.
  async "they sign out in another tab"(page: Page) {
    // Whoever does so by the menu agrees that what they have begun is deleted.
    await signOut(await page.context().newPage());
    return letNextCome(page);
  },
};

/**
 * Handing in must fail here and end at the sign-in. The work has to survive that, as its author is
 * offered it later.
 */
async function finishInVain(page: Page, work: Work): Promise<Page> {
  await work.finish(page);
  return letNextCome(page);
}

async function letNextCome(page: Page): Promise<Page> {
  // No way back goes along: somebody else may come.
  await page.waitForURL("**/#/login*");
  await page.getByRole("button", { name: "I'm a Student" }).click();
  return page;
}

/**
 * The keys serve as words in the titles of tests, the values are what the class's settings store.
 */
const DEVICES = {
  "a device each": ClassSignInMode.CLASS_CODE_SINGLE_DEVICE,
  "one device": ClassSignInMode.CLASS_CODE_SHARED_DEVICE,
};

const settings = ({ service }: Kivora) =>
  service.db.get<{ settings: string }>("SELECT settings FROM class WHERE class_id = @id", {
    id: DEMO.room12,
  })!.settings;
/**
 * Looks for the quoted value in the raw JSON, so a longer value that merely contains it doesn't
 * match. It reads room 12 afresh at each call, whatever class a test signs in to; tests that use
 * room 3 as well therefore give both classes the same setting.
 */
const isShared = (kivora: Kivora) => settings(kivora).includes(`"${DEVICES["one device"]}"`);

function giveDevices({ service }: Kivora, devices: keyof typeof DEVICES, classId = DEMO.room12): void {
  const changes = { student_sign_in_mode_v2: DEVICES[devices], folder_selection_mode: "teacher" };
  // json_patch changes the two named settings and leaves the others of the class alone.
  service.db.run("UPDATE class SET settings = json_patch(settings, @changes) WHERE class_id = @id", {
    changes: JSON.stringify(changes),
    id: classId,
  });
}

/**
 * How it goes depends on the class's settings. On a shared device the code is enough and child is
 * ignored, so some tests pass an empty name. Otherwise the child is chosen from a list, and the
 * call returns when the menu shows their name and the address is that of the activities. A page
 * that is already at the student sign-in isn't loaded again.
 */
async function signIn(page: Page, kivora: Kivora, child: string, code = DEMO_CODES.room12): Promise<void> {
  if (!page.url().includes("/student/login")) await page.goto("/#/student/login");
  await page.getByPlaceholder("TEXT CODE").fill(code);
  await page.keyboard.press("Enter");
  if (isShared(kivora)) {
    await page.getByTestId(":plus-button").waitFor();
  } else {
    await page.getByRole("dialog").getByRole("button", { name: child }).click();
    await page.getByRole("button", { name: "Sign In" }).click();
    await page.getByTestId(":navSummaryTitle").getByText(child).waitFor();
    await page.waitForURL("**/#/activities/**");
  }
}

/**
 * Waits for the sign-in's address, so that a following signIn doesn't overtake the sign-out.
 */
async function signOut(page: Page): Promise<void> {
  await page.goto("/#/logout");
  await page.waitForURL("**/#/login*");
}

// These are 3 of the 18 possible combinations; between them they use each kind of work and each
// interruption once. test.for hands over a row as one argument, with kivora and the rest of the
// context as the second, while the title takes the row's words in their order.
test.for<[keyof typeof WORKS, keyof typeof DEVICES, keyof typeof INTERRUPTIONS]>([
  ["a drawing", "a device each", "they sign out in another tab"],
  ["a note", "a device each", "the tab closes"],
  ["an answer", "one device", "the sign-in ends"],
])("%s waits for its child, where students have %s, when %s and others come", async (what, { kivora }) => {
  const [name, devices, interruption] = what;
  const work: Work = WORKS[name];
  giveDevices(kivora, devices);
  const begin = now();
  const first = await kivora.open();
  // As soon as there is a listener, it has to answer the browser's dialogs, or the page would
  // stand still. This one agrees to whatever is asked.
  first.on("dialog", (dialog) => void dialog.accept());
  await signIn(first, kivora, "Hana Sato");
  await work.open(first, kivora, "Hana Sato");
  await work.do(first);
  // The interruption may come only after the work has been stored under Hana's name; otherwise
  // there would be nothing to offer her later.
  await waitForAutosave(first, "person.hana");

  const page = await INTERRUPTIONS[interruption](first, kivora, work);
  await signIn(page, kivora, "Noor van der Velde");
  await work.open(page, kivora, "Noor van der Velde");
  await work.isEmpty(page);
  // Counted without waiting, which is enough because the empty work is already on show. Noor
  // mustn't learn of Hana's work.
  expect(await isOffered(page).count()).toBe(0);
  await signOut(page);

  await signIn(page, kivora, "Hana Sato");
  // On a shared device the sign-in doesn't tell who is there. The offer comes when Hana is named
  // for the answer, whereas on her own device it follows the sign-in.
  if (isShared(kivora)) await work.open(page, kivora, "Hana Sato");
  await isOffered(page).waitFor();
  await answerOffer(page, "Edit");
  if (name !== "a note") await waitForCanvas(page);
  await work.finish(page);
  await waitForFeed(page);
  // toMatchObject wants arrays of the same length, so this also says that there is just one post,
  // and none for Noor.
  expect(postsSince(kivora, begin)).toMatchObject([{ person_id: "person.hana" }]);
});

test("whoever comes next begins at home, also after Back", async ({ kivora }) => {
  giveDevices(kivora, "a device each");
  const page = await kivora.open();
  await signIn(page, kivora, "Hana Sato");
  // In each round the author draws, their sign-in ends, and the named person comes after them.
  // Hana is followed by Noor with a code, then Noor by Mateo with an account.
  for (const [author, name, enter] of [
    ["person.hana", "Noor van der Velde", () => signIn(page, kivora, "Noor van der Velde")],
    ["person.noor", "Mateo Herrera", () => signInWithAccount(page)],
  ] as const) {
    await WORKS["a drawing"].open(page);
    await draw(page);
    await waitForAutosave(page, author);
    await INTERRUPTIONS["the sign-in ends"](page, kivora, WORKS["a drawing"]);
    await enter();
    // At home means three things together: the newcomer's name in the menu, the address of a start
    // page, and no dialog with an offer or a complaint. Comparing texts with an empty list lets a
    // failure show what the dialog said.
    const isHome = async () => {
      await page.getByTestId(":navSummaryTitle").getByText(name).waitFor();
      await page.waitForURL(/#\/(activities|student\/feed)\//);
      await expect.poll(() => page.getByRole("alertdialog").allInnerTexts()).toEqual([]);
    };
    await isHome();
    // The history still holds the steps of the one before. Going back through it mustn't lead the
    // newcomer to that drawing.
    for (let step = 0; step < 3; step++) {
      await page.goBack();
      await isHome();
    }
  }
});

/**
 * Opens no address itself: it expects the student sign-in on show, where letNextCome has left the
 * page.
 */
async function signInWithAccount(page: Page): Promise<void> {
  await page.getByLabel("Email").fill("student@kivora.test");
  await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
  await page.keyboard.press("Enter");
}

/**
 * In seconds, to be compared with create_date. It may stand below its first use because the tests
 * run after the whole module has been evaluated.
 */
const now = () => Date.now() / 1000;

/**
 * Answers one row for each person of a post, so a post with two children would give two. Taking
 * begin before anything is made keeps the demo's older posts out.
 */
const postsSince = ({ service }: Kivora, begin: number) =>
  service.db.all(
    `SELECT person_id, in_response_to_prompt_id FROM item JOIN item_person USING (item_id)
     WHERE class_id = @id AND create_date >= @begin AND is_listed = 1`,
    { id: DEMO.room12, begin },
  );

test("what a child drew on the class's device waits for them when each child gets one", async ({
  kivora,
}) => {
  giveDevices(kivora, "one device");
  const begin = now();
  const first = await kivora.open();
  await signIn(first, kivora, "");
  await WORKS["a drawing"].open(first);
  await draw(first);
  const page = await closeOver(first);
  // The class changes over while the drawing waits on the device. It was begun when nobody had
  // given a name, so it has no author yet.
  giveDevices(kivora, "a device each");
  await signOut(page);
  await signIn(page, kivora, "Noor van der Velde");
  // Saying no mustn't delete the drawing: Hana is offered it next, and the post becomes hers.
  await answerOffer(page, "Not Mine");
  await signOut(page);
  await signIn(page, kivora, "Hana Sato");
  await answerOffer(page, "Edit");
  await pressDone(page);
  await waitForFeed(page);
  expect(postsSince(kivora, begin)).toMatchObject([{ person_id: "person.hana" }]);
});

test("no press on the class's device costs another child their answer, and whoever starts over has its template", async ({
  kivora,
}) => {
  giveDevices(kivora, "one device");
  const first = await kivora.open();
  await signIn(first, kivora, "");
  const answer = (page: Page) => WORKS["an answer"].open(page, kivora, "Hana Sato");
  await answer(first);
  await waitForCanvas(first);
  // Nobody is asked about what was only opened.
  await first.reload();
  await draw(first);
  const page = await closeOver(first);
  await page.goto("/");
  await answer(page);
  // Deleting asks once more, and Cancel leads back to the offer. "Not Mine" then opens a fresh
  // canvas and leaves the stored answer alone, as the next goOn shows by finding it again.
  await answerOffer(page, "Delete");
  await page.getByText("Is this yours?").waitFor();
  await answerOffer(page, "Cancel");
  await answerOffer(page, "Not Mine");
  await waitForCanvas(page);

  // Also proves that the work is still there, since without an offer there would be no "Edit" to
  // press.
  const goOn = async () => {
    await answer(page);
    await answerOffer(page, "Edit");
    await waitForCanvas(page);
  };
  // For choices that really lead away from the work. Where storing fails and the page has to stay,
  // answerOffer is called by itself.
  const leave = async (choice: string) => {
    await answerOffer(page, choice);
    await page.waitForURL("**/#/activities/**");
  };
  // They may have been called away from it.
  await goOn();
  // Back has to ask the same question as the exit button.
  await page.goBack();
  await leave("Keep for Later");
  await goOn();
  // Comes after the stored answer has been opened, so that it is the next attempt to store that
  // fails. Playwright sends the function to the page as text; it can use nothing from this module.
  await page.evaluate(refuseOnce);
  await draw(page, 150, 450);
  await page.getByTestId(":exit-button").click();
  await answerOffer(page, "Keep for Later");
  await page.getByText("It is still here.").waitFor();
  await answerOffer(page, "OK");
  await page.getByTestId(":exit-button").click();
  await leave("Keep for Later");
  await goOn();
  await page.getByTestId(":exit-button").click();
  await leave("Delete and Start Over");

  // Nor what they are still saying.
  await beginPost(page, DEMO.room12, "note");
  await page.getByRole("textbox").fill("My fish can sing.");
  await pressNext(page);
  await page.getByRole("button", { name: "Record" }).click();
  await page.getByRole("button", { name: "Record voice" }).click();
  await recordASecond(page);
  // From here the page's timers can be moved on by the test, which it needs at the end.
  await page.clock.install();
  await page.goBack();
  await leave("Keep for Later");
  await page.goto(`/#/item/new/class/${DEMO.room12}`);
  // The player in the offer shows that the recording was kept along with the note.
  await page.locator("dialog audio").waitFor();
  // Whoever goes on decides about it from then on.
  await answerOffer(page, "Edit");
  await page.getByRole("textbox").waitFor();
  await page.goBack();
  await answerOffer(page, "Delete and Start Over");
  await page.getByTestId(":choose-type-note").waitFor();
  // Runs the timers that would fall due within five seconds. A delayed save still waiting among
  // them mustn't bring back the note that has just been deleted, so the list of posts must stay
  // empty.
  await page.clock.runFor(5000);
  expect(await unfinishedWork(page, "posts")).toBe("[]");
});

/** A full device has no room for a drawing, until somebody has read so. Runs in the page. */
function refuseOnce(): void {
  // Replacing put on the prototype reaches the object stores the page already has, too. The
  // original is kept here to be put back.
  const { put } = IDBObjectStore.prototype;
  IDBObjectStore.prototype.put = () => {
    throw new DOMException("", "QuotaExceededError");
  };
  // Storing fails until the message is in the page, however many attempts that takes, and works
  // again from then on. The observer then stops itself.
  const observer = new MutationObserver(() => {
    if (!document.body.textContent.includes("It is still here.")) return;
    IDBObjectStore.prototype.put = put;
    observer.disconnect();
  });
  observer.observe(document.body, { childList: true, subtree: true });
}

test("an answer says what it was for, though tab and activity have gone", async ({ kivora }) => {
  giveDevices(kivora, "one device");
  const { db } = kivora.service;
  const begin = now();
  const first = await kivora.open();
  await signIn(first, kivora, "");
  await WORKS["an answer"].open(first, kivora, "Hana Sato");
  await draw(first);
  const page = await closeOver(first);
  // Read before it is deleted. The row has three columns, though its type names one, and goes as a
  // whole into deleted_activity below.
  const activity = db.get<{ prompt_id: string }>(
    "SELECT prompt_id, class_id, name FROM activity WHERE name = @name AND class_id = @id",
    { name: ANSWERED, id: DEMO.room12 },
  )!;
  db.run("DELETE FROM activity WHERE prompt_id = @prompt_id", { prompt_id: activity.prompt_id });
  db.put("deleted_activity", activity);

  await page.goto(`/#/activities/class/${DEMO.room12}`);
  // The answered activity is gone, so the child comes in by another one. The offer must still
  // bring up the earlier answer.
  await page.getByRole("button", { name: "Add Response" }).first().click();
  await page.getByRole("dialog").getByRole("button", { name: "Hana Sato" }).click();
  await answerOffer(page, "Edit");
  await page.getByText("This activity no longer exists.").waitFor();
  await answerOffer(page, "OK");
  await pressDone(page);
  await pressNext(page);
  await page.getByRole("button", { name: "Add to Journal" }).click();
  await waitForFeed(page);
  // The post must name the deleted activity, not the one by which the child came back to it.
  expect(postsSince(kivora, begin)).toEqual([
    { person_id: "person.hana", in_response_to_prompt_id: activity.prompt_id },
  ]);
});

test("what a child began by the class's code goes on with the account that it has become part of", async ({
  kivora,
}) => {
  giveDevices(kivora, "a device each");
  const begin = now();
  const first = await kivora.open();
  await signIn(first, kivora, "Beatriz Figueiredo dos Santos");
  await WORKS["a drawing"].open(first);
  await draw(first);
  const page = await closeOver(first, "person.beatriz");
  // The drawing was stored under person.beatriz, an ID that has now become part of the student's.
  // Signed in as Mateo Herrera, that student must be offered it all the same.
  mergePeople(kivora.service, "person.beatriz", DEMO.student);
  await signOut(page);
  await signIn(page, kivora, "Mateo Herrera");
  await answerOffer(page, "Edit");
  await pressDone(page);
  await waitForFeed(page);
  expect(postsSince(kivora, begin)).toMatchObject([{ person_id: DEMO.student }]);
});

test("work goes along with a child who is moved to another class, by code and by account", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  for (const id of [DEMO.room12, DEMO.room3]) giveDevices(kivora, "a device each", id);
  // The order matters: the update ends the person's memberships in whatever class, and run after
  // the put it would end the new one as well.
  const moveToRoom3 = (person_id: string) => {
    db.run("UPDATE class_member SET leave_date = 1 WHERE person_id = @person_id", { person_id });
    db.put("class_member", { class_id: DEMO.room3, person_id, role: "student", join_date: 2 });
  };
  // Counts posts from any time, so the expected 1 relies on the child having none in room 3
  // before.
  const inRoom3 = (id: string) =>
    db.count(
      "SELECT count(*) FROM item JOIN item_person USING (item_id) WHERE class_id = @room3 AND person_id = @id",
      {
        room3: DEMO.room3,
        id,
      },
    );

  const first = await kivora.open();
  await signIn(first, kivora, "Hana Sato");
  await WORKS["a drawing"].open(first);
  await draw(first);
  const page = await closeOver(first, "person.hana");
  moveToRoom3("person.hana");
  await signOut(page);
  await signIn(page, kivora, "Hana Sato", DEMO_CODES.room3);
  await answerOffer(page, "Edit");
  await pressDone(page);
  await waitForFeed(page);
  expect(inRoom3("person.hana")).toBe(1);

  const own = await openAs(kivora, "student", "/");
  await beginPost(own, DEMO.readingClub, "canvas");
  await draw(own);
  // This time there is no new sign-in: the move happens while the drawing, begun for the reading
  // club, is open. It must still arrive in room 3.
  moveToRoom3(DEMO.student);
  await pressDone(own);
  await own.getByRole("button", { name: "Add to Journal" }).click();
  await waitForFeed(own);
  await own.getByRole("article").first().waitFor();
  expect(inRoom3(DEMO.student)).toBe(1);
});

test("a child who is taken out of the class while they draw leaves that for later, or throws it away", async ({
  kivora,
}) => {
  giveDevices(kivora, "a device each");
  const isaac = { class_id: DEMO.room12, person_id: "person.isaac" };
  const leave = (leave_date: number | null) =>
    kivora.service.db.change("class_member", { ...isaac, leave_date });
  // Runs even when the test fails halfway, so Isaac is back in the class for whatever uses the
  // database next.
  onTestFinished(() => leave(null));
  const page = await kivora.open();
  await signIn(page, kivora, "Isaac O’Donoghue");
  await WORKS["a drawing"].open(page);
  await draw(page);
  // The page doesn't notice until Done is pressed. The service then refuses, and the drawing must
  // stay on the device.
  leave(1);
  await pressDone(page);
  await page.getByText("Your work stays on this device.").waitFor();
  await answerOffer(page, "OK");
  await page.getByTestId(":exit-button").click();
  await answerOffer(page, "Keep for Later");
  // The drawing has to be closed before Isaac is let back in, or the offer could be mistaken for a
  // page that was still open.
  await page.getByTestId(":exit-button").waitFor({ state: "detached" });
  leave(null);
  await page.goto("/");
  await page.reload();
  await answerOffer(page, "Edit");
  await waitForCanvas(page);
  // The same refusal again, this time to try the other choice, after which nothing may be left in
  // the store.
  leave(1);
  await pressDone(page);
  await answerOffer(page, "OK");
  await page.getByTestId(":exit-button").click();
  await answerOffer(page, "Delete and Start Over");
  await page.getByTestId(":choose-type-note").waitFor();
  expect(await unfinishedWork(page, "posts")).toBe("[]");
});

test("a teacher who is taken out of a class while they make a post for it goes on with that in another one", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  const leave = (leave_date: number | null) =>
    db.run(
      "UPDATE class_member SET leave_date = @leave_date WHERE class_id = @room12 AND person_id = @coteacher",
      {
        ...DEMO,
        leave_date,
      },
    );
  onTestFinished(() => void leave(null));
  const page = await openAs(kivora, "coteacher", `/item/new/class/${DEMO.room12}`);
  await page.getByTestId(":choose-type-note").click();
  await page.getByRole("textbox", { name: "Type a Note" }).fill("We leave at nine.");
  await pressNext(page);
  await pressNext(page);
  await page.getByLabel("Felix").check();
  await pressNext(page);
  await page.getByRole("heading", { name: "Select Folders" }).waitFor();
  // Comes at the last step, with text, child and folders already dealt with, so the whole post is
  // at stake when the next press is refused.
  leave(1);
  await pressNext(page);
  await page.getByText("You don't have access to this class any more.").waitFor();
  await answerOffer(page, "OK");
  await answerOffer(page, "Edit");
  // Room 3 is the class that takes the post over; the text must have come along.
  await page.waitForURL(`**/#/item/new/class/${DEMO.room3}`);
  await expect
    .poll(() => page.getByRole("textbox", { name: "Type a Note" }).inputValue())
    .toBe("We leave at nine.");
});

test("what a child had begun before the summer waits for them in their new class", async ({ kivora }) => {
  const { db } = kivora.service;
  for (const id of [DEMO.room12, DEMO.room3]) giveDevices(kivora, "a device each", id);
  const first = await kivora.open();
  await signIn(first, kivora, "Dylan Nguyen");
  await WORKS["a drawing"].open(first);
  await draw(first);
  const page = await closeOver(first, "person.dylan");
  const lastYear = { class_id: DEMO.room12 };
  db.change("class", { ...lastYear, archive_date: 1 });
  // Opens room 12 again when the test is over, whether it passed or not.
  onTestFinished(() => db.change("class", { ...lastYear, archive_date: null }));
  // Unlike a move, this leaves the old membership as it was: the class has ended, and Dylan has
  // simply joined a new one.
  db.put("class_member", { class_id: DEMO.room3, person_id: "person.dylan", role: "student", join_date: 2 });
  await signOut(page);
  await signIn(page, kivora, "Dylan Nguyen", DEMO_CODES.room3);
  await answerOffer(page, "Edit");
  await pressDone(page);
  await waitForFeed(page);
  // Found on the page of the new class, where the post waits for approval like others by a
  // student.
  await page.getByRole("article").getByText("Waiting for Teacher Approval").waitFor();
});
