/*
 * Answers one page of a school's skills, found by name or code. All matches are loaded in name
 * order, then pageOf sorts and cuts them, and only the page is presented.
 */
import type { SchoolSkillPage } from "../../../src/core/records/school_tables";
import type { ApiRequest } from "../../http/api";
import { presentSkill, type SkillRow } from "../../journal/skills";
import type { PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { gradeOrder } from "../../people/class_settings";
import { list } from "../../http/record_list";
import { MOST_ROWS, pageOf, searchPattern } from "./table_page";

/** The skills that all teachers of the school use. */
export function skillTable(request: ApiRequest<PersonSession>): SchoolSkillPage {
  const { db, parameters } = request;
  const orgId = administeredSchool(request);
  // Archived skills are hidden unless asked for, whereas the class table shows archived classes
  // unless told not to.
  const rows = db.all<SkillRow>(
    `SELECT * FROM skill WHERE org_id = @orgId AND (NOT is_archived OR @showsArchived)
       AND (folded(name) LIKE @pattern ESCAPE '\\' OR folded(code) LIKE @pattern ESCAPE '\\')
     ORDER BY folded(name), skill_id`,
    { orgId, showsArchived: parameters.flag("include_archived_skills"), pattern: searchPattern(request) },
  );
  // Texts are compared without regard to case and with digits as numbers: code "a2" comes before
  // "A10". Grades sort by gradeOrder's value instead.
  const page = pageOf(request, rows, {
    code_lowered: ({ code }) => code,
    grade_level: ({ grade_level }) => gradeOrder(grade_level),
    subject: ({ subject }) => subject,
    category: ({ category }) => category,
  });
  return {
    skill_list: list(page.map((row) => presentSkill(row))),
    total_count: rows.length,
    max_count: MOST_ROWS,
  };
}
