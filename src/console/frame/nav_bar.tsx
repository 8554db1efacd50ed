/*
 * Lays out the top bar in three parts: account, back button and messages at the start, the title
 * or family tabs in the middle, class settings and the plus button at the end. The frame of the
 * current screen says which of them appear, and the account store adds the role and the kind of
 * session. Messages and plus button have a `Suspense` each, so that one still loading leaves the
 * rest of the bar standing.
 */
import { observer } from "mobx-react-lite";
import { Suspense } from "react";
import { accountStore } from "../../core/account/account_store";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { IconButton } from "../../design/core/icon_button";
import { joinClasses } from "../../design/core/join_classes";
import { AccountSettings } from "../../design/icons/account_settings";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { useText } from "../../strings";
import { BackButton } from "../elements/square_buttons";
import { features } from "../features";
import { router } from "../router/console_router";
import { NavBarSummary } from "../navigation/nav_bar_summary";
import { getMenuLabel } from "../navigation/side_menu_state";
import { familyColours, FamilyTabs, hasFamilyTabs } from "./family_nav";
import styles from "./nav_bar.module.css";
import { goBack } from "./page_actions";
import { PageTitle } from "./page_title";

/**
 * Behind a dynamic import, so its code can load apart from the bar. An empty span with the `plus`
 * style stands there meanwhile.
 */
const PlusButton = lazyComponent(() => import("./plus_button"));

/** The bar on top of every screen that doesn't fill the window itself. */
export const NavBar = observer(function NavBar() {
  const t = useText();
  // One answer picks the style, the colours and the tabs, so these agree within a render.
  const isFamily = hasFamilyTabs();
  // The fields are optional, and one left out counts as false: a `has` part is then missing, a
  // `hides` part is shown.
  const { title, spokenTitle, hasBackButton, hasClassPanel, hasPlus } = router.frame;
  const { hidesAccount, hidesMessages } = router.frame;
  // Strings have a length too, so the array check has to come first: the title "Class" is no
  // trail, nor is a list of one section, but a list of two is.
  const isTrail = Array.isArray(title) && title.length > 1;
  // Class settings need both a class panel and an instructor. The plus button asks for no role
  // here, because `PlusButton` tells teachers from others itself.
  return (
    <nav
      aria-label="Main"
      className={joinClasses(
        styles.bar,
        isTrail && styles.withTrail,
        isFamily && styles.family,
        accountStore.isSingleUseSession && styles.singleUse,
      )}
      style={isFamily ? familyColours() : undefined}
    >
      <div className={styles.start}>
        <div className={styles.account}>
          {!hidesAccount && (
            <>
              <ScreenreaderHeader text={getMenuLabel()} />
              <NavBarSummary />
            </>
          )}
          {hasBackButton && <BackButton size="medium" instrument="clickNavBackButton" onClick={goBack} />}
        </div>
        {!hidesMessages && (
          <div className={styles.messages}>
            <Suspense>
              <features.MessagingButton />
            </Suspense>
          </div>
        )}
      </div>
      <div className={styles.middle}>
        {isFamily ? <FamilyTabs /> : <PageTitle />}
        {spokenTitle && <ScreenreaderHeader variant="h1" text={spokenTitle} />}
      </div>
      <div className={styles.end}>
        {hasClassPanel && accountStore.isInstructor() && (
          <IconButton
            className={styles.settings}
            aria-label={t("common:classSettings")}
            onClick={() => features.openManageClassModal()}
          >
            <AccountSettings />
          </IconButton>
        )}
        {hasPlus && (
          <Suspense fallback={<span className={styles.plus} />}>
            <PlusButton />
          </Suspense>
        )}
      </div>
    </nav>
  );
});
