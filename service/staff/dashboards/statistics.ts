/*
 * Computes figures on activity, new people, posts and satisfaction, each for a span of time and
 * compared with an earlier one. One group of queries yields ids, which are compared as sets to
 * tell who came, stayed or left; the other yields a single number. Both take the same two bounds,
 * so a measure can be repeated for an earlier moment just by moving its end. The queries run one
 * after another, with a pause before each. The daily figures can end on a chosen date, the summary
 * ends now.
 */
import type {
  ClassCounts,
  DailyStatistics,
  Growth,
  StatisticsSummary,
  WeeklyCount,
} from "../../../src/core/records/staff";
import { DAY } from "../../days";
import { letOthersIn } from "../../pauses";
import { refused } from "../../http/errors";
import type { Service } from "../../service";
import type { StaffRequest } from "../rights";

const WEEK = 7 * DAY;
const FOUR_WEEKS = 28 * DAY;

/**
 * The start is left out and the end included, so a post on the border of two adjoining spans is
 * counted in one of them only.
 */
const IS_POST = "is_listed = 1 AND item.create_date > @since AND item.create_date <= @until";
/**
 * Visits carry the number of a day and not a time, so the bounds are turned into days before they
 * are compared.
 */
const IS_VISIT = `day > @since / ${DAY} AND day <= @until / ${DAY}`;

/** Who was active between two moments. */
const ACTIVE = {
  classes: `SELECT DISTINCT class_id FROM item WHERE class_id IS NOT NULL AND ${IS_POST}`,
  classesWithFamilies: `SELECT DISTINCT class_id FROM item WHERE ${IS_POST} AND class_id IN (
    SELECT class_id FROM class_student JOIN connected_family ON child_id = person_id
    GROUP BY class_id HAVING count(DISTINCT parent_id) >= 3)`,
  visitedClasses: `SELECT DISTINCT class_id FROM item WHERE ${IS_POST} AND class_id IN (
    SELECT class_id FROM class_student JOIN family_visit ON child_id = person_id WHERE ${IS_VISIT})`,
  teachers: `SELECT DISTINCT author_id FROM item JOIN class_member
    ON class_member.class_id = item.class_id AND person_id = author_id AND role = 'teacher' WHERE ${IS_POST}`,
  parents: `SELECT DISTINCT parent_id FROM family_visit WHERE ${IS_VISIT}`,
};

/**
 * Names the table because the bounds apply to when the person was created, not to when a role or a
 * membership came about.
 */
const IS_NEW = "person.create_date > @since AND person.create_date <= @until";

/** What happened between two moments, or how content people were. */
const COUNTS = {
  // "CROSS" takes the posts first: they are fewer than all that students ever made.
  activeStudents: `SELECT count(DISTINCT person_id) FROM item CROSS JOIN item_person USING (item_id)
    WHERE ${IS_POST}`,
  newTeachers: `SELECT count(*) FROM person WHERE ${IS_NEW} AND person_id IN (
    SELECT person_id FROM person_role WHERE role = 'teacher'
    UNION SELECT person_id FROM class_member WHERE role = 'teacher')`,
  newParents: `SELECT count(*) FROM person WHERE ${IS_NEW} AND person_id IN (
    SELECT person_id FROM person_role WHERE role = 'parent' UNION SELECT parent_id FROM family)`,
  newItems: `SELECT count(*) FROM item WHERE ${IS_POST}`,
  teacherScore: scoreOf("teacher"),
  parentScore: scoreOf("parent"),
  adminScore: scoreOf("org_admin"),
};

/**
 * COUNTS calls this above its declaration, which works because function declarations are hoisted.
 * The role is written straight into the SQL, so pass a fixed word from the code.
 */
function scoreOf(role: string): string {
  return `SELECT avg(score) FROM survey WHERE survey_type = 'satisfaction' AND user_role = '${role}'
    AND response_date > @since AND response_date <= @until`;
}

/** 0.1 for ten per cent more. From nothing there is no growth to tell. */
const changeFrom = (before: number, now: number) => (before ? now / before - 1 : 0);

/**
 * Active always means within the four weeks that end at the given moment. The query itself is not
 * awaited, so the pause before it is where other work gets its turn.
 */
async function activeBefore({ db }: Service, who: keyof typeof ACTIVE, until: number): Promise<Set<string>> {
  await letOthersIn();
  return new Set(db.column(ACTIVE[who], { since: until - FOUR_WEEKS, until }));
}

/** Against those who were active some time earlier. */
async function growth(
  service: Service,
  who: keyof typeof ACTIVE,
  until: number,
  earlier: number,
): Promise<Growth> {
  // With 10 active now, 8 before and 6 in both, 4 became active, 6 remained and 2 churned. Both
  // spans are four weeks long and overlap when the shift is a day or a week, so most of the posts
  // behind them can be the same.
  const now = await activeBefore(service, who, until);
  const before = await activeBefore(service, who, until - earlier);
  const remained = [...now].filter((id) => before.has(id)).length;
  return {
    num_total: now.size,
    num_became_active: now.size - remained,
    num_remained_active: remained,
    num_churned: before.size - remained,
  };
}

/**
 * Runs the same measure at the end and a week earlier. The function it is given must depend on
 * nothing but its end, or the two values can't be compared.
 */
async function weekly(numberUntil: (until: number) => Promise<number>, until: number): Promise<WeeklyCount> {
  const value = await numberUntil(until);
  // A rise from 100 to 150 gives 0.5. If there was nothing a week earlier, the change is told as
  // 0.
  return { cur_val: value, wow: changeFrom(await numberUntil(until - WEEK), value) };
}

const activity = (service: Service, who: keyof typeof ACTIVE, until: number) =>
  weekly(async (end) => (await activeBefore(service, who, end)).size, until);

/**
 * The caller sets the length of the span, while the shift is a week in any case. Spans of a week
 * adjoin, spans of four weeks share three of them.
 */
const count = ({ db }: Service, what: keyof typeof COUNTS, until: number, length: number) =>
  weekly(async (end) => {
    await letOthersIn();
    return db.count(COUNTS[what], { since: end - length, until: end });
  }, until);

/**
 * Times are in seconds and JavaScript wants milliseconds. The date is that of UTC, whatever the
 * zone of the machine.
 */
const dateOf = (time: number) => new Date(time * 1000).toISOString().slice(0, 10);

/** A day counts whole. */
function endOfStatistics({ service, parameters }: StaffRequest): { date: string; until: number } {
  const date = parameters.optionalText("date");
  // Without a date the figures reach up to this moment and carry today's date.
  if (!date) return { date: dateOf(service.now()), until: service.now() };
  // The pattern comes first because Date.parse also accepts other ways of writing. A date in this
  // form is read as midnight UTC, and one like 2026-13-01 passes the pattern but yields NaN.
  const start = /^\d{4}-\d\d-\d\d$/.test(date) ? Date.parse(date) / 1000 : Number.NaN;
  if (Number.isNaN(start)) throw refused("This is no date.", "Please write it like 2026-09-30.");
  // A past day ends at the next midnight. Today would end in the future, so it is cut off at the
  // present, and so is a later date.
  return { date, until: Math.min(start + DAY, service.now()) };
}

export async function dailyStatistics(request: StaffRequest): Promise<DailyStatistics> {
  const { service } = request;
  const { date, until } = endOfStatistics(request);
  // The awaits in this literal run from top to bottom, one query at a time. The date says which
  // day the figures describe, date_run when they were counted.
  return {
    date,
    date_run: new Date(service.now() * 1000).toISOString(),
    dod_class_growth: {
      engaged_classes: await growth(service, "classes", until, DAY),
      engaged_classes_with_parents: await growth(service, "classesWithFamilies", until, DAY),
    },
    dod_people_growth: {
      active_teachers_28d: await growth(service, "teachers", until, DAY),
      active_parents_28d: await growth(service, "parents", until, DAY),
    },
    wow_counts: {
      num_engaged_classes: await activity(service, "classes", until),
      num_engaged_classes_with_parents: await activity(service, "classesWithFamilies", until),
      num_new_teachers_7d: await count(service, "newTeachers", until, WEEK),
      num_new_parents_7d: await count(service, "newParents", until, WEEK),
      num_new_items_7d: await count(service, "newItems", until, WEEK),
      active_teachers_28d: await activity(service, "teachers", until),
      active_parents_28d: await activity(service, "parents", until),
      num_active_students_28d: await count(service, "activeStudents", until, FOUR_WEEKS),
      teacher_satisfaction_score_28d: await count(service, "teacherScore", until, FOUR_WEEKS),
      parent_satisfaction_score_28d: await count(service, "parentScore", until, FOUR_WEEKS),
      admin_satisfaction_score_28d: await count(service, "adminScore", until, FOUR_WEEKS),
    },
  };
}

/**
 * Takes no date: the end is fixed once at the start, so all figures describe the same moment
 * however long the queries take.
 */
export async function statisticsSummary(request: StaffRequest): Promise<StatisticsSummary> {
  const { service } = request;
  const until = service.now();
  const countsOf = async (who: keyof typeof ACTIVE): Promise<ClassCounts> => {
    const { num_total, num_became_active, num_remained_active, num_churned } = await growth(
      service,
      who,
      until,
      WEEK,
    );
    // Those who remained and those who churned together are all who were active before, so no
    // further query is needed. With 6 remained, 2 churned and 10 now, the change is 10 / 8 - 1 =
    // 0.25.
    return {
      count: num_total,
      wow: changeFrom(num_remained_active + num_churned, num_total),
      became_active: num_became_active,
      remained_active: num_remained_active,
      churned: num_churned,
    };
  };
  // Visited classes are a part of the active ones, so the share lies between 0 and 1. Without
  // active classes it is 0 / 1, not NaN.
  const shareUntil = async (end: number) =>
    (await activeBefore(service, "visitedClasses", end)).size /
    ((await activeBefore(service, "classes", end)).size || 1);
  // Only renames the fields. For the share above, wow is still a relative change: from 0.25 to 0.5
  // is 1, not 0.25.
  const trend = ({ cur_val, wow }: WeeklyCount) => ({ value: cur_val, wow });
  const stats: StatisticsSummary["stats"] = {
    info: { end_date: dateOf(until), date_run: new Date(until * 1000).toISOString() },
    summary_stats: {
      classes_34w_active: { counts: await countsOf("classes") },
      classes_34w_parent_active: { counts: await countsOf("visitedClasses") },
      percent_34w_parent_active: trend(await weekly(shareUntil, until)),
    },
    new_obj_d7_stats: {
      d7_new_teachers: trend(await count(service, "newTeachers", until, WEEK)),
      d7_new_parents: trend(await count(service, "newParents", until, WEEK)),
      d7_new_items: trend(await count(service, "newItems", until, WEEK)),
    },
  };
  // The same figures twice, as an object and as indented text, so the two can't differ.
  return { stats, raw_stats: JSON.stringify(stats, null, 4) };
}
