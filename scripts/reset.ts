// Throws the local data away; the next start makes new demo data.
import { existsSync, readdirSync, rmSync } from "node:fs";
import { join } from "node:path";
import { lockFolder } from "../service/database/folder_lock";
import { readSettings } from "../service/settings";

const { dataFolder } = readSettings();
try {
  // A Kivora that runs would go on with what is deleted, and lose all that people do in it.
  const unlock = existsSync(dataFolder) ? lockFolder(dataFolder) : undefined;
  for (const name of unlock ? readdirSync(dataFolder) : []) {
    // The database has copies, too, from before a newer version changed it.
    if (name !== "files" && !name.startsWith("kivora.sqlite")) continue;
    rmSync(join(dataFolder, name), { recursive: true, force: true });
  }
  unlock?.();
  console.log(`The data in ${dataFolder} is gone. "npm start" makes new demo data.`);
} catch (error) {
  console.error((error as Error).message);
  process.exit(1);
}
