/*
 * Checks the suggestions that stand in a new message before anything is written: teachers for a
 * parent, whole classes for a teacher. Both tests let the start page load before they go to the
 * draft's address, tick a suggestion, confirm it and recognise the result by the placeholder of
 * the message field.
 */
import { expectAccessible } from "./accessibility";
import { expect, PHONE, test } from "./kivora";
import { openAs } from "./sign_in";

test("parents choose among their children's teachers before they write", async ({ kivora }) => {
  const phone = { ...PHONE, viewport: { width: 375, height: 667 } };
  const page = await openAs(kivora, "family", "/parent/home", phone);
  // On a narrow screen the title may be in the document without being seen, so it only has to be
  // attached.
  await page.getByTestId(":navSummaryTitle").waitFor({ state: "attached" });
  await page.goto("/c/conv.draft");
  const next = page.getByTestId(":msg-confirm-suggested-recipients-btn");
  const teacher = page.getByRole("checkbox", { name: "Priya Raghunathan" });
  await teacher.waitFor();
  await expect.poll(() => next.isDisabled()).toBe(true);
  await expectAccessible(page, "[data-testid=':msg-draft-conversation-container']");
  await teacher.tap();
  await next.tap();
  await page.getByPlaceholder("Send to Priya Raghunathan...").waitFor();

  // Whoever looks for more people sees the suggestions again.
  await page.getByTestId(":msg-recipient-input").focus();
  // Field and suggestions hold one choice between them: whoever is removed above has to lose the
  // tick below.
  await page.getByRole("button", { name: "Remove Priya Raghunathan" }).tap();
  await expect.poll(() => teacher.isChecked()).toBe(false);
});

test("teachers tick whole classes for an announcement", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", "/");
  await page.getByTestId(":navSummaryTitle").waitFor();
  await page.goto("/c/conv.draftAnnouncement");
  await page.getByRole("checkbox", { name: "Families in Room 12" }).click();
  await page.getByText("1 selected").waitFor();
  // A colleague's class, to which the service would refuse the announcement once it is written.
  expect(await page.getByText("Families in Room 3").count()).toBe(0);
  await page.getByTestId(":msg-confirm-suggested-recipients-btn").click();
  // The placeholder counts groups and not people, so one ticked class makes "1 group" however many
  // families it has.
  const message = page.getByPlaceholder("Send an announcement to 1 group...");
  await message.waitFor();

  // Whoever attaches nothing after all goes on there.
  await page.getByTestId(":add-messaging-attachment").click();
  // Leaving the attachments has to lead back to the same announcement, with its group still
  // chosen.
  await page.getByRole("button", { name: "Exit" }).click();
  await message.waitFor();
});
