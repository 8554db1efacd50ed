import { spawn } from "node:child_process";
import { createHash } from "node:crypto";
import { once } from "node:events";
import { cpSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";

/**
 * Builds the page as people get it, with that of the class blogs beside it. Whoever starts Kivora again, or runs one
 * journey after the other, gets the last one, unless something has changed.
 */
export async function buildPage(folder: string): Promise<void> {
  const sources = fingerprint();
  if (copyLastBuild(sources, folder)) return;
  console.log("Building the page …");
  const blog = mkdtempSync(join(tmpdir(), "kivora-blog-"));
  try {
    await Promise.all([build("vite.config.ts", folder), build("vite.blog.config.ts", blog)]);
    copy(blog, folder);
  } finally {
    remove(blog);
  }
  // Somebody may have gone on writing meanwhile.
  if (fingerprint() === sources) keepBuild(sources, folder);
}

/** In a process of its own that takes its memory along. */
async function build(config: string, folder: string): Promise<void> {
  const options = ["--config", config, "--outDir", folder, "--emptyOutDir", "--logLevel", "warn"];
  // Another build of these sources may be running; each has a folder of its own.
  const running = spawn(
    process.execPath,
    ["node_modules/vite/bin/vite.js", "build", "--bypass-lock", ...options],
    { stdio: "inherit", env: settings() },
  );
  const [code] = (await once(running, "exit")) as [number | null];
  if (code !== 0) throw new Error("The page could not be built.");
}

function settings(): NodeJS.ProcessEnv {
  const fixed = { NODE_ENV: "production", VITEST: "" };
  return { VITE_STAFF_EMAIL_DOMAINS: process.env.KIVORA_STAFF_DOMAIN, ...process.env, ...fixed };
}

/** Holds the last page that was built, under the fingerprint of what went into it. */
const LAST_BUILD = "node_modules/.cache/kivora";

const FOLDERS = ["public", "scripts", "src"];
const FILES = /^(index\.html|package-lock\.json|tsconfig\.json|vite\..*|\.env.*)$/;

function fingerprint(): string {
  const hash = createHash("sha256").update(process.version);
  const given = settings();
  for (const name of Object.keys(given).sort()) {
    if (name.startsWith("VITE_")) hash.update(`\n${name}=${given[name]}`);
  }
  const files = [
    ...readdirSync(".").filter((name) => FILES.test(name)),
    ...FOLDERS.flatMap((folder) =>
      readdirSync(folder, { recursive: true, withFileTypes: true })
        .filter((entry) => entry.isFile() && !/\.test\.tsx?$/.test(entry.name))
        .map((entry) => join(entry.parentPath, entry.name)),
    ),
  ];
  for (const file of files.sort()) hash.update(`\n${file}\n`).update(readFileSync(file));
  return hash.digest("hex");
}

/** Gives false if there is none of these sources. */
function copyLastBuild(sources: string, folder: string): boolean {
  remove(folder);
  try {
    copy(join(LAST_BUILD, sources), folder);
    return true;
  } catch {
    return false;
  }
}

/** Others may be at it, too: whatever comes or goes does so whole, or nobody finds it. */
function keepBuild(sources: string, folder: string): void {
  try {
    mkdirSync(LAST_BUILD, { recursive: true });
    const former = readdirSync(LAST_BUILD);
    const fresh = mkdtempSync(join(LAST_BUILD, "new-"));
    copy(folder, fresh);
    renameSync(fresh, join(LAST_BUILD, sources));
    for (const name of former) {
      const leaving = join(LAST_BUILD, `leaving-${name}`);
      renameSync(join(LAST_BUILD, name), leaving);
      remove(leaving);
    }
  } catch {
    // The next start only takes longer.
  }
}

function copy(folder: string, target: string): void {
  // Without a filter some versions of Node copy nothing on Windows where the path has an "Ä".
  cpSync(folder, target, { recursive: true, filter: () => true });
}

function remove(folder: string): void {
  rmSync(folder, { recursive: true, force: true });
}
