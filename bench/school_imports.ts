import { DEMO } from "../service/school/demo";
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

/** Files of a large school, sent while its teachers go on working. */
export function schoolImports({ service, url }: Pick<BenchedKivora, "service" | "url">) {
  const ask = async (personId: string, path: string, init?: RequestInit) => {
    const token = startSession(service, { personId, method: "password" });
    const reply = await fetch(url + path, { ...init, headers: { authorization: `Bearer ${token}` } });
    const { status, response } = (await reply.json()) as { status: string; response: unknown };
    if (status !== "OK") throw new Error(`${path} was refused.`);
    return response;
  };
  return {
    async measure(path: string, body?: FormData): Promise<Measured & { result: unknown }> {
      const start = performance.now();
      let longest = 0;
      let isAnswered = false;
      const answer = ask(DEMO.schoolAdmin, path, { method: "POST", body }).finally(() => (isAnswered = true));
      while (!isAnswered || service.running.size) {
        const asked = performance.now();
        await ask(DEMO.teacher, `/api/class/info_v2?class_id=${DEMO.room12}`);
        longest = Math.max(longest, performance.now() - asked);
      }
      return { result: await answer, seconds: (performance.now() - start) / 1000, longest };
    },
  };
}
