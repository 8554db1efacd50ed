/*
 * Runs the embedded sign-in piece on a page of its own, together with a service behind it. The
 * page writes into an `output` element what the piece reports to whoever embeds it, and `hears`
 * waits for those words. The tests go through the teacher form, the family form and the name
 * pickers, and look into the service's database or change its flags where the page alone can't
 * show enough.
 */
import type { Page } from "playwright-core";
import { setFeatureFlag } from "../service/core/feature_flags";
import { DEMO_PASSWORD } from "../service/people/demo";
import { expectAccessible } from "./accessibility";
import { expect, test } from "./served_piece";

const PIECE = "accounts/embedded.tsx";
const hears = (page: Page, words: string) => page.locator("output").getByText(words).waitFor();
const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).click();

async function fill(page: Page, values: Record<string, string>): Promise<void> {
  for (const [label, value] of Object.entries(values)) {
    // Exact, because "Password" is also a part of "Confirm Password".
    await page.getByLabel(label, { exact: true }).fill(value);
  }
}

test("a visitor becomes a teacher with a class to try things out", async ({ pieces }) => {
  const page = await pieces.open(PIECE, "/teacher?ref=library");
  // Pressed while the form is empty, to see that the missing fields are named and nothing is sent
  // off.
  await press(page, "Create Account");
  for (const words of ["Enter first name", "Choose a password", "Confirm your password"]) {
    await page.getByText(words).waitFor();
  }
  await fill(page, { "First Name": "Ada", "Last Name": "Byron", "Email Address": "ada@school.test" });
  await fill(page, { Password: "long enough", "Confirm Password": "long enough" });
  await press(page, "Create Account");
  await hears(page, "sign_up. Ada Byron is new.");
  const { service } = await pieces.serviceOf(PIECE);
  // A row here means that the new person belongs to a class, which nobody had to create by hand.
  const classes = "SELECT 1 FROM class_member JOIN person USING (person_id) WHERE email = 'ada@school.test'";
  expect(service.db.has(classes)).toBe(true);
});

test("who has an account signs in with the same form", async ({ pieces }) => {
  const page = await pieces.open(PIECE, "/teacher");
  // The names typed here differ from those of the account. The greeting uses the stored name, so
  // the form has signed in and not created or renamed anybody.
  await fill(page, { "First Name": "P", "Last Name": "R", "Email Address": "teacher@kivora.test" });
  await fill(page, { Password: DEMO_PASSWORD, "Confirm Password": DEMO_PASSWORD });
  await press(page, "Create Account");
  await hears(page, "Priya Raghunathan is back.");
});

test("an address that nobody knows leads to a new family account with it", async ({ pieces }) => {
  const page = await pieces.open(PIECE, "/family");
  // Typed into the sign-in form. The address must turn up again in the form for new accounts, so
  // that nobody types it twice.
  await fill(page, { "Email Address": "grace@family.test", Password: "long enough" });
  await press(page, "Sign In");
  await page.getByText("We don't know this email address").waitFor();
  // A press so soon would count as the second one on what lay there before.
  await page.keyboard.press("Enter");
  await page.getByRole("heading", { name: "Create Family Account" }).waitFor();
  await page.getByRole("alertdialog").waitFor({ state: "detached" });
  await expect.poll(() => page.getByLabel("Email Address").inputValue()).toBe("grace@family.test");
});

test("families promise nothing about other people's children", async ({ pieces }) => {
  const { service } = await pieces.serviceOf(PIECE);
  // Set before the page opens, so that the piece meets the German rules from its first request.
  setFeatureFlag(service, "spoof_country_of_origin", "DE");
  const page = await pieces.open(PIECE, "/family");
  await press(page, "Create a Family Account");
  await fill(page, { "First Name": "Grace", "Last Name": "Hopper", "Email Address": "hopper@family.test" });
  await fill(page, { Password: "long enough", "Confirm Password": "long enough" });
  await press(page, "Create Account");
  const consents = page.getByRole("dialog", { name: "Our Privacy Promises" }).getByRole("checkbox");
  await consents.first().waitFor();
  // `count` doesn't wait, so the first checkbox must be there before they are counted. A teacher's
  // promise about other children would make it more than one.
  await expect.poll(() => consents.count()).toBe(1);
  // The flag belongs to the service and not to the page, so it would otherwise outlast this test.
  setFeatureFlag(service, "spoof_country_of_origin", "IP");
});

test("on a shared device a student clicks their name", async ({ pieces }) => {
  const page = await pieces.open(PIECE, "/pickers");
  const information = "**/api/class/info_v2*";
  // In place before the picker asks for the class, so the first request fails as it would without
  // a connection. It has to be lifted before "Try Again" can succeed.
  await page.route(information, (route) => route.abort());
  await press(page, "All");
  await page.getByText("Could not connect to Kivora").waitFor();
  await page.unroute(information);
  await press(page, "Try Again");
  const picker = page.getByRole("dialog", { name: "Click Your Name" });
  await picker.getByText("Noor van der Velde").waitFor();
  await expectAccessible(page, "dialog");
  // The whole class has eight names to click. Opened with "Some", the same picker offers just one.
  await expect.poll(() => picker.getByRole("listitem").count()).toBe(8);
  await picker.getByText("Felix Marchetti").click();
  await hears(page, "Felix Marchetti.");

  await press(page, "Some");
  await picker.getByText("Felix Marchetti").waitFor();
  await expect.poll(() => picker.getByRole("listitem").count()).toBe(1);
  await press(page, "Exit");
  // Leaving without a choice is reported too, so the embedding page isn't left waiting.
  await hears(page, "nobody.");
});
