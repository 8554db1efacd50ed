/*
 * Pages through survey answers, with average scores above the table for the satisfaction survey.
 * The table's filters hold which survey and which group is chosen: `filterName` and `type` read
 * them back in a checked form, the loader turns them into request parameters, and `choose` writes
 * them. Each reply feeds three places: its rows go to the table, its count and rate to `answers`,
 * its statistics to `scores`. The screen observes all of these, so a new choice redraws it without
 * further wiring.
 */
import { observableRef, runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { ADMIN_TABLE_PAGE_SIZE } from "../../console/constants/school_tables";
import type { Column } from "../../console/elements/data_table";
import { PagedTable } from "../../console/elements/paged_table";
import { defineScreen } from "../../console/screen";
import { TableScreen } from "../../console/table_screen";
import { get } from "../../core/api/request";
import type { SurveyAnswer, SurveyPage, SurveyScores, SurveyType } from "../../core/records/staff";
import { Select } from "../../design/core/select";
import { PersonLink } from "../frame/person_link";
import { StaffPage, staffFrame } from "../frame/staff_page";
import { pageParams, StaffTable } from "../frame/staff_table";
import { dateOf, percentage } from "../frame/texts";
import { filterTitle, SURVEY_FILTERS } from "./survey_filters";
import { Tile, Tiles } from "./tiles";

/**
 * Serves twice: as the query the table starts from, and as the order that `choose` goes back to.
 */
const USUAL = {
  page: 1,
  count: ADMIN_TABLE_PAGE_SIZE,
  sortField: "response_date",
  sortDirection: "desc",
};
/**
 * The separator with nothing on either side. Splitting it gives two empty strings, which means
 * neither a wave nor a role is asked for.
 */
const EVERYBODY = "++";
const TYPES: { value: SurveyType; label: string }[] = [
  { value: "satisfaction", label: "User Satisfaction" },
  { value: "nps", label: "NPS" },
];
/**
 * The second entry picks the number and is also the React key of its tile, so it must not occur
 * twice.
 */
const SCORES: [title: string, score: keyof SurveyScores][] = [
  ["28d Initial T", "teacher_satisfaction_score_28d_initial"],
  ["28d Initial P", "parent_satisfaction_score_28d_initial"],
  ["28d Initial A", "org_admin_satisfaction_score_28d_initial"],
  ["28d Rolling T", "teacher_satisfaction_score_28d_rolling"],
  ["28d Rolling P", "parent_satisfaction_score_28d_rolling"],
  ["28d Rolling A", "org_admin_satisfaction_score_28d_rolling"],
];

class Surveys extends TableScreen {
  /**
   * Kept from one load to the next. MobX watches only the reference, so a new object has to be
   * assigned; changing a field inside would redraw nothing.
   */
  @observableRef accessor scores: SurveyScores | undefined;
  @observableRef accessor answers: Pick<SurveyPage, "survey_count" | "response_rate"> | undefined;

  readonly table = new PagedTable<SurveyAnswer>(
    USUAL,
    async (query) => {
      // A value such as "initial++teacher" would give the wave "initial" and the role "teacher".
      // The defaults cover a value without a separator. Further down, a wave becomes "true" or
      // "false", while an empty one stays an empty string; an empty role is left out.
      const [wave = "", role = ""] = this.filterName.split("++");
      const reply = await get<SurveyPage>("/api/admin/survey_dashboard", {
        ...pageParams(query),
        survey_type: this.type,
        load_stats: this.scores ? undefined : "1",
        initial_tag_filter: wave && String(wave === "initial"),
        role_filter: role || undefined,
      });
      // After the await the code runs outside any action. Both fields change in one, so that
      // observers see them together. Statistics are requested only until some have arrived, hence
      // a reply without them must not wipe out the earlier ones.
      runInAction(() => {
        this.answers = reply;
        this.scores = reply.satisfaction_survey_stats ?? this.scores;
      });
      // Nobody has answered more often than a page has rows.
      return { rows: reply.surveys, total: query.searchTerm ? query.count : reply.survey_count };
    },
    ["filterName", "surveyType"],
  );

  get filterName(): string {
    // Filters are plain strings, so one that isn't among the offered choices counts as everybody.
    // That way the Select and the request agree on the value.
    const { filterName = EVERYBODY } = this.table.filters;
    return SURVEY_FILTERS.includes(filterName) ? filterName : EVERYBODY;
  }

  get type(): SurveyType {
    // Whatever isn't "nps", a missing filter included, means the satisfaction survey.
    return this.table.filters.surveyType === "nps" ? "nps" : "satisfaction";
  }

  /** Another choice begins in the usual order. */
  choose = (choice: { filterName?: string; surveyType?: SurveyType }): void => {
    const { sortField, sortDirection } = USUAL;
    // Both current values are written out, and the choice is spread last to win. Choosing NPS
    // while everybody is shown gives filterName "++", surveyType "nps", and the order by
    // response_date, desc.
    const { filterName, type: surveyType } = this;
    this.table.filter({ filterName, surveyType, sortField, sortDirection, ...choice });
  };
}

const COLUMNS: Column<SurveyAnswer>[] = [
  { title: "Role", draw: ({ user_role }) => user_role },
  { title: "Score", sortField: "score", align: "right", draw: ({ score }) => score },
  { title: "Comment", draw: ({ comment }) => <span dir="auto">{comment}</span> },
  { title: "# Days", align: "right", draw: ({ tags }) => tags[0] },
  {
    title: "Response Date",
    sortField: "response_date",
    draw: ({ response_date }) => dateOf(response_date),
  },
  {
    title: "User Id",
    draw: ({ user_id }) => <PersonLink id={user_id} />,
  },
];

const SurveysScreen = observer(function SurveysScreen({ controller }: { controller: Surveys }) {
  // Reading the getters here, during the render, is what makes the observer follow the filters.
  // `choose` is an arrow function and keeps its `this` when taken out.
  const { table, scores, answers, filterName, type, choose } = controller;
  return (
    <StaffPage>
      {type === "satisfaction" && scores && (
        <Tiles>
          {SCORES.map(([title, score]) => (
            <Tile key={score} title={title} value={scores[score].toFixed(1)} />
          ))}
        </Tiles>
      )}
      <StaffTable
        table={table}
        columns={COLUMNS}
        idOf={({ survey_id }) => survey_id}
        searches="User id"
        onClear={() => table.search("")}
      >
        <Select
          aria-label="Filter"
          value={filterName}
          options={SURVEY_FILTERS.map((value) => ({ value, label: filterTitle(value) }))}
          onChange={(name) => choose({ filterName: name })}
        />
        <Select
          aria-label="Survey"
          value={type}
          options={TYPES}
          onChange={(surveyType) => choose({ surveyType })}
        />
        {answers && answers.survey_count > 0 && (
          <span>
            Responses: {answers.survey_count} ({percentage(answers.response_rate)} response rate)
          </span>
        )}
      </StaffTable>
    </StaffPage>
  );
});

export default defineScreen(Surveys, SurveysScreen, { frame: staffFrame("Survey Dashboard") });
