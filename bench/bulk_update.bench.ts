import type { BulkUpdateUpload } from "../src/core/records/bulk_update";
import { DEMO } from "../service/school/demo";
import { startSession } from "../service/sessions";
import type { Bench } from "./bench";

const STUDENTS = 40_000;

/** A large school sends the file of all its students, while its teachers go on working. */
export default {
  name: "Students of a large school by CSV",
  async run({ service, url }) {
    const ask = async (personId: string, path: string, init?: RequestInit) => {
      const token = startSession(service, { personId, method: "password" });
      const reply = await fetch(url + path, { ...init, headers: { authorization: `Bearer ${token}` } });
      const { status, response } = (await reply.json()) as { status: string; response: unknown };
      if (status !== "OK") throw new Error(`${path} was refused.`);
      return response;
    };
    const rows = Array.from({ length: STUDENTS }, (_, index) => `Ann,Student ${index},${index + 100_000}`);
    const body = new FormData();
    body.set("file", new Blob([["First Name,Last Name,Student ID", ...rows].join("\n")]), "students.csv");
    const school = `org_id=${DEMO.school}&model_type=student`;

    /** Seconds until it has ended, and the longest wait of a teacher meanwhile in milliseconds. */
    const measure = async <Result>(begin: () => Promise<Result>) => {
      const start = performance.now();
      let longest = 0;
      const result = await begin();
      while (service.running.size) {
        const asked = performance.now();
        await ask(DEMO.teacher, `/api/class/info_v2?class_id=${DEMO.room12}`);
        longest = Math.max(longest, performance.now() - asked);
      }
      return { result, seconds: (performance.now() - start) / 1000, longest };
    };
    const preview = await measure(() =>
      ask(DEMO.schoolAdmin, `/api/org/upload_bulk_updater_csv?${school}`, { method: "POST", body }),
    );
    const { csv_s3_id } = (preview.result as BulkUpdateUpload).result;
    const change = await measure(() =>
      ask(DEMO.schoolAdmin, `/api/org/import_bulk_updater_csv?${school}&csv_s3_id=${csv_s3_id}`, {
        method: "POST",
      }),
    );
    return [
      { what: `preview of ${STUDENTS} students`, value: preview.seconds, unit: "s", limit: 60 },
      { what: "longest wait of a teacher meanwhile", value: preview.longest, unit: "ms", limit: 100 },
      { what: `import of ${STUDENTS} students`, value: change.seconds, unit: "s", limit: 60 },
      { what: "longest wait of a teacher meanwhile", value: change.longest, unit: "ms", limit: 100 },
    ];
  },
} satisfies Bench;
