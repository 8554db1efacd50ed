/*
 * Tells family members which children they have and which classes of theirs they may look into.
 * Both handlers use one query, which leaves out classes that are closed to families, marks those
 * that are over for the child and finds the date of the latest item there.
 */
import type { RecordList } from "../../../src/core/records/account";
import type { ChildClass, ChildRecord } from "../../../src/core/records/family";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { allow, type PersonSession } from "../../rights";
import { IS_OPEN_TO_FAMILIES } from "../../people/families/access";
import { presentAuthUser } from "../../people/present_account";
import { presentClassSummary } from "../../people/present_class";
import { list } from "../../http/record_list";
import type { ClassRow } from "../../people/rows";
import { isFamilyOf } from "../../people/rights";

/** The children whose journals one may read, with the classes that are open to families. */
export function ownChildren({ service, db, session }: ApiRequest<PersonSession>): {
  children: RecordList<ChildRecord>;
} {
  const { children } = presentAuthUser(service, session.personId);
  return {
    children: list(
      (children?.objects ?? []).map((child) => {
        // Each class lands in one of the two id lists. The child's sort_date is the latest of all:
        // 50 and 80 give 80, while a child without any items gets 0 and so undefined.
        const classes = classesOf(db, session.personId, child.person_id);
        return {
          ...child,
          attends_ids: classes.filter(({ is_over }) => !is_over).map(({ class_id }) => class_id),
          archived_attends_ids: classes.filter(({ is_over }) => is_over).map(({ class_id }) => class_id),
          sort_date: Math.max(0, ...classes.map(({ sort_date }) => sort_date ?? 0)) || undefined,
        };
      }),
    ),
  };
}

/** The classes of one's child that are open to families, the busiest of late first. */
export function childClasses(request: ApiRequest<PersonSession>): RecordList<ChildClass> {
  const { service, db, parameters, session } = request;
  const childId = parameters.text("child_id");
  // The query would only give a stranger an empty list; this refuses them.
  allow(isFamilyOf(db, session.personId, childId));
  return list(
    classesOf(db, session.personId, childId).map((row) => ({
      ...presentClassSummary(service, row),
      archived: Boolean(row.is_over),
      sort_date: row.sort_date ?? undefined,
    })),
  );
}

/**
 * is_over comes from SQL as 0 or 1, so sorting by it puts the classes that go on first.
 */
type ChildsClass = ClassRow & { sort_date: number | null; is_over: number };

/** For a child whom the school has archived, the class is over while others go on there. */
function classesOf(db: Database, parentId: string, childId: string): ChildsClass[] {
  // A class without items is ranked by its own date: created at 300, it stands before one whose
  // latest item is from 200.
  return db.all<ChildsClass>(
    `SELECT class.*, archive_date IS NOT NULL OR leave_date IS NOT NULL AS is_over, (
       SELECT max(item.create_date) FROM shown_item AS item JOIN item_person USING (item_id)
       WHERE item.class_id = class.class_id AND item_person.person_id = @childId) AS sort_date
     FROM family_class JOIN class USING (class_id)
     WHERE parent_id = @parentId AND child_id = @childId
       AND ${IS_OPEN_TO_FAMILIES}
     ORDER BY is_over, coalesce(sort_date, class.create_date) DESC`,
    { parentId, childId },
  );
}
