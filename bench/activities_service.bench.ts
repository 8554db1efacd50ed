/*
 * Measures two requests over HTTP against the running service, without a browser. It writes its
 * own session, classes and students straight into the database, then sends each request twenty
 * times, one after another, and takes the median. The feed is read from the class that
 * fillActivities has filled; the assignment goes to the twenty classes made here.
 */
import { demoActivityId } from "../service/activities/demo";
import { DEMO } from "../service/people/demo";
import { startSession } from "../service/sessions";
import { median, type Bench } from "./bench";
import { ACTIVITIES, fillActivities } from "./busy_activities";

const RUNS = 20;
const CLASSES = 20;
const STUDENTS = 30;

/** A class that has been given an activity each day for years, and a teacher who assigns one to all their classes. */
export default {
  name: "Activities of a busy school",
  async run({ service, url }) {
    const { db } = service;
    const token = startSession(service, { personId: DEMO.teacher, method: "password" });
    fillActivities(service);
    // One transaction for all 20 classes and their 600 students, which is far quicker than a
    // commit for each row.
    const classIds = db.transaction(() => {
      return Array.from({ length: CLASSES }, (_, index) => {
        const class_id = `class.bench-${index}`;
        const date = service.now();
        db.put("class", { class_id, org_id: DEMO.school, class_name: `Class ${index}`, create_date: date });
        // The session belongs to this teacher, who therefore has to be a member of each class that
        // is assigned to.
        db.put("class_member", { class_id, person_id: DEMO.teacher, role: "teacher", join_date: date });
        for (let place = 0; place < STUDENTS; place++) {
          const person_id = `person.bench-${index}-${place}`;
          db.put("person", { person_id, display_name: `Student ${place}`, create_date: date });
          db.put("class_member", { class_id, person_id, role: "student", join_date: date });
        }
        return class_id;
      });
    });
    const time = async (path: string, params: Record<string, string>, method = "GET") => {
      const times: number[] = [];
      for (let run = 0; run < RUNS; run++) {
        // The run number makes each address a different one. A POST carries its parameters here as
        // well, and has no body.
        const query = new URLSearchParams({ ...params, run: String(run) });
        const start = performance.now();
        const headers = { authorization: `Bearer ${token}` };
        const reply = await fetch(`${url}${path}?${query}`, { method, headers });
        const { status } = (await reply.json()) as { status: string };
        // A refusal may come back quickly, and would pass for a good time.
        if (status !== "OK") throw new Error(`${path} was refused.`);
        // Reading and parsing the reply is part of the time.
        times.push(performance.now() - start);
      }
      return median(times);
    };
    // Becomes {"class.bench-0":true,"class.bench-1":true,…} once it is turned into JSON.
    const everybody = Object.fromEntries(classIds.map((classId) => [classId, true]));
    const [feed, assign] = ["/api/prompt/feed", "/api/prompt/create_class_copies"];
    const assignment = { prompt_id: demoActivityId("weather"), assignee_ids_map: JSON.stringify(everybody) };
    return [
      {
        what: `first page of ${ACTIVITIES} activities`,
        unit: "ms",
        limit: 30,
        value: await time(feed, { class_id: DEMO.room12, prompt_states: "published" }),
      },
      {
        what: `assign to ${CLASSES} classes of ${STUDENTS} students`,
        unit: "ms",
        limit: 300,
        value: await time(assign, assignment, "POST"),
      },
    ];
  },
} satisfies Bench;
