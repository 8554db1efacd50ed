import type { Page } from "playwright-core";

/** Waits until a recording has a second. Beside its length stands the longest one, as with no time of the day. */
export const recordASecond = (page: Page) => page.getByText(/\b0:(?!00)\d\d \/ /).waitFor();

/** Ends that of a voice. Until it is whole its bar stays, and so does the panel around it, wherever somebody presses. */
export async function finishRecording(page: Page): Promise<void> {
  const bar = await page.getByTestId(":recording-bar-exit-button").locator("xpath=../..").elementHandle();
  await page.getByTestId(":done-recording").click();
  await bar!.waitForElementState("hidden");
}

/** A sound file of some seconds. */
export function silence(seconds: number): Buffer {
  const rate = 8000;
  const header = Buffer.alloc(44);
  header.write("RIFF", 0);
  header.writeUInt32LE(36 + rate * seconds, 4);
  header.write("WAVEfmt ", 8);
  header.writeUInt32LE(16, 16);
  header.writeUInt16LE(1, 20);
  header.writeUInt16LE(1, 22);
  header.writeUInt32LE(rate, 24);
  header.writeUInt32LE(rate, 28);
  header.writeUInt16LE(1, 32);
  header.writeUInt16LE(8, 34);
  header.write("data", 36);
  header.writeUInt32LE(rate * seconds, 40);
  return Buffer.concat([header, Buffer.alloc(rate * seconds, 128)]);
}
