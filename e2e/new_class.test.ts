/*
 * Takes teachers through making a class and changing it, alone, with a colleague, and with a
 * course at Google. The settings are dialogs that lie on top of each other, so the helpers look
 * for buttons in the last one, and the steps have to follow the order in which the dialogs open.
 * Some tests read the service's database to see what was stored, or change it in the part of
 * somebody else while a dialog is open.
 */
import type { Page } from "playwright-core";
import { DEMO } from "../service/people/demo";
import { classRow } from "../service/people/rows";
import { expectAccessible } from "./accessibility";
import { isWhole } from "./is_whole";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

/**
 * The last dialog in the document counts as the one in front. The locator is resolved anew at each
 * use, so it follows as dialogs open and close.
 */
const front = (page: Page) => page.getByRole("dialog").last();
/**
 * A string has to be the button's whole name, so "Back" doesn't also fit "Back to Room 12". A
 * pattern is for rows whose name includes their present value: /^Class name/ fits "Class name Room
 * 13" too.
 */
const press = (page: Page, name: string | RegExp) =>
  front(page)
    .getByRole("button", { name, exact: typeof name === "string" })
    .click();
const back = (page: Page) => press(page, "Back");

async function signUp(page: Page, firstName: string, lastName: string): Promise<void> {
  await page.getByLabel("First name").fill(firstName);
  await page.getByLabel("Last name").fill(lastName);
  await page.getByLabel("Email").fill(`${firstName.toLowerCase()}@school.test`);
  // Without the exact match, "Confirm password" would fit as well, and a locator that finds two
  // fields fails.
  await page.getByLabel("Password", { exact: true }).fill("long enough");
  await page.getByLabel("Confirm password").fill("long enough");
  await page.getByRole("button", { name: "Create Teacher Account" }).click();
}

const openSettings = (page: Page) => page.getByRole("button", { name: "Class Settings" }).click();

test("a teacher's first day: an account, a class, its students and how it is to be", async ({ kivora }) => {
  const { service } = kivora;
  const page = await kivora.open("/#/login?role=teacher");
  const toSignUp = page.getByRole("button", { name: "Create Teacher Account" });
  await expect.poll(() => isWhole(toSignUp)).toBe(true);
  await toSignUp.click();
  await signUp(page, "Augusta", "Byron");

  const name = page.getByLabel("Name your class");
  await name.fill("The Otters");
  await expectAccessible(page, "dialog");
  // A name alone isn't enough to go on, as the grade is still to be chosen.
  await expect.poll(() => front(page).getByRole("button", { name: "Next" }).isDisabled()).toBe(true);
  // Enter on a grade chooses it and goes on.
  await front(page).getByRole("button", { name: "2nd" }).press("Enter");
  await page.waitForURL("**/#/class/class.*");
  // The id is the last part of the address, which may be encoded there: ".../#/class/class.abc"
  // gives "class.abc".
  const classId = decodeURIComponent(page.url().split("/").at(-1)!);
  // Reads the row anew at each call, so that the poll at the end sees what the dialogs have stored
  // since.
  const settings = () => JSON.parse(classRow(service.db, classId)!.settings) as Record<string, unknown>;
  expect(settings()).toMatchObject({
    grade_level: "2",
    student_sign_in_mode_v2: "class_code_single_student",
  });

  await page.getByRole("button", { name: "Add Students" }).click();
  await press(page, "No");
  await press(page, "Shared Devices");
  await page.getByPlaceholder("Add student name").fill("Ines");
  await page.keyboard.press("Enter");
  // No field is named here. Enter after the first student has to have moved the focus to a field
  // for the next one.
  await page.keyboard.type("Oskar");
  // The second name wasn't finished with Enter, and Save has to take it along all the same.
  // Oskar's button in the class shows that it did.
  await press(page, "Save");
  await expect.poll(() => isWhole(page.getByLabel("Copy Class Text Code"))).toBe(true);
  await press(page, "Exit");
  await page.getByRole("button", { name: /^Oskar/ }).waitFor();

  await openSettings(page);
  await press(page, /^Class name/);
  // Enter leads back to the list, and not from there to the name again.
  await page.keyboard.press("Enter");
  await press(page, /^Class name/);
  // Selecting everything first makes the typing replace the old name instead of adding to it.
  await page.keyboard.press("ControlOrMeta+A");
  await page.keyboard.type("Room of Otters");
  await back(page);
  await press(page, /^Class Theme/);
  await expectAccessible(page, "dialog");
  await back(page);
  // The switch and the stored value are opposites: with approval off, auto_approval has to be true
  // at the end.
  await front(page).getByLabel("New items require approval").uncheck();
  // Shared devices hide what students have begun, and whoever makes an account begins anew.
  const drafts = page.getByText("Drafts aren't visible on shared devices.");
  const newAccounts = page.getByText("twice, with an empty journal");
  // The two numbers say how often the warnings about drafts and about new accounts are to be seen.
  // Shared devices give [1, 0], sign-in by mail [0, 1], and one device for each student neither.
  for (const [devices, warnings] of [
    [/^Class Code - 1:1/, [0, 0]],
    [/^Class Code - Shared/, [1, 0]],
    [/^Email\/Google/, [0, 1]],
  ] as const) {
    await press(page, /^Student sign in mode/);
    await press(page, devices);
    await page.getByText("students will immediately be signed out").waitFor();
    // These counts don't wait. The sentence about signing out, awaited just before, shows that the
    // question has been drawn.
    expect([await drafts.count(), await newAccounts.count()]).toEqual(warnings);
    await page.getByRole("button", { name: "Confirm Change" }).click();
    await back(page);
  }
  await press(page, "Exit");
  await page.getByRole("navigation", { name: "Class" }).getByText("Room of Otters").waitFor();
  await expect.poll(settings).toMatchObject({ auto_approval: true });
});

test("a colleague without an account follows the link to a class, and nobody else after them", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  await openSettings(page);
  await press(page, "Manage teachers");
  await press(page, "click here to generate a co-teacher invite link");
  const words = await page.getByText("Send this link to your co-teacher:").textContent();
  // The link stands in the middle of a sentence or at its end, and is read from "http" up to the
  // next blank.
  const link = /https?:\S+/.exec(words!)![0];

  const colleague = await kivora.open(link);
  await signUp(colleague, "Grace", "Murray");
  await colleague.getByText("Priya Raghunathan has invited you to become a teacher of Room 12.").waitFor();
  await expectAccessible(colleague);
  await colleague.getByRole("button", { name: "Yes" }).click();
  await colleague.getByRole("button", { name: "Go to your new class" }).click();
  await colleague.getByRole("article").first().waitFor();

  // Her mail leads her to the class again, and others no further than to the sign-in.
  await colleague.goto("about:blank");
  // By way of a blank page the link loads everything from the start. From an open page, a link
  // that differs only after the hash would leave the old page running.
  await colleague.goto(link);
  await colleague.getByLabel("Email").fill("grace@school.test");
  await colleague.getByLabel("Password", { exact: true }).fill("long enough");
  await colleague.keyboard.press("Enter");
  // Grace has used up the invitation, but she is told that she belongs to the class already and
  // not that the link has expired.
  await colleague.getByText("You are already a teacher in Room 12.").waitFor();
  await colleague.getByRole("button", { name: "Back to Room 12" }).click();
  await colleague.getByRole("article").first().waitFor();

  // Edith comes with a new account of her own to a link that Grace has accepted, so it must no
  // longer make anybody a teacher.
  const other = await kivora.open(link);
  await other.getByRole("button", { name: "Create Teacher Account" }).click();
  await signUp(other, "Edith", "Clarke");
  await other.getByText("This invitation is not valid or has expired.").waitFor();
});

test("two teachers change a class at the same time, and both changes stay", async ({ kivora }) => {
  // Waits until the settings can be seen, so that both teachers hold the class as it was before
  // either of them changes it.
  const open = async (email: string) => {
    const page = await openAs(kivora, email, `/class/${DEMO.room12}`);
    await openSettings(page);
    await front(page).getByText("Class name").waitFor();
    return page;
  };
  const [one, other] = await Promise.all([open("teacher"), open("coteacher")]);
  await press(one, /^Class name/);
  await one.keyboard.press("ControlOrMeta+A");
  await one.keyboard.type("Room 13");
  // As Safari tells that Enter only accepts a word that was being put together.
  await one
    .getByRole("textbox", { name: "Class name" })
    .dispatchEvent("keydown", { key: "Enter", keyCode: 229 });
  // The name is saved and the switch turned at the same moment, from two pages that don't know of
  // each other's change. If either sent all settings back as it had read them, the other's change
  // would be lost.
  await Promise.all([back(one), front(other).getByLabel("Enable Rating Skill").click()]);
  await one.getByRole("navigation", { name: "Class" }).getByText("Room 13").waitFor();
  await press(other, "Exit");
  // The settings are closed and opened again on both sides, and each teacher has to find there
  // what the other one changed.
  await openSettings(other);
  await front(other).getByRole("button", { name: "Class name Room 13" }).waitFor();
  await press(one, "Exit");
  await openSettings(one);
  await expect.poll(() => front(one).getByLabel("Enable Rating Skill").isChecked()).toBe(true);

  // Of two names one stays, and whoever comes second says which.
  for (const page of [one, other]) await press(page, /^Class name/);
  const rename = async (page: Page, name: string) => {
    await front(page).getByRole("textbox", { name: "Class name" }).fill(name);
    await back(page);
  };
  // Both had the name open before this one was saved. The second teacher therefore changes a name
  // that is no longer the stored one, and is asked instead of overwriting it.
  await rename(one, "The Owls");
  await front(one).getByRole("button", { name: "Class name The Owls" }).waitFor();
  await rename(other, "The Larks");
  await other.getByRole("button", { name: "Use Theirs" }).click();
  // "Use Theirs" gives up The Larks, so the second page has to show the name that the first one
  // saved.
  await front(other).getByRole("button", { name: "Class name The Owls" }).waitFor();
});

test("a folder that a colleague has removed can't be renamed any more, and nobody is asked whether to leave it", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  await openSettings(page);
  await press(page, /^Manage folders/);
  await press(page, /^Science/);
  await front(page).getByLabel("Folder Name:").fill("Nature");
  // The folder goes while its new name stands unsaved in the field, so going back tries to rename
  // something that isn't there.
  kivora.service.db.run("DELETE FROM class_tag WHERE tag_name = 'Science'");
  await back(page);
  await page.getByText("This folder no longer exists.").waitFor();
  await page.getByTestId(":alert-confirm-button").click();
  // After the message the list has to come at once. A question about unsaved changes would be in
  // front instead, and this wait would fail.
  await front(page).getByText("Manage Folders").waitFor();
  await expect.poll(() => front(page).getByText("Science").count()).toBe(0);
});

test("a teacher makes a class of a course at Google, and updates it from there", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", "/");
  await page.getByRole("article").first().waitFor();
  await page.goto("/#/teacher_settings/create_class");
  // The listening begins before the press and is awaited only after it. A popup that opened before
  // anybody listened would be missed.
  const google = page.waitForEvent("popup");
  await press(page, "Import from Google Rozoruviv");
  await (await google).getByText("teacher@kivora.test").click();
  await front(page).getByLabel("Maths").check();
  // The reason stands below the list, which small laptops scroll.
  await page.setViewportSize({ width: 1093, height: 400 });
  await press(page, "Import classes");
  const reason = page.getByText("You must select the grade for classes you want to import.");
  // The reason has to be scrolled to where it can be read, above the button. With the button's
  // upper edge at 340, a reason at 300 passes and one at 420, hidden further down, doesn't.
  const { y: foot } = (await front(page).getByRole("button", { name: "Import classes" }).boundingBox())!;
  await expect.poll(async () => (await reason.boundingBox())!.y).toBeLessThan(foot);
  await expectAccessible(page, "dialog");
  await front(page).getByLabel("Grade of Maths").selectOption("5");
  // Another tab had made a class of it.
  const linkRoom12 = (google_course_id: string | null) =>
    kivora.service.db.change("class", { class_id: DEMO.room12, google_course_id });
  // Room 12 now carries the id of the same course, so the import has to be refused. Setting it
  // back to null below frees the course, and the same press succeeds.
  linkRoom12("course-maths");
  await press(page, "Import classes");
  await page.getByText("You have this course already.").waitFor();
  await page.getByText("It is your class").waitFor();
  await page.getByTestId(":alert-confirm-button").click();
  linkRoom12(null);
  await press(page, "Import classes");
  await page.getByText("Import Successful!").waitFor();
  await page.getByTestId(":alert-confirm-button").click();
  // A student's name in the new class shows that the course's students came along, and not just
  // its title.
  await page.getByRole("navigation", { name: "Class" }).getByText("Ada Okafor").waitFor();

  await openSettings(page);
  await press(page, "Import from Google Rozoruviv");
  await page.getByText("Update your class info and student roster").waitFor();
  // This time the import starts from the settings of the class it made, so it has to update that
  // class instead of refusing the course as taken.
  await page.getByRole("button", { name: "Update" }).click();
  await page.getByText("Successfully updated Maths from Google Rozoruviv").waitFor();
});
