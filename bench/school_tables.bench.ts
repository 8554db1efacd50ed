/*
 * Times six table requests of an administrator against a school with 2,000 more classes and 40,000
 * more students. `fillSchool` has to finish before the first request. Then `ask` repeats each
 * query seven times, strictly in sequence, so that no request waits for another, and gives the
 * median, which a single slow run can't spoil.
 */
import { DEMO } from "../service/people/demo";
import { startSession } from "../service/sessions";
import type { Service } from "../service/service";
import { median, type Bench } from "./bench";

const STUDENTS = 40_000;
const CLASSES = 2_000;
const RUNS = 7;

/** An administrator looks through a very large school. */
export default {
  name: "Tables of a large school",
  async run({ service, url }) {
    fillSchool(service);
    const token = startSession(service, { personId: DEMO.schoolAdmin, method: "password" });
    const ask = async (table: string, query: string) => {
      const times = [];
      for (let run = 0; run < RUNS; run++) {
        const start = performance.now();
        const reply = await fetch(`${url}/api/org/${table}?org_id=${DEMO.school}&count=25&${query}`, {
          headers: { authorization: `Bearer ${token}` },
        });
        // The time includes the whole body, not just the arrival of the headers.
        await reply.text();
        times.push(performance.now() - start);
      }
      return median(times);
    };
    // The queries go into the address as they are, so they must be encoded already.
    // `student%2039999` looks for the last student that `fillSchool` adds.
    const rows: [what: string, table: string, query: string][] = [
      ["a page of the students", "student_list_v2", "start=500&hide_archived_students=1"],
      ["a search for a student", "student_list_v2", "search_term=student%2039999"],
      ["students by their posts", "student_list_v2", "sort_field=approx_28d_items&reverse=1"],
      ["a page of the classes", "class_list", "start=500&hide_archived_classes=1"],
      ["classes by their students", "class_list", "sort_field=students_len&reverse=1"],
      ["a search for a family member", "family_list", "search_term=nobody"],
    ];
    const results = [];
    for (const [what, table, query] of rows) {
      results.push({ what, value: await ask(table, query), unit: "ms", limit: 100 });
    }
    return results;
  },
} satisfies Bench;

function fillSchool({ db, now }: Service): void {
  db.transaction(() => {
    for (let index = 0; index < CLASSES; index++) {
      const class_id = `class.bench-${index}`;
      db.put("class", { class_id, org_id: DEMO.school, class_name: `Class ${index}`, create_date: now() });
    }
    for (let index = 0; index < STUDENTS; index++) {
      const person_id = `person.bench-${index}`;
      const names = { first_name: "Student", last_name: String(index), display_name: `Student ${index}` };
      db.put("person", { person_id, ...names, org_person_id: `B-${index}`, create_date: now() });
      // The person's row names no school: only this membership leads there, through the class. The
      // remainder spreads the students evenly, 20 to a class, so student 4,001 joins class 1.
      db.put("class_member", {
        class_id: `class.bench-${index % CLASSES}`,
        person_id,
        role: "student",
        join_date: now(),
      });
    }
  });
}
