/*
 * Answers requests for the journal's feeds. A scope supplies the SQL condition, its values and the
 * viewer of each post; readPage turns that into one page of presented posts, and the feeds differ
 * mainly in the scope they pass and in what they add to the page. The approval queue is cut into
 * pages in memory instead, because its answer also lists everything that waits. The checks for
 * news wrap the same conditions in a query that only asks whether something newer exists.
 */
import type {
  ApprovalInfoEntry,
  FeedEntry,
  JournalFeedPage,
  StudentFeedFilters,
} from "../../src/core/records/item";
import type { SkillRecord } from "../../src/core/records/skill";
import type { ItemRow } from "../access/posts";
import type { Values } from "../database/database";
import { pageByKey } from "../database/page_by_key";
import type { ApiRequest } from "../http/api";
import type { Parameters } from "../http/parameters";
import type { PersonSession, Session } from "../rights";
import type { Service } from "../service";
import { countWaiting, presentQueue, selectWaiting, waitingEntries } from "./approval";
import { noteVisit } from "./family_visits";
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
import { skillOfClass } from "./skills";

const MOST_AT_ONCE = 100;

type Items = JournalFeedPage["items"];

/** A page of posts, the newest first. */
export function readPage(
  { service, db, parameters }: Pick<ApiRequest, "service" | "db" | "parameters">,
  scope: Scope,
  { withPins = false, isOnBlog }: { withPins?: boolean; isOnBlog?: boolean } = {},
): Items {
  // The id comes last in the order so that posts with the same create_date keep a fixed sequence
  // and a page can end between them. With pins, is_pinned outranks the date.
  const { rows, nextKey } = pageByKey<ItemRow>(db, {
    select: `SELECT item.* FROM item WHERE ${scope.condition}`,
    values: scope.values,
    order: withPins ? ["is_pinned", "create_date", "item_id"] : ["create_date", "item_id"],
    limit: pageLength(parameters),
    startKey: parameters.optionalText("start_key"),
  });
  return {
    objects: presentItems(service, rows, scope.viewerOf, { isOnBlog }).map((item) => ({
      type: "item",
      item,
    })),
    last_key: nextKey,
  };
}

function pageLength(parameters: Parameters): number {
  return parameters.amount("limit", 10, MOST_AT_ONCE);
}

/**
 * The viewer is worked out once and handed to the scope. Only managers get the count; for others
 * the field is absent, not zero.
 */
export function classFeed(request: ApiRequest<Session>): JournalFeedPage {
  const viewer = classViewer(request);
  return {
    items: readPage(request, classScope(request, viewer), { withPins: true }),
    ...(viewer.relation === "manager" && {
      unapproved_item_count: countWaiting(request.db, viewer.classRow!.class_id),
    }),
  };
}

/**
 * The page is cut by position, so waitingEntries has to give the newest first and, within one
 * date, the highest obj_id first.
 */
export function approvalQueue(request: ApiRequest<Session>): JournalFeedPage {
  const { db, parameters, service } = request;
  const scope = queueScope(request);
  const waiting = waitingEntries(db, scope);
  // The key is the date and id of the last entry shown. After "500_b" come entries dated below
  // 500, and those of 500 with an id below "b". Without a key the date is Infinity, which lets
  // every finite date through. An id must not contain an underscore, as only the part before it
  // would be read.
  const [date, id = ""] = parameters.optionalText("start_key")?.split("_") ?? ["Infinity"];
  const limit = pageLength(parameters);
  const rest = waiting.filter(
    ({ create_date, obj_id }) => create_date < Number(date) || (create_date === Number(date) && obj_id < id),
  );
  const shown = rest.slice(0, limit);
  const last = shown.at(-1);
  const objects: FeedEntry[] = presentQueue(service, shown, scope);
  // A key is given only if something is left: with a limit of 10, ten remaining entries give none,
  // eleven give the key of the tenth.
  return {
    items: {
      objects,
      ...(rest.length > limit && last && { last_key: `${last.create_date}_${last.obj_id}` }),
    },
    unapproved_item_info: waiting.map(({ obj_id, version, for_blog }): ApprovalInfoEntry => ({
      obj_id,
      version,
      is_for_blog: Boolean(for_blog),
    })),
    unapproved_item_count: countWaiting(db, parameters.text("class_id")),
  };
}

interface News {
  should_refresh: boolean;
  button_title: string;
}

/** Whether anything has come since the newest post that the page holds. */
export function newsOfClass(request: ApiRequest<Session>): News {
  const scope = classScope(request);
  return newsIn(request, `SELECT create_date FROM item WHERE ${scope.condition}`, scope.values);
}

export function newsOfQueue(request: ApiRequest<Session>): News {
  const scope = queueScope(request);
  return newsIn(request, selectWaiting(scope), scope.values);
}

/**
 * Takes any select that yields create_date. A post of exactly the given time is not news; without
 * a timestamp, any date above 0 is. The values must not use the name timestamp themselves, as it
 * is overwritten here.
 */
function newsIn({ db, parameters }: ApiRequest<Session>, entries: string, values: Values): News {
  const should_refresh = db.has(`SELECT 1 FROM (${entries}) WHERE create_date > @timestamp`, {
    ...values,
    timestamp: parameters.number("timestamp") ?? 0,
  });
  return { should_refresh, button_title: "New posts. Press to see them." };
}

/**
 * Without a child's id, the visit is noted for all children connected to this person.
 */
export function familyFeed(request: ApiRequest<PersonSession>): JournalFeedPage {
  noteVisit(request.service, request.session.personId);
  return { items: readPage(request, familyScope(request)) };
}

export function childClassFeed(request: ApiRequest<PersonSession>): JournalFeedPage {
  const { service, parameters, session } = request;
  const childId = parameters.text("child_id");
  // Read before the visit is noted, so a request that fails here counts as no visit.
  const items = readPage(request, familyScope(request, childId, parameters.text("class_id")));
  noteVisit(service, session.personId, childId);
  return { items };
}

export function schoolStudentFeed(request: ApiRequest<PersonSession>) {
  const { parameters, service } = request;
  const scope = schoolScope(request);
  return {
    items: readPage(request, scope),
    ...(parameters.flag("should_return_filter_data") && {
      filter_data: feedFilters(service, scope),
    }),
  };
}

export function archivedItems(request: ApiRequest<PersonSession>) {
  const { parameters, service } = request;
  const scope = archivedScope(request);
  // The same page in another shape: the key goes out as search_after_key, but readPage takes it
  // back as start_key.
  const { objects, last_key } = readPage(request, scope);
  return {
    objects: { objects },
    search_after_key: last_key,
    ...(parameters.flag("should_return_filter_data") && {
      filter_data: feedFilters(service, scope),
    }),
  };
}

/** The classes and folders in which the feed has posts, whatever it is narrowed to now. */
export function feedFilters({ db }: Service, { whole }: Scope): StudentFeedFilters {
  // Uses the condition from before narrowing, so choosing one class doesn't remove the others from
  // the choice. The scope passed in must therefore have whole set.
  const { condition, values } = whole!;
  return {
    class_filters: db.all(
      `SELECT class_id, class_name, create_date FROM class
       WHERE class_id IN (SELECT item.class_id FROM item WHERE ${condition}) ORDER BY create_date DESC`,
      values,
    ),
    tag_filters: db.all(
      `SELECT tag_id, tag_name AS name, tag_color AS color FROM class_tag
       WHERE tag_id IN (SELECT tag_id FROM item_tag JOIN item USING (item_id) WHERE ${condition})
       ORDER BY folded(tag_name)`,
      values,
    ),
  };
}

export function skillsFeed(request: ApiRequest<PersonSession>): JournalFeedPage & { skill?: SkillRecord } {
  const { db, parameters, session } = request;
  const { classRow } = classViewer(request);
  const items = readPage(request, skillScope(request));
  // Looked up only on request, and left out of the answer if nothing is found.
  const skill =
    parameters.flag("load_skill") &&
    skillOfClass(db, session.personId, classRow!, parameters.text("skill_id"));
  return { items, ...(skill && { skill }) };
}
