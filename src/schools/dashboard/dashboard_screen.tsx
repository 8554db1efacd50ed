/*
 * Draws a school's dashboard from the state its controller holds. Choosing a tab calls openTab,
 * which changes the address; the controller then derives the new view from the route and this
 * screen draws again. TableView stands below every tab, while the overview and analytics tabs add
 * a component of their own above it. A journal dialog appears for as long as the controller's
 * download is set, which the row menus do.
 */
import { action } from "mobx";
import { observer } from "mobx-react-lite";
import { DownloadFileModal } from "../../console/download_file/download_file_modal";
import { TryAgain } from "../../console/elements/try_again";
import { defineScreen } from "../../console/screen";
import { FullScreenSpinner } from "../../design/core/full_screen_spinner";
import { IconButton } from "../../design/core/icon_button";
import { Tab, Tabs } from "../../design/core/tabs";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { saveFileFrom } from "../../core/utils/save_file";
import { BulkUpdateNotices } from "../bulk_update/bulk_update_notices";
import { tell } from "../../design/dialogs/ask";
import { AccountSettings } from "../../design/icons/account_settings";
import { openSchoolSettings } from "../settings/dialogs";
import styles from "./dashboard_screen.module.css";
import { placeFrame } from "./place_frame";
import { SchoolDashboard } from "./school_dashboard";
import { TableView } from "./table_view";
import { VIEWS } from "./views";

/**
 * The import sits inside a function, so the module is fetched only once lazyComponent calls it.
 */
const Overview = lazyComponent(() => import("../overview/overview"));
const Analytics = lazyComponent(() => import("../overview/analytics"));

const DashboardScreen = observer(function DashboardScreen({ controller }: { controller: SchoolDashboard }) {
  const { org, view, views, download, orgId, school } = controller;
  // There is nothing to show of a school without its record.
  if (!org.name) return school.error ? <TryAgain onClick={school.load} /> : <FullScreenSpinner />;
  // The key on TableView gives each view a fresh instance, so that no local state of one tab's
  // table is carried over to the next.
  return (
    <>
      <div className={styles.bar}>
        <Tabs value={view} onChange={(next) => controller.openTab(next)} aria-label={org.name}>
          {views.map((name) => (
            <Tab key={name} value={name} label={VIEWS[name].title} />
          ))}
        </Tabs>
        <IconButton
          aria-label="School Settings"
          testId=":org-settings-cog"
          onClick={() => {
            controller.track("clicked_edit_school_settings");
            openSchoolSettings({ orgId });
          }}
        >
          <AccountSettings />
        </IconButton>
      </div>
      <BulkUpdateNotices dashboard={controller} />
      {view === "overview" && <Overview dashboard={controller} />}
      {view === "analytics" && <Analytics dashboard={controller} />}
      <TableView key={view} dashboard={controller} />
      {download && (
        <DownloadFileModal
          title="Downloading Journal..."
          downloadUrl="/api/org/download_journal_zip"
          downloadUrlParams={{ ...download.params, org_id: orgId, classOrStudentName: download.name }}
          onFileReady={(url) => {
            // A missing url means that there was nothing to pack, not that the request failed.
            // Neither branch clears the download; onExit does that, inside an action because it
            // changes observable state.
            if (url) saveFileFrom(url);
            else void tell({ message: `There are no items to download yet for ${download.name}!` });
          }}
          onExit={action(() => (controller.download = undefined))}
        />
      )}
    </>
  );
});

export default defineScreen(SchoolDashboard, DashboardScreen, {
  frame: ({ org }) => placeFrame(org, "Dashboard"),
});
