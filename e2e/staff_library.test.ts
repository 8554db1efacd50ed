/*
 * Checks the community library as staff run it: deciding on offered activities, editing the page's
 * configuration and previewing the share dialog. The first two tests finish as a teacher, whose
 * library sits in an iframe and is reached through frameLocator. The review works on a queue that
 * shrinks with each decision, so its index numbers and headings depend on the order of the steps.
 */
import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

test("staff approve what a teacher has offered, and others find it in the community", async ({ kivora }) => {
  const page = await openAs(kivora, "staff", "/admin/prompt_library");
  await page.getByRole("button", { name: "Colours of Autumn" }).waitFor();
  await expectAccessible(page);
  // Approves straight from the list, without the review dialog. The button's label counts what is
  // ticked, here 1.
  await page.getByRole("checkbox", { name: "Approve Snail Sums" }).check();
  await page.getByRole("button", { name: "Rate 4 out of 5" }).click();
  await page.getByRole("button", { name: "Approve 1 Items" }).click();
  // The review below counts what is left, so this one has to be gone before "1 of 3" can hold.
  await page.getByRole("button", { name: "Snail Sums" }).waitFor({ state: "detached" });

  await page.getByRole("button", { name: "Colours of Autumn" }).click();
  const review = page.getByRole("dialog", { name: "Review Activity" });
  await review.getByText("Index 1 of 3").waitFor();
  await review.getByText("No Example Item").waitFor();
  await review.getByRole("button", { name: "Approve…" }).click();
  const approval = page.getByRole("dialog", { name: 'Approve: "Colours of Autumn"' });
  await approval.getByRole("button", { name: "Rate 5 out of 5" }).click();
  // Only the dialog in front hears the keys.
  await page.keyboard.press("ArrowRight");
  // One keyword per line. The teacher at the end searches for the second.
  await approval.getByRole("textbox", { name: "Add Search Keywords" }).fill("leaves\ntrees");
  // The review dialog is still open behind this one, so the selector picks the dialog that has the
  // keyword box.
  await expectAccessible(page, "dialog:has(textarea)");
  await approval.getByRole("button", { name: "Approve", exact: true }).click();

  // The next one has moved up. It isn't good enough.
  await review.getByRole("heading", { name: "Draw the Full Moon" }).waitFor();
  // Approving took one of three away: the position stays 1 and the total drops to 2.
  await review.getByText("Index 1 of 2").waitFor();
  await review.getByRole("button", { name: "Reject…" }).click();
  const rejection = page.getByRole("dialog", { name: 'Reject: "Draw the Full Moon"' });
  await rejection.getByRole("checkbox", { name: "instructions" }).waitFor();
  // A rejection needs a reason, so the button stays disabled until one is ticked.
  await expect.poll(() => rejection.getByRole("button", { name: "Reject" }).isDisabled()).toBe(true);
  await rejection.getByRole("checkbox", { name: "instructions" }).check();
  await rejection.getByRole("button", { name: "Reject" }).click();
  await review.getByRole("heading", { name: "A Kind Word a Day" }).waitFor();
  // This is the last in the queue, so going on closes the dialog.
  await review.getByRole("button", { name: "Next response." }).click();
  await review.waitFor({ state: "detached" });

  // Others still wait.
  await page.getByRole("textbox", { name: /^Enter one subject/ }).fill("Sailing");
  await page.keyboard.press("Enter");
  await page.getByText("No activities found").waitFor();

  await page.getByRole("tab", { name: "Rejected Activities" }).click();
  await page.getByRole("button", { name: "Draw the Full Moon" }).waitFor();

  // "trees" isn't in the title. It was added as a keyword during approval, so finding the activity
  // shows that keywords are searched.
  const teacher = await openAs(kivora, "teacher", "/activities/library?tab=community_prod&query=trees");
  await teacher.frameLocator("iframe").getByText("Colours of Autumn").first().waitFor();
});

test("staff arrange the community's page, and push it to all teachers", async ({ kivora }) => {
  const page = await openAs(kivora, "staff", "/admin/prompt_library?view=configuration");
  const text = page.getByRole("textbox", { name: "Configuration" });
  // Waits for the stored text to load, which could otherwise replace what is filled in below.
  await expect.poll(() => text.inputValue()).toContain('"boards"');
  await expectAccessible(page);
  // The comma before the closing brace makes this invalid JSON, so the update must be refused.
  await text.fill('{"introduction": "Welcome back after the holidays!",}');
  await page.getByRole("button", { name: "Update this page on Latest" }).click();
  await page.getByText("JSON Syntax Error").waitFor();
  await page.keyboard.press("Enter");
  await text.fill('{"introduction": "Welcome back after the holidays!"}');
  // From here the text travels from Latest to Beta and from there to Prod.
  await page.getByRole("button", { name: "Update this page on Latest" }).click();
  await page.getByRole("button", { name: "Copy this page to Beta" }).click();
  await page.getByRole("button", { name: "Push Beta to Prod…" }).click();
  // Two questions follow each other with the same button. Waiting for the words of each keeps the
  // second click from landing on the first question.
  await page.getByText("Have you tested all").waitFor();
  await page.getByRole("button", { name: "Yes, Continue" }).click();
  await page.getByText("Are you sure you want to push").waitFor();
  await page.getByRole("button", { name: "Yes, Continue" }).click();
  const pushed = "SELECT count(*) FROM library_page WHERE environment = 'prod'";
  // The teacher's page is opened after the row for prod exists, or it could still load the old
  // introduction.
  await expect.poll(() => kivora.service.db.count(pushed)).toBe(1);

  const teacher = await openAs(kivora, "teacher", "/activities/library");
  await teacher.frameLocator("iframe").getByText("Welcome back after the holidays!").waitFor();
});

test("staff see what a teacher is asked after an assignment, and send nothing", async ({ kivora }) => {
  const page = await openAs(kivora, "staff", "/admin/share_activity_modal");
  await page.getByRole("button", { name: "View Activity Share Modal" }).click();
  await page.getByRole("button", { name: "Email Teachers" }).waitFor();
  await page.getByText("- Priya").waitFor();
  await page.getByRole("button", { name: "No thanks" }).click();
  await page.getByRole("textbox", { name: "Email Address" }).fill("teacher@kivora.test");
  await page.getByRole("button", { name: "Check Suppression" }).click();
  // Pressing "No thanks" in the preview must not count as the teacher's own answer, so this still
  // says false.
  await page.getByText("Share activity suppressed: false").waitFor();
  await expectAccessible(page);
});
