/*
 * Opens Kivora in the frame of a course page from another origin and follows teachers and students
 * there through sign-in, assigning, answering and review. One browser and one Kivora are started
 * for all tests here, and only the people's contexts are closed after each. What happens in the
 * course is done on the page, what happens in Kivora through a locator for its frame, and popups
 * are pages of their own. The database carries over from test to test, so some tests delete the
 * link between a platform's user and a Kivora account to make that user unknown again.
 */
import type { BrowserContextOptions, FrameLocator, Page } from "playwright-core";
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from "vitest";
import { demoClassActivityId } from "../service/activities/demo";
import { DEMO, DEMO_PASSWORD } from "../service/people/demo";
import { launchBrowser } from "./chromium";
import { Kivora } from "./kivora";
import { draw, pressDone, waitForAutosave, waitForCanvas } from "./post_page";
import { pressToClose } from "./press_to_close";
import { openAs, whoIsSignedIn } from "./sign_in";

/**
 * A learning platform at one site frames Kivora, which is at another. Browsers that block the cookies of others are the
 * strictest place for it, so these journeys have such a browser of their own.
 */
let kivora: Kivora;
/**
 * Set in beforeAll, because only there the browser is at hand that has to be closed with the rest.
 */
let close: () => Promise<void>;

beforeAll(async () => {
  const browser = await launchBrowser({ isStrict: true });
  kivora = await Kivora.start(browser);
  close = async () => {
    // The service goes first and takes its data folder with it, then the browser.
    await kivora.stop();
    await browser.close();
  };
});
beforeEach(async ({ task }) => {
  // Only a retry pays for fresh data; a first run takes over what the tests before it have left.
  if (task.result?.retryCount) await kivora.beginAnew();
});
// This also throws the first error that a page has reported, so a test can still fail here after
// its last line.
afterEach(() => kivora.closeBrowsers());
afterAll(() => close());

/**
 * "priya" alone leads to user=lms-priya and course=course-garden. The address is a full one at the
 * files' origin, so the base address of Kivora doesn't apply. Each call makes a new device with
 * nobody signed in.
 */
async function openCourse(user: string, course = "garden", options?: BrowserContextOptions): Promise<Page> {
  const home = `${kivora.service.filesOrigin}/outside/lms/?user=lms-${user}&course=course-${course}`;
  return kivora.open(home, options);
}

/**
 * Returns without waiting for the frame to load. The locator finds the frame anew at each use, so
 * it goes on working when the course opens the same link again.
 */
async function openInCourse(page: Page, name: string): Promise<FrameLocator> {
  await page.getByRole("link", { name }).click();
  return page.frameLocator("iframe[title=Kivora]");
}

/**
 * A string has to be the button's whole name, so "Assign" doesn't hit a longer one; a pattern may
 * match a part. The first match is pressed.
 */
const press = (place: Page | FrameLocator, name: string | RegExp) =>
  place
    .getByRole("button", { name, exact: typeof name === "string" })
    .first()
    .click();

test("a teacher adds an activity to a course, a student answers it, and the teacher sees the answer there", async () => {
  const teacher = await openCourse("priya");
  const library = await openInCourse(teacher, "Add a Kivora activity");
  // Otherwise the journey would prove nothing.
  const keepsCookies = await library.locator("body").evaluate(() => {
    // A frame from another site may set cookies only with these two attributes, so if this one is
    // missing afterwards, the browser has blocked it and not its form.
    document.cookie = "plain=1; secure; samesite=none";
    return document.cookie.includes("plain");
  });
  expect(keepsCookies).toBe(false);
  // A frame within the frame: the library's cards are one level deeper than the Assign button.
  const shelf = library.frameLocator("iframe[title='Activity Library']");
  await shelf.getByRole("link", { name: "Build a Kite" }).first().click();
  await press(library, "Assign");
  const schedule = library.getByRole("dialog", { name: "Schedule Activity in Kivora" });
  await schedule.getByRole("radio", { name: "Assign immediately" }).waitFor();
  await schedule.getByRole("button", { name: "Assign", exact: true }).click();
  await library.getByRole("link", { name: "Back to the course" }).click();
  // Looked for in the course page and not in the frame: the platform itself must have received the
  // activity.
  await teacher.getByRole("link", { name: "Build a Kite" }).waitFor();

  const student = await openCourse("felix");
  const asked = await openInCourse(student, "Build a Kite");
  const begin = async () => {
    // The wait begins before the press and is awaited after it; a popup that opened in between
    // would otherwise be missed.
    const opened = student.waitForEvent("popup");
    await press(asked, "Add Response");
    return opened;
  };
  const closed = await begin();
  await draw(closed);
  // The tab is closed without saving by hand, so the draft that is edited next exists only if the
  // autosave is through.
  await waitForAutosave(closed);
  await closed.close();
  await press(asked, "View Activity");
  const answer = await begin();
  await press(answer, "Edit");
  await waitForCanvas(answer);
  // They look up the task in the course meanwhile.
  const openAgain = async () => {
    await student.getByRole("link", { name: "Garden Science" }).click();
    await openInCourse(student, "Build a Kite");
  };
  // Loads the frame anew while the answer is still open in its popup. Nothing is handed in yet, so
  // the frame offers a response again, and the popup has to finish without the frame that opened
  // it.
  await openAgain();
  await asked.getByRole("button", { name: "Add Response" }).waitFor();
  await pressDone(answer);
  await answer.getByText("Response Submitted!").waitFor();
  await pressToClose(answer.getByTestId(":lti-return-to-canvas-btn"));
  // The frame is opened once more to show the answer that has been handed in since.
  await openAgain();
  await asked.getByRole("button", { name: /Felix Marchetti/ }).waitFor();
  // On a shared computer the next person ends all of that.
  await student.goto(`${kivora.service.filesOrigin}/outside/lms/?user=lms-priya&course=course-garden`);
  await openInCourse(student, "Add a Kivora activity");
  const isOpen = "SELECT 1 FROM session WHERE person_id = 'person.felix'";
  // Polled, because the session may end a moment after the next person's frame has opened.
  await expect.poll(() => kivora.service.db.has(isOpen)).toBe(false);

  await teacher.reload();
  const answers = "**/api/prompt/responses*";
  // Set before the frame opens, so that its first request for the answers fails and the message
  // with its "Try Again" is met. It has to be taken away before that button is pressed, or the
  // second try would fail too.
  await teacher.route(answers, (route) => route.abort());
  const work = await openInCourse(teacher, "Build a Kite");
  await press(work, "OK");
  await teacher.unroute(answers);
  await press(work, "Try Again");
  await work.getByRole("button", { name: "Review Felix Marchetti's Response" }).click();
  await work.getByRole("heading", { name: /Felix/ }).waitFor();
  await teacher.getByRole("link", { name: "Garden Science" }).click();
  // The student's work has a link of its own in the course, and the teacher can approve from there
  // without the activity.
  const post = await openInCourse(teacher, "Work of Felix Marchetti");
  await post.getByTestId(":modal-title-1up-view").getByText("Felix").waitFor();
  await press(post, "Approve");
  await post.getByText("Approved", { exact: true }).waitFor();
});

test("a teacher whom Kivora doesn't know signs in once, and connects a course to a class", async () => {
  const teacher = await openCourse("jonas", "numbers");
  const kivoraPage = await openInCourse(teacher, "Add a Kivora activity");
  // Fills in the password alone. The email is typed once, so the form has to keep it through the
  // wrong password and the request for a new one.
  const signIn = async (password: string) => {
    await kivoraPage.getByLabel("Password", { exact: true }).fill(password);
    await kivoraPage.getByLabel("Password", { exact: true }).press("Enter");
  };
  await kivoraPage.getByLabel("Email").fill("coteacher@kivora.test");
  await signIn("forgotten");
  await press(kivoraPage, "Sign In with a Different Kivora Account");
  await kivoraPage.getByTestId(":forgot-password-button").click();
  await press(kivoraPage, "Send Password Reset Email");
  await press(kivoraPage, "OK");
  // Asking for a reset leaves the old password valid until a new one is set.
  await signIn(DEMO_PASSWORD);
  // Somebody else may have opened the page.
  await kivoraPage.getByText("as Jonas Lindqvist").waitFor();
  await press(kivoraPage, "Yes, It's Me");
  await press(kivoraPage, "Get Started");
  await kivoraPage.getByText("Room 3").click();
  await press(kivoraPage, "Connect Kivora and Canvas");
  await press(kivoraPage, "View Kivora Activities");
  await kivoraPage.getByRole("tab", { name: "Community" }).waitFor();
  // First the frame alone loads again, then the whole course page. Both times the library has to
  // come up without another sign-in, though the browser keeps no cookies for the frame.
  await kivoraPage.locator("body").evaluate(() => location.reload());
  await kivoraPage.getByRole("tab", { name: "Community" }).waitFor();

  await teacher.goto(teacher.url());
  await kivoraPage.getByRole("tab", { name: "Community" }).waitFor();
  expect(kivora.service.db.has("SELECT 1 FROM lms_course WHERE class_id = 'class.room-3'")).toBe(true);
});

test("whoever signs in where somebody else came from their platform isn't taken for them", async () => {
  // The test before may have tied this user to an account, and then nobody would be asked to sign
  // in. If it hasn't run, nothing is deleted.
  kivora.service.db.run("DELETE FROM lms_user WHERE subject = 'lms-jonas'");
  const page = await openInCourse(await openCourse("jonas", "numbers"), "Add a Kivora activity");
  await page.getByLabel("Email").fill("twoschools@kivora.test");
  await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
  await page.getByLabel("Password", { exact: true }).press("Enter");
  await page.getByText("as Jonas Lindqvist").waitFor();
  await press(page, "Not Me");
  await page.getByText("Somebody else is signed in to Canvas.").waitFor();
  // DEMO as a whole serves as parameters, and its twoSchools fills the placeholder. After "Not Me"
  // the account must not be tied to the platform's user.
  expect(kivora.service.db.has("SELECT 1 FROM lms_user WHERE person_id = @twoSchools", DEMO)).toBe(false);
});

test("no link from a platform signs anybody out unasked, or opens a visit that began elsewhere", async () => {
  const family = await openAs(kivora, "family", "/");
  // The name in the navigation is the sign that the family's own session is still there; it is
  // asked for after each attempt to replace it.
  const isStillThere = () => family.getByTestId(":navSummaryTitle").getByText("Rosa Marchetti").waitFor();
  await isStillThere();
  await family.goto("/#/lti/login");
  await isStillThere();

  const course = await openCourse("priya");
  // Begun before the visit, and awaited only much later, when its address is opened in the
  // family's browser.
  const asked = course.waitForRequest("**/?id_token=*");
  const library = await openInCourse(course, "Add a Kivora activity");
  await library.getByRole("tab", { name: "Community" }).waitFor();
  const sessions = () => kivora.service.db.count("SELECT count(*) FROM session WHERE method = 'lms'");
  // Counted after the library has appeared, so the session of the genuine visit is in it. Counted
  // sooner, that session could pass for one of the made-up visit.
  const before = sessions();
  // In the same context as the genuine visit, so it has whatever that browser has stored, and only
  // the token is wrong.
  const madeUp = await course.context().newPage();
  await madeUp.goto(`${kivora.url}/?id_token=x#/lti/login`);
  await madeUp.getByText("This visit doesn't come from a learning platform").waitFor();
  expect(sessions()).toBe(before);
  await family.goto("about:blank");
  // A genuine token this time, but in a browser that never began the visit.
  await family.goto(`${(await asked).url()}#/lti/login`);
  await family.getByText("This visit began in another browser").waitFor();

  // Everything from /launch on gives way to the start of the course, so the family's browser now
  // begins a visit itself.
  await family.goto(course.url().replace(/\/launch.*/, "/?user=lms-priya&course=course-garden"));
  await family.getByRole("link", { name: "Add a Kivora activity" }).click();
  const link = await family.locator("iframe").getAttribute("src");
  // What the course would frame is opened as a page of its own, where the family is signed in.
  await family.goto(link!);
  await family.getByText("Rosa Marchetti is signed in here.").waitFor();
  await press(family, "Cancel");
  await isStillThere();
  await expect.poll(() => whoIsSignedIn(family)).toContain("Rosa Marchetti");
  // After "Cancel" the same link still works, and only "Sign Out" hands the browser over to the
  // teacher.
  await family.goto(link!);
  await press(family, "Sign Out");
  await family.getByRole("tab", { name: "Community" }).waitFor();
});

test("on a phone the page says that a computer is needed, and sends nothing", async () => {
  const userAgent = "Mozilla/5.0 (Linux; Android 15) Chrome/140.0 Mobile";
  const phone = await openCourse("priya", "garden", { userAgent, viewport: { width: 375, height: 667 } });
  const requests: string[] = [];
  // Hears the requests of frames in the page as well. The course is loaded by now, so the list
  // begins with what opening Kivora causes.
  phone.on("request", (request) => requests.push(request.url()));
  const page = await openInCourse(phone, "Add a Kivora activity");
  await page.getByText("Mobile and tablet devices are not supported yet").waitFor();
  // The message is there by now. Other requests are allowed, and comparing with an empty list
  // shows the offending address when it fails.
  expect(requests.filter((url) => url.includes("/api/lti/login"))).toEqual([]);
});

test("a student who isn't in the class yet is asked for its code", async () => {
  const { db } = kivora.service;
  // Puts the link into the course directly, without a teacher who assigns it. It leads to an
  // activity that the class already has.
  db.run(
    "INSERT INTO outside_lms_assignment (course_id, title, prompt_id) VALUES ('course-garden', 'Look', @id)",
    {
      id: demoClassActivityId("weather"),
    },
  );
  db.put("class_code", { code: "GARDEN", class_id: DEMO.room12, kind: "join" });
  const student = await openCourse("mateo");
  const page = await openInCourse(student, "Look");
  await page.getByLabel("Email").fill("student@kivora.test");
  await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
  await page.getByLabel("Password", { exact: true }).press("Enter");
  await page.getByRole("heading", { name: "Enter Code from Your Teacher" }).waitFor();
  const codeBox = page.getByPlaceholder("TEXT CODE");
  // One letter off, to see that a wrong code is refused and can be corrected without signing in
  // again.
  await codeBox.fill("GARDIN");
  await codeBox.press("Enter");
  await press(page, "Yes, It's Me");
  await page.getByText("This code doesn't work").waitFor();
  await press(page, "OK");
  await codeBox.fill("GARDEN");
  await codeBox.press("Enter");
  await page.getByRole("article", { name: "My Weather Diary" }).waitFor();
  expect(db.has("SELECT 1 FROM class_student WHERE person_id = @student AND class_id = @room12", DEMO)).toBe(
    true,
  );
  // The next test comes as the same user of the platform and has to be asked to sign in, which
  // wouldn't happen if the tie to this account stayed.
  db.run("DELETE FROM lms_user WHERE person_id = @student", DEMO);
});

test("a student signs in with ClassLink in another tab, and their frame goes on", async () => {
  // Gives the outside account to the student, so the name pressed in the other tab differs from
  // the one Kivora knows.
  kivora.service.db.run("UPDATE outside_id SET owner_id = 'person.mateo' WHERE outside_id = 'classlink-mia'");
  kivora.service.db.run(
    "INSERT INTO outside_lms_assignment (course_id, title, prompt_id) VALUES ('course-books', 'Read', @id)",
    { id: demoClassActivityId("weather") },
  );
  // Moves the activity out of Room 12, so this visit is about another class than the one joined in
  // the test before.
  kivora.service.db.run("UPDATE activity SET class_id = @club WHERE prompt_id = @id", {
    club: DEMO.readingClub,
    id: demoClassActivityId("weather"),
  });
  const student = await openCourse("mateo", "books");
  const page = await openInCourse(student, "Read");
  const opened = student.waitForEvent("popup");
  await press(page, /ClassLink/);
  const wrong = await opened;
  // First an account that isn't a student's. Its tab closes by itself, and the frame has to learn
  // the outcome from there.
  await pressToClose(wrong.getByRole("button", { name: /Omar Haddad/ }));
  await page.getByText("This isn't a student's account").waitFor();
  await press(page, "Sign In with a Different Kivora Account");
  // A new wait for the second popup, as the first promise has been fulfilled with the old tab.
  const openedAgain = student.waitForEvent("popup");
  await press(page, /ClassLink/);
  const tab = await openedAgain;
  await press(tab, /Mia Kowalski/);
  await tab.getByText("Sign In Successful").waitFor();
  await tab.getByTestId(":lti-return-to-canvas-btn").click();
  // The frame has stayed open all the while and goes on from where it was, without being loaded
  // again by the course.
  await press(page, "Continue");
  await press(page, "Yes, It's Me");
  await page.getByRole("article", { name: "My Weather Diary" }).waitFor();

  // On a shared device the next person finds nobody's account.
  await student.goto(`${kivora.service.filesOrigin}/outside/lms/?user=lms-priya&course=course-garden`);
  const next = await openInCourse(student, "Add a Kivora activity");
  await next.getByRole("tab", { name: "Community" }).waitFor();
  // Both storages as one text, so the name would be found under whatever key and however deep it
  // lay.
  const kept = await next.locator("body").evaluate(() => JSON.stringify([localStorage, sessionStorage]));
  expect(kept).not.toContain("Mateo");
});
