import type {
  ApprovalInfoEntry,
  FeedEntry,
  JournalFeedPage,
  StudentFeedFilters,
} from "../../src/core/records/item";
import type { SkillRecord } from "../../src/core/records/skill";
import type { Values } from "../database/database";
import type { ApiRequest } from "../http/api";
import { allow, type PersonSession, type Session } from "../rights";
import { managesClass } from "../school/rights";
import type { Service } from "../service";
import { countWaiting, presentQueue, waitingEntries } from "./approval";
import type { ItemRow } from "./items";
import { presentItems } from "./presenters";
import {
  archivedScope,
  classScope,
  classViewer,
  familyScope,
  queueScope,
  schoolScope,
  skillScope,
  type Scope,
} from "./scopes";
import { presentSkill, type SkillRow } from "./skills";

const MOST_AT_ONCE = 100;

type Items = JournalFeedPage["items"];

/** A page of posts, the newest first. The key of the next page says where the last one ended, whatever comes meanwhile. */
function readPage(
  { service, db, parameters }: ApiRequest<Session>,
  scope: Scope,
  { withPins = false }: { withPins?: boolean } = {},
): Items {
  const limit = Math.min(Math.max(parameters.number("limit") ?? 10, 1), MOST_AT_ONCE);
  const order = withPins ? ["is_pinned", "create_date", "item_id"] : ["create_date", "item_id"];
  const key = parameters.optionalText("start_key")?.split("_");
  const values: Values = { ...scope.values, limit: limit + 1 };
  let condition = scope.condition;
  if (key?.length === 3) {
    Object.assign(values, { is_pinned: Number(key[0]), create_date: Number(key[1]), item_id: key[2] });
    condition += ` AND (${columnsOf(order)}) < (${order.map((column) => `@${column}`).join(", ")})`;
  }
  const rows = db.all<ItemRow>(
    `SELECT item.* FROM item WHERE ${condition}
     ORDER BY ${order.map((column) => `item.${column} DESC`).join(", ")} LIMIT @limit`,
    values,
  );
  const shown = rows.slice(0, limit);
  const last = shown.at(-1);
  return {
    objects: presentItems(service, shown, scope.viewerOf).map((item) => ({ type: "item", item })),
    ...(rows.length > limit && last && { last_key: `${last.is_pinned}_${last.create_date}_${last.item_id}` }),
  };
}

function columnsOf(order: string[]): string {
  return order.map((column) => `item.${column}`).join(", ");
}

export function classFeed(request: ApiRequest<Session>): JournalFeedPage {
  const viewer = classViewer(request);
  return {
    items: readPage(request, classScope(request, viewer), { withPins: true }),
    ...(viewer.relation === "manager" && {
      unapproved_item_count: countWaiting(request.db, viewer.classRow!.class_id),
    }),
  };
}

export function approvalQueue(request: ApiRequest<Session>): JournalFeedPage {
  const { db, parameters, service } = request;
  const scope = queueScope(request);
  const waiting = waitingEntries(db, scope);
  const [date, id = ""] = parameters.optionalText("start_key")?.split("_") ?? ["Infinity"];
  const limit = Math.min(Math.max(parameters.number("limit") ?? 10, 1), MOST_AT_ONCE);
  const rest = waiting.filter(
    ({ create_date, obj_id }) => create_date < Number(date) || (create_date === Number(date) && obj_id < id),
  );
  const shown = rest.slice(0, limit);
  const last = shown.at(-1);
  const objects: FeedEntry[] = presentQueue(service, shown, scope);
  return {
    items: {
      objects,
      ...(rest.length > limit && last && { last_key: `${last.create_date}_${last.obj_id}` }),
    },
    unapproved_item_info: waiting.map(({ obj_id, version }): ApprovalInfoEntry => ({ obj_id, version })),
    unapproved_item_count: countWaiting(db, parameters.text("class_id")),
  };
}

/** Whether anything has come since the newest post that the page holds. */
export const shouldRefresh =
  (scopeOf: (request: ApiRequest<Session>) => Scope) =>
  (request: ApiRequest<Session>): { should_refresh: boolean; button_title: string } => {
    const { condition, values } = scopeOf(request);
    const should_refresh = request.db.has(
      `SELECT 1 FROM item WHERE ${condition} AND item.create_date > @timestamp`,
      { ...values, timestamp: request.parameters.number("timestamp") ?? 0 },
    );
    return { should_refresh, button_title: "New posts. Press to see them." };
  };

export function familyFeed(request: ApiRequest<PersonSession>): JournalFeedPage {
  return { items: readPage(request, familyScope(request)) };
}

export function childClassFeed(request: ApiRequest<PersonSession>): JournalFeedPage {
  const { parameters } = request;
  return {
    items: readPage(request, familyScope(request, parameters.text("child_id"), parameters.text("class_id"))),
  };
}

export function schoolStudentFeed(request: ApiRequest<PersonSession>) {
  const { parameters, service } = request;
  const scope = schoolScope(request);
  return {
    items: readPage(request, scope),
    ...(parameters.flag("should_return_filter_data") && {
      filter_data: feedFilters(service, parameters.text("student_id"), scope),
    }),
  };
}

export function archivedItems(request: ApiRequest<PersonSession>) {
  const { parameters, service, session } = request;
  const scope = archivedScope(request);
  const { objects, last_key } = readPage(request, scope);
  return {
    objects: { objects },
    search_after_key: last_key,
    ...(parameters.flag("should_return_filter_data") && {
      filter_data: feedFilters(service, session.personId, scope),
    }),
  };
}

/** The classes and folders in which the student has work that the viewer sees; filters don't narrow them. */
export function feedFilters({ db }: Service, studentId: string, { viewerOf }: Scope): StudentFeedFilters {
  const classes = db
    .all<StudentFeedFilters["class_filters"][number]>(
      `SELECT DISTINCT class_id, class_name, class.create_date FROM item_person
       JOIN item USING (item_id) JOIN class USING (class_id)
       WHERE person_id = @studentId AND is_listed = 1 ORDER BY class.create_date DESC`,
      { studentId },
    )
    .filter(({ class_id }) => viewerOf({ class_id }));
  return {
    class_filters: classes,
    tag_filters: db.all(
      `SELECT DISTINCT tag_id, tag_name AS name, tag_color AS color FROM item_person
       JOIN item_tag USING (item_id) JOIN class_tag USING (tag_id)
       WHERE person_id = @studentId AND class_id IN (SELECT value FROM json_each(@classes))
       ORDER BY tag_name COLLATE NOCASE`,
      { studentId, classes: JSON.stringify(classes.map(({ class_id }) => class_id)) },
    ),
  };
}

export function skillsFeed(request: ApiRequest<PersonSession>): JournalFeedPage & { skill?: SkillRecord } {
  const { db, parameters, session } = request;
  allow(managesClass(db, session.personId, parameters.text("class_id")));
  const skill = db.get<SkillRow>("SELECT * FROM skill WHERE skill_id = @skillId", {
    skillId: parameters.text("skill_id"),
  });
  return {
    items: readPage(request, skillScope(request)),
    ...(parameters.flag("load_skill") && skill && { skill: presentSkill(skill) }),
  };
}
