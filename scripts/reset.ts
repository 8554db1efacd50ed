// Throws the local data away; the next start makes new demo data.
import { existsSync, rmSync } from "node:fs";
import { join } from "node:path";
import { lockFolder } from "../service/database/folder_lock";
import { readSettings } from "../service/settings";

const { dataFolder } = readSettings();
try {
  // A Kivora that runs would go on with what is deleted, and lose all that people do in it.
  const unlock = existsSync(dataFolder) ? lockFolder(dataFolder) : undefined;
  for (const name of ["kivora.sqlite", "kivora.sqlite-wal", "kivora.sqlite-shm", "files"]) {
    rmSync(join(dataFolder, name), { recursive: true, force: true });
  }
  unlock?.();
  console.log(`The data in ${dataFolder} is gone. "npm start" makes new demo data.`);
} catch (error) {
  console.error((error as Error).message);
  process.exit(1);
}
