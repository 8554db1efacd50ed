/*
 * Checks the dialogs that code can wait for. A button in the gallery starts a dialog under its own
 * name, and the page writes "name: answer" once the waiting code goes on. The tests press such a
 * button, answer the dialog or leave it alone, and wait for that line. They also follow the focus
 * and make sure that no dialog element is left behind.
 */
import type { Page } from "playwright-core";
import { expect, test } from "./workbench";

/**
 * Exact, because "ask" is also the beginning of "ask in red" and "ask over work".
 */
const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).click();
const hasAnswered = (page: Page, answer: string) => page.getByTestId("answers").getByText(answer).waitFor();
/**
 * Buttons are recognised by their text, which is enough to tell where the focus is.
 */
const focused = (page: Page) => page.evaluate(() => document.activeElement?.textContent);

test("code waits until somebody has answered", async ({ workbench }) => {
  const page = await workbench.open("design/gallery.tsx#dialogs");
  await press(page, "tell");
  await expect.poll(() => focused(page)).toBe("OK");
  // A click beside the dialog must not answer it: OK is still there to be pressed afterwards.
  await page.mouse.click(5, 5);
  await press(page, "OK");
  await hasAnswered(page, "tell: true");
  await expect.poll(() => focused(page)).toBe("tell");

  await press(page, "ask");
  // The question starts on Cancel, and Escape gives the same answer as refusing, false.
  await expect.poll(() => focused(page)).toBe("Cancel");
  await page.keyboard.press("Escape");
  await hasAnswered(page, "ask: false");
  await press(page, "ask in red");
  await page.getByTestId(":warning-confirmation-btn").click();
  await hasAnswered(page, "ask in red: true");

  await press(page, "choose");
  // This choice has no answer for Escape, so it stays open until Save is pressed. The next one
  // does, and Escape answers "no".
  await page.keyboard.press("Escape");
  await press(page, "Save");
  await hasAnswered(page, "choose: save");
  await press(page, "choose with Escape");
  await page.keyboard.press("Escape");
  await hasAnswered(page, "choose with Escape: no");

  await press(page, "larger dialog");
  await press(page, "green");
  await hasAnswered(page, "larger dialog: green");
  // The newest lies on top.
  await press(page, "tell as a dialog comes back");
  await press(page, "OK");
  await hasAnswered(page, "tell as a dialog comes back: true");
});

test("what needs no answer ends by itself", async ({ workbench }) => {
  const page = await workbench.open("design/gallery.tsx#dialogs");
  // None of these is pressed away: the answer has to arrive without any further input. A failure
  // behind the spinner reaches the waiting code as an error.
  for (const [name, answer] of [
    ["tell nothing", "true"],
    ["flash", "true"],
    ["withSpinner", "pinned"],
    ["failure behind a spinner", "Error: no"],
  ] as const) {
    await press(page, name);
    await hasAnswered(page, `${name}: ${answer}`);
  }
  // Whoever types on has seen it.
  await press(page, "flash until a key");
  await page.keyboard.press("a");
  await hasAnswered(page, "flash until a key: true");
  await expect.poll(() => page.locator("dialog").count()).toBe(0);
});

test("nobody waits for a question that the page has taken away", async ({ workbench }) => {
  const page = await workbench.open("design/gallery.tsx#dialogs");
  await page.getByLabel("The page takes it away").check();
  // The code goes on even though nobody has answered. Tellings and questions give false, choices
  // give undefined, so neither can be mistaken for consent.
  for (const [name, answer] of [
    ["tell", "false"],
    ["ask", "false"],
    ["choose with Escape", "undefined"],
    ["larger dialog", "undefined"],
    ["ask over work", "false"],
  ] as const) {
    await press(page, name);
    await hasAnswered(page, `${name}: ${answer}`);
  }
  // News of work that goes on stays.
  await press(page, "tell a code");
  await page.getByTestId(":ok-alert-ok-button").click();
  await hasAnswered(page, "tell a code: true");
});

test("a dialog whose script doesn't come says so", async ({ workbench }) => {
  const page = await workbench.open("design/gallery.tsx#dialogs");
  await press(page, "missing script");
  // The waiting code gets undefined instead of hanging, and a separate alert tells the person
  // about the failure.
  await hasAnswered(page, "missing script: undefined");
  await page.getByRole("alertdialog").getByText("Something went wrong").waitFor();
  await press(page, "OK");
  await expect.poll(() => page.locator("dialog").count()).toBe(0);
});
