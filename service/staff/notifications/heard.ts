import type { Database } from "../../database/database";
import type { NewsKind, NewsRow, Reader } from "../../notifications/news";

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

const IS_FOR_ALL = "kind IN ('post', 'comment', 'like')";

/** All news, once for each person who hears of it, whether or not they may still see it. */
const HEARD = `SELECT * FROM (
    SELECT news.*, 'teacher' AS role, class_teacher.person_id AS reader_id
      FROM news JOIN class_teacher USING (class_id)
    UNION ALL SELECT news.*, 'student', item_person.person_id
      FROM news JOIN item_person USING (item_id) WHERE ${IS_FOR_ALL}
    UNION ALL SELECT news.*, 'parent', parent_id
      FROM news JOIN item_person USING (item_id) JOIN connected_family
       ON connected_family.child_id = item_person.person_id
      WHERE ${IS_FOR_ALL}
    UNION ALL SELECT news.*, 'parent', person_id FROM news WHERE kind = 'connection') AS heard
  WHERE (person_id IS NOT reader_id OR kind = 'connection')
    AND NOT EXISTS (SELECT 1 FROM news_taken_back AS taken
      WHERE taken.news_id = heard.news_id AND taken.role = heard.role)`;

interface Page {
  /** SQL about a row of the news with its `role` and `reader_id`. */
  condition: string;
  values: Record<string, string>;
  start?: number;
  count: number;
}

/** The newest first. */
export function listHeard(db: Database, { condition, values, start = 0, count }: Page): NotificationKey[] {
  return db.all<NotificationKey>(
    `SELECT DISTINCT news_id, role, news_date FROM (${HEARD}) WHERE ${condition}
     ORDER BY news_date DESC, news_id DESC, role LIMIT @count OFFSET @start`,
    { ...values, start, count },
  );
}

export function countHeard(db: Database, { condition, values }: Pick<Page, "condition" | "values">): number {
  return db.count(
    `SELECT count(*) FROM (SELECT DISTINCT news_id, role FROM (${HEARD}) WHERE ${condition})`,
    values,
  );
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

export function countKinds(db: Database, now: number): KindCounts[] {
  const day = 24 * 3600;
  const rows = db.all<KindCounts>(
    `SELECT kind, count(*) AS total, total(news_date > @day) AS lastDay, total(news_date > @week) AS lastWeek
     FROM (SELECT DISTINCT news_id, role, kind, news_date FROM (${HEARD})) GROUP BY kind`,
    { day: now - day, week: now - 7 * day },
  );
  return (Object.keys(KINDS) as NewsKind[]).map(
    (kind) => rows.find((row) => row.kind === kind) ?? { kind, total: 0, lastDay: 0, lastWeek: 0 },
  );
}
