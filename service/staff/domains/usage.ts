/*
 * Counts classes, people, posts, comments, visits and seconds of sound and film for one place, in
 * a single query. The kind of place decides which class subquery goes into the SQL text, while its
 * value is bound as a parameter. Members and listed posts are then found through those classes,
 * students through the members, and parents and visits through the students.
 */
import type { DomainStats } from "../../../src/core/records/domains";
import type { Database } from "../../database/database";

/** A school of the directory, or everybody whose mail address ends in the domain. */
export type Place = { domain: string } | { schoolRecordId: string };

/**
 * Leaves out the domain, since a place may also be a school record.
 */
export type Usage = Omit<DomainStats, "domain">;

/**
 * Ends in an open WHERE, so whatever uses it must add a condition.
 */
const TEACHERS = "SELECT class_id FROM class_teacher JOIN person USING (person_id) WHERE";

/** Domains are kept in small letters. */
export const IS_IN_DOMAIN = "lower(substr(email, instr(email, '@') + 1)) = @domain";

const IN_DOMAIN = `${TEACHERS} ${IS_IN_DOMAIN}`;
/** Teachers without a school account name their school themselves. */
const IN_SCHOOL = `SELECT class_id FROM class JOIN school_record USING (org_id)
    WHERE school_record_id = @schoolRecordId
  UNION ${TEACHERS} school_record_id = @schoolRecordId`;

/**
 * A class with two matching teachers comes up twice in the subquery. DISTINCT makes it one, as the
 * joins would otherwise count its posts and members double.
 */
export function usageOf(db: Database, place: Place): Usage {
  // The outer SELECT has no FROM, so there is one row even for a place without classes. There
  // total() gives 0 where sum() would give NULL.
  return db.get<Usage>(
    `WITH place AS (SELECT DISTINCT class_id FROM (${"domain" in place ? IN_DOMAIN : IN_SCHOOL})),
       member AS (SELECT person_id, role FROM present_member JOIN place USING (class_id)),
       student AS (SELECT DISTINCT person_id FROM member WHERE role = 'student'),
       post AS (SELECT item_id, audio_duration, video_duration FROM item JOIN place USING (class_id)
         WHERE is_listed = 1),
       page AS (SELECT audio_caption_duration, item_page.video_duration FROM item_page JOIN post USING (item_id))
     SELECT (SELECT count(*) FROM place) AS num_classes,
       (SELECT count(DISTINCT person_id) FROM member WHERE role = 'teacher') AS num_teachers,
       (SELECT count(*) FROM student) AS total_students,
       (SELECT count(DISTINCT parent_id) FROM connected_family JOIN student ON child_id = person_id)
         AS num_parents,
       (SELECT count(*) FROM post) AS total_items,
       (SELECT count(*) FROM item_comment JOIN post USING (item_id) WHERE is_approved = 1) AS num_comments,
       (SELECT count(*) FROM family_visit JOIN student ON child_id = person_id) AS num_parent_visits,
       (SELECT total(audio_duration) FROM post) + (SELECT total(audio_caption_duration) FROM page)
         AS total_audio_sec,
       (SELECT total(video_duration) FROM post) + (SELECT total(video_duration) FROM page) AS total_video_sec`,
    place,
  )!;
}
