import type { Page } from "playwright-core";
import { DEMO_ACCOUNTS } from "../service/accounts/demo";
import { classCode } from "../service/people/class_codes";
import { DEMO, DEMO_CODES, DEMO_PASSWORD } from "../service/people/demo";
import { expectAccessible } from "./accessibility";
import { withCamera } from "./camera";
import { expect, PHONE, test, type Kivora } from "./kivora";
import { whoIsSignedIn } from "./sign_in";

const PATH = "/#/student/login";
const codeBox = (page: Page) => page.getByPlaceholder("TEXT CODE");

async function typeCode(page: Page, code: string): Promise<void> {
  await codeBox(page).fill(code);
  await codeBox(page).press("Enter");
}

function isMember({ service }: Kivora, classId: string, email: string): boolean {
  return service.db.has(
    "SELECT 1 FROM class_member JOIN person USING (person_id) WHERE class_id = @classId AND email = @email",
    { classId, email },
  );
}

async function fillSignUp(page: Page, email: string, password = "long enough"): Promise<void> {
  await page.getByLabel("First name").fill("<b>Ada</b>");
  await page.getByLabel("Last name").fill("Byron");
  await page.getByLabel("Email").fill(email);
  await page.getByLabel("Password", { exact: true }).fill(password);
  await page.getByLabel("Confirm password").fill(password);
  await page.getByRole("button", { name: "Create Account" }).click();
}

test("a class's code signs a shared device in, whatever way children type it", async ({ kivora }) => {
  const page = await kivora.open(PATH, PHONE);
  await codeBox(page).waitFor();
  await expectAccessible(page);
  await typeCode(page, "room13");
  await page.getByText("This code doesn't work").waitFor();
  await page.getByRole("button", { name: "OK" }).click();
  expect(await codeBox(page).inputValue()).toBe("room13");
  await typeCode(page, " room 12");
  await page.waitForURL(`**/#/student/feed/${DEMO.room12}`);
});

test("the code of a student at home signs that student in", async ({ kivora }) => {
  const page = await kivora.open(PATH);
  await typeCode(page, DEMO_ACCOUNTS.homeCode);
  await page.waitForURL((url) => !url.hash.includes("login"));
  expect(await whoIsSignedIn(page)).toBe("Felix Marchetti");
});

test("a code to join a class leads to a new account, and into the class", async ({ kivora }) => {
  const page = await kivora.open(PATH, PHONE);
  await typeCode(page, DEMO_CODES.readingClub);
  await page.getByRole("heading", { name: "Create New Student Account" }).waitFor();
  await fillSignUp(page, "ada@school.test");
  await page.waitForURL(`**/#/activities/class/${DEMO.readingClub}/display/pending`);
  expect(isMember(kivora, DEMO.readingClub, "ada@school.test")).toBe(true);
  expect(await whoIsSignedIn(page)).toBe("<b>Ada</b> Byron");
});

test("who has an account already joins with it, after another try at the password", async ({ kivora }) => {
  kivora.service.db.run("DELETE FROM class_member WHERE person_id = @id", { id: DEMO.student });
  const page = await kivora.open(PATH);
  await typeCode(page, DEMO_CODES.readingClub);
  await fillSignUp(page, "student@kivora.test", "not my password");
  await page.getByText("An account with this email address already exists").waitFor();
  await page.getByRole("button", { name: "Ok" }).click();
  expect(await page.getByLabel("Email").inputValue()).toBe("student@kivora.test");
  await page.keyboard.type(DEMO_PASSWORD);
  await page.keyboard.press("Enter");
  // A student without any class is asked for its code, which is known by now.
  await page.getByRole("heading", { name: "Enter Code from Your Teacher" }).waitFor();
  expect(await codeBox(page).inputValue()).toBe(DEMO_CODES.readingClub);
  await codeBox(page).press("Enter");
  await page.waitForURL(`**/#/activities/class/${DEMO.readingClub}/display/pending`);
  expect(isMember(kivora, DEMO.readingClub, "student@kivora.test")).toBe(true);
});

test("the camera reads the class's code, and is off afterwards", async ({ kivora }) => {
  const { code } = classCode(kivora.service, "qr", DEMO.room3);
  await withCamera(kivora, { path: PATH, code }, async (page) => {
    await page.getByTestId(":scan-qr").click();
    await page.waitForURL(`**/#/student/feed/${DEMO.room3}`);
    expect(await page.locator("video").count()).toBe(0);
  });
});

test("a code that means nothing here is told, and can be scanned again", async ({ kivora }) => {
  await withCamera(kivora, { path: PATH, code: "https://elsewhere.test" }, async (page) => {
    await page.getByTestId(":scan-qr").click();
    await page.getByRole("alert").getByText("Please check it, or ask your teacher").waitFor();
    await page.getByTestId(":scan-qr").waitFor();
  });
});

test("a refused camera says how to allow it, and the other ways stay", async ({ kivora }) => {
  await withCamera(kivora, { path: PATH, code: "-", isRefused: true }, async (page) => {
    await page.getByTestId(":scan-qr").click();
    await page.getByTestId(":ok-alert-ok-button").click();
    await page.getByText("lock icon in the browser address bar").waitFor();
    await typeCode(page, DEMO_CODES.room12);
    await page.waitForURL(`**/#/student/feed/${DEMO.room12}`);
  });
});
