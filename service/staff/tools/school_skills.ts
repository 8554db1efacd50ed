/*
 * Counts the skills of a school that a deletion would take, and deletes them in a staff job. Both
 * start from wantedSkills and filter by IS_WANTED, so the numbers shown beforehand follow the same
 * rule as the deletion. The job selects its skills anew when it runs, and its report counts those.
 */
import type { SkillsDeletion } from "../../../src/core/records/support_tools";
import { writeInSlices } from "../../core/slices";
import type { Database } from "../../database/database";
import { noteDeed } from "../../core/deeds";
import { requestedSchool } from "../people/place_repairs";
import type { StaffRequest } from "../rights";
import { staffJob } from "./jobs";

type Wanted = { org_id: string; onlyArchived: boolean };

/**
 * With onlyArchived set, the second half of the bracket is false and a skill must be archived.
 * Without it, that half is true and every skill of the school matches.
 */
const IS_WANTED = "org_id = @org_id AND (is_archived OR NOT @onlyArchived)";

function wantedSkills(request: StaffRequest): Wanted {
  const { org_id } = requestedSchool(request);
  return { org_id, onlyArchived: request.parameters.flag("only_delete_archived") };
}

const countSkills = (db: Database, wanted: Wanted) =>
  db.count(`SELECT count(*) FROM skill WHERE ${IS_WANTED}`, wanted);

export function skillsDeletion(request: StaffRequest): SkillsDeletion {
  const wanted = wantedSkills(request);
  return {
    num_skills_to_delete: countSkills(request.db, wanted),
    num_items_affected_by_bulk_skills_delete: request.db.count(
      `SELECT count(DISTINCT item_id) FROM item_skill JOIN skill USING (skill_id) WHERE ${IS_WANTED}`,
      wanted,
    ),
  };
}

const deleting = staffJob<Wanted>({
  name: "delete_skills",
  subject: "The school's skills were deleted",
  async work(job) {
    const { db, param } = job;
    // The ids are read in full before the first one is removed, so the list and its length stay
    // fixed while the skills go.
    const skills = db.all<{ skill_id: string }>(`SELECT skill_id FROM skill WHERE ${IS_WANTED}`, param);
    await writeInSlices(db, skills, ({ skill_id }) => db.remove("skill", { skill_id }));
    noteDeed(job, param.org_id, `${skills.length} skills deleted`);
    return `${skills.length} skills of ${param.org_id} are gone.`;
  },
});

export function deleteSkills(request: StaffRequest): void {
  deleting(request, wantedSkills(request));
}
