// Installs what the project needs. Runs before any package exists, so it uses nothing but Node; and in words that old
// versions of Node can read, or they could not say that they are too old.
import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import fs from "node:fs";
import { dirname, join } from "node:path";

const LOCK = ".setup-lock";
const STAMP = "node_modules/.setup-stamp";
/** Where Debian's packages have other names than the programs in them. */
const PACKAGES = {
  firefox: ["firefox-esr"],
  gjs: ["gjs", "gir1.2-webkit2-4.1"],
  WebKitWebDriver: ["webkit2gtk-driver"],
  Xvfb: ["xvfb"],
};

const [major, minor] = process.versions.node.split(".").map(Number);
if (major < 22 ? major !== 20 || minor < 19 : major === 22 && minor < 12) {
  fail(`Kivora needs Node 20.19 or newer (of Node 22, 22.12 or newer); this is ${process.version}.`);
}
installPackages();
if (process.argv.includes("--browser") && !process.env.CHROMIUM) {
  // The second has no windows, which nobody sees here, and is faster. Few journeys need the whole one.
  installMissing(["chromium", "chromium-headless-shell"]);
  if (isMissing("chromium")) fetchChromium();
}
if (process.argv.includes("--other-browsers")) {
  const webkit = ["WebKitWebDriver", "gjs", "Xvfb"];
  installMissing(["firefox", ...webkit]);
  const leftOut = [isMissing("firefox") && "Firefox", webkit.some(isMissing) && "WebKit"].filter(Boolean);
  if (leftOut.length)
    console.log(`Can't be installed here, so nothing is tried in it: ${leftOut.join(", ")}.`);
}

function installPackages() {
  const wanted = createHash("sha256")
    .update(fs.readFileSync("package-lock.json"))
    .update([process.versions.modules, process.platform, process.arch].join())
    .digest("hex");
  if (isInstalled(wanted)) return;
  takeLock();
  if (isInstalled(wanted)) return;
  console.log("Installing packages …");
  // Without a stamp this is the first install, or one that broke off. Later ones leave the packages in place
  // that a running Kivora is using.
  const isFirst = !fs.existsSync(STAMP);
  // One that breaks off from now on leaves neither the former packages nor the wanted ones.
  if (!isFirst) fs.writeFileSync(STAMP, "");
  if (major === 20) {
    if (isFirst) fs.rmSync("node_modules", { recursive: true, force: true });
    compileSqlite();
  } else {
    // Otherwise npm compiles SQLite all the same.
    runNpm(isFirst ? "ci" : "install", "--ignore-scripts");
    if (!opensDatabases()) compileSqlite();
  }
  fs.writeFileSync(STAMP, wanted);
}

/** The last one that Node 20 can run, with all other packages. Newer ones bring their programs for most systems. */
function compileSqlite() {
  runNpm("install", "better-sqlite3@12.11.1");
}

function opensDatabases() {
  const script = `new (require("better-sqlite3"))(":memory:")`;
  return spawnSync(process.execPath, ["-e", script]).status === 0;
}

function runNpm(...options) {
  const headers = join(dirname(dirname(process.execPath)), "include/node/node.h");
  // Each version of npm would write package-lock.json in its own way, and the next start would install once more.
  const result = spawnSync("npm", [...options, "--no-save", "--include=dev", "--no-audit", "--no-fund"], {
    stdio: "inherit",
    shell: process.platform === "win32",
    env: {
      // Where SQLite has to be compiled, this takes half as long as its own -O3, and queries are as fast.
      CFLAGS: "-O1",
      ...(fs.existsSync(headers) && { npm_config_nodedir: dirname(dirname(dirname(headers))) }),
      ...process.env,
    },
  });
  if (result.status !== 0) fail("The packages could not be installed.");
}

function isInstalled(wanted) {
  // Whoever calls npm themselves gets the SQLite that Node 20 can't run.
  const isTooNew = major === 20 && fs.existsSync("node_modules/better-sqlite3/prebuilds");
  return !isTooNew && fs.existsSync(STAMP) && fs.readFileSync(STAMP, "utf8") === wanted;
}

/** Two starts at once must not install over each other. */
function takeLock() {
  for (let isFirstTry = true; ; isFirstTry = false) {
    try {
      fs.writeFileSync(LOCK, String(process.pid), { flag: "wx" });
      process.on("exit", () => fs.rmSync(LOCK, { force: true }));
      return;
    } catch (error) {
      if (error.code !== "EEXIST") throw error;
    }
    if (!isRunning(readLock())) fs.rmSync(LOCK, { force: true });
    else if (isFirstTry) console.log("Another start is installing the packages; waiting for it …");
    Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 500);
  }
}

function readLock() {
  try {
    return Number(fs.readFileSync(LOCK, "utf8"));
  } catch {
    return 0;
  }
}

/** An install that was killed leaves its lock behind. */
function isRunning(processId) {
  try {
    return process.kill(processId, 0);
  } catch (error) {
    return error.code === "EPERM";
  }
}

/** Only Debian and its kin can do it by themselves. */
function installMissing(programs) {
  const missing = programs.filter(isMissing);
  const isRoot = process.getuid && process.getuid() === 0;
  if (!missing.length || !isRoot || isMissing("apt-get")) return;
  console.log(`Installing ${missing.join(", ")} …`);
  spawnSync("apt-get", ["update"], { stdio: "inherit" });
  for (const program of missing) {
    const options = ["install", "-y", "--no-install-recommends", ...(PACKAGES[program] || [program])];
    spawnSync("apt-get", options, {
      stdio: "inherit",
      env: { DEBIAN_FRONTEND: "noninteractive", ...process.env },
    });
  }
}

/** One that belongs to the tests alone, which takes no administrator. Where it is there already, this takes no time. */
function fetchChromium() {
  const install = ["node_modules/playwright-core/cli.js", "install", "chromium"];
  if (spawnSync(process.execPath, install, { stdio: "inherit" }).status !== 0) {
    fail("The browser tests need Chromium: install it, or set CHROMIUM to its full path.");
  }
}

function isMissing(program) {
  return Boolean(spawnSync(program, ["--version"]).error);
}

function fail(message) {
  console.error(message);
  process.exit(1);
}
