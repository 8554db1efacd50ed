import { launchBrowser } from "./chromium";
import { test as base } from "./kivora";

export * from "./kivora";

/**
 * For journeys about what somebody has begun. Browsers keep it on disk there, as everybody's do. Private windows have all in
 * memory, where large records are read in another way: a drawing once blocked its device, and no journey saw it.
 */
export const test = base.extend("browser", { scope: "worker" }, () => launchBrowser({ onDisk: true }));
