/*
 * Goes through the question editor as a teacher would, from an empty form or an existing question
 * to the saved result. Opening the editor gives a promise, which is kept on window while the test
 * types, drags and confirms; once the editor is confirmed, awaiting that promise yields the
 * question. One test writes a question from nothing, the other replaces an existing one by a
 * suggestion from a stubbed request.
 */
import type { Page } from "playwright-core";
import { expect, test } from "./shared_pages";
import type { ObjectsWorkbench } from "./workbench/canvas/objects";

declare const window: Window & ObjectsWorkbench & { saved?: Promise<unknown> };

type Question = Parameters<ObjectsWorkbench["editQuestion"]>[0];

async function openEditor(page: Page, question?: Question): Promise<void> {
  // The void keeps evaluate from waiting for the promise, which settles only when the editor is
  // done; without it the test would hang here.
  await page.evaluate((edited) => void (window.saved = window.editQuestion(edited)), question);
  await page.getByTestId(":edit-question-text").waitFor();
}

/**
 * Call it after confirming: evaluate waits for the kept promise.
 */
const saved = (page: Page) => page.evaluate(() => window.saved) as Promise<Question>;
const confirm = (page: Page) => page.getByTestId(":green-check").click();

async function addOptions(page: Page, ...options: string[]): Promise<void> {
  for (const option of options) {
    // Types key by key into the field that adds options; each word has to end up in a row of its
    // own.
    await page.getByTestId(":add-response-option").getByRole("textbox").pressSequentially(option);
  }
}

async function choose(page: Page, select: string, option: string): Promise<void> {
  await page.getByTestId(select).click();
  await page.getByRole("option", { name: option }).click();
}

/**
 * Reads the rows in their order on the page. It doesn't wait for them, so callers poll it.
 */
const options = (page: Page) =>
  page
    .getByTestId(":response-option-row")
    .getByRole("textbox")
    .evaluateAll((fields) => fields.map((field) => (field as HTMLInputElement).value));

test("a teacher writes a question, and learns what it lacks", async ({ shared }) => {
  const page = await shared.open("canvas/objects.tsx");
  await openEditor(page);
  await confirm(page);
  await page.getByText("Question text is required.").waitFor();
  await page.getByText("Too few response options. Minimum is 2.").waitFor();

  await page.getByTestId(":edit-question-text").fill("Which part drinks?");
  await addOptions(page, "Leaf", "Root", "Stem");
  // The text and the three options have to survive this click in the corner and the Cancel after
  // it, since the test goes on with them.
  await page.mouse.click(5, 5);
  await page.getByRole("button", { name: "Cancel" }).click();
  await expect.poll(() => page.getByText("Question text is required.").count()).toBe(0);
  // Marks the second row, Root. The mark has to follow the option when the rows are reordered, as
  // the saved answer shows.
  await page.getByTestId(":response-option-correctness-button").nth(1).click();

  // By mouse to the end, with the keyboard back to the middle.
  const handle = page.getByTestId(":reorder-response").first();
  const { x, y } = (await handle.boundingBox())!;
  await page.mouse.move(x + 10, y + 10);
  await page.mouse.down();
  // Moves 112 pixels down in eight steps of 14, which takes Leaf from the first place past the two
  // others.
  await page.mouse.move(x + 10, y + 122, { steps: 8 });
  await page.mouse.up();
  await expect.poll(() => options(page)).toEqual(["Root", "Stem", "Leaf"]);
  // The last handle is now Leaf's. Space lifts it, the arrow moves it from place 3 to 2, and the
  // Space after the loop drops it.
  await page.getByTestId(":reorder-response").last().focus();
  for (const [key, place] of [
    ["Space", "Response option 3"],
    ["ArrowUp", "Response option 2"],
  ]) {
    await page.keyboard.press(key);
    // Screen readers hear where the option is.
    await page.getByRole("status").filter({ hasText: place }).waitFor({ state: "attached" });
    // The list listens for the next key a moment later.
    await page.evaluate(() => new Promise((resolve) => setTimeout(resolve)));
  }
  await page.keyboard.press("Space");
  await expect.poll(() => options(page)).toEqual(["Root", "Leaf", "Stem"]);

  // A row that is emptied goes.
  await page.getByTestId(":response-option-row").last().getByRole("textbox").fill("");
  // Takes the focus out of the emptied row before confirming, so Stem is missing from the saved
  // options.
  await page.getByTestId(":edit-question-text").focus();
  await choose(page, ":edit-question-feedback-setting", "Practice Mode");
  await confirm(page);
  expect(await saved(page)).toMatchObject({
    questionText: "Which part drinks?",
    questionType: "select",
    responseOptions: ["Root", "Leaf"],
    correctResponse: ["Root"],
    responseProperties: { showCorrectResponse: true, allowMultipleResponses: false },
  });
});

test("a suggested question keeps the place of the one that is edited", async ({ shared }) => {
  const page = await shared.open("canvas/objects.tsx");
  const suggestion = {
    questionText: "What do leaves need?",
    responseOptions: ["Light", "Salt"],
    correctResponse: ["Light"],
  };
  // Has to be in place before the search is sent, and its topic has to match the word typed below.
  await page.route("**/api/prompt/generate_question?topic=plants", (route) =>
    route.fulfill({ json: { status: "OK", response: { questions: [suggestion] } } }),
  );
  await openEditor(page, {
    questionId: "q1",
    pageId: "item_page.1",
    questionText: "Is it green?",
    questionType: "true_false",
    presentationMode: "canvas_drag_and_drop",
    responseOptions: ["True", "False"],
    correctResponse: ["True"],
    responseProperties: { allowMultipleResponses: false, showCorrectResponse: false },
  });
  await expect.poll(() => page.getByTestId(":edit-question-presentation-mode").isDisabled()).toBe(true);
  // A true or false question offers no field for further options.
  expect(await page.getByTestId(":add-response-option").count()).toBe(0);
  await page.getByTestId(":find-questions-button").click();
  await page.getByTestId(":find-questions-input").fill("plants");
  await page.keyboard.press("Enter");
  await page.getByTestId(":add-question").click();
  await confirm(page);
  // Text, options, answer and type come from the suggestion, which names no type itself and
  // becomes "select". The id and the presentation mode stay those of the edited question.
  expect(await saved(page)).toMatchObject({
    ...suggestion,
    questionId: "q1",
    questionType: "select",
    presentationMode: "canvas_drag_and_drop",
  });
});
