/*
 * Checks what stays in the journal and what goes once a person is removed. The first two tests
 * share one running service: they set up posts, comments, notes and skills through its API, call
 * removePerson directly and read the result back as family, as teacher or straight from the
 * database. Since that service lasts for the whole file, a person removed in one test is gone for
 * the next. The last test needs no service and builds its own database in memory, from an older
 * schema and then the present one.
 */
import SQLite from "better-sqlite3";
import { expect, test } from "vitest";
import type { SkillsInfo } from "../../src/core/records/skill";
import { newMailedToken } from "../accounts/mailed_tokens";
import { removePerson } from "../accounts/removal";
import { completeSchema } from "../database/schema";
import { DEMO } from "../people/demo";
import { schemas } from "../subsystems";
import { startTestService, type Caller } from "../test_service";
import { post } from "./test_posts";

const kivora = await startTestService();
const { service } = kivora;
const { db } = service;
const teacher = kivora.as(DEMO.teacher);
const room12 = { class_id: DEMO.room12 };

const createSkill = async (caller: Caller, name: string): Promise<string> =>
  (await caller.post("/api/skills/create_skill_v2", { name })).response.skill_id;

test("what a teacher has said of children's work outlasts their account, and colleagues go on with it", async () => {
  const leaver = kivora.as(DEMO.coteacher);
  const item = await post(teacher, DEMO.room12, { a: {} }, { tagged_person_id_list: ["person.felix"] });
  const { item_id } = item;
  // Both skills belong to the leaver, but only the first is ever scored. That one must outlast
  // them, while the unused one must be gone at the end.
  const [skill_id, unused] = [await createSkill(leaver, "Juggling"), await createSkill(leaver, "Whistling")];
  const rate = (caller: Caller, score: number) =>
    caller.post("/api/skills/update_item_assessments", {
      item_id,
      update_dict: { updates: [{ skill_id, score }] },
    });
  await rate(leaver, 2);
  await leaver.post("/api/item/add_comment", { item_id, comment_text: "What a throw!" });
  await leaver.post("/api/item/private_notes/add", { item_id, comment_text: "Ask about the circus." });
  // Tells whether the page for deleting an account would warn of lost comments. The teacher has
  // written one, yet the answer is false, because it stays; for the family it is true. This has to
  // be asked before the removal.
  const toldToLose = async (personId: string) => {
    const delete_token = newMailedToken(service, "deletion", personId);
    const { response } = await kivora.visitor.post("/api/auth/validate_delete_token", { delete_token });
    return response.comment_count > 0;
  };
  expect([await toldToLose(DEMO.coteacher), await toldToLose(DEMO.family)]).toEqual([false, true]);
  removePerson(service, DEMO.coteacher);

  const read = async (caller: Caller) => (await caller.get("/api/item_v2", { item_id })).response.item;
  // The words stay, but the name beside them no longer says who wrote them.
  const comment = { text: "What a throw!", author: { display_name: "Former Teacher" } };
  expect((await read(kivora.as(DEMO.family))).comments.objects).toMatchObject([comment]);
  expect((await read(teacher)).assessments).toMatchObject([{ skill_id, name: "Juggling", score: 2 }]);
  const notes = await teacher.get("/api/item/private_notes", { item_id });
  const [note] = notes.response.private_notes.objects;
  expect(note).toMatchObject({ text: "Ask about the circus." });
  // Nobody else could remove it.
  const { private_note_id } = note;
  const change = async (deed: string) =>
    (await teacher.post(`/api/item/private_notes/${deed}`, { private_note_id, text: "Mine" })).outcome;
  // The two run in this order because the note has to be there still when the edit is refused.
  expect([await change("edit"), await change("remove")]).toEqual([403, "OK"]);
  const offered = await teacher.get<SkillsInfo>("/api/skills/skills_info", { ...room12, item_id });
  expect(offered.response.sections[0]).toMatchObject({ objects: [{ skill_id }] });
  // The colleague's 3 takes the place of the leaver's 2, as the list must hold exactly one
  // assessment.
  expect((await rate(teacher, 3)).response.item.assessments).toMatchObject([{ score: 3 }]);
  expect(db.has("SELECT 1 FROM skill WHERE skill_id = @unused", { unused })).toBe(false);
});

test("a child's posts go with them, from the blog, too, but for those that show others", async () => {
  const show = async (...names: string[]) => {
    const tagged_person_id_list = names.map((name) => `person.${name}`);
    const { item_id } = await post(teacher, DEMO.room12, { a: {} }, { tagged_person_id_list });
    await teacher.post("/api/item/add_blog", { item_id });
    return item_id;
  };
  // Both posts are on the blog and show Chloe; only the second shows somebody else as well.
  const [own, shared] = [await show("chloe"), await show("chloe", "felix")];
  removePerson(service, "person.chloe");
  const isThere = (item_id: string) => db.has("SELECT 1 FROM item WHERE item_id = @item_id", { item_id });
  expect([isThere(own), isThere(shared)]).toEqual([false, true]);
});

test("that holds in older databases from the next start on", () => {
  const database = new SQLite(":memory:");
  const older = schemas.map((schema) =>
    schema.replace(/CREATE TRIGGER IF NOT EXISTS person_left.*?END;/s, ""),
  );
  // Had the pattern matched nothing, the database would get the present schema at once and the
  // test would prove nothing about older ones.
  expect(older).not.toEqual(schemas);
  completeSchema(database, older);
  database.exec(
    `INSERT INTO person (person_id, display_name, create_date) VALUES ('ada', 'Ada', 0);
     INSERT INTO skill (skill_id, person_id, create_date) VALUES ('juggling', 'ada', 0);
     INSERT INTO item (item_id, primary_item_type, approval_status, create_date, share_token) VALUES ('post', 'note', 1, 0, '');
     INSERT INTO item_skill (item_id, skill_id, score, score_date) VALUES ('post', 'juggling', 2, 0);`,
  );
  // The second run meets tables that already have rows, and has to add the trigger to them before
  // the person is deleted.
  completeSchema(database, schemas);
  database.exec("DELETE FROM person");
  expect(database.prepare("SELECT score FROM item_skill").pluck().all()).toEqual([2]);
});
