/*
 * Builds a CSV of 40,000 students in memory and times its way into the demo school in two
 * requests: an upload that gives a preview, then the import itself.
 */
import { DEMO } from "../service/people/demo";
import type { Bench } from "./bench";
import { importFigures, schoolImports } from "./school_imports";

const STUDENTS = 40_000;

/** A large school sends the file of all its students. */
export default {
  name: "Students of a large school by CSV",
  async run(kivora) {
    const { measure } = schoolImports(kivora);
    // Numbers run from 100000 to 139999, so no two students share one.
    const rows = Array.from({ length: STUDENTS }, (_, index) => `Ann,Student ${index},${index + 100_000}`);
    const body = new FormData();
    body.set("file", new Blob([["First Name,Last Name,Student ID", ...rows].join("\n")]), "students.csv");
    const school = `org_id=${DEMO.school}&model_type=student`;
    const preview = await measure(`/api/org/upload_bulk_updater_csv?${school}`, body);
    // The import names the file by the upload's id, so it can't go first.
    const change = await measure(`/api/org/import_bulk_updater_csv?${school}&csv_s3_id=${preview.uploadId}`);
    return importFigures(STUDENTS, preview, change);
  },
} satisfies Bench;
