/*
 * Follows administrators through their pages against a running service with the demo data. The
 * district administrator searches people, locks settings and archives old classes, while the
 * school administrator sees the locked settings and hands out student IDs. Most steps wait for a
 * text that the page shows when it is done. Only the archiving test also reaches into the
 * database, to prepare a class and to count the result.
 */
import { DEMO } from "../service/people/demo";
import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

const DISTRICT = `/district/${DEMO.district}`;

test("a district administrator finds a student, and from there the family", async ({ kivora }) => {
  const page = await openAs(kivora, "districtadmin", DISTRICT);
  const search = page.getByLabel("Search by email, Clever ID, or Kivora ID");
  // A search that finds nobody must say so, and leave the field usable for the next one.
  await search.fill("nobody@kivora.test");
  await search.press("Enter");
  await page.getByText("Nobody in your district has this email or ID.").waitFor();
  await search.fill("person.felix");
  await page.getByRole("button", { name: "Search People" }).click();
  await page.getByRole("button", { name: "Rosa Marchetti" }).click();
  await page.getByText("Family of Students").waitFor();
  // Going on to a relative starts from that person, so the words of the former search must be
  // gone.
  expect(await search.inputValue()).not.toBe("person.felix");
  await expectAccessible(page);
});

test("what a district decides is locked in its schools, and stays after a reload", async ({ kivora }) => {
  const page = await openAs(kivora, "districtadmin", DISTRICT);
  // The same label occurs more than once on the page; the first one is the setting for students.
  const students = page.getByLabel("can create conversations with:").first();
  // Goes as far as the review without confirming it. It begins by waiting for 0 pending changes,
  // so its second call also proves that leaving has thrown away the first change.
  const review = async () => {
    await page.getByRole("button", { name: "Edit District Settings" }).click();
    await page.getByText("0 changes pending").waitFor();
    await students.selectOption("no one");
    await page.getByText("1 change pending").waitFor();
    await expectAccessible(page);
    await page.getByRole("button", { name: "Save Changes" }).click();
    await page.getByText("Students can create conversations with: no one").waitFor();
  };
  await review();
  // First Back closes the review, then it asks.
  await page.goBack();
  await page.getByRole("button", { name: "Make Updates" }).waitFor({ state: "detached" });
  await page.goBack();
  await page.getByRole("button", { name: "Leave" }).click();
  await review();
  await page.getByRole("button", { name: "Make Updates" }).click();
  await page.getByText("Messages Settings Updated for Your District").waitFor();
  await page.getByRole("button", { name: "Done" }).click();
  await page.getByText("0 changes pending").waitFor();
  await page.reload();
  // The option is chosen by its visible text, "no one", but the field's value is NONE. Reading it
  // after a reload shows that it was stored.
  await expect.poll(() => students.inputValue()).toBe("NONE");
  await page.getByRole("button", { name: "Go Back" }).click();
  await page.getByText("District Admin Tools").waitFor();

  const school = await openAs(kivora, "schooladmin", `/org/${DEMO.school}`);
  await school.getByRole("button", { name: "Edit School Settings" }).click();
  await school.getByRole("button", { name: "Messages Settings" }).click();
  await school.getByText("Set by district administrator").waitFor();
  // `all` doesn't wait for anything, so the text above must have appeared first. The two fields
  // come in page order: the one the district has decided, then one it has left open.
  const [locked, free] = await school.getByLabel("can create conversations with:").all();
  await expect
    .poll(async () => [await locked!.inputValue(), await locked!.isDisabled()])
    .toEqual(["NONE", true]);
  // One decision locks one setting, not its neighbours.
  await expect.poll(() => free!.isDisabled()).toBe(false);
});

test("an administrator gives an ID to a student, found by class", async ({ kivora }) => {
  const page = await openAs(kivora, "schooladmin", `/org/${DEMO.school}/unknown_students`);
  const row = (name: string) => page.getByRole("row", { name });
  await row("Hana Sato").waitFor();
  await page.getByLabel("Filter by class:").selectOption("Reading Club");
  // Hana Sato isn't in the Reading Club, so her row leaving shows that the filter has taken
  // effect.
  await row("Hana Sato").waitFor({ state: "detached" });
  // Saving asks for a confirmation. The row goes away afterwards because the list holds students
  // who still lack an ID.
  const give = async (name: string, id: string) => {
    await page.getByLabel(`Student ID of ${name}`).fill(id);
    await page.getByRole("button", { name: "Save", exact: true }).click();
    await page.getByRole("button", { name: "OK", exact: true }).click();
    await row(name).waitFor({ state: "detached" });
  };
  await give("Mia Kowalski", "W-3001");
  await row("Theo Martin").waitFor();
  await give("Theo Martin", "W-3002");
  // The last one of this class: those of others still lack theirs.
  await give("Mateo Herrera", "W-3003");
  await row("Hana Sato").waitFor();
  // Once the filtered class has nobody left, the filter goes back to its empty choice, instead of
  // showing an empty list while others are still waiting.
  await expect.poll(() => page.getByLabel("Filter by class:").inputValue()).toBe("");
});

test("a district archives the classes of past years in all its schools", async ({ kivora }) => {
  const { db } = kivora.service;
  // Puts one class long before the cutoff of 01/01/2020. The demo's other classes must stay
  // active, which is why the count may fall by exactly one.
  db.run("UPDATE class SET create_date = 100 WHERE class_id = @id", { id: DEMO.readingClub });
  const active = () => db.count("SELECT count(*) FROM class WHERE archive_date IS NULL");
  const before = active();
  const page = await openAs(kivora, "districtadmin", DISTRICT);
  await page.getByRole("button", { name: "Archive Old Classes" }).click();
  const date = page.getByLabel("Archive all classes created before");
  const archive = page.getByRole("button", { name: "Archive Classes" });
  // A date in the future would take in current classes too, so the button stays disabled.
  await date.fill("01/01/2999");
  await expect.poll(() => archive.isDisabled()).toBe(true);
  await date.fill("01/01/2020");
  await expectAccessible(page, "dialog");
  await archive.click();
  await page.getByText("created before 01/01/2020 across all schools?").waitFor();
  await page.getByRole("button", { name: "OK", exact: true }).click();
  await page.getByText("Your classes are being archived now").waitFor();
  // The message says that the work has begun, not that it is over, so the count is polled.
  await expect.poll(active).toBe(before - 1);
});
