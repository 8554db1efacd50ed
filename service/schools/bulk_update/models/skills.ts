/*
 * Describes a school's skills to the bulk update: which are listed, what their cells show and what
 * a row changes. FIELDS ties text columns to database fields, and both cells and judge go through
 * it. judge collects the changes and puts faults and notes on the row; the skill itself is written
 * later, when row.apply is called.
 */
import type { SkillRow } from "../../../journal/skills";
import { GRADE_LEVELS } from "../../../people/class_settings";
import { ARCHIVED } from "../columns";
import { flagText } from "../file_row";
import { idsOf, type Model, type SchoolWork } from "./model";

const GRADES = [...GRADE_LEVELS, "All"];

/** The texts of a skill, by their column. */
const FIELDS = {
  Name: "name",
  "Quick Code": "code",
  "Grade Level": "grade_level",
  Subject: "subject",
  Category: "category",
  Description: "description",
} as const;

export const skills: Model = {
  noun: "skill",
  idKind: "skill",
  columns: [...Object.keys(FIELDS), ARCHIVED],
  csvType: "admin_skills_upload",
  status: { field: "skills_import_status_code", code: "csv_updating_skills" },
  view: "skills",

  ids: ({ service: { db }, orgId }, withArchived) =>
    idsOf(
      db.all(
        `SELECT skill_id AS id FROM skill WHERE org_id = @orgId AND (NOT is_archived OR @withArchived)
         ORDER BY folded(name), skill_id`,
        { orgId, withArchived },
      ),
    ),

  cells(school, id) {
    const row = skillOf(school, id);
    const texts = Object.entries(FIELDS).map(([column, field]) => [column, row?.[field]]);
    return row && { ...Object.fromEntries(texts), [ARCHIVED]: flagText(Boolean(row.is_archived)) };
  },

  /** A code tells them apart. */
  namesakes: ({ service: { db }, orgId }, row) =>
    row.value("Quick Code")
      ? []
      : db.column("SELECT skill_id FROM skill WHERE org_id = @orgId AND folded(name) = folded(@name)", {
          orgId,
          name: row.name,
        }),

  judge(school, row) {
    const { service, orgId } = school;
    const { db, now } = service;
    const changes: Partial<Record<string, string>> = {};
    for (const [column, field] of Object.entries(FIELDS)) {
      const text = row.take(column);
      // Only columns that the row takes get into `changes`; the others keep their value in apply.
      // Overlong text is cut without a message, a grade level at 20 characters and other texts at
      // 1000.
      if (text !== undefined) changes[field] = text.slice(0, field === "grade_level" ? 20 : 1000);
    }
    const { grade_level: grade } = changes;
    if (grade !== undefined) {
      // An emptied grade level becomes "All", and "all" is stored in the spelling of GRADES. An
      // unknown one leaves `known` undefined, and the row is refused.
      const known = GRADES.find((level) => level.toLowerCase() === (grade || "All").toLowerCase());
      if (!known) row.refuse("Grade Level", `Please write one of these: ${GRADES.join(", ")}.`);
      changes.grade_level = known;
    }
    const [name, code] = [row.value("Name"), row.value("Quick Code")];
    row.name = row.present("Name") || row.present("Quick Code");
    if (!name && !code) row.refuse("Name", "Skills require either a name or quick code.");
    if (changes.code) {
      // Archived skills hold their codes, too. The skill's own id is left out, so that changing
      // "ab1" to "AB1" is no clash with itself.
      const isTaken = db.has(
        "SELECT 1 FROM skill WHERE org_id = @orgId AND code = @code COLLATE NOCASE AND skill_id != @id",
        { orgId, code, id: row.id },
      );
      if (isTaken) row.refuse("Quick Code", "Another skill of your school has this code.");
      else row.claim("Quick Code", code);
    }
    const isArchived = row.takeArchived();
    if (!row.before) row.note("", "New skill");

    row.apply = () => {
      // Read again when the change is written, not when it is judged, so that fields which the row
      // doesn't change keep their latest value.
      const present = row.before ? skillOf(school, row.id) : { org_id: orgId, create_date: now() };
      // Later entries win: the changes replace present values, and the id is set after both. An
      // undefined isArchived adds no field, so the present state stays.
      db.put("skill", {
        ...present,
        ...changes,
        skill_id: row.id,
        ...(isArchived !== undefined && { is_archived: isArchived }),
      });
    };
  },
};

/**
 * The school is part of the condition, so the id of another school's skill finds nothing.
 */
function skillOf({ service: { db }, orgId }: SchoolWork, id: string): SkillRow | undefined {
  return db.get<SkillRow>("SELECT * FROM skill WHERE skill_id = @id AND org_id = @orgId", { id, orgId });
}
