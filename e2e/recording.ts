import type { Page } from "playwright-core";

/** Waits until a recording has a second. Beside its length stands the longest one, as with no time of the day. */
export const recordASecond = (page: Page) => page.getByText(/\b0:(?!00)\d\d \/ /).waitFor();

/** Ends that of a voice. Until it is whole its bar stays, and so does the panel around it, wherever somebody presses. */
export async function finishRecording(page: Page): Promise<void> {
  const bar = await page.getByTestId(":recording-bar-exit-button").locator("xpath=../..").elementHandle();
  await page.getByTestId(":done-recording").click();
  await bar!.waitForElementState("hidden");
}
