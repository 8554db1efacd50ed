/*
 * Draws a page of links to other dashboards above a short set of figures and their raw text. The
 * controller makes one request, and `Show` hands the reply to `Figures` when it is there. Class
 * counts pass through `ClassTile`, which fits their shape to a `Tile`; the other figures go to a
 * `Tile` directly.
 */
import { Show } from "../../console/elements/show";
import { defineScreen, ScreenController } from "../../console/screen";
import { get } from "../../core/api/request";
import type { ClassCounts, StatisticsSummary } from "../../core/records/staff";
import { Loaded } from "../../core/store/loaded";
import { Link } from "../../design/core/link";
import { staffFrame } from "../frame/staff_page";
import frameStyles from "../frame/staff_page.module.css";
import { amount, percentage } from "../frame/texts";
import { Tile, Tiles } from "./tiles";
import styles from "./tiles.module.css";

class Summary extends ScreenController {
  /**
   * The request names no day; the one shown on the page is the `end_date` of the reply.
   */
  readonly summary = new Loaded(() => get<StatisticsSummary>("/api/admin/dashboard/stats"));
}

/** The few figures that Kivora is measured by. */
function SummaryScreen({ controller }: { controller: Summary }) {
  // The links stand outside `Show`, so they work whether or not the figures have loaded.
  return (
    <section className={frameStyles.page}>
      <nav className={styles.links} aria-label="Dashboards">
        <Link href="#/admin/dashboard">Top classes dashboard</Link>
        <Link href="#/admin/schools_dashboard">Top schools dashboard</Link>
        <Link href="#/admin/blogs_dashboard">Top blogs dashboard</Link>
      </nav>
      <Show loaded={controller.summary}>{(summary) => <Figures {...summary} />}</Show>
    </section>
  );
}

function Figures({ stats, raw_stats }: StatisticsSummary) {
  // `stats` is the structured half that fills the tiles, while `raw_stats` is printed as it came,
  // in a `pre` that keeps its spacing. For the three new counts, `as const` makes each pair a
  // tuple; as plain arrays, title and figure would share one mixed type and could not be taken
  // apart as they are.
  const { info, summary_stats, new_obj_d7_stats } = stats;
  const share = summary_stats.percent_34w_parent_active;
  return (
    <>
      <div>Dashboard for: {info.end_date}</div>
      <Tiles>
        <ClassTile title="3-4W Active Classes" {...summary_stats.classes_34w_active.counts} />
        <ClassTile title="3-4W Parent Active Classes" {...summary_stats.classes_34w_parent_active.counts} />
        <Tile title="% 3-4W Parent Active" value={percentage(share.value)} wow={share.wow} />
        {(
          [
            ["7d New Teachers", new_obj_d7_stats.d7_new_teachers],
            ["7d New Parents", new_obj_d7_stats.d7_new_parents],
            ["7d New Items", new_obj_d7_stats.d7_new_items],
          ] as const
        ).map(([title, { value, wow }]) => (
          <Tile key={title} title={title} value={amount(value)} wow={wow} />
        ))}
      </Tiles>
      <div>Generated on: {info.date_run}</div>
      <h2>Raw Stats</h2>
      {/* eslint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- the arrow keys scroll it */}
      <pre className={styles.raw} tabIndex={0}>
        {raw_stats}
      </pre>
    </>
  );
}

/**
 * After `title`, `count` and `wow` are taken out, `growth` holds the remaining counts. They are
 * renamed one by one because `Tile` expects the `num_` names; spreading them as they are would
 * leave its growth without values.
 */
function ClassTile({ title, count, wow, ...growth }: ClassCounts & { title: string }) {
  return (
    <Tile
      title={title}
      value={amount(count)}
      wow={wow}
      growth={{
        num_became_active: growth.became_active,
        num_remained_active: growth.remained_active,
        num_churned: growth.churned,
      }}
    />
  );
}

export default defineScreen(Summary, SummaryScreen, {
  frame: { ...staffFrame(), spokenTitle: "Summary" },
});
