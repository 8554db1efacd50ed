import { observer } from "mobx-react-lite";
import { useLayoutEffect, type ReactNode } from "react";
import { joinClasses } from "../../design/core/palette";
import { features } from "../features";
import { SideMenu } from "../navigation/side_menu";
import { router } from "../router/console_router";
import { appConfig, clearLtiError } from "../start/app_config";
import { showFamilyHeader, skipNav } from "../start/frame_state";
import { AccountSwitchingModal } from "./account_switching_modal";
import styles from "./console_frame.module.css";
import { FamilyBar } from "./family_nav";
import { NavBar } from "./nav_bar";
import { PageAlerts } from "./page_alerts";

/** What stands around every screen of the console. Screens change it only through `appConfig`. */
export const ConsoleFrame = observer(function ConsoleFrame({ children }: { children: ReactNode }) {
  const { ltiError, showHeader, skipNavLocator, whiteBackground } = appConfig;
  const visit = router.screen?.visit;
  useLayoutEffect(() => {
    window.scrollTo(0, 0);
  }, [visit]);
  return (
    <>
      {skipNavLocator && (
        <button type="button" className={styles.skipNav} onClick={skipNav}>
          Skip to main content
        </button>
      )}
      <SideMenu />
      {ltiError ? (
        <features.LtiErrorPage
          error={ltiError}
          onSignIn={clearLtiError}
          onRetry={ltiError.canRetry ? loadAgain : undefined}
        />
      ) : (
        // Some screens restyle the whole page, which they find by these ids.
        <div
          id="qv-page"
          className={joinClasses(
            styles.page,
            whiteBackground && styles.white,
            hasRoomForClassNav() && styles.withClassNav,
          )}
        >
          {showHeader && <NavBar />}
          <main id="kv-app-page-content" className={styles.content}>
            <PageAlerts />
            {children}
          </main>
          {showFamilyHeader() && <FamilyBar />}
        </div>
      )}
      <AccountSwitchingModal />
    </>
  );
});

function loadAgain(): void {
  clearLtiError();
  router.location.reload();
}

function hasRoomForClassNav(): boolean {
  return appConfig.useShortHeader && appConfig.showClassNav;
}
