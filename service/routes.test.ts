import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { DEMO } from "./people/demo";
import { startTestService } from "./test_service";

const kivora = await startTestService();
const apiPaths = [...kivora.apiPaths];

function* codeIn(folder: string): Generator<[file: string, code: string]> {
  for (const file of readdirSync(folder, { recursive: true, encoding: "utf8" })) {
    if (!/\.tsx?$/.test(file) || /\.test\.tsx?$/.test(file)) continue;
    yield [file, readFileSync(join(folder, file), "utf8").replace(/^\s*(\*|\/[*/]).*$/gm, "")];
  }
}

test("the service answers every address that the page calls", () => {
  const called = new Map<string, string>();
  for (const [file, code] of codeIn("src")) {
    for (const [, path] of code.matchAll(/["'`](\/api\/[\w/]*\w)/g)) {
      called.set(path!, file);
    }
  }
  // Some stand in the code with their beginning only.
  const isKnown = (path: string) => apiPaths.some((known) => known.startsWith(path));
  const missing = [...called].filter(([path]) => !isKnown(path));
  expect(missing).toEqual([]);
});

test("what is gone is refused in words, also to staff, who may ask for everything", async () => {
  const names = [...codeIn("service")].flatMap(([, code]) =>
    [...code.matchAll(/parameters\.\w+\("(\w+)"/g)].map(([, name]) => name!),
  );
  const params = Object.fromEntries(names.map((name) => [name, "gone"]));
  vi.spyOn(console, "error").mockImplementation(() => {});
  const faults: string[] = [];
  for (const path of apiPaths) {
    for (const method of ["get", "post"] as const) {
      // Some end the sign-in.
      const { outcome } = await kivora.as(DEMO.staff)[method](path, params);
      if (outcome === 500) faults.push(`${method} ${path}`);
    }
  }
  expect(faults).toEqual([]);
});
