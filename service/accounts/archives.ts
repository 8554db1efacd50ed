import type { ApiRequest } from "../http/api";
import { journalArchive } from "../journal/exports";
import type { PersonSession } from "../rights";
import { IS_OPEN_TO_FAMILIES } from "../people/families/access";

interface ExportItem {
  class_id: string;
  class_name: string;
  child_id: string;
  child_name: string;
}

/** Whose journals can be downloaded, one line for each student and class. */
export function teacherExports({ db, session }: ApiRequest<PersonSession>): {
  class_export_items: ExportItem[];
} {
  return {
    class_export_items: db.all<ExportItem>(
      `SELECT class.class_id, class_name, student.person_id AS child_id, display_name AS child_name
       FROM class_teacher AS teacher JOIN class USING (class_id)
       JOIN class_student AS student ON student.class_id = class.class_id
       JOIN person ON person.person_id = student.person_id
       WHERE teacher.person_id = @personId
       ORDER BY class.create_date, folded(display_name)`,
      { personId: session.personId },
    ),
  };
}

/** One's own journals, and those of one's children as long as their class is open to families. */
export function familyExports({ db, session }: ApiRequest<PersonSession>): {
  class_export_items: ExportItem[];
} {
  return {
    class_export_items: db.all<ExportItem>(
      `SELECT class_id, class_name, person_id AS child_id, display_name AS child_name
       FROM (
         SELECT class_id, person_id FROM class_student WHERE person_id = @personId
         UNION SELECT class_id, child_id FROM family_class JOIN class USING (class_id)
           WHERE parent_id = @personId AND ${IS_OPEN_TO_FAMILIES})
       JOIN class USING (class_id) JOIN person USING (person_id)
       ORDER BY folded(display_name), class.create_date`,
      { personId: session.personId },
    ),
  };
}

/** The same zip for screens that wait for it. Without an address there is nothing to download. */
export async function downloadZip(request: ApiRequest<PersonSession>): Promise<{ redirect_url?: string }> {
  const { download_url } = await journalArchive(request)();
  return { redirect_url: download_url ?? undefined };
}
