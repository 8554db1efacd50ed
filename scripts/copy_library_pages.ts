// Takes back a push of the activity library's pages: "npx tsx scripts/copy_library_pages.ts PROD_PREVIOUS PROD".
import { existsSync } from "node:fs";
import { join } from "node:path";
import { Database } from "../service/database/database";
import { readSettings } from "../service/settings";
import { copyPages } from "../service/staff/library/page_configurations";

const ENVIRONMENTS = ["PROD_PREVIOUS", "PROD", "BETA"];
/**
 * A word left out becomes "", which is none of the environments, so the check below refuses it.
 */
const [from = "", to = ""] = process.argv.slice(2);
const file = join(readSettings().dataFolder, "kivora.sqlite");

if (!ENVIRONMENTS.includes(from) || !ENVIRONMENTS.includes(to) || !existsSync(file)) {
  console.error(`Say from where to where, such as PROD_PREVIOUS PROD. The pages are looked for in ${file}.`);
  process.exit(1);
}
const db = new Database(file, []);
// One transaction, so that the target has either its former pages or the whole copy. The names go
// in as lower case: PROD becomes "prod".
db.transaction(() => copyPages(db, from.toLowerCase(), to.toLowerCase()));
db.close();
console.log(`The library's pages of ${from} are those of ${to} now.`);
