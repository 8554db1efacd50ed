import { spawn } from "node:child_process";
import { once } from "node:events";
import { cp, mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";

/** Builds the page as people get it, with that of the class blogs beside it. */
export async function buildPage(folder: string): Promise<void> {
  console.log("Building the page …");
  const blog = await mkdtemp(join(tmpdir(), "kivora-blog-"));
  try {
    await Promise.all([build("vite.config.ts", folder), build("vite.blog.config.ts", blog)]);
    await cp(blog, folder, { recursive: true });
  } finally {
    await rm(blog, { recursive: true, force: true });
  }
}

const FIXED = { NODE_ENV: "production", VITEST: "" };

/** In a process of its own that takes its memory along. */
async function build(config: string, folder: string): Promise<void> {
  const options = ["--config", config, "--outDir", folder, "--emptyOutDir", "--logLevel", "warn"];
  // Another build of these sources may be running; each has a folder of its own.
  const running = spawn(
    process.execPath,
    ["node_modules/vite/bin/vite.js", "build", "--bypass-lock", ...options],
    {
      stdio: "inherit",
      env: { VITE_STAFF_EMAIL_DOMAINS: process.env.KIVORA_STAFF_DOMAIN, ...process.env, ...FIXED },
    },
  );
  const [code] = (await once(running, "exit")) as [number | null];
  if (code !== 0) throw new Error("The page could not be built.");
}
