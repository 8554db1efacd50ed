import type { SchoolNotice } from "../../../src/core/records/school_overview";
import type { ApiRequest } from "../../http/api";
import type { PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { orgRow } from "../../people/rows";
import { schoolSettings } from "../../people/school_settings";
import { pendingTeachers } from "../people/transfers";

/** What administrators should know when they open their school. */
export async function schoolNotices(
  request: ApiRequest<PersonSession>,
): Promise<{ admin_notifications: SchoolNotice[] }> {
  const orgId = administeredSchool(request);
  const { hidden_pending_teacher_ids: hidden } = schoolSettings(orgRow(request.db, orgId));
  const { teachers } = await pendingTeachers(request);
  const count = teachers.filter(({ person_id }) => !hidden.includes(person_id)).length;
  if (!count) return { admin_notifications: [] };
  return {
    admin_notifications: [
      {
        id: "pending_teachers",
        image: "TEACHER_TEACHING",
        button_text: "See Teachers",
        // Pages keep the last 35 characters when the number changes.
        header: `${count} ${count === 1 ? "Teacher Has" : "Teachers Have"} Indicated They Teach at Your School`,
        body: "Add their accounts to your school. Their classes and students stay where they are.",
        action: { action_type: "MODAL", modal_type: "add_associated_teachers" },
      },
    ],
  };
}
