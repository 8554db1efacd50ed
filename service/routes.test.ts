import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { startTestService } from "./test_service";

const { apiPaths } = await startTestService();

test("the service answers every address that the page calls", () => {
  const called = new Map<string, string>();
  for (const file of readdirSync("src", { recursive: true, encoding: "utf8" })) {
    if (!/\.tsx?$/.test(file) || /\.test\.tsx?$/.test(file)) continue;
    const code = readFileSync(join("src", file), "utf8").replace(/^\s*(\*|\/[*/]).*$/gm, "");
    for (const [, path] of code.matchAll(/["'`](\/api\/[\w/]*\w)/g)) {
      called.set(path!, file);
    }
  }
  // Some stand in the code with their beginning only.
  const isKnown = (path: string) => [...apiPaths].some((known) => known.startsWith(path));
  const missing = [...called].filter(([path]) => !isKnown(path));
  expect(missing).toEqual([]);
});
