import { randomBytes, scryptSync, timingSafeEqual } from "node:crypto";
import { availableParallelism } from "node:os";
import { Worker } from "node:worker_threads";
import { Threads } from "./threads";

/**
 * Passwords are kept as keys that take long to find, for whoever guesses and for us. So they are found on threads of their
 * own: others are served meanwhile, and neither pictures nor files hold up those who sign in.
 */

const KEY_LENGTH = 32;

/** Plain script, as a thread starts several times faster without our tools. */
const THREAD = `
  const { parentPort, workerData } = require("node:worker_threads");
  const { scryptSync } = require("node:crypto");
  parentPort.on("message", ({ password, salt }) =>
    parentPort.postMessage(scryptSync(password, salt, workerData.keyLength)));`;

const threads = new Threads<{ password: string; salt: Buffer }, Uint8Array>(
  Math.min(4, availableParallelism()),
  () => new Worker(THREAD, { eval: true, execArgv: [], workerData: { keyLength: KEY_LENGTH } }),
);

const written = (salt: Buffer, key: Uint8Array) =>
  `${salt.toString("base64")}:${Buffer.from(key).toString("base64")}`;

export async function hashInBackground(password: string): Promise<string> {
  const salt = randomBytes(16);
  return written(salt, await threads.ask({ password, salt }));
}

/** Holds everybody up meanwhile. */
export function hashPassword(password: string): string {
  const salt = randomBytes(16);
  return written(salt, scryptSync(password, salt, KEY_LENGTH));
}

/** Costs nothing without a password: who signs in is told anyway that there is no such account. */
export async function isPassword(password: string, hash: string | null | undefined): Promise<boolean> {
  if (!hash) return false;
  const [salt, key] = hash.split(":").map((part) => Buffer.from(part, "base64"));
  return timingSafeEqual(await threads.ask({ password, salt: salt! }), key!);
}
