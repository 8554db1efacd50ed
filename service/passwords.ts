import { randomBytes, scryptSync, timingSafeEqual } from "node:crypto";
import { availableParallelism } from "node:os";
import { Worker } from "node:worker_threads";

/**
 * Passwords are kept as keys that take long to find, for whoever guesses and for us. So they are found on threads of their
 * own: others are served meanwhile, and neither pictures nor files hold up those who sign in.
 */

const KEY_LENGTH = 32;
const MOST_THREADS = Math.min(4, availableParallelism());

/** Plain script, as a thread starts several times faster without our tools. */
const THREAD = `
  const { parentPort, workerData } = require("node:worker_threads");
  const { scryptSync } = require("node:crypto");
  parentPort.on("message", ({ password, salt }) =>
    parentPort.postMessage(scryptSync(password, salt, workerData.keyLength)));`;

interface Job {
  password: string;
  salt: Buffer;
  finish: (key: Uint8Array) => void;
  fail: (error: unknown) => void;
}

/** Whoever signs in doesn't wait for those who get new passwords, as a whole school may. */
const waiting = { signIns: [] as Job[], newPasswords: [] as Job[] };
const idleThreads: Worker[] = [];
let threads = 0;

function findKey(queue: Job[], password: string, salt: Buffer): Promise<Uint8Array> {
  return new Promise((finish, fail) => {
    queue.push({ password, salt, finish, fail });
    if (idleThreads.length) giveWork(idleThreads.pop()!);
    else if (threads < MOST_THREADS) {
      threads++;
      giveWork(startThread());
    }
  });
}

function startThread(): Worker {
  return new Worker(THREAD, { eval: true, execArgv: [], workerData: { keyLength: KEY_LENGTH } });
}

const nextJob = () => waiting.signIns.shift() ?? waiting.newPasswords.shift();

function giveWork(thread: Worker): void {
  const job = nextJob();
  if (!job) {
    // An idle one keeps nobody from ending the service.
    thread.unref();
    idleThreads.push(thread);
    return;
  }
  thread.ref();
  thread.once("message", (key: Uint8Array) => {
    thread.removeAllListeners("error");
    job.finish(key);
    giveWork(thread);
  });
  // It has ended with that.
  thread.once("error", (error) => {
    job.fail(error);
    giveWork(startThread());
  });
  thread.postMessage({ password: job.password, salt: job.salt });
}

const written = (salt: Buffer, key: Uint8Array) =>
  `${salt.toString("base64")}:${Buffer.from(key).toString("base64")}`;

export async function hashInBackground(password: string): Promise<string> {
  const salt = randomBytes(16);
  return written(salt, await findKey(waiting.newPasswords, password, salt));
}

/** Holds everybody up meanwhile. */
export function hashPassword(password: string): string {
  const salt = randomBytes(16);
  return written(salt, scryptSync(password, salt, KEY_LENGTH));
}

/** Takes as long for an account without a password, so that the time tells nothing. */
export async function isPassword(password: string, hash: string | null | undefined): Promise<boolean> {
  const [salt, key] = (hash ?? "").split(":");
  const found = await findKey(waiting.signIns, password, Buffer.from(salt ?? "", "base64"));
  return Boolean(key) && timingSafeEqual(found, Buffer.from(key!, "base64"));
}
