/*
 * Builds a roster of 40,000 students in memory and sends it twice through the same `measure`,
 * first with `dry_run=1` and then without, one after the other, so that neither slows the other
 * down.
 */
import { DEMO } from "../service/people/demo";
import type { Bench } from "./bench";
import { importFigures, schoolImports } from "./school_imports";

const STUDENTS = 40_000;
const IN_A_CLASS = 50;

const HEADER = "Teacher Email,Teacher First Name,Teacher Last Name,Class Name,Student Name,Student ID";

/** A large school sets up all its classes at once. */
export default {
  name: "Roster of a large school by CSV",
  async run(kivora) {
    const { measure } = schoolImports(kivora);
    const rows = Array.from({ length: STUDENTS }, (_, index) => {
      // Makes 800 halls of 50 students for 400 teachers, two halls each: student 20,050 sits in
      // Hall 401, which belongs to t1.
      const room = Math.floor(index / IN_A_CLASS);
      return `t${room % 400}@willowbrook.test,Ana,Lee ${room % 400},Hall ${room},Student ${index},${index + 100_000}`;
    });
    const body = new FormData();
    body.set("file", new Blob([[HEADER, ...rows].join("\n")]), "roster.csv");
    const path = `/api/org/upload_org?org_id=${DEMO.school}`;
    const preview = await measure(`${path}&dry_run=1`, body);
    const change = await measure(path, body);
    return importFigures(STUDENTS, preview, change);
  },
} satisfies Bench;
