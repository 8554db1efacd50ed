import axe from "axe-core";
import type { Page } from "playwright-core";
import { expect } from "vitest";
import { findOddLooks } from "./looks";

/**
 * Fails with the elements that people who can't see, point or read small print would stumble over, and with what looks
 * wrong to everybody. `within` names the part of the page to look at. Things that move in still are pale: wait for them
 * first.
 */
export async function expectAccessible(page: Page, within = "body"): Promise<void> {
  // Parts of the page stand by themselves in tests, and dialogs lie outside of landmarks.
  expect(await findBarriers(page, within, ["region", "page-has-heading-one"])).toEqual([]);
  await expectGoodLooks(page, within);
}

/** The same for a whole screen, with its heading, its landmarks and all words that speech can call. */
export async function expectScreenAccessible(page: Page): Promise<void> {
  expect(await findBarriers(page, "html", [])).toEqual([]);
  await expectGoodLooks(page, "html");
}

/** A picture on its way may leave a gap for a moment. */
const expectGoodLooks = (page: Page, within: string) =>
  expect.poll(() => findOddLooks(page, within)).toEqual([]);

async function findBarriers(page: Page, within: string, skipped: string[]): Promise<string[]> {
  // What has been scrolled half below the bar of the page isn't small.
  await page.evaluate(() => scrollTo(0, 0));
  if (!(await page.evaluate(() => "axe" in window))) await page.evaluate(axe.source);
  const rules = {
    "label-content-name-mismatch": { enabled: !skipped.length },
    ...Object.fromEntries(skipped.map((rule) => [rule, { enabled: false }])),
  };
  return page.evaluate(
    async ([selector, chosenRules]) => {
      const { violations } = await (window as unknown as { axe: typeof axe }).axe.run(selector, {
        resultTypes: ["violations"],
        runOnly: ["wcag2a", "wcag2aa", "wcag21a", "wcag21aa", "wcag22aa", "best-practice"],
        rules: chosenRules,
      });
      return violations.flatMap(({ id, help, nodes }) =>
        nodes.map(({ html, failureSummary }) => `${id}: ${help}\n${html}\n${failureSummary}`),
      );
    },
    [within, rules] as const,
  );
}
