import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { startTestService } from "./test_service";

/** Addresses that the page may call already, and that a subsystem of the service is still to bring. */
const TO_COME: string[] = [];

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
  const missing = [...called].filter(([path]) => !isKnown(path) && !TO_COME.includes(path));
  expect(missing).toEqual([]);
  expect(TO_COME.filter((path) => apiPaths.has(path))).toEqual([]);
});
