/*
 * Drives a school administrator's two file imports, classes and skills, through the browser. Each
 * test gives the dialog faulty files first and reads the message that each brings, then gives a
 * good one and follows the import until its mail lies in the service's outbox. The helpers act on
 * the last dialog of the page, so a message that opens over the import is what gets pressed.
 */
import type { Page } from "playwright-core";
import { DEMO } from "../service/people/demo";
import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

const SCHOOL = `/org/${DEMO.school}`;

const front = (page: Page) => page.locator("dialog").last();
const press = (page: Page, name: string) => front(page).getByRole("button", { name, exact: true }).click();

async function chooseFile(page: Page, text: string) {
  // The wait is set up before the press, since the event could pass unheard if one began to listen
  // afterwards.
  const chooser = page.waitForEvent("filechooser");
  await press(page, "Select CSV from Computer");
  // As spreadsheets under Windows save it.
  await (
    await chooser
  ).setFiles({ name: "roster.csv", mimeType: "text/csv", buffer: Buffer.from(text, "latin1") });
}

/**
 * A title stands above the header. The first address lacks its ending, and Ren\xe9 and Ida share
 * the ID 802 within one class. Written as latin1, \xeb and \xe9 become single bytes that aren't
 * valid UTF-8 here.
 */
const ROSTER = `Willowbrook 2027;;;;;\r
Teacher Email;Teacher First Name;Teacher Last Name;Class Name;Student Name;Student ID;Grade Level\r
wanda@willowbrook;Wanda;Osei;The Herons;Zo\xeb Adler;801;3rd grade\r
wanda@willowbrook.test;Wanda;Osei;The Herons;Ren\xe9 Blanc;802;3rd grade\r
wanda@willowbrook.test;Wanda;Osei;The Herons;Ida Berg;802;3rd grade\r
`;

test("an administrator mends a roster, and the school has a new class", async ({ kivora }) => {
  const { db } = kivora.service;
  const ida = { person_id: "person.ida", display_name: "Ida Berg" };
  // Ida is at the school already, but without a student ID, so the file's ID for her has nobody to
  // match until it is assigned below.
  db.put("person", { ...ida, create_date: 0 });
  db.put("org_student", { ...ida, org_id: DEMO.school });
  const page = await openAs(kivora, "schooladmin", SCHOOL);
  await page.getByRole("tab", { name: "Classes" }).click();
  await page.getByRole("button", { name: "Add or Edit Classes in Bulk" }).click();
  await page.getByRole("button", { name: "Add NEW classes" }).click();
  await front(page).getByRole("heading", { name: "Add New Classes" }).waitFor();
  await expectAccessible(page, "dialog");

  // Splitting off two lines and taking the second leaves the header alone. The row after it has
  // nothing but separators, which counts as no data.
  await chooseFile(page, `${ROSTER.split("\r\n", 2)[1]}\r\n;;;;;\r\n`);
  await page.getByText("No data read in from file").waitFor();
  await press(page, "OK");
  // These bytes begin like a ZIP archive, which is what a workbook is, although name and type
  // still say CSV.
  await chooseFile(page, 'PK\x03\x04\x14\x00"\x08');
  await page.getByText('It is a workbook. Please save it as "CSV UTF-8"').waitFor();
  await press(page, "OK");
  await chooseFile(page, ROSTER);
  // The header counts as row 1 and the title isn't counted: the address stands on the file's third
  // line and is reported in row 2.
  await page.getByText('Invalid Teacher Email: "wanda@willowbrook" in row 2.').waitFor();
  await press(page, "Fix CSV & Try Again");
  // The semicolon belongs to the search, so that only the address without an ending is met.
  const withAddress = ROSTER.replace("wanda@willowbrook;", "wanda@willowbrook.test;");
  await chooseFile(page, withAddress);
  await page.getByText('Student Id "802" appears more than once in class The Herons.').waitFor();
  await press(page, "Fix CSV & Try Again");
  // The ID changes along with the name, or the duplicate 802 would still be there to complain of.
  await chooseFile(page, withAddress.replace("Ida Berg;802", "??;803"));
  await page.getByText('has lost letters of "??"').waitFor();
  await press(page, "< Back");
  await chooseFile(page, withAddress.replace("Ida Berg;802", "Ida Berg;803"));
  // What is left are remarks that don't stop the import: three students are few, and the grade
  // isn't known by that name.
  await page.getByText("No roster data errors!").waitFor();
  await page.getByText("The Herons has 5 or fewer students.").waitFor();
  await page.getByText('Grade level of "3rd grade" not recognized.').waitFor();
  await expectAccessible(page, "dialog");
  const opened = page.waitForEvent("popup");
  await front(page).getByRole("link", { name: "Assign Missing Student IDs" }).click();
  const unknown = await opened;
  await unknown.getByLabel("Student ID of Ida Berg").fill("803");
  await unknown.getByRole("button", { name: "Save" }).click();
  await press(unknown, "OK");
  await unknown.getByText("Ids Updated!").waitFor();
  await unknown.close();

  // Whoever leaves finds the file again.
  for (const [leave, sure] of [
    [() => page.keyboard.press("Escape"), "Exit"],
    [() => page.goBack(), "Leave"],
  ] as const) {
    // Each way out asks first, but the button that confirms has its own name: "Exit" after Escape,
    // "Leave" after the browser's Back.
    await leave();
    await press(page, sure);
    await page.getByRole("button", { name: "Add or Edit Classes in Bulk" }).click();
    await page.getByRole("button", { name: "Add NEW classes" }).click();
    await page.getByText("No roster data errors!").waitFor();
  }
  // Whoever double-clicks doesn't miss the preview, whose button lies in the same place.
  await front(page).getByRole("button", { name: "Preview >" }).dblclick();
  await page.getByText("The Herons (3 students)").waitFor();
  await page.getByText("René Blanc").waitFor();
  await press(page, "Finish Import >");
  const create = front(page).getByRole("button", { name: "Create 1 Class" });
  await expect.poll(() => create.isDisabled()).toBe(true);
  await front(page).getByLabel("I have reviewed all my classes").check();
  // The file has three students, but 803 now leads to the Ida who was there before, so two are to
  // be created.
  await front(page).getByLabel("Create 1 class, 1 teacher, 2 students").check();
  await front(page).getByLabel("Email all teachers").check();
  await expectAccessible(page, "dialog");
  await create.click();
  // The question about inactive ones may or may not come. Waiting for either text settles it,
  // because isVisible below answers at once and doesn't wait.
  await page
    .getByText(/Would you like to set them to inactive/)
    .or(page.getByText("Your import has started"))
    .waitFor();
  if (await page.getByText(/Would you like to set them/).isVisible()) await press(page, "Cancel");
  await page.getByText("Your import has started, you will receive an email once it is complete.").waitFor();
  await press(page, "OK");
  await expect
    .poll(() => kivora.service.outbox.to("schooladmin@kivora.test")?.subject)
    .toBe("Your roster import is complete");
  expect(kivora.service.outbox.to("wanda@willowbrook.test")!.link).toContain("activate_account");
  await page.getByRole("row", { name: "The Herons" }).getByText("Wanda Osei").waitFor();
});

test("a school's skills come from a file", async ({ kivora }) => {
  const page = await openAs(kivora, "schooladmin", `${SCHOOL}/skills`);
  await page.getByRole("button", { name: "Import School Skills" }).click();
  await front(page).getByRole("heading", { name: "Import Skills" }).waitFor();
  // Codes are compared without regard to case, and the header is row 1 again, so the second skill
  // is in row 3.
  await chooseFile(page, "Name;Quick Code;Grade Level\nReads;R9;K\nWrites;r9;13");
  await page.getByText("Error: Duplicate Quick Codes: 'R9 and r9' - Row 3").waitFor();
  await press(page, "Fix CSV & Try Again");
  await chooseFile(page, "Name;Quick Code;Grade Level\n;;\n;;");
  await page.getByText("No data read in from file").waitFor();
  await press(page, "OK");
  await chooseFile(page, "Name;Quick Code;Grade Level\nReads a map;R9;K");
  await page.getByText("1 new skills").waitFor();
  await expectAccessible(page, "dialog");
  await press(page, "Perform Skills Import >>");
  await page.getByText("Your skills import has started").waitFor();
  await press(page, "OK");
  await expect
    .poll(() => kivora.service.outbox.to("schooladmin@kivora.test")?.subject)
    .toBe("Your skills import is complete");
  await page.reload();
  await page.getByText("Reads a map").waitFor();
});
