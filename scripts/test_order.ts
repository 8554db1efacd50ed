import { readFileSync } from "node:fs";
import { BaseSequencer, type TestSpecification } from "vitest/node";

/** Tests that need a page come in a row: a worker ends where they begin, and the next one loads all packages anew. */
export default class TestOrder extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const sorted = await super.sort(files);
    const needsPage = (file: TestSpecification) =>
      readFileSync(file.moduleId, "utf8").startsWith("// @vitest-environment jsdom");
    const withPage = new Set(sorted.filter(needsPage));
    return [...sorted.filter((file) => !withPage.has(file)), ...withPage];
  }
}
