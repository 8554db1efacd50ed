import type { Locator } from "playwright-core";

/** Presses what closes its window, which may be gone before the browser has said that it was pressed. */
export async function pressToClose(control: Locator): Promise<void> {
  const closed = control.page().waitForEvent("close");
  await control.click().catch(() => {});
  await closed;
}
