// Installs what the project needs. Runs before any package exists, so it uses nothing but Node.
import { execFileSync, spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";

const OLDEST_NODE = 20;
const LOCK = ".setup-lock";
const STAMP = "node_modules/.setup-stamp";
const LOCK_EXPIRES = 15 * 60_000;

if (Number(process.versions.node.split(".")[0]) < OLDEST_NODE) {
  fail(`Kivora needs Node ${OLDEST_NODE} or newer; this is ${process.version}.`);
}
installPackages();
if (process.argv.includes("--browser")) installBrowser();

function installPackages() {
  const wanted = createHash("sha256")
    .update(readFileSync("package-lock.json"))
    .update([process.versions.modules, process.platform, process.arch].join())
    .digest("hex");
  if (isInstalled(wanted)) return;
  takeLock(wanted);
  if (isInstalled(wanted)) return rmSync(LOCK, { recursive: true, force: true });
  console.log("Installing packages …");
  // Without a stamp this is the first install, or one that broke off. Later ones leave the packages in place
  // that a running Kivora is using.
  const command = existsSync(STAMP) ? "install" : "ci";
  const headers = join(dirname(dirname(process.execPath)), "include/node/node.h");
  const result = spawnSync("npm", [command, "--include=dev", "--no-audit", "--no-fund"], {
    stdio: "inherit",
    shell: process.platform === "win32",
    env: {
      // SQLite compiles in a third of the time, and simple queries hardly slow down.
      CFLAGS: "-O0",
      ...(existsSync(headers) && { npm_config_nodedir: dirname(dirname(dirname(headers))) }),
      ...process.env,
    },
  });
  if (result.status !== 0) fail("The packages could not be installed.");
  writeFileSync(STAMP, wanted);
  rmSync(LOCK, { recursive: true, force: true });
}

function isInstalled(wanted) {
  return existsSync(STAMP) && readFileSync(STAMP, "utf8") === wanted;
}

/** Two starts at once must not install over each other. */
function takeLock(wanted) {
  for (;;) {
    try {
      mkdirSync(LOCK);
      return;
    } catch {
      if (isInstalled(wanted)) return;
      const age = existsSync(LOCK) ? Date.now() - statSync(LOCK).mtimeMs : 0;
      if (age > LOCK_EXPIRES) rmSync(LOCK, { recursive: true, force: true });
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 500);
    }
  }
}

function installBrowser() {
  if (process.env.CHROMIUM || spawnSync("chromium", ["--version"]).status === 0) return;
  if (process.getuid?.() !== 0 || spawnSync("apt-get", ["--version"]).status !== 0) {
    fail("The browser tests need Chromium: install it, or set CHROMIUM to its full path.");
  }
  console.log("Installing Chromium …");
  execFileSync("apt-get", ["update"], { stdio: "inherit" });
  execFileSync("apt-get", ["install", "-y", "--no-install-recommends", "chromium"], { stdio: "inherit" });
}

function fail(message) {
  console.error(message);
  process.exit(1);
}
