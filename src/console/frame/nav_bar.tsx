import { observer } from "mobx-react-lite";
import { Suspense } from "react";
import { accountStore } from "../../core/account/account_store";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { IconButton } from "../../design/core/icon_button";
import { joinClasses } from "../../design/core/palette";
import { AccountSettings } from "../../design/icons/account_settings";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { useText } from "../../strings";
import { BackButton } from "../elements/square_buttons";
import { features } from "../features";
import { NavBarSummary } from "../navigation/nav_bar_summary";
import { toggleMenu } from "../navigation/side_menu_state";
import { appConfig } from "../start/app_config";
import { isOnLoginPage, showFamilyHeader } from "../start/frame_state";
import { familyColours, FamilyTabs } from "./family_nav";
import styles from "./nav_bar.module.css";
import { goBack } from "./page_actions";
import { PageTitle } from "./page_title";

const PlusButton = lazyComponent(() => import("./plus_button"));

/** The bar on top of every screen that doesn't fill the window itself. */
export const NavBar = observer(function NavBar() {
  const t = useText();
  const isFamily = showFamilyHeader();
  const { screenReaderPageTitle } = appConfig;
  const hasAccount = appConfig.showUserMenu && !isOnLoginPage();
  return (
    <nav
      aria-label="Main"
      className={joinClasses(
        styles.bar,
        appConfig.pageTitle.length > 1 && styles.withTrail,
        isFamily && styles.family,
        accountStore.isSingleUseSession && styles.singleUse,
      )}
      style={isFamily ? familyColours() : undefined}
    >
      <div className={styles.start}>
        <div className={styles.account}>
          {hasAccount && (
            <>
              <ScreenreaderHeader text={appConfig.userMenuAriaLabel} />
              <NavBarSummary onClick={toggleMenu} />
            </>
          )}
          {appConfig.showBackButton && (
            <BackButton size="medium" instrument="clickNavBackButton" onClick={goBack} />
          )}
        </div>
        {hasAccount && (
          <div className={styles.messages}>
            <Suspense>
              <features.MessagingButton />
            </Suspense>
          </div>
        )}
      </div>
      <div className={styles.middle}>
        {isFamily ? <FamilyTabs /> : <PageTitle />}
        {screenReaderPageTitle && <ScreenreaderHeader variant="h1" text={screenReaderPageTitle} />}
      </div>
      <div className={styles.end}>
        {appConfig.canShowWrenchIcon && (
          <IconButton
            className={styles.settings}
            aria-label={t("common:classSettings")}
            onClick={() => features.openManageClassModal()}
          >
            <AccountSettings />
          </IconButton>
        )}
        {appConfig.showItemButton && (
          <Suspense fallback={<span className={styles.plus} />}>
            <PlusButton />
          </Suspense>
        )}
      </div>
    </nav>
  );
});
