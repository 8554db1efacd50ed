import type { Page } from "playwright-core";

/** Waits until a recording has a second. Beside its length stands the longest one, as with no time of the day. */
export const recordASecond = (page: Page) => page.getByText(/\b0:(?!00)\d\d \/ /).waitFor();
