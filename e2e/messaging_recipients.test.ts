/*
 * Tries the choice of recipients as a piece that is served by itself, without the messaging pages
 * around it. For most tests a session is started in the piece's service and handed over in the
 * address, so nobody has to sign in through a form. What a person may do depends on whose session
 * it is: the teacher, a family or an administrator. The last test uses a gallery piece instead,
 * which is opened without a session.
 */
import type { BrowserContextOptions } from "playwright-core";
import { DEMO } from "../service/people/demo";
import { startSession } from "../service/sessions";
import { expectAccessible } from "./accessibility";
import { PHONE } from "./kivora";
import { expect, test, type ServedPieces } from "./served_piece";

const PIECE = "messaging/recipients.tsx";
/**
 * The viewport stands after the spread and so replaces the one that PHONE may bring along.
 */
const SMALL_PHONE = { ...PHONE, viewport: { width: 375, height: 667 } };

async function open(pieces: ServedPieces, personId: string, options?: BrowserContextOptions) {
  const { service } = await pieces.serviceOf(PIECE);
  const token = startSession(service, { personId, method: "email" });
  // The token is one segment of the path. Encoding keeps a slash or a question mark in it from
  // cutting the address short.
  const page = await pieces.open(PIECE, `${personId}/${encodeURIComponent(token)}`, options);
  const input = page.getByTestId(":msg-recipient-input");
  await input.waitFor();
  return { page, input };
}

test("recipients are found, taken and taken out with the keyboard alone", async ({ pieces }) => {
  const { page, input } = await open(pieces, DEMO.teacher);
  // The keys go to whatever has the focus, not to a named field. The search therefore works only
  // if the input is focused as soon as the piece opens.
  await page.keyboard.type("Felix");
  const rosa = page.getByRole("option", { name: "Rosa Marchetti (Family of Felix Marchetti)" });
  await rosa.waitFor();
  await expectAccessible(page, "[role=listbox]");
  // Two steps down have to end at Rosa, as the chip below shows. With another order of the options
  // somebody else would be taken.
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("Enter");
  const chip = page.getByText("Rosa Marchetti (Family of Felix Marchetti)");
  await chip.waitFor();
  await expectAccessible(page);
  await expect.poll(() => input.inputValue()).toBe("");

  // Who was taken isn't offered again.
  await page.keyboard.type("Felix");
  await page.getByRole("option", { name: "Felix Marchetti" }).waitFor();
  // A count doesn't wait. The student's own option is awaited first, so that the zero is read from
  // the new list and not from one still loading.
  expect(await rosa.count()).toBe(0);
  await page.keyboard.press("Escape");
  await rosa.waitFor({ state: "detached" });
  // The first Escape closed the list. This one finds it closed, and must not take out the
  // recipient.
  await page.keyboard.press("Escape");
  await expect.poll(() => chip.count()).toBe(1);

  // Backspace takes out a recipient only when there is no text left to delete, so the field is
  // emptied first.
  await input.fill("");
  await page.keyboard.press("Backspace");
  await chip.waitFor({ state: "detached" });
});

test("who can't be messaged is shown, but can't be taken", async ({ pieces }) => {
  const { page, input } = await open(pieces, DEMO.family);
  await input.fill("Felix");
  const felix = page.getByRole("option", { name: "Felix Marchetti" }).first();
  await felix.getByTestId(":replies-turned-off-box").waitFor();
  await expect.poll(() => felix.getAttribute("aria-disabled")).toBe("true");
  // The keyboard must not get round the disabled state either. "Clear all", which the next test
  // sees once somebody is taken, shows here that nobody was.
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("Enter");
  expect(await page.getByText("Clear all").count()).toBe(0);
});

test("on a phone whole classes are added below the people, and one line sums them up", async ({ pieces }) => {
  const { page, input } = await open(pieces, DEMO.teacher, SMALL_PHONE);
  await input.fill("Amara");
  await page.getByRole("option", { name: "Kwame" }).tap();
  await page.getByText("Clear all").waitFor();
  await page.getByTestId(":show-directory-button").tap();
  const grade = page.getByTestId(":class-filter-select");
  // A grade without classes has to say so, and going back to the teacher's own classes has to fill
  // the list again.
  await grade.selectOption({ label: "7th Grade" });
  await page.getByText("No classes available.").waitFor();
  await grade.selectOption({ label: "My Classes" });
  await page.getByTestId(":select-audience-family").tap();
  // The index begins at zero, so this is the second class of the list. The last step expects it to
  // be Room 12.
  await page.getByTestId(":class-list-selector").nth(1).tap();
  await page.getByText("1 selected").waitFor();
  await expectAccessible(page, "dialog");
  await page.getByTestId(":class-select-button").tap();
  await page.getByRole("heading", { name: "Add Classes" }).waitFor({ state: "detached" });

  // Moving the focus out of the field folds the recipients into one line. Kwame and the families
  // of Room 12 make two, so one is named and the other counted as "+ 1 more".
  await page.getByRole("button", { name: "Days" }).focus();
  const others = page.getByTestId(":see-all-draft-recipients-btn");
  await others.getByText("+ 1 more").waitFor();
  await others.tap();
  await page.getByText("Family Members in Room 12").waitFor();
});

test("an administrator chooses days that the service accepts", async ({ pieces }) => {
  const { page } = await open(pieces, DEMO.schoolAdmin);
  await page.getByRole("button", { name: "Days" }).click();
  const view = page.getByTestId(":audit-messages-confirm-btn");
  // The end date is still the one the dialog came with, so a start in January 2020 makes the range
  // too long. With January 20 as its end it spans less than three weeks and is accepted.
  await page.getByRole("textbox", { name: "Start date" }).fill("01/02/2020");
  await page.getByText("Please select a date range shorter than 31 days.").waitFor();
  await expect.poll(() => view.isDisabled()).toBe(true);
  const end = page.getByRole("textbox", { name: "End date" });
  await end.fill("01/20/2020");
  await expect.poll(() => view.isEnabled()).toBe(true);
  // January has no 40th day. The button has to be disabled again, although the range before it was
  // valid, and comes back with the 20th.
  await end.fill("01/40/2020");
  await expect.poll(() => view.isEnabled()).toBe(false);
  await end.fill("01/20/2020");
  await view.click();
  // The fields put the month first and the result the year: 01/02/2020 has to arrive as January 2,
  // not as February 1.
  await page.getByText('{"startDate":"2020-01-02","endDate":"2020-01-20"}').waitFor();
});

test("whoever is offered several recipients keeps those they want", async ({ pieces }) => {
  const page = await pieces.open("messaging/gallery.tsx", "");
  const open = page.getByRole("button", { name: "Choose among several" });
  await open.click();
  await page.getByText("Choose Recipients").waitFor();
  await expectAccessible(page);
  const next = page.getByTestId(":messages-integration-select-recipients");
  // The rows come ticked, so one click on each leaves none, and then there is nothing to go on
  // with. The list is taken as it stands at this moment, which is why the heading is awaited
  // before.
  for (const row of await page.getByRole("checkbox").all()) await row.click();
  await expect.poll(() => next.isDisabled()).toBe(true);
  await page.getByRole("checkbox", { name: /Kwame/ }).click();
  await page.getByRole("checkbox", { name: /Room 12/ }).click();
  await next.click();
  const chosen = page.getByTestId("chosen");
  await expect.poll(() => chosen.textContent()).toBe("Kwame Mensah, Room 12");
  await open.click();
  await page.getByRole("button", { name: "Close" }).click();
  // Closing has to replace the earlier answer, so the names chosen the first time must not stay.
  await expect.poll(() => chosen.textContent()).toBe("closed");
});
