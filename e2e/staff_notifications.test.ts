/*
 * Follows notifications through the staff dashboard by kind, class, person and item. The first
 * test sends one again and compares what the browser asked, what the log says and what reached the
 * outbox. The second makes sure that a new search doesn't inherit the page number of the one
 * before. Browser dialogs are answered by handlers that have to be registered before the click
 * that raises them.
 */
import { demoItemId } from "../service/journal/demo";
import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

test("staff find out what a class was told, and tell it once more", async ({ kivora }) => {
  const page = await openAs(kivora, "staff", "/admin/notifications_dashboard");
  await page.getByText("All Notifications").waitFor();
  await expectAccessible(page);
  await page.getByRole("button", { name: "COMMENT", exact: true }).click();
  const recent = page.getByRole("dialog", { name: "RECENT COMMENT" });
  // Row 0 is the header, so this waits for the first row with data.
  await recent.getByRole("row").nth(1).waitFor();
  await expectAccessible(page);
  await recent.getByRole("button", { name: "Exit" }).click();

  await page.getByRole("tab", { name: "Class Notification" }).click();
  await page.getByRole("button", { name: "Lookup Class" }).click();
  await page.getByText("Dashboard for: Room 12").waitFor();
  const family = page.getByRole("region", { name: "Parent A" });
  await family.getByRole("button").first().waitFor();
  await expectAccessible(page);
  await family.getByRole("button").first().click();
  const info = page.getByRole("dialog", { name: "Notification Info" });
  const log = info.getByRole("textbox", { name: "Log" });
  const asked: string[] = [];
  // The first round refuses and the second agrees. once() gives each round a handler for a single
  // question, so the refusal can't answer the second one.
  for (const isSure of [false, true]) {
    page.once("dialog", async (question) => {
      asked.push(question.message());
      await (isSure ? question.accept() : question.dismiss());
    });
    await info.getByRole("button", { name: "Send Emails" }).click();
    // Refusing must send nothing, so the log is still empty. Without this, the text awaited below
    // could stem from the first round.
    if (!isSure) expect(await log.inputValue()).toBe("");
  }
  // One entry per round: having refused once doesn't spare the second question.
  expect(asked).toEqual(Array(2).fill("Send Emails to 1 person?"));
  await expect.poll(() => log.inputValue()).toContain("All Email Notifications sent.");
  // Read without a poll, as the log has already reported the sending.
  expect(kivora.service.outbox.mails[0]!.subject).toBe("News from Kivora");
  await expectAccessible(page);

  const mail = page.waitForEvent("popup");
  await info.getByRole("link", { name: "View Email" }).first().click();
  await (await mail).getByRole("heading", { name: "News from Kivora" }).waitFor();

  // The service has the last word, also for those who know the one that is asked for.
  page.once("dialog", (question) => question.accept("Qoj"));
  await info.getByRole("button", { name: "DELETE" }).click();
  await page.getByText("Notifications can't be deleted here.").waitFor();
});

test("a new search begins at its first page", async ({ kivora }) => {
  const page = await openAs(kivora, "staff", "/admin/notifications_dashboard");
  await page.getByRole("tab", { name: "Person Notification" }).click();
  const person = page.getByRole("textbox", { name: "Person Id or Email" });
  await person.fill("teacher@kivora.test");
  await person.press("Enter");
  await page.getByRole("heading", { name: "Priya Raghunathan" }).waitFor();
  const pages = page.getByRole("navigation", { name: "Pages" });
  // Leaves page 1 first, or the "1" expected after the next search would prove nothing.
  await pages.getByRole("button", { name: "Page 2" }).click();
  const current = pages.locator("[aria-current]");
  await expect.poll(() => current.textContent()).toBe("2");
  // The box takes an ID as well as an address.
  await person.fill("person.jonas");
  await person.press("Enter");
  await page.getByRole("heading", { name: "Jonas Lindqvist" }).waitFor();
  await expect.poll(() => current.textContent()).toBe("1");

  await page.getByRole("tab", { name: "Item Notification" }).click();
  await page.getByRole("textbox", { name: "Item ID" }).fill(demoItemId(1));
  await page.keyboard.press("Enter");
  await page.getByRole("img", { name: "The post" }).waitFor();
  await expectAccessible(page);
});
