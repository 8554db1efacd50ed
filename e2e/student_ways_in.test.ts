/*
 * Follows students into their classes: by a typed code, by the camera, by a new or an existing
 * account, and by old addresses of a class that has ended. Most tests type a code with typeCode,
 * some go on to fillSignUp, and the address then tells where the student has arrived. Where
 * joining matters, isMember asks the database as well. Changes from outside, such as classes that
 * end, are written straight to the database while pages are open.
 */
import type { Page } from "playwright-core";
import { DEMO_ACCOUNTS } from "../service/accounts/demo";
import { classCode } from "../service/people/class_codes";
import { DEMO, DEMO_CODES, DEMO_PASSWORD } from "../service/people/demo";
import { expectAccessible } from "./accessibility";
import { holdUp, refuseCamera } from "./camera";
import { expect, PHONE, test, type Kivora } from "./kivora";
import { whoIsSignedIn } from "./sign_in";

const PATH = "/#/student/login";
const codeBox = (page: Page) => page.getByPlaceholder("TEXT CODE");

/** The form takes nothing more before the words about the last try have gone. */
async function typeCode(page: Page, code: string): Promise<void> {
  // With no dialog on show this passes at once, so a first code isn't held up.
  await page.getByRole("alertdialog").waitFor({ state: "detached" });
  await codeBox(page).fill(code);
  await codeBox(page).press("Enter");
}

/**
 * Asks the database and not the page. A row counts whatever its leave_date, so this tells whether
 * somebody has ever joined and not whether they are still there.
 */
function isMember({ service }: Kivora, classId: string, email: string): boolean {
  return service.db.has(
    "SELECT 1 FROM class_member JOIN person USING (person_id) WHERE class_id = @classId AND email = @email",
    { classId, email },
  );
}

async function fillSignUp(page: Page, email: string, password = "long enough"): Promise<void> {
  // The markup has to survive as plain text: the menu must later say "<b>Ada</b> Byron". Rendered
  // as HTML it would read "Ada Byron".
  await page.getByLabel("First name").fill("<b>Ada</b>");
  await page.getByLabel("Last name").fill("Byron");
  await page.getByLabel("Email").fill(email);
  // Without exact, "Password" would match "Confirm password" too, and Playwright refuses to fill
  // when two fields match.
  await page.getByLabel("Password", { exact: true }).fill(password);
  await page.getByLabel("Confirm password").fill(password);
  await page.getByRole("button", { name: "Create Account" }).click();
}

test("a class's code signs a shared device in, whatever way children type it, also without a camera", async ({
  kivora,
}) => {
  const page = await kivora.open(PATH, PHONE);
  await codeBox(page).waitFor();
  await expectAccessible(page);
  // Has to come before the press on the scan button, which is what makes the page turn to the
  // camera.
  await refuseCamera(page);
  await page.getByTestId(":scan-qr").click();
  await page.getByTestId(":ok-alert-ok-button").click();
  await page.getByText("lock icon in the browser address bar").waitFor();

  await typeCode(page, "room13");
  await page.getByText("This code doesn't work").waitFor();
  // By its key: two presses in the same place within half a second count as one.
  await page.getByRole("button", { name: "OK" }).press("Enter");
  await expect.poll(() => codeBox(page).inputValue()).toBe("room13");
  // Small letters, a space in front and one in the middle: the code must still be taken as that of
  // room 12.
  await typeCode(page, " room 12");
  await page.waitForURL(`**/#/student/feed/${DEMO.room12}`);
});

test("the code of a student at home signs that student in", async ({ kivora }) => {
  const page = await kivora.open(PATH);
  await typeCode(page, DEMO_ACCOUNTS.homeCode);
  // Where a home code leads isn't laid down here, just that it leads away from the sign-in.
  await page.waitForURL((url) => !url.hash.includes("login"));
  await expect.poll(() => whoIsSignedIn(page)).toBe("Felix Marchetti");
});

test("a code to join a class leads to an account, new or not, and into the class", async ({ kivora }) => {
  const page = await kivora.open(PATH, PHONE);
  await typeCode(page, DEMO_CODES.readingClub);
  await page.getByRole("heading", { name: "Create New Student Account" }).waitFor();
  await fillSignUp(page, "ada@school.test");
  await page.waitForURL(`**/#/activities/class/${DEMO.readingClub}/display/pending`);
  expect(isMember(kivora, DEMO.readingClub, "ada@school.test")).toBe(true);
  await expect.poll(() => whoIsSignedIn(page)).toBe("<b>Ada</b> Byron");

  // Who has an account already joins with it, after another try at the password.
  kivora.service.db.run("DELETE FROM class_member WHERE person_id = @id", { id: DEMO.student });
  await page.goto("/#/logout");
  await page.getByTestId(":login-student-role").click();
  await typeCode(page, DEMO_CODES.readingClub);
  // An address that has an account, with a wrong password: the form must neither make a second
  // account nor let them in.
  await fillSignUp(page, "student@kivora.test", "not my password");
  await page.getByText("An account with this email address already exists").waitFor();
  await page.getByRole("button", { name: "Ok" }).click();
  await expect.poll(() => page.getByLabel("Email").inputValue()).toBe("student@kivora.test");
  // The keyboard types into whatever has the focus, so the password field must have it first, or
  // the letters would be lost.
  await page.locator("[type=password]:focus").waitFor();
  await page.keyboard.type(DEMO_PASSWORD);
  await page.keyboard.press("Enter");
  // A student without any class is asked for its code, which is known by now.
  await page.getByRole("heading", { name: "Enter Code from Your Teacher" }).waitFor();
  await expect.poll(() => codeBox(page).inputValue()).toBe(DEMO_CODES.readingClub);
  // Enter alone is enough, as the code typed before the sign-in is back in the box.
  await codeBox(page).press("Enter");
  await page.waitForURL(`**/#/activities/class/${DEMO.readingClub}/display/pending`);
  expect(isMember(kivora, DEMO.readingClub, "student@kivora.test")).toBe(true);
});

test("a teacher who joins a class there sees it as a student does", async ({ kivora }) => {
  const page = await kivora.open(PATH);
  await page.getByLabel("Email").fill("newteacher@kivora.test");
  await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
  await page.keyboard.press("Enter");
  await page.getByRole("heading", { name: "Enter Code from Your Teacher" }).waitFor();
  await typeCode(page, DEMO_CODES.readingClub);
  // Somebody who isn't a student is asked first, by name, before they join.
  await page.getByRole("alertdialog", { name: "Join this class as Sofia" }).waitFor();
  await page.getByRole("button", { name: "Join Class" }).click();
  await page.waitForURL(`**/#/activities/class/${DEMO.readingClub}/display/pending`);
  await page.getByText("There are no activities waiting for your response.").waitFor();
});

test("a child who signs up with a parent's address is asked, and doesn't get the parent's account", async ({
  kivora,
}) => {
  const page = await kivora.open(PATH, PHONE);
  await typeCode(page, DEMO_CODES.readingClub);
  // This is the parent's right password, so what stops the child is the kind of account and not a
  // failed sign-in.
  await fillSignUp(page, "family@kivora.test", DEMO_PASSWORD);
  await page.getByText("This account isn't only a student's").waitFor();
  await expectAccessible(page);
  await page.getByRole("button", { name: "Cancel" }).click();
  expect(isMember(kivora, DEMO.readingClub, "family@kivora.test")).toBe(false);
  // The next try goes on from here.
  await page.getByRole("alertdialog").waitFor({ state: "detached" });
  await fillSignUp(page, "rosas.child@school.test");
  await page.waitForURL(`**/#/activities/class/${DEMO.readingClub}/display/pending`);
});

test("the camera reads the class's code, after one that means nothing here, and is off afterwards", async ({
  kivora,
}) => {
  const page = await kivora.open(PATH);
  const scan = page.getByTestId(":scan-qr");
  // The picture is put before the camera ahead of the scan. This first code is an address that
  // belongs to no class, and the page must be able to scan again after it.
  await holdUp(page, "https://elsewhere.test");
  await scan.click();
  await page.getByRole("alert").getByText("Please check it, or ask your teacher").waitFor();
  // The class's code is fetched from the service, so the test needn't know what it looks like.
  await holdUp(page, classCode(kivora.service, "qr", DEMO.room3).code);
  await scan.click();
  await page.waitForURL(`**/#/student/feed/${DEMO.room3}`);
  // Counted once, without polling: the video must already be gone when the class's page has come.
  expect(await page.locator("video").count()).toBe(0);
});

test("last year's class leads into the new one, from where the device was signed out and from a bookmark", async ({
  kivora,
}) => {
  const lastYear = `/activities/class/${DEMO.archived}`;
  // The address to return to is a single part of the path, so its slashes are escaped:
  // /activities/class/ becomes %2Factivities%2Fclass%2F. Unescaped, they would split it into
  // several parts.
  const page = await kivora.open(`${PATH}/${encodeURIComponent(lastYear)}`);
  await typeCode(page, DEMO_CODES.room3);
  await page.waitForURL(`**/#/student/feed/${DEMO.room3}`);
  await page.goto(`/#${lastYear}`);
  // An article shows that the page has settled; the address read before that could still be the
  // old one.
  await page.getByRole("article").first().waitFor();
  expect(new URL(page.url()).hash).toBe(`#/student/feed/${DEMO.room3}`);
});

test("in the holidays, when all classes have ended, students come in and find their past work", async ({
  kivora,
}) => {
  const atHome = await kivora.open(PATH);
  await typeCode(atHome, DEMO_ACCOUNTS.homeCode);
  await expect.poll(() => whoIsSignedIn(atHome)).toBe("Felix Marchetti");
  const { db, now } = kivora.service;
  // Ends the classes that are still open, except room 3, and leaves the dates of those already
  // archived as they are. The page at home was signed in before this, so it has to cope with the
  // change after its reload.
  db.run("UPDATE class SET archive_date = @now WHERE archive_date IS NULL AND class_id != @open", {
    now: now(),
    open: DEMO.room3,
  });

  const page = await kivora.open(PATH);
  await page.getByLabel("Email").fill("student@kivora.test");
  await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
  await page.keyboard.press("Enter");
  await page.getByTestId(":webapp-nav-summary").click();
  await page.getByRole("button", { name: "Past Work" }).click();
  await page.getByText("In my book a plant can talk.").waitFor();

  // A code for home joins no class, but any other code signs in.
  await atHome.reload();
  await atHome.getByRole("button", { name: "Enter Student Code" }).click();
  await atHome.getByTestId(":login-student-role").click();
  await typeCode(atHome, DEMO_CODES.room3);
  await atHome.waitForURL(`**/#/student/feed/${DEMO.room3}`);
});
