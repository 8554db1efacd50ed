import { mkdtemp, readdir, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { onTestFinished } from "vitest";
import { launchBrowser, type DeviceOptions } from "./chromium";
import { test as base } from "./kivora";

export * from "./kivora";

/**
 * For journeys about what somebody has begun. Browsers keep it on disk there, as everybody's do. Private windows have all in
 * memory, where large records are read in another way: a drawing once blocked its device, and no journey saw it.
 */
export const test = base.extend("browser", { scope: "worker" }, () => launchBrowser({ onDisk: true }));

/** A device to which somebody comes back after its browser has ended. */
export async function keptDevice(): Promise<DeviceOptions> {
  const profile = await mkdtemp(join(tmpdir(), "kivora-profile-"));
  // The browser may still be closing its files.
  onTestFinished(() => rm(profile, { recursive: true, maxRetries: 5 }));
  return { profile };
}

/** Ends the whole browser, as an empty battery does: only what was on the disk by then comes back. */
export async function killBrowser(page: Page): Promise<void> {
  const device = page.context();
  const devTools = await device.browser()!.newBrowserCDPSession();
  const { processInfo } = await devTools.send("SystemInfo.getProcessInfo");
  const hasEnded = device.waitForEvent("close");
  process.kill(processInfo.find(({ type }) => type === "browser")!.id, "SIGKILL");
  await hasEnded;
}

/** Chromium keeps them in files of their own, which may not be on the disk yet when the power goes. */
export async function loseLargeRecords({ profile }: DeviceOptions): Promise<void> {
  const folder = join(profile!, "Default", "IndexedDB");
  for (const name of await readdir(folder)) {
    if (name.endsWith(".blob")) await rm(join(folder, name), { recursive: true });
  }
}
