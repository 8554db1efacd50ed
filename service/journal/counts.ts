import type { ParentCounts } from "../../src/core/records/dashboard";
import type { StudentsFilter } from "../../src/core/records/school";
import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import type { Session } from "../rights";
import { list, presentStudents } from "../school/presenters";
import { IS_WAITING, classScope, classViewer, queueScope } from "./scopes";

/** Whom the journal of a class can be narrowed to, and how many posts the viewer sees of each. */
export function studentsFilter(request: ApiRequest<Session>): StudentsFilter {
  const { service, db, parameters } = request;
  const viewer = classViewer(request);
  const { class_id } = viewer.classRow!;
  const isQueue = parameters.flag("is_approval_feed") && viewer.relation === "manager";
  const scope = isQueue ? queueScope(request) : classScope(request, viewer);
  const condition = isQueue ? `${scope.condition} AND ${IS_WAITING}` : scope.condition;
  const countBy = (column: string, join: string) =>
    new Map(
      db
        .all<{ id: string; count: number }>(
          `SELECT ${column} AS id, count(DISTINCT item.item_id) AS count
           FROM item JOIN item_person USING (item_id) ${join} WHERE ${condition} GROUP BY ${column}`,
          scope.values,
        )
        .map(({ id, count }) => [id, count]),
    );
  const byStudent = countBy("item_person.person_id", "");
  const byGroup = countBy("person_group_id", "JOIN student_group_member USING (person_id)");
  const lastSeen = viewer.relation === "manager" ? lastSeenTimes(db, class_id) : new Map<string, number>();
  return {
    students: list(
      presentStudents(service, class_id, false).map((student) => ({
        ...{ ...student, id: student.person_id, name: student.display_name },
        count: byStudent.get(student.person_id) ?? 0,
        last_seen_time: lastSeen.get(student.person_id),
      })),
    ),
    item_count: db.count(`SELECT count(*) FROM item WHERE ${condition}`, scope.values),
    group_item_count: list([...byGroup].map(([person_group_id, count]) => ({ person_group_id, count }))),
  };
}

/** When students last used Kivora or, on the class's devices, when they last posted something. */
function lastSeenTimes(db: Database, classId: string): Map<string, number> {
  const rows = db.all<{ person_id: string; time: number | null }>(
    `SELECT person_id, nullif(max(
       coalesce((SELECT max(last_used) FROM session WHERE session.person_id = class_member.person_id), 0),
       coalesce((SELECT max(create_date) FROM item WHERE class_id = @classId AND author_id = class_member.person_id), 0)
     ), 0) AS time
     FROM class_member WHERE class_id = @classId AND role = 'student' AND leave_date IS NULL`,
    { classId },
  );
  return new Map(rows.flatMap(({ person_id, time }) => (time ? [[person_id, time]] : [])));
}

/** The posts that a family member has not seen yet, for each child and each class. */
export function unseenPosts(db: Database, parentId: string): ParentCounts {
  const rows = db.all<{ item_id: string; child_id: string; class_id: string }>(
    `SELECT item.item_id, child_id, item.class_id FROM family
     JOIN item_person ON item_person.person_id = child_id
     JOIN item USING (item_id)
     JOIN class_member ON class_member.person_id = child_id AND class_member.class_id = item.class_id
       AND role = 'student' AND leave_date IS NULL
     JOIN class ON class.class_id = item.class_id AND coalesce(json_extract(settings, '$.parent_access'), 1)
     WHERE parent_id = @parentId AND approved = 1
       AND is_listed = 1 AND is_private = 0 AND approval_status = 1
       AND NOT EXISTS (SELECT 1 FROM item_seen WHERE item_seen.item_id = item.item_id AND person_id = @parentId)`,
    { parentId },
  );
  const posts: Record<string, Set<string>> = {};
  for (const { item_id, child_id, class_id } of rows) {
    for (const owner of [child_id, class_id]) (posts[owner] ??= new Set()).add(item_id);
  }
  return {
    notification_count: new Set(rows.map(({ item_id }) => item_id)).size,
    unseen_item_count: Object.fromEntries(Object.entries(posts).map(([owner, { size }]) => [owner, size])),
  };
}
