import { inSlices } from "../../core/slices";
import type { Database, Values } from "../../database/database";
import { isFor, type NewsKind, type NewsRow, type Reader } from "../../notifications/news";

/** Everybody with a role hears the same of a thing that happened: that is a notification. */
export interface NotificationKey {
  news_id: number;
  role: Reader["role"];
}

/** With what each kind is about. */
export const KINDS: Record<NewsKind, "JOURNAL" | "PEOPLE"> = {
  post: "JOURNAL",
  comment: "JOURNAL",
  like: "JOURNAL",
  note: "JOURNAL",
  teacher: "PEOPLE",
  family: "PEOPLE",
  connection: "PEOPLE",
};

/** All news, once for each person who hears of it, whether or not they may still see it. */
const HEARD = `SELECT * FROM (
    SELECT news.*, 'teacher' AS role, class_teacher.person_id AS reader_id
      FROM news JOIN class_teacher USING (class_id) WHERE ${isFor("teacher")}
    UNION ALL SELECT news.*, 'student', item_person.person_id
      FROM news JOIN item_person USING (item_id) WHERE ${isFor("student")}
    UNION ALL SELECT news.*, 'parent', parent_id
      FROM news JOIN item_person USING (item_id) JOIN connected_family
       ON connected_family.child_id = item_person.person_id
      WHERE ${isFor("parent")}
    UNION ALL SELECT news.*, 'parent', person_id FROM news WHERE ${isFor("self")}) AS heard
  WHERE (person_id IS NOT reader_id OR ${isFor("self")})
    AND NOT EXISTS (SELECT 1 FROM news_taken_back AS taken
      WHERE taken.news_id = heard.news_id AND taken.role = heard.role)`;

/** A part of the news that takes a moment to go through. */
export interface SomeNews {
  /** SQL about a row of the news with its `role` and `reader_id`. */
  condition: string;
  values: Values;
}

interface HeardRow extends NotificationKey {
  news_date: number;
  /** Of its part. */
  total: number;
}

/** The newest of several parts, none of which holds what another one does. Others are answered in between. */
export async function listHeard(
  db: Database,
  parts: SomeNews[],
  { start = 0, count }: { start?: number; count: number },
): Promise<{ found: NotificationKey[]; total: number }> {
  const newest: HeardRow[] = [];
  let total = 0;
  await inSlices(parts, ({ condition, values }) => {
    const rows = db.all<HeardRow>(
      `SELECT *, count(*) OVER () AS total
       FROM (SELECT DISTINCT news_id, role, news_date FROM (${HEARD}) WHERE ${condition})
       ORDER BY news_date DESC, news_id DESC, role LIMIT @most`,
      { ...values, most: start + count },
    );
    total += rows[0]?.total ?? 0;
    for (const row of rows) newest.push(row);
  });
  newest.sort(
    (one, other) =>
      other.news_date - one.news_date || other.news_id - one.news_id || (one.role < other.role ? -1 : 1),
  );
  // Some may have gone meanwhile.
  return { found: newest.slice(start, start + count).filter((key) => newsRow(db, key)), total };
}

const AT_ONCE = 5000;

/** All news, some at a time. */
export function allNews(db: Database): SomeNews[] {
  const parts = Math.ceil(db.count("SELECT max(news_id) FROM news") / AT_ONCE);
  return Array.from({ length: parts }, (_, index) => ({
    condition: "news_id > @before AND news_id <= @last",
    values: { before: index * AT_ONCE, last: (index + 1) * AT_ONCE },
  }));
}

export function readersOf(db: Database, { news_id, role }: NotificationKey): string[] {
  return db.column(
    `SELECT DISTINCT reader_id FROM (${HEARD}) WHERE news_id = @news_id AND role = @role ORDER BY reader_id`,
    { news_id, role },
  );
}

export function newsRow(db: Database, { news_id }: Pick<NotificationKey, "news_id">): NewsRow | undefined {
  return db.get<NewsRow>(
    "SELECT news.*, item_comment.text FROM news LEFT JOIN item_comment USING (comment_id) WHERE news_id = @news_id",
    { news_id },
  );
}

interface KindCounts {
  kind: NewsKind;
  total: number;
  lastDay: number;
  lastWeek: number;
}

export async function countKinds(db: Database, now: number): Promise<KindCounts[]> {
  const day = 24 * 3600;
  const kinds = (Object.keys(KINDS) as NewsKind[]).map((kind) => ({
    kind,
    total: 0,
    lastDay: 0,
    lastWeek: 0,
  }));
  await inSlices(allNews(db), ({ condition, values }) => {
    const rows = db.all<KindCounts>(
      `SELECT kind, count(*) AS total, total(news_date > @day) AS lastDay, total(news_date > @week) AS lastWeek
       FROM (SELECT DISTINCT news_id, role, kind, news_date FROM (${HEARD}) WHERE ${condition}) GROUP BY kind`,
      { ...values, day: now - day, week: now - 7 * day },
    );
    for (const { kind, total, lastDay, lastWeek } of rows) {
      const counts = kinds.find((one) => one.kind === kind)!;
      counts.total += total;
      counts.lastDay += lastDay;
      counts.lastWeek += lastWeek;
    }
  });
  return kinds;
}
