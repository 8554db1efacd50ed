/*
 * Prepares the page for the journeys in browsers: once the ordinary build is done, the script that
 * takes functions away goes in front of the page's own code. It also goes into each worker script,
 * since a worker has its own globals and sees nothing of what was changed in the page.
 */
import { readdir, readFile, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { TestProject } from "vitest/node";
import buildAll from "../setup";
import { takeNewerFunctionsAway } from "./newer_functions";

/** The same page and data as for the other journeys, but the page finds no function that is newer than 2024. */
export default async function setup(project: TestProject): Promise<() => Promise<void>> {
  const cleanUp = await buildAll(project);
  const page = project.getProvidedContext().page;
  const script = `(${String(takeNewerFunctionsAway)})();\n`;
  await writeFile(join(page, "assets/older_browser.js"), script);
  await change(join(page, "index.html"), (markup) =>
    markup.replace("<head>", '<head><script src="/assets/older_browser.js"></script>'),
  );
  for (const name of await readdir(join(page, "assets"))) {
    if (/worker.*js$/.test(name)) await change(join(page, "assets", name), (worker) => script + worker);
  }
  return cleanUp;
}

async function change(file: string, edit: (text: string) => string): Promise<void> {
  // A compressed copy would still hold the text from before the edit.
  await writeFile(file, edit(await readFile(file, "utf8")));
  for (const compressed of [`${file}.br`, `${file}.gz`, `${file}.zst`]) await rm(compressed, { force: true });
}
