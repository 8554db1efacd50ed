import { readdirSync } from "node:fs";
import { withKivora, type Bench } from "./bench";

/** `npm run bench` measures everything in this folder; `npm run bench -- canvas` what matches. */
const names = process.argv.slice(2);
const files = readdirSync(new URL(".", import.meta.url))
  .filter((file) => file.endsWith(".bench.ts"))
  .filter((file) => !names.length || names.some((name) => file.includes(name)));

await withKivora(async (kivora) => {
  for (const file of files) {
    const { name, run } = ((await import(`./${file}`)) as { default: Bench }).default;
    console.log(`\n${name}`);
    for (const { what, value, unit, limit } of await run(kivora)) {
      const verdict =
        limit === undefined ? "" : value <= limit ? `(at most ${limit})` : `TOO MUCH: at most ${limit}`;
      console.log(`  ${what.padEnd(64)} ${format(value).padStart(9)} ${unit.padEnd(6)} ${verdict}`);
    }
  }
});
process.exit(0);

function format(value: number): string {
  return value >= 100 ? value.toFixed(0) : value.toFixed(2);
}
