import { spawn } from "node:child_process";
import { once } from "node:events";

/** Builds the page as people get it, in a process of its own that takes its memory along. */
export async function buildPage(folder: string): Promise<void> {
  console.log("Building the page …");
  const options = ["--outDir", folder, "--emptyOutDir", "--logLevel", "warn"];
  // Another build of these sources may be running; each has a folder of its own.
  const build = spawn(
    process.execPath,
    ["node_modules/vite/bin/vite.js", "build", "--bypass-lock", ...options],
    {
      stdio: "inherit",
      env: { ...process.env, NODE_ENV: "production", VITEST: "" },
    },
  );
  const [code] = (await once(build, "exit")) as [number | null];
  if (code !== 0) throw new Error("The page could not be built.");
}
