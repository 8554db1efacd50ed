// Builds the page into the data folder and starts the local service; with --dev the page reloads as you edit.
import { spawn, spawnSync } from "node:child_process";
import { join, resolve } from "node:path";

const isDev = process.argv.includes("--dev");
const page = join(resolve(process.env.KIVORA_DATA ?? "data"), "page");

if (!isDev) {
  const build = [
    "node_modules/vite/bin/vite.js",
    "build",
    "--outDir",
    page,
    "--emptyOutDir",
    "--logLevel",
    "warn",
  ];
  if (spawnSync(process.execPath, build, { stdio: "inherit" }).status !== 0) process.exit(1);
}
const service = spawn(process.execPath, ["--import", "tsx", "service/main.ts", ...process.argv.slice(2)], {
  stdio: "inherit",
});
for (const signal of ["SIGINT", "SIGTERM"]) process.on(signal, () => service.kill(signal));
service.on("exit", (code) => process.exit(code ?? 0));
