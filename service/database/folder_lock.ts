import { join } from "node:path";
import SQLite from "better-sqlite3";
import { SetupError } from "../settings";

/**
 * Keeps a second Kivora from clearing away what the first one is working on. Gives what lets go of the folder; the
 * system does so too, however the process ends.
 */
export function lockFolder(folder: string): () => void {
  const lock = new SQLite(join(folder, "lock"), { timeout: 1000 });
  try {
    lock.exec("BEGIN EXCLUSIVE");
  } catch (error) {
    lock.close();
    if ((error as { code?: string }).code !== "SQLITE_BUSY") throw error;
    throw new SetupError(
      `Another Kivora is using the data in ${folder}. Stop it first, or give this one a folder of its own with KIVORA_DATA.`,
    );
  }
  return () => lock.close();
}
