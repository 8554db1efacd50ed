/*
 * Counts posts for two purposes: narrowing a journal to a student or group, and telling a family
 * member what is still unseen. The first picks its posts with one piece of SQL, from the class's
 * journal or from the queue, and puts that same piece into all its counts so that they agree. The
 * second gathers ids into sets before it counts, as one post can belong to several children.
 */
import type { ParentCounts } from "../../src/core/records/dashboard";
import type { StudentsFilter } from "../../src/core/records/class_info";
import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import type { Session } from "../rights";
import { IS_OPEN_TO_FAMILIES } from "../people/families/access";
import { studentLastSeen, studentsFor } from "../people/present_class";
import { list } from "../http/record_list";
import { selectWaiting } from "./approval";
import { classScope, classViewer, queueScope } from "./scopes";

/** Whom the journal of a class can be narrowed to, and how many posts the viewer sees of each; comments wait like posts. */
export function studentsFilter(request: ApiRequest<Session>): StudentsFilter {
  const { service, db, parameters } = request;
  const viewer = classViewer(request);
  const place = viewer.classRow!;
  // Anybody but a manager who asks for the queue gets the class's journal instead.
  const isQueue = parameters.flag("is_approval_feed") && viewer.relation === "manager";
  const scope = isQueue ? queueScope(request) : classScope(request, viewer);
  // Both forms have to yield obj_id and item_id, as the counts below use them. In the journal the
  // two are the same.
  const entries = isQueue
    ? selectWaiting(scope)
    : `SELECT item_id AS obj_id, item_id FROM item WHERE ${scope.condition}`;
  // A post with two students counts for both, so these can add up to more than item_count.
  const students = new Map(
    db
      .all<{ person_id: string; count: number }>(
        `SELECT person_id, count(*) AS count
         FROM (${entries}) JOIN item_person USING (item_id) GROUP BY person_id`,
        scope.values,
      )
      .map(({ person_id, count }) => [person_id, count]),
  );
  // A post with two students of one group joins to two rows, hence DISTINCT. As a function, the
  // query runs for managers alone.
  const countGroups = () =>
    db.all<{ person_group_id: string; count: number }>(
      `SELECT person_group_id, count(DISTINCT obj_id) AS count
       FROM (${entries}) JOIN item_person USING (item_id) JOIN group_student USING (person_id)
       GROUP BY person_group_id`,
      scope.values,
    );
  return {
    students: list(
      studentsFor(service, place.class_id, request.session, false).map((student) => ({
        ...student,
        id: student.person_id,
        name: student.display_name,
        count: students.get(student.person_id) ?? 0,
        last_seen_time:
          viewer.relation === "manager" ? studentLastSeen(db, student.person_id, place) : undefined,
      })),
    ),
    item_count: db.count(`SELECT count(*) FROM (${entries})`, scope.values),
    group_item_count: list(viewer.relation === "manager" ? countGroups() : []),
  };
}

/** The posts that a family member has not seen yet, for each child, also where there are none, and for each class. */
export function unseenPosts(db: Database, parentId: string): ParentCounts["unseen_item_count"] {
  const rows = db.all<{ item_id: string; child_id: string; class_id: string }>(
    `SELECT item.item_id, child_id, item.class_id FROM family_class
     JOIN item_person ON item_person.person_id = child_id
     JOIN shown_item AS item USING (item_id, class_id)
     JOIN class ON class.class_id = item.class_id AND ${IS_OPEN_TO_FAMILIES}
     WHERE parent_id = @parentId
       AND NOT EXISTS (SELECT 1 FROM item_seen WHERE item_seen.item_id = item.item_id AND person_id = @parentId)`,
    { parentId },
  );
  const children = db.all<{ child_id: string }>(
    "SELECT child_id FROM connected_family WHERE parent_id = @parentId",
    { parentId },
  );
  const posts: Record<string, Set<string>> = {};
  for (const { child_id } of children) posts[child_id] = new Set();
  for (const { item_id, child_id, class_id } of rows) {
    // A post with two siblings comes as two rows: each child gets 1, and the class also 1, as its
    // set keeps the id once.
    for (const owner of [child_id, class_id]) (posts[owner] ??= new Set()).add(item_id);
  }
  return Object.fromEntries(Object.entries(posts).map(([owner, { size }]) => [owner, size]));
}
