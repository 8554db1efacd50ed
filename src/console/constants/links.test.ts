/*
 * Visits each help page and the site's home page on the test page's server, and fails for those
 * that don't load or still say "written yet".
 */
import { expect, test } from "vitest";
import { startTestPage } from "../../core/store/test_page";

test("all links to the help centre and to Kivora's site lead to pages that say something", async () => {
  const { visitor } = await startTestPage();
  const { HELP_CENTER_URLS } = await import("./links");
  const { buildSettings } = await import("../../core/build_settings");
  const urls = [...Object.values(HELP_CENTER_URLS), buildSettings.webSiteUrl];
  const empty = await Promise.all(
    urls.map(async (url) => {
      const reply = await visitor.fetch(new URL(url).pathname);
      // Keeps the failing addresses, so that the failed check names them.
      return reply.ok && !(await reply.text()).includes("written yet") ? [] : url;
    }),
  );
  expect(empty.flat()).toEqual([]);
});
