import { spawnSync } from "node:child_process";
import { test as base } from "vitest";
import { Kivora } from "../kivora";
import { cookiesOf } from "../sign_in";
import type { Driver } from "./driver";
import { BrowserPage, WINDOW } from "./page";

export interface Engine {
  /** Where one of them is missing there are no journeys. The set-up has said so. */
  programs: string[];
  start(): Promise<Driver>;
}

/** With a name, the browser knows somebody of the demo school already. */
export type OpenPage = (path: string, name?: string) => Promise<BrowserPage>;

/** `test("…", async ({ open }) => …)`: everybody opens Kivora in a browser of their own. */
export function journeysIn({ programs, start }: Engine) {
  const test = base
    .extend("kivora", { scope: "file" }, async ({}, { onCleanup }) => {
      const kivora = await Kivora.start();
      onCleanup(() => kivora.stop());
      return kivora;
    })
    .extend("open", async ({ kivora, task }, { onCleanup }) => {
      if (task.result?.retryCount) await kivora.beginAnew();
      const drivers: Promise<Driver>[] = [];
      onCleanup(async () => {
        // Also those that were still starting when a journey broke off.
        await Promise.allSettled(drivers.map(async (driver) => (await driver).stop()));
      });
      const openPage: OpenPage = async (path, name) => {
        const starting = start();
        drivers.push(starting);
        const driver = await starting;
        await driver.send("SetWindowRect", WINDOW);
        const page = new BrowserPage(driver, kivora.url);
        if (name) {
          await page.open("/kivora_mark.svg");
          await page.run(
            (cookies) => {
              for (const cookie of cookies) document.cookie = `${cookie.join("=")}; path=/`;
            },
            cookiesOf(kivora, name),
          );
        }
        await page.open(path);
        return page;
      };
      return openPage;
    });
  return programs.some((program) => spawnSync(program, ["--version"]).error) ? test.skip : test;
}
