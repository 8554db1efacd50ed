/*
 * Runs Secrets against a real key file: an empty one is replaced, and later instances read the
 * same key.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { Secrets } from "./secrets";

test("a key that was never written whole is made anew, and a whole one stays", () => {
  const folder = mkdtempSync(join(tmpdir(), "kivora-key-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, "key");
  writeFileSync(file, "");
  const sealed = new Secrets(file).seal("word");
  expect(readFileSync(file)).toHaveLength(32);
  expect(new Secrets(file).unseal(sealed)).toBe("word");
  // Two texts too short for nonce and tag, and one shifted by a character, give undefined instead
  // of an error.
  expect(["", "x", sealed.slice(1)].map((text) => new Secrets(file).unseal(text))).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
});
