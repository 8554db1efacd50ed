/*
 * Counts the posts, comments, likes and family visits of a school by day, and presents them as the
 * last week, as totals and as CSV tables. countDays gathers all four kinds, and the three exported
 * functions add up or list what it returns. The places in its result have no names, so the order
 * of NAMES is shared by all who read it. Each request gets its school from administeredSchool
 * before anything is counted.
 */
import type { SchoolStats, SchoolTotals, SchoolWeek } from "../../../src/core/records/school_overview";
import { inWords } from "../../../src/core/shared/in_words";
import type { ItemRow } from "../../access/posts";
import { orgInfo } from "../present_school";
import { inSlices } from "../../core/slices";
import { csvLine } from "../../files/csv";
import { DAY, daysOf, quarterOf } from "../../days";
import type { ApiRequest } from "../../http/api";
import { refused } from "../../http/errors";
import { presentItems } from "../../journal/presenters";
import { wholeSchoolScope } from "../../journal/scopes";
import type { PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { list } from "../../http/record_list";

const MOST_RECENT = 10;
/**
 * Twenty years of days. As both ends count, a table has at most 7321 of them.
 */
const MOST_DAYS = 20 * 366;

/** How much of each kind there is in a school. */
const KINDS = {
  posts_added: `SELECT ${quarterOf("item.create_date")} AS quarter, count(*) AS count
    FROM class JOIN item USING (class_id) WHERE org_id = @orgId AND is_listed = 1 AND is_pinned IN (0, 1)`,
  comments: `SELECT ${quarterOf("item_comment.create_date")} AS quarter, count(*) AS count
    FROM class JOIN item USING (class_id) JOIN item_comment USING (item_id) WHERE org_id = @orgId AND is_listed = 1`,
  likes: `SELECT ${quarterOf("like_date")} AS quarter, count(*) AS count
    FROM class JOIN item USING (class_id) JOIN item_like USING (item_id) WHERE org_id = @orgId AND is_listed = 1`,
};
/** These are stored by their days. */
const VISITS = `SELECT day, count(*) AS count FROM org_student JOIN family_visit ON child_id = person_id
  WHERE org_id = @orgId GROUP BY day`;
const NAMES = ["posts_added", "comments", "likes", "family_visits"] as const;

/**
 * From a day's number, counted from 1970, to a count. Days on which nothing happened may be
 * missing.
 */
type Counts = Map<number, number>;

/** Of each kind, in the order of the names. Others are answered in between. */
async function countDays(request: ApiRequest<PersonSession>, orgId: string): Promise<Counts[]> {
  const { db } = request;
  const days = daysOf(request);
  const counts: Counts[] = [];
  await inSlices(NAMES, (name) => {
    // Visits already carry their day, so they skip days.count, which makes days of the quarters in
    // the other kinds.
    if (name === "family_visits") {
      const visits = db.all<{ day: number; count: number }>(VISITS, { orgId });
      counts.push(new Map(visits.map(({ day, count }) => [day, count])));
    } else {
      const sql = `${KINDS[name]} GROUP BY quarter ORDER BY quarter`;
      counts.push(days.count(db.all<{ quarter: number; count: number }>(sql, { orgId })));
    }
  });
  return counts;
}

/**
 * Both bounds are included; without them everything is added up.
 */
function sum(days: Counts, first = 0, last = Infinity): number {
  let total = 0;
  for (const [day, count] of days) if (day >= first && day <= last) total += count;
  return total;
}

/** The last seven days, today included. */
export async function schoolWeek(request: ApiRequest<PersonSession>): Promise<SchoolWeek> {
  const { service, db, session } = request;
  const orgId = administeredSchool(request);
  // If today is day 20000, the sum starts at 19994 and takes in seven days.
  const weekAgo = daysOf(request).dayOf(service.now()) - 6;
  const [items, comments, likes, visits] = (await countDays(request, orgId)).map((days) =>
    sum(days, weekAgo),
  );
  const { condition, values, viewerOf } = wholeSchoolScope(db, session, orgId);
  const rows = db.all<ItemRow>(
    `SELECT item.* FROM item WHERE ${condition} ORDER BY item.create_date DESC LIMIT ${MOST_RECENT}`,
    values,
  );
  return {
    overview: {
      summary: {
        num_classes: db.count("SELECT count(*) FROM class WHERE org_id = @orgId AND archive_date IS NULL", {
          orgId,
        }),
      },
      week_data: {
        num_items: items!,
        num_comments: comments!,
        num_likes: likes!,
        num_parent_visits: visits!,
      },
      recent_items: list(presentItems(service, rows, viewerOf).map((item) => ({ item }))),
    },
    org_obj: orgInfo(request),
  };
}

export async function schoolTotals(request: ApiRequest<PersonSession>): Promise<SchoolTotals> {
  const orgId = administeredSchool(request);
  // The arrow matters: given sum itself, map would pass it the index and the array as bounds.
  const [items, comments, likes, visits] = (await countDays(request, orgId)).map((days) => sum(days));
  return {
    overview: {
      num_total_items: items!,
      num_total_comments: comments!,
      num_total_likes: likes!,
      num_total_parent_visits: visits!,
    },
    org_obj: orgInfo(request),
  };
}

export async function schoolStats(request: ApiRequest<PersonSession>): Promise<SchoolStats> {
  const orgId = administeredSchool(request);
  const [first, last] = [dayOf(request, "start_date"), dayOf(request, "end_date")];
  // Checked before counting, so a refused request costs none of those queries.
  if (last < first || last - first > MOST_DAYS) {
    throw refused("These days can't be shown.", "Please choose other dates.");
  }
  const counts = await countDays(request, orgId);
  // Each day gets a line, even one without posts: from the 1st to the 3rd, 3 - 1 + 1 makes three.
  const days = Array.from({ length: last - first + 1 }, (_, index) => first + index);
  // Takes places in NAMES. A day without an entry in the counts shows 0. The lines are joined
  // without a separator, since csvLine ends each one itself.
  const table = (columns: readonly number[]) =>
    [
      csvLine(["Date", ...columns.map((column) => inWords(NAMES[column]!))]),
      ...days.map((day) =>
        csvLine([
          new Date(day * DAY * 1000).toISOString().slice(0, 10),
          ...columns.map((column) => String(counts[column]!.get(day) ?? 0)),
        ]),
      ),
    ].join("");
  return {
    display_stats: Object.fromEntries(NAMES.map((name, column) => [name, table([column])])),
    all_stats: table([0, 1, 2, 3]),
  };
}

function dayOf({ parameters }: ApiRequest<PersonSession>, name: string): number {
  const text = parameters.text(name);
  // The pattern comes first because Date.parse accepts other forms as well. A plain date is read
  // as midnight in UTC, so the division below gives a whole number: "1970-01-03" gives 2.
  const time = /^\d{4}-\d{2}-\d{2}$/.test(text) ? Date.parse(text) : NaN;
  if (Number.isNaN(time)) throw refused("This date can't be read.");
  return time / 1000 / DAY;
}
