import { SEES } from "../access/posts";
import type { Database } from "../database/database";
import type { Tables } from "../database/tables";
import { pageByKey } from "../database/page_by_key";

/** Somebody with news of a class or, for families, of their children in all classes. */
export interface Reader {
  role: "teacher" | "student" | "parent";
  personId: string;
  /** Empty for families. */
  classId: string;
}

export type NewsKind = "post" | "comment" | "like" | "note" | "teacher" | "family" | "connection";

export type NewsRow = Tables["news"] & { kind: NewsKind; text: string | null };

/**
 * Who hears of what: the teachers of the class, students of their own posts, families of those of their children, and "self"
 * is the family member to whom it happened.
 */
const HEARD_BY: Record<NewsKind, readonly (Reader["role"] | "self")[]> = {
  post: ["teacher", "student", "parent"],
  comment: ["teacher", "student", "parent"],
  like: ["teacher", "student", "parent"],
  note: ["teacher"],
  teacher: ["teacher"],
  family: ["teacher"],
  connection: ["self"],
};

/** SQL about a row of the news. People's lists and staff's ask it alike. */
export function isFor(hearer: Reader["role"] | "self"): string {
  const kinds = Object.entries(HEARD_BY).filter(([, hearers]) => hearers.includes(hearer));
  return `kind IN (${kinds.map(([kind]) => `'${kind}'`).join(", ")})`;
}

const IS_COMMENT_SHOWN = "(news.comment_id IS NULL OR item_comment.is_approved = 1)";

/** What of all that happens concerns them, as far as they may see it now. */
const CONCERNS: Record<Reader["role"], string> = {
  teacher: `news.class_id = @classId AND ${isFor("teacher")} AND (news.item_id IS NULL OR item.is_listed = 1)
    AND ${IS_COMMENT_SHOWN}`,

  student: `news.class_id = @classId AND ${isFor("student")} AND item.is_listed = 1 AND item.is_private = 0
    AND ${IS_COMMENT_SHOWN}
    AND EXISTS (SELECT 1 FROM item_person WHERE item_person.item_id = news.item_id AND person_id = @personId)`,

  parent: `news.news_id IN (
      SELECT news_id FROM connected_family JOIN item_person AS tagged
       ON tagged.person_id = connected_family.child_id JOIN news USING (item_id)
      WHERE parent_id = @personId AND ${isFor("parent")}
      UNION SELECT news_id FROM news WHERE person_id = @personId AND ${isFor("self")})
    AND (${isFor("self")} OR (${SEES.family} AND ${IS_COMMENT_SHOWN}))`,
};

/** Nobody needs to hear of what they did themselves, but that they were let in. */
const selectNews = ({ role }: Reader) => `FROM news
  LEFT JOIN item ON item.item_id = news.item_id
  LEFT JOIN item_comment ON item_comment.comment_id = news.comment_id
  WHERE ${CONCERNS[role]} AND (news.person_id IS NOT @personId OR ${isFor("self")})
    AND NOT EXISTS (SELECT 1 FROM news_taken_back AS taken WHERE taken.news_id = news.news_id AND taken.role = @role)`;

const valuesOf = ({ role, personId, classId }: Reader) =>
  role === "parent" ? { role, personId, viewerId: personId } : { role, personId, classId };

const PAGE_LENGTH = 25;

/** A page of them, the newest first. */
export function listNews(
  db: Database,
  reader: Reader,
  startKey?: string,
): { rows: NewsRow[]; nextKey?: string } {
  return pageByKey(db, {
    select: `SELECT news.*, item_comment.text ${selectNews(reader)}`,
    values: valuesOf(reader),
    order: ["news_date", "news_id"],
    limit: PAGE_LENGTH,
    startKey,
  });
}

/** Who has heard of it may have lost the right to see it since. */
export function stillSees(db: Database, reader: Reader, newsId: number): boolean {
  return db.has(`SELECT 1 ${selectNews(reader)} AND news.news_id = @newsId`, { ...valuesOf(reader), newsId });
}

/** Since they last looked, or since they belong to it. */
export function countUnreadNews(db: Database, reader: Reader): number {
  const { role, personId, classId } = reader;
  const joined =
    role === "parent"
      ? "SELECT min(create_date) FROM family WHERE parent_id = @personId"
      : "SELECT join_date FROM class_member WHERE person_id = @personId AND class_id = @classId";
  const since = db.count(
    `SELECT coalesce(
       (SELECT read_date FROM news_read WHERE person_id = @personId AND class_id = @classId), (${joined}))`,
    { personId, classId },
  );
  return db.count(`SELECT count(*) ${selectNews(reader)} AND news_date > @since`, {
    ...valuesOf(reader),
    since,
  });
}

export function markNewsRead(db: Database, { personId, classId }: Reader, date: number): void {
  db.put("news_read", { person_id: personId, class_id: classId, read_date: date });
}
