/*
 * Lays out the top of the progress dashboard: the date selector, the two buttons that switch the
 * grid, and the tools for filters and export. State is shared through the controller's progress,
 * where the selector calls setRange and the view buttons call setKind; the observers then redraw
 * with the new values. The selector and the export button get the same range and bounds, so both
 * offer the same days. On narrow screens the filters sit in a drawer that is opened from here.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { Badge } from "../../design/core/badge";
import { Button } from "../../design/core/button";
import { CloseButton } from "../../design/core/close_button";
import { Drawer } from "../../design/core/drawer";
import { IconButton } from "../../design/core/icon_button";
import { Filter } from "../../design/icons/filter";
import { useMediaQuery } from "../../design/theme/use_media_query";
import { t } from "../../strings";
import type { ProgressDashboardController } from "../dashboard/dashboard_controller";
import type { GridKind } from "../data/address";
import { formatDateRangeLabel } from "../data/date_range_label";
import { FilterPanel } from "../filters/filter_panel";
import { CsvExportButton } from "./csv_export_button";
import styles from "./dashboard_header.module.css";
import { DateRangeSelector } from "./date_range_selector";
import { boundsFor } from "./ranges";

type Props = { controller: ProgressDashboardController };

/** Which days, and which of the two grids. */
export const DashboardHeader = observer(function DashboardHeader({ controller }: Props) {
  const { progress, classInfo, classId } = controller;
  // Without a kind, the export and the event name fall back to activities; CsvExportButton needs a
  // real kind, as its lookup in EXPORTS would otherwise fail.
  const { range, kind = "activities" } = progress;
  const isPhone = useMediaQuery("(width < 600px)");
  // Both hold below 600px. At 800px only isSmall does: the filter drawer and the small export
  // button appear, but the view buttons keep their long texts. At 500px those are short too, and
  // the range is written out above, because the selector shrinks to an icon there.
  const isSmall = useMediaQuery("(width < 992px)");
  // boundsFor takes seconds and multiplies them by 1000. A class without a date counts as created
  // in 1970, which in practice leaves the past open.
  const bounds = boundsFor(classInfo.create_date ?? 0);
  return (
    <div className={styles.header}>
      {isPhone && <div className={styles.range}>{formatDateRangeLabel(range)}</div>}
      <DateRangeSelector
        range={range}
        bounds={bounds}
        instrument={kind === "skills" ? "selectSkillDateRange" : "selectActivityDateRange"}
        onChange={(next) => progress.setRange(next)}
      />
      <div className={styles.controls}>
        <div className={styles.views}>
          <ViewButton controller={controller} kind="activities" isShort={isPhone} />
          <ViewButton controller={controller} kind="skills" isShort={isPhone} />
        </div>
        <div className={styles.tools}>
          {isSmall && <FilterDrawer controller={controller} />}
          {!isMobileWebviewApp() && (
            <CsvExportButton classId={classId} kind={kind} range={range} bounds={bounds} isSmall={isSmall} />
          )}
        </div>
      </div>
    </div>
  );
});

const VIEWS = {
  activities: {
    event: "goToActivityView",
    testId: ":select-activity-view",
    text: "progressDashboard:activityViewButton",
    short: "progressDashboard:activityViewButtonShort",
  },
  skills: {
    event: "goToSkillView",
    testId: ":select-skill-view",
    text: "progressDashboard:skillViewButton",
    short: "progressDashboard:skillViewButtonShort",
  },
} as const;

const ViewButton = observer(function ViewButton({
  controller: { progress },
  kind,
  isShort,
}: Props & { kind: GridKind; isShort: boolean }) {
  const { event, testId, text, short } = VIEWS[kind];
  // Shown by the variant for the eye and by aria-pressed for screen readers, so both must come
  // from the same value.
  const isCurrent = progress.kind === kind;
  return (
    <Button
      variant={isCurrent ? "contained" : "outlined"}
      color="primary"
      aria-pressed={isCurrent}
      instrument={event}
      testId={testId}
      onClick={() => progress.setKind(kind)}
    >
      {t(isShort ? short : text)}
    </Button>
  );
});

/** Where there is no room for the panel of the class. */
const FilterDrawer = observer(function FilterDrawer({ controller }: Props) {
  // Only the drawer's visibility lives here. FilterPanel writes each choice into progress at once,
  // so closing neither applies nor undoes anything, and the badge keeps showing filterCount while
  // the drawer is shut.
  const [isOpen, setOpen] = useState(false);
  const close = () => setOpen(false);
  return (
    <>
      <IconButton
        aria-label={t("progressDashboard:openFilters")}
        testId=":open-filter-drawer"
        instrument="openFilterDrawer"
        onClick={() => setOpen(true)}
      >
        <Badge badgeContent={controller.progress.filterCount} max={9} color="primary">
          <Filter />
        </Badge>
      </IconButton>
      <Drawer open={isOpen} anchor="top" onClose={close} aria-label={t("progressDashboard:openFilters")}>
        <div className={styles.close}>
          <CloseButton onClick={close} />
        </div>
        <FilterPanel controller={controller} />
      </Drawer>
    </>
  );
});
