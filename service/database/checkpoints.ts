import { createRequire } from "node:module";
import { Worker } from "node:worker_threads";

/** Milliseconds. */
const PAUSE = 250;

/** Plain script, as a thread starts several times faster without our tools. */
const THREAD = `
  const { parentPort, workerData: { sqlite, file, pause } } = require("node:worker_threads");
  const database = new (require(sqlite))(file);
  const timer = setInterval(() => {
    try {
      database.pragma("wal_checkpoint(PASSIVE)");
    } catch {
      // On a full disk the log stays until there is room again.
    }
  }, pause);
  parentPort.once("message", () => {
    clearInterval(timer);
    database.close();
  });`;

/**
 * Brings what was written from the log into the database file, on a thread of its own: the disk may take a tenth of a
 * second for it, in which nobody would be answered. Answers how to stop it.
 */
export function startCheckpoints(file: string): () => Promise<void> {
  const sqlite = createRequire(import.meta.url).resolve("better-sqlite3");
  const thread = new Worker(THREAD, {
    eval: true,
    execArgv: [],
    workerData: { sqlite, file, pause: PAUSE },
  });
  thread.on("error", (error) => console.error("The log of the database grows:", error));
  const hasEnded = new Promise<void>((resolve) => thread.once("exit", () => resolve()));
  thread.unref();
  return () => {
    thread.ref();
    thread.postMessage("stop");
    return hasEnded;
  };
}
