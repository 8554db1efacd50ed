/*
 * Creates a district, then a school inside it, and finally renames that school. The parts build on
 * each other: the district is picked by name in the school's form, and the edit page has to show
 * it again. On the way the test tries to leave an unsaved form and to submit an incomplete one,
 * and both must be stopped without losing what was typed.
 */
import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

test("staff make a district and a school in it, and change the school", async ({ kivora }) => {
  const page = await openAs(kivora, "staff", "/admin/create_district");
  await page.getByRole("textbox", { name: "District Name" }).fill("Elm District");
  await page.getByRole("textbox", { name: "Clever Token" }).fill("open-sesame");
  await expectAccessible(page);
  await page.getByRole("button", { name: "Create District" }).click();
  await page.getByRole("heading", { name: "District Created!" }).waitFor();
  await page.getByRole("link", { name: /#\/district\// }).click();
  await page.getByRole("link", { name: "Edit District" }).click();
  await page.getByText("This district has a token").waitFor();

  await page.goto(`${kivora.url}/#/admin/create_org`);
  // Locators are resolved at each use, so this one also serves the edit page further down. first()
  // is needed because Playwright refuses to act on a locator that matches several boxes.
  const name = page.getByRole("textbox", { name: "School Name" }).first();
  await name.fill("Oak");
  await name.press("Tab");
  await page.getByRole("button", { name: "Oak Elementary" }).waitFor();
  await page.getByText("Show More Results").waitFor();
  // Leaving with "Oak" typed must raise the question. Cancel stays on the form, where the
  // suggestions are still needed below.
  await page.goBack();
  await page.getByRole("alertdialog").getByText("What you have done here is not saved yet.").waitFor();
  await page.getByRole("button", { name: "Cancel" }).click();
  await expectAccessible(page);
  // No suggestion has been picked yet, so this attempt has to be refused.
  await page.getByRole("button", { name: "Create Organization" }).click();
  await page.getByRole("alertdialog").getByText("Please associate this org with a school.").waitFor();
  await page.getByRole("button", { name: "OK" }).click();

  await page.getByRole("button", { name: "Oak Elementary" }).click();
  await page.getByRole("button", { name: "Edit Street (missing)" }).click();
  await page.getByRole("textbox", { name: "Street" }).fill("1 Oak Street");
  await page.keyboard.press("Enter");
  await page.getByText("1 Oak Street").waitFor();
  await expectAccessible(page);
  // Without exact, "Email" would match "Email Domains" too.
  await page.getByRole("textbox", { name: "Email", exact: true }).fill("ada@oak.test");
  await page.getByRole("textbox", { name: "First" }).fill("Ada");
  await page.getByRole("textbox", { name: "Last" }).fill("Oak");
  await page.getByRole("textbox", { name: "Email Domains" }).fill("oak.test");
  // Lower case is enough to find "Elm District".
  await page.getByRole("combobox", { name: "District" }).fill("elm");
  await page.getByRole("option", { name: "Elm District" }).click();
  await page.getByRole("button", { name: "Create Organization" }).click();
  await page.getByRole("heading", { name: "Organization Created!" }).waitFor();

  await page.getByRole("link", { name: /#\/org\// }).click();
  await page.getByRole("link", { name: "Edit School" }).click();
  // Waits until the stored values are in the form. A name typed sooner could be overwritten when
  // they arrive.
  await expect.poll(() => page.getByRole("combobox", { name: "District" }).inputValue()).toBe("Elm District");
  await name.fill("Oak School");
  await page.getByRole("button", { name: "Update Organization" }).click();
  await page.getByRole("heading", { name: "Organization Updated!" }).waitFor();
  await page.getByRole("link", { name: "Back to Dashboard" }).click();
  await page.getByText("Oak School").first().waitFor();
});
