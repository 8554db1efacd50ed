/*
 * Lists survey answers for staff, with the share of people who answered and, on request, average
 * scores. The rows found by the filters are paged for display, while the number of answers and the
 * response rate come from all of them. The average scores are queried separately and ignore the
 * filters.
 */
import type { SurveyAnswer, SurveyPage, SurveyScores } from "../../../src/core/records/staff";
import type { Service } from "../../service";
import { pageOf } from "../../schools/tables/table_page";
import type { StaffRequest } from "../rights";

const FOUR_WEEKS = 28 * 24 * 3600;
const ROLES = ["teacher", "parent", "org_admin"] as const;

/** Everybody with one of these roles is asked now and then. */
const ASKED: Record<(typeof ROLES)[number], string> = {
  teacher: `SELECT person_id FROM person_role WHERE role = 'teacher'
    UNION SELECT person_id FROM class_teacher`,
  parent: "SELECT person_id FROM person_role WHERE role = 'parent' UNION SELECT parent_id FROM family",
  org_admin: "SELECT person_id FROM person_role WHERE role = 'org_admin'",
};

/**
 * A row as stored. The page gets person_id as user_id and the days as the only tag, so neither
 * field exists here yet.
 */
interface SurveyRow extends Omit<SurveyAnswer, "tags" | "user_id"> {
  person_id: string;
  days: number;
}

/** The answers of the last four weeks; of one person all there are. */
export function surveyTable(request: StaffRequest): SurveyPage {
  const { service, db, parameters } = request;
  // Must be the whole id of a person. When it is given, the query drops the limit of four weeks.
  const userId = parameters.optionalText("search_term")?.trim();
  // An unknown role counts as none, and the query then takes every role.
  const role = ROLES.find((each) => each === parameters.optionalText("role_filter"));
  const rows = db.all<SurveyRow>(
    `SELECT * FROM survey WHERE survey_type = @type AND (@role IS NULL OR user_role = @role)
       AND (@isInitial IS NULL OR is_initial = @isInitial)
       AND iif(@userId IS NULL, response_date > @since, person_id = @userId)
     ORDER BY response_date, survey_id`,
    {
      role,
      userId,
      since: service.now() - FOUR_WEEKS,
      type: parameters.optionalText("survey_type") ?? "satisfaction",
      isInitial: parameters.optionalFlag("initial_tag_filter"),
    },
  );
  const page = pageOf(request, rows, {
    score: ({ score }) => score,
    response_date: ({ response_date }) => response_date,
  });
  // UNION drops duplicates, so somebody who is both teacher and parent is asked once.
  const asked = (role ? [role] : ROLES).map((each) => ASKED[each]).join(" UNION ");
  const askedCount = db.count(`SELECT count(*) FROM (${asked})`);
  // Counts people and not answers: 30 answers from 25 people, with 100 asked, give a rate of 0.25.
  const answered = new Set(rows.map(({ person_id }) => person_id)).size;
  return {
    surveys: page.map(({ person_id, days, ...row }) => ({
      survey_id: row.survey_id,
      user_id: person_id,
      user_role: row.user_role,
      score: row.score,
      comment: row.comment,
      tags: [String(days)],
      response_date: row.response_date,
    })),
    survey_count: rows.length,
    response_rate: askedCount ? answered / askedCount : 0,
    ...(parameters.flag("load_stats") && { satisfaction_survey_stats: scores(service) }),
  };
}

/**
 * Makes one average for each pair of role and wave, under keys such as
 * teacher_satisfaction_score_28d_initial.
 */
function scores({ db, now }: Service): SurveyScores {
  const entries = ROLES.flatMap((role) =>
    (["initial", "rolling"] as const).map((wave) => [
      `${role}_satisfaction_score_28d_${wave}`,
      db.count(
        `SELECT avg(score) FROM survey WHERE survey_type = 'satisfaction' AND user_role = @role
           AND is_initial = @isInitial AND response_date > @since`,
        { role, isInitial: wave === "initial", since: now() - FOUR_WEEKS },
      ),
    ]),
  );
  // The keys are put together at run time, so the compiler can't check them. A change to the roles
  // or waves has to be made in SurveyScores as well.
  return Object.fromEntries(entries) as SurveyScores;
}
