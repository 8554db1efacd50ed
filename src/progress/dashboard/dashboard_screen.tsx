/*
 * Puts the dashboard together from the side panel with its filters, the header and one of two
 * grids, all fed by the same controller. What appears depends on three things in turn: access,
 * without which the screen is blank; the class record, whose name tells that it is there; and the
 * kind of grid, without which filters and grid are left out. The controller's start sets the
 * access, and the observers then draw the rest.
 */
import { observer } from "mobx-react-lite";
import { classFrame, ClassNavPanel } from "../../classes";
import { classDataManager } from "../../console/data/class_data_manager";
import { AfterFrame } from "../../console/elements/after_frame";
import { NotificationBar } from "../../console/elements/notification_bar";
import { WaitForRecord } from "../../console/elements/wait_for_record";
import { NavPanelFooter } from "../../console/navigation/nav_panel_footer";
import { defineScreen } from "../../console/screen";
import { withScreenTracking } from "../../core/tracking/tracking_context";
import { Add } from "../../design/icons/add";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { LtiFeedBanner } from "../../console/learning_platform/feed_banner";
import { ActivitiesGrid } from "../activity_grid/activities_grid";
import { DashboardHeader } from "../dates/dashboard_header";
import { FilterPanel } from "../filters/filter_panel";
import { SkillsGrid } from "../skills/skills_grid";
import { ProgressDashboardController } from "./dashboard_controller";
import styles from "./dashboard_screen.module.css";

type Props = { controller: ProgressDashboardController };

/**
 * Wrapped once at module level; wrapping during a render would make a new component each time, and
 * the filters would lose their state.
 */
const SideFilters = withScreenTracking("progressDashboardFilters")(FilterPanel);

const Dashboard = withScreenTracking("progressDashboard")(
  observer(function Dashboard({ controller }: Props) {
    // Any kind but "skills" gets the activities. The two are different components, so a change of
    // kind mounts a fresh grid.
    const Grid = controller.progress.kind === "skills" ? SkillsGrid : ActivitiesGrid;
    return (
      <>
        <DashboardHeader controller={controller} />
        <Grid controller={controller} />
      </>
    );
  }),
);

export default defineScreen(
  ProgressDashboardController,
  observer(function ProgressDashboard({ controller }) {
    // Until the class has a name, its record is fetched in place of the grid, while the side panel
    // is already there.
    const { classInfo, hasAccess, progress, addedSkill } = controller;
    if (!hasAccess) return null;
    return (
      <>
        <ClassNavPanel selectedFeedType="skills">
          <ScreenreaderHeader text="Progress Filters" />
          {progress.kind && <SideFilters controller={controller} />}
          <ScreenreaderHeader text="Add Skills" />
          <NavPanelFooter
            footerButtons={[
              {
                text: "Skills",
                ariaLabel: "Add Skills",
                icon: Add,
                testId: ":add-skills",
                // The new skill ends up in addedSkill, which brings up the notification above the
                // grid.
                onClickFn: () => void controller.addSkill(),
              },
            ]}
          />
        </ClassNavPanel>
        <section id="main-content" tabIndex={-1} aria-label="Progress Dashboard" className={styles.column}>
          <ScreenreaderHeader text="Progress Dashboard" />
          <LtiFeedBanner type="ltiClassActivitiesBanner" connectedLmsNames={classInfo.connected_lms_names} />
          {addedSkill && (
            <NotificationBar color="action" buttonText="Tag Now" onClick={controller.goToJournal}>
              Skill added: {addedSkill.name || addedSkill.display_name}
            </NotificationBar>
          )}
          {classInfo.name ? (
            <AfterFrame>{progress.kind && <Dashboard controller={controller} />}</AfterFrame>
          ) : (
            <WaitForRecord bring={() => classDataManager.bring(controller.classId)} />
          )}
        </section>
      </>
    );
  }),
  {
    // Follows the same access flag as the screen, so a class that may not be opened gets no frame
    // either. The content selector has to match the id of the section above.
    frame: ({ classInfo, hasAccess }) =>
      hasAccess
        ? classFrame(classInfo, "progress", {
            hasPlus: true,
            spokenTitle: "Progress",
            content: "#main-content",
          })
        : {},
  },
);
