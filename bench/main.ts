/*
 * Runs the benches of this folder one after another, each through `withKivora` with a page that is
 * built once into a temporary folder. A bench that throws is counted, and the next one still runs.
 * The exit code is 1 if a limit was exceeded or a bench broke off, otherwise 0, so a calling
 * script can tell.
 */
import { mkdtempSync, readdirSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { buildPage } from "../scripts/build_page";
import { withKivora, type Bench } from "./bench";

/** `npm run bench` measures everything in this folder; `npm run bench -- canvas` what matches. */
const names = process.argv.slice(2);
const files = readdirSync(new URL(".", import.meta.url))
  .filter((file) => file.endsWith(".bench.ts"))
  .filter((file) => !names.length || names.some((name) => file.includes(name)));

let exceeded = 0;
let brokenOff = 0;
const page = mkdtempSync(join(tmpdir(), "kivora-bench-page-"));
await buildPage(page);
for (const file of files) {
  const { name, run } = ((await import(`./${file}`)) as { default: Bench }).default;
  console.log(`\n${name}`);
  try {
    for (const { what, value, unit, limit } of await withKivora(page, run)) {
      // A NaN row is neither printed nor counted. Without this line it would appear as within its
      // limit, because NaN > limit is false.
      if (Number.isNaN(value)) continue;
      const isTooMuch = limit !== undefined && value > limit;
      if (isTooMuch) exceeded++;
      const verdict =
        limit === undefined ? "" : isTooMuch ? `TOO MUCH: at most ${limit}` : `(at most ${limit})`;
      console.log(`  ${what.padEnd(64)} ${format(value).padStart(9)} ${unit.padEnd(6)} ${verdict}`);
    }
  } catch (error) {
    // The others say something all the same.
    brokenOff++;
    console.error("  BROKEN OFF:", error);
  }
}
rmSync(page, { recursive: true, force: true });
console.log(`\n${exceeded} limits exceeded, ${brokenOff} measurements broken off`);
process.exit(exceeded || brokenOff ? 1 : 0);

function format(value: number): string {
  return value >= 100 ? value.toFixed(0) : value.toFixed(2);
}
