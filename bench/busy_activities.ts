/*
 * Fills a demo class with activities and answers, directly in the database and in a single
 * transaction. The demo's own weather activity becomes the newest, and the answers are tied to it.
 */
import { insertActivity } from "../service/activities/activities";
import { demoActivityId, demoClassActivityId } from "../service/activities/demo";
import { DEMO } from "../service/people/demo";
import type { Service } from "../service/service";
import { fillClass } from "./full_class";

export const ACTIVITIES = 1000;
const ANSWERS = 30;

/**
 * Room 12 has been given an activity each hour for weeks, and thirty students have answered the newest one. Once for all who
 * measure in it.
 */
export function fillActivities(service: Service): void {
  fillClass(service);
  const { db, now } = service;
  db.transaction(() => {
    // Activity 1 is there once this has run, so a second call adds nothing.
    if (db.count("SELECT count(*) FROM activity WHERE name = 'Activity 1'")) return;
    // Starts at 1, as the weather activity is the thousandth: 999 are added here.
    for (let index = 1; index < ACTIVITIES; index++) {
      // In seconds: Activity 24 is a day older than the weather activity.
      const publish_date = now() - index * 3600;
      const fields = { name: `Activity ${index}`, class_id: DEMO.room12, author_id: DEMO.teacher };
      insertActivity(service, { ...fields, state: "published", publish_date });
    }
    const promptId = demoClassActivityId("weather");
    db.run("UPDATE activity SET publish_date = @date WHERE prompt_id = @promptId", { date: now(), promptId });
    const questionId = `question.${demoActivityId("weather").split("-").at(-1)}`;
    for (let index = 0; index < ANSWERS; index++) {
      const answer = { questionId, response: [["Sunny", "Cloudy", "Rainy"][index % 3]], pageId: "1" };
      // An UPDATE adds no rows, so the items item.bench-0 to item.bench-29 have to exist already.
      db.run(
        "UPDATE item SET in_response_to_prompt_id = @promptId, question_responses = @answers WHERE item_id = @id",
        { promptId, id: `item.bench-${index}`, answers: JSON.stringify({ [questionId]: answer }) },
      );
    }
  });
}
