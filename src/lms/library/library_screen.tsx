/*
 * Draws the library as a bar of tabs above an iframe that holds the chosen tab's page. The
 * controller's goToTab sets the tab and raises visit, which is the iframe's key, so each call
 * mounts a new frame even for the same tab. Details lie over the frame instead of replacing it,
 * and closing them uncovers the page as it was. Until the controller has set a tab, bar and
 * content have nothing but the progress circle.
 */
import { observer } from "mobx-react-lite";
import { libraryFrame, safePagePath } from "../../activities";
import { defineScreen } from "../../console/screen";
import { withScreenTracking } from "../../core/tracking/tracking_context";
import { CircularProgress } from "../../design/core/circular_progress";
import { IconButton } from "../../design/core/icon_button";
import { joinClasses } from "../../design/core/join_classes";
import { Tab, Tabs } from "../../design/core/tabs";
import { Help } from "../../design/icons/help";
import { t } from "../../strings";
import "../../console/learning_platform/error_page";
import { lmsHelpLink } from "../../console/learning_platform/help_link";
import { LmsBar } from "../frame/lms_bar";
import { ActivityChoice } from "./activity_choice";
import styles from "./library.module.css";
import { LmsLibraryController, SCREEN } from "./library_controller";

/**
 * SCREEN names both the view tracked here and the events the controller sends, so the two stay
 * together in reports.
 */
export default defineScreen(
  LmsLibraryController,
  withScreenTracking(SCREEN)(
    observer(function LmsLibrary({ controller }: { controller: LmsLibraryController }) {
      // Pressing the current tab goes through its own onClick, which acts only where id ===
      // tab.id; a change to another tab comes through onChange. With visit at 3, pressing the
      // current tab makes it 4 and its page loads anew.
      const { tab, tabs, visit, details, work, isFrameLoading } = controller;
      // The frame can't be pressed or focused under the details or during work, though it stays
      // mounted. The progress circle follows another rule: a frame still loading shows it only
      // without details, while running work shows it either way.
      const isCovered = details !== undefined || work.isBusy;
      return (
        <div className={styles.screen}>
          <LmsBar>
            {tab && (
              <>
                <Tabs
                  value={tab.id}
                  onChange={controller.goToTab}
                  aria-label={t("ltiIntegration:activityLibrary.activityLibraryTabs")}
                  className={styles.tabs}
                >
                  {tabs.map(({ id, display_name }) => (
                    <Tab
                      key={id}
                      value={id}
                      label={display_name}
                      onClick={() => id === tab.id && controller.goToTab(id)}
                    />
                  ))}
                </Tabs>
                <IconButton
                  aria-label={t("ltiIntegration:activityLibrary.helpLinkLabel")}
                  color="inherit"
                  instrument="activityLibraryHelpButtonClicked"
                  href={lmsHelpLink("teacher")}
                  target="_blank"
                >
                  <Help />
                </IconButton>
              </>
            )}
          </LmsBar>
          <div className={styles.content}>
            {tab && (
              // It stays behind the details: unmounted, it would lose its place.
              <iframe
                key={visit}
                ref={libraryFrame.attach}
                title={t("ltiIntegration:activityLibrary.iframeTitle")}
                src={safePagePath(tab.page_path)}
                inert={isCovered}
                className={joinClasses(styles.frame, details && styles.covered)}
                onLoad={controller.frameLoaded}
              />
            )}
            {details && <ActivityChoice key={details.prompt_id} activity={details} controller={controller} />}
            {(work.isBusy || (isFrameLoading && !details)) && (
              <div className={styles.waiting}>
                <CircularProgress size={56} aria-label="Loading" />
              </div>
            )}
          </div>
        </div>
      );
    }),
  ),
  { frame: { fillsWindow: true } },
);
