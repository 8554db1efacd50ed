import { inSlices } from "../../core/slices";
import type { Database } from "../../database/database";
import type { Service } from "../../service";
import { dayOf } from "../../journal/family_visits";

/** As far as "this month" reaches back, today included. */
const MONTH_DAYS = 28;

const QUERIES = {
  /** Posts of all time. */
  itemsOfClass: `SELECT class_id AS id, count(*) AS count FROM class JOIN item USING (class_id)
    WHERE org_id = @orgId AND is_listed = 1 GROUP BY class_id`,
  monthItemsOfClass: `SELECT class_id AS id, count(*) AS count FROM class JOIN item USING (class_id)
    WHERE org_id = @orgId AND is_listed = 1 AND is_pinned IN (0, 1) AND item.create_date >= @since GROUP BY class_id`,
  monthVisitsOfClass: `SELECT class_id AS id, count(*) AS count FROM class JOIN class_student USING (class_id)
    JOIN family_visit ON child_id = person_id AND day >= @firstDay
    WHERE org_id = @orgId GROUP BY class_id`,
  studentsOfClass: `SELECT class_id AS id, count(*) AS count FROM class JOIN class_student USING (class_id)
    WHERE org_id = @orgId GROUP BY class_id`,
  familiesOfClass: `SELECT class_id AS id, count(DISTINCT parent_id) AS count
    FROM class JOIN class_student USING (class_id) JOIN connected_family ON child_id = person_id
    WHERE org_id = @orgId GROUP BY class_id`,
  monthItemsOfStudent: `SELECT person_id AS id, count(*) AS count
    FROM class JOIN item USING (class_id) JOIN item_person USING (item_id)
    WHERE org_id = @orgId AND is_listed = 1 AND is_pinned IN (0, 1) AND item.create_date >= @since GROUP BY person_id`,
  monthVisitsOfStudent: `SELECT child_id AS id, count(*) AS count
    FROM org_student JOIN family_visit ON child_id = person_id AND day >= @firstDay
    WHERE org_id = @orgId GROUP BY child_id`,
  familiesOfStudent: `SELECT child_id AS id, count(*) AS count FROM org_student JOIN connected_family
    ON child_id = person_id
    WHERE org_id = @orgId GROUP BY child_id`,
  /** Of the school itself: those whom it knows by no id of its own. */
  studentsWithoutId: `SELECT org_id AS id, count(*) AS count FROM org_student JOIN person USING (person_id)
    WHERE org_id = @orgId AND archive_date IS NULL AND org_person_id IS NULL GROUP BY org_id`,
};

type Counted = keyof typeof QUERIES;

interface Counts {
  byId: Map<string, number>;
  until: number;
}

const kept = new WeakMap<Database, Map<string, Counts>>();

/** How many a class or student has. */
export function countOf(service: Service, orgId: string, what: Counted, id: string): number {
  const { db } = service;
  const counts = kept.get(db) ?? new Map<string, Counts>();
  kept.set(db, counts);
  const key = `${what} ${orgId}`;
  let current = counts.get(key);
  if (!current || current.until < performance.now())
    counts.set(key, (current = countAll(service, orgId, what)));
  return current.byId.get(id) ?? 0;
}

/** Counts all of a class or student that a table asks for, one after the other: others are answered in between. */
export function countAhead(service: Service, orgId: string, about: "OfClass" | "OfStudent"): Promise<void> {
  const counted = (Object.keys(QUERIES) as Counted[]).filter((what) => what.endsWith(about));
  return inSlices(counted, (what) => countOf(service, orgId, what, ""));
}

/**
 * A large school takes a while to count. So the counts hold a hundred times as long as they took: for seconds there, and
 * in a small school for no longer than anybody would notice.
 */
function countAll({ db, now }: Service, orgId: string, what: Counted): Counts {
  const start = performance.now();
  const firstDay = dayOf(now()) - MONTH_DAYS + 1;
  const rows = db.all<{ id: string; count: number }>(QUERIES[what], {
    orgId,
    firstDay,
    since: firstDay * 24 * 3600,
  });
  const byId = new Map(rows.map(({ id, count }) => [id, count]));
  const end = performance.now();
  return { byId, until: end + (end - start) * 100 };
}
