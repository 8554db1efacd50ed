/*
 * Works on stored data in two ways: tidying the directory of school records by editing and merging
 * them, and reading raw records by following the IDs in them. Much of it is about what survives a
 * step: ticks outlast a new search, a colleague's change outlasts an edit, and clearing the search
 * leaves nothing behind. The merge uses the records ticked and edited before it, so those steps
 * can't be reordered.
 */
import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

test("staff put the directory of schools in order", async ({ kivora }) => {
  const page = await openAs(kivora, "staff", "/admin/school_records_dashboard");
  const search = async (words: string) => {
    await page.getByRole("searchbox", { name: "search text (or school record id)" }).fill(words);
    await page.keyboard.press("Enter");
  };
  const row = (name: string) => page.getByRole("row", { name });
  const told = (title: string) => page.getByRole("alertdialog").filter({ hasText: title });

  await search("oak elementary");
  await page.getByRole("checkbox", { name: "Merge Oak Hill Elementary" }).check();
  // The next search keeps what is ticked.
  await search("oak ridge");
  // The words become part of the path, with the space as %20.
  await page.waitForURL(/school_records_dashboard\/oak%20ridge/);
  await page.getByRole("checkbox", { name: "Merge Oak Ridge Elementary" }).check();
  await search("oak");
  // Two are ticked by now, and a third can't be added.
  await expect.poll(() => page.getByRole("checkbox", { name: "Merge Oak Park" }).isDisabled()).toBe(true);
  await expectAccessible(page);

  await page.getByRole("button", { name: "Edit Oak Ridge Elementary" }).click();
  // Germany has to empty the state, and returning to the United States has to bring Wisconsin
  // back.
  for (const [country, state] of [
    ["Germany", ""],
    ["United States", "Wisconsin"],
  ] as const) {
    await page.getByLabel("Country").click();
    await page.getByRole("option", { name: country, exact: true }).click();
    await expect.poll(() => page.getByLabel("State").inputValue()).toBe(state);
  }
  await page.getByRole("textbox", { name: "City" }).fill("");
  // By a colleague, meanwhile.
  kivora.service.db.change("school_record", { school_record_id: "school.5", is_closed: true });
  // The city is empty, so this attempt is refused and the form stays open for another.
  await page.getByRole("button", { name: "Save" }).click();
  await told("Not enough info").getByRole("button").click();
  await page.getByRole("textbox", { name: "City" }).fill("Milwaukee");
  await expectAccessible(page);
  await page.getByRole("button", { name: "Save" }).click();
  await told("School Record Edited").getByRole("button").click();
  await row("Oak Ridge Elementary").getByText("Milwaukee").waitFor();
  // The record was closed in the database while the form was open. Saving must keep that, so the
  // row shows the new city and "Closed" together.
  await row("Oak Ridge Elementary").getByText("Closed").waitFor();

  await page.getByRole("button", { name: "Merge Schools" }).click();
  // Chooses field by field: ID and city come from Oak Ridge, the name from Oak Hill. school.5
  // therefore survives under the other's name, which is why the message below names Oak Hill
  // twice. first() is there because both records can offer the same value, such as the country.
  for (const choice of ["School ID: school.5", "Name: Oak Hill", "City: Milwaukee", "Country: United"]) {
    await page.getByRole("button", { name: choice }).first().click();
  }
  await expectAccessible(page);
  await page.getByRole("button", { name: "Save" }).click();
  // Without exact this would match "Merge Schools" as well.
  await page.getByRole("button", { name: "Merge", exact: true }).click();
  await told("Oak Hill Elementary (school.4) merged into Oak Hill Elementary (school.5)")
    .getByRole("button")
    .click();
  await search("school.5");
  await row("Oak Hill Elementary").getByText("Milwaukee").waitFor();
  // The listener is set up before the click so that the answer isn't missed. The count below is
  // read once, so it has to wait for the answer and for the loading sign to go.
  const emptied = page.waitForResponse("**/api/admin/school_records_dashboard*");
  await page.getByRole("button", { name: "Clear Search" }).click();
  await emptied;
  await page.getByLabel("Loading").waitFor({ state: "detached" });
  expect(await page.locator("tbody tr").count()).toBe(0);
  // ".." selects the parent, the bar around the button. Its text is the remaining labels run
  // together, so neither "Clear Search" nor "Merge Schools" may be left in it.
  const tools = page.getByRole("button", { name: "Create School" }).locator("..");
  expect(await tools.textContent()).toBe("SearchCreate School");
});

test("staff read records as they are stored, and follow their ids", async ({ kivora }) => {
  const page = await openAs(kivora, "staff", "/admin/dynamo_browser");
  await page.getByRole("textbox", { name: "Email, Kivora Id, or Clever Id" }).fill("teacher@kivora.test");
  await page.keyboard.press("Enter");
  const record = page.getByTestId(":stored-record");
  await record.getByText("display_name").waitFor();
  // Read after display_name has appeared, since an empty record would pass this too.
  expect(await record.textContent()).not.toMatch(/password|token|hash/);
  await page.goto("/#/admin/dynamo_browser?objectId=class.room-12");
  await record.getByRole("link", { name: "org.willowbrook-primary" }).click();
  await page.getByRole("heading", { name: "Organization" }).waitFor();
  await expectAccessible(page);

  await page.getByRole("link", { name: "GC Dynamo Browser" }).click();
  const search = page.getByTestId(":update-search-params-btn");
  await search.click();
  await page.getByText("pk is required").waitFor();
  await page.getByRole("textbox", { name: "pk" }).fill("class.room-12");
  await search.click();
  // Choosing a group of records narrows the search by writing its key into the address as sk.
  await page.getByRole("button", { name: /^members/ }).click();
  await page.waitForURL(/sk=members/);
  await page.getByRole("button", { name: "person.felix" }).click();
  // What doesn't belong to the link leaves its box.
  await expect.poll(() => page.getByRole("textbox", { name: "sk" }).inputValue()).toBe("");
  await page.getByText("display_name: Felix").waitFor();
  await expectAccessible(page);
  await page.getByRole("textbox", { name: "pk" }).fill("class.none");
  await page.keyboard.press("Enter");
  await page.getByText('There is no record with the key "class.none".').waitFor();
});
