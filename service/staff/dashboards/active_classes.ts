/*
 * Ranks classes by the number of listed items posted since a given date and answers one page of
 * them, with students, families and teachers for each. The ranking ends at a fixed depth, which
 * bounds the start, the page size and the total alike.
 */
import type { ActiveClassPage } from "../../../src/core/records/staff";
import { presentTeachers } from "../../people/present_class";
import { list } from "../../http/record_list";
import type { StaffRequest } from "../rights";

const LARGEST_PAGE = 100;
/** Further down the list nobody looks. */
const MOST = 250;

/** Those in which most was posted since a date. */
export function activeClasses({ service, db, parameters }: StaffRequest): ActiveClassPage {
  const start = parameters.amount("start", 0, MOST);
  // The page may not reach past the end of the ranking: from start 200 the upper bound is 50, not
  // 100.
  const count = parameters.amount("count", 25, Math.min(LARGEST_PAGE, MOST - start));
  // Without a date everything ever posted counts.
  const since = parameters.number("start_date") ?? 0;
  // It has the same conditions as the query below, and must keep them, or the total and the pages
  // would disagree.
  const total = db.count(
    "SELECT count(DISTINCT class_id) FROM item JOIN class USING (class_id) WHERE is_listed = 1 AND item.create_date >= @since",
    { since },
  );
  // A parent with two children in the class counts once as a family. Equal counts are ordered by
  // class_id, so that no class is repeated or skipped between pages.
  const rows = db.all<{ class_id: string; name: string; count: number; students: number; families: number }>(
    `SELECT class_id, class_name AS name, count(*) AS count,
       (SELECT count(*) FROM class_student
        WHERE class_student.class_id = class.class_id) AS students,
       (SELECT count(DISTINCT parent_id) FROM class_student JOIN connected_family ON child_id = person_id
        WHERE class_student.class_id = class.class_id) AS families
     FROM item JOIN class USING (class_id)
     WHERE is_listed = 1 AND item.create_date >= @since
     GROUP BY class_id ORDER BY count DESC, class_id LIMIT @count OFFSET @start`,
    { since, start, count },
  );
  return {
    total: Math.min(total, MOST),
    top_classes: rows.map(({ class_id, name, count: items, students, families }) => ({
      count: items,
      obj: {
        class_id,
        name,
        num_students: students,
        num_with_access: families,
        teachers: list(presentTeachers(service, class_id, true)),
      },
    })),
  };
}
