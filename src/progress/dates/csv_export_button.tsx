/*
 * Draws the button that exports a class's progress and, once days are chosen, the dialog that
 * downloads the file. A click opens the date range dialog, and its result lands in the chosen
 * state. As long as chosen is set, DownloadFileModal is mounted with the address and parameters
 * for the current kind of grid. Leaving the modal clears chosen, so the next export starts with
 * the dates again.
 */
import { useState } from "react";
import { DownloadFileModal } from "../../console/download_file/download_file_modal";
import { safeHref } from "../../core/utils/safe_href";
import { saveFileFrom } from "../../core/utils/save_file";
import { Button } from "../../design/core/button";
import { IconButton } from "../../design/core/icon_button";
import { Download } from "../../design/icons/download";
import { dayjs, t } from "../../strings";
import type { GridKind } from "../data/address";
import { rangeParams, type DateRange } from "../data/date_range";
import { openDateRange } from "./open_date_range";

interface CsvExportButtonProps {
  classId: string;
  kind: GridKind;
  /** Offered first. */
  range: DateRange;
  bounds: DateRange;
  isSmall: boolean;
}

/**
 * Keyed by GridKind, so one lookup keeps address, event and title in step.
 */
const EXPORTS = {
  activities: {
    address: "/api/prompt/progress_activity_export",
    event: "openActivityCSVExport",
    title: "progressDashboard:exportActivityReportTitle",
  },
  skills: {
    address: "/api/skills/progress_skills_export",
    event: "openSkillCSVExport",
    title: "progressDashboard:exportSkillsReportTitle",
  },
} as const;

/** All that a class has done in some days as a table, whatever the filters show. */
export function CsvExportButton({ classId, kind, range, bounds, isSmall }: CsvExportButtonProps) {
  const [chosen, setChosen] = useState<DateRange>();
  const { address, event, title } = EXPORTS[kind];
  const text = t("progressDashboard:exportReportButton");
  const button = {
    testId: ":export-report",
    instrument: event,
    // A result of undefined leaves chosen unset, and no modal appears.
    onClick: () => void openDateRange({ range, bounds, doneText: text }).result.then(setChosen),
  };
  // The offset sent along is taken on the first chosen day, not today, so a range that starts in
  // winter carries the winter offset even when exported in summer.
  return (
    <>
      {isSmall ? (
        <IconButton {...button} aria-label={text}>
          <Download />
        </IconButton>
      ) : (
        <Button {...button} variant="outlined" startIcon={<Download size={20} />}>
          {text}
        </Button>
      )}
      {chosen && (
        <DownloadFileModal
          title={t(title)}
          downloadUrl={address}
          downloadUrlParams={{
            class_id: classId,
            ...rangeParams(chosen),
            utc_offset_minutes: dayjs(chosen.start).utcOffset(),
          }}
          onFileReady={(file) => {
            // Without a file, or when safeHref gives nothing back, nothing is saved.
            const href = file && safeHref(file);
            if (href) saveFileFrom(href);
          }}
          onExit={() => setChosen(undefined)}
        />
      )}
    </>
  );
}
