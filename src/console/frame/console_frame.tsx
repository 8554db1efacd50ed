import { observer } from "mobx-react-lite";
import { useLayoutEffect, type ReactNode } from "react";
import { CircularProgress } from "../../design/core/circular_progress";
import { joinClasses } from "../../design/core/join_classes";
import { t } from "../../strings";
import { LtiErrorPage } from "../learning_platform/in_other_screens";
import { SideMenu } from "../navigation/side_menu";
import { router } from "../router/console_router";
import { clearLtiError, getLtiError } from "../alerts/lti_error";
import { isClassPanelHidden, setClassPanelPlace } from "./class_panel";
import { AccountSwitchingModal } from "./account_switching_modal";
import styles from "./console_frame.module.css";
import { FamilyBar, hasFamilyTabs } from "./family_nav";
import { NavBar } from "./nav_bar";
import { focusOn, useNewScreenFocus } from "./new_screen_focus";
import { PageAlerts } from "./page_alerts";
import { getScreenName } from "./window_title";

/** What stands around every screen of the console. Each says in its `defineScreen` what that looks like. */
export const ConsoleFrame = observer(function ConsoleFrame({ children }: { children: ReactNode }) {
  const ltiError = getLtiError();
  const { content, fillsWindow, hasClassPanel, isWhite } = router.frame;
  const visit = router.screen?.visit;
  const main = useNewScreenFocus(visit, content);
  useLayoutEffect(() => {
    window.scrollTo(0, 0);
  }, [visit]);
  useLayoutEffect(followWindowWidth, []);
  return (
    <>
      {content && (
        <button type="button" className={styles.skipNav} onClick={() => skipTo(content)}>
          Skip to main content
        </button>
      )}
      <SideMenu />
      {ltiError ? (
        <LtiErrorPage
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
            isWhite && styles.white,
            hasClassPanel && !isClassPanelHidden() && styles.withClassNav,
          )}
        >
          <div ref={setClassPanelPlace} />
          {!fillsWindow && <NavBar />}
          {/* Another one for each screen, so that nothing moves to its place before one's eyes. */}
          <main
            key={visit}
            ref={main}
            id="kv-app-page-content"
            aria-label={getScreenName()}
            className={styles.content}
          >
            <PageAlerts />
            {children}
          </main>
          {hasFamilyTabs() && <FamilyBar />}
        </div>
      )}
      {router.isOpening && router.screen && (
        <output className={styles.opening}>
          <CircularProgress size={32} aria-label={t("common:loadingEllipses")} />
        </output>
      )}
      <AccountSwitchingModal />
    </>
  );
});

/** As a length of its own: `100vw` loses the scrollbar whenever a menu or dialog keeps its place, and the panel would move. */
function followWindowWidth(): () => void {
  const { documentElement: page } = document;
  // Where two fingers have enlarged the page, Safari tells only what is left in sight.
  const follow = () => page.style.setProperty("--innerWidth", `${Math.max(innerWidth, page.clientWidth)}px`);
  follow();
  addEventListener("resize", follow);
  return () => removeEventListener("resize", follow);
}

function loadAgain(): void {
  clearLtiError();
  router.location.reload();
}

/** Takes people with a keyboard past the frame. */
function skipTo(selector: string): void {
  const target = document.querySelector<HTMLElement>(selector);
  if (target) focusOn(target);
}
