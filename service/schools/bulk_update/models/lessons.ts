/*
 * Lets a school hide lessons or show them again by file. Only hidden ones are stored: a row in
 * hidden_lesson hides a lesson for that school, and without one it is visible. Lessons can't be
 * added or renamed this way.
 */
import { flagText } from "../file_row";
import { idsOf, type Model } from "./model";

const VISIBLE = "Visible (True/False)";
/**
 * Shared by ids and cells, so that both agree on what counts as a lesson.
 */
const IS_LESSON =
  "prompt_id IN (SELECT prompt_id FROM activity_audience WHERE audience = 'kivora_content') AND container_id IS NULL";

const COLUMNS = ["Lesson", VISIBLE] as const;

/** Which of Kivora's lessons the school's teachers find in the library. */
export const lessons: Model<typeof COLUMNS> = {
  noun: "lesson",
  idKind: "lesson",
  columns: COLUMNS,
  csvType: "lesson_restrictions_upload",
  view: "overview",

  ids: ({ service: { db } }) =>
    idsOf(db.all(`SELECT prompt_id AS id FROM activity WHERE ${IS_LESSON} ORDER BY folded(name), prompt_id`)),

  cells({ service: { db }, orgId }, id) {
    const lesson = db.get<{ name: string; is_hidden: number }>(
      `SELECT name, EXISTS (SELECT 1 FROM hidden_lesson WHERE org_id = @orgId AND prompt_id = @id) AS is_hidden
       FROM activity WHERE prompt_id = @id AND ${IS_LESSON}`,
      { orgId, id },
    );
    // The column says the opposite of the table: a hidden lesson reads FALSE.
    return lesson && { Lesson: lesson.name, [VISIBLE]: flagText(!lesson.is_hidden) };
  },

  judge({ service: { db }, orgId }, row) {
    row.name = row.before?.Lesson ?? "";
    if (!row.before) row.refuse("Kivora ID", "Please leave the ID of each lesson as it was.");
    const isVisible = row.changedFlag(VISIBLE);
    // Without a new choice nothing is noted, and apply stays empty.
    if (isVisible === undefined) return;
    row.note(VISIBLE, isVisible ? "Visible" : "Hidden");
    const lesson = { org_id: orgId, prompt_id: row.id };
    row.apply = () => {
      if (isVisible) db.remove("hidden_lesson", lesson);
      else db.put("hidden_lesson", lesson);
    };
  },
};
