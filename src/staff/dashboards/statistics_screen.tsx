/*
 * Draws a page of four look-up boxes above a board of figures for one date. Each box passes the
 * typed text to `openLookUp` with its own kind of search and has nothing to do with the figures.
 * Those come from a single request, made with the date in the route, and `Figures` lays the reply
 * out as tiles.
 */
import { Show } from "../../console/elements/show";
import { defineScreen, ScreenController } from "../../console/screen";
import { get } from "../../core/api/request";
import type { DailyStatistics, WeeklyCountName } from "../../core/records/staff";
import { Loaded } from "../../core/store/loaded";
import { LookUp, openLookUp } from "../frame/look_up";
import { StaffPage, staffFrame } from "../frame/staff_page";
import { amount, percentage } from "../frame/texts";
import { Tile, Tiles } from "./tiles";
import styles from "./tiles.module.css";

class Statistics extends ScreenController {
  /**
   * The route is read inside the function, so a load takes the date that the route holds at that
   * moment.
   */
  readonly statistics = new Loaded(() =>
    get<DailyStatistics>("/api/admin/dashboard/stats2", { date: this.route.params.date }),
  );
}

/** Where the staff's day begins: a look-up for whatever somebody has told them, and how schools fare. */
function StatisticsScreen({ controller }: { controller: Statistics }) {
  // The boxes stand outside `Show`, so staff can look somebody up while the figures are still
  // loading or if they fail to load. The component isn't an observer: it passes the `Loaded` on
  // and reads none of its state.
  return (
    <StaffPage>
      <div className={styles.lookUps}>
        <LookUp
          placeholder="email or userid"
          button="Look Up User"
          onLookUp={(typed) => openLookUp("user", typed)}
        />
        <LookUp
          placeholder="name or phone"
          button="Look Up User"
          onLookUp={(typed) => openLookUp("user_name", typed)}
        />
        <LookUp
          placeholder="variation_id"
          button="Look Up Users"
          onLookUp={(typed) => openLookUp("variation_id", typed)}
        />
        <LookUp
          placeholder="domain"
          button="Look Up Domain"
          onLookUp={(typed) => openLookUp("domain", typed)}
        />
      </div>
      <Show loaded={controller.statistics}>{(statistics) => <Figures {...statistics} />}</Show>
    </StaffPage>
  );
}

/**
 * Pairs of a tile's title and its key in `wow_counts`. The type of the key lets the compiler catch
 * a misspelt one.
 */
const NEW: [title: string, name: WeeklyCountName][] = [
  ["7d New T", "num_new_teachers_7d"],
  ["7d New P", "num_new_parents_7d"],
  ["7d New Items", "num_new_items_7d"],
];
/**
 * Kept apart from `NEW` because these are scores and not counts: they are drawn with one decimal,
 * so 4.27 reads "4.3".
 */
const CONTENT: [title: string, name: WeeklyCountName][] = [
  ["28d T Sat", "teacher_satisfaction_score_28d"],
  ["28d P Sat", "parent_satisfaction_score_28d"],
  ["28d A Sat", "admin_satisfaction_score_28d"],
];

function Figures({ date, date_run, dod_class_growth, dod_people_growth, wow_counts }: DailyStatistics) {
  // Totals and growth come from the two `dod` groups, while the `wow` of the same tile comes from
  // `wow_counts`. A tile thus joins two parts of the reply, and both must speak of the same group
  // of people or classes.
  const { engaged_classes: engaged, engaged_classes_with_parents: withParents } = dod_class_growth;
  const { active_teachers_28d: teachers, active_parents_28d: parents } = dod_people_growth;
  // Students are read from `wow_counts` alone, so their tile has no growth and their number is
  // `cur_val` where the others have `num_total`. The tile for all users adds the three up: 300
  // students, 120 parents and 50 teachers give 470. The share of classes with parents is a
  // fraction, so 30 of 120 goes to `percentage` as 0.25.
  const students = wow_counts.num_active_students_28d;
  return (
    <>
      <div>Dashboard for: {date}</div>
      <Tiles>
        <Tile
          title="Engaged C"
          value={amount(engaged.num_total)}
          wow={wow_counts.num_engaged_classes.wow}
          growth={engaged}
        />
        <Tile
          title="Engaged C w/ 3+ P"
          value={amount(withParents.num_total)}
          wow={wow_counts.num_engaged_classes_with_parents.wow}
          growth={withParents}
        />
        <Tile title="% Engaged C w/ 3+ P" value={percentage(withParents.num_total / engaged.num_total)} />
        {NEW.map(([title, name]) => (
          <Tile
            key={name}
            title={title}
            value={amount(wow_counts[name].cur_val)}
            wow={wow_counts[name].wow}
          />
        ))}
        <Tile
          title="28d Active T"
          value={amount(teachers.num_total)}
          wow={wow_counts.active_teachers_28d.wow}
          growth={teachers}
        />
        <Tile
          title="28d Active P"
          value={amount(parents.num_total)}
          wow={wow_counts.active_parents_28d.wow}
          growth={parents}
        />
        <Tile title="28d Active S" value={amount(students.cur_val)} wow={students.wow} />
        <Tile
          title="28d Active Users"
          value={amount(students.cur_val + parents.num_total + teachers.num_total)}
        />
        {CONTENT.map(([title, name]) => (
          <Tile
            key={name}
            title={title}
            value={wow_counts[name].cur_val.toFixed(1)}
            wow={wow_counts[name].wow}
          />
        ))}
      </Tiles>
      <div>Generated on: {date_run}</div>
    </>
  );
}

/**
 * The frame has no title of its own here, so `spokenTitle` supplies one. It follows the spread so
 * that it wins over a value from `staffFrame`.
 */
export default defineScreen(Statistics, StatisticsScreen, {
  frame: { ...staffFrame(), spokenTitle: "Stats" },
});
