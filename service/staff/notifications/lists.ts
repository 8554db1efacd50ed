/*
 * Answers the questions staff ask about notifications: totals by kind, and lists by type, class
 * membership, person, school or post. A handler turns its parameters into SQL conditions with
 * bound values, listHeard finds the matching keys, and presentNotification turns each key into a
 * record. Lists about a person, a school or a post go through pageAbout, which adds paging and the
 * total. Nothing is written here.
 */
import type {
  NotificationList,
  NotificationStats,
  PersonInfo,
  StaffNotificationPage,
} from "../../../src/core/records/staff_notifications";
import { gone, refused } from "../../http/errors";
import { fileUrl } from "../../files/stored_files";
import { list } from "../../http/record_list";
import type { PersonRow } from "../../people/rows";
import { requestedPerson } from "../people/requested_person";
import { foundPerson } from "../people/found_person";
import type { StaffRequest } from "../rights";
import { allNews, countKinds, listHeard, type SomeNews } from "./heard";
import { named, presentNotification, schoolOf } from "./present";

const MOST_ROWS = 100;
const ROLES = ["teacher", "student", "parent"];

/**
 * Shared by the lists, so that they have the same default of 25 and the same bound.
 */
function countOf({ parameters }: StaffRequest): number {
  return parameters.amount("count", 25, MOST_ROWS);
}

/**
 * Kinds are stored in small letters and shown in capitals; searchNotifications turns them back.
 */
export async function notificationStats({ service, db }: StaffRequest): Promise<NotificationStats> {
  const kinds = (await countKinds(db, service.now())).map((row) => ({
    ...row,
    type: row.kind.toUpperCase(),
  }));
  // Kinds without news stay in the table but not in the breakdown: totals of 3, 0 and 2 give a sum
  // of 5, two entries in count_by_type and three table rows.
  return {
    result_total: {
      num_notifications: kinds.reduce((sum, { total }) => sum + total, 0),
      count_by_type: kinds
        .filter(({ total }) => total > 0)
        .map(({ type, total }) => ({ key: type, doc_count: total })),
    },
    count_table_rows: kinds.map(({ type, total, lastDay, lastWeek }) => ({
      type,
      total_count: total,
      day_count: lastDay,
      weekly_count: lastWeek,
    })),
  };
}

/** The latest of a type. */
export async function searchNotifications(request: StaffRequest): Promise<NotificationList> {
  const { service, db, parameters } = request;
  const kind = parameters.text("type").toLowerCase();
  // Every part from allNews is narrowed to the one kind. AND binds tighter than OR in SQL, so a
  // part's condition with a bare OR would need brackets to stay within it.
  const parts = allNews(db).map(({ condition, values }) => ({
    condition: `kind = @kind AND ${condition}`,
    values: { ...values, kind },
  }));
  const { found } = await listHeard(db, parts, { count: countOf(request) });
  return { notifications: found.map((key) => presentNotification(service, key)) };
}

/** What somebody has heard as a member of a class or, for families, of all their children. */
export async function classNotifications(request: StaffRequest): Promise<NotificationList> {
  const { service, db, parameters } = request;
  const [personId, role] = [parameters.text("user_id"), parameters.text("user_role")];
  if (!ROLES.includes(role)) throw refused(`There are no notifications for a "${role}".`);
  // Families are asked about across all their classes, so a class_id sent along for a parent is
  // ignored.
  const classId = role === "parent" ? "" : parameters.text("class_id");
  // An empty classId makes the last piece an empty string, and the class drops out of the
  // condition. Only fixed text is put together here; what was asked for travels as bound values.
  const condition = `reader_id = @personId AND role = @role${classId && " AND class_id = @classId"}`;
  const { found } = await listHeard(db, [{ condition, values: { personId, role, classId } }], {
    count: countOf(request),
  });
  // The person's id goes along so that wording, visibility and clicks are theirs and not those of
  // all readers.
  return { notifications: found.map((key) => presentNotification(service, key, personId)) };
}

async function pageAbout(
  request: StaffRequest,
  parts: SomeNews[],
  readerId?: string,
): Promise<StaffNotificationPage> {
  const { service, db, parameters } = request;
  const start = parameters.amount("start", 0);
  const { found, total } = await listHeard(db, parts, { start, count: countOf(request) });
  // The count is that of everything found, not of this page: with start 1 and count 1 there is one
  // notification, but still the full total.
  return { notifications: found.map((key) => presentNotification(service, key, readerId)), count: total };
}

export async function personNotifications(request: StaffRequest): Promise<StaffNotificationPage> {
  const person = foundPerson(request, "person_id_or_email");
  const { person_id: personId } = person;
  const news = { condition: "reader_id = @personId", values: { personId } };
  // Passing personId makes each notification speak for this person alone.
  return { ...(await pageAbout(request, [news], personId)), person: named(person) };
}

export async function orgNotifications(request: StaffRequest): Promise<StaffNotificationPage> {
  const orgId = request.parameters.text("org_id").trim();
  const org = schoolOf(request.db, orgId);
  if (!org) throw gone("No school was found.", `Kivora knows no school by "${orgId}".`);
  const classIds = request.db.column("SELECT class_id FROM class WHERE org_id = @orgId", { orgId });
  // One part for each class of the school, and one for connections, which are matched by the
  // child's membership in the school instead of by class. A school without classes still has that
  // last part.
  const news = [
    ...classIds.map((classId) => ({ condition: "class_id = @classId", values: { classId } })),
    {
      condition:
        "kind = 'connection' AND child_id IN (SELECT person_id FROM org_student WHERE org_id = @orgId)",
      values: { orgId },
    },
  ];
  return { ...(await pageAbout(request, news)), org };
}

export async function itemNotifications(request: StaffRequest): Promise<StaffNotificationPage> {
  const { service, db, parameters } = request;
  const itemId = parameters.text("item_id").trim();
  // Looked up first, so that an unknown post is reported as such and doesn't look like one without
  // notifications. A post without an image has no main_image_url.
  const item = db.get<{ image: string | null }>("SELECT image FROM item WHERE item_id = @itemId", { itemId });
  if (!item) throw gone("No post was found.", `Kivora knows no post by "${itemId}".`);
  return {
    ...(await pageAbout(request, [{ condition: "item_id = @itemId", values: { itemId } }])),
    item: { item_id: itemId, main_image_url: item.image ? fileUrl(service, item.image) : undefined },
  };
}

export function personInfo(request: StaffRequest): PersonInfo {
  const person = requestedPerson(request);
  // The order by person_id settles ties, so parents connected at the same moment keep their
  // places.
  const parents = request.db.all<PersonRow>(
    `SELECT person.* FROM connected_family JOIN person ON person_id = parent_id
     WHERE child_id = @person_id ORDER BY connected_family.create_date, person_id`,
    { person_id: person.person_id },
  );
  return { ...named(person), parents: list(parents.map(named)) };
}
