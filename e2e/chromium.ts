import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";

/** Playwright wants a full path; people install Chromium in different places. */
export function findChromium(): string {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  for (const folder of (process.env.PATH ?? "").split(delimiter)) {
    const file = join(folder, "chromium");
    try {
      accessSync(file, constants.X_OK);
      return file;
    } catch {
      // Not in this folder.
    }
  }
  throw new Error("Chromium was not found. Install it, or set CHROMIUM to its full path.");
}
