// Runs type check, linter, unit tests and browser journeys, and closes with one line that counts them all.
// With a name, only the tests whose file matches it; with "--other-browsers" only the journeys in Firefox and WebKit.
import { spawn } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { basename, join, relative } from "node:path";

const OTHER_BROWSERS = "--other-browsers";
const isForOthers = process.argv.includes(OTHER_BROWSERS);
const names = process.argv.slice(2).filter((name) => name !== OTHER_BROWSERS);
const folder = mkdtempSync(join(tmpdir(), "kivora-test-"));
const report = join(folder, "report.json");
let passed = 0;
let failed = 0;
let skipped = 0;

const checks =
  names.length || isForOthers
    ? []
    : [check("typescript/bin/tsc"), check("oxlint/bin/oxlint", "-c", "oxlint.config.mjs", "--type-aware")];
const tests = run(
  "vitest/vitest.mjs",
  "run",
  "--reporter=default",
  "--reporter=json",
  `--outputFile.json=${report}`,
  `--project=${isForOthers ? "" : "!"}other_browsers`,
  ...names,
);
for (const ok of await Promise.all(checks)) {
  if (ok) passed++;
  else failed++;
}
const testsRan = await tests;
try {
  const result = JSON.parse(readFileSync(report, "utf8"));
  passed += result.numPassedTests;
  failed += result.numFailedTests;
  skipped = result.numPendingTests;
  nameLatePasses(result);
  // A file that fails to load has no tests to count.
  failed += result.testResults.filter(
    (file) => file.status === "failed" && !file.assertionResults.length,
  ).length;
} catch {
  failed++;
}
if (!testsRan && !failed) failed++;
rmSync(folder, { recursive: true, force: true });
console.log(`${passed} passed, ${failed} failed${skipped ? `, ${skipped} skipped` : ""}`);
process.exit(failed ? 1 : 0);

async function check(tool, ...options) {
  const ok = await run(tool, ...options);
  console.log(`${basename(tool)}: ${ok ? "passed" : "failed"}`);
  return ok;
}

/** Whoever has only one try fails there: the test counts on luck, or Kivora does. */
function nameLatePasses({ testResults }) {
  const names = testResults.flatMap(({ name, assertionResults }) =>
    assertionResults
      .filter(({ status, failureMessages }) => status === "passed" && failureMessages.length)
      .map(({ fullName }) => `  ${relative("", name)}: ${fullName}`),
  );
  if (names.length) console.log(["Passed only at a later try:", ...names].join("\n"));
}

/** Their commands in `.bin` take a shell on Windows, which tears paths with a blank. */
function run(tool, ...options) {
  return new Promise((done) => {
    const command = [join("node_modules", tool), ...options];
    spawn(process.execPath, command, { stdio: "inherit" }).on("exit", (code) => done(code === 0));
  });
}
