/*
 * Sends a file to the service from a worker thread and meanwhile keeps asking for a class as a
 * teacher, one request after the other. `measure` gives the seconds until all work is over and the
 * longest of those waits, and `importFigures` turns two such measurements into rows with limits.
 */
import { once } from "node:events";
import { Worker } from "node:worker_threads";
import { DEMO } from "../service/people/demo";
import { startSession } from "../service/sessions";
import type { BenchedKivora, Row } from "./bench";

interface Measured {
  /** Until all work had ended. */
  seconds: number;
  /** Milliseconds that a teacher waited for an answer meanwhile. */
  longest: number;
}

export function importFigures(students: number, preview: Measured, change: Measured): Row[] {
  const figures = (what: string, { seconds, longest }: Measured): Row[] => [
    { what: `${what} of ${students} students`, value: seconds, unit: "s", limit: 60 },
    { what: "longest wait of a teacher meanwhile", value: longest, unit: "ms", limit: 100 },
  ];
  return [...figures("preview", preview), ...figures("import", change)];
}

/** Sends the file as an administrator's browser would: what it costs there holds up nobody here. */
const BROWSER = `
  const { parentPort, workerData } = require("node:worker_threads");
  const { url, ...init } = workerData;
  fetch(url, init).then((reply) => reply.json()).then(({ status, response }) => {
    if (status !== "OK") throw new Error(url + " was refused.");
    parentPort.postMessage(response.result?.csv_s3_id);
  });`;

/** Files of a large school, sent while its teachers go on working. */
export function schoolImports({ service, url }: Pick<BenchedKivora, "service" | "url">) {
  const headersOf = (personId: string) => ({
    authorization: `Bearer ${startSession(service, { personId, method: "password" })}`,
  });
  const asTeacher = { headers: headersOf(DEMO.teacher) };
  const askAsTeacher = async () =>
    (await fetch(`${url}/api/class/info_v2?class_id=${DEMO.room12}`, asTeacher)).text();
  return {
    async measure(path: string, file?: FormData): Promise<Measured & { uploadId?: string }> {
      // A response encodes the form and names the matching content type with its boundary. The
      // worker needs plain headers and bytes, since a form itself can't be copied to another
      // thread.
      const form = new Response(file);
      const headers = { ...headersOf(DEMO.schoolAdmin), ...Object.fromEntries(form.headers) };
      const body = new Uint8Array(await form.arrayBuffer());
      // The first request of all waits for scripts.
      await askAsTeacher();
      const workerData = { url: url + path, method: "POST", headers, body };
      const start = performance.now();
      let longest = 0;
      let isAnswered = false;
      const answer = once(new Worker(BROWSER, { eval: true, workerData }), "message").finally(
        () => (isAnswered = true),
      );
      // The answer may come while the service still works, so the loop goes on until `running` is
      // empty too. It goes round at least once, so there is always a wait to report: 12, 85 and 30
      // ms give 85.
      while (!isAnswered || service.running.size) {
        const asked = performance.now();
        await askAsTeacher();
        longest = Math.max(longest, performance.now() - asked);
      }
      // `once` answers with the list of the event's arguments. The only one here is the id that
      // the worker posted, or undefined if the reply had none.
      const [uploadId] = (await answer) as [string | undefined];
      return { uploadId, seconds: (performance.now() - start) / 1000, longest };
    },
  };
}
