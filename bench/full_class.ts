import { startSession } from "../service/sessions";
import { DEMO } from "../service/people/demo";
import type { Service } from "../service/service";

const POSTS = 5000;
const STUDENTS = 30;
/** So many of the posts wait for their teacher's approval. */
export const WAITING = 200;

/** Fills Room 12 as a busy year would, once for all who measure in it. Answers a session of its teacher. */
export function fillClass(service: Service): string {
  const { db, now } = service;
  db.transaction(() => {
    if (db.count("SELECT count(*) FROM person WHERE person_id = 'person.bench-1'")) return;
    const students = ["person.felix"];
    for (let index = 1; index < STUDENTS; index++) {
      const person_id = `person.bench-${index}`;
      students.push(person_id);
      db.put("person", { person_id, display_name: `Student ${index}`, create_date: now() });
      db.put("class_member", { class_id: DEMO.room12, person_id, role: "student", join_date: now() });
    }
    const models = db.all<Record<string, string>>(
      "SELECT * FROM item WHERE class_id = @room12 AND approval_status = 1 AND is_listed = 1 AND is_pinned = 0",
      { room12: DEMO.room12 },
    );
    for (let index = 0; index < POSTS; index++) {
      const item_id = `item.bench-${index}`;
      const model = models[index % models.length]!;
      const approval_status = index < WAITING ? 0 : 1;
      db.put("item", { ...model, item_id, approval_status, create_date: now() - index * 7200 });
      const pages = db.all<Record<string, string>>("SELECT * FROM item_page WHERE item_id = @item_id", model);
      for (const page of pages) db.put("item_page", { ...page, item_id });
      db.put("item_person", { item_id, person_id: students[index % STUDENTS]! });
      if (index % 3 === 0) db.put("item_tag", { item_id, tag_id: "tag.1" });
      db.put("item_like", { item_id, person_id: DEMO.teacher, like_date: now() });
    }
  });
  return startSession(service, { personId: DEMO.teacher, method: "password" });
}
