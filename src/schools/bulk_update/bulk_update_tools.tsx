/*
 * Draws the controls above one table and hands their presses to the dashboard and its BulkUpdates.
 * The view decides everything: TOOLS gives the event and the file's name, VIEW_MODEL_TYPES the
 * model type that the bulk button and the download pass on. Presses on those two and on the skills
 * import are tracked first, then start work that isn't awaited here, as BulkUpdates tells of
 * refusals itself.
 */
import { observer } from "mobx-react-lite";
import { VIEW_MODEL_TYPES } from "../../console/constants/school_tables";
import { flagStore } from "../../core/flags/flag_store";
import { Button } from "../../design/core/button";
import { Download } from "../../design/icons/download";
import { Hide } from "../../design/icons/hide";
import { Show } from "../../design/icons/show";
import { MoreOptionsMenu } from "../../design/inputs/more_options_menu";
import type { SchoolDashboard } from "../dashboard/school_dashboard";
import { VIEWS, type TableView } from "../dashboard/views";

/** For each table: the event of its button, and what its file is called. */
const TOOLS: Record<TableView, { event: string; file: string }> = {
  classList: { event: "clicked_add_edit_classes_in_bulk", file: "Class Rosters" },
  teachers: { event: "clicked_add_or_edit_teachers_in_bulk", file: "Teacher Accounts" },
  studentList: { event: "clicked_add_or_edit_students_in_bulk", file: "Student Accounts" },
  families: { event: "clicked_add_or_edit_families_in_bulk", file: "Family Accounts" },
  skills: { event: "clicked_add_or_edit_skills_in_bulk", file: "Skills" },
};

/** Above a table of a school: changes many of its rows at once, or downloads them all. */
export const BulkUpdateTools = observer(function BulkUpdateTools({
  dashboard,
  view,
  canArchive,
}: {
  dashboard: SchoolDashboard;
  view: TableView;
  canArchive: boolean;
}) {
  const { bulkUpdates, table } = dashboard;
  // Counts as not shown while there is no table yet.
  const showsArchived = table?.query.showArchived ?? false;
  const { event, file } = TOOLS[view];
  const type = VIEW_MODEL_TYPES[view];
  // The same two flags decide whether Banner may appear, so button and banner are switched
  // together. The older skills import below doesn't depend on them.
  const isOn = flagStore.isOn(
    view === "skills" ? "use-generic-csv-skills-import" : "allow-incremental-csv-rostering",
  );
  return (
    <>
      {view === "skills" && (
        <Button
          variant="outlined"
          color="primary"
          onClick={() => {
            dashboard.track("clicked_import_school_skills");
            void bulkUpdates.openSkillsImport();
          }}
        >
          Import School Skills
        </Button>
      )}
      {isOn && (
        <Button
          variant="outlined"
          color="primary"
          onClick={() => {
            dashboard.track(event);
            // Without a second argument, open resumes a ready preview only if it was mailed;
            // otherwise it starts afresh with this type.
            void bulkUpdates.open(type);
          }}
        >
          {bulkUpdates.buttonText(type)}
        </Button>
      )}
      {Boolean(table?.shown?.rows.length) && (
        <MoreOptionsMenu
          actions={[
            ...(canArchive
              ? [
                  {
                    title: `${showsArchived ? "Hide" : "Show"} Archived ${VIEWS[view].title}`,
                    icon: showsArchived ? <Hide size={20} /> : <Show size={20} />,
                    onClick: () => dashboard.showArchived(!showsArchived),
                  },
                ]
              : []),
            {
              title: `Download CSV of ${file}`,
              icon: <Download size={20} />,
              onClick() {
                // Built from the view's title, so rewording a title in VIEWS also renames this
                // event.
                dashboard.track(`clicked_download_csv_of_${VIEWS[view].title.toLowerCase()}`);
                // Only sets bulkUpdates.download, after a refresh and a check for a running
                // import; BulkUpdateNotices then draws the dialog that fetches the file.
                void bulkUpdates.downloadCsv(type);
              },
            },
          ]}
        />
      )}
    </>
  );
});
