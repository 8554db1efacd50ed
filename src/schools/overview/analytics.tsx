/*
 * Shows a school's all-time totals and, below them, charts for a chosen range of days. The totals
 * load by themselves, while the range, its figures and the rules for choosing days live in one
 * `SchoolChart`. The date fields pass their changes to it, and the view redraws from its state.
 * Each entry in the loaded figures becomes a line chart, and the figures can also be saved as a
 * CSV.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { useLoaded } from "../../core/store/use_loaded";
import { inWords } from "../../core/shared/in_words";
import { Show } from "../../console/elements/show";
import { get } from "../../core/api/request";
import type { SchoolTotals } from "../../core/records/school_overview";
import { saveFile } from "../../core/utils/save_file";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { Download } from "../../design/icons/download";
import { KeyboardDatePicker } from "../../design/inputs/date_pickers";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { EmptyState } from "../../console/elements/empty_state";
import { HelpLink } from "../dashboard/help_link";
import type { SchoolDashboard } from "../dashboard/school_dashboard";
import { Figures } from "./figures";
import { LineChart } from "./line_chart";
import styles from "./overview.module.css";
import { SchoolChart } from "./school_chart";

/** How much a school has done, altogether and day by day. */
export default observer(function Analytics({ dashboard }: { dashboard: SchoolDashboard }) {
  const { orgId, org } = dashboard;
  const totals = useLoaded(() => get<SchoolTotals>("/api/org/all_time_stats", { org_id: orgId }));
  // Held in state so that the chosen days and the loaded figures outlast a re-render.
  const [chart] = useState(() => new SchoolChart(dashboard));
  // The chart's figures wait to be asked for. `void` keeps the promise from being returned, since
  // React expects an effect to return a cleanup function or nothing.
  useEffect(() => void chart.stats.ensure(), [chart]);
  // `range` holds the start at 0 and the end at 1, the same places that the two date fields hand
  // to `choose`.
  const { range, first, last } = chart;
  // Charts hang on `stats`, and the empty state on an error without `stats`, so the two never show
  // together.
  const { value: stats, error, isLoading } = chart.stats;
  return (
    <div className={styles.overview}>
      <h2>All Time for {org.name}</h2>
      <Show loaded={totals}>
        {({ overview }) => (
          <Figures
            figures={[
              [overview.num_total_items, "Post Added", "Posts Added"],
              [overview.num_total_comments, "Comment Made on Student Work", "Comments Made on Student Work"],
              [overview.num_total_likes, "Like of Student Work", "Likes of Student Work"],
              [overview.num_total_parent_visits, "Visit by Family Members", "Visits by Family Members"],
            ]}
          />
        )}
      </Show>
      <div className={styles.dates}>
        {(["Start Date:", "End Date:"] as const).map((label, place) => (
          <KeyboardDatePicker
            key={label}
            label={label}
            minDate={first.toDate()}
            maxDate={last.toDate()}
            value={range[place]?.toDate()}
            onChange={(date) => chart.choose(place, date)}
          />
        ))}
        {stats && !isLoading && (
          <Button
            variant="outlined"
            startIcon={<Download size={20} />}
            onClick={() => {
              // These are the days the figures were fetched for, not those now in the fields,
              // which may have changed since. March 2024 gives
              // `Kivora_Stats_2024-03-01_2024-03-31.csv`.
              const { days, all_stats } = stats;
              dashboard.track("clicked_download_stats", days);
              saveFile(`Kivora_Stats_${days.startDate}_${days.endDate}.csv`, all_stats);
            }}
          >
            Download Stats
          </Button>
        )}
      </div>
      {isLoading && <CircularProgress aria-label="Loading Data..." />}
      {!stats && error && (
        <EmptyState picture={IMAGE_PATHS.EMPTY_STATES.progress}>
          <p>
            Data about Kivora Use and Family Engagement will appear here. Use the analytics tab to view Kivora
            usage and family engagement over time.{" "}
            <HelpLink to="analyticsHelpLink">Watch the video!</HelpLink>
          </p>
        </EmptyState>
      )}
      {stats &&
        Object.entries(stats.display_stats).map(([name, csv]) => (
          <LineChart key={name} title={inWords(name)} csv={csv} />
        ))}
    </div>
  );
});
