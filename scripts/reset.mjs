// Throws the local data away; the next start makes new demo data.
import { rmSync } from "node:fs";
import { join, resolve } from "node:path";

const folder = resolve(process.env.KIVORA_DATA ?? "data");
for (const name of ["kivora.sqlite", "kivora.sqlite-wal", "kivora.sqlite-shm", "files"]) {
  rmSync(join(folder, name), { recursive: true, force: true });
}
console.log(`The data in ${folder} is gone. "npm start" makes new demo data.`);
